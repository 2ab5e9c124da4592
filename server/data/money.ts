/** Commodities, orders, wallets, coupons and invoices. Amounts are whole fen inside; a coin is worth 100 of them. */
import { createHmac, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { InvoiceForm, InvoiceTitle, PayChannel } from '../../src/model/money'
import { brokers } from '../samples/cast'
import { people, type User } from './people'
import { rooms } from './rooms'
import { ago, DAY, latestFirst, pick, same, sequence, stamp, uuidOf } from './seed'

export type OrderKind =
  | 'RECHARGE'
  | 'MECHANISM_PUBLISH'
  | 'PERSON_PUBLISH'
  | 'AGENCY_AUTH'
  | 'NEWS_PROMOTE'
  | 'QW_TRAFFIC_PAY'
  | 'HOUSE_TRAFFIC_PAY'
  | 'NEWS_REWARD'
  | 'NEW_HOUSE_REWARD'
  | 'SECOND_HOUSE_REWARD'
  | 'CIRCLE_REWARD'
  | 'NEWS_BUY'
  | 'VIDEO_BUY'
  | 'CIRCLE_JOIN'
  | 'CIRCLE_PAY'
  | 'CIRCLE_QUESTIONS'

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
}

interface Purse {
  uuid: string
  coins: number
  income: number
  frozen: number
  pending: number
  withdrawing: number
  saved?: number
  card: string
}

const nextWareId = sequence(91_001)
const nextOptionId = sequence(92_001)
const nextSaleId = sequence(93_001)
const nextEntryId = sequence(94_001)
const nextCouponId = sequence(95_001)

export const fenOf = (amount: number) => Math.round(amount * 100)
export const coinsOf = (fen: number) => fen / 100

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
    ({ kind, about, price }) => kind === values.kind && about === values.about && price === values.price,
  )
  if (known) return known
  const made = { ...values, id: nextWareId(), options: [] }
  wares.push(made)
  return made
}
export const findWare = (id: unknown) => wares.find((one) => same(one.id, id))
export const showWare = ({ id, name, options, price }: Ware) => ({
  id,
  name,
  ...(price !== undefined && { price: coinsOf(price) }),
  specification: options.map((one) => ({
    id: one.id,
    name: one.name,
    price: coinsOf(one.price),
    origin_price: coinsOf(one.origin),
    disable: one.disabled ? (0 as const) : (1 as const),
  })),
})

// Wallets

const purses = new Map<number, Purse>()
export function purseOf(user: { id: number }): Purse {
  const known = purses.get(user.id)
  if (known) return known
  const purse = { uuid: uuidOf('purse', user.id), coins: 0, income: 0, frozen: 0, pending: 0, withdrawing: 0, card: '' }
  purses.set(user.id, purse)
  return purse
}

interface Earning {
  id: number
  by: number
  /** 1 赞赏, 2 付费文章, 3 付费圈子, 4 付费提问, 5 付费视频, 6 创作活动 */
  income_from: number
  /** 1 待结算, 2 已冻结, 3 已结算 */
  status: number
  price: number
  /** The order that brought it. */
  order?: number
  created_at: string
}
interface Payout {
  id: number
  by: number
  price: number
  created_at: string
  /** 1 paid out. */
  status: number
}
/** Latest first, all of them. */
export const earnings: Earning[] = []
export const payouts: Payout[] = []
export const sales: Sale[] = []

const earningKinds: Partial<Record<OrderKind, number>> = {
  NEWS_REWARD: 1,
  CIRCLE_REWARD: 1,
  NEW_HOUSE_REWARD: 1,
  SECOND_HOUSE_REWARD: 1,
  NEWS_BUY: 2,
  CIRCLE_JOIN: 3,
  CIRCLE_PAY: 3,
  CIRCLE_QUESTIONS: 4,
  VIDEO_BUY: 5,
}
export const incomeNames = ['', '赞赏', '付费文章', '付费圈子', '付费提问', '付费视频', '创作活动']

/** The cost kinds have codes of their own. */
export const costKinds: Partial<Record<OrderKind, number>> = {
  NEWS_REWARD: 1,
  CIRCLE_REWARD: 1,
  NEW_HOUSE_REWARD: 1,
  SECOND_HOUSE_REWARD: 1,
  NEWS_BUY: 2,
  VIDEO_BUY: 3,
  CIRCLE_JOIN: 4,
  CIRCLE_PAY: 4,
  CIRCLE_QUESTIONS: 5,
  NEWS_PROMOTE: 7,
  QW_TRAFFIC_PAY: 7,
  HOUSE_TRAFFIC_PAY: 7,
  PERSON_PUBLISH: 8,
  MECHANISM_PUBLISH: 8,
  AGENCY_AUTH: 9,
}
export const costNames = [
  '',
  '赞赏作者',
  '付费文章',
  '付费视频',
  '付费圈子',
  '付费提问',
  '创作活动',
  '加热推广',
  '找房服务',
  '机构认证',
]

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
export const couponUses: Partial<Record<OrderKind, number>> = {
  CIRCLE_JOIN: 2,
  CIRCLE_PAY: 2,
  PERSON_PUBLISH: 3,
  MECHANISM_PUBLISH: 3,
  NEWS_PROMOTE: 4,
  QW_TRAFFIC_PAY: 4,
  HOUSE_TRAFFIC_PAY: 4,
  AGENCY_AUTH: 5,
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
  sale: Sale
  kind: OrderKind
  /** The agency, or the one listing of a person. */
  about: string
  until: string
}
export const services: Service[] = []
export const runningService = (kind: OrderKind, about: unknown) =>
  services.find((one) => one.kind === kind && same(one.about, about) && one.until > stamp())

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

/** A paid order stays paid: a second notice changes nothing. */
export function settle(sale: Sale): void {
  if (sale.paid) return
  sale.paid = true
  sale.pay_time = stamp()
  const coupon = vouchers.find(({ id }) => id === sale.coupon)
  if (coupon) coupon.used = true
  const { kind, seller } = sale.ware
  if (kind === 'RECHARGE') purseOf({ id: sale.by }).coins += sale.total
  if (seller && earningKinds[kind]) {
    earnings.unshift({
      id: nextEntryId(),
      by: seller,
      income_from: earningKinds[kind],
      status: 1,
      price: sale.price,
      order: sale.id,
      created_at: stamp(),
    })
    purseOf({ id: seller }).pending += sale.price
  }
  for (const effect of effects.get(kind) ?? []) effect(sale)
}

/** Takes back a payment that brought its buyer nothing; false when there was none. */
export function refund(kind: OrderKind, by: number, about: string): boolean {
  const sale = sales.find((one) => one.paid && one.by === by && one.ware.kind === kind && one.about === about)
  if (!sale) return false
  sale.paid = false
  purseOf({ id: by }).coins += sale.price
  const coupon = vouchers.find(({ id }) => id === sale.coupon)
  if (coupon) coupon.used = false
  const earned = earnings.findIndex(({ order }) => order === sale.id)
  if (earned >= 0) purseOf({ id: earnings.splice(earned, 1)[0]!.by }).pending -= sale.price
  return true
}

whenPaid(['MECHANISM_PUBLISH', 'PERSON_PUBLISH', 'AGENCY_AUTH'], (sale) => {
  const { kind } = sale.ware
  const about = kind === 'MECHANISM_PUBLISH' ? String(sale.agency) : sale.about
  // A renewal runs on from the end of the service that it renews.
  const from = Math.max(Date.now(), Date.parse(runningService(kind, about)?.until ?? '') || 0)
  services.unshift({ id: nextEntryId(), sale, kind, about, until: stamp(from + (sale.option?.days ?? 30) * DAY) })
})

export function withdraw(user: { id: number }, amount: number): void {
  const purse = purseOf(user)
  purse.income -= amount
  purse.withdrawing += amount
  purse.saved = undefined
  payouts.unshift({ id: nextEntryId(), by: user.id, price: amount, created_at: stamp(), status: 0 })
}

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

// Invoices

export interface Invoice extends InvoiceForm {
  id: number
  uuid: string
  by: number
  total: number
  created_at: string
}
export const invoices: Invoice[] = []
export const titles: (InvoiceTitle & { by: number })[] = []
export const nextInvoiceId = sequence(96_001)

// Sample content: the three accounts with a pay password have a history.

const wallets = [
  { coins: 3280, income: 12_860.5, withdrawing: 800, pending: 1260 },
  { coins: 1460, income: 6320, withdrawing: 0, pending: 388 },
  { coins: 5200, income: 28_400, withdrawing: 2000, pending: 960 },
]
const past: [OrderKind, string, number][] = [
  ['RECHARGE', '充值Quorvi币', 500],
  ['CIRCLE_JOIN', '加入圈子', 199],
  ['NEWS_BUY', '付费文章', 9.9],
  ['NEWS_REWARD', '赞赏作者', 20],
  ['NEWS_PROMOTE', '内容加热', 38],
  ['VIDEO_BUY', '付费视频', 12],
  ['RECHARGE', '充值Quorvi币', 1000],
  ['CIRCLE_QUESTIONS', '付费提问', 30],
  ['HOUSE_TRAFFIC_PAY', '房源加热', 57],
  ['CIRCLE_PAY', '圈子续费', 169],
  ['RECHARGE', '充值Quorvi币', 200],
  ['NEWS_REWARD', '赞赏作者', 50],
]

people.slice(0, 3).forEach((user, who) => {
  keepPassword(user, '123456')
  const { coins, income, withdrawing, pending } = wallets[who]!
  Object.assign(purseOf(user), {
    coins: fenOf(coins),
    income: fenOf(income),
    withdrawing: fenOf(withdrawing),
    pending: fenOf(pending),
    card: who === 1 ? '' : `6222021001${String(112_345_678 + who * 7_919)}`,
  })
  past.forEach(([kind, name, price], at) => {
    const total = fenOf(price + (kind === 'NEWS_REWARD' ? who * 10 : 0))
    const sale = placeSale({
      ware: { id: nextWareId(), kind, name, options: [], price: total },
      by: user.id,
      agency: 0,
      about: '',
      total,
      price: total,
      channel: kind === 'RECHARGE' ? (at % 4 ? 'alipay' : 'wechat') : 'balance',
    } as Parameters<typeof placeSale>[0])
    const time = ago(5 + at * 9 + who * 2)
    Object.assign(sale, { paid: at !== 10, pay_time: time, created_at: time, invoiced: at > 9 })
  })
  for (let at = 0; at < 26; at++)
    earnings.push({
      id: nextEntryId(),
      by: user.id,
      income_from: pick([3, 1, 2, 4, 3, 5, 1], at + who),
      status: at < 4 ? 1 : at === 9 ? 2 : 3,
      price: fenOf(pick([199, 20, 9.9, 30, 199, 12, 50], at + who)),
      created_at: ago(1 + at * 3.4 + who * 0.3),
    })
  for (let at = 0; at < 5; at++)
    payouts.push({
      id: nextEntryId(),
      by: user.id,
      price: fenOf(at ? 1000 + at * 300 : withdrawing || 500),
      created_at: ago(3 + at * 31),
      status: at || !withdrawing ? 1 : 0,
    })
  const agency = who > 0
  titles.push({
    id: nextInvoiceId(),
    by: user.id,
    FPTTLX: agency ? '1' : '0',
    FPTTMC: agency ? brokers.mechanism_name : (user.card_name ?? user.nickname),
    TYSHXYDM: agency ? (brokers.ZZJGDM ?? '') : '350203********0017',
    SPRXM: user.card_name ?? user.nickname,
    SPRSJ: user.phone,
    SPRYX: `reader${user.id}@example.com`,
    ZCDZ: agency ? brokers.address : '',
    ZCDH: agency ? brokers.phone : '',
    KHYH: agency ? brokers.bank_name : '',
    YHZH: agency ? '6222021001990017' : '',
  })
})
/** The brokers have bought their publishing service, and the reader one for the own listing. */
function buy(
  ware: Ware,
  option: Option,
  { by, agency, about }: { by: number; agency: number; about: string },
  days: number,
) {
  const sale = placeSale({
    ware,
    option,
    by,
    agency,
    about,
    total: option.price,
    price: option.price,
    coupon: undefined,
    channel: 'wechat',
  })
  settle(sale)
  Object.assign(sale, { created_at: ago(days), pay_time: ago(days) })
  services[0]!.until = stamp(Date.now() + (option.days! - days) * DAY)
}
const [agencyService, personService] = wares as [Ware, Ware]
buy(agencyService, agencyService.options[3]!, { by: people[2]!.id, agency: brokers.id, about: String(brokers.id) }, 120)
const own = rooms.find(({ with_user }) => with_user === people[0]!.id)
if (own) buy(personService, personService.options[1]!, { by: people[0]!.id, agency: 0, about: own.uuid }, 70)
latestFirst(sales)
