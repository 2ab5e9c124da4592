import { computed, ref, shallowRef, type Ref } from 'vue'
import type { ListAnswer } from '@/model/answer'
import { announce } from '@/platform/announce'
import { openDialogs } from '@/platform/dialogs'
import { logBug } from '@/platform/failure'
import { readPage } from '@/utils/answers'
import { lightRow } from '@/utils/lightRow'
import { acceptedChanges } from './action'
import type { LoadingState } from './load'

export interface PagedListOptions<T> {
  limit?: number
  /** Returns a row's unique key, so that no row shows twice. If rows have been added at the top of the server's list
   *  meanwhile, the next page repeats rows that are already loaded. */
  key?(row: T): unknown
  /** Returns whether the list shows a row. While the list has no row to show, further pages load by themselves. */
  wanted?(row: T): boolean
  /** Shortens very large rows, see `lightRow`. For lists of what anybody may publish, if each row leads to a page that
   *  shows its record whole. */
  light?: boolean
}

export interface PagedList<T> {
  rows: Ref<T[]>
  status: Ref<'loadmore' | 'loading' | 'nomore'>
  state: Readonly<Ref<LoadingState>>
  /** The last request has failed. Earlier rows may still be shown. */
  failed: Ref<boolean>
  failure: Ref<unknown>
  /** True while a skeleton stands in for the rows: until the first load has ended, and during a
   *  `reload({ clear: true })`. */
  fresh: Ref<boolean>
  empty: Ref<boolean>
  /** Loads the first page again. The old rows stay until the answer has come. */
  reload(options?: {
    /** Removes the old rows at once, as for a new search or filter. */
    clear?: boolean
    /** Keeps the old rows if the answer has none. */
    keep?: boolean
    /** With `clear`: whether screen readers announce the number of new rows. By default they do so after each load but
     *  the first. Search pages set `asked` for the first load, too, since the user has started it. */
    asked?: boolean
  }): Promise<void>
  /** Loads all pages again that the list has so far, for example after an edit on another page. The scroll position
   *  stays. */
  reloadAll(): Promise<void>
  /** Loads the next page. After a failure it does nothing until `retry()` or a reload. */
  more(): Promise<void>
  retry(): Promise<void>
  /** Removes rows that the server no longer lists. To remove rows that the server still lists, set the option `key`:
   *  otherwise the next page would repeat rows that already show. */
  remove(match: (row: T) => boolean): void
  /** Call this when the server has removed a row that still shows here. Otherwise the next page would skip a row. */
  removedOnServer(): void
}

/**
 * Loads a list page by page, and `PagedRows` shows it:
 *
 *     const notes = usePagedList(({ page }) => getNotes({ page }), { key: ({ id }) => id })
 *     void notes.reload()
 *
 *     <PagedRows v-slot="{ row }" :list="notes" :row-key="({ id }) => id">…</PagedRows>
 */
export function usePagedList<T>(
  load: (page: { page: number; limit: number }) => Promise<ListAnswer<T>>,
  { limit = 10, key, wanted = () => true, light }: PagedListOptions<NoInfer<T>> = {},
): PagedList<T> {
  const rows = ref([]) as Ref<T[]>
  const status = ref<'loadmore' | 'loading' | 'nomore'>('loadmore')
  const failed = ref(false)
  const failure = shallowRef<unknown>()
  const fresh = ref(true)
  const seen = new Set<unknown>()
  let page = 0
  /** The number of rows in a full page, taken from the answers: the server may not follow `limit`. */
  let pageSize = 1
  /** The number of rows after the latest load, plus 1 for each later call of `removedOnServer`. `next` subtracts the
   *  current number of rows from it, to get the number of rows that the server has removed since that load. */
  let held = 0
  let latest = 0
  /** The first row of each page since the last new row. Some servers repeat their pages for ever. */
  let starts: unknown[] = []
  let again = reloadAll

  // Rows without a key are never taken for repetitions.
  const idOf = (row: T) => key?.(row) ?? row
  const unseen = (came: T[]) => (key ? came.filter((row) => !seen.has(idOf(row)) && seen.add(idOf(row))) : came)

  async function fetch(from: number, to: number, take: (came: T[], first: T[]) => void, keep = false): Promise<void> {
    const asked = ++latest
    const ended = status.value === 'nomore'
    const { count } = acceptedChanges
    const before = rows.value.length
    status.value = 'loading'
    failed.value = false
    try {
      const numbers = Array.from({ length: to - from + 1 }, (_, at) => from + at)
      const answers = await Promise.all(numbers.map((number) => load({ page: number, limit })))
      if (asked !== latest) return
      // If the user removes a row during the request, the answer may still contain it. When the list is loaded again
      // from its start, the answer may also lack other changes, such as a like. In both cases the request is repeated.
      if (rows.value.length < before || (from === 1 && !fresh.value && count !== acceptedChanges.count))
        return from > 1 ? next() : fetch(from, to, take, keep)
      const pages = answers.map((answer) => readPage<T>(answer))
      if (keep && rows.value.length && !pages[0]!.rows.length) {
        status.value = ended ? 'nomore' : 'loadmore'
        return
      }
      const end = pages.findIndex((one) => one.last)
      if (end >= 0) pages.length = end + 1
      pageSize = Math.max(pageSize, pages[0]!.rows.length)
      const all = pages.flatMap((one) => one.rows)
      const came = all.filter(wanted)
      take(light ? came.map(lightRow) : came, all.slice(0, 1))
      page = from + pages.length - 1
      status.value = end >= 0 || starts.length - new Set(starts).size > 1 ? 'nomore' : 'loadmore'
      if (status.value === 'loadmore' && !rows.value.length) return next()
    } catch (reason) {
      logBug(reason)
      if (asked !== latest) return
      failed.value = true
      failure.value = reason
      status.value = 'loadmore'
    }
    fresh.value = false
  }

  function fromStart(pages: number, keep = false) {
    again = reloadAll
    return fetch(
      1,
      pages,
      (came) => {
        seen.clear()
        starts = []
        rows.value = unseen(came)
        held = rows.value.length
      },
      keep,
    )
  }

  function reloadAll(): Promise<void> {
    return fromStart(Math.max(page, 1))
  }

  function next(): Promise<void> {
    again = next
    // When rows are removed, the server's later rows move up, perhaps into pages that this list has already loaded. So
    // the last `back` pages are requested again.
    const gone = Math.max(0, held - rows.value.length)
    const back = Math.min(page, Math.ceil(gone / pageSize))
    return fetch(page + 1 - back, page + 1, (came, first) => {
      // The page may have added a row by itself, such as the user's new comment.
      if (key) for (const row of rows.value) seen.add(idOf(row))
      const added = key ? unseen(came) : came.slice(Math.max(0, back * pageSize - gone))
      // After many additions at the top of the server's list, pages have no new row, either. But each begins with
      // another row.
      starts = added.length ? [] : [...starts, ...first.map(idOf)]
      rows.value = [...rows.value, ...added]
      held += added.length - gone
    })
  }

  async function more() {
    if (status.value === 'loadmore' && !failed.value) await next()
  }

  const state = computed(() => {
    if (fresh.value || status.value === 'loading') return 'loading'
    if (failed.value) return 'failed'
    return rows.value.length ? 'shown' : 'empty'
  })

  return {
    rows,
    status,
    state,
    failed,
    failure,
    fresh,
    empty: computed(() => state.value === 'empty'),
    async reload({ clear = false, keep = false, asked = latest > 0 } = {}) {
      if (clear) {
        rows.value = []
        fresh.value = true
        page = 0
      }
      await fromStart(1, keep)
      // A toast about an empty result is read out by itself.
      if (clear && asked && !fresh.value && !failed.value && (rows.value.length || !openDialogs.toast))
        announce(
          rows.value.length ? `${status.value === 'nomore' ? '共' : '已显示'}${rows.value.length}条` : '没有内容',
        )
    },
    reloadAll,
    more,
    removedOnServer: () => void held++,
    async retry() {
      if (failed.value) await again()
    },
    remove(match) {
      acceptedChanges.count++
      rows.value = rows.value.filter((row) => !match(row))
      if (!rows.value.length) void more()
    },
  }
}
