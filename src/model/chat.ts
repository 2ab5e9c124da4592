/** The frames of the chat connection. Their inconsistent spelling is the chat server's. */
import type { Id } from './answer'

/** A frame's `serverType`. */
export const frameKind = {
  message: 0,
  list: 1,
  history: 2,
  relation: 3,
  pin: 6,
  unpin: 7,
  status: 14,
  peer: 15,
  deleteMessages: 17,
  readAll: 18,
  deleteChat: 19,
  /** A message from a page outside the chat. */
  card: 20,
  edit: 21,
  error: 1000,
  heartbeat: 1001,
} as const

export const messageKind = { text: 1, picture: 2, video: 3, file: 4, voice: 5, listing: 7, invite: 8 } as const
export type ChatMessageType = (typeof messageKind)[keyof typeof messageKind]

/** In characters. `SocketInput` refuses longer texts, since a very large message makes the server close the
 *  connection. */
export const LONGEST_MESSAGE = 10_000
export const TOO_LONG = '消息过长，请分几次发送'

export interface ChatMessage {
  /** Empty until the server has confirmed the user's own message. */
  id: Id
  messageType: ChatMessageType
  /** Chat numbers. */
  sender: string
  receiver: string
  /** Text, an object key, or the JSON text of a record. */
  content: string
  timestamp: string
  /** The number that the sender's app gives the message. */
  chatNo?: string
  isRead?: boolean
  isDisable?: boolean
  ip?: string
  sort?: number
  isSendSuccess?: 'sending' | boolean
}

export type OutgoingMessage = Pick<ChatMessage, 'messageType' | 'content' | 'sender' | 'receiver'> & {
  hasImage: false
  sort: 1
  chatNo: string
}

export interface SendStatus {
  chatNo: string
  IsSendSuccess: boolean
  messageId: Id
}

export interface ChatUser {
  /** The chat number. */
  UNumber: string
  Uid: Id
  Nickname: string
  Avatar: string
}

/** How the user relates to the other person. */
export interface ChatRelation {
  isFollowing: boolean
  isBlocked: boolean
  IsMute: boolean
}

/** 1: the user follows the other person. 2: the other person follows the user. 3: both. 0: neither. */
type Following = 0 | 1 | 2 | 3

export interface Conversation {
  /** The conversation's id, not a user's. Requests send it as `chatWithUserId`, in spite of that name. */
  id: number
  /** Above 0 while pinned. */
  sort: number
  unread_count: number
  last_message: ChatMessage
  relation: ChatRelation
  $user1Id_info: ChatUser
  $user2Id_info: ChatUser
}

export interface ChatHistory {
  Sender: ChatUser
  Receiver: ChatUser
  chatWithUserId: number
  is_mutual_following: Following
  relation: ChatRelation
  /** Newest first. */
  users: ChatMessage[]
}

export interface ChatPeer {
  Sender: ChatUser
  Receiver: ChatUser
  is_mutual_following: Following
  senderRelation: ChatRelation
}

export const followingText = (code: unknown): string => ['', '已关注', '回关', '相互关注'][Number(code)] || '未关注'

const previews: Record<number, string> = {
  [messageKind.picture]: '[图片]',
  [messageKind.video]: '[视频]',
  [messageKind.file]: '[文件]',
  [messageKind.voice]: '[语音]',
  6: '[位置]',
  [messageKind.listing]: '[图文]',
  [messageKind.invite]: '[图文]',
}

export function previewOf(message?: Partial<ChatMessage> | null): string {
  const [type, content] = [Number(message?.messageType), String(message?.content ?? '')]
  const characters = [...content]
  if (type === messageKind.text && characters.length > 20) return `${characters.slice(0, 20).join('')}...`
  return previews[type] || content
}
