import { ershoufangRoom } from '@/api/broker'
import { SecondBusinessEdit, SecondRoomEdit } from '@/api/room'
import { isHome } from '@/model/houseFacts'
import { detailFormOf, detailPayloadOf, payloadOf, sharedLists, type ListingForm } from '@/model/listingEntry'
import type { Listing, SalesRow } from '@/model/room'
import { merged } from '@/utils/changesOf'

export const wholeForm = (listing: Listing, { economic_man }: SalesRow): ListingForm => ({
  ...detailFormOf(listing),
  economic_man,
})

/** Puts a form's changes into the listing as it is now, and saves it. `basics` also saves the entry form's fields. */
export async function saveListing(
  id: string,
  edit: Record<'loaded' | 'form', Partial<ListingForm>>,
  { basics = false } = {},
): Promise<void> {
  const { data, sales } = await ershoufangRoom({ ershoufang: id })
  const now = merged({ ...edit, stored: wholeForm(data, sales) }, sharedLists)
  const { room, info, rent } = detailPayloadOf(now)
  const economic_man = now.economic_man as string[]
  const save = isHome(now) ? SecondRoomEdit : SecondBusinessEdit
  await save({ id, room: { ...(basics && payloadOf(now)), ...room }, info, rent, economic_man })
}

/** The latest save of a listing's comment rules: the page with the rules loads them only after it. */
export const commentRules = { saving: Promise.resolve(true) }
