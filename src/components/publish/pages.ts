/** The pages on which an author's works are read and edited. */
import type { Work } from '@/model/creator'
import { feedType } from '@/model/feed'
import { newsType as kinds, type NewsItem } from '@/model/news'
import type { PagePath, Query } from '@/platform/pages'

interface PageAddress {
  path: PagePath
  query: Query
}

export function readingPage({ newsType, uuid, hots }: Work): PageAddress | undefined {
  const query = { uuid, hots }
  switch (newsType) {
    case feedType.article:
    case feedType.micro:
    case feedType.room:
      return { path: '/pages/home/informationDetails/index', query }
    case feedType.question:
      return { path: '/pages/topic/topic', query }
    case feedType.answer:
      return { path: '/pages/home/informationDetails/qaDetails', query }
    case feedType.video:
    case feedType.notifiedVideo:
      return { path: '/pages/video/listLook/index/index', query: { id: uuid, hots } }
    default:
      return undefined
  }
}

const shortTexts: Record<number, string> = {
  [feedType.micro]: 'wechat',
  [feedType.question]: 'Q',
  [feedType.answer]: 'QA',
}

export function editingPage({ newsType, uuid }: Work): PageAddress {
  const type = shortTexts[newsType]
  if (type) return { path: '/pages/redact/article/releaseWechat', query: { type, uuid, type2: 'modify' } }
  const isVideo = newsType === feedType.video || newsType === feedType.notifiedVideo
  return {
    path: `/pages/redact/article/${isVideo ? 'articleVideo' : 'articleEdit'}`,
    query: { id: uuid, type: 'modify' },
  }
}

/** The editor of a draft or of a refused item. The keys of `shortTexts` come from `feedType`, but a `news_type` finds
 *  the right entry, too: both have the same codes for micro-posts, questions and answers. */
export function draftPage({ news_type, uuid }: Pick<NewsItem, 'news_type' | 'uuid'>): PageAddress {
  const type = shortTexts[news_type]
  if (type) return { path: '/pages/redact/article/releaseWechat', query: { type, uuid, type2: 'modify' } }
  const editor = news_type === kinds.video ? 'articleVideo' : 'articleEdit'
  return { path: `/pages/redact/article/${editor}`, query: { id: uuid } }
}
