/** Actions on a row of 我的房源, such as calling the owner, changing the status or recording the deal. */
import { updateStatusByStatus } from '@/api/broker'
import { actionsOf, acceptedChanges } from '@/composables/action'
import { chatByPhone } from '@/composables/chat/byPhone'
import { callPhone, contactPerson } from '@/composables/chat/contact'
import type { PagedList } from '@/composables/pagedList'
import { reloadOnFailure } from '@/composables/reloadOnFailure'
import type { Id } from '@/model/answer'
import { houseCard, roomCard } from '@/model/chatCards'
import { ownerOf } from '@/model/listingWork'
import type { PoolRow } from '@/model/customer'
import { listingStatus, type Listing, type ListingStatus, type SalesRow } from '@/model/room'
import { modal, ShowToast } from '@/platform/dialogs'
import { currentPage, push } from '@/platform/pages'

export interface OwnRow {
  row: SalesRow
  isMember: boolean
  list: PagedList<PoolRow>
  /** Asks the user to pay for the find-house service (找房服务). Without it the listing can't be published. */
  payFor(id: Id): void
}

/** The error codes for an unpaid find-house service (找房服务). 500111: an agency hasn't paid. 500112: a private person
 *  hasn't paid. */
const UNPAID = [500111, 500112]

const mayDisturb = async ({ project }: SalesRow) =>
  !project || (await modal({ title: '温馨提示', content: '是否确认与该机构管理员联系？' })).confirm
const phoneOf = ({ project, hand_house }: SalesRow) =>
  project ? project.mechanism?.operator_phone : ownerOf(hand_house!).phone

export async function toChat({ row }: OwnRow) {
  const unknown = row.project ? '管理员未在QuorviAPP注册，无法发起私信聊' : '该客户未在QuorviAPP注册，无法发起私信聊'
  const card = row.project ? houseCard(row.project, { priced: false }) : roomCard(row.hand_house!)
  const chat = () =>
    chatByPhone(phoneOf(row), { unknown, self: '不能跟自己聊天' }, (user) => contactPerson(user, { card }))
  if (await mayDisturb(row)) chat()
}

export async function call({ row }: OwnRow) {
  if (await mayDisturb(row)) callPhone(phoneOf(row))
}

async function setStatus({ row, list }: OwnRow, room_status: ListingStatus) {
  await reloadOnFailure(updateStatusByStatus({ id: row.id, room_status }), list.reloadAll)
  // If the list was loaded again meanwhile, it shows a new copy of `row`.
  const shown = list.rows.value.find(({ id }) => id === row.id)
  if (shown) shown.status = room_status
  acceptedChanges.count++
}
const actOn = (row: SalesRow, work: () => unknown, busy: string, done: string) =>
  actionsOf(currentPage())(work, { of: row.id, busy, done })

export function putOnShelf(own: OwnRow) {
  const { row, payFor } = own
  const refused = (failure: { code?: number }) => {
    if (UNPAID.includes(Number(failure?.code))) payFor((row.hand_house ?? row).id)
    throw failure
  }
  // A refused project can't be edited here, so the button 上架 sends it to review again.
  if (row.project && row.status === listingStatus.toSubmit)
    return actOn(row, () => setStatus(own, listingStatus.inReview), '提交中', '已重新提交审批')
  return actOn(row, () => setStatus(own, listingStatus.onShelf).catch(refused), '上架中', '已成功上架')
}

export const offShelf = (own: OwnRow) =>
  actOn(own.row, () => setStatus(own, listingStatus.offShelf), '下架中', '已成功下架')

export async function deleteRow(own: OwnRow) {
  const { row, list } = own
  const { confirm } = await modal({ title: '删除', content: '是否确认删除该房源？' })
  if (confirm && (await actOn(row, () => setStatus(own, listingStatus.deleted), '删除中', '已删除')))
    list.remove(({ id }) => id === row.id)
}

export function checkDealPossible({ status }: Pick<SalesRow | Listing, 'status'>): boolean {
  if (status !== listingStatus.onShelf) ShowToast(status === listingStatus.sold ? '该房源已成交' : '该房源还未上架')
  return status === listingStatus.onShelf
}

/** The agent of an agency first chooses the customer. */
export function deal({ row, isMember }: OwnRow) {
  if (!checkDealPossible(row)) return false
  const uuid = row.hand_house?.uuid
  return isMember
    ? push({ path: '/pages/house/listing/room/selectRoom', query: { uuid } })
    : push({ path: '/pages/house/listing/room/dealInstitutionRoom', query: { uuid, room_id: row.id } })
}
