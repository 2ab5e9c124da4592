/** What a page sends. The work outlives its page; what follows it concerns only the page that began it. */
import { inject, toRaw } from 'vue'
import { isCancel, PlatformError } from '@/platform/failure'
import { arrivedFrom, currentPage, openPages, pageKey, type PageInstance } from '@/platform/pages'
import { $showMsg, ShowToast } from '@/platform/dialogs'
import { isOn, toNum } from '@/utils/flags'
import { pause } from '@/utils/pause'

/** By the record and the page that it is for. */
interface UnderWay {
  record: unknown
  page?: PageInstance
  work?: Promise<unknown>
}
export const running = new Set<UnderWay>()

async function once<T>(record: unknown, page: PageInstance | undefined, work: () => Promise<T>) {
  if ([...running].some((one) => one.record === record && one.page === page)) return undefined
  const own: UnderWay = { record, page }
  running.add(own)
  try {
    const working = work()
    own.work = working
    return await working
  } finally {
    running.delete(own)
  }
}

/** A dialog of the last visit may stay without an answer. */
const PATIENCE = 10_000
/** Settles once the last visit to the same page has sent everything. Nothing when it has already, and for that visit
 *  itself, which may be reading what it has sent. */
export function lastVisitSent(page?: PageInstance): Promise<unknown> | undefined {
  const sending = [...running].flatMap(({ page: left, work }) =>
    left &&
    left !== page &&
    left.route === page?.route &&
    left.rawQuery === page.rawQuery &&
    !openPages().includes(left)
      ? work
      : [],
  )
  return sending.length ? Promise.race([Promise.allSettled(sending), pause(PATIENCE)]) : undefined
}

/** Whether the work went through: it refuses by failing or by answering false. The user hears why it failed. */
export async function accepted(work: () => unknown): Promise<boolean> {
  try {
    return (await work()) !== false
  } catch (failure) {
    // The client shows what the server said, not that there was no answer.
    if (failure instanceof PlatformError) {
      if (!isCancel(failure)) $showMsg(failure.message)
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
      // A later change of the record must not overtake an earlier one.
      const before = ended && lastVisitSent(page)
      if (before) await before
      const went = await accepted(work).finally(ended)
      if (!went && failed) ShowToast(failed)
      if (went && done) (page?.say ?? ShowToast)(done)
      if (went) arrivedFrom(page)
      return went
    })

/**
 * Sends what a button is for, once: further taps are ignored until the answer has come.
 *
 *     const act = useAct()
 *     const { back } = usePage()
 *     const save = async () => (await act(() => saveNote({ id, text }), { busy: '保存中', done: '已保存' })) && back()
 *
 * Answers true when the server accepted, false when it refused, and nothing for an ignored tap. A component sends one at
 * a time; with `of` it sends one for each record. `usePage()` gives the `push`, `replace` and `back` for what follows:
 * they do nothing when the reader has left the page.
 */
export const useAct = (): Act => actionsOf(inject(pageKey, undefined), {})

/** Changes some fields of a record and returns how to put them back. */
export function change<T extends object>(record: T, values: Partial<T>): () => void {
  const old: Partial<T> = {}
  for (const field of Object.keys(values) as (keyof T)[]) old[field] = record[field]
  Object.assign(record, values)
  return () => void Object.assign(record, old)
}

/** How many accepted changes pages show so far: what was asked for before the last one lacks it. */
export const changes = { shown: 0 }

/** A switch on a record, wherever it is shown: it turns at once, and back, with a message, when the server refuses.
 *  Answers as `act` does. */
export const atOnce = (record: string, show: () => () => void, send: () => Promise<unknown>) =>
  once(record, undefined, async () => {
    const page = currentPage()
    const putBack = show()
    const done = await accepted(() => send().then(() => true))
    if (done) changes.shown++
    if (done) arrivedFrom(page)
    else putBack()
    return done
  })

/** A mark on a record, and the count that moves with it. */
export interface Mark<T> {
  flag: keyof T
  count?: keyof T
}

/** Turns a mark on or off, on all the places where the record is shown. Answers as `act` does. */
export function toggle<T extends object>(
  name: string,
  places: readonly [T, ...T[]],
  { flag, count }: Mark<T>,
  send: (on: boolean) => Promise<unknown>,
): Promise<boolean | undefined> {
  const on = !isOn(places[0][flag])
  const moved = (place: T) => count && { [count]: Math.max(0, toNum(place[count]) + (on ? 1 : -1)) }
  const show = () => {
    const back = places.map((place) => change(place, { [flag]: on, ...moved(place) } as Partial<T>))
    return () => back.forEach((putBack) => putBack())
  }
  return atOnce(name, show, () => send(on))
}
