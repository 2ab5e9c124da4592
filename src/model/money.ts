import type { Id } from './answer'
import type { PromotionType } from './promotion'
import type { Listing } from './room'
import type { Agency, Person } from './user'

export type PayChannel = 'wechat' | 'alipay' | 'balance'

export interface Variant {
  id: Id
  name?: string
  /** In coins. */
  price: number
  origin_price?: number
  /** 0: not available. */
  disable?: 0 | 1
}

export interface Commodity {
  id: Id
  name?: string
  price?: number
  specification: Variant[]
}

/** An order for a commodity. The kind of purchase decides which other fields are sent: for example, `with_news` when a
 *  news item is bought, `with_circle` when the user joins a circle, and `type_id` when an item is promoted. */
export interface OrderForm {
  commodity: Id
  pay_type: PayChannel
  specifications_id?: Id
  type_id?: Id
  buy_type?: PromotionType
  with_news?: Id
  with_circle?: Id
  price?: Id
  coupon_id?: Id | null
}

/** A placed order, with the data that its payment channel needs. */
export interface PlacedOrder {
  system_order: string
  /** Alipay: the signed order text. */
  content?: string
  appid?: string
  noncestr?: string
  package?: string
  partnerid?: string
  prepayid?: string
  timestamp?: Id
  sign?: string
}

export const payStatus = { unpaid: 0, paid: 1 } as const

export interface Order {
  id: Id
  system_order: string
  pay_statu: (typeof payStatus)[keyof typeof payStatus]
  pay_type?: PayChannel
  pay_time?: string
  order_from?: string
  order_actual_price?: number
  order_total_price?: number
  commodity?: Pick<Commodity, 'name' | 'price'> & { specification?: Pick<Variant, 'name' | 'price'> }
  user?: Person
}

export const couponStatus = { used: 0, usable: 1 } as const
export const couponType = { discount: 1, voucher: 2 } as const
/** `use_type`: what a coupon can be used for. */
export const couponPurpose = { circle: 2, publishing: 3, promotion: 4, certification: 5 } as const
export type CouponPurpose = (typeof couponPurpose)[keyof typeof couponPurpose]

export interface Coupon {
  id: Id
  status: (typeof couponStatus)[keyof typeof couponStatus]
  /** One of `couponType`. */
  coupon_type: number
  /** One of `couponPurpose`. */
  use_type?: number
  /** The price to pay, in tenths of the full price. */
  discount?: number
  price?: number
  coupon_name: string
  effective_time: string
  /** The terms of use. */
  des?: string
}
export const isDiscount = ({ coupon_type }: Pick<Coupon, 'coupon_type'>): boolean => coupon_type === couponType.discount

export interface Wallet {
  /** Coins. */
  explorer: number
  /** Earnings. `in_come`: can be withdrawn. `freeze`: frozen. `pengding`: waiting for settlement. `withdraw`: being
   *  withdrawn. */
  in_come: number
  freeze: number
  pengding: number
  withdraw: number
}

/** One part of a pie chart, in fen. */
export interface PieShare {
  name: string
  total: number
}

export interface Expenditure {
  id: Id
  expenditure_to: Id
  status: Id
  price: number
  created_at: string
}

export interface Withdrawal {
  id: Id
  price: number
  date: string
  /** 1: the money is paid out. */
  status: number
}

/** How an agency sends in its invoice for a withdrawal: as files (`url`), or by post, with an address to which the
 *  invoice can be returned. */
export interface InvoiceDelivery {
  url?: string[]
  user_name?: string
  user_phone?: string
  user_address?: string
}

export interface WithdrawInfo {
  money: { balance: number; wallet_uuid: string; save_wallet_price?: number; save_invoice?: InvoiceDelivery }
  withbankInfo: { name: string; card_number: string; bank_name: string; bank_card_no: string }
}

/** The buyer's data for an invoice. `FPTTMC`: the invoice title (发票抬头), which is the buyer's name. `TYSHXYDM`: tax
 *  or identity number. `SPR…`: the recipient's name, phone and e-mail. `ZCDZ`, `ZCDH`: registered address and phone.
 *  `KHYH`, `YHZH`: bank and account. `ZJDZ`: postal address. */
export interface Billing {
  FPTTMC: string
  TYSHXYDM: string
  SPRXM: string
  SPRSJ: string
  SPRYX: string
  ZCDZ?: string
  ZCDH?: string
  KHYH?: string
  YHZH?: string
  ZJDZ?: string
}

/** `FPTTLX`: whether the buyer is a person or a company. A stored invoice title has the codes of `titleOwner`, an
 *  invoice has the codes of `invoiceBuyer`. */
export const titleOwner = { person: '0', company: '1' } as const
export const invoiceBuyer = { person: 1, company: 2 } as const

export interface InvoiceTitle extends Billing {
  id?: Id
  FPTTLX: (typeof titleOwner)[keyof typeof titleOwner]
}

export interface InvoiceForm extends Billing {
  order_ids: Id[]
  FPLX: number
  FPTTLX: (typeof invoiceBuyer)[keyof typeof invoiceBuyer]
}

/** A paid order that can be invoiced, or an issued invoice. */
export interface Billable extends Pick<Order, 'id' | 'order_from' | 'order_actual_price' | 'pay_time'> {
  FPTTMC?: string
  order_total_price?: number
  pdf_url?: string
}

export interface Income {
  id: Id
  income_from: number
  status: number
  price: number
  created_at: string
}

/** `count`: the total earned, without earnings that can't be withdrawn yet. `extract`: the total withdrawn. `data`: the
 *  latest earnings, with `options` 0 for those that can't be withdrawn yet. */
export interface Profit {
  count: number
  extract: number
  data: { commodity: Pick<Commodity, 'name' | 'price'>; options?: unknown }[]
}

export interface PaidService {
  id: Id
  user_service: {
    expire_time: string
    commodity_order: Pick<Order, 'order_from' | 'order_actual_price'> & { order_number: string; created_at: string }
  }
}

/** What the page for renewing a paid service shows: a listing, a circle or an agency. For a circle or an agency, only
 *  `id`, `uuid` and `name` are set. */
export type Renewable = Pick<Listing, 'id' | 'uuid' | 'name' | 'cover' | 'room' | 'SJ' | 'HX' | 'MJ'>

/** What was bought or promoted: a news item, a circle, a circle post, a listing or a project. */
export interface OrderedContent {
  /** The content's uuid. For a circle or a circle post: its `id`. Empty when the buyer can no longer open the
   *  content. */
  uuid: string
  title: string
  cover: string[]
  is_video?: boolean
  popularity?: number
  write?: Pick<Person, 'nickname'>
  comment_number?: number
  created_at_str?: string
  visits?: number
  like_count?: number
  collection_number?: number
}

export interface ContentOrder {
  id: Id
  order_from: string
  pay_type: PayChannel
  created_at: string
  /** What was paid. */
  order_total_price: number
  specification?: Variant
  news_list?: OrderedContent
}

/** `FPLX` of an invoice. */
export const invoiceKind = { special: 1, ordinary: 2 } as const

/** The buyer's data on a special invoice. */
export const agencyBilling = (agency: Partial<Agency> = {}) => ({
  FPTTMC: agency.mechanism_name ?? '',
  TYSHXYDM: agency.ZZJGDM ?? '',
  ZCDZ: agency.address ?? '',
  ZCDH: agency.phone ?? '',
  KHYH: agency.bank_name ?? '',
  YHZH: agency.bank_num ?? '',
})

/** An untouched postal address isn't sent. */
export const emptyBilling = (): Billing => ({
  FPTTMC: '',
  TYSHXYDM: '',
  SPRXM: '',
  SPRSJ: '',
  SPRYX: '',
  ZCDZ: '',
  ZCDH: '',
  KHYH: '',
  YHZH: '',
  ZJDZ: undefined,
})

/** What the invoice forms must not keep in the browser's storage: the identity or tax number, and the bank account. */
export const billingSecrets = ['TYSHXYDM', 'YHZH'] as const

export const isPersonTitle = ({ FPTTLX }: InvoiceTitle): boolean => String(FPTTLX) === titleOwner.person
