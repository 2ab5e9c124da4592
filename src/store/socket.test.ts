import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Id } from '@/model/answer'
import type { Conversation } from '@/model/chat'
import { bus } from '@/platform/bus'
import { openDialogs } from '@/platform/dialogs'
import { stack } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import { useStore } from '.'
import { endSession } from './logInOut'
import { storedSession } from './session'
import { retriableMessages, useSocket, type ChatFrame } from './socket'

/** The browser's connection, opened and lost by hand. */
class Wire {
  static OPEN = 1
  static made: Wire[] = []
  readyState = 0
  sent: unknown[] = []
  onopen = () => {}
  onclose = () => {}
  onerror = () => {}
  onmessage = (_event: { data: string }) => {}
  constructor(readonly url: string) {
    Wire.made.push(this)
  }
  open() {
    this.readyState = 1
    this.onopen()
  }
  close() {
    this.readyState = 3
    this.onclose()
  }
  addEventListener() {}
  send(text: string) {
    this.sent.push(JSON.parse(text))
  }
  receive(frame: unknown) {
    this.onmessage({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) })
  }
}

const logIn = (token: string) => storage.set('user', { token, userinfo: { u_number: '66' } })
const last = () => Wire.made.at(-1)!

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Wire)
  settings.chatSocketUrl = 'ws://chat/connect'
  Wire.made = []
  useSocket().$reset()
})
afterEach(() => {
  endSession()
  vi.runOnlyPendingTimers()
  vi.useRealTimers()
})

it('connects with the stored token, sends heartbeats, and reconnects once after a loss', () => {
  const socket = useSocket()
  socket.websocketInit()
  expect(Wire.made).toHaveLength(0)

  logIn('one')
  socket.websocketInit()
  socket.websocketInit()
  expect(Wire.made.map(({ url }) => url)).toEqual(['ws://chat/connect?token=one'])
  last().open()
  vi.advanceTimersByTime(30000)
  last().receive({ serverType: 1002, subData: 'pong' })
  vi.advanceTimersByTime(30000)
  expect(last().sent).toEqual([
    { serverType: 1001, subData: 'ping' },
    { serverType: 1001, subData: 'ping' },
  ])

  logIn('two')
  const lost = last()
  lost.onerror()
  lost.close()
  expect(socket.chatSocketStatus).toBe(false)
  vi.advanceTimersByTime(2000)
  expect(Wire.made.map(({ url }) => url.split('=')[1])).toEqual(['one', 'two'])
  vi.advanceTimersByTime(60000)
  expect(lost.sent).toHaveLength(2)
})

it('notices a dead connection without sending anything', () => {
  logIn('one')
  useSocket().websocketInit()
  last().open()
  vi.advanceTimersByTime(60000 + 15000 + 2000)
  expect(Wire.made).toHaveLength(2)
  // The second connection never opens, because the line is still dead. The app gives it up and makes a third one.
  vi.advanceTimersByTime(30000 + 2000)
  expect(Wire.made).toHaveLength(3)
})

it('stays closed after a logout', () => {
  logIn('one')
  useSocket().websocketInit()
  last().open()
  storage.remove('user')
  useSocket().websocketClose()
  vi.advanceTimersByTime(60000)
  expect(Wire.made).toHaveLength(1)
})

it('turns frames into events, and reloads the conversations if a frame changes them', () => {
  logIn('one')
  useStore().setUser(storedSession()!)
  useSocket().websocketInit()
  last().open()
  const heard: unknown[] = []
  for (const name of ['chatNewMsg', 'getChatList'] as const)
    bus.on(name, (payload: unknown) => heard.push([name, payload]))

  last().receive({ serverType: 0, subData: { content: '你好' } })
  last().receive({ serverType: 1, subData: [] })
  last().receive({ serverType: 6 })
  for (const ignored of ['no json', null, {}, { serverType: '0' }, { serverType: 1002 }]) last().receive(ignored)
  last().receive({ serverType: 1000, content: { error: '对方已拉黑你' } })

  const request = { serverType: 1, receiver: '66', subData: {} }
  expect(heard).toEqual([
    ['chatNewMsg', { content: '你好' }],
    ['getChatList', []],
  ])
  expect(last().sent).toEqual([request, request])
  expect(openDialogs.toast?.title).toBe('对方已拉黑你')
})

const message = (chatNo: string) => ({ serverType: 0, subData: { chatNo } })
const written = () => last().sent.filter((frame) => (frame as { serverType: number }).serverType !== 1)

it('names the chat to which a late refusal belongs', async () => {
  logIn('one')
  useSocket().websocketInit()
  last().open()
  stack.push({ route: 'pages/chat/chat', query: { rid: 2 } } as never)
  for (const [receiver, said] of [
    ['1', '另一个聊天：对方拒绝接收你的消息'],
    ['2', '对方拒绝接收你的消息'],
  ]) {
    await useSocket().websocketSend({ serverType: 0, subData: { chatNo: receiver, receiver } })
    last().receive({ serverType: 1000, content: { error: '对方拒绝接收你的消息' } })
    expect(openDialogs.toast?.title).toBe(said)
    await vi.advanceTimersByTimeAsync(0)
  }
  stack.pop()
})

it('sends messages in order, also after a dead connection', async () => {
  logIn('one')
  const socket = useSocket()
  const edit = { serverType: 21, subData: { messageId: 7 } }
  for (const frame of [message('a'), edit, message('b')]) await socket.websocketSend(frame)
  await expect(socket.websocketSend({ serverType: 6, subData: {} })).rejects.toThrow('聊天未连接')

  socket.websocketInit()
  last().open()
  await vi.advanceTimersByTimeAsync(17_000)
  const all = [message('a'), edit, message('b')]
  expect(Wire.made.map(({ sent }) => sent)).toEqual([all, []])

  last().open()
  for (const reply of [{ serverType: 14, subData: { chatNo: 'a' } }, { serverType: 1 }, { serverType: 1000 }]) {
    last().receive(reply)
    await vi.advanceTimersByTimeAsync(0)
  }
  expect(written()).toEqual(all)
  expect(socket.outbox).toEqual([message('b')])

  endSession()
  logIn('two')
  await vi.advanceTimersByTimeAsync(2000)
  last().open()
  expect(last().sent).toEqual([])
})

it('sends another back end each message once, and offers refused and unconfirmed ones again', async () => {
  settings.extensions = false
  logIn('one')
  const socket = useSocket()
  const card = { serverType: 20, subData: { chatNo: 'card' } }
  for (const frame of [message('a'), card]) await socket.websocketSend(frame)
  socket.websocketInit()
  last().open()
  expect(written()).toEqual([message('a'), card])
  last().receive({ serverType: 14, subData: { chatNo: 'a', IsSendSuccess: false } })
  // This back end never answers `card`, but the next answer confirms it. The app must keep the connection open, and must
  // take the refusal below as the answer to `pin`.
  for (const { serverType } of last().sent as ChatFrame[])
    if (serverType === 1) last().receive({ serverType, subData: [] })
  await vi.advanceTimersByTimeAsync(0)
  expect([retriableMessages.all(), socket.outbox]).toEqual([[{ chatNo: 'a' }], []])
  const pin = socket.ask({ serverType: 6, subData: {} })
  last().receive({ serverType: 1000, content: { error: '没有这个会话' } })
  await expect(pin).rejects.toThrow('没有这个会话')
  await vi.advanceTimersByTimeAsync(20_000)
  last().readyState = 2 // closing; the close event follows later
  const edit = { serverType: 21, subData: { messageId: 7 } }
  const unconfirmed = { serverType: 0, subData: { chatNo: 'b', receiver: '2' } }
  for (const frame of [unconfirmed, edit]) await socket.websocketSend(frame)
  last().close()
  await vi.advanceTimersByTimeAsync(2000)
  last().open()
  expect([Wire.made.length, written()]).toEqual([2, [unconfirmed, edit]])
  // The line is dead. Only the edit is repeated, and a banner leads to the chat of the message.
  const told = vi.fn()
  bus.on('platformNotice', told)
  await vi.advanceTimersByTimeAsync(15_000 + 2000)
  last().open()
  expect([Wire.made.length, written()]).toEqual([3, [edit]])
  expect(retriableMessages.all()).toEqual([{ chatNo: 'a' }, { chatNo: 'b', receiver: '2' }])
  expect(told.mock.calls).toMatchObject([[{ payload: { path: '/pages/chat/chat?rid=2' } }]])
  settings.extensions = true
})

it.each([
  ['30', 30, 31],
  ['m-b', 'm-b', 'm-a'],
])('removes the badge of a chat read up to %s without telling another back end', (read, same, newer) => {
  settings.extensions = false
  logIn('one')
  useSocket().websocketInit()
  last().open()
  const badges = vi.fn()
  bus.on('getChatList', (rows: Conversation[]) => badges(rows.map(({ unread_count }) => unread_count)))
  useSocket().markRead(7, read)
  expect(last().sent).toMatchObject([{ serverType: 1 }])
  const chats = (latest: Id) => [7, 8].map((id) => ({ id, unread_count: 2, last_message: { id: latest } }))
  for (const latest of [same, newer]) last().receive({ serverType: 1, subData: chats(latest) })
  expect(badges.mock.calls).toEqual([[[0, 2]], [[2, 2]]])
  settings.extensions = true
})
