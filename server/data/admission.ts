/** How somebody comes into a circle, and what becomes of a request to join. */
import { findClub, memberships, termOf } from './circles'
import type { Club, Membership } from './circleTypes'
import { leave } from './messages'
import { refund } from './payments'
import { coinsOf } from '../../src/utils/money'
import { addressOf } from './people'
import { ago, stamp } from './seed'

const REQUEST_DAYS = 3

export function notify(one: Club, to: number, title: string, content: string): void {
  leave({ to, type: 'notify', title, content, path: `/pages/circle/info?id=${one.id}`, image: addressOf(one.avatar) })
}

/** The membership begins now, with the owner's word of welcome. */
export function admit(row: Membership): void {
  const one = findClub(row.club)!
  Object.assign(row, { status: 1, created_at: stamp(), expires: termOf(one) })
  const { joining_rep_is, joining_rep_content } = one.config
  if (joining_rep_is && joining_rep_content.trim())
    notify(one, row.uid, `欢迎加入「${one.title}」`, joining_rep_content)
}

export const drop = (row: Membership) => void memberships.splice(memberships.indexOf(row), 1)

/** Who paid for a request that is turned down gets the money back. */
export function turnDown(row: Membership): void {
  drop(row)
  const one = findClub(row.club)!
  const sale = refund('CIRCLE_JOIN', row.uid, String(one.id))
  // The fee may have changed since it was paid.
  if (sale) one.income -= coinsOf(sale.ware.price ?? 0)
}

export function lapseRequests(): void {
  const oldest = ago(REQUEST_DAYS)
  memberships.filter(({ status, created_at }) => status === 3 && created_at < oldest).forEach(turnDown)
}
// The money comes back also when nobody looks at the circle.
setInterval(lapseRequests, 60_000).unref()
