/** Notices of the product, and what other users did towards a user. */
import type { MessageType } from '../../src/model/message'
import { itemOf, pageOfItem, type Item } from './news'
import type { User } from './people'
import { sequence, stamp } from './seed'

export interface StoredMessage {
  id: number
  to: number
  type: MessageType | 'push'
  title: string
  content: string
  image?: string
  path?: string
  /** Who acted, or 0 for somebody nameless, and on what. */
  from?: number
  item?: number
  /** Whether the comment still stands whose words it carries. */
  stands?: () => boolean
  read_at: string | null
  top: number
  created_at: string
}

const nextMessage = sequence(40_001)
/** Latest first. */
export const messages: StoredMessage[] = []

type New = Pick<StoredMessage, 'to' | 'type' | 'title' | 'content'> & Partial<StoredMessage>
export function leave(message: New): void {
  messages.unshift({ id: nextMessage(), read_at: null, top: 0, created_at: stamp(), ...message })
}

/** What a message leads to: the item, or who acted. */
export const pageOf = (about: Item | User) =>
  'news_type' in about ? pageOfItem(about) : `/pages/mi/information/ownHomepage?id=${about.id}`

export type Deed = '评论' | '回复' | '提到' | '关注' | '邀请' | '回答'

/** A deleted comment's words go out of the notices too. */
export const wordsOf = ({ stands, content }: StoredMessage) => (stands?.() === false ? '该评论已删除' : content)

export const itemBehind = (message: StoredMessage) => itemOf(message.item)
