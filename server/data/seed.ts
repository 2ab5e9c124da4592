/** Helpers for records: ids, times and pseudo-random choices. */
import { createHash } from 'node:crypto'
import dayjs from 'dayjs'

let start = 0
/** Call this when the sample records exist. Later records then get other ids after each start of the back end. Phones
 *  keep unsent texts under the ids of their records, and would take a new record for one of an earlier start. */
export const endSamples = (): void => void (start = Math.floor(Date.now() / 1000))

export const sequence = (first: number) => () => start + first++

export function uuidOf(kind: string, id: number): string {
  const text = createHash('sha256').update(`${kind} ${id}`).digest('hex')
  return [text.slice(0, 8), text.slice(8, 12), text.slice(12, 16), text.slice(16, 20), text.slice(20, 32)].join('-')
}

export const DAY = 86_400_000
export const stamp = (time = Date.now()) => dayjs(time).format('YYYY-MM-DD HH:mm:ss')
export const ago = (days: number) => stamp(Date.now() - days * DAY)

/** Keeps sample content out of the night: squeezes the 24 hours of a past day into the time from 7:00 to 24:00.
 *  Today's times stay as they are. */
export function byDay(time: number): number {
  const midnight = new Date(time).setHours(0, 0, 0, 0)
  if (Date.now() < midnight + DAY) return time
  return midnight + (7 * DAY) / 24 + ((time - midnight) * 17) / 24
}

/** About so many days ago, but never before the record was created. */
export function agoWithin({ created_at }: { created_at: string }, days: number): string {
  const age = (Date.now() - Date.parse(created_at)) / DAY
  return ago(Math.min(days, (age * days) / (days + age / 5)))
}

export const pick = <T>(list: readonly T[], at: number): T => list[at % list.length]!

/** Sorts in place. */
export const latestFirst = <T extends { created_at: string }>(rows: T[]) =>
  rows.sort((a, b) => (a.created_at < b.created_at ? 1 : -1))

export const same = (a: unknown, b: unknown) => String(a) === String(b)
export const find = <T extends { id: unknown; uuid?: string }>(rows: readonly T[], key: unknown) =>
  key === undefined ? undefined : rows.find(({ id, uuid }) => same(id, key) || (uuid !== undefined && uuid === key))

/** A pseudo-random number below `limit`, always the same for the same `id` and `purpose`. */
export const chance = (id: number, purpose: number, limit: number) =>
  Math.abs(Math.imul(Math.imul(id, 2654435761) ^ Math.imul(purpose + 1, 40503), 2246822519) >> 8) % limit

export function dropFrom<T>(rows: T[], gone: (row: T) => boolean): void {
  for (let at = rows.length - 1; at >= 0; at--) if (gone(rows[at]!)) rows.splice(at, 1)
}
