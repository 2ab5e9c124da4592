/** Admits users to a circle, or ends their requests to join. Ending a request refunds its fee. */
import { findClub, memberships, termEnd } from './circles'
import type { Membership } from './circleTypes'
import { notify } from './events'
import { announceIncome, refund } from './payments'
import { membershipStatus } from '../../src/model/circle'
import { coinsOf } from '../../src/utils/money'
import { ago, stamp } from './seed'

const REQUEST_DAYS = 3

export function admit(row: Membership): void {
  const one = findClub(row.club)!
  const wasWaiting = row.status === membershipStatus.waiting
  Object.assign(row, { status: membershipStatus.member, created_at: stamp(), expires: termEnd(one) })
  const { joining_rep_is, joining_rep_content } = one.config
  const welcome = joining_rep_is ? joining_rep_content.trim() : ''
  if (welcome || wasWaiting) notify('admission', one, row, welcome || '圈主已通过你的加入申请')
  announceIncome('CIRCLE_JOIN', row.uid, row.club)
}

export const dropMembership = (row: Membership) => void memberships.splice(memberships.indexOf(row), 1)

/** Returns the refunded fee. */
export function endRequest(row: Membership): number {
  dropMembership(row)
  const one = findClub(row.club)!
  const sale = refund('CIRCLE_JOIN', row.uid, row.club)
  // The fee may have changed since it was paid.
  if (sale) one.income -= coinsOf(sale.ware.price ?? 0)
  return sale?.price ?? 0
}

export const turnDownRequest = (row: Membership) => notify('refusal', findClub(row.club)!, row, endRequest(row))

export function lapseRequests(): void {
  const oldest = ago(REQUEST_DAYS)
  memberships
    .filter(({ status, created_at }) => status === membershipStatus.waiting && created_at < oldest)
    .forEach((row) => turnDownRequest(Object.assign(row, { unanswered: true })))
}
// Ends old requests every minute, so that refunds don't wait until somebody opens the circle.
setInterval(lapseRequests, 60_000).unref()
