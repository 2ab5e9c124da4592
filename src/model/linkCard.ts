/** These functions copy only the fields that a link card shows. The whole record may contain an owner's phone number or
 *  a paid file. */
import type { OuterChain } from './news'

type Info<K extends keyof OuterChain> = NonNullable<OuterChain[K]>

export const roomLink = ({ uuid, name, cover, JYLX, ZJ, SJ, LRLX }: Info<'roomInfo'>): OuterChain => ({
  type: 'room',
  id: uuid,
  roomInfo: { uuid, name, cover, JYLX, ZJ, SJ, LRLX },
})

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
