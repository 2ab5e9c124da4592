/** Paid services, and how long they run. */
import type { OrderKind } from '../../src/tables/money'
import { agencyOf } from './agencies'
import { findRoom } from './rooms'
import { DAY, stamp } from './seed'
import { nextEntryId } from './wallets'
import type { Sale } from './orders'

export interface Service {
  id: number
  /** The orders that paid for it, the latest first. */
  orders: Sale[]
  kind: OrderKind
  /** What the service is for: the uuid of an agency or of a private owner's listing, or the id of a circle. */
  about: string
  until: string
}
export const services: Service[] = []

/** Orders name a listing or an agency by id or by uuid. */
const subjectOf = (kind: OrderKind, about: unknown) =>
  (kind === 'PERSON_PUBLISH' ? findRoom(about) : agencyOf(about))?.uuid ?? String(about)

function serviceFor(kind: OrderKind, about: unknown): Service | undefined {
  const subject = subjectOf(kind, about)
  return services.find((one) => one.kind === kind && one.about === subject)
}

export function runningService(kind: OrderKind, about: unknown): Service | undefined {
  const service = serviceFor(kind, about)
  return service && service.until > stamp() ? service : undefined
}

/** A renewal begins at the end of the current service. */
export function extendService(sale: Sale): void {
  const { kind } = sale.ware
  const about = subjectOf(kind, kind === 'MECHANISM_PUBLISH' ? sale.agency : sale.about)
  const existing = serviceFor(kind, about)
  const from = Math.max(Date.parse(sale.pay_time), existing ? Date.parse(existing.until) : 0)
  const until = stamp(from + (sale.option?.days ?? 30) * DAY)
  if (existing) Object.assign(existing, { orders: [sale, ...existing.orders], until })
  else services.unshift({ id: nextEntryId(), orders: [sale], kind, about, until })
  const agency = kind === 'AGENCY_AUTH' && agencyOf(about)
  if (agency) Object.assign(agency, { is_pay: 1, expired_time: until })
}
