import { couponPurpose, type CouponPurpose } from '@/model/money'

/** Incomes, costs and orders have different codes. */
export type Codes = Readonly<Record<number, string>>

export const incomeKinds: Codes = {
  1: '赞赏',
  2: '付费文章',
  3: '付费圈子',
  4: '付费提问',
  5: '付费视频',
  6: '创作活动',
}
export const incomeStates: Codes = { 1: '待结算', 2: '已冻结', 3: '已结算' }
export const incomeState = { pending: 1, frozen: 2, settled: 3 } as const

export const costKinds: Codes = {
  1: '赞赏作者',
  2: '付费文章',
  3: '付费视频',
  4: '付费圈子',
  5: '付费提问',
  6: '创作活动',
  7: '加热推广',
  8: '找房服务',
  9: '机构认证',
}
export const costStates: Codes = { 1: '支付成功', 2: '支付失败', 3: '已退款' }
export const costState = { paid: 1, unpaid: 2, refunded: 3 } as const

export const labelOf = (codes: Codes, code: unknown): string => codes[Number(code)] ?? '其他'

interface OrderType {
  name: string
  /** `cost`: the code in the buyer's list of expenses. `income`: the code in the seller's list of earnings. */
  cost?: number
  income?: number
  /** The coupons' `use_type` that fits this kind of order. */
  coupons?: CouponPurpose
}
const reward: OrderType = { name: '赞赏作者', cost: 1, income: 1 }
const membership: OrderType = { name: '付费圈子', cost: 4, income: 3, coupons: couponPurpose.circle }
const promotion: OrderType = { name: '加热推广', cost: 7, coupons: couponPurpose.promotion }
const publishing: OrderType = { name: '找房服务', cost: 8, coupons: couponPurpose.publishing }

const types = {
  NEWS_BUY: { name: '文章付费', cost: 2, income: 2 },
  VIDEO_BUY: { name: '视频付费', cost: 3, income: 5 },
  CIRCLE_QUESTIONS: { name: '付费提问', cost: 5, income: 4 },
  CONSULTATION_FEE: promotion,
  NEWS_PROMOTE: promotion,
  QW_TRAFFIC_PAY: promotion,
  HOUSE_TRAFFIC_PAY: promotion,
  PERSON_PUBLISH: publishing,
  MECHANISM_PUBLISH: publishing,
  NEW_HOUSE_REWARD: reward,
  SECOND_HOUSE_REWARD: reward,
  NEWS_REWARD: reward,
  CIRCLE_REWARD: reward,
  AGENCY_AUTH: { name: '机构认证', cost: 9, coupons: couponPurpose.certification },
  CIRCLE_PAY: membership,
  CIRCLE_JOIN: membership,
  RECHARGE: { name: '充值Quorvi币' },
}
export type OrderKind = keyof typeof types
export const orderTypes: Readonly<Record<OrderKind, OrderType>> = types

export const isReward = (kind: OrderKind) => orderTypes[kind] === reward
export const isMembership = (kind: OrderKind) => orderTypes[kind] === membership
export const isPromotion = (kind: string) => orderTypes[kind as OrderKind] === promotion

/** The name of an order's kind, such as 赞赏作者. */
export const formatTitle = (kind = ''): string => (Object.hasOwn(types, kind) ? orderTypes[kind as OrderKind].name : '')

/** The largest rewards, in 元. */
export const highestReward = { video: 1000, other: 200 }

/** The smallest withdrawals of a person and of an agency, in 元. */
export const leastPayout = { person: 100, agency: 1000 }

/** The coins for one yuan on iOS. Elsewhere a yuan buys one coin. */
export const IOS_RATE = 0.7
