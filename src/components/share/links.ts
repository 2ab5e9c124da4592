/** The public web addresses of shared items, and their preview pictures. */
import type { Id } from '@/model/answer'
import { webAddress } from '@/platform/links'
import { settings } from '@/settings'
import { formatImage } from '@/utils/image'

export const pageAddress = (route: string, query: Record<string, Id>): string => {
  const members = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return `${settings.webHost}/#/${route}?${members.join('&')}`
}
export const projectAddress = (id: Id) => pageAddress('pages/houseDetail/index', { id })
export const listingAddress = (id: Id) => pageAddress('pages/houseDetail/roomDetail/index', { id })
export const circleAddress = (id: Id) => pageAddress('pages/circle/punch', { id })
export const circlePostAddress = (id: Id) => pageAddress('pages/circle/details', { id })

export const openAppAddress = () => `${settings.downloadHost}/downloads/open.html`

export const defaultCover = () => `${settings.storageHost}/public/default/logo.jpg`
/** The app's icon. */
export const defaultShareIcon = () => `${settings.webHost}/sharicon/sharDefu.png`

/** Other apps load the preview picture, so they need its full address. */
const picture = (key: string) => webAddress(formatImage(key)) ?? defaultCover()
export const coverOf = (key?: string): string => (key ? picture(key) : defaultCover())

/** A small version of a stored cover, without its watermark. */
export function coverThumbnail(key?: string): string {
  if (!key || /^https?:/.test(key)) return coverOf(key)
  if (key.includes('?')) return picture(`${key.split('?')[0]}/yasuo`)
  return picture(key.includes('shuiyin') ? key.replace('txtshuiyin', 'yasuo') : `${key}/yasuo`)
}
