import { computed, ref, shallowRef, type Ref } from 'vue'
import type { ListAnswer } from '@/model/answer'
import { announce } from '@/platform/announce'
import { readPage } from '@/utils/answers'
import { changes } from './action'
import type { LoadingState } from './load'

export interface PagedListOptions<T> {
  limit?: number
  /** Tells rows apart: a row that comes twice, because the list moved between two pages, is shown once. */
  key?(row: T): unknown
  /** Filters on the device: a page without such rows is not the end. */
  wanted?(row: T): boolean
}

export interface PagedList<T> {
  rows: Ref<T[]>
  status: Ref<'loadmore' | 'loading' | 'nomore'>
  state: Readonly<Ref<LoadingState>>
  /** The last request failed; what came before is still shown. */
  failed: Ref<boolean>
  /** Why. */
  failure: Ref<unknown>
  /** Nothing has come yet: a skeleton stands in for the rows. */
  fresh: Ref<boolean>
  empty: Ref<boolean>
  /** From the first page. Rows stay until the answer has come, unless `clear` is set: for a new search or filter.
   *  With `keep` they also stay when the answer has none. */
  reload(options?: { clear?: boolean; keep?: boolean }): Promise<void>
  /** Every page that has been loaded, so that the reader keeps their place: after an edit on another page. */
  reloadAll(): Promise<void>
  /** The next page. After a failure only `retry()` asks again, so that no scroll event can make a loop of it. */
  more(): Promise<void>
  retry(): Promise<void>
  /** The rows that move up on the server are not skipped. A list without `key` must have lost the row there too. */
  remove(match: (row: T) => boolean): void
  /** One row that is still shown no longer belongs to the server's list: the rows that move up there are not skipped. */
  leftOnServer(): void
}

/**
 * Loads a list page by page, whatever form the answer has, and `PagedRows` shows it:
 *
 *     const notes = usePagedList(({ page }) => getNotes({ page }), { key: ({ id }) => id })
 *     void notes.reload()
 *
 *     <PagedRows v-slot="{ row }" :list="notes" :row-key="({ id }) => id">…</PagedRows>
 */
export function usePagedList<T>(
  load: (page: { page: number; limit: number }) => Promise<ListAnswer<T>>,
  { limit = 10, key, wanted = () => true }: PagedListOptions<NoInfer<T>> = {},
): PagedList<T> {
  const rows = ref([]) as Ref<T[]>
  const status = ref<'loadmore' | 'loading' | 'nomore'>('loadmore')
  const failed = ref(false)
  const failure = shallowRef<unknown>()
  const fresh = ref(true)
  const seen = new Set<unknown>()
  let page = 0
  /** The server may have a page size of its own. */
  let pageSize = 1
  /** How many rows the loaded pages held: what `rows` lacks of it has been removed since. */
  let held = 0
  let latest = 0
  let again = reloadAll

  const unseen = (came: T[]) => (key ? came.filter((row) => !seen.has(key(row)) && seen.add(key(row))) : came)

  async function fetch(from: number, to: number, take: (came: T[]) => void, keep = false): Promise<void> {
    const asked = ++latest
    const ended = status.value === 'nomore'
    const { shown } = changes
    const before = rows.value.length
    status.value = 'loading'
    failed.value = false
    try {
      const numbers = Array.from({ length: to - from + 1 }, (_, at) => from + at)
      const answers = await Promise.all(numbers.map((number) => load({ page: number, limit })))
      if (asked !== latest) return // a newer reload has taken over
      // What went meanwhile, such as all that a blocked author wrote, may stand in the answer.
      if (rows.value.length < before || (from === 1 && !fresh.value && shown !== changes.shown))
        return from > 1 ? next() : fetch(from, to, take, keep)
      const pages = answers.map((answer) => readPage<T>(answer))
      if (keep && rows.value.length && !pages[0]!.rows.length) {
        status.value = ended ? 'nomore' : 'loadmore'
        return
      }
      const end = pages.findIndex((one) => one.last)
      if (end >= 0) pages.length = end + 1
      pageSize = Math.max(pageSize, pages[0]!.rows.length)
      take(pages.flatMap((one) => one.rows).filter(wanted))
      page = from + pages.length - 1
      status.value = end >= 0 ? 'nomore' : 'loadmore'
      if (end < 0 && !rows.value.length) return next()
    } catch (reason) {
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
    // Removed rows have drawn later ones into pages that were read already.
    const gone = Math.max(0, held - rows.value.length)
    const back = Math.min(page, Math.ceil(gone / pageSize))
    return fetch(page + 1 - back, page + 1, (came) => {
      const added = key ? unseen(came) : came.slice(Math.max(0, back * pageSize - gone))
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
    async reload({ clear = false, keep = false } = {}) {
      const isChosenAnew = clear && page > 0
      if (clear) {
        rows.value = []
        fresh.value = true
        page = 0
      }
      await fromStart(1, keep)
      if (isChosenAnew && !fresh.value && !failed.value)
        announce(
          rows.value.length ? `${status.value === 'nomore' ? '共' : '已显示'}${rows.value.length}条` : '没有内容',
        )
    },
    reloadAll,
    more,
    leftOnServer: () => void held++,
    async retry() {
      if (failed.value) await again()
    },
    remove(match) {
      changes.shown++
      rows.value = rows.value.filter((row) => !match(row))
      if (!rows.value.length) void more()
    },
  }
}
