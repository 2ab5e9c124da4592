import { readTime } from './dates'

const DAY = 86400000
/** The waiting time before an account is deleted. */
const WAIT = 7 * DAY

const passed = (asked: string, now: number) => Math.max(0, now - readTime(asked))

/** The full days of waiting that are left: 6 in the first 24 hours. */
export function deletionDays(asked: string, now = Date.now()): number | undefined {
  const days = Math.floor(passed(asked, now) / DAY)
  return Number.isNaN(days) ? undefined : Math.max(0, 6 - days)
}

export const isDeletionDue = (asked: string, now: number): boolean => passed(asked, now) >= WAIT
