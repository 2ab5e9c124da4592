/** What follows when an order is paid or refunded. */
import type { OrderKind } from '../../src/tables/money'
import { notify } from './events'
import { stamp } from './seed'
import { credit, earnings } from './wallets'
import { extendService } from './services'
import { sales, type Sale } from './orders'
import { vouchers } from './coupons'

type Effect = (sale: Sale) => void
const effects = new Map<OrderKind, Effect[]>()
export const whenPaid = (kinds: OrderKind[], effect: Effect) =>
  kinds.forEach((kind) => effects.set(kind, [...(effects.get(kind) ?? []), effect]))

/** A second call for the same order changes nothing. */
export function markPaid(sale: Sale): void {
  if (sale.paid || sale.closed) return
  sale.paid = true
  sale.pay_time = stamp()
  const coupon = vouchers.find(({ id }) => id === sale.coupon)
  if (coupon) coupon.used = true
  credit(sale)
  for (const effect of effects.get(sale.ware.kind) ?? []) effect(sale)
  if (isEarned(sale)) notify('income', sale)
}

const isEarned = ({ ware, price, refundable }: Sale) => !!ware.seller && price > 0 && !refundable?.()
const paidFor = (kind: OrderKind, by: number, about: number) =>
  sales.find((sale) => sale.paid && sale.by === by && sale.ware.kind === kind && sale.about === String(about))

/** Notifies the seller of the payment if it can't be refunded any more. */
export function announceIncome(kind: OrderKind, by: number, about: number): void {
  const sale = paidFor(kind, by, about)
  if (sale && isEarned(sale)) notify('income', sale)
}

/** Refunds an order, if it is still refundable. The buyer's coins need no change: they are computed from the paid
 *  orders. */
export function refund(kind: OrderKind, by: number, about: number): Sale | undefined {
  const sale = paidFor(kind, by, about)
  if (!sale?.refundable?.()) return undefined
  Object.assign(sale, { paid: false, closed: true })
  const coupon = vouchers.find(({ id }) => id === sale.coupon)
  if (coupon) coupon.used = false
  const earned = earnings.findIndex((one) => one.sale === sale)
  if (earned >= 0) earnings.splice(earned, 1)
  return sale
}

whenPaid(['MECHANISM_PUBLISH', 'PERSON_PUBLISH', 'AGENCY_AUTH'], extendService)
