/** `type` of the promotion page, and `buy_type` of an order: what is promoted or rewarded. */
export const promotionType = { listing: 1, project: 2, news: 3, circlePost: 4 } as const
export type PromotionType = (typeof promotionType)[keyof typeof promotionType]
