/** Commodities and coupons, orders and their payment. */
import { circleMake } from '../../../src/api/user'
import * as advert from '../../../src/api/commodity'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import * as payment from '../../../src/api/payment'
import { mayPublish, WRONG_AGENCY } from '../../../src/model/listingEntry'
import { payStatus, couponStatus, type Order, type PayChannel } from '../../../src/model/money'
import { listingStatus } from '../../../src/model/room'
import { highestReward, IOS_RATE, isPromotion, isReward, orderTypes } from '../../../src/tables/money'
import { isMoney, coinsOf, fenOf } from '../../../src/utils/money'
import { answer, refuse, type Ask } from '../../answers'
import { isBy, ownOf } from '../../data/ownRights'
import { agencyOf, isUnpaid, memberOf } from '../../data/agencies'
import { findPost } from '../../data/circlePosts'
import { findWare, showWare, wareFor, wares, type Ware } from '../../data/wares'
import {
  demandUseful,
  findSale,
  isOutdated,
  isOwned,
  paymentData,
  placeSale,
  sales,
  salesOf,
  sellWhile,
  type Sale,
  type Wish,
} from '../../data/orders'
import { purseOf } from '../../data/wallets'
import { discounted, vouchers, type Voucher } from '../../data/coupons'
import { runningService } from '../../data/services'
import { markPaid } from '../../data/payments'
import { itemOf } from '../../data/news'
import { userOf, type User } from '../../data/people'
import { findRoom, rowOf } from '../../data/rooms'
import { isKeeper } from '../../data/roomRights'
import { same, stamp } from '../../data/seed'
import { actingAgency } from '../../identity'
import { ok, paged } from '../../lists'
import '../../samples/moneySamples'
import { spendProof } from '../../sessions'
import { anonymised } from '../../anonymousUploads'
import { demandCertifiable, demandUnpaid } from '../agency/access'
import { demandProof } from './password'

/** Finds an order by its key at the payment service: WeChat's `prepayid`, or Alipay's signed text. */
export const orderByPaymentKey = (key: string): Sale | undefined =>
  sales.find((sale) => sale.channel !== 'balance' && sale.key === key)

sellWhile(['PERSON_PUBLISH'], (by, about) => {
  const room = findRoom(about)
  const row = room && rowOf(room)
  if (!row || row.status === listingStatus.deleted) refuse(404, '房源不存在或已删除')
  if (row.agency || !isKeeper(userOf(by), row)) refuse(403, '只能为自己的房源开通找房服务')
  if (row.status === listingStatus.sold) refuse(422, '该房源已成交')
})
sellWhile(['AGENCY_AUTH'], demandCertifiable)
sellWhile(['MECHANISM_PUBLISH'], (by, _, acting) => {
  const agency = agencyOf(acting) ?? refuse(403, '请先切换到机构身份')
  if (!memberOf({ id: by }, acting)) refuse(403, '你已不在该机构，不能以机构身份操作')
  if (!mayPublish(agency)) refuse(403, WRONG_AGENCY)
  if (isUnpaid(agency)) refuse(422, '请先在“机构管理”支付认证费用')
  demandUnpaid('MECHANISM_PUBLISH', by, agency)
})

function demandOnOffer(wish: Wish): void {
  demandUseful(wish)
  if (isOwned(wish)) refuse(422, '已购买，无需重复支付')
  if (isOutdated(wish)) refuse(422, '商品信息已变更，请返回重新购买')
}

/** Checks an order again just before its payment: since the order was placed, the price may have changed, or another
 *  order may have made the same purchase or used the coupon. */
export function demandPayable(sale: Sale): void {
  if (sale.closed) refuse(422, '订单已关闭')
  demandOnOffer(sale)
  if (vouchers.some(({ id, used }) => used && id === sale.coupon)) refuse(422, '优惠券已使用')
}

// Orders

const offer = (kind: string) => wares.filter((ware) => ware.kind === kind && ware.options.length).map(showWare)
answer([advert.commodityList, payment.getCommodityList], (ask) => offer(ask.text('group')))

/** The highest reward in 元. `NEWS_REWARD` covers videos and other items, so the higher limit for videos applies to all
 *  of them. */
const highestFor = ({ kind }: Ware) => (kind === 'NEWS_REWARD' ? highestReward.video : highestReward.other)

/** Only for a reward does the buyer choose the amount. */
function chargeFor(ask: Ask, ware: Ware) {
  if (ware.options.length) {
    const option = ware.options.find(({ id }) => same(id, ask.text('specifications_id')))
    if (!option || option.disabled) refuse(422, '请选择可购买的规格')
    return { option, total: option.price }
  }
  if (ware.price !== undefined) return { total: ware.price }
  const text = ask.text('price')
  const total = fenOf(Number(text))
  if (!isReward(ware.kind) || !isMoney(text) || total <= 0 || total > fenOf(highestFor(ware))) refuse(422, '金额不正确')
  return { total }
}

function couponFor(ask: Ask, me: User, ware: Ware): Voucher | undefined {
  if (!ask.text('coupon_id')) return undefined
  const coupon = ownOf(me, vouchers).find(({ id }) => same(id, ask.text('coupon_id')))
  if (!coupon || coupon.used || coupon.until < stamp().slice(0, 10)) refuse(422, '优惠券不可用')
  if (coupon.use_type !== orderTypes[ware.kind].coupons) refuse(422, '该优惠券不适用于此订单')
  return coupon
}

answer([payment.placeOrder, news.unifiedPayment, circleMake], (ask: Ask) => {
  const me = ask.user()
  const ware = findWare(ask.text('commodity')) ?? refuse(404, '商品不存在')
  const channel = ask.text('pay_type') as PayChannel
  if (!['wechat', 'alipay', 'balance'].includes(channel)) refuse(422, '请选择支付方式')
  if (ware.kind === 'RECHARGE' && channel === 'balance') refuse(422, '充值不能使用余额支付')
  const { option, total } = chargeFor(ask, ware)
  const coupon = couponFor(ask, me, ware)
  const about = ware.about ?? ['type_id', 'with_news', 'with_circle'].map((name) => ask.text(name)).find(Boolean) ?? ''
  const agency = actingAgency(ask)
  demandOnOffer({ ware, by: me.id, about, agency })
  return ok(
    paymentData(
      placeSale({
        ware,
        option,
        by: me.id,
        agency,
        about,
        total: ware.coins ?? total,
        price: discounted(total, coupon),
        coupon: coupon?.id,
        channel,
      }),
    ),
  )
})

const own = (ask: Ask, order: string) => {
  const sale = findSale(order)
  return sale && isBy(ask.user(), sale) ? sale : refuse(404, '订单不存在')
}

export const showSale = (sale: Sale): Order => ({
  id: sale.id,
  system_order: sale.system_order,
  pay_statu: sale.paid ? payStatus.paid : payStatus.unpaid,
  pay_type: sale.channel,
  pay_time: sale.pay_time || sale.created_at,
  order_from: sale.ware.kind,
  order_actual_price: coinsOf(sale.price),
  order_total_price: coinsOf(sale.total),
  commodity: {
    name: sale.ware.name,
    price: coinsOf(sale.price),
    specification: {
      name: sale.option?.name ?? (sale.ware.coins ? `₮${coinsOf(sale.total)}` : orderTypes[sale.ware.kind].name),
      price: coinsOf(sale.ware.price ?? sale.total),
    },
  },
})
function expiryOf({ ware: { kind }, paid, agency, about }: Sale) {
  if (!paid || (kind !== 'PERSON_PUBLISH' && kind !== 'MECHANISM_PUBLISH')) return {}
  return { expire_time: runningService(kind, kind === 'PERSON_PUBLISH' ? about : agency)?.until }
}

answer([payment.getOrder, news.queryOrder], (ask) => {
  const sale = own(ask, ask.text('value'))
  return { ...ok(showSale(sale)), ...expiryOf(sale) }
})

answer(payment.postRecharge, (ask: Ask) => {
  ask.user()
  if (!isMoney(ask.text('price'))) refuse(422, '充值金额最多保留两位小数')
  const price = fenOf(ask.number('price'))
  if (price < 100) refuse(422, '充值金额不能小于1元')
  if (price > 5_000_000) refuse(422, '单笔充值不能超过50000元')
  const coins = ask.text('x-platform') === 'ios' ? Math.round(price * IOS_RATE) : price
  return {
    message: 'success',
    commodity: wareFor({ kind: 'RECHARGE', name: orderTypes.RECHARGE.name, price, coins }).id,
  }
})

answer(payment.userBalancePay, (ask) => {
  const me = ask.user()
  const sale = own(ask, ask.text('order_number'))
  if (sale.paid) return { message: '成功', ...expiryOf(sale) }
  if (sale.ware.kind === 'RECHARGE') refuse(422, '充值不能使用余额支付')
  demandPayable(sale)
  demandProof(ask, 'pay')
  // A password that was entered for a payment must not also allow choosing a new password afterwards.
  ask.session!.proofs.delete('new password')
  if (purseOf(me).coins < sale.price) return { message: '余额不足' }
  // Every payment needs the password again.
  spendProof(ask.session!, 'pay')
  sale.channel = 'balance'
  markPaid(sale)
  return { message: '成功', ...expiryOf(sale) }
})

answer(mine.order, (ask) => {
  const me = ask.user()
  const recharges = ask.text('type') === 'CZ'
  const list = salesOf(me).filter(({ ware }) => !recharges || ware.kind === 'RECHARGE')
  const whole = !ask.text('type') && !ask.text('page')
  return {
    ...paged(whole ? { ...ask, limit: list.length || 1 } : ask, list, showSale),
    user_balance: coinsOf(purseOf(me).coins),
  }
})
answer(payment.Recharge, (ask) => {
  const me = ask.user()
  return ok(ownOf(me, sales).filter(({ ware, paid }) => ware.kind === 'RECHARGE' && paid).length)
})

/** Whether the public list may show a promotion. Promotions of anonymous works are left out: the list shows the buyer,
 *  who is often the author. */
function isPublic({ ware: { kind }, about }: Sale): boolean {
  if (kind === 'HOUSE_TRAFFIC_PAY') return true
  const work = kind === 'NEWS_PROMOTE' ? itemOf(about) : findPost(about)
  return !!work && !work.anonymous
}
answer(advert.commodityOrderList, (ask) => {
  const list = sales.filter((sale) => sale.paid && isPromotion(sale.ware.kind) && isPublic(sale))
  // Everybody can read this list, so it shows only the first letter of names, and no prices.
  return paged(ask, list, ({ id, system_order, ware, by }): Order => {
    const { nickname, avatar } = userOf(by)!
    return {
      id,
      system_order: '',
      order_from: ware.kind,
      pay_statu: system_order ? payStatus.paid : payStatus.unpaid,
      user: { id: 0, nickname: [...nickname][0]!, avatar: anonymised(avatar) },
    }
  })
})
/** The prices are in 元. */
export const appMemberships = [
  { id: 98_001, name: '连续包月', price: 188 },
  { id: 98_002, name: '1个月', price: 268 },
  { id: 98_003, name: '3个月', price: 638 },
]
answer(mine.memberpay, () => appMemberships)
answer(news.extensionCom, () => offer('NEWS_PROMOTE'))

answer(mine.usecouponList, (ask) => {
  const me = ask.user()
  const [status, use, type] = [ask.text('status'), ask.number('use_type'), ask.number('coupon_type')]
  const today = stamp().slice(0, 10)
  const list = ownOf(me, vouchers).filter((one) => {
    const usable = !one.used && one.until >= today
    return (
      (Number(status) !== couponStatus.usable || usable) &&
      (!use || one.use_type === use) &&
      (!type || one.coupon_type === type)
    )
  })
  return paged(ask, list, ({ by: _, used, until, price, ...coupon }) => ({
    ...coupon,
    price: price && coinsOf(price),
    status: used ? (0 as const) : (1 as const),
    effective_time: until,
    des: '<p>每笔订单限用一张，过期作废。</p>',
  }))
})
