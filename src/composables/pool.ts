/** A work list under a search box, tabs and a filter bar; `PoolFrame` shows it. */
import { onMounted, ref } from 'vue'
import type { ListAnswer } from '@/model/answer'
import { useBus } from '@/platform/bus'
import { onReturn, openPages, pageRecord, usePage } from '@/platform/pages'
import { usePagedList, type PagedListOptions } from './pagedList'
import { lastView, useView } from './view'

export type PoolFilters = Record<string, string | number | null>

export interface PoolRequest {
  page: number
  limit: number
  /** The position of the chosen tab. */
  tab: number
  /** What was searched in the pool's own box, and what a search screen has handed back: one of the two at most. */
  search: string
  name: string
  filters: PoolFilters
}

const SEARCH = '/pages/house/listing/search'

export interface PoolOptions<T> extends PagedListOptions<T> {
  /** A fresh start also drops the text of a search screen. */
  dropsName?: boolean
}

export type Pool<T> = ReturnType<typeof usePool<T>>

/** Takes a search screen's text only while that screen lies directly above the calling page. When the phone drops the tab
 *  meanwhile, the page that is opened anew on the way back takes it. */
export function onSearchAbove(event: 'search' | 'mateList-search', take: (text: string) => void, path = SEARCH): void {
  const page = usePage()
  useBus(event, (text: string) => openPages().at(-2) === page && take(text))
  const { above } = page
  if (above?.record === pageRecord(path)) onMounted(() => above!.answers.on(event, take))
}

/** For a page that has changed a row of a pool below, or added one: has that pool load anew. Whoever has gone back there
 *  before the answer keeps his place: the pool then reads its rows again by itself. */
export function usePoolBelow(): (pages?: number) => void {
  const { inUse } = usePage()
  const below = openPages().slice(0, -1)
  return (pages = 1) => void (inUse() && below.at(-pages)?.ops.handleSearch?.())
}

/** The same, and goes back there. */
export function useBackToPool(): (pages?: number) => void {
  const { back } = usePage()
  const reload = usePoolBelow()
  return (pages = 1) => {
    reload(pages)
    void back(pages)
  }
}

/** Loads its first page at once, and its rows again for whoever comes back: others work on them, too. It offers
 *  `handleSearch` and `handleChange` to the pages above it. */
export function usePool<T>(load: (request: PoolRequest) => Promise<ListAnswer<T>>, options: PoolOptions<T>) {
  const page = usePage()
  const tab = ref(0)
  /** What stands in the box: it counts once it is submitted. */
  const text = ref('')
  /** Counts the fresh starts, at each of which the filter bar forgets its marks. */
  const round = ref(0)
  const asked = { search: '', name: '', filters: {} as PoolFilters }
  useView('tab', tab)
  useView('typed', text)
  const { search, name } = lastView('asked', () => asked) ?? asked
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
  Object.assign(page.ops, { handleSearch, handleChange })
  void list.reload()
  onReturn(list.reloadAll)

  return {
    list,
    tab,
    text,
    round,
    handleSearch,
    handleChange,
    handleDrop: (filters: PoolFilters) => ask({ filters }),
    submit: () => ask({ search: text.value.trim(), name: '' }),
    chooseTab(position: number) {
      tab.value = position
      return handleChange()
    },
  }
}
