/** Runs the payment of a `Purchase`. Only one payment can run at a time. If the running one still waits for the pay
 *  password, a new payment replaces it. Otherwise the new payment is refused. */
import { watch } from 'vue'
import { placeOrder, userBalancePay } from '@/api/payment'
import type { PlacedOrder } from '@/model/money'
import { passwordPage, passwordStep, WALLET_PAGE } from '@/model/payPassword'
import { actionsOf } from '@/composables/action'
import { bus } from '@/platform/bus'
import { modal, ShowToast, toast } from '@/platform/dialogs'
import { NoAnswer, PlatformError } from '@/platform/failure'
import { currentPage, openPages, type PageInstance } from '@/platform/pages'
import { pay } from '@/platform/payment'
import { failureText, troubleOf } from '@/utils/answers'
import { channelOf } from './channels'
import { payKinds, type Purchase } from './orders'
import { earlierReceipt, forgetOrder, keepOrder, receiptOf } from './receipts'

const PASSWORD_PAGE = passwordPage(passwordStep.pay)
const SHORT = '余额不足'
export const CANCELLED = '取消支付'
const UNDER_WAY = '上一笔支付还在处理中，请稍后再试'

export interface Popup {
  confirmed(): void
  /** The order request has answered. */
  answered(): void
  placed(): void
}

interface Attempt {
  state: 'confirming' | 'password' | 'ordering' | 'paying'
  quiet: boolean
  page: PageInstance
  /** The page on which the payer enters the pay password. */
  keypad?: PageInstance
}
let running: Attempt | undefined

/** Whether a payment waits for the pay password. After a reload or a login, the password page may open again without a
 *  payment. It then closes. */
export const awaitsPassword = (): boolean =>
  running?.state === 'password' && (!running.keypad || openPages().includes(running.keypad))

async function place(purchase: Purchase) {
  const { commodity, ...rest } = await payKinds[purchase.label].order(purchase)
  if (!commodity) throw new Error('商品不存在')
  return placeOrder({ commodity, ...rest, pay_type: purchase.channel, coupon_id: purchase.coupon ?? null })
}

/** Pays through another app. That app's own result proves neither a payment nor a failure, so the server is asked for
 *  the receipt. */
async function payByApp(purchase: Purchase, placed: PlacedOrder, page: PageInstance, opens: () => void) {
  const { provider, orderInfo, unpaid } = channelOf(purchase.channel)
  // If the payer has left the page, the payment ends here: the payment app must not cover another page.
  if (!page.inUse()) throw new Error(CANCELLED)
  function wanted() {
    const waits = page.inUse()
    if (waits) opens()
    return waits
  }
  const receipt = () => receiptOf(placed.system_order).finally(page.showBusy('加载中'))
  try {
    await pay({ provider: provider!, orderInfo: orderInfo!(placed), wanted })
  } catch (failure) {
    // The payment may have succeeded in spite of the error. If the payment service hasn't answered, the connection
    // may be down, so the server is asked several times.
    const unheard = failure instanceof NoAnswer
    const check = unheard ? receipt() : receiptOf(placed.system_order, 1)
    const paid = await check.catch(() => undefined)
    if (paid) return paid
    throw unheard || troubleOf(failure).final ? failure : new Error(CANCELLED)
  }
  const paid = await receipt()
  if (paid) return paid
  throw new Error(unpaid)
}

async function payFromWallet({ system_order }: PlacedOrder, sent: () => void) {
  const call = userBalancePay({ order_number: system_order, callback: WALLET_PAGE })
  sent()
  try {
    const answer = await call
    if (answer.message === '成功') return answer
    throw new Error(answer.message || '支付失败')
  } catch (failure) {
    // Without an answer the balance may have been charged.
    const receipt = failure instanceof PlatformError ? await receiptOf(system_order).catch(() => undefined) : undefined
    if (receipt) return receipt
    throw failure
  }
}

async function offerRecharge() {
  const { confirm } = await modal({ title: '支付余额不足', content: '是否前往充值？', confirmText: '前往' })
  if (confirm) void currentPage()!.push(WALLET_PAGE)
}

/** Returns whether `attempt` may go on, now that the user has entered the password for it. `attempt` is refused if
 *  another payment is running by now. But if that one still waits for its own password, `attempt` replaces it. */
function takesTurn(attempt: Attempt): boolean {
  if (running && running.state !== 'password') {
    ShowToast(UNDER_WAY)
    return false
  }
  running = attempt
  return true
}

async function passwordEntered(attempt: Attempt): Promise<boolean> {
  attempt.state = 'password'
  if (!(await attempt.page.push(PASSWORD_PAGE))) return false
  const page = (attempt.keypad = openPages().at(-1)!)
  return new Promise((resolve) => {
    let giveUp: ReturnType<typeof setTimeout> | undefined
    const settle = (right: boolean) => {
      clearTimeout(giveUp)
      unwatch()
      bus.off('payWalletChange', heard)
      resolve(right && takesTurn(attempt))
    }
    const heard = (answer?: { data?: unknown; keypad?: PageInstance }) =>
      answer?.data === true && answer.keypad === page && settle(true)
    bus.on('payWalletChange', heard)
    // After the right password, the password page closes and then sends `payWalletChange`. It also closes when the user
    // goes back, but sends nothing. So the payment ends if the event doesn't come within a second.
    const unwatch = watch(
      () => openPages().includes(page),
      () => (giveUp = setTimeout(() => settle(false), 1000)),
    )
  })
}

async function run(purchase: Purchase, popup: Partial<Popup>, attempt: Attempt): Promise<boolean> {
  const byApp = !!channelOf(purchase.channel).provider
  const announce: typeof bus.emit = attempt.quiet ? () => {} : bus.emit
  let open = true
  const over = () => {
    if (open) announce('data-pay', { msg: false })
    open = false
  }
  let closed = false
  /** Sends `closepage`. Some pages close then, and a payment app can't open from a closed page. If the purchase is paid
   *  in such an app, call this only when that app opens or when the payment has ended. */
  function close() {
    if (closed) return
    closed = true
    setTimeout(() => {
      announce('closepage')
      popup.placed?.()
    })
  }
  attempt.state = 'ordering'
  const ended = attempt.page.showBusy()
  try {
    const earlier = await earlierReceipt(purchase)
    const answer = earlier ? undefined : await place(purchase)
    popup.answered?.()
    if (answer && answer.message !== 'success') {
      open = false
      ShowToast(answer.message ?? '下单失败')
      return false
    }

    attempt.state = 'paying'
    announce('data-pay', { msg: true })
    let receipt: object | undefined = earlier
    if (answer) {
      keepOrder(purchase, answer.data.system_order)
      if (byApp) ended()
      else close()
      receipt = await (byApp ? payByApp(purchase, answer.data, attempt.page, close) : payFromWallet(answer.data, over))
    }
    forgetOrder(purchase)
    announce('paySuccessCallback', receipt)
    if (!attempt.quiet) setTimeout(() => toast({ title: '支付成功' }), 300)
    return true
  } catch (failure) {
    const text = failureText(failure)
    // If the payer has left the page on which the payment began, a recharge dialog would interrupt something else. Then
    // only a message says that the balance is too low. A page that closed itself during the payment (`finished`)
    // doesn't count as left.
    const waits = attempt.page.inUse() || attempt.page.finished.value
    if (!byApp && text === SHORT && waits) void offerRecharge()
    else if (text && !(attempt.quiet && text === CANCELLED)) ShowToast(text)
    return false
  } finally {
    ended()
    if (attempt.state === 'paying') close()
    over()
  }
}

/** Resolves with true after a successful payment. With `quiet` it doesn't ask "确认支付吗？" before, shows no message
 *  after a success and sends no events on `bus`. */
export async function startPayment(
  purchase: Purchase,
  popup: Partial<Popup> = {},
  { quiet = false } = {},
): Promise<boolean> {
  if (running && running.state !== 'password') {
    // Without a message the button would seem dead.
    if (running.state !== 'confirming') ShowToast(UNDER_WAY)
    return false
  }
  const attempt: Attempt = (running = { state: 'confirming', quiet, page: currentPage()! })
  try {
    // With a coupon the price is another one, which the popup shows.
    const hint = purchase.coupon ? undefined : `${purchase.price}Quorvi币`
    if (!quiet && !(await modal({ title: '确认支付吗？', hint })).confirm) return false
    popup.confirmed?.()
    if (!channelOf(purchase.channel).provider && !(await passwordEntered(attempt))) return false
    return (await actionsOf(attempt.page)(() => run(purchase, popup, attempt), { of: attempt })) === true
  } finally {
    if (running === attempt) running = undefined
  }
}
