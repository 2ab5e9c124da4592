/** Commodities, coupons, orders and wallets. Amounts are whole fen inside, and every balance is a sum of records. */
import { createHmac, randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto'
import type { InvoiceDelivery, PayChannel } from '../../src/model/money'
import { incomeState, orderTypes, type OrderKind } from '../../src/tables/money'
import { coinsOf, fenOf } from '../../src/utils/money'
import { agencyOf } from './agencies'
import { people, type User } from './people'
import { findRoom } from './rooms'
import { DAY, same, sequence, stamp } from './seed'

export { coinsOf, fenOf, type OrderKind }

export interface Option {
  id: number
  name: string
  price: number
  origin: number
  /** How long the service runs. */
  days?: number
  disabled?: boolean
}

export interface Ware {
  id: number
  kind: OrderKind
  name: string
  options: Option[]
  /** Absent: the buyer names the amount, as for a reward. */
  price?: number
  /** What a recharge credits. */
  coins?: number
  /** What it is bought for, and who earns it. */
  about?: string
  seller?: number
}

export interface Sale {
  id: number
  system_order: string
  ware: Ware
  option?: Option
  by: number
  /** The agency as which the buyer acted. */
  agency: number
  about: string
  /** The price before a coupon, or the coins of a recharge; then what is paid. */
  total: number
  price: number
  coupon?: number
  channel: PayChannel
  /** What the payment service knows the order by: WeChat's `prepayid`, or Alipay's signed text. */
  key: string
  paid: boolean
  pay_time: string
  created_at: string
  invoiced?: boolean
  /** While this holds the buyer may get the money back: the seller waits for it, and it is not invoiced. */
  refundable?: () => boolean
  /** Refunded: it can't be paid again. */
  closed?: boolean
}

const nextWareId = sequence(91_001)
const nextOptionId = sequence(92_001)
const nextSaleId = sequence(93_001)
export const nextEntryId = sequence(94_001)
const nextCouponId = sequence(95_001)

// What is on offer

const term = (name: string, price: number, origin: number, days?: number): Option => {
  return { id: nextOptionId(), name, price: fenOf(price), origin: fenOf(origin), days }
}
const onSale = (kind: OrderKind, name: string, options: Option[]): Ware => ({ id: nextWareId(), kind, name, options })
const audiences = (base: number) => [
  term('同城读者 500+', base, base * 1.5),
  term('同城读者 1000+', base * 1.9, base * 3),
  term('同城读者 3000+', base * 5, base * 8),
  term('全省读者 5000+', base * 7.5, base * 12),
  { ...term('全国读者 10000+', base * 14, base * 20), disabled: true },
]

export const wares: Ware[] = [
  onSale('MECHANISM_PUBLISH', '机构找房服务', [
    term('1个月', 298, 398, 30),
    term('3个月', 798, 1194, 91),
    term('6个月', 1398, 2388, 182),
    term('1年', 2398, 4776, 365),
  ]),
  onSale('PERSON_PUBLISH', '个人找房服务', [
    term('1个月', 28, 48, 30),
    term('3个月', 68, 144, 91),
    term('6个月', 118, 288, 182),
  ]),
  onSale('AGENCY_AUTH', '机构注册认证', [term('1年', 300, 600, 365)]),
  onSale('NEWS_PROMOTE', '内容加热', audiences(20)),
  onSale('QW_TRAFFIC_PAY', '圈文加热', audiences(12)),
  onSale('HOUSE_TRAFFIC_PAY', '房源加热', audiences(30)),
]

export const memberships = [
  { id: 98_001, name: '连续包月', price: 188 },
  { id: 98_002, name: '1个月', price: 268 },
  { id: 98_003, name: '3个月', price: 638 },
]

/** A commodity made for one purpose; the same purpose finds it again. */
export function wareFor(values: Omit<Ware, 'id' | 'options'>): Ware {
  const known = wares.find(
    ({ kind, about, price, coins }) =>
      kind === values.kind && about === values.about && price === values.price && coins === values.coins,
  )
  if (known) return known
  const made = { ...values, id: nextWareId(), options: [] }
  wares.push(made)
  return made
}
export const findWare = (id: unknown) => wares.find((one) => same(one.id, id))
export const showOption = ({ id, name, price, origin, disabled }: Option) => ({
  id,
  name,
  price: coinsOf(price),
  origin_price: coinsOf(origin),
  disable: disabled ? (0 as const) : (1 as const),
})
export const showWare = ({ id, name, options, price }: Ware) => ({
  id,
  name,
  ...(price !== undefined && { price: coinsOf(price) }),
  specification: options.map(showOption),
})

// Wallets

/** Whose money it is: a user's id, or an agency's uuid. */
export type Holder = number | string

interface Entry {
  id: number
  by: Holder
  price: number
  created_at: string
  /** When it is settled or paid out by itself, in milliseconds. */
  due?: number
}
interface Earning extends Entry {
  income_from: number
  status: number
  /** The order that brought it. */
  sale?: Sale
}
interface Payout extends Entry {
  paidOut: boolean
  /** Where the money goes, whatever is bound later. */
  card: string
  invoice?: InvoiceDelivery
}
/** Latest first, all of them. */
export const earnings: Earning[] = []
export const payouts: Payout[] = []
export const sales: Sale[] = []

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

export const salesOf = (user: { id: number }) => sales.filter(({ by }) => by === user.id)

export const totalOf = (rows: readonly { price: number }[]) => rows.reduce((sum, { price }) => sum + price, 0)

/** Coins are always the user's own; the money may be that of an agency. */
export function purseOf(user: { id: number }, holder: Holder = user.id) {
  const paid = salesOf(user).filter((sale) => sale.paid)
  const recharged = paid.reduce((sum, { ware, total }) => sum + (ware.kind === 'RECHARGE' ? total : 0), 0)
  const [earned, taken] = [earningsOf(holder), payoutsOf(holder)]
  const inState = (state: number) => totalOf(earned.filter(({ status }) => status === state))
  return {
    coins: recharged - totalOf(paid.filter(({ channel }) => channel === 'balance')),
    income: inState(incomeState.settled) - totalOf(taken),
    pending: inState(incomeState.pending),
    frozen: inState(incomeState.frozen),
    withdrawing: totalOf(taken.filter(({ paidOut }) => !paidOut)),
  }
}

/** The cards of persons; an agency's account stands in its record. */
export const cards = new Map<number, string>()

interface Application {
  number: string
  saved?: { price: number; invoice: InvoiceDelivery }
}
const applications = new Map<Holder, Application>()

/** The next withdrawal. Its number holds once, so a repeated request takes nothing. */
export function applicationOf(holder: Holder): Application {
  if (!applications.has(holder))
    applications.set(holder, { number: `TX${stamp().replace(/\D/g, '').slice(0, 8)}${randomInt(1e7, 1e8)}` })
  return applications.get(holder)!
}

export function withdraw(payout: Pick<Payout, 'by' | 'price' | 'card' | 'invoice'>): void {
  applications.delete(payout.by)
  payouts.unshift({ ...payout, id: nextEntryId(), created_at: stamp(), paidOut: false, due: Date.now() + SETTLING })
}

/** A deactivated account keeps neither money nor card. What others earned through it stays theirs. */
export function closeWallet({ id }: User): void {
  cards.delete(id)
  for (const rows of [sales, earnings, payouts] as { by: Holder }[][])
    rows.splice(0, rows.length, ...rows.filter(({ by }) => by !== id))
}

// Coupons

export interface Voucher {
  id: number
  by: number
  used: boolean
  /** 1 a discount in tenths of the price, 2 an amount. */
  coupon_type: 1 | 2
  use_type: number
  discount?: number
  price?: number
  coupon_name: string
  until: string
}
export const vouchers: Voucher[] = people.slice(0, 3).flatMap(({ id }) => {
  const until = stamp(Date.now() + 40 * DAY).slice(0, 10)
  const voucher = (
    coupon_name: string,
    use_type: number,
    value: Pick<Voucher, 'coupon_type' | 'discount' | 'price'>,
    used = false,
  ): Voucher => {
    return { id: nextCouponId(), by: id, used, use_type, coupon_name, until, ...value }
  }
  return [
    voucher('入圈八五折', 2, { coupon_type: 1, discount: 8.5 }),
    voucher('入圈立减', 2, { coupon_type: 2, price: fenOf(20) }),
    voucher('找房服务八折', 3, { coupon_type: 1, discount: 8 }),
    voucher('找房服务抵用', 3, { coupon_type: 2, price: fenOf(30) }),
    voucher('加热推广九折', 4, { coupon_type: 1, discount: 9 }),
    voucher('机构认证立减', 5, { coupon_type: 2, price: fenOf(100) }),
    voucher('新人入圈七折', 2, { coupon_type: 1, discount: 7 }, true),
  ]
})

export function priced(total: number, coupon?: Voucher): number {
  if (!coupon) return total
  return Math.max(0, coupon.coupon_type === 1 ? Math.round((total * coupon.discount!) / 10) : total - coupon.price!)
}

// Paid services

export interface Service {
  id: number
  /** What paid for it, the latest first. */
  orders: Sale[]
  kind: OrderKind
  /** The uuid of the agency, or of a person's one listing. */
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

/** A renewal runs on from the end of the service that it renews. */
export function extendService(sale: Sale): void {
  const { kind } = sale.ware
  const about = subjectOf(kind, kind === 'MECHANISM_PUBLISH' ? sale.agency : sale.about)
  const known = serviceFor(kind, about)
  const from = Math.max(Date.parse(sale.pay_time), known ? Date.parse(known.until) : 0)
  const until = stamp(from + (sale.option?.days ?? 30) * DAY)
  if (known) Object.assign(known, { orders: [sale, ...known.orders], until })
  else services.unshift({ id: nextEntryId(), orders: [sale], kind, about, until })
  const agency = kind === 'AGENCY_AUTH' && agencyOf(about)
  if (agency) Object.assign(agency, { is_pay: 1, expired_time: until })
}

// Orders

const secret = randomBytes(32)
const sign = (text: string) => createHmac('sha256', secret).update(text).digest('hex').toUpperCase()

export function placeSale(
  values: Pick<Sale, 'ware' | 'option' | 'by' | 'agency' | 'about' | 'total' | 'price' | 'coupon' | 'channel'>,
): Sale {
  const id = nextSaleId()
  const system_order = `${stamp().replace(/\D/g, '')}${id}`
  const amount = (values.price / 100).toFixed(2)
  const order = `app_id=quorvi-local&out_trade_no=${system_order}&total_amount=${amount}`
  const key =
    values.channel === 'alipay' ? `${order}&sign=${sign(order)}` : `wx${sign(system_order).slice(0, 34).toLowerCase()}`
  const sale: Sale = { ...values, id, system_order, key, paid: false, pay_time: '', created_at: stamp() }
  sales.unshift(sale)
  return sale
}

/** What the chosen channel needs to collect the payment. */
export function paymentData({ channel, key, system_order }: Sale) {
  if (channel === 'balance') return { system_order }
  if (channel === 'alipay') return { system_order, content: key }
  const order = {
    appid: 'wx-quorvi-local',
    noncestr: randomBytes(8).toString('hex'),
    package: 'Sign=WXPay',
    partnerid: '1900000001',
    prepayid: key,
    timestamp: String(Math.floor(Date.now() / 1000)),
  }
  return { system_order, ...order, sign: sign(new URLSearchParams(order).toString()) }
}

export const findSale = (order: unknown) =>
  sales.find(({ system_order, id }) => system_order === order || same(id, order))

/** What is bought once: the same order again would take the money for nothing. */
const once = new Map<OrderKind, (by: number, about: string) => boolean>()
const paidBefore = (kind: OrderKind) => (by: number, about: string) =>
  sales.some((sale) => sale.paid && sale.by === by && sale.ware.kind === kind && sale.about === about)
for (const kind of ['NEWS_BUY', 'VIDEO_BUY', 'CIRCLE_QUESTIONS'] as const) once.set(kind, paidBefore(kind))
export const sellOnce = (kind: OrderKind, owns: (by: number, about: string) => boolean) => void once.set(kind, owns)
export const isOwned = ({ ware, by, about }: Pick<Sale, 'ware' | 'by' | 'about'>) => !!once.get(ware.kind)?.(by, about)

/** The price that a record asks of this buyer now, in fen; nothing when it is gone. It may refuse with a reason. */
type Asking = (by: number, about: string) => number | undefined
const asking = new Map<OrderKind, Asking>()
export const sellAt = (kinds: OrderKind[], price: Asking) => kinds.forEach((kind) => asking.set(kind, price))
/** A commodity outlives the price and the terms under which it was made. */
export const isOutdated = ({ ware, by, about }: Pick<Sale, 'ware' | 'by' | 'about'>) =>
  asking.has(ware.kind) && asking.get(ware.kind)!(by, about) !== ware.price

type Effect = (sale: Sale) => void
const effects = new Map<OrderKind, Effect[]>()
/** What a payment brings its buyer: a membership, an article, a service. */
export const whenPaid = (kinds: OrderKind[], effect: Effect) =>
  kinds.forEach((kind) => effects.set(kind, [...(effects.get(kind) ?? []), effect]))

/** Books what the seller gets for a paid order. */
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

/** A paid order stays paid: a second notice changes nothing. */
export function settle(sale: Sale): void {
  if (sale.paid || sale.closed) return
  sale.paid = true
  sale.pay_time = stamp()
  const coupon = vouchers.find(({ id }) => id === sale.coupon)
  if (coupon) coupon.used = true
  credit(sale)
  for (const effect of effects.get(sale.ware.kind) ?? []) effect(sale)
}

/** Takes back a payment that brought its buyer nothing, by the way it came, and answers it if there was one. */
export function refund(kind: OrderKind, by: number, about: string): Sale | undefined {
  const sale = sales.find(
    (one) => one.paid && one.by === by && one.ware.kind === kind && one.about === about && one.refundable?.(),
  )
  if (!sale) return undefined
  Object.assign(sale, { paid: false, closed: true })
  const coupon = vouchers.find(({ id }) => id === sale.coupon)
  if (coupon) coupon.used = false
  const earned = earnings.findIndex((one) => one.sale === sale)
  if (earned >= 0) earnings.splice(earned, 1)
  return sale
}

whenPaid(['MECHANISM_PUBLISH', 'PERSON_PUBLISH', 'AGENCY_AUTH'], extendService)

// Pay passwords

const hash = (password: string, salt: string) =>
  `${salt}:${scryptSync(password, salt, 32, { N: 4096 }).toString('hex')}`
export const keepPassword = (user: User, password: string) =>
  void (user.payPassword = hash(password, randomBytes(12).toString('hex')))
export function isPassword(user: User, password: string): boolean {
  const kept = user.payPassword
  if (!kept) return false
  return timingSafeEqual(Buffer.from(hash(password, kept.split(':')[0]!)), Buffer.from(kept))
}
