/** Positions and places. Maps of mainland China use GCJ-02 coordinates. */
import { app } from './app'
import { PlatformError } from './failure'
import { services } from './local'
import { request } from './network'
import { present } from './present'

export interface Position {
  latitude: number
  longitude: number
}

export interface ChosenPlace extends Position {
  name: string
  address: string
}

export interface PlaceFound {
  id: string
  name: string
  address: string
  /** "longitude,latitude" */
  location: string
  distance: string
}

export function toGcj02({ latitude, longitude }: Position): Position {
  if (longitude < 72 || longitude > 138 || latitude < 0.8 || latitude > 55.9) return { latitude, longitude }
  const [x, y] = [longitude - 105, latitude - 35]
  const wave = (value: number, sizes: [number, number][]) =>
    sizes.reduce((sum, [size, part]) => sum + size * Math.sin(value * part * Math.PI), 0)
  const common = wave(x, [
    [20, 6],
    [20, 2],
  ])
  const north =
    -100 +
    2 * x +
    3 * y +
    0.2 * y * y +
    0.1 * x * y +
    0.2 * Math.sqrt(Math.abs(x)) +
    ((common +
      wave(y, [
        [20, 1],
        [40, 1 / 3],
        [160, 1 / 12],
        [320, 1 / 30],
      ])) *
      2) /
      3
  const east =
    300 +
    x +
    2 * y +
    0.1 * x * x +
    0.1 * x * y +
    0.1 * Math.sqrt(Math.abs(x)) +
    ((common +
      wave(x, [
        [20, 1],
        [40, 1 / 3],
        [150, 1 / 12],
        [300, 1 / 30],
      ])) *
      2) /
      3
  const [axis, flattening] = [6378245, 0.006693421622965943]
  const angle = (latitude / 180) * Math.PI
  const round = 1 - flattening * Math.sin(angle) ** 2
  return {
    latitude: latitude + (north * 180) / (((axis * (1 - flattening)) / round ** 1.5) * Math.PI),
    longitude: longitude + (east * 180) / ((axis / Math.sqrt(round)) * Math.cos(angle) * Math.PI),
  }
}

async function ask<A>(path: string, query: Record<string, string>): Promise<A> {
  const { host, key } = services.map
  const { data } = await request({ url: `${host}/v3/${path}?${new URLSearchParams({ key, ...query })}` })
  if ((data as { status?: string } | undefined)?.status !== '1')
    throw new PlatformError(`${path}:fail`, 1, '地图服务暂不可用')
  return data as A
}

const location = ({ latitude, longitude }: Position) => `${longitude},${latitude}`

interface Address {
  formatted_address: string
  addressComponent: { province: string; city: string | []; district: string; citycode: string; township: string }
}
export const addressAt = async (position: Position): Promise<Address> =>
  (await ask<{ regeocode: Address }>('geocode/regeo', { location: location(position) })).regeocode

export const placesAround = async (position: Position, keywords: string, page: number): Promise<PlaceFound[]> =>
  (
    await ask<{ pois: PlaceFound[] }>('place/around', {
      location: location(position),
      keywords,
      radius: keywords ? '50000' : '1500',
      offset: '20',
      page: String(page),
    })
  ).pois

const REASONS = ['', 'No Permission', 'position unavailable', 'timeout']

export async function currentPosition(): Promise<Position> {
  const { coords } = await app.covered(
    () =>
      new Promise<GeolocationPosition>((resolve, reject) => {
        const fail = ({ code }: { code: number }) =>
          reject(new PlatformError(`getLocation:fail ${REASONS[code]}`, code, '无法获取当前位置，请检查定位权限'))
        if (!navigator.geolocation) fail({ code: 2 })
        else navigator.geolocation.getCurrentPosition(resolve, fail, { timeout: 10000, maximumAge: 60000 })
      }),
  )
  return toGcj02(coords)
}

export async function currentCity(): Promise<{ name: string; code: string }> {
  const { province, city, district, citycode } = (await addressAt(await currentPosition())).addressComponent
  // `city` is an empty list for a city that is itself a province, such as 北京市, and for a county that has no city.
  return { name: String(city) || (province.endsWith('市') ? province : district), code: citycode }
}

export const chooseLocation = (): Promise<ChosenPlace> => present(() => import('./PlaceChooser.vue'))

export async function showLocation(
  place: Position & { name?: string; address?: string; zoom?: number },
): Promise<void> {
  void present(() => import('./PlaceScreen.vue'), { place }).catch(() => {})
}
