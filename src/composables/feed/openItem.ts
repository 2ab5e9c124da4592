/** Opens a news item from a feed, or its author's page. */
import type { Id } from '@/model/answer'
import { authorOf, type FeedItem } from '@/model/feed'
import { newsType } from '@/model/news'
import { pageRecord, push } from '@/platform/pages'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'
import { reportHeat, reportRead } from './tracking'

export interface OpenOptions {
  /** What the page of a video or an article gets in its query, beside the usual values. */
  pass?: { video?: ('newsId' | 'hots')[]; article?: 'hots'[] }
  avatarNeedsLogin?: boolean
  /** A tap on an avatar does nothing. */
  stillAvatars?: boolean
}

/** Loads the article page's code ahead, for the first tap. */
const fetchArticlePage = () =>
  void pageRecord('pages/home/informationDetails/index')
    ?.load()
    .catch(() => {})

export function useOpenItem({ pass = {}, avatarNeedsLogin, stillAvatars }: OpenOptions) {
  setTimeout(fetchArticlePage, 3000)
  let author: Id | undefined

  function open(item: FeedItem) {
    const { id, uuid, hots } = item
    if (!uuid) return
    author = authorOf(item)
    const more = (names: readonly ('newsId' | 'hots')[] = []) =>
      Object.fromEntries(names.map((name) => [name, name === 'newsId' ? id : hots]))
    if (item.news_type === newsType.question) return void push({ path: '/pages/topic/topic', query: { uuid } })
    if (item.news_type === newsType.answer)
      return void push({ path: '/pages/home/informationDetails/qaDetails', query: { uuid } })
    reportRead(id)
    if (item.news_type === newsType.video)
      return void push({ path: '/pages/video/listLook/index/index', query: { id: uuid, ...more(pass.video) } })
    reportHeat(id, author)
    const promote = (isOn(item.promotes) && item.promote) || 'promote'
    const query = { uuid, promote, uid: author, newsId: id, ...more(pass.article) }
    void push({ path: '/pages/home/informationDetails/index', query })
  }

  function openAuthor(item: FeedItem) {
    const id = authorOf(item)
    if (!id || stillAvatars || (avatarNeedsLogin && !Viflogin())) return
    author = id
    void push({ path: '/pages/mi/information/ownHomepage', query: { id } })
  }

  return { open, openAuthor, /** The author of the item opened last. */ lastAuthor: () => author }
}
