import type { Listing } from '@/model/room'
import { push } from '@/platform/pages'

export const openListing = ({ uuid: id, JYLX, LRLX }: Pick<Listing, 'uuid' | 'JYLX' | 'LRLX'>) =>
  push({ path: '/pages/houseDetail/roomDetail/index', query: { id, JYLX, LRLX } })

export const openListingDetails = ({ uuid: id }: Listing) =>
  push({ path: '/pages/houseDetail/more/moreInfo', query: { id } })
