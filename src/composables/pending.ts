/** Taps on a record: each shows its effect at once, and counts once. */
import { isCancel, PlatformError } from '@/platform/failure'
import { writes } from '@/platform/network'
import { ShowToast } from '@/utils/common'

/** By name, with the counts of writes at its start. */
const running = new Map<string, typeof writes>()
/** Work that has just lost its answer: a browser ends a page's requests before the page itself. */
const cutOff = new Set<string>()

/** That work, or any, has sent something and doesn't know what became of it. Asking and uploading don't count. */
export const isOutcomeOpen = (name?: string): boolean =>
  (name ? [name] : [...running.keys(), ...cutOff]).some(
    (one) => cutOff.has(one) || writes.sent > (running.get(one)?.sent ?? Infinity),
  )

/** Runs one piece of work a name at a time. Calls that come before its end are ignored and get nothing. */
export async function pending<T>(name: string, work: () => Promise<T>): Promise<T | undefined> {
  if (running.has(name)) return undefined
  const before = { ...writes }
  running.set(name, before)
  try {
    return await work()
  } finally {
    running.delete(name)
    if (writes.unanswered > before.unanswered) {
      cutOff.add(name)
      setTimeout(() => cutOff.delete(name), 5000)
    }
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
