/** The kinds of content that can be promoted. `load` reads what the promotion page shows about an item. `group` names
 *  the promotion packages that the user can buy for it. */
import { circleArticleInfo } from '@/api/circle'
import type { commodityList } from '@/api/commodity'
import { particulars } from '@/api/news'
import { projectDetailNew, SecondRoomDetail } from '@/api/room'
import type { PayLabel } from '@/components/pay/orders'
import type { Id } from '@/model/answer'
import { promotionType } from '@/model/promotion'
import { itemOf } from '@/utils/answers'
import { bodyText } from '@/model/bodyText'

interface Promoted {
  /** The id that the order contains. */
  id: Id
  cover?: string
  title: string
  facts: (string | undefined)[]
}

interface Kind {
  label: PayLabel
  group: NonNullable<Parameters<typeof commodityList>[0]>['group']
  load(id: string): Promise<Promoted | undefined>
}

/** Some answers hold the record in `data`, others are the record. */
const recordOf = <T>(answer: { data: T }): T => answer.data ?? (answer as unknown as T)

export const promotions: Record<number, Kind> = {
  [promotionType.listing]: {
    label: 'extensionRoom',
    group: 'HOUSE_TRAFFIC_PAY',
    async load(key) {
      const { id, cover, name = '', room } = recordOf(await SecondRoomDetail({ id: key }))
      return { id, cover, title: name, facts: [room?.LPMC] }
    },
  },
  [promotionType.project]: {
    label: 'extensionProject',
    group: 'HOUSE_TRAFFIC_PAY',
    async load(id) {
      const { LPFM, LPMC, LPDZ } = recordOf(await projectDetailNew({ project: id }))
      return { id, cover: LPFM, title: LPMC, facts: [LPDZ] }
    },
  },
  [promotionType.news]: {
    label: 'extension',
    group: 'NEWS_PROMOTE',
    async load(id) {
      const item = itemOf(await particulars({ new: id }))
      if (!item) return undefined
      const { title, cover, detail, news_type, created_at, writer, comment_count } = item
      return {
        id,
        cover: cover?.[0],
        title: title || bodyText(news_type, detail.contnet),
        facts: [created_at, writer?.ip_city && `来自${writer.ip_city}`, `${comment_count ?? 0} 评论`],
      }
    },
  },
  [promotionType.circlePost]: {
    label: 'extensionCircle',
    group: 'QW_TRAFFIC_PAY',
    async load(id) {
      const { content, circles_user_model } = (await circleArticleInfo({ circles_article_id: id })).data
      return { id, cover: circles_user_model?.avatar, title: content, facts: ['圈文'] }
    },
  },
}
