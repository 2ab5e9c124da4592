import { settings } from '@/settings'

/** Some picture addresses from the server, such as those of avatars, begin with this path and name no host. The app
 *  puts the image host's address in its place, since the app itself may be on another host. */
const HOSTLESS = '/oss/'

export function formatImage(key?: string | null): string {
  if (key === undefined || key === null) return ''
  if (key.startsWith(HOSTLESS)) return settings.httpImage + key.slice(HOSTLESS.length)
  return /^(https?:|blob:|data:|\/)/.test(key) ? key : settings.httpImage + key
}

/** Puts the image host into each `src` that begins with `/oss/`. */
export const formatImages = (html: string): string =>
  html.replaceAll(` src="${HOSTLESS}`, ` src="${settings.httpImage}`)

/** What a record stores for a picture: its key on the image host, or the whole address of a picture elsewhere. */
export const pictureKey = (address: string): string =>
  address.startsWith(settings.httpImage) ? address.slice(settings.httpImage.length) : address

export const formatAvatar = (key?: string | null): string => (key ? formatImage(key) : '/static/quorvi/avatar.svg')

/** The address of a video's still picture on the image host. */
export const videoStill = (address: string): string => `${address}?x-oss-process=video/snapshot,t_1000,f_jpg,w_400`

const NOTHING = 'url("data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==")'

/** The pauses, in ms, before a picture that failed to load is tried again. */
const PAUSES = [3000, 10_000, 30_000]

function loadAgain(image: HTMLImageElement) {
  if (image.isConnected && image.complete && !image.naturalWidth && image.src) image.setAttribute('src', image.src)
}

/** Shows a blank in place of pictures that fail to load, and loads them again: a few times after a pause, and once the
 *  phone is back online. */
export function mendBrokenImages(): void {
  const tries = new WeakMap<HTMLImageElement, number>()
  const listen = (type: string, hear: (image: HTMLImageElement) => void) =>
    document.addEventListener(type, ({ target }) => void (target instanceof HTMLImageElement && hear(target)), true)
  listen('error', (image) => {
    image.style.content = NOTHING
    const tried = tries.get(image) ?? 0
    tries.set(image, tried + 1)
    if (tried < PAUSES.length) setTimeout(loadAgain, PAUSES[tried], image)
  })
  listen('load', (image) => {
    image.style.content = ''
    tries.delete(image)
  })
  window.addEventListener('online', () => Array.from(document.images).forEach(loadAgain))
}
