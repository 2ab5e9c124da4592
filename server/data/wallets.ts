/** Coins, earnings and withdrawals. Amounts are whole fen, and every balance is a sum of records. */
import { randomInt } from 'node:crypto'
import type { InvoiceDelivery } from '../../src/model/money'
import { incomeState, orderTypes } from '../../src/tables/money'
import { sequence, stamp } from './seed'
import { salesOf, type Sale } from './orders'

export const nextEntryId = sequence(94_001)

/** The owner of money: a user's id or an agency's uuid. */
export type Holder = number | string

interface Entry {
  id: number
  by: Holder
  price: number
  created_at: string
  /** The earliest time at which an income is settled or a withdrawal is paid out, in ms. Sample entries without this
   *  time keep their status. */
  due?: number
}
interface Earning extends Entry {
  income_from: number
  status: number
  sale?: Sale
}
interface Payout extends Entry {
  /** The number of its application. */
  number?: string
  paidOut: boolean
  /** The account that receives the money, even if the user binds another account later. */
  card: string
  invoice?: InvoiceDelivery
}
/** Latest first. */
export const earnings: Earning[] = []
export const payouts: Payout[] = []

const SETTLING = Number(process.env.QUORVI_SETTLE_SECONDS || 300) * 1000
const isDue = ({ due = Infinity }: Entry) => due <= Date.now()

export function earningsOf(holder: Holder): Earning[] {
  const own = earnings.filter(({ by }) => by === holder)
  for (const one of own) if (isDue(one) && !one.sale?.refundable?.()) one.status = incomeState.settled
  return own
}

export function payoutsOf(holder: Holder): Payout[] {
  const own = payouts.filter(({ by }) => by === holder)
  for (const one of own) one.paidOut ||= isDue(one)
  return own
}

export const totalOf = (rows: readonly { price: number }[]) => rows.reduce((sum, { price }) => sum + price, 0)

export function moneyOf(holder: Holder) {
  const [earned, taken] = [earningsOf(holder), payoutsOf(holder)]
  const inState = (state: number) => totalOf(earned.filter(({ status }) => status === state))
  return {
    income: inState(incomeState.settled) - totalOf(taken),
    pending: inState(incomeState.pending),
    frozen: inState(incomeState.frozen),
    withdrawing: totalOf(taken.filter(({ paidOut }) => !paidOut)),
  }
}

/** Coins always belong to the user. The money may belong to an agency. */
export function purseOf(user: { id: number }, holder: Holder = user.id) {
  const paid = salesOf(user).filter((sale) => sale.paid)
  const recharged = paid.reduce((sum, { ware, total }) => sum + (ware.kind === 'RECHARGE' ? total : 0), 0)
  return { coins: recharged - totalOf(paid.filter(({ channel }) => channel === 'balance')), ...moneyOf(holder) }
}

/** The bank cards of persons. An agency's account is in the agency's record. */
export const bankCards = new Map<number, string>()

interface Application {
  number: string
  saved?: { price: number; invoice: InvoiceDelivery }
}
const applications = new Map<Holder, Application>()

/** Returns the holder's application for the next withdrawal. Its `number` is valid for one withdrawal, so that a
 *  repeated request doesn't pay out twice. */
export function applicationOf(holder: Holder): Application {
  if (!applications.has(holder))
    applications.set(holder, { number: `TX${stamp().replace(/\D/g, '').slice(0, 8)}${randomInt(1e7, 1e8)}` })
  return applications.get(holder)!
}

export function withdraw(payout: Pick<Payout, 'by' | 'price' | 'card' | 'invoice'>): void {
  const { number } = applicationOf(payout.by)
  applications.delete(payout.by)
  const created = { id: nextEntryId(), created_at: stamp(), due: Date.now() + SETTLING }
  payouts.unshift({ ...payout, ...created, number, paidOut: false })
}

/** Pays out the balance of a closing agency, including income that isn't settled yet and amounts too small for a
 *  withdrawal. Income with the status `incomeState.frozen` isn't paid out. */
export function payOutRest(by: Holder, card = ''): void {
  const { income, pending } = moneyOf(by)
  if (income + pending > 0) withdraw({ by, price: income + pending, card })
}

export function credit(sale: Sale): void {
  const { seller, kind } = sale.ware
  const income_from = orderTypes[kind].income
  if (!seller || !income_from) return
  const { price, pay_time: created_at } = sale
  const due = Date.parse(created_at) + SETTLING
  earnings.unshift({
    id: nextEntryId(),
    by: seller,
    income_from,
    status: incomeState.pending,
    price,
    sale,
    created_at,
    due,
  })
}
