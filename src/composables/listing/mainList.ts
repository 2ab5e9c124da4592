/** The lists that the page `house/listing/mainList` can show, such as 我的房源 and 合作房源. */
import * as broker from '@/api/broker'
import type { Bag } from '@/api/endpoint'
import { actingAgency, ownId } from '@/composables/account/self'
import { usePagedList } from '@/composables/pagedList'
import { cooperationStatus, type ClientCooperation, type RoomCooperation } from '@/model/customer'
import type { Listing } from '@/model/room'

export type Cooperation = RoomCooperation | ClientCooperation
export type MainRow = Listing | Cooperation

export const isCooperation = (row: MainRow): row is Cooperation => 'form' in row

/** `type` in the page's address: which list it shows. */
export const mainType = { all: 0, own: 1, cooperation: 2, public: 3, fresh: 4 } as const

export const classifyList = [
  { name: '全部', fields: {} },
  { name: '买卖', fields: { LRLX: 'ershoufang', JYLX: '出售' } },
  { name: '租赁', fields: { LRLX: 'ershoufang', JYLX: '出租' } },
  { name: '商办', fields: { LRLX: 'shangban' } },
]

async function cooperations({ params }: { params: Bag }) {
  const sides = await Promise.all([broker.roomCooperateList({ params }), broker.clientCooperateList({ params })])
  return { data: sides.flatMap(({ data }): Cooperation[] => data) }
}

/** Whether the list 合作房源 shows a cooperation. The customers' agent must have sent the invitation, and the listing's
 *  agent must have accepted it for all customers. */
function isListed({ status, form, room, client }: Cooperation): boolean {
  if (status !== cooperationStatus.accepted || !client || !room) return false
  if (!Array.isArray(client)) return form.id === client.with_user
  return form.id !== (room as Listing).with_user && client.every((entry) => entry.status === cooperationStatus.accepted)
}
const isKept = (row: MainRow) => Boolean((row as Listing).user?.id)

interface MainList {
  title: string
  read?(query: { params: Bag }): Promise<{ data: MainRow[] }>
  wanted?(row: MainRow): boolean
}

export const mainLists: Record<number, MainList> = {
  [mainType.all]: {
    title: '全部房源',
    read: (query) => (actingAgency() ? broker.newRoomList : broker.newMyRoomErshoufangList)(query),
    wanted: isKept,
  },
  [mainType.own]: { title: '我的房源', read: broker.newMyRoomErshoufangList },
  [mainType.cooperation]: {
    title: '合作房源',
    read: cooperations,
    wanted: (row) => isCooperation(row) && isListed(row),
  },
  [mainType.public]: { title: '房源公共池', read: broker.newRoomList, wanted: (row) => !isKept(row) },
  [mainType.fresh]: { title: '48h新上', read: broker.newRoomFortyEightList },
  5: { title: '客户获取' },
  6: { title: '我的客源' },
}

export const mainKey = ({ uuid }: MainRow) => uuid

export function useMainList(type: number, choice: () => Bag) {
  const list = mainLists[type]
  const mechanism = actingAgency()?.mechanism_id
  const whose = { mechanism, with_user: mechanism ? null : ownId() }
  return usePagedList<MainRow>(
    async ({ page }) => list?.read?.({ params: { page, ...whose, ...choice() } }) ?? { data: [] },
    { key: mainKey, wanted: list?.wanted },
  )
}
