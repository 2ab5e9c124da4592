/** Facts about listings, for the agents' pages. */
import { areaOf, businessOf, isHome, perSquareMetre, priceOf } from './houseFacts'
import type { Listing, RoomFamily } from './room'

export const familyOf = (listing: Pick<Listing, 'LRLX'>): RoomFamily => (isHome(listing) ? 'ershoufang' : 'shangban')

/** Both fields are missing if the server doesn't disclose the owner to this user. */
export function ownerOf(listing: Listing): { name?: string; phone?: string } {
  const { XM, SJ } = businessOf(listing)
  return { name: listing.YZXM || XM, phone: listing.YZSJ || SJ }
}

/** In 元 a m² for a sale, in 元 a m² and day for a rent. */
export function unitPriceOf(listing: Listing): number {
  const { amount, isSale } = priceOf(listing)
  const entered = !isHome(listing) && Number(businessOf(listing).DJ_price)
  return entered ? entered / (isSale ? 1 : 30) : perSquareMetre(amount, areaOf(listing), isSale)
}
