/*
 * Runs the real server and connects WebSocket clients to it that play the users' phones. `phone`
 * opens a socket, introduces itself with a `hello` frame and returns helpers that send a call and
 * wait for its answer. All frames received are kept, so a test can also look at the events that
 * were pushed in between. The tests share one server and its data, and therefore use different
 * accounts. Groups are created and edited over HTTP, and the sockets show what the members notice
 * of it.
 */
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { checktest, editgroup, groupChatList } from '../../../src/api/user'
import type { GroupChat } from '../../../src/model/message'
import type { ImContent, ImMessage, ImTarget } from '../../../src/platform/im/records'
import { app, listen } from '../../app'
import { as } from '../../as'
import { people } from '../../data/people'
import { askFriend } from '../../data/groups'
import { conversationsOf } from '../../data/imCloud'
import { blocks } from '../../data/relations'
import { endSession, issueCredential, startSession } from '../../sessions'
import { imSignIn } from './imCloud'

let server: Server
// Port 0 lets the system choose a free one, which `phone` then reads from the server's address.
beforeAll(async () => void (server = await listen(0, '127.0.0.1')))
afterAll(() => void (server.closeAllConnections(), server.close()))

/**
 * One type for all frames from the server: an answer has the `call` number of its question, the
 * greeting has `ready` or `refused`, and a pushed event has `event` and `data`.
 */
type Reply = Partial<{
  call: number
  result: unknown
  status: number
  ready: number
  refused: string
  event: string
  data: unknown
}>
/**
 * Accounts count from 1 but `people` from 0, so account 13 is `people[12]`.
 */
const idOf = (account: number) => String(people[account - 1]!.id)
const peer = (account: number): ImTarget => ({ scene: 'private', id: idOf(account) })
/**
 * Shared by all phones. A phone never forgets a frame, so a number used twice would find the
 * answer to the earlier call.
 */
let count = 0

/**
 * `hello` is merged over the default greeting: a test can introduce itself as someone else or add
 * `since`. Without a `session` a new one is started.
 */
async function phone(account: number, hello: object = {}, session = startSession(people[account - 1]!)) {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/_platform/im?token=${issueCredential(session).token}`)
  const came: Reply[] = []
  socket.on('message', (data) => came.push(JSON.parse(String(data))))
  await new Promise((resolve) => socket.on('open', resolve))
  // Looks through everything received so far, so an answer that arrives before the first look
  // isn't missed.
  const exchange = (frame: object, isAnswer: (reply: Reply) => boolean) => {
    socket.send(JSON.stringify(frame))
    return vi.waitUntil(() => came.find(isAnswer), { interval: 2, timeout: 10_000 })
  }
  const greeting = await exchange({ hello: idOf(account), ...hello }, (reply) => 'ready' in reply || 'refused' in reply)
  const call = (name: string, arg: object = {}, number = ++count) =>
    exchange({ call: number, name, arg }, (reply) => reply.call === number)
  return {
    socket,
    greeting,
    call,
    heard: (name: string) => came.filter(({ event }) => event === name).map(({ data }) => data),
    // The text is also the message's id. Sending the same text again therefore counts as a repeat,
    // and a test can recall or delete a message by its text.
    send: (to: ImTarget, text: string) => call('send', { ...to, messageId: text, type: 'text', payload: { text } }),
    history: async (of: ImTarget, lastTimestamp?: number) =>
      ((await call('history', { ...of, lastTimestamp, limit: 10 })).result as { content: ImMessage[] }).content,
    names: async () => ((await call('conversations')).result as ImContent).conversations.map(({ data }) => data.name),
  }
}

it('admits the session’s user and, with a password, the demo users, until the session ends', async () => {
  const session = startSession(people[0]!)
  const signIn = (password: string) =>
    app.request('/_platform/im/login', {
      method: 'POST',
      headers: { authorization: `Bearer ${issueCredential(session).token}` },
      body: JSON.stringify({ username: '200', password }),
    })
  // A wrong password must not open the demo account: below, `'200'` is still refused, just like
  // the id of account 2 in a session of account 1.
  await signIn('wrong')
  for (const hello of [idOf(2), '200']) expect((await phone(1, { hello }, session)).greeting.refused).toBeTruthy()
  await signIn(imSignIn.split(' ').at(-1)!)
  const { greeting, socket } = await phone(1, { hello: '200' }, session)
  expect(greeting.ready).toBe(0)
  endSession(session)
  // This wait is the check itself. If the server left the socket open, the test would run into its
  // time limit.
  await new Promise((resolve) => socket.on('close', resolve))
})

it('stores a repeated message once, loads history without gaps, and delivers missed messages', async () => {
  const [from, before] = [await phone(8), await phone(9)]
  before.socket.close()
  const texts = Array.from({ length: 12 }, (_, at) => `同时 ${at}`)
  // Sends 13 messages at once, the first text twice, of which 12 may be stored.
  await Promise.all([...texts, texts[0]!].map((text) => from.send(peer(9), text)))
  await from.call('recall', { ids: [texts[11]] })

  // `ready` from the earlier greeting marks the point from which this phone has missed something.
  const to = await phone(9, { since: before.greeting.ready })
  const missed = (to.heard('message') as ImMessage[]).map(({ payload }) => payload.text)
  expect(missed).toEqual([...texts.slice(0, 11), undefined])
  // Twelve messages came, but the recalled one doesn't count as unread.
  expect(to.heard('conversations')).toMatchObject([{ unreadTotal: 11 }])
  const newest = await to.history(peer(8))
  // A page has 10 messages, so `newest` begins with `texts[2]`, and the page before it brings the
  // first two. Nothing is lost or doubled at the border, although all were sent together.
  const all = [...(await to.history(peer(8), newest[0]!.timestamp)), ...newest]
  expect(all.map(({ messageId }) => messageId)).toEqual(texts)

  // Messages after `timestamp` stay unread: the phone may not have shown them yet.
  await to.call('markRead', { ...peer(8), timestamp: newest[0]!.timestamp })
  // Three of the 12 are read now, up to `texts[2]`. Of the nine others one is recalled, which
  // leaves 8.
  expect(conversationsOf(idOf(9)).unreadTotal).toBe(8)
  expect((await from.history(peer(9))).map(({ read }) => read)).toEqual(texts.slice(2).map((_, at) => at === 0))
  // `newest[8]` is `texts[10]`. The recalled message came later, so it stays behind as the
  // conversation's last one.
  await to.call('remove', { ...peer(8), timestamp: newest[8]!.timestamp })
  expect(conversationsOf(idOf(9))).toMatchObject({ unreadTotal: 0, conversations: [{ lastMessage: { payload: {} } }] })
})

it('restricts recalls, deletions, blocks and invitation cards to the users concerned', async () => {
  const [from, to] = [await phone(10), await phone(11)]
  await from.send(peer(11), '原话')
  expect((await to.call('recall', { ids: ['原话'] })).status).toBe(403)
  // Moves the clock 181 seconds ahead, when even the sender can no longer recall the message. It
  // is set back before the next calls.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 181_000)
  expect((await from.call('recall', { ids: ['原话'] })).status).toBe(422)
  clock.mockRestore()
  // The second id isn't known to the server yet. The event must name it all the same, so that a
  // window still sending it can drop it.
  const deleted = ['原话', '另一个窗口还在发']
  await to.call('delete', { ids: deleted })
  expect(to.heard('deleted')).toEqual([deleted])
  expect([(await to.history(peer(10))).length, (await from.history(peer(11))).length]).toEqual([0, 1])

  for (const type of ['invit', 'notice'])
    expect(
      (await from.call('send', { ...peer(11), messageId: type, type, payload: { invite: 'x' } })).status,
    ).toBeDefined()
  await from.send(peer(11), '还没读')
  const unread = () => conversationsOf(idOf(11)).unreadTotal
  const before = unread()
  blocks.set(people[10]!, people[9]!.id, true)
  expect((await from.send(peer(11), '被拒')).status).toBe(403)
  // The block also takes the messages that were already waiting from this sender out of the unread
  // count.
  expect(unread()).toBeLessThan(before)
})

it('lets members add others, rename the group and leave it, after which they get no messages', async () => {
  // Account 13 knows both 12 and 14, but 12 and 14 aren't friends, and 15 knows neither. So 12 can
  // bring in only 13, and 14 has to come through 13.
  askFriend(people[11]!, people[12]!, 1)
  askFriend(people[12]!, people[13]!, 1)
  const invited = JSON.stringify([13, 15].map(idOf))
  const made = await as(12)(checktest, { name: '群聊', avatar: '', user_id: 0, userList: invited })
  const { id: imid, uuid } = made.body.data as GroupChat
  const group: ImTarget = { scene: 'group', id: uuid }
  const edit = async (account: number, members: number[]) =>
    (await as(account)(editgroup, { imid, userList: JSON.stringify(members.map(idOf)) })).status
  const members = async () => JSON.parse((await as(12)(groupChatList)).body.list[0]!.userList) as string[]
  // Only contacts can be added.
  expect(await members()).toEqual([13, 12].map(idOf))
  const [owner, member, stranger] = [await phone(12), await phone(13), await phone(15)]

  expect([(await stranger.send(group, '外人')).status, (await stranger.call('history', group)).status]).toEqual([
    404, 404,
  ])
  // In order: a member can't dissolve the group, the owner can't leave it, an outsider doesn't
  // find it, and a member can add a contact. The last list lacks 12, who nevertheless stays.
  expect([await edit(13, []), await edit(12, [13]), await edit(15, [15]), await edit(13, [13, 14])]).toEqual([
    403, 403, 404, 200,
  ])
  expect(await members()).toEqual([13, 12, 14].map(idOf))
  expect((await as(13)(editgroup, { imid, name: ' ' })).status).toBe(422)
  await as(13)(editgroup, { imid, name: '新名字' })
  await owner.send(group, '退群前')
  expect(await member.names()).toEqual(['新名字'])

  blocks.set(people[12]!, people[11]!.id, true)
  await owner.send(group, '被拉黑的人说')
  // While 13 blocks 12, the group's history hides all that 12 wrote, the earlier message included.
  // The one event heard is that earlier message.
  expect([(await member.history(group)).length, member.heard('message').length]).toEqual([0, 1])
  blocks.set(people[12]!, people[11]!.id, false)

  // 13 leaves by sending a list without their own id. 14 is missing from it too, but remains a
  // member.
  await edit(13, [12])
  expect(await members()).toEqual([12, 14].map(idOf))
  await owner.send(group, '退群后')
  // Still one message, so nothing sent after leaving has arrived.
  expect([await member.names(), member.heard('message').length]).toEqual([[], 1])
  await edit(12, [])
  expect(await owner.names()).toEqual([])
})
