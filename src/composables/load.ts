import { hasInjectionContext, inject, ref, shallowRef, type Ref } from 'vue'
import { isMissing, toastFor } from '@/utils/answers'
import { logBug } from '@/platform/failure'
import { ShowToast } from '@/platform/dialogs'
import { onReturn, pageKey, type PageInstance } from '@/platform/pages'
import { acceptedChanges, lastVisitSent } from './action'

export type LoadingState = 'loading' | 'shown' | 'empty' | 'failed'

export interface LoadOptions<T> {
  /** Whether the data has nothing to show. By default that is an empty list. */
  empty?(data: T): boolean
  /** Loads again whenever the user comes back to the page. */
  everyShow?: boolean
  /** Set this if the page edits the record. If changes from an earlier visit to the page are still being sent, loading
   *  waits for them: otherwise it could return the old record. */
  edited?: boolean
  /** Waits for the first `reload()`. */
  lazy?: boolean
  /** Shows a toast after a failure, with this text or, if `true`, with the server's reason: see `toastFor`. */
  failureText?: string | boolean
}

export interface Load<T> {
  data: Ref<T | undefined>
  state: Ref<LoadingState>
  /** The failure of the last request. If the record doesn't exist, `failure` is set, too, but `state` is "empty". */
  failure: Ref<unknown>
  /** Loads again, and never rejects. The old data stays until a new answer has come, unless `clear` is set. */
  reload(options?: { clear?: boolean }): Promise<void>
}

type Nothing = undefined | null | false | '' | 0

/** The failed loads of each page. When a retry of one load succeeds, the page's other failed loads are retried, too. */
const failedLoads = new WeakMap<PageInstance, Set<{ reload(): unknown }>>()

const emptyList = (data: unknown) => Array.isArray(data) && !data.length

/**
 * Loads one record, or a whole list at once. `LoadState` shows the result:
 *
 *     const { id } = useQuery({ id: text })
 *     const note = useLoad(() => id && getNote({ id }).then(({ data }) => data))
 *
 *     <LoadState v-slot="{ data }" :load="note">{{ data.title }}</LoadState>
 *
 * Without an id nothing is requested, and the empty view shows.
 */
export function useLoad<T>(
  fetch: () => Promise<T | undefined | null> | Nothing,
  { empty = emptyList, everyShow, edited, lazy, failureText }: LoadOptions<T> = {},
): Load<T> {
  const data = ref() as Ref<T | undefined>
  const state = ref<LoadingState>('loading')
  const failure = shallowRef<unknown>()
  let latest = 0
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  const lost = (page && failedLoads.get(page)) ?? new Set()
  if (page) failedLoads.set(page, lost)

  function take(came: T | undefined, missing?: unknown) {
    failure.value = missing
    state.value = came === undefined || came === '' || empty(came) ? 'empty' : 'shown'
    data.value = came
  }

  async function reload({ clear = false } = {}) {
    const asked = ++latest
    const { count } = acceptedChanges
    const again = lost.delete(load)
    if (clear) data.value = undefined
    if (clear || state.value === 'failed') state.value = 'loading'
    try {
      const sent = edited && lastVisitSent(page)
      const came = await (sent ? sent.then(() => fetch() || undefined) : fetch() || undefined)
      if (asked !== latest) return
      if (state.value === 'shown' && count !== acceptedChanges.count) return reload()
      take(came ?? undefined)
      if (again) for (const other of lost) void other.reload()
    } catch (reason) {
      logBug(reason)
      if (asked !== latest) return
      if (isMissing(reason)) return take(undefined, reason)
      failure.value = reason
      if (state.value !== 'shown') {
        state.value = 'failed'
        lost.add(load)
      }
      if (failureText) (page?.say ?? ShowToast)(toastFor(failureText, reason))
    }
  }

  const load = { data, state, failure, reload }
  if (!lazy) void reload()
  if (everyShow) onReturn(reload)
  return load
}
