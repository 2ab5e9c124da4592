/** Payments through other apps, simulated by a cashier sheet. After `pay`, always ask the server whether the money has
 *  arrived: the result of `pay` doesn't prove it. */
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

/** unnoticed: the user has paid, but the server hasn't heard of it. */
export type CashierAnswer = 'success' | 'unnoticed' | 'fail' | 'cancel'

interface Payment {
  provider: PayProvider
  orderInfo: object | string
  /** Whether the user still waits for the payment. If not, the cashier sheet doesn't open. */
  wanted(): boolean
}

const covered = <T>(call: Promise<T>) => call.finally(currentPage()?.showBusy())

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

export async function payChannels(): Promise<{ id: string; queryProducts(ids: string[]): Promise<Product[]> }[]> {
  if (systemInfo().platform !== 'ios') return []
  const queryProducts = (ids: string[]) => callService<Product[]>(`pay/products?ids=${ids.map(encodeURIComponent)}`)
  return [{ id: 'appleiap', queryProducts }]
}
