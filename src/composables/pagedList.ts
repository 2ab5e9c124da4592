import { computed, ref, toRaw, type Ref } from 'vue'
import { readPage } from '@/utils/answers'

export interface PagedListOptions<T> {
  limit?: number
  /** Tells rows apart: a row that comes twice, because the list moved between two pages, is shown once. */
  key?(row: T): unknown
  /** Pages may be short: only an empty one is the end. */
  untilEmpty?: boolean
}

export interface PagedList<T> {
  rows: Ref<T[]>
  status: Ref<'loadmore' | 'loading' | 'nomore'>
  /** The last request failed; what came before is still shown. */
  failed: Ref<boolean>
  /** Nothing has come yet: a skeleton stands in for the rows. */
  fresh: Ref<boolean>
  empty: Ref<boolean>
  /** From the first page. Rows stay until the answer has come, unless `clear` is set: for a new search or filter. */
  reload(options?: { clear?: boolean }): Promise<void>
  more(): Promise<void>
  remove(match: (row: T) => boolean): void
}

/** Every list that comes page by page, whatever form the answer has. Start it with `reload()`. */
export function usePagedList<T>(
  load: (page: { page: number; limit: number }) => Promise<unknown>,
  { limit = 10, key, untilEmpty }: PagedListOptions<T> = {},
): PagedList<T> {
  const rows = ref([]) as Ref<T[]>
  const status = ref<'loadmore' | 'loading' | 'nomore'>('loadmore')
  const failed = ref(false)
  const fresh = ref(true)
  let page = 0
  let latest = 0

  async function fetch(next: number) {
    const asked = ++latest
    status.value = 'loading'
    failed.value = false
    try {
      const answer = await load({ page: next, limit })
      if (asked !== latest) return // a newer reload has taken over
      const { rows: came, last } = readPage<T>(answer, limit)
      const known = new Set(next > 1 && key ? toRaw(rows.value).map(key) : [])
      rows.value = next > 1 ? [...rows.value, ...(key ? came.filter((row) => !known.has(key(row))) : came)] : came
      page = next
      status.value = (untilEmpty ? !came.length : last) ? 'nomore' : 'loadmore'
      fresh.value = false
    } catch {
      if (asked !== latest) return
      failed.value = true
      status.value = 'loadmore' // the same page can be asked for again
      fresh.value = false
    }
  }

  return {
    rows,
    status,
    failed,
    fresh,
    empty: computed(() => !fresh.value && !failed.value && status.value !== 'loading' && !rows.value.length),
    reload({ clear = false } = {}) {
      if (clear) {
        rows.value = []
        fresh.value = true
      }
      return fetch(1)
    },
    async more() {
      if (status.value === 'loadmore') await fetch(page + 1)
    },
    remove(match) {
      rows.value = rows.value.filter((row) => !match(row))
    },
  }
}
