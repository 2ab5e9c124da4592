import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import { sendThrough, type Call } from '@/api/endpoint'
import { bus } from '@/platform/bus'
import { openDialogs } from '@/platform/dialogs'
import { NoAnswer, PlatformError, cancelled } from '@/platform/failure'
import { back, currentPage, push, setPageTable, type PagePath } from '@/platform/pages'
import { pay } from '@/platform/payment'
import type { PayChannel } from '@/model/money'
import type { Session } from '@/model/user'
import { bindTab } from '@/store/session'
import { awaitsPassword, startPayment } from './attempt'
import { channelOf } from './channels'
import type { Purchase } from './orders'
import { recharge } from './recharge'

vi.mock('@/platform/payment', () => ({ pay: vi.fn() }))

const PASSWORD = 'pages/mi/homePage/wallet/payPassword/index'
setPageTable(
  ['article', PASSWORD, 'pages/mi/homePage/wallet/wallet'].map((path) => ({
    path,
    meta: {},
    window: {},
    load: async () => ({}),
  })),
)

/** The server's answers by the end of the path. A function may throw. */
let answers: Record<string, () => unknown>
let sent: string[]
let events: string[]
let subject = 0
const count = (end: string) => sent.filter((path) => path.endsWith(end)).length
let said: string | undefined
watch(
  () => openDialogs.toast?.title,
  (title) => (said = title ?? said),
  { flush: 'sync' },
)

const popup = { confirmed: () => {}, answered: () => events.push('onChange'), placed: () => events.push('closed') }
const purchase = (channel: PayChannel, more: Partial<Purchase> = {}): Purchase => {
  return { label: 'circleJoin', channel, commodity: 5, price: 30, uuid: subject, writerId: 0, ...more }
}
const answerDialog = async (confirm: boolean) => {
  await vi.waitFor(() => expect(openDialogs.modals).toHaveLength(1), 10_000)
  openDialogs.modals[0]!.settle({ confirm, cancel: !confirm })
}
async function start(what: Purchase) {
  const done = startPayment(what, popup)
  await answerDialog(true)
  await vi.advanceTimersByTimeAsync(50)
  return done
}
const passwordRight = async () => {
  const keypad = currentPage()
  await back(1, { success: () => bus.emit('payWalletChange', { data: true, keypad }) })
  await vi.advanceTimersByTimeAsync(50)
}

beforeEach(async () => {
  vi.useFakeTimers()
  subject++
  sent = []
  events = []
  answers = {
    '/make': () => ({ message: 'success', data: { system_order: `order${count('/make')}`, prepayid: 'wx' } }),
    '/check': () => ({ data: { pay_statu: 1 } }),
    '/notify': () => ({ message: '成功' }),
  }
  sendThrough(async ({ path }: Call) => {
    sent.push(path)
    return answers[Object.keys(answers).find((end) => path.endsWith(end))!]!()
  })
  vi.mocked(pay)
    .mockReset()
    .mockImplementation(async ({ wanted }) => void wanted())
  for (const name of ['data-pay', 'closepage', 'paySuccessCallback'] as const)
    bus.on(name, (payload?: { msg?: boolean }) =>
      events.push(payload?.msg === undefined ? name : `${name} ${payload.msg}`),
    )
  await push('/article' as PagePath)
})
afterEach(async () => {
  await vi.advanceTimersByTimeAsync(10_000)
  bus.off(['data-pay', 'closepage', 'paySuccessCallback', 'payWalletChange'])
  openDialogs.modals = []
  vi.useRealTimers()
})

it('pays once, however often the button is tapped', async () => {
  answers['/check'] = () => ({ data: { pay_statu: count('/check') > 2 ? 1 : 0 } })
  void startPayment(purchase('wechat'), popup)
  void startPayment(purchase('wechat'), popup)
  await answerDialog(true)
  await vi.advanceTimersByTimeAsync(500)
  void startPayment(purchase('wechat'), popup)
  expect([openDialogs.modals.length, said]).toEqual([0, '上一笔支付还在处理中，请稍后再试'])
  await vi.advanceTimersByTimeAsync(2400)

  expect(count('/make')).toBe(1)
  expect(events).toEqual(['onChange', 'data-pay true', 'closepage', 'closed', 'paySuccessCallback', 'data-pay false'])
  expect(said).toBe('支付成功')
})

it('orders nothing if the buyer cancels', async () => {
  const done = startPayment(purchase('wechat'), popup)
  await answerDialog(false)
  expect([await done, sent]).toEqual([false, []])
})

it('shows a success only after the server has confirmed the money, and doesn’t charge again then', async () => {
  answers['/check'] = () => ({ data: { pay_statu: 0 } })
  void start(purchase('wechat'))
  await vi.advanceTimersByTimeAsync(4500)
  expect(said).toBe('微信支付失败')
  expect(events).not.toContain('paySuccessCallback')

  // The server now confirms the first order. Buying something else still needs a new order.
  answers['/check'] = () => ({ data: { pay_statu: 1 } })
  await start(purchase('wechat', { commodity: 6 }))
  expect(count('/make')).toBe(2)
  events = []
  await start(purchase('wechat'))
  expect(events).toContain('paySuccessCallback')
  expect([count('/make'), vi.mocked(pay).mock.calls.length]).toEqual([2, 2])
})

it('opens no payment app after the payer has opened another page', async () => {
  answers['/make'] = async () => {
    await back()
    return { message: 'success', data: { system_order: 'left', prepayid: 'wx' } }
  }
  await push('/article?next=1' as PagePath)
  await start(purchase('wechat'))
  expect([said, vi.mocked(pay).mock.calls]).toEqual(['取消支付', []])
})

it('continues when the page closes together with its popup', async () => {
  let waits = false
  vi.mocked(pay).mockImplementation(async ({ wanted }) => {
    await new Promise((next) => setTimeout(next, 20))
    waits = wanted()
  })
  await push('/article?fee=1' as PagePath)
  bus.on('closepage', () => void back())
  await start(purchase('wechat'))
  expect([waits, currentPage()!.rawQuery]).toEqual([true, ''])
})

it('says why a payment was refused', async () => {
  answers['/check'] = () => ({ data: { pay_statu: 0 } })
  vi.mocked(pay).mockRejectedValue(new PlatformError('pay:fail 422', 422, '已购买，无需重复支付'))
  await start(purchase('wechat'))
  expect(said).toBe('已购买，无需重复支付')
})

it('reports no failure for a payment that went through just before the connection was lost', async () => {
  vi.mocked(pay).mockImplementation(async ({ wanted }) => {
    wanted()
    throw new NoAnswer('request', 'aborted')
  })
  let down = 3
  answers['/check'] = () => {
    if (down-- > 0) throw new NoAnswer('request', 'offline')
    return { data: { pay_statu: 1 } }
  }
  void start(purchase('wechat'))
  await vi.advanceTimersByTimeAsync(4500)
  expect(said).toBe('支付成功')

  answers['/recharge'] = () => ({ commodity: 7 })
  const wish = { amount: 10, channel: channelOf('wechat'), platform: '', wanted: () => true }
  const heard = { paid: vi.fn(), checked: vi.fn() }
  down = 5
  void recharge({ ...wish, ...heard })
  await vi.advanceTimersByTimeAsync(5000)
  await answerDialog(true)
  await vi.advanceTimersByTimeAsync(50)
  expect([heard.paid.mock.calls.length, heard.checked.mock.calls.length, said]).toEqual([1, 1, '支付成功'])
})

it('stops if it is unknown whether the earlier payment went through', async () => {
  answers['/check'] = () => ({ data: { pay_statu: 0 } })
  vi.mocked(pay).mockRejectedValue(cancelled('pay'))
  await start(purchase('wechat'))
  expect(said).toBe('取消支付')
  expect(events).toContain('data-pay false')

  for (const failure of [new PlatformError('request:fail', 1, '网络连接失败'), { message: '服务暂不可用' }]) {
    answers['/check'] = () => {
      throw failure
    }
    await start(purchase('wechat'))
    expect([said, count('/make')]).toEqual([failure.message, 1])
  }

  // The same purchase in the name of the payer's agency gets an order of its own.
  bindTab({ userinfo: { id: 1, mechanism: { uuid: 'agency' } } } as Session)
  await start(purchase('wechat'))
  bindTab()
  expect(count('/make')).toBe(2)
})

it('pays from the wallet once, and only after the right password', async () => {
  void start(purchase('balance'))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  bus.emit('payWalletChange')
  await vi.advanceTimersByTimeAsync(50)
  expect(sent).toEqual([])
  await passwordRight()
  bus.emit('payWalletChange', { data: true })
  await vi.advanceTimersByTimeAsync(400)
  expect([count('/make'), count('/notify')]).toEqual([1, 1])
  expect(events.filter((name) => name === 'data-pay false')).toHaveLength(1)
  expect(said).toBe('支付成功')
})

it('gives up a payment when its password page is closed, and lets only the latest one wait', async () => {
  void start(purchase('balance'))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  expect(awaitsPassword()).toBe(true)
  // The password page is opened anew, as after a login.
  await currentPage()!.replace(`/${PASSWORD}` as PagePath)
  expect(awaitsPassword()).toBe(false)
  await back()
  await vi.advanceTimersByTimeAsync(1100)
  bus.emit('payWalletChange', { data: true })
  await vi.advanceTimersByTimeAsync(50)
  expect(sent).toEqual([])

  void start(purchase('balance', { commodity: 6 }))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  await back()
  void start(purchase('balance', { commodity: 7 }))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  await passwordRight()
  expect(sent.filter((path) => path.endsWith('/make'))).toEqual(['/order/7/make'])
})

it('continues a payment after another one was made above its password page', async () => {
  void start(purchase('balance', { commodity: 6 }))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  await push('/article?above=1' as PagePath)
  void start(purchase('balance', { commodity: 7 }))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  await passwordRight()
  await vi.advanceTimersByTimeAsync(4000)
  await back()
  await passwordRight()
  expect(sent.filter((path) => path.endsWith('/make'))).toEqual(['/order/7/make', '/order/6/make'])
})

it.each([
  ['paid', 1, '支付成功'],
  ['unpaid', 0, '网络连接失败'],
])('asks for the order if the wallet’s answer was lost: %s', async (_, pay_statu, text) => {
  answers['/notify'] = () => {
    throw new PlatformError('request:fail timeout', 5, '网络连接失败')
  }
  answers['/check'] = () => ({ data: { pay_statu } })
  void start(purchase('balance'))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  await passwordRight()
  await vi.advanceTimersByTimeAsync(4500)
  expect([said, count('/notify')]).toEqual([text, 1])
  expect(events.includes('paySuccessCallback')).toBe(pay_statu === 1)
  expect(currentPage()!.busy).toEqual([])
})

it.each([
  ['answered', () => ({ message: '余额不足' })],
  [
    'refused',
    () => {
      throw { message: '余额不足' }
    },
  ],
  [
    'on a page that closes with its popup',
    () => new Promise((answer) => setTimeout(answer, 20, { message: '余额不足' })),
  ],
])('offers to recharge when the balance is short: %s', async (where, answer) => {
  answers['/notify'] = answer
  await push('/article?fee=2' as PagePath)
  const page = currentPage()!
  if (where.startsWith('on')) bus.on('closepage', () => void page.back())
  void start(purchase('balance'))
  await vi.waitFor(() => expect(currentPage()?.route).toBe(PASSWORD), 10_000)
  await passwordRight()
  expect(openDialogs.modals[0]?.options.title).toBe('支付余额不足')
  await answerDialog(true)
  await vi.waitFor(() => expect(currentPage()?.route).toBe('pages/mi/homePage/wallet/wallet'), 10_000)
  expect(events).not.toContain('paySuccessCallback')
})

it('shows only the server’s message if it refuses the order', async () => {
  answers['/make'] = () => ({ message: '圈子已停止加入' })
  await start(purchase('wechat'))
  expect([said, events]).toEqual(['圈子已停止加入', ['onChange']])
  await start(purchase('wechat'))
  expect(count('/make')).toBe(2)
})
