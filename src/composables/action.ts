/** What a page sends. The work outlives its page; what follows it concerns only the page that began it. */
import { inject, toRaw } from 'vue'
import { isCancel, PlatformError } from '@/platform/failure'
import { writes } from '@/platform/network'
import { pageKey, type PageInstance } from '@/platform/pages'
import { ShowToast } from '@/utils/common'

interface Running {
  record: unknown
  page?: PageInstance
  /** The counts of writes at its start. */
  before: typeof writes
}
const running = new Set<Running>()
/** Records whose work has just lost its answer: a browser ends a page's requests before the page itself. */
const cutOff = new Set<unknown>()

/** Work on that record, or any, has sent something and doesn't know what became of it. Asking and uploading don't count. */
export const isOutcomeOpen = (record?: unknown): boolean =>
  cutOff.has(record) ||
  (record === undefined && cutOff.size > 0) ||
  [...running].some((one) => (record === undefined || one.record === record) && writes.sent > one.before.sent)

async function once<T>(record: unknown, page: PageInstance | undefined, work: () => Promise<T>) {
  if ([...running].some((one) => one.record === record && one.page === page)) return undefined
  const own = { record, page, before: { ...writes } }
  running.add(own)
  try {
    return await work()
  } finally {
    running.delete(own)
    if (writes.unanswered > own.before.unanswered) {
      cutOff.add(record)
      setTimeout(() => cutOff.delete(record), 5000)
    }
  }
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

interface ActOptions {
  /** What it acts on, where one component acts on several records. */
  of?: unknown
  /** Covers the page with this text until the answer. */
  busy?: string
  /** Said to whoever still uses the page. */
  done?: string
  /** Said wherever the user is by then. */
  failed?: string
}

export type Act = (work: () => unknown, options?: ActOptions) => Promise<boolean | undefined>

/** For functions outside a setup: take it from the page in use before the first `await`, and name the record. */
export const actionsOf =
  (page: PageInstance | undefined, self: unknown = page): Act =>
  (work, { of = self, busy, done, failed } = {}) =>
    once(toRaw(of), page, async () => {
      const ended = busy === undefined ? undefined : page?.showBusy(busy)
      const went = await accepted(work).finally(ended)
      if (!went && failed) ShowToast(failed)
      if (went && done && (!page || page.inUse())) ShowToast(done)
      return went
    })

/**
 * The actions of the calling component: it sends one at a time, or one for each record.
 * True: accepted, false: refused, nothing: the tap was ignored, since the last one is still under way.
 * What leads on afterwards takes its `push`, `replace` and `back` from `usePage()`.
 */
export const useAct = (): Act => actionsOf(inject(pageKey, undefined), {})

/** Changes some fields of a record and returns how to put them back. */
export function change<T extends object>(record: T, values: Partial<T>): () => void {
  const old: Partial<T> = {}
  for (const field of Object.keys(values) as (keyof T)[]) old[field] = record[field]
  Object.assign(record, values)
  return () => void Object.assign(record, old)
}

/** A switch on a record, wherever it is shown: it turns at once, and back, with a message, when the server refuses.
 *  Answers as `act` does. */
export const atOnce = (record: string, show: () => () => void, send: () => Promise<unknown>) =>
  once(record, undefined, async () => {
    const putBack = show()
    const done = await accepted(() => send().then(() => true))
    if (!done) putBack()
    return done
  })
