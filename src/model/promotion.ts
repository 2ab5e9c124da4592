/** What can be promoted. The address of the promotion page has these codes as `type`, and the order for a promotion has
 *  them as `buy_type`. */
export const promotionType = { listing: 1, project: 2, news: 3, circlePost: 4 } as const
export type PromotionType = (typeof promotionType)[keyof typeof promotionType]
