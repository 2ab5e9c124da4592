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

/** `newsType` and `news_type` have the same codes for these kinds. */
const shortTexts: Record<number, string> = {
  [feedType.micro]: 'wechat',
  [feedType.question]: 'Q',
  [feedType.answer]: 'QA',
}

function editorOf(kind: number, isVideo: boolean, uuid: string, type?: 'modify'): PageAddress {
  const short = shortTexts[kind]
  if (short) return { path: '/pages/redact/article/releaseWechat', query: { type: short, uuid, type2: 'modify' } }
  return { path: `/pages/redact/article/${isVideo ? 'articleVideo' : 'articleEdit'}`, query: { id: uuid, type } }
}

/** A poll has the card of a micro-post, but its text is HTML, like an article's. */
export const editingPage = ({ newsType, news_type, uuid }: Work) => {
  const isVideo = newsType === feedType.video || newsType === feedType.notifiedVideo
  return editorOf(news_type === kinds.vote ? news_type : newsType, isVideo, uuid, 'modify')
}

/** The editor of a draft or of a refused item. */
export const draftPage = ({ news_type, uuid }: Pick<NewsItem, 'news_type' | 'uuid'>) =>
  editorOf(news_type, news_type === kinds.video, uuid)
