/** `type` of the promotion page: what is promoted. */
export const promotionType = { listing: 1, project: 2, news: 3, circlePost: 4 } as const
