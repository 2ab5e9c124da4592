import { settings } from '@/settings'

/** A stored object key as an address that an image can show. */
export const formatImage = (key?: string | null): string =>
  key === undefined || key === null ? '' : key.includes('http') ? key : settings.httpImage + key

/** A person's picture; who has none gets the usual one. */
export const formatAvatar = (key?: string | null): string => formatImage(key) || '/static/quorvi/avatar.svg'
