/** Finds the news item that a call names, and refuses callers who may not read or change it. */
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
  return isMine(item, ask.user()) ? item : refuse(403, '只有作者可以操作')
}
