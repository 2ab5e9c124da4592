/** Members' requests for permission to put a listing on the shelf, or to take one over from the public pool. */
import * as broker from '../../../src/api/broker'
import { listingStatus } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { oversees } from '../../data/agencyRights'
import { notify } from '../../data/events'
import type { User } from '../../data/people'
import { rowOf, rows, setStatus } from '../../data/rooms'
import type { Row } from '../../data/roomTypes'
import { showRow } from '../../data/roomViews'
import { latestFirst, same } from '../../data/seed'
import { actingAgency } from '../../identity'
import { done, ok, paged } from '../../lists'
import { needRoom } from '../house/rooms'
import { needRow } from '../listing/listings'

/** Ordinary members get an empty list instead of an error, since the workbench loads the list for every member. */
function requests(ask: Ask, status: string): Row[] {
  const agency = actingAgency(ask)
  if (!oversees(ask.user(), agency)) return []
  return latestFirst(rows.filter((row) => row.agency === agency && row.keeper && (!status || same(row.status, status))))
}
const list = (ask: Ask) => paged(ask, requests(ask, ask.text('status')), (row) => showRow(row, ask.me))
answer(broker.examineMechanismApi.salesCenterMechanismList, list)
answer(broker.salesCenterMechanismList, list)
answer(broker.examineMechanismApi.salesCenterMechanism, (ask) => requests(ask, '1').length > 0)

function waiting(ask: Ask, row: Row): Row {
  if (!oversees(ask.user(), row.agency)) refuse(403, '没有审批的权限')
  if (!same(ask.text('with_user', `${row.keeper}`), row.keeper)) refuse(422, '该申请已被处理')
  return row.status === listingStatus.inReview ? row : refuse(422, '该房源不在待审核状态')
}

function pass(row: Row, by: User) {
  notify('listingApproval', row, by)
  setStatus(row, listingStatus.toShelve)
}

answer(broker.salesCenterUpdateStatus, (ask) => {
  const row = waiting(ask, needRow(ask.text('id')))
  if (ask.text('status') !== '4') refuse(422, '不支持的状态')
  pass(row, ask.user())
  return ok({ status: row.status })
})
answer(broker.examine, (ask) => {
  pass(waiting(ask, rowOf(needRoom(ask, ask.text('ershoufang')))), ask.user())
  return done
})

answer(broker.salesCenterStatusNoPass, (ask) => {
  const row = waiting(ask, needRow(ask.text('id')))
  const reason = ask.text('reason').trim() || refuse(422, '驳回原因不能为空')
  const claim = row.before_status === listingStatus.inPool
  notify('listingRefusal', row, ask.user(), reason)
  setStatus(row, listingStatus.toSubmit)
  Object.assign(row, claim ? { keeper: 0, economic_man: [] } : { reason })
  return done
})
