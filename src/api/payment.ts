/*
 * Declares the requests about money: recharge, orders, the wallet, withdrawals, invoices and the
 * pay password. Paying takes several calls: `postRecharge` or `circleRewardPost` answers with a
 * commodity, `placeOrder` makes an order for one, and `userBalancePay` refers to an order by its
 * number. The constants made with `create.own` build their body with a function, while those made
 * with `body` take it from the argument.
 */
import type { Answer, Done, Flag, Id, NestedPage, Paged, ResourcePage } from '@/model/answer'
import type {
  Billable,
  Commodity,
  Expenditure,
  InvoiceDelivery,
  InvoiceForm,
  InvoiceTitle,
  Order,
  OrderForm,
  PlacedOrder,
  PieShare,
  Wallet,
  WithdrawInfo,
  Withdrawal,
} from '@/model/money'
import type { ByUuid, Ids, Query } from './arguments'
import { create, get, post } from './endpoint'
import type { Bag } from './endpoint'

type Password = { password: string }
type Reset = { phone: string; code: string }
type BalanceArg = { order_number: string; callback: string }
type CostsArg = { page?: number; pageSize?: number; expenditure_to?: Id | null; status?: Id | null }
type BillableArg = Paged & { is_it_invoic: 0 | 1 }
type CommodityKind = 'MECHANISM_PUBLISH' | 'PERSON_PUBLISH' | 'AGENCY_AUTH'
/** The recharge is paid by an order for this `commodity`. */
type Recharged = Done & { commodity?: Id }
type Flow = { income: PieShare[]; expenditure: PieShare[] }
type Placed = Answer<PlacedOrder>
/**
 * `price` and `wallet_uuid` are required for both values of `flag`, so even a form that is only
 * saved must name a sum and a wallet.
 */
export type WithdrawArg = InvoiceDelivery & {
  price: Id
  wallet_uuid: string
  /** 2 withdraws the money. 1 only saves an agency's form for later: the sum and the invoice. */
  flag: 1 | 2
}

// Recharge, orders and payment
export const postRecharge = create.own<Id, Recharged>('/user/recharge', (price) => ({ price }))
/**
 * `commodity` is used up by the address and left out of the body: 7 with 'balance' goes to
 * '/order/7/make' with just the `pay_type`. A field added to `OrderForm` reaches the body through
 * `rest` without a change here.
 */
export const placeOrder = create.own<OrderForm, Placed>('/order/{commodity}/make', ({ commodity, ...rest }) => rest)
// `message` is "成功" when paid.
export const userBalancePay = create.body<BalanceArg, Done>('/order/balance/notify')
/**
 * The argument is the bare word, not an object, and replaces `{value}`: 'AGENCY_AUTH' gives
 * '/commodity/AGENCY_AUTH/list'.
 */
export const getCommodityList = get.path<CommodityKind, Commodity[]>('/commodity/{value}/list')
/**
 * The id goes only into the address, and the body is an empty object: id 9 gives
 * '/circle/9/reward' with {}. The answer holds a whole `Commodity`, where `rewardPost` in
 * `news.ts` returns an id.
 */
export const circleRewardPost = create.own<Ids<'id'>, Answer<{ commodity: Commodity }>>(
  '/circle/{id}/reward',
  () => ({}),
)
export const Recharge = get.path<void, Answer<number>>('order/recharge/count')

// Wallet and withdrawal
export const getOrderWallet = get.params<Query, Answer<Wallet>>('/order/my/wallet')
/**
 * The period is fixed in the address and there is no argument to change it.
 */
export const walletExpenditure = get.path<void, Answer<Flow>>('/order/income/expenditure?days=1')
export const getOrderExpenditure = get.object<CostsArg, NestedPage<Expenditure>>('/order/expenditure/list')
export const incomeWithdrawList = get.params<Query<Paged>, ResourcePage<Withdrawal>>('/order/withdraw/list')
export const getWithdrawInfo = get.object<void, Answer<WithdrawInfo>>('/user/withdrawal/info')
export const incomeWithdraw = create.body<WithdrawArg, Done>('/order/withdraw')
export const changeBankInfo = post.body<{ bankCardNo: string }, Answer<Flag>>('/user/bind/bank')
/**
 * `null` is a regular answer, so test for it before reading `id`.
 */
export const walletService = get.path<void, Answer<{ id: number } | null>>('/mechanism/has/buy/service')

// Invoices
export const getInvoiceMake = get.params<Query, { number: number }>('/bill/make')
export const orderUnpaidList = get.object<BillableArg, Answer<Billable[]>>('/order/unpaid/list')
export const invoiceApply = create.body<InvoiceForm, Done>('/bill/apply')
export const invoiceTitleList = get.params<Query<Paged>, Answer<InvoiceTitle[]>>('/bill/title')
export const invoiceTitleCreate = create.body<InvoiceTitle, Done>('/bill/create/title')

// Pay password
export const setPayPassword = post.body<Password, Done>('/user/set_withdraw_password')
/**
 * Asks the address for the withdrawal password, while `inspectPassWord` asks the one for the pay
 * password. The argument is the same, so the compiler won't notice a mix-up.
 */
export const checkPayPassword = post.body<Password, Done>('/user/check_withdraw_password')
export const inspectPassWord = post.body<Password, Done>('/user/check_pay_password')
export const updatePassword = post.body<Password, Done>('/user/change_password')
/**
 * Identifies the user by phone and code; the argument has no field for a new password.
 */
export const forgetPassword = create.body<Reset, Done>('/user/forget_password')

// Part of the interface, called by no page
export const invoiceList = post.body<Bag, Answer<Billable[]>>('/bill/list')
export const getOrder = get.path<string, Answer<Order>>('/order/{value}/check')
export const invoiceMake = create.body<Bag, Done>('/bill/make')
export const invoiceInfo = get.path<ByUuid, Answer<Billable>>('/bill/info/{uuid}')
