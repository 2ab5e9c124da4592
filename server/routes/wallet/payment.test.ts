import { expect, it, vi } from 'vitest'
import { updateStatusByStatus } from '../../../src/api/broker'
import { getNewsCommodityOrder } from '../../../src/api/commodity'
import { sendSms } from '../../../src/api/login'
import * as mine from '../../../src/api/mine'
import * as payment from '../../../src/api/payment'
import { rewardPost } from '../../../src/api/news'
import { unbindOtherparty } from '../../../src/api/user'
import { couponPurpose, couponType, type Commodity } from '../../../src/model/money'
import { newsType } from '../../../src/model/news'
import { listingStatus } from '../../../src/model/room'
import { as } from '../../as'
import { vouchers } from '../../data/coupons'
import { findSale, type Sale } from '../../data/orders'
import { items, newItem } from '../../data/news'
import { purseOf } from '../../data/wallets'
import { people } from '../../data/people'
import { enterRoom, rooms } from '../../data/rooms'
import { DAY } from '../../data/seed'
import { markPaid } from '../../data/payments'
import { orderByPaymentKey } from './payment'

const coins = (account: number) => purseOf(people[account - 1]!).coins

const entered = (by: number, own: boolean) => rooms.find((one) => one.with_user === by && own === !one.with_mechanism)
function listingOf(account: number) {
  const person = people[account - 1]!
  return (entered(person.id, true) ?? enterRoom({}, person, 0).room!).id
}

async function publishing(account: number, more = {}, kind = 'PERSON_PUBLISH') {
  const call = as(account)
  const { body } = await call(payment.getCommodityList, kind as 'PERSON_PUBLISH')
  const { id, specification } = body[0]!
  const arg = {
    commodity: id,
    pay_type: 'balance',
    specifications_id: specification[1]!.id,
    type_id: listingOf(account),
    price: 0.01,
    ...more,
  } as const
  return { price: specification[1]!.price * 100, placed: await call(payment.placeOrder, arg) }
}

it('charges an order once, at its own price, after the pay password', async () => {
  const call = as(1)
  const before = coins(1)
  const { price, placed } = await publishing(1)
  const pay = { order_number: placed.body.data.system_order, callback: '' }

  expect((await call(payment.userBalancePay, pay)).status).toBe(461)
  expect((await call(payment.inspectPassWord, { password: '654321' })).body).toMatchObject({ code: 500121 })
  expect((await call(payment.userBalancePay, pay)).status).toBe(461)
  expect(coins(1)).toBe(before)

  await call(payment.inspectPassWord, { password: '123456' })
  for (const _ of [1, 2]) expect((await call(payment.userBalancePay, pay)).body.message).toBe('成功')
  expect(coins(1)).toBe(before - price)

  const others = [await publishing(1), await publishing(1)].map(({ placed }) => {
    return { order_number: placed.body.data.system_order, callback: '' }
  })
  expect((await call(payment.userBalancePay, others[0]!)).status).toBe(461)
  // Two tabs enter the password before either of them pays. Both can then pay.
  for (const _ of others) await call(payment.inspectPassWord, { password: '123456' })
  for (const other of others) expect((await call(payment.userBalancePay, other)).body.message).toBe('成功')
})

it('sells nothing to a wallet with too few coins', async () => {
  const call = as(6)
  await call(payment.setPayPassword, { password: '135790' })
  const { system_order: order_number } = (await publishing(6)).placed.body.data
  expect((await call(payment.userBalancePay, { order_number, callback: '' })).body.message).toBe('余额不足')
  expect([coins(6), findSale(order_number)!.paid]).toEqual([0, false])
})

it('sells a private owner’s service only for an own listing', async () => {
  const ofAgency = entered(people[1]!.id, false)!.id
  for (const type_id of [listingOf(1), ofAgency]) expect((await publishing(2, { type_id })).placed.status).toBe(403)
  expect((await publishing(1, { type_id: 'gone' })).placed.status).toBe(404)
})

it('offers a private owner’s new listing with the payment, but not one that is taken off the shelf', async () => {
  const call = as(1)
  for (const [before, after] of [
    [listingStatus.toShelve, listingStatus.onShelf],
    [listingStatus.offShelf, listingStatus.offShelf],
  ]) {
    const row = enterRoom({}, people[0]!, 0)
    row.status = before!
    const { placed } = await publishing(1, { type_id: row.room!.id, pay_type: 'wechat' })
    markPaid(findSale(placed.body.data.system_order)!)
    expect(row.status).toBe(after)
    expect((await call(updateStatusByStatus, { id: row.id, room_status: 5 })).status).toBe(200)
    expect(row.status).toBe(listingStatus.onShelf)
  }
})

it.each([
  ['is public', {}, 200],
  ['is still to appear', { at: Date.now() + DAY }, 422],
  ['is for fans', { view_scope: 3 }, 422],
])('promotes a work that %s', async (_, more, status) => {
  const work = newItem({ news_type: 2, by: people[0]!.id, ...more })
  items.unshift(work)
  expect((await publishing(1, { type_id: work.uuid }, 'NEWS_PROMOTE')).placed.status).toBe(status)
})

it('keeps the title of an item in an order as it was at the purchase', async () => {
  const work = newItem({ news_type: 0, by: people[1]!.id, title: '旧标题', price: 9 })
  items.unshift(work)
  const bought = async (account: number) => {
    const call = as(account)
    const commodity = (await call(getNewsCommodityOrder, { id: work.uuid } as never)).body.data.id
    await call(payment.placeOrder, { commodity, pay_type: 'wechat' } as never)
    return async () => (await call(mine.order, { page: 1 } as never)).body.data[0]!.commodity?.name
  }
  const first = await bought(1)
  work.title = '新标题'
  const second = await bought(3)
  expect([await first(), await second()]).toEqual(['旧标题', '新标题'])
})

it('accepts a valid coupon once, and no order of another user', async () => {
  const call = as(2)
  const { body } = await call(mine.usecouponList, { status: 1, use_type: 3 })
  const half = body.data.find(({ coupon_type }) => coupon_type === 1)!
  const [foreign] = (await as(3)(mine.usecouponList, { use_type: 3 })).body.data
  expect((await publishing(2, { coupon_id: foreign!.id })).placed.status).toBe(422)

  const { price, placed } = await publishing(2, { coupon_id: half.id })
  const pay = { order_number: placed.body.data.system_order, callback: '' }
  const thief = as(3)
  await thief(payment.inspectPassWord, { password: '123456' })
  expect((await thief(payment.userBalancePay, pay)).status).toBe(404)

  // Two phones use the same coupon at once.
  const { placed: second } = await publishing(2, { coupon_id: half.id })
  const again = { order_number: second.body.data.system_order, callback: '' }

  const before = coins(2)
  for (const order of [pay, again]) {
    await call(payment.inspectPassWord, { password: '123456' })
    await call(payment.userBalancePay, order)
  }
  expect(coins(2)).toBe(before - (price * half.discount!) / 10)
  expect((await publishing(2, { coupon_id: half.id })).placed.status).toBe(422)
})

it('takes a voucher off the price, if it is valid and meant for this purchase', async () => {
  const voucherFor = (purpose: number) =>
    vouchers.find(
      (one) => one.by === people[0]!.id && one.use_type === purpose && one.coupon_type === couponType.voucher,
    )!
  const own = voucherFor(couponPurpose.publishing)
  const order = async (coupon_id: number) => (await publishing(1, { coupon_id })).placed.body
  const { system_order } = (await order(own.id)).data
  expect(findSale(system_order)).toMatchObject({ total: 6800, price: 3800 })
  expect((await order(voucherFor(couponPurpose.circle).id)).message).toBe('该优惠券不适用于此订单')
  own.until = '2020-01-01'
  expect((await order(own.id)).message).toBe('优惠券不可用')
})

it('sells no option that is out of stock, and takes no reward above the limit', async () => {
  const call = as(1)
  const [{ id, specification }] = (await call(payment.getCommodityList, 'NEWS_PROMOTE' as never)).body as [Commodity]
  const work = newItem({ news_type: newsType.article, by: people[0]!.id })
  items.unshift(work)
  const place = async (form: object) =>
    (await call(payment.placeOrder, { pay_type: 'wechat', ...form } as never)).status
  const promotion = { commodity: id, type_id: work.uuid }
  expect(await place({ ...promotion, specifications_id: specification[3]!.id })).toBe(200)
  expect(await place({ ...promotion, specifications_id: specification[4]!.id })).toBe(422)

  const rewarded = items.find(({ by, news_type }) => by === people[1]!.id && news_type === newsType.article)!
  const { commodity } = (await call(rewardPost, { new: rewarded.uuid, price: 5, user: people[1]!.id })).body.data
  const statuses = ['0.01', '1000', '0', '5.001', '100000'].map((price) => place({ commodity, price }))
  expect(await Promise.all(statuses)).toEqual([200, 200, 422, 422, 422])
})

it.each(['wechat', 'alipay'] as const)('adds recharged coins after a payment by %s', async (pay_type) => {
  const call = as(1)
  const before = coins(1)
  const { body } = await call(payment.postRecharge, 30)
  const { data } = (await call(payment.placeOrder, { commodity: body.commodity!, pay_type })).body
  const paid = async () => (await call(payment.getOrder, data.system_order)).body.data.pay_statu
  expect(await paid()).toBe(0)
  const order = orderByPaymentKey((data.content ?? data.prepayid)!) as Sale
  markPaid(order)
  markPaid(order)
  expect(await paid()).toBe(1)
  expect(coins(1)).toBe(before + 3000)
})

it('asks for a first pay password before the wallet, and changes it only after a proof of identity', async () => {
  const call = as(4)
  expect((await call(payment.getWithdrawInfo)).status).toBe(460)
  expect((await call(payment.setPayPassword, { password: '135790' })).status).toBe(200)
  expect((await call(payment.getWithdrawInfo)).status).toBe(200)
  // This request clears the field that `type` names, normally a linked account such as `qq`. It must refuse to clear
  // the pay password.
  expect((await call(unbindOtherparty, { type: 'payPassword' as 'qq' })).status).toBe(422)
  expect((await call(payment.setPayPassword, { password: '111111' })).status).toBe(403)
  expect((await call(payment.updatePassword, { password: '111111' })).status).toBe(403)
})

it('lets a user who has forgotten the pay password choose another one only with the own phone', async () => {
  const call = as(2)
  const terminal = vi.spyOn(console, 'log').mockReturnValue()
  const prove = async (phone: string) => {
    await call(sendSms, { phone, type: 'FORGET_PASSWORD' })
    const code = String(terminal.mock.lastCall).slice(-6)
    return (await call(payment.forgetPassword, { phone, code })).status
  }
  expect(await prove(people[5]!.phone)).toBe(422)
  expect((await call(payment.updatePassword, { password: '246810' })).status).toBe(403)
  expect(await prove(people[1]!.phone)).toBe(200)
  expect((await call(payment.updatePassword, { password: '246810' })).status).toBe(200)
})

it('locks the pay password after five wrong ones, not counting incomplete ones', async () => {
  const call = as(5)
  await call(payment.setPayPassword, { password: '135790' })
  const enter = async (password: string) => (await call(payment.checkPayPassword, { password })).status
  for (let tap = 0; tap < 6; tap++) expect(await enter('13579'.slice(tap))).toBe(422)
  for (let wrong = 0; wrong < 5; wrong++) expect(await enter('111111')).toBe(500)
  expect(await enter('135790')).toBe(403)
})
