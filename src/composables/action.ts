/** Sends changes to the server. A request goes on even if its page is closed. */
import { inject, toRaw } from 'vue'
import { isCancel, logBug, PlatformError } from '@/platform/failure'
import { changeSucceeded, currentPage, openPages, pageKey, type PageInstance } from '@/platform/pages'
import { $showMsg, ShowToast } from '@/platform/dialogs'
import { isOn, toNum } from '@/utils/flags'
import { pause } from '@/utils/pause'

interface UnderWay {
  record: unknown
  page?: PageInstance
  work?: Promise<unknown>
}
export const runningActions = new Set<UnderWay>()

async function once<T>(record: unknown, page: PageInstance | undefined, work: () => Promise<T>) {
  if ([...runningActions].some((one) => one.record === record && one.page === page)) return undefined
  const own: UnderWay = { record, page }
  runningActions.add(own)
  try {
    const working = work()
    own.work = working
    return await working
  } finally {
    runningActions.delete(own)
  }
}

/** How long `lastVisitSent` waits at most, in ms: an action may hang on a dialog that nobody answers. */
const PATIENCE = 10_000
/** An action goes on after its page is closed. If the user opens the same page again, this waits for such actions:
 *  their changes must reach the server before the page loads or saves the record. */
export function lastVisitSent(page?: PageInstance): Promise<unknown> | undefined {
  const sending = [...runningActions].flatMap(({ page: left, work }) =>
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

/** Runs `work`, and returns whether it succeeded. `work` needn't show a message if a request or a function of
 *  `src/platform` fails. If it returns false or throws another error, it must show one itself. */
export async function accepted(work: () => unknown): Promise<boolean> {
  try {
    return (await work()) !== false
  } catch (failure) {
    // A `PlatformError`, such as a lost connection, is shown here. If the server has refused a request, the API client
    // has already shown the reason.
    if (failure instanceof PlatformError && !isCancel(failure)) $showMsg(failure.message)
    logBug(failure)
    return false
  }
}

export interface ActOptions {
  /** The record that the action changes. Set it if one component acts on several records. Otherwise, while an action on
   *  one record is running, taps on the other records are ignored, too. */
  of?: unknown
  /** Covers the page with this text until the answer. */
  busy?: string
  /** A message after success, shown if the page is still on top. */
  done?: string
  /** A first line for the toast after a failure, above the message of the server or the phone. */
  failed?: string
}

export type Act = (work: () => unknown, options?: ActOptions) => Promise<boolean | undefined>

/** `useAct` for functions outside a component's setup. `page` is the page on which the user has tapped: get it with
 *  `currentPage()` before the first `await`, since another page may be open later. Set the option `of` to the changed
 *  record or its id: without it, taps for other records are ignored while the action is running. */
export const actionsOf =
  (page: PageInstance | undefined, self: unknown = page): Act =>
  (work, { of = self, busy, done, failed } = {}) =>
    once(toRaw(of), page, async () => {
      const ended = busy === undefined ? undefined : page?.showBusy(busy)
      // If the user has closed this page and opened it again, a request of the earlier visit may still be running. An
      // action with `busy` waits for it: otherwise the older data could overwrite the new data.
      const before = ended && lastVisitSent(page)
      if (before) await before
      const went = await accepted(work).finally(ended)
      if (!went && failed) ShowToast(failed)
      if (went && done) (page?.say ?? ShowToast)(done)
      if (went) changeSucceeded(page)
      return went
    })

/**
 * Runs the action of a button. Further taps are ignored until the answer has come.
 *
 *     const act = useAct()
 *     const { back } = usePage()
 *     const save = async () => (await act(() => saveNote({ id, text }), { busy: '保存中', done: '已保存' })) && back()
 *
 * `act` returns true after a success, false after a failure, and undefined for an ignored tap. To leave the page
 * afterwards, take `push`, `replace` and `back` from `usePage()`. They don't touch a page that the user has opened
 * meanwhile. In that case `push` and `replace` open nothing, but `replace` and `back` still close the button's page.
 */
export const useAct = (): Act => actionsOf(inject(pageKey, undefined), {})

export function changeFields<T extends object>(record: T, values: Partial<T>): () => void {
  const old: Partial<T> = {}
  for (const field of Object.keys(values) as (keyof T)[]) old[field] = record[field]
  Object.assign(record, values)
  return () => void Object.assign(record, old)
}

/** Counts successful changes that the page shows without a reload, such as likes. If the count rises while shown data
 *  is being reloaded, the answer may lack the latest change. The data is then requested again. */
export const acceptedChanges = { count: 0 }

/** An optimistic update. `show` makes the change visible at once and returns the function that undoes it if `send`
 *  fails. */
export const optimisticUpdate = (record: string, show: () => () => void, send: () => Promise<unknown>) =>
  once(record, undefined, async () => {
    const page = currentPage()
    const putBack = show()
    const done = await accepted(() => send().then(() => true))
    if (done) acceptedChanges.count++
    if (done) changeSucceeded(page)
    else putBack()
    return done
  })

export interface Mark<T> {
  flag: keyof T
  count?: keyof T
}

/** Turns a flag of a record on or off, as an optimistic update. `places` are the copies of the record to change. */
export function toggleFlag<T extends object>(
  name: string,
  places: readonly [T, ...T[]],
  { flag, count }: Mark<T>,
  send: (on: boolean) => Promise<unknown>,
): Promise<boolean | undefined> {
  const on = !isOn(places[0][flag])
  const moved = (place: T) => count && { [count]: Math.max(0, toNum(place[count]) + (on ? 1 : -1)) }
  const show = () => {
    const back = places.map((place) => changeFields(place, { [flag]: on, ...moved(place) } as Partial<T>))
    return () => back.forEach((putBack) => putBack())
  }
  return optimisticUpdate(name, show, () => send(on))
}
