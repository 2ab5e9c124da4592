import dayjs from 'dayjs'
import type { WidgetProps } from './types'

/** What an empty field says; a read-only one says nothing. */
export const hint = (verb: string, { placeholder, label, readOnly }: WidgetProps<unknown>): string =>
  readOnly ? '' : placeholder || verb + (label ?? '')

/** Field records give lengths as numbers (px), in responsive units or as CSS. */
export const cssLength = (length: number | string): string =>
  typeof length === 'number' || /^[\d.]+$/.test(length)
    ? `${length}px`
    : length.replace(/([\d.]+)[ru]px$/, (_, units: string) => `${Number(units) / 7.5}vw`)

/** A date that can't be read shows as it is stored. */
export function dateText(date: string | number, pattern: string): string {
  const read = dayjs(date)
  return read.isValid() ? read.format(pattern) : String(date)
}
