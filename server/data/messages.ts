/** Notices of the product, and what other users did towards a user. */
import type { MessageType } from '../../src/model/message'
import { itemOf, pageOfItem, type Item } from './news'
import type { User } from './people'
import { sequence, stamp } from './seed'

export type Words = string | (() => string)
export const wordsOf = (content: Words) => (typeof content === 'string' ? content : content())

export interface StoredMessage {
  id: number
  to: number
  type: MessageType | 'push'
  title: string
  /** Worked out anew each time where it can become untrue. */
  content: Words
  image?: string
  path?: string
  /** Who acted, or 0 for somebody nameless, and on what. */
  from?: number
  item?: number
  /** The user has paid for it: no block silences it. */
  bought?: boolean
  read_at: string | null
  top: number
  created_at: string
}

const nextMessage = sequence(40_001)
/** Latest first. */
export const messages: StoredMessage[] = []

type New = Pick<StoredMessage, 'to' | 'type' | 'title' | 'content'> & Partial<StoredMessage>
export function leave(values: New): StoredMessage {
  const message = { id: nextMessage(), read_at: null, top: 0, created_at: stamp(), ...values }
  messages.unshift(message)
  return message
}

export const isUnread = (message: StoredMessage) => !message.read_at && messages.includes(message)

/** What a message leads to: the item, or who acted. */
export const pageOf = (about: Item | User) =>
  'news_type' in about ? pageOfItem(about) : `/pages/mi/information/ownHomepage?id=${about.id}`

export type Deed = '评论' | '回复' | '提到' | '关注' | '邀请' | '回答'

export const itemBehind = (message: StoredMessage) => itemOf(message.item)
