/** What those see who haven't joined a circle or paid for a text. */
import { cut, lengthOf } from '@/utils/written'
import type { CircleConfig } from './circle'

/** Anybody comes in at once and for nothing, and may read everything. */
export const isOpen = (
  price = 0,
  { is_approve, no_new_join, joining_method = 1 }: Partial<CircleConfig> = {},
): boolean => !price && !is_approve && !no_new_join && joining_method < 3

/** The beginning of a text that is for members, of a short one half: the rest is what one would join for. */
export const teaser = (text: string): string => text && `${cut(text, Math.min(100, Math.floor(lengthOf(text) / 2)))}…`

/** The opening fifth of a paid text, which everybody may read. */
export const openingOf = (text: string): string => cut(text, Math.ceil(lengthOf(text) / 5))
