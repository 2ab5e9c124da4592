/** One-to-one chat: what happens on each frame of the socket. */
import { frameKind, LONGEST_MESSAGE, messageKind, TOO_LONG, type ChatMessageType } from '../../../src/model/chat'
import { cooperationStatus } from '../../../src/model/customer'
import { refuse } from '../../answers'
import { onFrame, sendFrame, type Sent } from '../../chatSocket'
import {
  chatBetween,
  chatsOf,
  clearChat,
  conversationsOf,
  markRead,
  peerOf,
  addMessage,
  messageSentAs,
  showHistory,
  showMessage,
  showPeer,
  sideOf,
  type Chat,
} from '../../data/chats'
import { notify } from '../../data/events'
import { hasAccepted } from '../../data/customers'
import { ownInvitationCard, propertyCard } from '../../data/chatCards'
import { GONE, isGone, people, type User } from '../../data/people'
import { apart, blocks, follows } from '../../data/relations'
import { same } from '../../data/seed'
import { textUpTo } from '../../fields'
import { listOf, parsed, recordOf } from '../../json'
import { refreshUnread } from '../../push'
import '../../samples/chats'
import { followUser, blockUser } from '../profile/people'

/**
 * Never finds the user, so a message or chat request that gives the user's own number is refused
 * like one to an unknown number.
 */
const peerCalled = (me: User, number: unknown) => people.find((one) => one !== me && same(one.u_number, number))
const withPeer = (me: User, { arg }: Sent): Chat =>
  chatBetween(me, peerCalled(me, arg.withUserNo) ?? refuse(404, '聊天对象不存在'))
/**
 * Looks only through the user's own chats, so the id of a chat between two other people gives 404.
 */
const needChat = (me: User, { arg }: Sent): Chat =>
  chatsOf(me).find(({ id }) => same(id, arg.chatWithUserId)) ?? refuse(404, '会话不存在')

const statusIn = (content: unknown) => recordOf(parsed(content)).status

/**
 * A type without a maker keeps its text as the client sent it. For a type with one, the client's
 * JSON is only the input: the object that the maker returns is stored, and a false or undefined
 * result means that the message is refused.
 */
const cardMakers: Partial<
  Record<ChatMessageType, (me: User, sent: Record<string, unknown>) => object | false | undefined>
> = { [messageKind.invite]: ownInvitationCard, [messageKind.listing]: propertyCard }

/** Pages outside the chat send a message as `frameKind.card`, the chat itself as `frameKind.message`. */
for (const serverType of [frameKind.message, frameKind.card])
  onFrame(
    serverType,
    (me, { arg, to, socket }) => {
      // The client's own name for the message. Successful and failed answers both return it, so
      // the client can tell which message they are about.
      const chatNo = textUpTo(64)(arg.chatNo ?? '')
      const stored = ({ id }: { id: number }) => ({ chatNo, IsSendSuccess: true, messageId: id })
      // Idempotent: a client that missed the answer sends the message again.
      const before = messageSentAs(me, chatNo)
      // Comes before the checks below, so a repeat gets the id of the stored message even if one
      // of the two has blocked the other since.
      if (before) return stored(before)

      const fail = (text: string) => refuse(422, text, { subData: { chatNo, IsSendSuccess: false, messageId: '' } })
      const other = peerCalled(me, to) ?? fail('聊天对象不存在')
      const messageType = Number(arg.messageType) as ChatMessageType
      const sent = typeof arg.content === 'string' ? arg.content : ''
      const makeCard = cardMakers[messageType]
      const card = makeCard?.(me, recordOf(parsed(sent)))
      // Without a card this falls back to the raw text. For the types with a maker, the check of
      // `makeCard && !card` refuses that text before it can be stored.
      const content = card ? JSON.stringify(card) : sent
      if (isGone(other)) fail(GONE)
      if (blocks.has(me, other.id)) fail('你已拉黑对方，取消拉黑后才能发送')
      if (apart(me, other)) fail('对方拒绝接收你的消息')
      if (!content.trim()) fail('不能发送空消息')
      if (!Object.values(messageKind).includes(messageType)) fail('消息格式不正确')
      if (makeCard && !card) fail(messageType === messageKind.invite ? '邀请不存在' : '房源不存在或已下架')
      // Measures what will be stored, so for a card the limit applies to the JSON made here, not
      // to the text that the client sent.
      if (content.length > LONGEST_MESSAGE) fail(TOO_LONG)
      // All refusals lie above this line. A refused message therefore isn't added to a chat, and
      // neither user gets a frame or a notification about it.
      const chat = chatBetween(me, other)
      const message = addMessage(chat, me, { messageType, content, chatNo })
      for (const { u_number } of [other, me])
        sendFrame(u_number, { serverType, subData: showMessage(chat, message) }, socket)
      notify('message', chat, message)
      return stored(message)
    },
    frameKind.status,
  )

onFrame(frameKind.list, (me) => conversationsOf(me))

/** Shows a change of the list of chats in the user's other tabs and devices. */
function showElsewhere(me: User, { socket }: Sent) {
  sendFrame(me.u_number, { serverType: frameKind.list, subData: conversationsOf(me) }, socket)
  refreshUnread(me)
}

onFrame(frameKind.history, (me, sent) => {
  const { page, pageSize } = sent.arg
  // Between 1 and 50. A missing size, 0 or a word gives 10, while 200 gives 50 and -3 gives 1.
  const size = Math.min(50, Math.max(1, Number(pageSize) || 10))
  return showHistory(withPeer(me, sent), me, Math.max(1, Number(page) || 1), size)
})

/**
 * The client sends the index as `action`: 0 blocks, 1 unblocks, 2 mutes, 3 unmutes, 4 follows and
 * 5 unfollows. The order is thus part of the protocol, and a new action belongs at the end.
 */
const relations: ((me: User, chat: Chat, other: User) => void)[] = [
  (me, _, other) => void blockUser(me, other),
  (me, _, other) => blocks.set(me, other.id, false),
  (me, chat) => void (sideOf(chat, me).muted = true),
  (me, chat) => void (sideOf(chat, me).muted = false),
  (me, _, other) => void followUser(me, other),
  (me, _, other) => follows.set(me, other.id, false),
]
onFrame(frameKind.relation, (me, sent) => {
  const chat = needChat(me, sent)
  const change = relations[Number(sent.arg.action)] ?? refuse(422, '没有这个操作')
  change(me, chat, peerOf(chat, me))
  showElsewhere(me, sent)
  return { data: true }
})

// `top` keeps the time of pinning, and 0 means not pinned. These are functions so that the time is
// read on each frame, not once when the module loads.
for (const [serverType, top] of [
  [frameKind.pin, () => Date.now()],
  [frameKind.unpin, () => 0],
] as const)
  onFrame(serverType, (me, sent) => {
    sideOf(needChat(me, sent), me).top = top()
    showElsewhere(me, sent)
    return { data: true }
  })

onFrame(frameKind.peer, (me, sent) => showPeer(withPeer(me, sent), me))

/** Deletes messages only for this user. */
onFrame(frameKind.deleteMessages, (me, sent) => {
  const ids = listOf(sent.arg.messagesIds)
  // Maps each message the user could delete to its chat. The keys are strings because a client may
  // send ids as numbers or as strings.
  const chats = new Map(chatsOf(me).flatMap((chat) => chat.messages.map(({ id }) => [String(id), chat])))
  const found = ids.flatMap((id) => {
    const chat = chats.get(String(id))
    return chat ? [{ chat, id: Number(id) }] : []
  })
  // All or nothing: if one of two ids belongs to a stranger's chat, `found` has one entry, 1 isn't
  // 2, and neither message is deleted. An empty list also answers false.
  const data = ids.length > 0 && found.length === ids.length
  if (data) {
    for (const { chat, id } of found) sideOf(chat, me).deleted.add(id)
    const subData = { data, messagesIds: ids }
    sendFrame(me.u_number, { serverType: frameKind.deleteMessages, subData }, sent.socket)
    showElsewhere(me, sent)
  }
  return { data }
})

onFrame(frameKind.readAll, (me, sent) => {
  const { chatWithUserId, messageId } = sent.arg
  // Without `chatWithUserId` the frame concerns all of the user's chats.
  const read = chatWithUserId === undefined ? chatsOf(me) : [needChat(me, sent)]
  // Uses `filter`, not `some`, because `markRead` has to run on every chat and `some` would stop
  // at the first that changed. Without a `messageId` the bound is `Infinity`. Other tabs are told
  // only if something changed.
  if (read.filter((chat) => markRead(chat, me, Number(messageId ?? Infinity))).length) showElsewhere(me, sent)
  return { data: true, chatWithUserId, messageId }
})

onFrame(frameKind.deleteChat, (me, sent) => {
  clearChat(needChat(me, sent), me, Number(sent.arg.messageId ?? Infinity))
  showElsewhere(me, sent)
  return { data: true }
})

/** Messages can't be edited, with one exception: an invited user can mark the invitation as accepted. */
onFrame(frameKind.edit, (me, { arg, socket }) => {
  const message = chatsOf(me)
    .flatMap(({ messages }) => messages)
    .find(({ id }) => same(id, arg.messageId))
  // An id that isn't in the user's chats leaves `message` undefined and ends here too. The sender
  // can't accept their own invitation.
  if (message?.messageType !== messageKind.invite || message.from === me) refuse(403, '不能修改这条消息')
  if (statusIn(arg.content) !== cooperationStatus.accepted) refuse(422, '邀请状态不正确')
  // Starts from the stored card and changes only its status. Of the content that the client sent,
  // nothing but the status is read, so an edit can't alter the rest of the card.
  const card = recordOf(parsed(message.content))
  if (!hasAccepted(me, card)) refuse(403, '请先同意邀请')
  message.content = JSON.stringify({ ...card, status: cooperationStatus.accepted })
  const subData = { messageId: message.id, content: message.content }
  for (const { u_number } of [message.from, me]) sendFrame(u_number, { serverType: frameKind.edit, subData }, socket)
  return subData
})

onFrame(frameKind.heartbeat, () => 'pong', 1002)
