/** The listings that an agent can choose for a viewing: the agent's own listings, and listings in cooperations. */
import { ref, shallowReactive, watch } from 'vue'
import { adminAllHouse, adminMyHouse } from '@/api/room'
import { ownId } from '@/composables/account/self'
import { mapPage } from '@/composables/mapPage'
import { usePagedList } from '@/composables/pagedList'
import { onSearchAbove } from '@/composables/pool'
import { restoredState, useRestoredState } from '@/composables/view'
import type { Id } from '@/model/answer'
import type { PoolRow } from '@/model/customer'
import { push } from '@/platform/pages'
import { forAgency } from './pools'

const searchTexts = {
  placeholder: '请输入需要查询的房源',
  searchTitle: '带看房源',
  searchPlaceholder: '试试搜索房源名称进行匹配',
}

export function useHousePicker(single: boolean) {
  const tab = ref(0)
  const name = ref('')
  useRestoredState('tab', tab)
  useRestoredState('name', name)
  /** Houses stay ticked when the search changes. */
  const ticked = shallowReactive(new Map(restoredState('ticked', (): [Id, PoolRow][] => [...ticked])))

  const list = usePagedList(
    (paging) =>
      forAgency<PoolRow>(async (agency) => {
        const query = { ...paging, name: name.value }
        if (!tab.value) return adminMyHouse({ params: { ...query, with_user: ownId(), with_mechanism: agency } })
        // Each row is a cooperation, and several can have the same listing. With the listing's id as `id`, the list
        // shows the listing only once. Some back ends send the listing only in the row's `room`.
        const cooperations = await adminAllHouse({ params: { ...query, cooperate: 1 } })
        return mapPage(cooperations, (row) => ({ ...row.room, ...row, id: row.room_id ?? row.id }))
      }),
    { key: ({ id }) => id },
  )

  function search(text: string) {
    name.value = text
    void list.reload({ clear: true })
  }
  onSearchAbove('search', search)
  watch(tab, () => {
    ticked.clear()
    search('')
  })
  void list.reload()

  return {
    tab,
    name,
    list,
    ticked,
    search,
    toggle(row: PoolRow) {
      if (single) ticked.clear()
      if (!ticked.delete(row.id)) ticked.set(row.id, row)
    },
    openSearch: () => push({ path: '/pages/house/listing/search', query: { data: searchTexts } }),
  }
}
