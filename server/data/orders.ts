/** Orders, and the rules that refuse outdated purchases. Amounts are whole fen. */
import { createHmac, randomBytes } from 'node:crypto'
import type { PayChannel } from '../../src/model/money'
import type { OrderKind } from '../../src/tables/money'
import { same, sequence, stamp } from './seed'
import type { Option, Ware } from './wares'

export interface Sale {
  id: number
  system_order: string
  ware: Ware
  option?: Option
  by: number
  /** The agency that the buyer acted for. */
  agency: number
  about: string
  /** The price before a coupon, or the coins of a recharge. */
  total: number
  /** What is paid. */
  price: number
  coupon?: number
  channel: PayChannel
  /** The order's key at the payment service: WeChat's `prepayid`, or Alipay's signed text. */
  key: string
  paid: boolean
  pay_time: string
  created_at: string
  invoiced?: boolean
  /** Whether the buyer may still get a refund. */
  refundable?: () => boolean
  /** Refunded: it can't be paid again. */
  closed?: boolean
}

export type Wish = Pick<Sale, 'ware' | 'by' | 'about' | 'agency'>

const nextSaleId = sequence(93_001)

export const sales: Sale[] = []

export const salesOf = (user: { id: number }) => sales.filter(({ by }) => by === user.id)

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

/** For what can be bought only once: whether the buyer has it already. */
const once = new Map<OrderKind, (by: number, about: string) => boolean>()
const paidBefore = (kind: OrderKind) => (by: number, about: string) =>
  sales.some((sale) => sale.paid && sale.by === by && sale.ware.kind === kind && sale.about === about)
for (const kind of ['NEWS_BUY', 'VIDEO_BUY', 'CIRCLE_QUESTIONS'] as const) once.set(kind, paidBefore(kind))
export const sellOnce = (kind: OrderKind, owns: (by: number, about: string) => boolean) => void once.set(kind, owns)
export const isOwned = ({ ware, by, about }: Pick<Sale, 'ware' | 'by' | 'about'>) => !!once.get(ware.kind)?.(by, about)

/** Refuses a purchase that makes no sense now, for example the promotion of a sold listing. */
type Demand = (by: number, about: string, agency: number) => void
const demands = new Map<OrderKind, Demand>()
export const sellWhile = (kinds: OrderKind[], demand: Demand) => kinds.forEach((kind) => demands.set(kind, demand))
export const demandUseful = ({ ware, by, about, agency }: Wish) => demands.get(ware.kind)?.(by, about, agency)

/** What a record costs this buyer now, in fen. */
type Asking = (by: number, about: string) => number | undefined
const asking = new Map<OrderKind, Asking>()
export const sellAt = (kinds: OrderKind[], price: Asking) => kinds.forEach((kind) => asking.set(kind, price))
export const isOutdated = ({ ware, by, about }: Pick<Sale, 'ware' | 'by' | 'about'>) =>
  asking.has(ware.kind) && asking.get(ware.kind)!(by, about) !== ware.price
