/** Notices from the system, and of what other users did. */
import type { InboxKind } from '../../src/model/message'
import { itemOf, pageOfItem, type Item } from './news'
import type { User } from './people'
import { sequence, stamp } from './seed'

export type Words = string | (() => string)
export const wordsOf = (content: Words) => (typeof content === 'string' ? content : content())

export interface StoredMessage {
  id: number
  to: number
  type: InboxKind | 'push'
  title: string
  /** The text, or a function if the text can become outdated. The function runs each time the text is shown. */
  content: Words
  image?: string
  path?: string
  /** The id of the user whose action the notice reports; 0 for an anonymous member of a circle. To show this user, call
   *  `speakerOn`: it leaves out the names of anonymous users. */
  from?: number
  /** The id of the news item that the notice is about. */
  item?: number
  /** The notice announces an answer that the recipient has paid for. */
  bought?: boolean
  read_at: string | null
  top: number
  created_at: string
}

const nextMessage = sequence(40_001)
/** Latest first. */
export const messages: StoredMessage[] = []

type New = Pick<StoredMessage, 'to' | 'type' | 'title' | 'content'> & Partial<StoredMessage>
export function addNotice(values: New): StoredMessage {
  const message = { id: nextMessage(), read_at: null, top: 0, created_at: stamp(), ...values }
  messages.unshift(message)
  return message
}

export const isUnread = (message: StoredMessage) => !message.read_at && messages.includes(message)

export const pageOf = (about: Item | User) =>
  'news_type' in about ? pageOfItem(about) : `/pages/mi/information/ownHomepage?id=${about.id}`

export type Deed = '评论' | '回复' | '提到' | '关注' | '邀请' | '回答'

export const itemBehind = (message: StoredMessage) => itemOf(message.item)
