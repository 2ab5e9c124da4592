/** Simulates the hosted IM cloud: who may connect, and what each call does. */
import { createHash, randomBytes, timingSafeEqual } from 'node:crypto'
import type { Bag } from '../../../src/api/endpoint'
import { RECALL_TIME, type ImCalls, type ImPayload, type ImReply } from '../../../src/platform/im/records'
import { directoryUser } from '../../../src/tables/imDirectory'
import { BROKEN, Refusal, refuse } from '../../answers'
import { hasAccepted } from '../../data/customers'
import { notify } from '../../data/events'
import { groupsOf } from '../../data/groups'
import {
  accountOf,
  sendEvent,
  conversationsOf,
  followEvents,
  receiversOf,
  historyOf,
  lastTime,
  membersOf,
  addCloudMessage,
  messagesById,
  showMessage,
  sideOf,
  talkOf,
  type Posted,
  type Talk,
} from '../../data/imCloud'
import { GONE, isGone } from '../../data/people'
import { apart } from '../../data/relations'
import { each, list, number, record, text, textOrNumber, textUpTo, type Field } from '../../fields'
import { entryOf, recordOf } from '../../json'
import { simulatesServices, platform } from '../../platform'
import '../../samples/imCloud'
import { isProved, prove, sessionOf, type Session } from '../../sessions'
import { sendTo, socketAt } from '../../sockets'

// Login of the demo account

const SIGNED_IN = 'im directory user'
/**
 * Without the environment variable, or with an empty one, every start draws a new password: 9
 * random bytes become 12 base64url characters. Sessions proved earlier are not affected by the
 * comparison in the login below.
 */
const password = process.env.QUORVI_IM_PASSWORD || randomBytes(9).toString('base64url')
export const imSignIn = process.env.QUORVI_IM_PASSWORD
  ? ''
  : `即时通讯演示账号  ${directoryUser.uuid}  密码 ${password}`

/**
 * Hashing brings both passwords to 32 bytes, because timingSafeEqual throws when its inputs differ
 * in length. A value that is not a string is hashed like an empty one, so update does not throw on
 * it.
 */
const digest = (secret: unknown) =>
  createHash('sha256')
    .update(typeof secret === 'string' ? secret : '')
    .digest()

platform.post('/im/login', async (context) => {
  const given = recordOf(await context.req.json())
  const known = given.username === directoryUser.uuid && timingSafeEqual(digest(given.password), digest(password))
  const session = sessionOf(context.req.header('authorization'))
  // The proof is tied to the session named by the authorization header, and mayEnter looks for it
  // there when the socket opens. Without a session nothing is stored, although the answer still
  // reports whether the password matched.
  if (known && session) prove(session, SIGNED_IN, Infinity)
  return context.json({ known })
})

/**
 * Users connect under their own id, written as a string. The directory account also needs the
 * proof from the login, so knowing its uuid is not enough.
 */
const mayEnter = (session: Session, id: unknown) =>
  id === String(session.user.id) || (id === directoryUser.uuid && isProved(session, SIGNED_IN))

// Calls

const upTo = (length: number) => textUpTo(length, '消息过长')
const file = record({ url: upTo(200) })
const offer = record({ ...each(upTo(200), 'name', 'cover'), ...each(upTo(50), 'HX', 'MJ', 'JE') })

/** What phones may send, by type of message. A `notice` says that an invitation to cooperate was accepted. */
const payloads: Record<string, Field<object>> = {
  text: record({ text: upTo(700) }),
  image: file,
  video: record({ video: file, thumbnail: file }),
  audio: record({ url: upTo(200), duration: number }),
  order: record(each(upTo(20), 'number', 'goods', 'price')),
  notice: record({
    invite: text,
    room: offer,
    client: offer,
    user: record({ id: textOrNumber, ...each(upTo(200), 'nickname', 'avatar') }),
  }),
}
const readDraft = record({
  ...each(upTo(64), 'messageId', 'type'),
  notification: record(each(upTo(200), 'title', 'body')),
})

/**
 * A scene other than 'group', or none, counts as private.
 */
const needTalk = (me: string, { scene, id }: Bag) =>
  talkOf(me, { scene: scene === 'group' ? 'group' : 'private', id: text(id) }) ?? refuse(404, '聊天对象不存在')

/**
 * The caller's timestamp is capped at the last message of the talk, so a clock that runs ahead
 * cannot mark messages that are still to come. With the last message at 700, 900 becomes 700; a
 * missing or unreadable timestamp becomes 0.
 */
const seenIn = (talk: Talk, { timestamp }: Bag) => Math.min(Number(timestamp) || 0, lastTime(talk))

/**
 * Unknown ids and messages from talks without the caller drop out silently, so the result can be
 * shorter than the list of ids, or empty.
 */
const chosen = (me: string, { ids }: Bag) =>
  list(text)(ids)
    .flatMap((id) => messagesById.get(id) ?? [])
    .filter(({ talk }) => membersOf(talk).includes(me))

/**
 * Yields a function of the recipient, because showMessage renders the same message differently for
 * each viewer.
 */
const changed = (messages: Posted[]) => (to: string) => ({
  event: 'changed' as const,
  data: messages.map((message) => showMessage(message, to)),
})

const calls: { [Name in keyof ImCalls]: (me: string, arg: Bag) => ReturnType<ImCalls[Name]> } = {
  conversations: conversationsOf,
  subscribe: (me, { ids }) => list(text)(ids).filter((id) => groupsOf(me).some(({ uuid }) => uuid === id)),
  leave() {},

  history(me, arg) {
    // A missing or zero timestamp starts from the newest message.
    const before = Number(arg.lastTimestamp) || Infinity
    const older = historyOf(needTalk(me, arg), me).filter(({ timestamp }) => timestamp < before)
    // Between 1 and 50: nothing or 0 gives 10, -5 gives 1 and 200 gives 50.
    const limit = Math.min(50, Math.max(1, Number(arg.limit) || 10))
    return { content: older.slice(-limit).map((message) => showMessage(message, me)) }
  },

  send(me, arg) {
    const { messageId = '', type = '', notification: { title = '', body = '' } = {} } = readDraft(arg)
    const before = messagesById.get(messageId)
    // A repeated send returns the stored message and triggers no second event or notification.
    // This comes before the other checks, so a retry succeeds even if the talk or the payload
    // would now be refused.
    if (before?.from === me) return showMessage(before, me)
    const talk = needTalk(me, arg)
    const payload = entryOf(payloads, type)?.(arg.payload) as ImPayload | undefined
    // At this point `before` can only be somebody else's message with the same id, which must not
    // be overwritten.
    if (before || !messageId || !payload) refuse(422, '消息格式不正确')
    // A group has no pair, so both names stay undefined and the next two checks pass.
    const [one, other] = (talk.pair ?? []).map(accountOf)
    if ([one, other].some((person) => person && isGone(person))) refuse(403, GONE)
    if (one && other && apart(one, other)) refuse(403, '对方拒绝接收你的消息')
    if (type === 'notice' && !hasAccepted({ id: Number(me) }, payload)) refuse(403, '请先同意邀请')
    const message = addCloudMessage(talk, me, {
      messageId,
      type,
      payload,
      ...(title && { notification: { title, body } }),
    })
    const hearers = receiversOf(talk, me)
    sendEvent(hearers, (to) => ({ event: 'message', data: showMessage(message, to) }))
    // The receivers may include the sender, whose other tabs need the event but who gets no
    // notification.
    for (const to of hearers) if (to !== me) notify('cloudMessage', message, to)
    return showMessage(message, me)
  },

  markRead(me, arg) {
    const talk = needTalk(me, arg)
    const side = sideOf(talk, me)
    const seen = seenIn(talk, arg)
    // Gathered before side.read moves, since the filter depends on the old value. With read at 100
    // and seen at 300, it finds messages from others after 100 and up to 300.
    const unread = talk.messages.filter(
      ({ from, timestamp }) => from !== me && timestamp > side.read && timestamp <= seen,
    )
    // A late call with an older timestamp must not turn read messages unread again.
    side.read = Math.max(side.read, seen)
    // In a private talk the sender learns that the message was read; in a group the change goes to
    // the reader alone.
    if (unread.length) sendEvent(talk.pair ?? [me], changed(unread))
  },

  pin(me, arg) {
    sideOf(needTalk(me, arg), me).top = arg.top === true
    sendEvent([me])
  },

  remove(me, arg) {
    const talk = needTalk(me, arg)
    // Messages that arrive after the moment the caller saw stay beyond the `removed` mark.
    Object.assign(sideOf(talk, me), { removed: seenIn(talk, arg), top: false })
    sendEvent([me])
  },

  recall(me, arg) {
    const messages = chosen(me, arg)
    // Both checks cover the whole selection before the first message changes, so a refusal leaves
    // everything as it was.
    if (messages.some(({ from }) => from !== me)) refuse(403, '只能撤回自己的消息')
    // Messages already recalled are skipped, so repeating a recall neither fails on the time limit
    // nor sends another event.
    const open = messages.filter(({ recalled }) => !recalled)
    if (open.some(({ timestamp }) => Date.now() - timestamp >= RECALL_TIME)) refuse(422, '已超过可撤回的时间')
    for (const message of open) message.recalled = true
    // The selection may span several talks with different receivers, hence one event per talk with
    // just its own messages.
    for (const talk of new Set(open.map((message) => message.talk)))
      sendEvent(receiversOf(talk, me), changed(open.filter((message) => message.talk === talk)))
  },

  delete(me, arg) {
    for (const message of chosen(me, arg)) sideOf(message.talk, me).deleted.add(message)
    // Another tab may still be sending one of these messages. The cloud doesn't know that message yet, but the event
    // must contain its id, so that the other tab stops sending it.
    const ids = list(text)(arg.ids)
    sendEvent([me], () => ({ event: 'deleted', data: ids }))
  },
}

/**
 * Turns failures into replies, so a bad call does not end the connection. A Refusal passes on its
 * own message and status; other errors are logged and answered with a general text and 500. `call`
 * is echoed to let the client match reply and request.
 */
function replyTo(me: string, { call, name, arg }: Bag): ImReply {
  try {
    const run = entryOf(calls, text(name)) ?? refuse(404, '没有这个操作')
    return { call: Number(call), result: run(me, recordOf(arg)) }
  } catch (error) {
    if (!(error instanceof Refusal)) console.error('IM call', error)
    const { message, status } = error instanceof Refusal ? error : { message: BROKEN, status: 500 }
    return { call: Number(call), error: message, status }
  }
}

if (simulatesServices)
  socketAt('/_platform/im', {
    open(socket, session) {
      const send = (reply: ImReply) => sendTo(socket, reply)
      // Empty until a hello is accepted. The first frame is therefore taken as a hello, and later
      // ones as calls.
      let me = ''
      return (frame) => {
        if (me) return send(replyTo(me, frame))
        if (!mayEnter(session, frame.hello)) {
          send({ refused: '请重新登录' })
          return socket.close()
        }
        me = String(frame.hello)
        // `since` lets a returning client name where it left off. Following ends with the socket,
        // or events would still be sent to a closed one.
        const { latest, stop } = followEvents(me, typeof frame.since === 'number' ? frame.since : Infinity, send)
        socket.on('close', stop)
        send({ ready: latest })
      }
    },
  })
