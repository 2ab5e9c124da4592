/** Orders and their payment, the wallet, the pay password and invoices. */
import * as advert from '../../../src/api/commodity'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import * as payment from '../../../src/api/payment'
import type { InvoiceForm, InvoiceTitle, Order, PayChannel } from '../../../src/model/money'
import { answer, refuse, type Ask } from '../../answers'
import { checkCode } from '../../codes'
import { agencyOf, personOf } from '../../data/agencies'
import {
  coinsOf,
  costKinds,
  costNames,
  couponUses,
  earnings,
  fenOf,
  findSale,
  findWare,
  incomeNames,
  invoices,
  isOutdated,
  isOwned,
  isPassword,
  keepPassword,
  memberships,
  nextInvoiceId,
  paymentData,
  payouts,
  placeSale,
  priced,
  purseOf,
  runningService,
  sales,
  services,
  settle,
  showWare,
  titles,
  vouchers,
  wareFor,
  wares,
  whenPaid,
  withdraw,
  type Invoice,
  type OrderKind,
  type Sale,
  type Voucher,
  type Ware,
} from '../../data/money'
import { userOf, type User } from '../../data/people'
import { findRoom, roomCard } from '../../data/rooms'
import { same, stamp, uuidOf } from '../../data/seed'
import { each, list, number, oneOf, text, textOrNumber } from '../../fields'
import { actingAgency, actingMember } from '../../identity'
import { listOf } from '../../json'
import { done, nested, ok, paged } from '../../lists'
import { isProved, prove, type Session } from '../../sessions'

/** The order that a payment service names by `prepayid` or by its signed text. */
export const orderByPaymentKey = (key: string): Sale | undefined =>
  sales.find((sale) => sale.channel !== 'balance' && sale.key === key)

function demandOnOffer(wish: Pick<Sale, 'ware' | 'by' | 'about'>): void {
  if (isOwned(wish)) refuse(422, '已购买，无需重复支付')
  if (isOutdated(wish)) refuse(422, '商品信息已变更，请返回重新购买')
}

/** Since the order, the price may have changed, or another order bought the same or used the coupon. */
export function demandPayable(sale: Sale): void {
  demandOnOffer(sale)
  if (vouchers.some(({ id, used }) => used && id === sale.coupon)) refuse(422, '优惠券已使用')
}

/** Says that the money has arrived; once is enough. */
export const markPaid = (sale: Sale): void => settle(sale)

// Orders

const offer = (kind: string) => wares.filter((ware) => ware.kind === kind && ware.options.length).map(showWare)
answer(advert.commodityList, (ask) => offer(ask.text('group')))

const rewards: OrderKind[] = ['NEWS_REWARD', 'CIRCLE_REWARD', 'NEW_HOUSE_REWARD', 'SECOND_HOUSE_REWARD']

/** What the chosen commodity costs: only a reward's amount is the buyer's to name. */
function totalOf(ask: Ask, ware: Ware) {
  if (ware.options.length) {
    const option = ware.options.find(({ id }) => same(id, ask.text('specifications_id')))
    if (!option || option.disabled) refuse(422, '请选择可购买的规格')
    return { option, total: option.price }
  }
  if (ware.price !== undefined) return { total: ware.price }
  const text = ask.text('price')
  const total = fenOf(Number(text))
  if (!rewards.includes(ware.kind) || !/^\d+(\.\d{1,2})?$/.test(text) || total <= 0 || total > 20_000)
    refuse(422, '金额不正确')
  return { total }
}

function couponFor(ask: Ask, me: User, ware: Ware): Voucher | undefined {
  if (!ask.text('coupon_id')) return undefined
  const coupon = vouchers.find(({ id, by }) => by === me.id && same(id, ask.text('coupon_id')))
  if (!coupon || coupon.used || coupon.until < stamp().slice(0, 10)) refuse(422, '优惠券不可用')
  if (coupon.use_type !== couponUses[ware.kind]) refuse(422, '该优惠券不适用于此订单')
  return coupon
}

answer(payment.placeOrder, (ask: Ask) => {
  const me = ask.user()
  const ware = findWare(ask.text('commodity')) ?? refuse(404, '商品不存在')
  const channel = ask.text('pay_type') as PayChannel
  if (!['wechat', 'alipay', 'balance'].includes(channel)) refuse(422, '请选择支付方式')
  if (ware.kind === 'RECHARGE' && channel === 'balance') refuse(422, '充值不能使用余额支付')
  const { option, total } = totalOf(ask, ware)
  const coupon = couponFor(ask, me, ware)
  const about = ware.about ?? ['type_id', 'with_news', 'with_circle'].map((name) => ask.text(name)).find(Boolean) ?? ''
  demandOnOffer({ ware, by: me.id, about })
  const agency = actingAgency(ask)
  if (ware.kind === 'MECHANISM_PUBLISH' && !agency) refuse(403, '请先切换到机构身份')
  return ok(
    paymentData(
      placeSale({
        ware,
        option,
        by: me.id,
        agency,
        about,
        total,
        price: priced(total, coupon),
        coupon: coupon?.id,
        channel,
      }),
    ),
  )
})

const own = (ask: Ask, order: string) => {
  const sale = findSale(order)
  return sale?.by === ask.user().id ? sale : refuse(404, '订单不存在')
}

const showSale = (sale: Sale): Order => ({
  id: sale.id,
  system_order: sale.system_order,
  pay_statu: sale.paid ? 1 : 0,
  pay_type: sale.channel,
  pay_time: sale.pay_time || sale.created_at,
  order_from: sale.ware.kind,
  order_actual_price: coinsOf(sale.price),
  order_total_price: coinsOf(sale.total),
  commodity: {
    name: sale.ware.name,
    price: coinsOf(sale.total),
    specification: { name: sale.option?.name ?? sale.ware.name, price: coinsOf(sale.total) },
  },
})
answer(payment.getOrder, (ask) => ok(showSale(own(ask, ask.text('value')))))

answer(payment.postRecharge, (ask: Ask) => {
  ask.user()
  const price = fenOf(ask.number('price'))
  if (!(price > 0) || price > 5_000_000) refuse(422, '充值金额不正确')
  return { message: 'success', commodity: wareFor({ kind: 'RECHARGE', name: '充值Quorvi币', price }).id }
})

/** 460 asks for a first password, 461 for the password itself. */
function demandProof(session: Session, what: string) {
  if (!session.user.payPassword) refuse(460, '请先设置密码')
  if (!isProved(session, what)) refuse(461, '请先输入密码')
}

answer(payment.userBalancePay, (ask) => {
  const me = ask.user()
  const sale = own(ask, ask.text('order_number'))
  if (sale.paid) return { message: '成功' }
  if (sale.ware.kind === 'RECHARGE') refuse(422, '充值不能使用余额支付')
  demandPayable(sale)
  demandProof(ask.session!, 'pay')
  const purse = purseOf(me)
  if (purse.coins < sale.price) return { message: '余额不足' }
  // One payment for each time that the password was entered.
  ask.session!.proofs.delete('pay')
  purse.coins -= sale.price
  sale.channel = 'balance'
  settle(sale)
  return { message: '成功' }
})

answer(mine.order, (ask) => {
  const me = ask.user()
  const recharges = ask.text('type') === 'CZ'
  const list = sales.filter(({ by, ware }) => by === me.id && (!recharges || ware.kind === 'RECHARGE'))
  return { ...paged(ask, list, showSale), user_balance: coinsOf(purseOf(me).coins) }
})
answer(payment.Recharge, (ask) => {
  const me = ask.user()
  return ok(sales.filter(({ by, ware, paid }) => by === me.id && ware.kind === 'RECHARGE' && paid).length)
})

const promotions: OrderKind[] = ['NEWS_PROMOTE', 'QW_TRAFFIC_PAY', 'HOUSE_TRAFFIC_PAY']
answer(advert.commodityOrderList, (ask) => {
  const list = sales.filter(({ ware, paid }) => paid && promotions.includes(ware.kind))
  // The ticker shows who promoted something, not what it cost.
  return paged(ask, list, ({ id, system_order, ware, by }): Order => {
    const { nickname, avatar } = personOf(userOf(by)!)
    return {
      id,
      system_order: '',
      order_from: ware.kind,
      pay_statu: system_order ? 1 : 0,
      user: { id: by, nickname, avatar },
    }
  })
})
answer(mine.memberpay, () => memberships)
answer(news.extensionCom, () => offer('NEWS_PROMOTE'))

whenPaid(['AGENCY_AUTH'], (sale) => {
  const agency = agencyOf(sale.about)
  if (agency)
    Object.assign(agency, { is_pay: 1, status: 1, expired_time: runningService('AGENCY_AUTH', sale.about)?.until })
})

// Wallet

answer(payment.getOrderWallet, (ask) => {
  const { coins, income, frozen, pending, withdrawing } = purseOf(ask.user())
  return ok({
    explorer: coinsOf(coins),
    in_come: coinsOf(income),
    freeze: coinsOf(frozen),
    pengding: coinsOf(pending),
    withdraw: coinsOf(withdrawing),
  })
})

/** Sums by name, in fen. */
function shares(entries: { name: string; price: number }[]) {
  const sums = new Map<string, number>()
  for (const { name, price } of entries) sums.set(name, (sums.get(name) ?? 0) + price)
  return Array.from(sums, ([name, total]) => ({ name, total }))
}
const costs = (me: User) => sales.filter(({ by, ware, paid }) => by === me.id && paid && costKinds[ware.kind])

answer(payment.walletExpenditure, (ask) => {
  const me = ask.user()
  const earned = earnings.filter(({ by }) => by === me.id)
  return ok({
    income: shares(earned.map(({ income_from, price }) => ({ name: incomeNames[income_from]!, price }))),
    expenditure: shares(costs(me).map(({ ware, price }) => ({ name: costNames[costKinds[ware.kind]!]!, price }))),
  })
})

answer(payment.getOrderExpenditure, (ask) => {
  const wanted = ask.number('expenditure_to')
  const list = costs(ask.user()).filter(({ ware }) => !wanted || costKinds[ware.kind] === wanted)
  return nested(ask, list, ({ id, ware, price, pay_time }) => {
    return { id, expenditure_to: costKinds[ware.kind]!, status: 1, price: coinsOf(price), created_at: pay_time }
  })
})

answer(mine.userIncome, (ask) => {
  const me = ask.user()
  const [kind, status] = [ask.number('income_from'), ask.number('status')]
  const list = earnings.filter(
    (one) => one.by === me.id && (!kind || one.income_from === kind) && (!status || one.status === status),
  )
  return paged(ask, list, ({ by: _, ...one }) => ({ ...one, price: coinsOf(one.price) }))
})

answer(mine.profit, (ask) => {
  const me = ask.user()
  const earned = earnings.filter(({ by }) => by === me.id)
  const paidOut = payouts.filter(({ by, status }) => by === me.id && status === 1)
  const sum = (list: { price: number }[]) => coinsOf(list.reduce((total, { price }) => total + price, 0))
  return {
    count: sum(earned),
    extract: sum(paidOut),
    data: earned.slice(0, 20).map(({ income_from, price }) => {
      return { commodity: { name: incomeNames[income_from]!, price: coinsOf(price) } }
    }),
  }
})

answer(payment.incomeWithdrawList, (ask) => {
  const me = ask.user()
  const list = payouts.filter(({ by }) => by === me.id)
  return paged(ask, list, ({ id, price, created_at, status }) => ({
    id,
    price: coinsOf(price),
    date: created_at,
    status,
  }))
})

answer(payment.getWithdrawInfo, (ask) => {
  const me = ask.user()
  demandProof(ask.session!, 'wallet')
  const { income, uuid, saved, card } = purseOf(me)
  return ok({
    money: { balance: coinsOf(income), wallet_uuid: uuid, save_wallet_price: saved && coinsOf(saved) },
    withbankInfo: {
      name: me.card_name ?? '',
      card_number: me.card_number ?? '',
      bank_name: card && '海峡银行',
      bank_card_no: card,
    },
  })
})

answer(payment.incomeWithdraw, (ask) => {
  const me = ask.user()
  demandProof(ask.session!, 'wallet')
  const { uuid, income } = purseOf(me)
  const agency = !!actingAgency(ask)
  if (agency && !['G', 'F'].includes(actingMember(ask)?.role ?? '')) refuse(403, '权限不足')
  if (ask.text('wallet_uuid') && ask.text('wallet_uuid') !== uuid) refuse(422, '提现订单已失效')
  const amount = fenOf(ask.number('price'))
  const least = agency ? 1000 : 100
  if (!(amount >= least * 100)) refuse(422, `提现金额不能少于${least}元`)
  if (amount > income) refuse(422, '可提现余额不足')
  if (agency && ask.text('flag') === '1') purseOf(me).saved = amount
  else withdraw(me, amount)
  return done
})

answer(payment.changeBankInfo, (ask) => {
  const me = ask.user()
  const card = ask.text('bankCardNo').replace(/\s/g, '')
  if (!/^\d{12,19}$/.test(card)) refuse(422, '银行卡号不正确')
  purseOf(me).card = card
  return ok(true)
})

answer(payment.walletService, (ask) => {
  ask.user()
  return ok({ id: runningService('MECHANISM_PUBLISH', actingAgency(ask))?.id ?? 0 })
})

// Paid services that run out

const ownServices = (ask: Ask) =>
  services.filter(({ sale }) => sale.by === ask.user().id || (sale.agency && sale.agency === actingAgency(ask)))
answer(mine.orders, (ask) =>
  nested({ ...ask, limit: ask.number('limit', 100) }, ownServices(ask), ({ id, until, sale }) => ({
    id,
    user_service: {
      expire_time: until,
      commodity_order: {
        order_from: sale.ware.kind,
        order_actual_price: coinsOf(sale.price),
        order_number: sale.system_order,
        created_at: sale.created_at,
      },
    },
  })),
)
answer(mine.renewal, (ask) => {
  const room = findRoom(own(ask, ask.text('order_number')).about) ?? refuse(404, '该服务没有对应的房源')
  return roomCard(room, ask.me)
})

answer(mine.usecouponList, (ask) => {
  const me = ask.user()
  const [status, use, type] = [ask.text('status'), ask.number('use_type'), ask.number('coupon_type')]
  const today = stamp().slice(0, 10)
  const list = vouchers.filter((one) => {
    const usable = !one.used && one.until >= today
    return (
      one.by === me.id &&
      (status !== '1' || usable) &&
      (!use || one.use_type === use) &&
      (!type || one.coupon_type === type)
    )
  })
  return paged(ask, list, ({ by: _, used, until, price, ...coupon }) => ({
    ...coupon,
    price: price && coinsOf(price),
    status: used ? (0 as const) : (1 as const),
    effective_time: until,
    des: '<p>每笔订单限用一张，不与其他优惠同享，过期作废。</p>',
  }))
})

// Pay password

const tries = new Map<number, { left: number; until: number }>()
const check = (proofs: string[]) => (ask: Ask) => {
  const me = ask.user()
  if (!me.payPassword) refuse(460, '请先设置密码')
  const known = tries.get(me.id)
  const run = known && known.until > Date.now() ? known : { left: 5, until: Date.now() + 30 * 60_000 }
  if (!run.left) refuse(403, '密码错误次数过多，请30分钟后再试')
  if (!isPassword(me, ask.text('password'))) {
    run.left--
    tries.set(me.id, run)
    refuse(500, '支付密码错误', { code: 500121 })
  }
  tries.delete(me.id)
  for (const what of proofs) prove(ask.session!, what)
  return done
}
answer(payment.checkPayPassword, check(['pay', 'wallet']))
answer(payment.inspectPassWord, check(['pay', 'wallet', 'new password']))

function choose(ask: Ask) {
  if (!/^\d{6}$/.test(ask.text('password'))) refuse(422, '请输入6位数字')
  keepPassword(ask.user(), ask.text('password'))
  ask.session!.proofs.delete('new password')
  prove(ask.session!, 'wallet')
  return done
}
answer(payment.setPayPassword, (ask) => {
  if (ask.user().payPassword) refuse(403, '已设置过支付密码')
  return choose(ask)
})
answer(payment.updatePassword, (ask) => {
  ask.user()
  if (!isProved(ask.session, 'new password')) refuse(403, '请先验证身份')
  return choose(ask)
})
answer(payment.forgetPassword, (ask) => {
  const me = ask.user()
  if (ask.text('phone') !== me.phone) refuse(422, '该号码与账号绑定手机不一致')
  checkCode(me.phone, 'FORGET_PASSWORD', ask.text('code'))
  tries.delete(me.id)
  prove(ask.session!, 'new password')
  return done
})

// Invoices

const billable = (me: User) =>
  sales.filter(({ by, paid, invoiced, price }) => by === me.id && paid && !invoiced && price > 0)
answer(payment.getInvoiceMake, (ask) => ({
  number: coinsOf(billable(ask.user()).reduce((sum, { price }) => sum + price, 0)),
}))

const showInvoice = ({ id, FPTTMC, total, created_at }: Invoice) => {
  return { id, FPTTMC, order_total_price: coinsOf(total), pay_time: created_at, pdf_url: '' }
}
answer(payment.orderUnpaidList, (ask) => {
  const me = ask.user()
  if (ask.text('is_it_invoic') !== '1') return paged(ask, billable(me), showSale)
  const issued = invoices.filter(({ by }) => by === me.id)
  return paged(ask, issued, showInvoice)
})
answer(payment.invoiceInfo, (ask) => {
  const me = ask.user()
  const invoice = invoices.find(({ uuid, by }) => by === me.id && uuid === ask.text('uuid'))
  return ok(showInvoice(invoice ?? refuse(404, '发票不存在')))
})

const billing = each(text, 'FPTTMC', 'TYSHXYDM', 'SPRXM', 'SPRSJ', 'SPRYX', 'ZCDZ', 'ZCDH', 'KHYH', 'YHZH', 'ZJDZ')

answer(payment.invoiceApply, (ask) => {
  const me = ask.user()
  const form = ask.fields({
    ...billing,
    order_ids: list(textOrNumber),
    FPLX: number,
    FPTTLX: oneOf(1, 2),
  }) as InvoiceForm
  const wanted = new Set(listOf(form.order_ids).map(String))
  const chosen = billable(me).filter(({ id }) => wanted.has(String(id)))
  if (!chosen.length || chosen.length !== wanted.size) refuse(422, '所选订单不能开票')
  if (!form.FPTTMC || !form.TYSHXYDM) refuse(422, '请填写发票抬头和税号')
  const id = nextInvoiceId()
  const total = chosen.reduce((sum, { price }) => sum + price, 0)
  for (const sale of chosen) sale.invoiced = true
  invoices.unshift({ ...form, id, uuid: uuidOf('invoice', id), by: me.id, total, created_at: stamp() })
  return done
})

answer(payment.invoiceTitleList, (ask) => {
  const me = ask.user()
  return paged(
    ask,
    titles.filter(({ by }) => by === me.id),
    ({ by: _, ...title }): InvoiceTitle => title,
  )
})
answer(payment.invoiceTitleCreate, (ask) => {
  const me = ask.user()
  if (!ask.text('FPTTMC').trim()) refuse(422, '请输入发票抬头')
  const title = ask.fields(billing) as InvoiceTitle
  titles.unshift({ ...title, FPTTLX: ask.text('FPTTLX') === '1' ? '1' : '0', id: nextInvoiceId(), by: me.id })
  return done
})
