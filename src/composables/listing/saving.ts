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

/** Merges the user's changes (`edit`) into the stored listing. Saves the fields that `DetailForm` edits, and with
 *  `basics` also those that `EntryForm` edits. */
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

/** `saving`: the latest request that saves a listing's comment rules. The page that shows the rules waits for this
 *  request, so that it doesn't load the old rules. */
export const commentRules = { saving: Promise.resolve(true) }
