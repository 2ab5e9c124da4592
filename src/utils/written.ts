/** What people type and paste, made ready before it is cut, counted or checked: in the forms and in the back end alike. */

/** Chinese keyboards type "１２．５" and "12。5". */
const halfWidth = (text: string): string =>
  text.replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0)).replace(/。/g, '.')

/** "12.5" for "１２。５ ". */
export const plainNumber = (text: string): string => halfWidth(text).replace(/\s/g, '')

/** NaN for what is no number, and for one with more digits than any price has. */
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

/** For a card that shows the first lines: an empty one would leave its "…" alone. */
export const withoutGaps = (text = ''): string => text.replace(/\s+/g, (gap) => (gap.includes('\n') ? '\n' : gap))

/** An emoji counts once. */
export const lengthOf = (text: string): number => [...text].length

/** Made when it is first needed: that takes a slow phone 100 ms. */
let segmenter: Intl.Segmenter | undefined

/** At most so many characters, and never a part of an emoji. */
export function cut(text: string, most: number): string {
  const points = [...text]
  if (points.length <= most) return text
  const kept = points.slice(0, most).join('')
  // Older browsers know code points alone.
  if (!('Segmenter' in Intl)) return kept
  segmenter ??= new Intl.Segmenter('zh')
  // For every sign that it is asked for it reads its whole text: one, of no more text than is needed.
  const broken = segmenter.segment(kept + points[most]!).containing(kept.length)
  return kept.slice(0, broken?.index)
}
