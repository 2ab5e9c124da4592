/** The five pools of the main list. Some of them send the same request, and each shows only those rows of the answer
 *  that belong to it. */
import * as broker from '@/api/broker'
import type { Bag } from '@/api/endpoint'
import { actingAgency, ownId } from '@/composables/account/self'
import { usePagedList } from '@/composables/pagedList'
import { cooperationStatus, type ClientCooperation, type RoomCooperation } from '@/model/customer'
import type { Listing } from '@/model/room'

export type Cooperation = RoomCooperation | ClientCooperation
export type MainRow = Listing | Cooperation

export const isCooperation = (row: MainRow): row is Cooperation => 'form' in row

/** The pools by their positions, which also stand in the page's address. */
export const mainPool = { all: 0, own: 1, cooperation: 2, public: 3, fresh: 4 } as const
export const mainTitles = ['全部房源', '我的房源', '合作房源', '房源公共池', '48h新上', '客户获取', '我的客源']

export const classifyList = [
  { name: '全部', fields: {} },
  { name: '买卖', fields: { LRLX: 'ershoufang', JYLX: '出售' } },
  { name: '租赁', fields: { LRLX: 'ershoufang', JYLX: '出租' } },
  { name: '商办', fields: { LRLX: 'shangban' } },
]

/** The cooperations on listings, followed by those on customers. */
async function cooperations({ params }: { params: Bag }) {
  const sides = await Promise.all([broker.roomCooperateList({ params }), broker.clientCooperateList({ params })])
  return { data: sides.flatMap(({ data }): Cooperation[] => data) }
}

/** Whether all partners have accepted the cooperation, and it was the customer's agent who started it. The pool "合作房源"
 *  shows only these. */
function isRunning({ status, form, room, client }: Cooperation): boolean {
  if (status !== cooperationStatus.accepted || !client) return false
  if (!Array.isArray(client)) return form.id === client.with_user
  return form.id !== (room as Listing).with_user && client.every((entry) => entry.status === cooperationStatus.accepted)
}
const isKept = (row: MainRow) => Boolean((row as Listing).user?.id)

interface MainPool {
  read(query: { params: Bag }): Promise<{ data: MainRow[] }>
  wanted?(row: MainRow): boolean
}

const pools: MainPool[] = [
  { read: (query) => (actingAgency() ? broker.newRoomList : broker.newMyRoomErshoufangList)(query), wanted: isKept },
  { read: broker.newMyRoomErshoufangList },
  { read: cooperations, wanted: (row) => isCooperation(row) && isRunning(row) },
  { read: broker.newRoomList, wanted: (row) => !isKept(row) },
  { read: broker.newRoomFortyEightList },
]

export const mainKey = ({ uuid }: MainRow) => uuid

export function useMainList(type: number, choice: () => Bag) {
  const pool = pools[type]
  const mechanism = actingAgency()?.mechanism_id
  const whose = { mechanism, with_user: mechanism ? null : ownId() }
  return usePagedList<MainRow>(
    async ({ page }) => pool?.read({ params: { page, ...whose, ...choice() } }) ?? { data: [] },
    { key: mainKey, wanted: pool?.wanted },
  )
}
