/** The wallet's list of paid services with an end date. */
import * as mine from '../../../src/api/mine'
import * as payment from '../../../src/api/payment'
import { membershipStatus } from '../../../src/model/circle'
import type { Renewable } from '../../../src/model/money'
import { listingStatus } from '../../../src/model/room'
import { isMembership } from '../../../src/tables/money'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, isHead } from '../../data/agencies'
import { findClub, memberships, hasTerm } from '../../data/circles'
import { isBy } from '../../data/ownRights'
import { isKeeper } from '../../data/roomRights'
import { salesOf, type Sale } from '../../data/orders'
import { runningService, services, type Service } from '../../data/services'
import { coinsOf } from '../../../src/utils/money'
import type { User } from '../../data/people'
import { findRoom, onShelf, rooms, rowOf } from '../../data/rooms'
import { roomCard } from '../../data/roomViews'
import { same } from '../../data/seed'
import { actingAgency } from '../../identity'
import { nestedList, ok } from '../../lists'

answer(payment.walletService, (ask) => {
  ask.user()
  return ok({ id: runningService('MECHANISM_PUBLISH', actingAgency(ask))?.id ?? 0 })
})

function paidCircles(me: User): Service[] {
  const fees = salesOf(me).filter(({ paid, ware }) => paid && isMembership(ware.kind))
  return memberships
    .filter((row) => row.uid === me.id && row.status === membershipStatus.member && !row.banned && hasTerm(row))
    .flatMap(({ id, club, expires }) => {
      const orders = fees.filter(({ about }) => same(about, club))
      return orders.length ? { id, orders, kind: 'CIRCLE_PAY' as const, about: String(club), until: expires } : []
    })
}

function canRenew({ kind, about }: Service, me: User): boolean {
  const room = kind === 'PERSON_PUBLISH' && findRoom(about)
  if (room) return rowOf(room).status < listingStatus.sold
  return kind !== 'AGENCY_AUTH' || isHead(me, agencyOf(about)?.id ?? 0)
}

/** The services that the caller can renew. A caller who acts for an agency gets the agency's services, whichever member
 *  has paid for them. */
function ownServices(ask: Ask): Service[] {
  const me = ask.user()
  const agency = agencyOf(actingAgency(ask))
  const own = services.filter(({ kind, about, orders }) =>
    agency ? about === agency.uuid : isBy(me, orders[0]) && kind !== 'MECHANISM_PUBLISH',
  )
  return [...own.filter((one) => canRenew(one, me)), ...paidCircles(me)].sort((a, b) => a.until.localeCompare(b.until))
}

answer(mine.orders, (ask) =>
  nestedList({ ...ask, limit: ask.limitOr(100) }, ownServices(ask), ({ id, kind, until, orders: [latest] }) => ({
    id,
    user_service: {
      expire_time: until,
      commodity_order: {
        order_from: kind,
        order_actual_price: coinsOf(latest!.price),
        order_number: latest!.system_order,
        created_at: latest!.created_at,
      },
    },
  })),
)

function subjectOf({ kind, about }: Service, me: User): Renewable | undefined {
  const [agency, club] = [agencyOf(about), findClub(about)]
  if (kind === 'CIRCLE_PAY') return club && { id: club.id, uuid: about, name: club.title }
  if (kind === 'AGENCY_AUTH') return agency && { id: agency.id, uuid: about, name: agency.mechanism_name }
  // An agency's service covers all its listings, but the page shows only one.
  const listed = rooms.filter(({ with_mechanism }) => with_mechanism === agency?.id)
  const room = findRoom(about) ?? listed.find((one) => isKeeper(me, rowOf(one)) && onShelf(one)) ?? listed[0]
  return room && roomCard(room, me)
}

answer(mine.renewal, (ask) => {
  const isAsked = ({ system_order }: Sale) => system_order === ask.text('order_number')
  const service = ownServices(ask).find(({ orders }) => orders.some(isAsked)) ?? refuse(404, '订单不存在')
  return { ...(subjectOf(service, ask.user()) ?? refuse(404, '该服务没有对应的房源')), expire_time: service.until }
})
