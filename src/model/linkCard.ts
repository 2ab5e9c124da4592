/** These functions copy only the fields that a link card shows. The whole record may contain an owner's phone number or
 *  a paid file. */
import { priceOf } from './houseFacts'
import type { OuterChain } from './news'
import type { Listing } from './room'

type Info<K extends keyof OuterChain> = NonNullable<OuterChain[K]>

/** The price of a shop or an office stands in other fields of its record than that of a home, but not on the card. */
export function roomLink(room: Listing): OuterChain {
  const { uuid, name, cover, JYLX, LRLX } = room
  const { amount, isSale } = priceOf(room)
  const price = { [isSale ? 'SJ' : 'ZJ']: Number(amount) || undefined }
  return { type: 'room', id: uuid, roomInfo: { uuid, name, cover, JYLX, LRLX, ...price } }
}

export const circleLink = ({ id, title, avatar, number_people }: Info<'circleInfo'>): OuterChain => ({
  type: 'circle',
  id,
  circleInfo: { id, title, avatar, number_people },
})

export const videoLink = ({ uuid, title, cover }: Info<'videoInfo'>): OuterChain => ({
  type: 'video',
  id: uuid,
  videoInfo: { uuid, title, cover },
})
