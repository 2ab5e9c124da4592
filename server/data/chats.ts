/** Conversations between two people. */
import type {
  ChatHistory,
  ChatMessage,
  ChatMessageType,
  ChatPeer,
  ChatRelation,
  ChatUser,
  Conversation,
} from '../../src/model/chat'
import { type User } from './people'
import { blocks, follows } from './relations'
import { sequence, stamp } from './seed'

export interface Message {
  id: number
  from: User
  messageType: ChatMessageType
  content: string
  chatNo: string
  created_at: string
}
interface Side {
  user: User
  /** The id of the latest message that this user has read. */
  read: number
  /** The user has deleted the conversation up to the message with this id, and sees only later messages. */
  cleared: number
  deleted: Set<number>
  /** When it was pinned. */
  top: number
  muted: boolean
}
export interface Chat {
  id: number
  sides: [Side, Side]
  /** Oldest first. */
  messages: Message[]
}

const nextChat = sequence(43_001)
const nextMessage = sequence(44_001)
export const chats: Chat[] = []

const newSide = (user: User): Side => ({ user, read: 0, cleared: 0, deleted: new Set(), top: 0, muted: false })

export const sideOf = ({ sides }: Chat, me: User): Side => sides.find(({ user }) => user === me)!
export const peerOf = ({ sides }: Chat, me: User): User => sides.find(({ user }) => user !== me)!.user
export const chatsOf = (me: User) => chats.filter(({ sides }) => sides.some(({ user }) => user === me))

export function chatBetween(me: User, other: User): Chat {
  const existing = chatsOf(me).find((chat) => peerOf(chat, me) === other)
  if (existing) return existing
  const chat: Chat = { id: nextChat(), sides: [newSide(me), newSide(other)], messages: [] }
  chats.push(chat)
  return chat
}

const messagesOf = (chat: Chat, me: User): Message[] => {
  const { cleared, deleted } = sideOf(chat, me)
  return chat.messages.filter(({ id }) => id > cleared && !deleted.has(id))
}

const lastOf = ({ messages }: Chat, seen: number) => messages.findLast(({ id }) => id <= seen)?.id ?? 0

export function markRead(chat: Chat, me: User, seen = Infinity): boolean {
  const side = sideOf(chat, me)
  const last = lastOf(chat, seen)
  if (last <= side.read) return false
  side.read = last
  return true
}

export function clearChat(chat: Chat, me: User, seen = Infinity): void {
  markRead(chat, me, seen)
  const side = sideOf(chat, me)
  Object.assign(side, { cleared: Math.max(side.cleared, lastOf(chat, seen)), top: 0 })
}

/** By the sender's id and the number that the app gave the message. */
export const numberedMessages = new Map<string, Message>()
/** Finds a message by its number, so that a retry isn't stored as a second message. */
export const messageSentAs = (from: User, chatNo: string) => numberedMessages.get(`${from.id} ${chatNo}`)

export function addMessage(chat: Chat, from: User, values: Omit<Message, 'id' | 'from' | 'created_at'>, at = stamp()) {
  const message: Message = { id: nextMessage(), from, created_at: at, ...values }
  chat.messages.push(message)
  if (values.chatNo) numberedMessages.set(`${from.id} ${values.chatNo}`, message)
  return message
}

export const showMessage = (chat: Chat, { from, created_at, ...message }: Message): ChatMessage => ({
  ...message,
  sender: from.u_number,
  receiver: peerOf(chat, from).u_number,
  timestamp: created_at,
  isRead: true,
  isDisable: false,
  ip: '',
  sort: 1,
})

const showUser = ({ u_number, id, nickname, avatar }: User): ChatUser => ({
  UNumber: u_number,
  Uid: id,
  Nickname: nickname,
  Avatar: avatar,
})

const relationIn = (chat: Chat, me: User): ChatRelation => {
  const other = peerOf(chat, me)
  return {
    isFollowing: follows.has(me, other.id),
    isBlocked: blocks.has(me, other.id),
    IsMute: sideOf(chat, me).muted,
  }
}

export function showPeer(chat: Chat, me: User): ChatPeer {
  const other = peerOf(chat, me)
  return {
    Sender: showUser(me),
    Receiver: showUser(other),
    is_mutual_following: ((follows.has(me, other.id) ? 1 : 0) + (follows.has(other, me.id) ? 2 : 0)) as 0 | 1 | 2 | 3,
    senderRelation: relationIn(chat, me),
  }
}

export function showHistory(chat: Chat, me: User, page: number, size: number): ChatHistory {
  const { senderRelation: relation, ...people } = showPeer(chat, me)
  const newest = messagesOf(chat, me).toReversed()
  const users = newest.slice((page - 1) * size, page * size).map((message) => showMessage(chat, message))
  return { ...people, chatWithUserId: chat.id, relation, users }
}

export function conversationsOf(me: User): Conversation[] {
  const rows = chatsOf(me).flatMap((chat): Conversation[] => {
    const messages = messagesOf(chat, me)
    const last = messages.at(-1)
    if (!last) return []
    const { top, read } = sideOf(chat, me)
    const relation = relationIn(chat, me)
    const unread = messages.filter(({ id, from }) => id > read && from !== me)
    return [
      {
        id: chat.id,
        sort: top,
        unread_count: relation.isBlocked ? 0 : unread.length,
        last_message: showMessage(chat, last),
        relation,
        $user1Id_info: showUser(chat.sides[0].user),
        $user2Id_info: showUser(chat.sides[1].user),
      },
    ]
  })
  return rows.sort(
    (a, b) => b.sort - a.sort || b.last_message.timestamp.localeCompare(a.last_message.timestamp) || b.id - a.id,
  )
}
