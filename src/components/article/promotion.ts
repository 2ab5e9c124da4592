/** What can be promoted: how it is shown, and which products there are for it. */
import { circleArticleInfo } from '@/api/circle'
import type { commodityList } from '@/api/commodity'
import { particulars } from '@/api/news'
import { projectDetailNew, SecondRoomDetail } from '@/api/room'
import type { PayLabel } from '@/components/pay/orders'
import type { Id } from '@/model/answer'
import type { NewsItem } from '@/model/news'
import { plainText } from '@/utils/plainText'

export interface Promoted {
  /** By which the order names it. */
  id: Id
  cover?: string
  title: string
  facts: (string | undefined)[]
}

interface Kind {
  label: PayLabel
  group: NonNullable<Parameters<typeof commodityList>[0]>['group']
  load(id: string): Promise<Promoted>
}

export const promotions: Record<string, Kind> = {
  1: {
    label: 'extensionRoom',
    group: 'HOUSE_TRAFFIC_PAY',
    async load(key) {
      const { id, cover, name = '', room } = (await SecondRoomDetail({ id: key })).data
      return { id, cover, title: name, facts: [room?.LPMC] }
    },
  },
  2: {
    label: 'extensionProject',
    group: 'HOUSE_TRAFFIC_PAY',
    async load(id) {
      const { LPFM, LPMC, LPDZ } = (await projectDetailNew({ project: id })).data
      return { id, cover: LPFM, title: LPMC, facts: [LPDZ] }
    },
  },
  3: {
    label: 'extension',
    group: 'NEWS_PROMOTE',
    async load(id) {
      const answer = await particulars({ new: id })
      const { title, cover, detail, created_at, writer, comment_count } = answer.data ?? (answer as NewsItem)
      return {
        id,
        cover: cover?.[0],
        title: title || plainText(detail.contnet),
        facts: [created_at, writer?.ip_city && `来自${writer.ip_city}`, `${comment_count ?? 0} 评论`],
      }
    },
  },
  4: {
    label: 'extensionCircle',
    group: 'QW_TRAFFIC_PAY',
    async load(id) {
      const { content, circles_user_model } = (await circleArticleInfo({ circles_article_id: id })).data
      return { id, cover: circles_user_model?.avatar, title: content, facts: ['圈文'] }
    },
  },
}
