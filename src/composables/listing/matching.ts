/** What the matching page shows: a listing or a customer, the list to choose matches from, and the ticked rows. */
import { shallowReactive } from 'vue'
import { clientList, ershoufangRoom } from '@/api/broker'
import { adminAllHouse, adminMyHouse } from '@/api/room'
import { clientID } from '@/api/user'
import { actingAgency, ownId } from '@/composables/account/self'
import { useLoad } from '@/composables/load'
import { usePagedList } from '@/composables/pagedList'
import { onSearchAbove } from '@/composables/pool'
import { restoredState } from '@/composables/view'
import type { Id } from '@/model/answer'
import { inviteType, startsFromListing, type InviteType } from '@/model/chatCards'
import type { Customer } from '@/model/customer'
import type { SalesRow } from '@/model/room'
import { push } from '@/platform/pages'
import { matchedKind, type Match } from './invitations'

export type MatchRow = Customer | SalesRow
export const isCustomer = (row: MatchRow): row is Customer => 'demand' in row

/** `subjectKey` is the listing's uuid or the customer's id. */
export function useMatching(type: InviteType, subjectKey: string) {
  const agency = actingAgency()?.mechanism_id ?? 0

  async function readSubject(): Promise<Partial<Match>> {
    if (!startsFromListing(type)) return { customer: (await clientID({ client: subjectKey })).data }
    const { data, sales } = await ershoufangRoom({ ershoufang: subjectKey })
    return { listing: data, row: sales }
  }
  const subject = useLoad(readSubject, { empty: ({ listing, customer }) => !(listing ?? customer)?.id })

  let name: string = restoredState('name', () => name) ?? ''
  const key = ({ id }: MatchRow) => id
  const list = usePagedList<MatchRow>(
    (paging) =>
      startsFromListing(type)
        ? clientList({
            id: agency,
            params: { ...paging, name, user: type === inviteType.partnersListing ? ownId() : null },
          })
        : (type === inviteType.ownCustomer ? adminAllHouse : adminMyHouse)({
            params: { ...paging, name, with_mechanism: agency },
          }),
    { key },
  )
  void list.reload()

  onSearchAbove('mateList-search', (text) => {
    name = text
    void list.reload({ clear: true })
  })
  function onSearch() {
    const kind = matchedKind(type)
    const data = {
      searchValue: name,
      placeholder: `请输入需要匹配的${kind}名称`,
      searchTitle: `搜索${kind}`,
      searchPlaceholder: `试试搜索${kind}名称进行匹配`,
    }
    void push({ path: '/pages/house/listing/search', query: { data } })
  }

  /** By id, so that a row stays ticked when it is loaded again. */
  const ticked = shallowReactive(new Map(restoredState('ticked', (): [Id, MatchRow][] => [...ticked])))

  return {
    subject,
    list,
    key,
    ticked,
    onSearch,
    toggle: (row: MatchRow) => ticked.delete(row.id) || ticked.set(row.id, row),
    matchOf: (row: MatchRow) =>
      ({ ...subject.data.value, ...(isCustomer(row) ? { customer: row } : { row, listing: row.hand_house }) }) as Match,
  }
}
