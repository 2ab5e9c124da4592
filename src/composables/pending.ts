/** Taps on a record: each shows its effect at once, and counts once. */
import { isCancel, PlatformError } from '@/platform/failure'
import { unansweredRequests } from '@/platform/network'
import { ShowToast } from '@/utils/common'

const running = new Set<string>()
let cutOffAt = -Infinity

/** Some work awaits its answer, or has just lost it: a browser ends a page's requests before the page itself. */
export const isOutcomeOpen = (): boolean => running.size > 0 || Date.now() - cutOffAt < 5000

/** Runs one piece of work a name at a time. Calls that come before its end are ignored and get nothing. */
export async function pending<T>(name: string, work: () => Promise<T>): Promise<T | undefined> {
  if (running.has(name)) return undefined
  running.add(name)
  const unanswered = unansweredRequests()
  try {
    return await work()
  } finally {
    running.delete(name)
    if (unansweredRequests() > unanswered) cutOffAt = Date.now()
  }
}

/** Changes some fields of a record and returns how to put them back. */
export function change<T extends object>(record: T, values: Partial<T>): () => void {
  const old: Partial<T> = {}
  for (const field of Object.keys(values) as (keyof T)[]) old[field] = record[field]
  Object.assign(record, values)
  return () => void Object.assign(record, old)
}

/** Whether the work went through: it refuses by failing or by answering false. The user hears why it failed. */
export async function accepted(work: () => unknown): Promise<boolean> {
  try {
    return (await work()) !== false
  } catch (failure) {
    // The client shows what the server said, not that there was no answer.
    if (failure instanceof PlatformError) {
      if (!isCancel(failure)) ShowToast(failure.message)
    } else if (failure instanceof Error) console.error(failure)
    return false
  }
}

/**
 * Shows the effect at once and puts it back, with a message, when the server refuses.
 * True: accepted, false: refused, nothing: the same action is still under way.
 */
export const atOnce = (name: string, show: () => () => void, send: () => Promise<unknown>) =>
  pending(name, async () => {
    const putBack = show()
    const done = await accepted(() => send().then(() => true))
    if (!done) putBack()
    return done
  })
