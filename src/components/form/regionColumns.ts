/** Province, city and district, each list asked for when the one above it is chosen. */
import { shallowReactive } from 'vue'
import { getProvince } from '@/api/public'
import { useLatest } from '@/composables/latest'
import type { Id } from '@/model/answer'
import type { Region } from '@/model/region'

export function useRegionColumns() {
  const latest = useLatest()
  const state = shallowReactive({ lists: [[], [], []] as Region[][], at: [0, 0, 0], loading: false })
  const known = new Map<Id | undefined, Region[]>()

  async function listUnder(parent?: Id) {
    if (!known.has(parent))
      known.set(parent, (await getProvince({ params: parent === undefined ? { level: 1 } : { id: parent } })).data)
    return known.get(parent)!
  }

  /** Fills the column and all below it; a later call takes over from one that still waits. */
  async function fill(column: number, above?: Id, titles: string[] = []) {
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
    } catch {
      // The client has shown the message; the lists that arrived stay.
    }
    state.loading = false
  }

  return {
    state,
    /** The wheels stand on the stored region, as far as the lists hold it. */
    load: (stored?: string | null) => fill(0, undefined, stored?.split('-')),
    move(column: number, row: number) {
      state.at = state.at.map((old, index) => (index === column ? row : old))
      if (column < 2) void fill(column + 1, state.lists[column]![row]?.id)
    },
    /** Nothing while a column is empty. */
    chosen(): string | undefined {
      const regions = state.lists.map((list, column) => list[state.at[column]!])
      return regions.every((region) => region !== undefined) ? regions.map(({ title }) => title).join('-') : undefined
    },
  }
}

export type RegionColumns = ReturnType<typeof useRegionColumns>
