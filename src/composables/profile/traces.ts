/** The tabs of "浏览收藏". */
import { browseFavoritesList as lists, delectComment, homeLike, newsCollectDelete, newsHistoryDelete } from '@/api/news'
import { mapPage } from '@/composables/mapPage'
import { accepted } from '@/composables/action'
import { tellItemChange } from '@/composables/feed/itemChange'
import type { Id, Paged } from '@/model/answer'
import { toNewsCard, type FeedItem } from '@/model/feed'
import type { NewsItem } from '@/model/news'
import type { CommentEntry } from '@/model/newsComment'
import type { ReportEntry } from '@/model/report'
import { isMissing } from '@/utils/answers'
import { timeAgo } from '@/utils/timeAgo'

export interface Trace {
  /** The id that the tab's removal sends. */
  key: Id
  item?: FeedItem
  comment?: CommentEntry
  report?: ReportEntry
}

export interface TraceTab {
  label: string
  load(page: Paged): Promise<{ data: Trace[] }>
  /** `send` resolves with the keys that could not be removed. */
  removal?: { text: string; send(keys: Id[]): Promise<Id[]> }
  /** Why the tab can't be edited. */
  locked?: string
}

const about = (news: NewsItem | undefined, key: Id | undefined, time?: string): Trace | undefined =>
  news?.uuid && key ? { key, item: toNewsCard(news, time && timeAgo(time)) } : undefined
const itself = (news: NewsItem) => about(news, news.uuid)
function commented(comment: CommentEntry) {
  const trace = about(comment.news, comment.id, comment.news?.created_at)
  return trace && { ...trace, comment }
}

const inOneRequest = (send: (keys: Id[]) => Promise<unknown>) => async (keys: Id[]) =>
  (await accepted(() => send(keys))) ? [] : keys

/** An entry that the server no longer has counts as removed, for example a reply whose parent comment is gone. */
const oneRequestEach = (send: (key: Id) => Promise<unknown>) => async (keys: Id[]) => {
  const remove = (key: Id) =>
    accepted(() => send(key).catch((failure) => isMissing(failure) || Promise.reject(failure)))
  const gone = await Promise.all(keys.map(remove))
  return keys.filter((_, at) => !gone[at])
}

async function uncollect(keys: Id[]) {
  const ids = keys.map(String)
  await newsCollectDelete({ ids })
  for (const uuid of ids) tellItemChange({ uuid, collect: false })
}
async function unlike(key: Id) {
  const uuid = String(key)
  await homeLike({ new: uuid, type: 'unlike' })
  tellItemChange({ uuid, like: false })
}

export const traceTabs: TraceTab[] = [
  {
    label: '历史',
    load: async (page) => mapPage(await lists.of_view(page), ({ news, id, view_at }) => about(news, id, view_at)),
    removal: { text: '删除', send: inOneRequest((ids) => newsHistoryDelete({ ids })) },
  },
  {
    label: '收藏',
    load: async (page) => mapPage(await lists.collect(page), itself),
    removal: { text: '取消收藏', send: inOneRequest(uncollect) },
  },
  {
    label: '评论',
    load: async (page) => mapPage(await lists.of_comment(page), commented),
    removal: { text: '删除', send: oneRequestEach((comment) => delectComment({ comment })) },
  },
  {
    label: '点赞',
    load: async (page) =>
      mapPage(await lists.of_like(page), ({ news, created_at }) => about(news, news?.uuid, created_at)),
    removal: { text: '取消点赞', send: oneRequestEach(unlike) },
  },
  { label: '赞赏', load: async (page) => mapPage(await lists.pay(page), itself), locked: '付费内容不能编辑' },
  {
    label: '举报',
    load: async (page) => mapPage(await lists.of_report(page), (report) => ({ key: report.id, report })),
    locked: '举报内容不可编辑，请耐心等待人员处理',
  },
]
