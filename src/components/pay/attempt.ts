/**
 * The payment itself, from the confirmation to its end. It lives outside the popup, whose page may be gone
 * while the money is moving. There is one attempt in the whole app: while it waits for the pay password a new
 * one takes its place, from the order on every other start is ignored.
 */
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
import { channels } from './channels'
import { payKinds, type Purchase } from './orders'
import { earlierReceipt, keepOrder, receiptOf } from './receipts'

const PASSWORD_PAGE = passwordPage(passwordStep.pay)
const SHORT = '余额不足'
export const CANCELLED = '取消支付'
const UNDER_WAY = '上一笔支付还在处理中，请稍后再试'

export interface Popup {
  /** The buyer has confirmed. */
  confirmed(): void
  /** The order request has answered. */
  answered(): void
  /** The order stands. */
  placed(): void
}

interface Attempt {
  state: 'confirming' | 'password' | 'ordering' | 'paying'
  quiet: boolean
  /** The payer's. */
  page: PageInstance
  /** Where he enters the password. */
  keypad?: PageInstance
}
let running: Attempt | undefined

/** A reload, or a login in between, has opened the password page anew: no payment waits for it any more. */
export const awaitsPassword = (): boolean =>
  running?.state === 'password' && (!running.keypad || openPages().includes(running.keypad))

async function place(purchase: Purchase) {
  const { commodity, ...rest } = await payKinds[purchase.label].order(purchase)
  if (!commodity) throw new Error('商品不存在')
  const { pay_type } = channels[purchase.channel]!
  return placeOrder({ commodity, ...rest, pay_type, coupon_id: purchase.coupon ?? null })
}

/** Another app collects the money. What it says is no proof, neither of a payment nor of a failure. */
async function payByApp(purchase: Purchase, placed: PlacedOrder, page: PageInstance, opens: () => void) {
  const { provider, orderInfo, unpaid } = channels[purchase.channel]!
  // No other app takes the place of what the payer has gone on to.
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
    // The money may have moved all the same, and the line that has lost the answer may be down for a while.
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
    // No answer at all: the balance may have been charged all the same.
    const receipt = failure instanceof PlatformError ? await receiptOf(system_order).catch(() => undefined) : undefined
    if (receipt) return receipt
    throw failure
  }
}

async function offerRecharge() {
  const { confirm } = await modal({ title: '支付余额不足', content: '是否前往充值？', confirmText: '前往' })
  if (confirm) void currentPage()!.push(WALLET_PAGE)
}

/** The payer may have paid for something else above the password page, and come back to it. */
function takesTurn(attempt: Attempt): boolean {
  if (running && running.state !== 'password') {
    ShowToast(UNDER_WAY)
    return false
  }
  running = attempt
  return true
}

/** True once the password page has reported the right password to this attempt. */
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
    // The page closes first and reports afterwards.
    const unwatch = watch(
      () => openPages().includes(page),
      () => (giveUp = setTimeout(() => settle(false), 1000)),
    )
  })
}

async function run(purchase: Purchase, popup: Partial<Popup>, attempt: Attempt): Promise<boolean> {
  const byApp = !!channels[purchase.channel]!.provider
  const announce: typeof bus.emit = attempt.quiet ? () => {} : bus.emit
  let open = true
  const over = () => {
    if (open) announce('data-pay', { msg: false })
    open = false
  }
  let closed = false
  /** Some pages close with their popup. While another app is still to open, this would look as if the payer had gone on. */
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
    keepOrder(purchase)
    announce('paySuccessCallback', receipt)
    if (!attempt.quiet) setTimeout(() => toast({ title: '支付成功' }), 300)
    return true
  } catch (failure) {
    const text = failureText(failure)
    // Some pages have closed with their popup; their payer has not gone on.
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

/**
 * Asks for the confirmation and, for the wallet, for the pay password; then orders and pays. True: it is paid.
 * A `quiet` one needs no confirmation, speaks only of failures and tells no other page.
 */
export async function startPayment(
  purchase: Purchase,
  popup: Partial<Popup> = {},
  { quiet = false } = {},
): Promise<boolean> {
  if (running && running.state !== 'password') {
    // Its own page is covered meanwhile; on another one the button would seem dead.
    if (running.state !== 'confirming') ShowToast(UNDER_WAY)
    return false
  }
  const attempt: Attempt = (running = { state: 'confirming', quiet, page: currentPage()! })
  try {
    if (!quiet && !(await modal({ title: '确认支付吗？' })).confirm) return false
    popup.confirmed?.()
    if (!channels[purchase.channel]!.provider && !(await passwordEntered(attempt))) return false
    return (await actionsOf(attempt.page)(() => run(purchase, popup, attempt), { of: attempt })) === true
  } finally {
    if (running === attempt) running = undefined
  }
}
