/** Finds the news item that a call names. Refuses drafts of others, and items for followers only to everybody else. */
import { refuse, type Ask } from '../../answers'
import { isPublished, itemOf, type Item } from '../../data/news'
import { isMine, mayRead } from '../../data/newsRights'

export function itemFor(ask: Ask, key: unknown): Item {
  const item = itemOf(key)
  if (!mayRead(item, ask.me)) refuse(404, item && isPublished(item) ? '该内容仅粉丝可见' : '内容不存在或已删除')
  return item
}
export const ownItem = (ask: Ask, key: unknown): Item => {
  const item = itemFor(ask, key)
  return isMine(item, ask.user()) ? item : refuse(403, '只有作者可以这样做')
}
