/** Requests to the map service. They send the map key, but not the user's credential, and show no error messages. */
import type { Id } from '@/model/answer'
import type { MapAnswer } from '@/model/region'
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

const address = (path: string, query: Record<string, string>) =>
  `${settings.mapHost}/v3/${path}?${new URLSearchParams(query)}`
const at = ({ lng = '', lat = '' }: Point) => `${lng},${lat}`

/** The address of a picture of the map around a point. */
export const staticMap = (point: Point, marked: readonly Point[] = [point]): string =>
  address('staticmap', {
    location: at(point),
    zoom: '15',
    size: '686*270',
    markers: `mid,,:${marked.map(at).join(';')}`,
    key: settings.mapKey,
  })

export async function askMap<A extends MapAnswer>(url: string): Promise<A> {
  const { statusCode, data } = await request({ url })
  const answer = data as A
  if (statusCode !== 200 || answer?.status !== '1') throw answer
  return answer
}

/** `types`: codes of the map service, joined by "|". */
export async function nearestPlaces(point: Point, types: string, radius = 3000): Promise<Place[]> {
  const url = address('place/around', {
    key: settings.mapKey,
    location: at(point),
    types,
    radius: String(radius),
    sortrule: 'distance',
    offset: '3',
    page: '1',
    output: 'json',
  })
  return (await askMap<MapAnswer & { pois: Place[] }>(url)).pois
}
