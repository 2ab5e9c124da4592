/** Buys coins with money. */
import { placeOrder, postRecharge } from '@/api/payment'
import type { Id } from '@/model/answer'
import { modal, ShowSuccessToast, ShowToast } from '@/platform/dialogs'
import { NoAnswer } from '@/platform/failure'
import { currentPage } from '@/platform/pages'
import { pay } from '@/platform/payment'
import { CANCELLED } from './attempt'
import type { Channel } from './channels'
import { receiptOf } from './receipts'

/** `price`: what the buyer pays in 元, and also the number of coins that this buys. On iOS it buys only `ios` coins.
 *  `amount`: the price that the sheet shows, always the same as `price`. */
export const rechargeProducts = [
  { pid: 'qv1yuan', amount: 10, ios: 7, price: 10 },
  { pid: 'qv10yuan', amount: 30, ios: 21, price: 30 },
  { pid: 'qv20yuan', amount: 80, ios: 56, price: 80 },
  { pid: 'qv30yuan', amount: 180, ios: 126, price: 180 },
  { pid: 'qv100yuan', amount: 380, ios: 266, price: 380 },
  { pid: 'qv150yuan', amount: 550, ios: 385, price: 550 },
]

export interface Recharge {
  amount: Id
  channel: Channel
  platform: string
  wanted(): boolean
  /** The payment has succeeded, as far as is known. */
  paid(): void
  /** The balance may have changed and should be reloaded. */
  checked(): void
}

async function place({ amount, channel, platform }: Recharge) {
  const { commodity } = await postRecharge(amount, { headers: { 'x-platform': platform } })
  if (!commodity) return void ShowToast('充值商品有误，请稍后重试')
  const { message, data } = await placeOrder({ commodity, pay_type: channel.pay_type })
  return message === 'success' && data ? data : void ShowToast('商品下单有误，请稍后重试')
}

export async function recharge(wish: Recharge): Promise<void> {
  const page = currentPage()!
  const masked = <T>(work: Promise<T>) => work.finally(page.showBusy('正在支付中'))
  const order = await masked(place(wish))
  if (!order) return
  const wanted = () => page.inUse() && wish.wanted()
  if (!wanted()) return ShowToast(CANCELLED)
  const { provider, orderInfo } = wish.channel
  const check = (tries = 1) => masked(receiptOf(order.system_order, tries))
  let opened = false
  const opens = () => (opened = wanted())
  const failure: unknown = await pay({ provider: provider!, orderInfo: orderInfo!(order), wanted: opens }).then(
    () => undefined,
    (reason) => reason,
  )
  const unheard = opened && failure instanceof NoAnswer
  let unknown = false
  // Only the server knows whether the order is paid. The payment service may wrongly report a success or a failure.
  let receipt = await check(unheard ? 5 : 1).catch(() => void (unknown = true))
  if (failure && !receipt && !(unheard && unknown)) return ShowToast(wanted() ? '支付失败' : CANCELLED)
  wish.paid()
  try {
    if (!receipt) {
      const question = { title: '支付失败', content: '确认是否已完成支付？' }
      if (!(await modal({ ...question, confirmText: '确认已支付', cancelText: '未支付' })).confirm) return
      receipt = await check()
    }
    if (receipt) ShowSuccessToast('支付成功')
    else ShowToast('支付未成功')
  } finally {
    wish.checked()
  }
}
