/** What the IM cloud and its client say to each other. Ids are text throughout. */
export type ImScene = 'private' | 'group'

/** A conversation, by the peer's or the group's id. */
export interface ImTarget {
  scene: ImScene
  id: string
}

export interface ImFace {
  name: string
  avatar: string
}

/** Files travel as object keys; the client hands out addresses. Custom types have members of their own. */
export interface ImPayload {
  text?: string
  url?: string
  /** In ms. */
  duration?: number
  video?: { url: string }
  thumbnail?: { url: string }
  [member: string]: unknown
}

export interface ImDraft {
  messageId: string
  type: string
  payload: ImPayload
  /** For the receiver's push message. */
  notification?: { title: string; body: string }
}

export interface ImMessage extends ImDraft {
  timestamp: number
  senderId: string
  senderData: ImFace
  receiverId?: string
  groupId?: string
  status: 'sending' | 'success' | 'fail'
  /** Private messages only. */
  read?: boolean
  recalled: boolean
}

export interface ImConversation {
  type: ImScene
  userId?: string
  groupId?: string
  data: ImFace
  unread: number
  top: boolean
  lastMessage: ImMessage
}

export interface ImContent {
  conversations: ImConversation[]
  unreadTotal: number
}

/** Every call may be repeated after a lost connection. */
export interface ImCalls {
  conversations(arg: object): ImContent
  history(arg: ImTarget & { lastTimestamp?: number; limit: number }): { content: ImMessage[] }
  send(arg: ImTarget & ImDraft): ImMessage
  /** These two reach up to the message of that time: what comes while they are on their way is new. */
  markRead(arg: ImTarget & { timestamp: number }): void
  remove(arg: ImTarget & { timestamp: number }): void
  pin(arg: ImTarget & { top: boolean }): void
  recall(arg: { ids: string[] }): void
  delete(arg: { ids: string[] }): void
  /** Answers with the groups that the caller is in. */
  subscribe(arg: { ids: string[] }): string[]
  leave(arg: object): void
}

export type ImEvent =
  | { event: 'message'; data: ImMessage }
  /** Read or recalled. */
  | { event: 'changed'; data: ImMessage[] }
  | { event: 'deleted'; data: string[] }
  | { event: 'conversations'; data: ImContent }

/** A connection begins with `{ hello: id, since }`; what was missed since that event comes before `ready`. */
export type ImReply =
  | { ready: number }
  | { refused: string }
  | { call: number; result?: unknown; error?: string; status?: number }
  | (ImEvent & { number: number })

/** For so many ms a message can be recalled. */
export const RECALL_TIME = 180_000

export const targetOf = ({ groupId, senderId, receiverId = '' }: ImMessage, ownId: string): ImTarget =>
  groupId ? { scene: 'group', id: groupId } : { scene: 'private', id: senderId === ownId ? receiverId : senderId }

/** The records in a payload that name a file. */
export const filesIn = ({ type, payload }: ImDraft): { url?: string }[] =>
  type === 'video' ? [payload.video, payload.thumbnail].filter((one) => !!one) : payload.url ? [payload] : []
