/** The five lists of the page `mi/Customer/index`. */
import { clientActionList, clientList, roomCooperateList } from '@/api/broker'
import { isOwnId, ownId } from '@/composables/account/self'
import { usePool } from '@/composables/pool'
import type { Id, ListAnswer } from '@/model/answer'
import {
  cooperationStatus,
  customerStatus,
  type Customer,
  type LeadGroup,
  type RoomCooperation,
} from '@/model/customer'
import { forAgency, type CustomerQuery } from './pools'

export const listType = { all: 5, own: 6, cooperation: 7, public: 8, leads: 9 } as const

export type ListRow = Customer | RoomCooperation | LeadGroup
export const isInvitation = (row: ListRow): row is RoomCooperation => 'form' in row
export const isLeadGroup = (row: ListRow): row is LeadGroup => 'userList' in row
export const rowKey = (row: ListRow): Id =>
  isInvitation(row) ? row.uuid : isLeadGroup(row) ? (row.house?.uuid ?? '') : row.id

export const listTabs = [
  { name: '全部', query: {} },
  { name: '买卖', query: { LRLX: 'ershoufang', JYLX: '出售', room_type: 1 } },
  { name: '租赁', query: { LRLX: 'ershoufang', JYLX: '出租', room_type: 2 } },
  { name: '商铺', query: { LRLX: 'shangban', room_type: 3 } },
]

/** The list 合作客源 shows a cooperation only if the listing's agent has started it, and it is accepted for all its
 *  customers. The first customer's agent must not be the listing's agent. */
export const isRunning = ({ status, form, room, client }: RoomCooperation): boolean =>
  status === cooperationStatus.accepted &&
  Boolean(room) &&
  client.every((entry) => entry.status === cooperationStatus.accepted) &&
  form.id === room.with_user &&
  room.with_user !== client[0]?.client.with_user

/** The other agent in the user's cooperation, and the user's own share of the commission in percent. */
export const ownSide = ({ form, to, ZLYJ = 0 }: Pick<RoomCooperation, 'form' | 'to' | 'ZLYJ'>) =>
  isOwnId(to?.id) ? { partner: form, share: 100 - Number(ZLYJ) } : { partner: to, share: Number(ZLYJ) }

/** The customer to show on a cooperation's card: one of the invited agent's own customers. */
export function invitedCustomer({ client, to }: RoomCooperation): Customer | undefined {
  const customer = client.find((entry) => entry.client.with_user === to?.id)?.client
  return customer?.status === 0 ? undefined : customer
}

interface List {
  title: string
  load(query: CustomerQuery, agency: Id): Promise<ListAnswer<ListRow>>
  wanted?(row: ListRow): boolean
}

const lists: Record<number, List> = {
  [listType.all]: { title: '全部客源', load: (params, id) => clientList({ id, params }) },
  [listType.own]: { title: '我的客源', load: (query, id) => clientList({ id, params: { ...query, user: ownId() } }) },
  [listType.cooperation]: {
    title: '合作客源',
    load: (params) => roomCooperateList({ params }),
    wanted: (row) => isInvitation(row) && isRunning(row) && Boolean(invitedCustomer(row)),
  },
  [listType.public]: {
    title: '客源公共池',
    load: (query, id) => clientList({ id, params: { ...query, status: customerStatus.inPool } }),
  },
  [listType.leads]: { title: '客源获取', load: (query) => clientActionList({ ...query, user_id: ownId() }) },
}

export function useCombinedList(type: number) {
  const list = lists[type] as List | undefined
  const pool = usePool<ListRow>(
    async ({ page, tab }) =>
      list ? forAgency((agency) => list.load({ page, ...listTabs[tab].query }, agency)) : { data: [] },
    { key: rowKey, wanted: list?.wanted },
  )
  return { title: list?.title ?? '', pool }
}
