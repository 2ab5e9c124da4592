/** Normalises what users type and paste, before its length and content are checked. The forms and the back end share
 *  it. */

/** Chinese keyboards type "１２．５" and "12。5". */
const halfWidth = (text: string): string =>
  text.replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0)).replace(/。/g, '.')

/** "12.5" for "１２。５ ". */
export const plainNumber = (text: string): string => halfWidth(text).replace(/\s/g, '')

/** NaN for anything but a number, and for a number with more digits than any price has. */
export function numberOf(value: unknown): number {
  const plain = typeof value === 'string' ? plainNumber(value) : value
  const number = plain === '' || plain === null || typeof plain === 'object' ? NaN : Number(plain)
  return Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number : NaN
}

/** "+86 138-0013-8000" as 13800138000; a text that is no mobile number, "0592-5551234" for example, stays as it is. */
export function phoneOf(text: string): string {
  const digits = halfWidth(text).replace(/[\s()–—-]/g, '')
  return /^(?:(?:\+|00)?86)?(1[3-9]\d{9})$/.exec(digits)?.[1] ?? text
}

/** Removes empty lines, for cards that show the first few lines of a text: a card would end in an empty line and
 *  "…". */
export const withoutGaps = (text = ''): string => text.replace(/\s+/g, (gap) => (gap.includes('\n') ? '\n' : gap))

/** The number of characters. An emoji counts as one. */
export const lengthOf = (text: string): number => [...text].length

/** Created on first use: that takes 100 ms on a slow phone. */
let segmenter: Intl.Segmenter | undefined

/** The first `most` characters. An emoji that the limit would split is left out. */
export function cut(text: string, most: number): string {
  const points = [...text]
  if (points.length <= most) return text
  const kept = points.slice(0, most).join('')
  // Older browsers can't tell which code points form one emoji.
  if (!('Segmenter' in Intl)) return kept
  segmenter ??= new Intl.Segmenter('zh')
  // The segmenter reads the whole text on each call: a short text and one call are enough.
  const broken = segmenter.segment(kept + points[most]!).containing(kept.length)
  return kept.slice(0, broken?.index)
}
