/** Conversations between two people, and what each of them made of theirs. */
import { readFileSync } from 'node:fs'
import type {
  ChatHistory,
  ChatMessage,
  ChatMessageType,
  ChatPeer,
  ChatRelation,
  ChatUser,
  Conversation,
} from '../../src/model/chat'
import { addressOf, people, type User } from './people'
import { blocks, follows } from './relations'
import { onShelf, rooms, type Room } from './rooms'
import { ago, DAY, sequence, stamp } from './seed'

interface Message {
  id: number
  from: User
  messageType: ChatMessageType
  content: string
  chatNo: string
  created_at: string
}
interface Side {
  user: User
  /** The latest message that was read, and up to which the conversation was deleted. */
  read: number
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
const chats: Chat[] = []

const newSide = (user: User): Side => ({ user, read: 0, cleared: 0, deleted: new Set(), top: 0, muted: false })

export const sideOf = ({ sides }: Chat, me: User): Side => sides.find(({ user }) => user === me)!
export const peerOf = ({ sides }: Chat, me: User): User => sides.find(({ user }) => user !== me)!.user
export const chatsOf = (me: User) => chats.filter(({ sides }) => sides.some(({ user }) => user === me))

export function chatBetween(me: User, other: User): Chat {
  const known = chatsOf(me).find((chat) => peerOf(chat, me) === other)
  if (known) return known
  const chat: Chat = { id: nextChat(), sides: [newSide(me), newSide(other)], messages: [] }
  chats.push(chat)
  return chat
}

/** What this side still has of the conversation. */
export const messagesOf = (chat: Chat, me: User): Message[] => {
  const { cleared, deleted } = sideOf(chat, me)
  return chat.messages.filter(({ id }) => id > cleared && !deleted.has(id))
}

export const markRead = (chat: Chat, me: User): void => void (sideOf(chat, me).read = chat.messages.at(-1)?.id ?? 0)

export function say(chat: Chat, from: User, values: Omit<Message, 'id' | 'from' | 'created_at'>, at = stamp()) {
  const message: Message = { id: nextMessage(), from, created_at: at, ...values }
  chat.messages.push(message)
  // Who writes has read what came before.
  markRead(chat, from)
  return message
}

// As the app sees them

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

/** Pinned ones first, then by their latest message. */
export function conversationsOf(me: User): Conversation[] {
  const rows = chatsOf(me).flatMap((chat): Conversation[] => {
    const messages = messagesOf(chat, me)
    const last = messages.at(-1)
    if (!last) return []
    const { top, read } = sideOf(chat, me)
    return [
      {
        id: chat.id,
        sort: top,
        unread_count: messages.filter(({ id, from }) => id > read && from !== me).length,
        last_message: showMessage(chat, last),
        relation: relationIn(chat, me),
        $user1Id_info: showUser(chat.sides[0].user),
        $user2Id_info: showUser(chat.sides[1].user),
      },
    ]
  })
  return rows.sort(
    (a, b) => b.sort - a.sort || b.last_message.timestamp.localeCompare(a.last_message.timestamp) || b.id - a.id,
  )
}

// Sample content: days back, who wrote, and the text or what was sent

/** The card with which a listing is sent. */
function cardOf({ JYLX, LRLX, name, HX, MJ, CX, SJ, ZJ, cover = '', uuid }: Room): string {
  const label = ['Quorvi优选', HX, `${MJ}m²`, CX].join('/')
  const price = JYLX === '出售' ? `${SJ}万` : `${ZJ}元/月`
  return JSON.stringify({ type: 'room', JYLX, LRLX, name, label, price, cover: addressOf(cover), id: uuid })
}
function fileOf(path: string): string {
  const filename = path.split('/').at(-1)!
  return JSON.stringify({ path, filename, size: 48_128, ext: filename.split('.').at(-1) })
}

function sample(text: string, from: User): Pick<Message, 'messageType' | 'content'> {
  const [, kind, rest = ''] = /^\[(.+?)\] ?(.*)$/.exec(text) ?? []
  if (kind === '图片') return { messageType: 2, content: rest }
  if (kind === '文件') return { messageType: 4, content: fileOf(rest) }
  const home =
    kind && rooms.find((room) => room.with_user === from.id && room.SJ && room.HX?.startsWith(rest) && onShelf(room))
  return home ? { messageType: 7, content: cardOf(home) } : { messageType: 1, content: text }
}

/** In the day or the evening; what is less than a day back has just been written. */
function timeOf(days: number): string {
  if (days < 1) return ago(days / 8)
  const midnight = new Date().setHours(0, 0, 0, 0)
  return stamp(midnight - Math.floor(days) * DAY + (21 - (days % 1) * 12) * 3_600_000)
}

for (const section of readFileSync(new URL('../samples/chats.txt', import.meta.url), 'utf8')
  .split(/^# /m)
  .slice(1)) {
  const [head = '', ...lines] = section.trim().split('\n')
  const [first, second, pinned] = head.split(' ')
  const [me, other] = [first, second].map((name) => people.find(({ card_name }) => card_name === name)!) as [User, User]
  const chat = chatBetween(me, other)
  for (const line of lines) {
    const [, days, side, text = ''] = /^(\S+) ([<>]) (.+)$/.exec(line)!
    const from = side === '>' ? me : other
    say(chat, from, { ...sample(text, from), chatNo: '' }, timeOf(Number(days)))
    // Only the last day's messages are still unread.
    if (Number(days) >= 1) markRead(chat, side === '>' ? other : me)
  }
  if (pinned) sideOf(chat, me).top = Date.now()
}
