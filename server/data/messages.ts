/** Notices of the product, and what other users did towards a user. */
import type { MessageType } from '../../src/model/message'
import { comments } from './comments'
import { itemOf, pageOfItem, type Item } from './news'
import { userOf, type User } from './people'
import { apart, follows } from './relations'
import { sequence, stamp } from './seed'

export interface StoredMessage {
  id: number
  to: number
  type: MessageType | 'push'
  title: string
  content: string
  image?: string
  path?: string
  /** Who acted, and on what. */
  from?: number
  item?: number
  /** The comment whose words it carries. */
  comment?: number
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

export type Deed = '评论' | '回复' | '提到' | '关注' | '邀请'

/** Tells a user that another one did something towards him, unless he doesn't want to hear of it. Here a block silences. */
export function tell(
  to: number,
  from: User,
  deed: Deed,
  {
    item,
    content = '',
    comment,
    path = pageOf(item ?? from),
  }: { item?: Item; content?: string; comment?: number; path?: string } = {},
): void {
  const user = userOf(to)
  const deaf = user?.comment_notify === 2 || (user?.comment_notify === 1 && !follows.has(user, from.id))
  if (!user || user === from || apart(user, from) || (deaf && (deed === '评论' || deed === '回复'))) return
  leave({ to, type: 'call_me', title: deed, content, path, from: from.id, item: item?.id, comment })
}

/** A deleted comment's words go out of the notices too. */
export const wordsOf = ({ comment, content }: StoredMessage) =>
  comment && !comments.has(comment) ? '该评论已删除' : content

export const itemBehind = (message: StoredMessage) => itemOf(message.item)
