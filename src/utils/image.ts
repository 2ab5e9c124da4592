import { settings } from '@/settings'

/** A stored object key as an address that an image can show. */
export const formatImage = (key?: string | null): string =>
  key === undefined || key === null ? '' : key.includes('http') ? key : settings.httpImage + key

/** A person's picture; who has none gets the usual one. */
export const formatAvatar = (key?: string | null): string => key ? formatImage(key) : '/static/quorvi/avatar.svg'

/** A picture that can't be loaded leaves its grey place, not the browser's sign for it. */
export function hideBrokenImages(): void {
  const show = (visibility: string) => (event: Event) => {
    if (event.target instanceof HTMLImageElement) event.target.style.visibility = visibility
  }
  document.addEventListener('error', show('hidden'), true)
  document.addEventListener('load', show(''), true)
}
