import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { inviteConfirm } from '../src/api/broker'
import { frameKind, type ChatHistory, type ChatMessage, type ChatPeer, type Conversation } from '../src/model/chat'
import { listen } from './app'
import { as } from './as'
import { people, type User } from './data/people'
import { follows } from './data/relations'
import { onShelf, rooms } from './data/rooms'
import { sampleInvitation } from './samples/invitations'
import { issueCredential, startSession } from './sessions'

const [, agent, , , , , critic] = people as User[]
let server: Server
beforeAll(async () => void (server = await listen(0, '127.0.0.1')))
afterAll(() => void (server.closeAllConnections(), server.close()))

/** Connects a chat client of the user. `ask` sends a frame and returns the answer, `next` waits for a frame with a
 *  given `serverType`. */
async function browser(user: User) {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/connect?token=${issueCredential(startSession(user)).token}`)
  const came: { serverType: number; subData: unknown; content?: { error: string } }[] = []
  socket.on('message', (data) => came.push(JSON.parse(String(data))))
  await new Promise((resolve) => socket.on('open', resolve))
  const next = <T>(serverType: number) =>
    expect
      .poll(() => came.find((frame) => frame.serverType === serverType), { interval: 5 })
      .toBeTruthy()
      .then(() => {
        const [frame] = came.splice(
          came.findIndex((one) => one.serverType === serverType),
          1,
        )
        return (frame!.content ?? frame!.subData) as T
      })
  const ask = <T>(serverType: number, subData: unknown = {}, receiver = user.u_number, answer = serverType) => {
    socket.send(JSON.stringify({ serverType, receiver, subData }))
    return next<T>(answer)
  }
  const write = (to: User, content: string, chatNo = '1a', messageType = 1) =>
    ask<{ IsSendSuccess: boolean; messageId: number }>(0, { messageType, content, chatNo }, to.u_number, 14)
  const row = async (peer: User) =>
    (await ask<Conversation[]>(1)).find((one) =>
      [one.$user1Id_info, one.$user2Id_info].some(({ UNumber }) => UNumber === peer.u_number),
    )
  return { ask, next, write, row }
}

it('delivers a message at once, and lists the conversation for both users', async () => {
  const [from, to] = [await browser(agent!), await browser(critic!)]
  expect(await from.row(critic!)).toBeUndefined()

  const status = await from.write(critic!, '你好，想请教一个数据')
  expect(status).toMatchObject({ IsSendSuccess: true, chatNo: '1a' })
  expect(await to.next<ChatMessage>(0)).toMatchObject({
    id: status.messageId,
    content: '你好，想请教一个数据',
    sender: agent!.u_number,
    receiver: critic!.u_number,
  })
  expect(await from.row(critic!)).toMatchObject({ unread_count: 0, last_message: { id: status.messageId } })
  expect(await to.row(agent!)).toMatchObject({ unread_count: 1, last_message: { id: status.messageId } })

  const history = await to.ask<ChatHistory>(2, { withUserNo: agent!.u_number, page: 1, pageSize: 10 })
  expect(history.users.map(({ id }) => id)).toEqual([status.messageId])
  // Loading messages doesn't mark them as read. Frame 18 marks them, up to the given message.
  const see = (messageId: number) => to.ask(18, { chatWithUserId: history.chatWithUserId, messageId })
  await see(status.messageId - 1)
  await to.ask(18, { messageId: status.messageId - 1 })
  expect((await to.row(agent!))!.unread_count).toBe(1)
  await see(status.messageId)
  expect((await to.row(agent!))!.unread_count).toBe(0)

  // Deleting a conversation up to a message keeps the messages after it.
  await to.ask(19, { chatWithUserId: history.chatWithUserId, messageId: status.messageId - 1 })
  expect(await to.row(agent!)).toBeDefined()

  // Deleting a message removes it only for the user who deletes it.
  expect(await to.ask(17, { messagesIds: [status.messageId] })).toEqual({ data: true })
  expect(await to.row(agent!)).toBeUndefined()
  expect(await from.row(critic!)).toBeDefined()

  await to.ask(3, { chatWithUserId: history.chatWithUserId, action: 0 })
  expect(await from.write(critic!, '还在吗', '1b')).toMatchObject({ IsSendSuccess: false })
  expect(await from.next(1000)).toEqual({ error: '对方拒绝接收你的消息' })
})

it('tells the sender that the receiver has deactivated the account', async () => {
  const [from, gone] = [await browser(agent!), people[30]!]
  const { phone } = gone
  gone.phone = ''
  expect(await from.write(gone, '还在吗', '9z')).toMatchObject({ IsSendSuccess: false })
  gone.phone = phone
})

it('stores a repeated message once, and shows it on the sender’s other devices', async () => {
  const [from, tablet, to] = [await browser(agent!), await browser(agent!), await browser(people[7]!)]
  const status = await from.write(people[7]!, '只发一次', '3c')
  expect(await from.write(people[7]!, '只发一次', '3c')).toEqual(status)
  expect(await tablet.next(0)).toMatchObject({ id: status.messageId, chatNo: '3c' })
  expect(await to.row(agent!)).toMatchObject({ unread_count: 1 })
  const messagesIds = [status.messageId]
  expect(await from.ask(17, { messagesIds })).toEqual({ data: true })
  expect(await tablet.next(17)).toEqual({ data: true, messagesIds })
  expect(await tablet.ask(17, { messagesIds })).toEqual({ data: true })
})

it('refuses an endless message number', async () => {
  const from = await browser(agent!)
  const message = { messageType: 1, content: '你好', chatNo: 'a'.repeat(65) }
  expect(await from.ask(0, message, critic!.u_number, 1000)).toEqual({ error: '填写的内容过长' })
})

it('fills a listing’s card from the stored record, not from what the sender wrote', async () => {
  const [from, to] = [await browser(people[8]!), await browser(people[9]!)]
  const { uuid, name } = rooms.find(onShelf)!
  const card = { type: 'room', id: uuid, name: '一线海景别墅', price: '1万', cover: 'https://elsewhere.test/1.png' }
  await from.write(people[9]!, JSON.stringify(card), '5a', 7)
  const { content } = await to.next<ChatMessage>(0)
  expect(JSON.parse(content)).toMatchObject({ type: 'room', id: uuid, name })
  expect(content).not.toMatch(/一线海景别墅|1万"|elsewhere/)
  expect(await from.write(people[9]!, JSON.stringify({ ...card, id: 'none' }), '5b', 7)).toMatchObject({
    IsSendSuccess: false,
  })
})

it('accepts only cards of real invitations, and marks them as accepted afterwards', async () => {
  const [from, to] = [await browser(people[2]!), await browser(agent!)]
  const invitation = JSON.parse(JSON.stringify(sampleInvitation('room'))) as { invite: string; client_id: number }
  for (const [writer, reader, forged] of [
    [from, agent, { invite: 'none' }],
    [from, agent, { client_id: 1 }],
    [to, people[2], { sendUser: agent!.id }],
  ] as const) {
    const status = await writer.write(reader!, JSON.stringify({ ...invitation, ...forged }), '2a', 8)
    expect([status.IsSendSuccess, await writer.next(1000)]).toEqual([false, { error: '邀请不存在' }])
  }
  const better = { ...invitation, ZLYJ: '1', customerName: '大客户', name: '豪宅' }
  const { messageId } = await from.write(agent!, JSON.stringify(better), '2b', 8)
  const edit = { messageId, content: JSON.stringify({ ...invitation, ZLYJ: '10', status: 1 }) }

  expect(await from.ask(21, edit, agent!.u_number, 1000)).toEqual({ error: '不能修改这条消息' })
  expect(await to.ask(21, edit, agent!.u_number, 1000)).toEqual({ error: '请先同意邀请' })
  await as(2)(inviteConfirm, invitation)
  await to.ask(21, edit)
  const { content } = await from.next<{ content: string }>(21)
  expect(JSON.parse(content)).toEqual({ ...invitation, status: 1 })
})

it('pins, mutes, follows, reads and deletes only the chosen conversation', async () => {
  const [me, first, second] = people.slice(20, 23) as [User, User, User]
  const own = await browser(me)
  for (const [peer, at] of [
    [first, 0],
    [second, 1],
  ] as const)
    for (const text of ['在吗', '在的']) await (await browser(peer)).write(me, text, `${text} ${at}`)
  const rows = async () => {
    const list = await own.ask<Conversation[]>(1)
    return list.map(({ id, sort, unread_count, relation, $user1Id_info: one, $user2Id_info: two }) => ({
      id,
      with: one.Uid === me.id ? two.Uid : one.Uid,
      pinned: sort > 0,
      unread: unread_count,
      ...relation,
    }))
  }
  const neighbour = {
    with: second.id,
    pinned: false,
    unread: 2,
    isFollowing: false,
    isBlocked: false,
    IsMute: false,
  }
  const chatWithUserId = (await rows())[1]!.id
  expect(await rows()).toMatchObject([neighbour, { with: first.id, unread: 2 }])
  const relate = (action: number) => own.ask(3, { chatWithUserId, action })

  // 1: the user follows the other one. 2: the other one follows the user.
  const following = async (one: typeof own, { u_number: withUserNo }: User) =>
    (await one.ask<ChatPeer>(frameKind.peer, { withUserNo })).is_mutual_following
  follows.set(first, me.id, true)
  expect([await following(own, first), await following(await browser(first), me)]).toEqual([2, 1])

  await own.ask(frameKind.pin, { chatWithUserId })
  await relate(2)
  await relate(4)
  expect(await rows()).toMatchObject([
    { with: first.id, pinned: true, IsMute: true, isFollowing: true, isBlocked: false, unread: 2 },
    neighbour,
  ])
  await own.ask(frameKind.unpin, { chatWithUserId })
  for (const action of [3, 5, 0]) await relate(action)
  expect(await rows()).toMatchObject([
    neighbour,
    { pinned: false, IsMute: false, isFollowing: false, isBlocked: true, unread: 0 },
  ])
  await relate(1)
  await own.ask(frameKind.readAll, { chatWithUserId })
  expect(await rows()).toMatchObject([neighbour, { isBlocked: false, unread: 0 }])
  await own.ask(frameKind.deleteChat, { chatWithUserId })
  expect(await rows()).toMatchObject([neighbour])
  const history = (one: typeof own, { u_number }: User) =>
    one.ask<ChatHistory>(frameKind.history, { withUserNo: u_number, page: 1, pageSize: 10 })
  expect((await history(own, first)).users).toEqual([])
  expect((await history(own, second)).users).toHaveLength(2)
  await own.ask(frameKind.readAll)
  expect(await rows()).toMatchObject([{ ...neighbour, unread: 0 }])
  expect(await (await browser(first)).row(me)).toBeDefined()

  // The newest messages come first, and the second page goes on with the older ones.
  const page = async (number: number) =>
    (await own.ask<ChatHistory>(2, { withUserNo: second.u_number, page: number, pageSize: 1 })).users.map(
      ({ content }) => content,
    )
  expect([await page(1), await page(2), await page(3)]).toEqual([['在的'], ['在吗'], []])
})
