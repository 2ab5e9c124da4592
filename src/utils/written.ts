/** Normalises what users type and paste, counts its characters and shortens it. The forms and the back end share
 *  this. */

/** Numbers copied from a phone's contacts begin and end with invisible signs. */
export const withoutInvisible = (text: string): string => text.replace(/\p{Cf}/gu, '')

/** Chinese keyboards type "１２．５" and "12。5". */
const halfWidth = (text: string): string =>
  withoutInvisible(text)
    .replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
    .replace(/。/g, '.')

export const plainNumber = (text: string): string => halfWidth(text).replace(/\s/g, '')

/** NaN also for an empty text, and for numbers too large to be exact. */
export function numberOf(value: unknown): number {
  const plain = typeof value === 'string' ? plainNumber(value) : value
  const number = plain === '' || plain === null || typeof plain === 'object' ? NaN : Number(plain)
  return Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number : NaN
}

const GAPS = /[\s().\p{Pd}]/gu

/** "+86 138-0013-8000" becomes "13800138000". A text that is no mobile number stays as it is. */
export const phoneOf = (text: string): string =>
  /^(?:(?:\+|00)?86)?(1[3-9]\d{9})$/.exec(halfWidth(text).replace(GAPS, ''))?.[1] ?? text

/** The first mobile number in a text such as "3栋1502 张先生 138 0013 8000". Gaps count only where people write them, since
 *  the number of a house may stand before the phone number. */
export const phoneIn = (text: string): string | undefined =>
  /(?:^|\D)(?:(?:00)?86)?[\s().\p{Pd}]*(1[3-9]\d(?:[\s().\p{Pd}]*\d{4}){2})(?!\d)/u
    .exec(halfWidth(text))?.[1]
    ?.replace(GAPS, '')

/** Removes empty lines, for cards that show only the first lines of a text. */
export const withoutGaps = (text = ''): string => text.replace(/\s+/g, (gap) => (gap.includes('\n') ? '\n' : gap))

/** Counts an emoji such as 😀 as one character, where `length` counts two. */
export const lengthOf = (text: string): number => [...text].length

/** Matches what readers see as one character, so that `cut` doesn't split it: for example a letter with accents, a
 *  flag, or an emoji made of several. `Intl.Segmenter` supports more writing systems, but its first use takes 100 ms on
 *  a slow phone. */
const UNDIVIDED = /\p{RI}{2}|.(?:[\p{M}\p{Emoji_Modifier}\u{e0020}-\u{e007f}]|\u200d.)*/gsu

/** Returns the start of a text, with at most `most` characters as `lengthOf` counts them. */
export function cut(text: string, most: number): string {
  let end = 0
  let left = most
  for (const [part] of text.matchAll(UNDIVIDED)) {
    left -= lengthOf(part)
    if (left < 0) break
    end += part.length
  }
  return text.slice(0, end)
}
