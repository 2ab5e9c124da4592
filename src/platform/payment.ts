/** Payments by other apps, simulated by a cashier sheet; only the server knows whether the money has arrived. */
import { PlatformError, cancelled } from './failure'
import { callService } from './local'
import { currentPage } from './pages'
import { codeFor, present, presetAnswer } from './present'
import { systemInfo } from './system'

export type PayProvider = 'wxpay' | 'alipay'

export interface CashierOrder {
  title: string
  /** In yuan. */
  amount: number
}

/** unnoticed: the payer has paid, but the server hasn't heard of it yet. */
export type CashierAnswer = 'success' | 'unnoticed' | 'fail' | 'cancel'

interface Payment {
  provider: PayProvider
  orderInfo: object | string
  /** Whether the payer still waits for it: no other app takes the place of what he has gone on to. */
  wanted(): boolean
}

const covered = <T>(call: Promise<T>) => call.finally(currentPage()?.showBusy())

/** Settles when the other app reports a payment; a cancelled one fails like any other. */
export async function pay({ provider, orderInfo, wanted }: Payment): Promise<void> {
  const key = typeof orderInfo === 'string' ? orderInfo : (orderInfo as { prepayid?: string }).prepayid
  const [order, cashier] = await Promise.all([
    covered(callService<CashierOrder>(`pay/order?key=${encodeURIComponent(key ?? '')}`)),
    codeFor(() => import('./CashierSheet.vue')),
  ])
  if (!wanted()) throw cancelled('requestPayment')
  const answer =
    (presetAnswer('pay') as CashierAnswer | undefined) ??
    (await present<CashierAnswer>(async () => cashier, { provider, order }))
  if (answer === 'cancel') throw cancelled('requestPayment')
  if (answer === 'fail') throw new PlatformError('requestPayment:fail', -2, '支付失败')
  if (answer === 'success') await covered(callService('pay', { key }))
}

export interface Product {
  productid: string
  title: string
  price: number
}

/** Only an Apple phone has a shop of its own. */
export async function payChannels(): Promise<{ id: string; queryProducts(ids: string[]): Promise<Product[]> }[]> {
  if (systemInfo().platform !== 'ios') return []
  const queryProducts = (ids: string[]) => callService<Product[]>(`pay/products?ids=${ids.map(encodeURIComponent)}`)
  return [{ id: 'appleiap', queryProducts }]
}
