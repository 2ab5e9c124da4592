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
export const withoutGaps = (text = ''): string => text.replace(/\s*\n\s*/g, '\n')

/** An emoji counts once. */
export const lengthOf = (text: string): number => [...text].length

/** Made when it is first needed: that takes a slow phone 100 ms. */
let segmenter: Intl.Segmenter | undefined

/** Older browsers know code points alone. */
function* signsOf(text: string): Generator<string> {
  if (!('Segmenter' in Intl)) return yield* text
  segmenter ??= new Intl.Segmenter('zh')
  for (const { segment } of segmenter.segment(text)) yield segment
}

/** At most so many characters, and never a part of an emoji. */
export function cut(text: string, most: number): string {
  if (lengthOf(text) <= most) return text
  let [kept, left] = ['', most]
  for (const sign of signsOf(text)) {
    left -= lengthOf(sign)
    if (left < 0) break
    kept += sign
  }
  return kept
}
