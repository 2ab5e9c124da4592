/** A list of the workbench, such as listings, customers or projects, with a search box, tabs and a filter bar.
 *  `PoolFrame` shows it. */
import { onMounted, ref } from 'vue'
import type { ListAnswer } from '@/model/answer'
import { useBus } from '@/platform/bus'
import { onReturn, openPages, pageRecord, usePage } from '@/platform/pages'
import { usePagedList, type PagedListOptions } from './pagedList'
import { restoredState, useRestoredState } from './view'

export type PoolFilters = Record<string, string | number | null>

export interface PoolRequest {
  page: number
  limit: number
  tab: number
  /** `search`: the text from the list's own search box. `name`: the text from the search page. At most one of them is
   *  set. */
  search: string
  name: string
  filters: PoolFilters
}

const SEARCH = '/pages/house/listing/search'

export interface PoolOptions<T> extends PagedListOptions<T> {
  /** Whether a reset, for example by choosing a tab, also clears `name`. */
  dropsName?: boolean
}

export type Pool<T> = ReturnType<typeof usePool<T>>

/** Calls `take` with the text that the user enters on the search page, which opens on top of the calling page. This
 *  also works if the app is reloaded while the search page is open. */
export function onSearchAbove(event: 'search' | 'mateList-search', take: (text: string) => void, path = SEARCH): void {
  const page = usePage()
  useBus(event, (text: string) => openPages().at(-2) === page && take(text))
  const { above } = page
  if (above?.record === pageRecord(path)) onMounted(() => above!.channel.on(event, take))
}

export function usePool<T>(load: (request: PoolRequest) => Promise<ListAnswer<T>>, options: PoolOptions<T>) {
  const page = usePage()
  const tab = ref(0)
  const text = ref('')
  /** Counts the resets. Each reset creates the filter bar anew, without the chosen filters. */
  const round = ref(0)
  const asked = { search: '', name: '', filters: {} as PoolFilters }
  useRestoredState('tab', tab)
  useRestoredState('typed', text)
  const { search, name, filters } = restoredState('asked', () => asked) ?? asked
  Object.assign(asked, { search, name })
  const list = usePagedList((paging) => load({ ...paging, ...asked, tab: tab.value }), options)

  function handleSearch() {
    page.body?.scrollTo({ top: 0 })
    return list.reload({ clear: true })
  }
  function ask(change: Partial<typeof asked>) {
    Object.assign(asked, change)
    return handleSearch()
  }
  function handleChange() {
    if (options.dropsName) asked.name = ''
    text.value = asked.name
    round.value++
    return ask({ search: '', filters: {} })
  }

  onSearchAbove('search', (name) => {
    text.value = name
    if (name !== asked.name || asked.search) void ask({ name, search: '' })
  })
  // Pages opened from this list can reset it after a change, see `useReturnToPool`.
  page.ops.handleChange = handleChange
  void list.reload()
  onReturn(list.reloadAll)

  return {
    list,
    tab,
    text,
    round,
    /** The filters from before a reload of the app. The filter bar chooses them again once their menus have options. */
    lastFilters: filters,
    handleSearch,
    handleChange,
    /** Also sends a text that the user has typed without tapping the search key. */
    handleDrop: (filters: PoolFilters) =>
      ask(text.value === asked.name ? { filters } : { filters, search: text.value.trim(), name: '' }),
    submit: () => ask({ search: text.value.trim(), name: '' }),
    chooseTab(position: number) {
      tab.value = position
      return handleChange()
    },
  }
}
