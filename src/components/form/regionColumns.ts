/** The columns of provinces, cities and districts. A choice in one column loads the columns after it and chooses their
 *  first entries. */
import { shallowReactive } from 'vue'
import { getProvince } from '@/api/public'
import { useLatest } from '@/composables/latest'
import type { Id } from '@/model/answer'
import type { Region } from '@/model/region'
import { NO_CONNECTION } from '@/platform/failure'
import { currentPage } from '@/platform/pages'
import { troubleOf } from '@/utils/answers'

export function useRegionColumns() {
  const latest = useLatest()
  const state = shallowReactive({ lists: [[], [], []] as Region[][], at: [0, 0, 0], loading: false })
  const loaded = new Map<Id | undefined, Region[]>()

  async function listUnder(parent?: Id) {
    if (!loaded.has(parent))
      loaded.set(parent, (await getProvince({ params: parent === undefined ? { level: 1 } : { id: parent } })).data)
    return loaded.get(parent)!
  }

  /** Loads the lists of `column` and of the columns after it. In each list it chooses the entry named in `titles`, or
   *  else the first entry. */
  async function fill(column: number, above?: Id, titles: string[] = []) {
    const page = currentPage()
    state.loading = true
    state.lists = state.lists.map((list, index) => (index < column ? list : []))
    state.at = state.at.map((row, index) => (index < column ? row : 0))
    try {
      for (let parent = above, at = column; at < 3 && (!at || parent !== undefined); at++) {
        const data = await latest(listUnder(parent))
        state.lists = state.lists.map((list, index) => (index === at ? data : list))
        const row = Math.max(
          0,
          data.findIndex(({ title }) => title === titles[at]),
        )
        state.at = state.at.map((old, index) => (index === at ? row : old))
        parent = data[row]?.id
      }
    } catch (failure) {
      // The API client has shown the reason of a refusal.
      if (troubleOf(failure).offline) page?.say(NO_CONNECTION)
    }
    state.loading = false
  }

  return {
    state,
    load: (stored?: string | null) => fill(0, undefined, stored?.split('-')),
    move(column: number, row: number) {
      state.at = state.at.map((old, index) => (index === column ? row : old))
      if (column < 2) void fill(column + 1, state.lists[column]![row]?.id)
    },
    chosen(): string | undefined {
      const regions = state.lists.map((list, column) => list[state.at[column]!])
      return regions.every((region) => region !== undefined) ? regions.map(({ title }) => title).join('-') : undefined
    },
  }
}

export type RegionColumns = ReturnType<typeof useRegionColumns>
