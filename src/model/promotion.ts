/** The kind of a record: the `type` in the address of the promotion page, and the `buy_type` of an order. */
export const promotionType = { listing: 1, project: 2, news: 3, circlePost: 4 } as const
export type PromotionType = (typeof promotionType)[keyof typeof promotionType]
