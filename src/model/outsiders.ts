/** What people see who haven't joined a circle or haven't paid for a text. */
import { cut, lengthOf } from '@/utils/written'
import type { CircleConfig } from './circle'

/** Whether a circle is public: everybody can join at once, free of charge. */
export const isOpen = (
  price = 0,
  { is_approve, no_new_join, joining_method = 1 }: Partial<CircleConfig> = {},
): boolean => !price && !is_approve && !no_new_join && joining_method < 3

/** The preview of a text for members: its first 100 characters, of a short text the first half. */
export const teaser = (text: string): string => text && `${cut(text, Math.min(100, Math.floor(lengthOf(text) / 2)))}…`

/** The free preview of a paid text: its first fifth. */
export const openingOf = (text: string): string => cut(text, Math.ceil(lengthOf(text) / 5))
