/** What is shown to people who haven't joined a circle or haven't paid for a text. */
import { cut, lengthOf } from '@/utils/written'

/** What outsiders see of a text for members. */
export const teaser = (text: string): string => text && `${cut(text, Math.min(100, Math.floor(lengthOf(text) / 2)))}…`

/** The free preview of a paid text. */
export const openingOf = (text: string): string => cut(text, Math.ceil(lengthOf(text) / 5))
