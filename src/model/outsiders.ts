/** What people see who haven't joined a circle or haven't paid for a text. */
import { cut, lengthOf } from '@/utils/written'

/** What outsiders see of a text for members: its first 100 characters, or the first half of a short text. */
export const teaser = (text: string): string => text && `${cut(text, Math.min(100, Math.floor(lengthOf(text) / 2)))}…`

/** The free preview of a paid text: its first fifth. */
export const openingOf = (text: string): string => cut(text, Math.ceil(lengthOf(text) / 5))
