/** What is promoted. The address of the promotion page has this code as `type`, and an order has it as `buy_type`. */
export const promotionType = { listing: 1, project: 2, news: 3, circlePost: 4 } as const
export type PromotionType = (typeof promotionType)[keyof typeof promotionType]
