/** Collections, and the lists of an author's works. */
import * as news from '../../../src/api/news'
import { workState, workStatus } from '../../../src/model/creator'
import { answer, refuse, type Ask } from '../../answers'
import { isOfKind, isPublished, items, newTag, tags, type Item } from '../../data/news'
import { showCard } from '../../data/newsViews'
import { itemsTagged, isMine, isWanted, ownsTag } from '../../data/newsRights'
import type { User } from '../../data/people'
import { isReported } from '../../data/reports'
import { stamp } from '../../data/seed'
import { done, ok, paged } from '../../lists'
import { ownItem } from '../feed/access'
import { ownTag } from './writing'

answer(news.newsDoTop, (ask) => {
  ownItem(ask, ask.text('news_id')).pinned = ask.number('action') === 1 ? Date.now() : 0
  return done
})

// Collections

const named = (ask: Ask) => ask.text('name').trim() || refuse(422, '请输入合集名称')

answer(news.newsTagAll, (ask) => ok(tags.filter((tag) => ownsTag(tag, ask.user()))))
answer(news.newsTagCreate, (ask) => ({ ...done, data: newTag(named(ask), ask.user().id) }))
answer(news.newsTagEdit, (ask) => {
  const tag = ownTag(ask, 'id') ?? refuse(404, '合集不存在')
  tag.name = named(ask)
  return done
})
answer(news.newsTagLineCreate, (ask) => {
  ownItem(ask, ask.text('related_id')).tag = ownTag(ask, 'user_tag_id')?.id
  return done
})
answer(news.newsTagLineDelete, (ask) => {
  ownItem(ask, ask.text('id')).tag = undefined
  return done
})
answer(news.newsTagDelete, (ask) => {
  const tag = ownTag(ask, 'id') ?? refuse(404, '合集不存在')
  tags.splice(tags.indexOf(tag), 1)
  for (const item of items) if (item.tag === tag.id) item.tag = undefined
  return done
})

// Lists by author

const rows = (ask: Ask, chosen: Item[], { dated = true } = {}) => ({
  ...done,
  data: {
    data: paged(ask, chosen, (item) => ({
      ...showCard(item, ask.me),
      is_release: isPublished(item) ? workState.published : workState.scheduled,
      ...(dated && { createdAt: item.draft ? '' : stamp(item.at) }),
      is_refused: item.refused,
    })).data,
  },
})

answer(news.tagNewsList, (ask) => rows(ask, itemsTagged(ask.number('collection_id'), ask.me)))

/** Only the author sees the anonymous works. */
export function worksOf(ask: Ask, uid: number, news_type: number): Item[] {
  return items
    .filter(
      (item) =>
        item.by === uid &&
        isPublished(item) &&
        isOfKind(item, news_type) &&
        (isMine(item, ask.me) || (!item.anonymous && isWanted(item, ask.me))),
    )
    .toSorted((a, b) => b.pinned - a.pinned)
}

/** Only the author sees which works were reported or refused. */
function ownWorks(ask: Ask, me: User, kind: number, status: number): Item[] {
  const published = worksOf(ask, me.id, kind)
  if (status === workStatus.published) return published
  if (status === workStatus.reported) return published.filter(isReported)
  const refused = items.filter((item) => item.refused && isMine(item, me) && isOfKind(item, kind))
  if (status === workStatus.refused) return refused
  return [...published, ...refused].toSorted((a, b) => b.pinned - a.pinned || b.at - a.at)
}

answer([news.createCenter, news.getPersonalHomeNewsList], (ask) => {
  const uid = ask.number('uid', ask.me?.id)
  const kind = ask.number('news_type', -1)
  if (uid !== ask.me?.id) return rows(ask, worksOf(ask, uid, kind), { dated: false })
  return rows(ask, ownWorks(ask, ask.me, kind, ask.number('status', workStatus.published)))
})

answer(news.scheduledNews, (ask) => {
  const me = ask.user()
  const waiting = items.filter((item) => isMine(item, me) && !item.draft && !isPublished(item))
  return rows({ ...ask, limit: waiting.length || 1 }, waiting)
})
