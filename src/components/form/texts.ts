import { clock } from '@/utils/clock'
import { ShowToast } from '@/platform/dialogs'
import { isEmpty } from '@/utils/isEmpty'
import type { WidgetProps } from './types'

export const placeholderOf = (verb: string, { placeholder, label, readOnly }: WidgetProps<unknown>): string =>
  readOnly ? '' : placeholder || verb + (label ?? '')

/** Estimates the width of a text: digits and Latin letters are narrower than Chinese characters. */
export const widthInEm = (text: string): number => text.length - 0.4 * (text.match(/[ -~]/g)?.length ?? 0)

export const shownText = <V>(value: V | null | undefined, format: (value: V) => string): string | undefined =>
  isEmpty(value) ? undefined : format(value as V)

export function showProblem(message: string | undefined): boolean {
  if (message) ShowToast(message)
  return Boolean(message)
}

/** Converts a length to CSS. A bare number is in px. In "rpx" and "upx" the screen is 750 wide. */
export const cssLength = (length: number | string): string =>
  typeof length === 'number' || /^[\d.]+$/.test(length)
    ? `${length}px`
    : length.replace(/([\d.]+)[ru]px$/, (_, units: string) => `${Number(units) / 7.5}vw`)

export function dateText(date: string | number, pattern: string): string {
  const read = clock(date)
  return read.isValid() ? read.format(pattern) : String(date)
}
