/** The map service's pictures and places: no credential, no messages about failures. */
import type { Id } from '@/model/answer'
import { request } from '@/platform/network'
import { settings } from '@/settings'

export interface Point {
  lng?: Id
  lat?: Id
}

export interface Place {
  id: string
  name: string
  /** In metres. */
  distance: string
}

const address = (path: string, query: Record<string, string | number>) =>
  `${settings.mapHost}/v3/${path}?${Object.entries(query)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')}`
const at = ({ lng = '', lat = '' }: Point) => `${lng},${lat}`

/** A picture of the map with one marker. */
export const staticMap = (point: Point): string =>
  address('staticmap', {
    location: at(point),
    zoom: 15,
    size: '686*270',
    markers: `mid,,:${at(point)}`,
    key: settings.mapKey,
  })

/** The three nearest places of some types, which are the service's codes joined by "|". */
export async function nearestPlaces(point: Point, types: string, radius = 3000): Promise<Place[]> {
  const { statusCode, data } = await request({
    url: address('place/around', {
      key: settings.mapKey,
      location: at(point),
      types,
      radius,
      sortrule: 'distance',
      offset: 3,
      page: 1,
      output: 'json',
    }),
  })
  const answer = data as { status?: string; pois: Place[] }
  if (statusCode !== 200 || answer?.status !== '1') throw answer
  return answer.pois
}
