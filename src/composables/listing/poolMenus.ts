/** The filters over the workbench's lists of listings. */
import { computed, shallowRef, watch } from 'vue'
import type { Pool } from '@/composables/pool'
import { offerType } from '@/model/room'
import { NO_CONNECTION } from '@/platform/failure'
import { officeFilter } from '@/tables/filters/office'
import { listingPoolQuery, type PoolTab } from '@/tables/filters/query'
import { withRegions } from '@/tables/filters/regionOptions'
import { allData, roomLease, roomTrade, shangbanLease } from '@/tables/filters/workbench'
import type { MenuTable, Selection } from '@/tables/types'
import { ShowToast } from '@/platform/dialogs'

const filterOf = (tab: PoolTab) => () => (selection: Selection) => ({
  menus: selection.vlaue,
  query: listingPoolQuery(tab, selection),
})

export const poolTabs = [
  { name: '全部', menus: allData, filter: filterOf('all'), fields: { sort_room_use_type: null, business_flag: null } },
  {
    name: '买卖',
    menus: roomTrade,
    filter: filterOf('sale'),
    fields: { sort_room_use_type: offerType.homeSale, business_flag: null },
  },
  {
    name: '租赁',
    menus: roomLease,
    filter: filterOf('lease'),
    fields: { sort_room_use_type: offerType.homeRent, business_flag: null },
  },
  {
    name: '商办',
    menus: shangbanLease,
    filter: officeFilter,
    fields: { sort_room_use_type: offerType.shopRent, business_flag: 1 },
  },
]

export function usePoolMenus<T>({ tab, round, lastFilters, handleDrop }: Pool<T>) {
  const start = () => {
    const { menus, filter } = poolTabs[tab.value]!
    return { menus, choose: filter() }
  }
  const bar = shallowRef(start())
  watch(round, () => (bar.value = start()))

  const isRegion = ({ type }: MenuTable[number]) => type === 'grade'
  const regions = shallowRef<MenuTable[number]>()
  /** Call this when a menu is opened. The regions aren't loaded earlier, since their table is large. */
  async function loadRegions() {
    try {
      regions.value ??= (await withRegions(allData)).find(isRegion)
    } catch {
      ShowToast(NO_CONNECTION)
    }
  }
  if (lastFilters.region) void loadRegions()

  return {
    menus: computed(() => bar.value.menus.map((menu) => (isRegion(menu) && regions.value) || menu)),

    select(selection: Selection) {
      const { menus, query } = bar.value.choose(selection)
      bar.value = { ...bar.value, menus }
      void handleDrop(query)
    },

    loadRegions,
  }
}
