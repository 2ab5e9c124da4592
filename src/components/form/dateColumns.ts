/** The wheels of a date picker: year, month, day and so on. Each wheel offers only values within the bounds. */
import type { Dayjs } from 'dayjs'
import { clock, type Moment } from '@/utils/clock'

export type Precision = 'month' | 'day' | 'minute'

export const precisions: Record<Precision, { wheels: number; stored: string }> = {
  month: { wheels: 2, stored: 'YYYY-MM' },
  day: { wheels: 3, stored: 'YYYY-MM-DD' },
  minute: { wheels: 5, stored: 'YYYY-MM-DD HH:mm' },
}

export const partsOf = (at: Dayjs): number[] => [at.year(), at.month() + 1, at.date(), at.hour(), at.minute()]

export const momentOf = ([year = 1970, month = 1, day = 1, hour = 0, minute = 0]: number[]): Dayjs =>
  clock(Date.UTC(year, month - 1, day, hour - 8, minute))

/** Returns the wheels of a date picker. `columns`: all numbers on each wheel. `parts`: the number that each wheel
 *  shows, which is the one in `wanted` or the nearest on the wheel. */
export function dateColumns(wanted: number[], min: Moment, max: Moment): { columns: number[][]; parts: number[] } {
  const [first, last] = [partsOf(clock(min)), partsOf(clock(max))]
  const parts: number[] = []
  const columns = wanted.map((part, wheel) => {
    const touches = (bound: number[]) => parts.every((above, at) => above === bound[at])
    const from = touches(first) ? first[wheel]! : wheel < 3 ? 1 : 0
    const to = touches(last) ? last[wheel]! : [0, 12, momentOf(parts).daysInMonth(), 23, 59][wheel]!
    parts.push(Math.max(from, Math.min(part, to)))
    return Array.from({ length: Math.max(1, to - from + 1) }, (_, at) => from + at)
  })
  return { columns, parts }
}
