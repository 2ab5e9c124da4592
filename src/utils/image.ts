import { settings } from '@/settings'

/** The back end's samples name their pictures from its root, which needn't be the page's. */
const SAMPLE = '/oss/'

/** A stored object key as an address that an image can show; an address stays as it is. */
export function formatImage(key?: string | null): string {
  if (key === undefined || key === null) return ''
  if (key.startsWith(SAMPLE)) return settings.httpImage + key.slice(SAMPLE.length)
  return /^(https?:|blob:|data:|\/)/.test(key) ? key : settings.httpImage + key
}

/** The same for the pictures in cleaned HTML. */
export const formatImages = (html: string): string => html.replaceAll(` src="${SAMPLE}`, ` src="${settings.httpImage}`)

/** What a record keeps: a key for what lies on the image host, the whole address for anything else. */
export const keyOf = (address: string): string =>
  address.startsWith(settings.httpImage) ? address.slice(settings.httpImage.length) : address

/** A person's picture; who has none gets the usual one. */
export const formatAvatar = (key?: string | null): string => (key ? formatImage(key) : '/static/quorvi/avatar.svg')

/** The image host makes a still of every stored video. */
export const videoStill = (address: string): string => `${address}?x-oss-process=video/snapshot,t_1000,f_jpg,w_400`

const NOTHING = 'url("data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==")'

/** A picture that can't be loaded leaves its grey place, not the browser's sign for it, and is asked for again once the
 *  connection is back. */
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
