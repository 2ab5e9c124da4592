import { settings } from '@/settings'

/** The back end's sample records name their pictures by this path. The image host's address replaces it, since that may
 *  be another host than the page's. */
const SAMPLE = '/oss/'

export function formatImage(key?: string | null): string {
  if (key === undefined || key === null) return ''
  if (key.startsWith(SAMPLE)) return settings.httpImage + key.slice(SAMPLE.length)
  return /^(https?:|blob:|data:|\/)/.test(key) ? key : settings.httpImage + key
}

/** Completes the addresses of sample pictures in cleaned HTML. */
export const formatImages = (html: string): string => html.replaceAll(` src="${SAMPLE}`, ` src="${settings.httpImage}`)

/** What a record stores for a picture: its key on the image host, or the whole address of a picture elsewhere. */
export const pictureKey = (address: string): string =>
  address.startsWith(settings.httpImage) ? address.slice(settings.httpImage.length) : address

export const formatAvatar = (key?: string | null): string => (key ? formatImage(key) : '/static/quorvi/avatar.svg')

/** The address of a still picture, which the image host makes of every stored video. */
export const videoStill = (address: string): string => `${address}?x-oss-process=video/snapshot,t_1000,f_jpg,w_400`

const NOTHING = 'url("data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==")'

/** Shows a blank in place of pictures that fail to load, and loads them again once the phone is back online. */
export function mendBrokenImages(): void {
  const show = (content: string) => (event: Event) => {
    if (event.target instanceof HTMLImageElement) event.target.style.content = content
  }
  document.addEventListener('error', show(NOTHING), true)
  document.addEventListener('load', show(''), true)
  window.addEventListener('online', () => {
    for (const image of document.images)
      if (image.complete && !image.naturalWidth && image.src) image.setAttribute('src', image.src)
  })
}
