/** What users can buy. Prices are in whole fen. */
import type { OrderKind } from '../../src/tables/money'
import { coinsOf, fenOf } from '../../src/utils/money'
import { same, sequence } from './seed'

export interface Option {
  id: number
  name: string
  price: number
  origin: number
  days?: number
  disabled?: boolean
}

export interface Ware {
  id: number
  kind: OrderKind
  name: string
  options: Option[]
  /** Absent if the buyer chooses the price: any amount for a reward, or one of the `options`. */
  price?: number
  /** What a recharge credits. */
  coins?: number
  /** The record that it is bought for, by id or uuid. */
  about?: string
  seller?: number
}

const nextWareId = sequence(91_001)
const nextOptionId = sequence(92_001)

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

/** Finds the ware with these values, or creates it. It never renames or reprices an existing ware, since older orders
 *  show the ware's name and price. */
export function wareFor(values: Omit<Ware, 'id' | 'options'>): Ware {
  const existing = wares.find(
    ({ kind, name, about, price, coins }) =>
      kind === values.kind &&
      name === values.name &&
      about === values.about &&
      price === values.price &&
      coins === values.coins,
  )
  if (existing) return Object.assign(existing, { seller: values.seller })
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
