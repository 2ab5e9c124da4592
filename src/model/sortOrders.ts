/** The orders that a user can choose under 排序, with the codes by which the requests name them. The menus take the codes
 *  from here, and the server must have an order for each. */

/** `sort_type` of lists of listings. */
export const listingOrder = {
  latest: 1,
  priceUp: 2,
  priceDown: 3,
  unitPriceUp: 4,
  unitPriceDown: 5,
  areaUp: 6,
  areaDown: 7,
  roomsUp: 8,
  roomsDown: 9,
  nearest: 10,
  rentUp: 11,
  rentDown: 12,
} as const
export type ListingOrder = (typeof listingOrder)[keyof typeof listingOrder]

/** `sort` of the list of new homes. */
export const newHomeOrder = { unitPriceUp: 1, unitPriceDown: 2, openingUp: 3, openingDown: 4 } as const
export type NewHomeOrder = (typeof newHomeOrder)[keyof typeof newHomeOrder]

/** `status` of the building dictionary (楼盘字典). */
export const dictionaryOrder = { unitPriceUp: 0, unitPriceDown: 1, rentUp: 2, rentDown: 3 } as const
export type DictionaryOrder = (typeof dictionaryOrder)[keyof typeof dictionaryOrder]

/** `sort_type` of lists of customers. */
export const customerOrder = { lastTouched: 0, firstTouched: 1, lastAdded: 2, firstAdded: 3 } as const
export type CustomerOrder = (typeof customerOrder)[keyof typeof customerOrder]
