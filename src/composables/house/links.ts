/** The ways to a listing and to where it lies. */
import type { Id } from '@/model/answer'
import type { Listing } from '@/model/room'
import { push } from '@/platform/pages'
import { codeFor } from '@/platform/present'
import { accepted } from '../action'

type Place = { lat?: Id; lng?: Id }

export const openListing = ({ uuid: id, JYLX, LRLX }: Pick<Listing, 'uuid' | 'JYLX' | 'LRLX'>) =>
  push({ path: '/pages/houseDetail/roomDetail/index', query: { id, JYLX, LRLX } })

export const openListingDetails = ({ uuid: id }: Listing) =>
  push({ path: '/pages/houseDetail/more/moreInfo', query: { id } })

export const openSurroundings = (title: string | undefined, { lat, lng }: Place) =>
  push({
    path: '/pages/house/listing/peripheryInfo/peripheryInfo',
    query: { title, latitude: Number(lat), longitude: Number(lng) },
  })

export const hasPlace = (place?: Place | null): boolean => Boolean(Number(place?.lat) && Number(place?.lng))

/** The feed's cards import this file: the map service must not come with the first screen. */
export const showPlace = ({ lat, lng }: Place, about: { name?: string; address?: string; zoom?: number }) =>
  accepted(async () => {
    const { showLocation } = await codeFor(() => import('@/platform/places'))
    await showLocation({ latitude: Number(lat), longitude: Number(lng), ...about })
  })
