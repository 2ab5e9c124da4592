/** The records that the IM cloud and its client exchange. */
export type ImScene = 'private' | 'group'

/** A conversation. Its id is that of the other user or of the group. */
export interface ImTarget {
  scene: ImScene
  id: string
}

export interface ImFace {
  name: string
  avatar: string
}

/** The cloud sends a file's object key as `url`. `messageRecords.ts` turns it into an address. */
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

/** Unanswered calls are repeated after a lost connection, so each must be idempotent. */
export interface ImCalls {
  conversations(arg: object): ImContent
  history(arg: ImTarget & { lastTimestamp?: number; limit: number }): { content: ImMessage[] }
  send(arg: ImTarget & ImDraft): ImMessage
  /** `timestamp` is that of the last message that the user has seen. Later messages stay unread, even if they arrive
   *  during the call. */
  markRead(arg: ImTarget & { timestamp: number }): void
  /** Takes the conversation off the list until it has a message after `timestamp`. */
  remove(arg: ImTarget & { timestamp: number }): void
  pin(arg: ImTarget & { top: boolean }): void
  recall(arg: { ids: string[] }): void
  delete(arg: { ids: string[] }): void
  /** Returns those of the given `ids` whose group the caller belongs to. The call changes nothing: members get their
   *  groups' events without it, too. */
  subscribe(arg: { ids: string[] }): string[]
  leave(arg: object): void
}

export type ImEvent =
  | { event: 'message'; data: ImMessage }
  /** The messages were read or recalled. */
  | { event: 'changed'; data: ImMessage[] }
  | { event: 'deleted'; data: string[] }
  | { event: 'conversations'; data: ImContent }

/** What the cloud sends. The client begins each connection with `{ hello: id, since }`. The cloud answers with what the
 *  client has missed after event number `since`, and then with `ready`, the number of the latest event. Without `since`
 *  it sends no earlier events. */
export type ImReply =
  | { ready: number }
  | { refused: string }
  | { call: number; result?: unknown; error?: string; status?: number }
  | (ImEvent & { number: number })

/** In ms. A message can be recalled for this long after it was sent. */
export const RECALL_TIME = 180_000

export const targetOf = ({ groupId, senderId, receiverId = '' }: ImMessage, ownId: string): ImTarget =>
  groupId ? { scene: 'group', id: groupId } : { scene: 'private', id: senderId === ownId ? receiverId : senderId }

/** The objects in a payload that hold the `url` of a file, so that callers can replace it. */
export const filesIn = ({ type, payload }: ImDraft): { url?: string }[] =>
  type === 'video' ? [payload.video, payload.thumbnail].filter((one) => !!one) : payload.url ? [payload] : []
