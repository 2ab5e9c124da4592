/** Where a home or a building lies. */
import type { Id } from '@/model/answer'
import { ShowToast } from '@/platform/dialogs'
import { push } from '@/platform/pages'
import { codeFor } from '@/platform/present'
import { accepted } from '../action'

type Place = { lat?: Id; lng?: Id }

export const openSurroundings = (title: string | undefined, place: Place) =>
  hasPlace(place)
    ? push({
        path: '/pages/house/listing/peripheryInfo/peripheryInfo',
        query: { title, latitude: Number(place.lat), longitude: Number(place.lng) },
      })
    : ShowToast('暂无位置信息')

export const hasPlace = (place?: Place | null): boolean => Boolean(Number(place?.lat) && Number(place?.lng))

export const showPlace = ({ lat, lng }: Place, about: { name?: string; address?: string; zoom?: number }) =>
  accepted(async () => {
    const { showLocation } = await codeFor(() => import('@/platform/places'))
    await showLocation({ latitude: Number(lat), longitude: Number(lng), ...about })
  })
