/** What travels over the chat connection. The mixed spellings are the chat server's own. */
import type { Id } from './answer'

/** 1 text, 2 picture, 3 video, 4 file, 7 listing card, 8 invitation to work together. */
export type ChatMessageType = 1 | 2 | 3 | 4 | 7 | 8

export interface ChatMessage {
  /** Empty until the server has confirmed an own message. */
  id: Id
  messageType: ChatMessageType
  /** Chat numbers. */
  sender: string
  receiver: string
  /** Text, an object key, or the JSON text of a record. */
  content: string
  timestamp: string
  /** The sending client's own number for it. */
  chatNo?: string
  isRead?: boolean
  isDisable?: boolean
  ip?: string
  sort?: number
  isSendSuccess?: 'sending' | boolean
}

export interface ChatUser {
  /** The chat number. */
  UNumber: string
  Uid: Id
  Nickname: string
  Avatar: string
}

/** How the user stands to the other one. */
export interface ChatRelation {
  isFollowing: boolean
  isBlocked: boolean
  IsMute: boolean
}

/** 1 the user follows, 2 the other one does, 3 both, 0 neither. */
type Following = 0 | 1 | 2 | 3

export interface Conversation {
  /** Goes back as `chatWithUserId`. */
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
