/** Opens the pages to which a news item leads. */
import type { Id } from '@/model/answer'
import type { NewsItem, Topic, NewsTag } from '@/model/news'
import { promotionType } from '@/model/promotion'
import { push } from '@/platform/pages'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'

const DETAILS = '/pages/home/informationDetails'

/** Anonymous people have the id 0 and no page. */
export const openPerson = (id?: Id) =>
  Number(id) ? push({ path: '/pages/mi/information/ownHomepage', query: { id } }) : undefined
export const openTopicNews = ({ id, title }: Topic) => push({ path: '/pages/topic/topicNews', query: { id, title } })
export const openQuestion = (uuid: string) => push({ path: '/pages/topic/topic', query: { uuid } })
export const openAnswer = (uuid: string) => push({ path: `${DETAILS}/qaDetails`, query: { uuid } })
export const openArticle = ({ uuid, promote }: Pick<NewsItem, 'uuid' | 'promote'>) =>
  push({ path: `${DETAILS}/index`, query: { uuid, promote: promote || 'promote' } })
export const openVideo = (uuid: string) => push({ path: '/pages/video/listLook/index/index', query: { id: uuid } })

export function openPromotion(id: string): void {
  if (Viflogin()) void push({ path: `${DETAILS}/promotionPage`, query: { id, type: promotionType.news } })
}

export const openCollection = ({ id, name }: NewsTag) =>
  push({ path: '/pages/redact/tags/tagNews', query: { type: 'other', id, name } })

/** With `writerId` the page also offers a reward. */
export const openSupporters = (
  type: '赞赏详情' | '付费详情',
  { uuid, title, writer, anonymous }: NewsItem,
  writerId?: Id,
) =>
  push({
    path: '/pages/mi/information/preciationDetails/preciationDetails',
    query: { type, uuid, tit: title, nick: isOn(anonymous) ? '' : writer?.nickname, ...(writerId && { writerId }) },
  })
