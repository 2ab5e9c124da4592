/** `payKinds` lists everything that can be paid for, except recharges. */
import { rewardGroup } from '@/api/broker'
import { getNewsCommodityOrder } from '@/api/commodity'
import { rewardPost } from '@/api/news'
import { circleRewardPost, getCommodityList } from '@/api/payment'
import type { Answer, Id } from '@/model/answer'
import {
  isDiscount,
  couponPurpose,
  type Coupon,
  type OrderForm,
  type PayChannel,
  type Variant,
  type CouponPurpose,
} from '@/model/money'
import { promotionType, type PromotionType } from '@/model/promotion'
import { coinsOf, fenOf, isMoney } from '@/utils/money'

export type PayLabel =
  | 'reward'
  | 'circleReward'
  | 'roomReward'
  | 'PERSON_PUBLISH'
  | 'MECHANISM_PUBLISH'
  | 'AGENCY_AUTH'
  | 'circleJoin'
  | 'circleRenewPay'
  | 'NEWS_BUY'
  | 'circleQuestion'
  | 'extensionRoom'
  | 'extensionProject'
  | 'extension'
  | 'extensionCircle'

/** A purchase as it was when the buyer tapped the button that pays. */
export interface Purchase {
  label: PayLabel
  channel: PayChannel
  commodity?: Id
  specification?: Id
  coupon?: Id
  /** In coins: a string for a reward, otherwise a number. */
  price: Id
  uuid?: Id
  uid?: Id
  writerId: number
  conapi?: { type: string; id: Id }
}

type Ordered = Omit<OrderForm, 'pay_type' | 'coupon_id' | 'commodity'> & { commodity?: Id }

export interface Offer {
  commodity: Id
  price?: number
  options?: Variant[]
}

interface PayKind {
  title: string
  terms?: string
  /** The buyer chooses the amount. */
  reward?: boolean
  /** Loads the product with its price or durations. */
  offer?(label: PayLabel, uuid: Id): Promise<Offer>
  /** The order needs a variant besides the commodity. */
  specified?: boolean
  coupons?: CouponPurpose
  order(purchase: Purchase): Ordered | Promise<Ordered>
}

function commodityIn<T>({ data, message }: Answer<{ commodity: T }>): T {
  if (data?.commodity) return data.commodity
  throw new Error(message && message !== 'success' ? message : '商品不存在')
}

async function firstListed(group: PayLabel): Promise<Offer> {
  const [first] = await getCommodityList(group as 'AGENCY_AUTH')
  if (!first) throw new Error('商品不存在')
  return { commodity: first.id, options: first.specification }
}

const promotion = (buy_type: PromotionType): PayKind => ({
  title: '加热推广',
  specified: true,
  order: ({ commodity, specification, uuid, price }) => {
    return { commodity, specifications_id: specification, type_id: uuid, buy_type, price }
  },
})

const publishing: PayKind = {
  title: '找房服务',
  terms: '找房信息服务协议',
  offer: firstListed,
  specified: true,
  coupons: couponPurpose.publishing,
  order: ({ commodity, specification, uuid }) => {
    return { commodity, specifications_id: specification, type_id: uuid, buy_type: promotionType.listing }
  },
}

const membership = (title: string): PayKind => ({
  title,
  coupons: couponPurpose.circle,
  order: ({ commodity, uuid }) => ({ commodity, with_circle: uuid }),
})

export const payKinds: Record<PayLabel, PayKind> = {
  reward: {
    title: '赞赏作者',
    terms: 'Quorvi赞赏服务规则',
    reward: true,
    async order({ uuid, price, writerId }) {
      const commodity = commodityIn(await rewardPost({ new: String(uuid), price, user: writerId }))
      return { commodity, with_news: uuid, price }
    },
  },
  circleReward: {
    title: '赞赏作者',
    reward: true,
    async order({ uuid, price }) {
      const { id } = commodityIn(await circleRewardPost({ id: uuid! }))
      return { commodity: id, type_id: uuid, buy_type: promotionType.circlePost, price }
    },
  },
  roomReward: {
    title: '赞赏付费',
    reward: true,
    async order({ uuid, price, conapi }) {
      const [group, buy_type] =
        conapi!.type === 'project'
          ? (['NEW_HOUSE_REWARD', promotionType.project] as const)
          : (['SECOND_HOUSE_REWARD', promotionType.listing] as const)
      const commodity = commodityIn(await rewardGroup({ group, reward_type_id: conapi!.id }))
      return { commodity, with_news: uuid, buy_type, type_id: conapi!.id, price }
    },
  },
  PERSON_PUBLISH: publishing,
  MECHANISM_PUBLISH: publishing,
  AGENCY_AUTH: {
    title: '机构注册认证',
    terms: '机构账号开通协议',
    offer: firstListed,
    specified: true,
    coupons: couponPurpose.certification,
    order: ({ commodity, specification, uuid }) => ({ commodity, specifications_id: specification, type_id: uuid }),
  },
  circleJoin: membership('加入圈子'),
  circleRenewPay: membership('圈子续费'),
  NEWS_BUY: {
    title: '内容付费',
    async offer(order_from, id) {
      const { data } = await getNewsCommodityOrder({ order_from, id })
      return { commodity: data.id, price: data.price }
    },
    order: ({ commodity, uid }) => ({ commodity, with_news: uid }),
  },
  circleQuestion: { title: '付费提问', order: ({ commodity }) => ({ commodity }) },
  extensionRoom: promotion(promotionType.listing),
  extensionProject: promotion(promotionType.project),
  extension: promotion(promotionType.news),
  extensionCircle: promotion(promotionType.circlePost),
}

/** The discounted price for display. The server calculates the price that is charged, in whole fen, too. */
export function discounted(price: number, coupon?: Coupon): number {
  const full = fenOf(price)
  if (!coupon) return coinsOf(full)
  const fen = isDiscount(coupon) ? Math.round((full * (coupon.discount ?? 10)) / 10) : full - fenOf(coupon.price ?? 0)
  return coinsOf(Math.max(0, fen))
}

export const isAmount = (text: string, highest: number): boolean =>
  isMoney(text) && Number(text) > 0 && Number(text) <= highest
