import { afterEach, expect, it, vi } from 'vitest'
import * as circle from '../../../src/api/circle'
import * as commodity from '../../../src/api/commodity'
import * as mine from '../../../src/api/mine'
import { homeCreate } from '../../../src/api/news'
import * as payment from '../../../src/api/payment'
import { getShop, type ShopKind } from '../../../src/api/shopOrder'
import { realattestation, unsetIdent } from '../../../src/api/user'
import { emptyBilling, isPersonTitle, titleOwner, type InvoiceForm, type OrderForm } from '../../../src/model/money'
import { newsType } from '../../../src/model/news'
import { costKinds, incomeKinds, labelOf } from '../../../src/tables/money'
import { sumOf } from '../../../src/utils/money'
import { as } from '../../as'
import { clubs, addMembership, membershipIn } from '../../data/circles'
import { invoices } from '../../data/invoices'
import { messages, wordsOf } from '../../data/messages'
import { demandUseful, findSale, sales } from '../../data/orders'
import { markPaid } from '../../data/payments'
import { items } from '../../data/news'
import { buyersOf, supportersOf } from '../../data/newsViews'
import { people } from '../../data/people'
import { DAY } from '../../data/seed'
import { services } from '../../data/services'
import { storedFiles } from '../../files'
import { brokerAgency } from '../../samples/cast'

type Call = ReturnType<typeof as>
const ALL = { page: 1, pageSize: 10_000, limit: 10_000 }
const password = { password: '123456' }

async function opened(account: number, brand?: string): Promise<Call> {
  const call = as(account, brand)
  await call(payment.checkPayPassword, password)
  return call
}

const total = (rows: { price: number }[]) => sumOf(rows.map(({ price }) => price))

/** The wallet's figures, after checking that they are the sums of the lists. */
async function figures(call: Call) {
  await call(payment.checkPayPassword, password)
  const wallet = (await call(payment.getOrderWallet)).body.data
  const rings = (await call(payment.walletExpenditure)).body.data
  const incomes = (await call(mine.userIncome, ALL)).body.data
  const costs = (await call(payment.getOrderExpenditure, ALL)).body.data.data.filter(({ status }) => status === 1)
  const taken = (await call(payment.incomeWithdrawList, { params: ALL })).body.data
  const paid = (await call(mine.order)).body.data.filter(({ pay_statu }) => pay_statu)
  const inState = (state: number) => total(incomes.filter(({ status }) => status === state))
  const coins = paid.map(({ order_from, pay_type, order_total_price, order_actual_price }) =>
    order_from === 'RECHARGE' ? order_total_price : pay_type === 'balance' && -order_actual_price!,
  )
  expect(wallet).toEqual({
    explorer: sumOf(coins),
    pengding: inState(1),
    freeze: inState(2),
    in_come: sumOf([inState(3), -total(taken)]),
    withdraw: total(taken.filter(({ status }) => status !== 1)),
  })
  const { count, extract } = (await call(mine.profit)).body
  expect(sumOf([count, -extract])).toBe(wallet.in_come)
  for (const { name, total: fen } of rings.income)
    expect(fen / 100).toBe(total(incomes.filter((one) => labelOf(incomeKinds, one.income_from) === name)))
  for (const { name, total: fen } of rings.expenditure)
    expect(fen / 100).toBe(total(costs.filter((one) => labelOf(costKinds, one.expenditure_to) === name)))
  return wallet
}

async function buy(call: Call, form: OrderForm) {
  const order_number = (await call(payment.placeOrder, form)).body.data.system_order
  await call(payment.inspectPassWord, password)
  if (form.pay_type === 'balance') await call(payment.userBalancePay, { order_number, callback: '' })
  else markPaid(findSale(order_number)!)
  return order_number
}

const later = () => vi.setSystemTime(Date.now() + 301_000)
afterEach(() => void vi.useRealTimers())

it('moves a purchase from the buyer’s coins to the seller’s balance', async () => {
  const [buyer, seller] = [as(1), as(3)]
  const before = [await figures(buyer), await figures(seller)] as const
  const { id, uuid } = items.find(({ title }) => title.startsWith('一份二手房估价'))!
  const { data } = (await buyer(commodity.getNewsCommodityOrder, { order_from: 'NEWS_BUY', id })).body
  await buyer(payment.placeOrder, { commodity: data.id, pay_type: 'wechat' })
  expect(await figures(buyer)).toEqual(before[0])

  await buy(buyer, { commodity: data.id, pay_type: 'balance' })
  expect((await buyer(payment.updatePassword, { password: '135790' })).status).toBe(403)
  expect((await figures(buyer)).explorer).toBe(sumOf([before[0].explorer, -12]))
  expect((await getBought(buyer))[0]).toMatchObject({ order_total_price: 12, news_list: { uuid } })
  expect(await figures(seller)).toEqual({ ...before[1], pengding: sumOf([before[1].pengding, 12]) })
  later()
  expect(await figures(seller)).toEqual({ ...before[1], in_come: sumOf([before[1].in_come, 12]) })
})
it('names a sold short text in the buyer’s order and to its author', async () => {
  const [buyer, author] = [as(1), as(3)]
  const text = { news_type: newsType.micro, contnet: '底价是多少', charge_price: 1 }
  const { uuid } = (await author(homeCreate, text as never)).body
  const { data } = (await buyer(commodity.getNewsCommodityOrder, { order_from: 'NEWS_BUY', id: uuid })).body
  await buy(buyer, { commodity: data.id, pay_type: 'wechat' })
  expect((await buyer(mine.order, {} as never)).body.data[0]!.commodity!.name).toBe('微文')
  expect(wordsOf(messages[0]!.content)).toMatch('购买《微文》')
})
const getBought = async (call: Call) => (await call(getShop, { order_type: 'all', page: 1 })).body.list

it.each(['balance', 'wechat'] as const)(
  'holds an applicant’s fee paid by %s, and returns it after a refusal',
  async (pay_type) => {
    const club = clubs.find((one) => one.price && !membershipIn(one.id, people[0]!.id))!
    Object.assign(club, { price: pay_type === 'wechat' ? 41 : 42, owner: people[2]!.id })
    Object.assign(club.config, { is_approve: 1, joining_method: 2, no_new_join: 0 })
    addMembership(club, club.owner, 1)
    const [buyer, owner] = [as(1), as(3)]
    later()
    const before = [await figures(buyer), await figures(owner)] as const
    const { id } = (await buyer(circle.circleJoin, { circles_id: club.id, join_type: 1 })).body.data
    const order_number = await buy(buyer, { commodity: id, pay_type })
    later()
    expect((await figures(owner)).pengding).toBe(sumOf([before[1].pengding, club.price]))

    await owner(circle.circleUserRemove, { circles_id: club.id, uid: people[0]!.id })
    expect([await figures(buyer), await figures(owner)]).toEqual(before)
    expect((await buyer(payment.userBalancePay, { order_number, callback: '' })).body.message).toBe('订单已关闭')
  },
)

it('pays a withdrawal once, to a card that was bound with the pay password', async () => {
  const card = { bankCardNo: '6222021001112340001' }
  for (const operation of [payment.getOrderWallet, payment.walletExpenditure, payment.changeBankInfo])
    expect((await as(2)(operation as typeof payment.changeBankInfo, card)).status).toBe(461)

  const call = await opened(2)
  const before = await figures(call)
  const { wallet_uuid } = (await call(payment.getWithdrawInfo)).body.data.money
  const send = (more = {}) => call(payment.incomeWithdraw, { price: 100, wallet_uuid, flag: 2, ...more })
  const take = async (more = {}) => (await send(more)).status
  expect(await take()).toBe(422)
  await call(payment.changeBankInfo, card)
  for (const wrong of [{ price: 100.001 }, { price: 99.99 }, { price: 1e7 }, { wallet_uuid: '' }])
    expect(await take(wrong)).toBe(422)
  expect(await take()).toBe(200)
  expect((await send()).body.message).toBe('该笔提现已申请成功，请勿重复提交')
  // Another phone still shows the same number.
  expect((await send({ price: 200 })).body.message).toBe('提现订单已失效，请查看提现记录后重试')

  const in_come = sumOf([before.in_come, -100])
  expect(await figures(call)).toEqual({ ...before, in_come, withdraw: 100 })
  later()
  expect(await figures(call)).toEqual({ ...before, in_come })
})

it('binds no bank card and pays nothing without a real name', async () => {
  const call = as(4)
  await call(payment.setPayPassword, { password: '135790' })
  const { wallet_uuid } = (await call(payment.getWithdrawInfo)).body.data.money
  for (const { body } of [
    await call(payment.changeBankInfo, { bankCardNo: '6222021001112340001' }),
    await call(payment.incomeWithdraw, { price: 100, wallet_uuid, flag: 2 }),
  ])
    expect(body.message).toBe('未查询到实名信息')
})

it('pays nothing to the bank card of a cancelled real name', async () => {
  const call = await opened(2)
  await call(payment.changeBankInfo, { bankCardNo: '6222021001112340001' })
  await call(unsetIdent)
  const other = { card_name: '李明', card_number: '350203199001010018', card_front: 'a.jpg', card_back: 'b.jpg' }
  await call(realattestation, { ...other, type: '身份证' })
  const { wallet_uuid } = (await call(payment.getWithdrawInfo)).body.data.money
  const { body } = await call(payment.incomeWithdraw, { price: 100, wallet_uuid, flag: 2 })
  expect(body.message).toBe('请先绑定银行卡')
})

it('has an order for every sample buyer and supporter', () => {
  const paid = new Set(sales.filter(({ paid }) => paid).map(({ by, about }) => `${by} ${about}`))
  const shown = items.flatMap((item) =>
    [...buyersOf(item), ...supportersOf(item)].map(({ id }) => `${id} ${item.uuid}`),
  )
  expect(shown.length).toBeGreaterThan(100)
  expect(shown.filter((one) => !paid.has(one))).toEqual([])
})

it('separates an agency’s money from that of its members', async () => {
  const [person, admin, agent] = [
    await opened(3),
    await opened(3, brokerAgency.PPMC),
    await opened(2, brokerAgency.PPMC),
  ]
  const [own, before] = [await figures(person), await figures(admin)]
  const { money, withbankInfo } = (await admin(payment.getWithdrawInfo)).body.data
  expect(withbankInfo.bank_card_no).toBe(brokerAgency.bank_num)
  const form = { price: money.balance, wallet_uuid: money.wallet_uuid, flag: 2 as const, url: ['system/file/a.ofd'] }
  expect((await agent(payment.incomeWithdraw, form)).status).toBe(403)
  expect((await admin(payment.incomeWithdraw, { ...form, url: [] })).status).toBe(422)
  expect((await admin(payment.incomeWithdraw, { ...form, flag: 1 })).status).toBe(200)
  expect(await figures(admin)).toEqual(before)

  await admin(payment.incomeWithdraw, form)
  expect(await figures(admin)).toEqual({ ...before, in_come: 0, withdraw: before.in_come })
  expect(await figures(person)).toEqual(own)
})

it('keeps the kind of an invoice title', async () => {
  const call = as(1)
  const title = { ...emptyBilling(), TYSHXYDM: '91350203MA2XQ10000', SPRYX: 'li@example.com' }
  for (const [FPTTMC, FPTTLX] of Object.entries({ 李明: titleOwner.person, 晴川里公司: titleOwner.company }))
    await call(payment.invoiceTitleCreate, { ...title, FPTTMC, FPTTLX })
  const { data } = (await call(payment.invoiceTitleList, ALL as never)).body
  expect(data.slice(0, 2).map(isPersonTitle)).toEqual([false, true])
})

it('invoices an order once, and special invoices only in the agency’s own name', async () => {
  const call = as(3, brokerAgency.PPMC)
  const open = (await call(payment.orderUnpaidList, { ...ALL, is_it_invoic: 0 })).body.data
  const amount = async () => (await call(payment.getInvoiceMake)).body.number
  const before = await amount()
  const byCoins = (await call(mine.order)).body.data.find(({ pay_type }) => pay_type === 'balance')!
  const title = { FPTTMC: '别家公司', TYSHXYDM: '1', SPRXM: '李明', SPRSJ: '', SPRYX: 'li.ming+1@example.com' }
  const form: InvoiceForm = { ...title, order_ids: [open[0]!.id], FPLX: 1, FPTTLX: 2 }
  expect((await as(3)(payment.invoiceApply, form)).status).toBe(403)
  expect((await call(payment.invoiceApply, { ...form, order_ids: [byCoins.id] })).status).toBe(422)
  expect((await call(payment.invoiceApply, form)).status).toBe(200)
  expect((await call(payment.invoiceApply, form)).body.message).toContain('已开票')

  expect(await amount()).toBe(sumOf([before, -open[0]!.order_actual_price!]))
  expect(invoices[0]).toMatchObject({ FPTTMC: brokerAgency.mechanism_name, YHZH: brokerAgency.bank_num })
  expect(storedFiles.get(invoices[0]!.pdf_url.replace('/oss/', ''))?.type).toBe('application/pdf')
})

it.each([
  ['PERSON_PUBLISH', 1, undefined],
  ['MECHANISM_PUBLISH', 2, brokerAgency.PPMC],
] as const)('extends %s from its current end, without a second entry', async (kind, account, brand) => {
  const call = as(account, brand)
  const rows = async () =>
    (await call(mine.orders)).body.data.data
      .map(({ user_service }) => user_service)
      .filter(({ commodity_order }) => commodity_order.order_from === kind)
  const [before] = await rows()
  const listing = (await call(mine.renewal, { order_number: before!.commodity_order.order_number })).body
  const { id, specification } = (await call(payment.getCommodityList, kind)).body[0]!
  await buy(call, { commodity: id, pay_type: 'wechat', specifications_id: specification[1]!.id, type_id: listing.id })
  const ends = (await rows()).map(({ expire_time }) => Date.parse(expire_time))
  expect(ends).toEqual([Date.parse(before!.expire_time) + 91 * DAY])
  // A colleague's pay sheet may still be open.
  if (brand) expect(() => demandUseful({ ...sales[0]!, by: people[2]!.id })).toThrow('同事刚刚支付过')
})

it('begins an expired service anew on the day of its payment', async () => {
  const service = services.find(({ kind }) => kind === 'PERSON_PUBLISH')!
  service.until = '2020-01-01 00:00:00'
  const call = as(1)
  const { id, specification } = (await call(payment.getCommodityList, 'PERSON_PUBLISH')).body[0]!
  const form = { commodity: id, specifications_id: specification[0]!.id, type_id: service.about }
  await buy(call, { ...form, pay_type: 'wechat' })
  expect(Math.round((Date.parse(service.until) - Date.now()) / DAY)).toBe(30)
})

it.each([0.99, 1.001, -5, 'abc'])('refuses a recharge of %s', async (price) => {
  expect((await as(1)(payment.postRecharge, price)).status).toBe(422)
})

it('narrows the incomes and costs to the chosen kind and state', async () => {
  const call = as(1)
  const incomes = async (filter = {}) => (await call(mine.userIncome, { ...ALL, ...filter })).body.data
  const costs = async (filter = {}) => (await call(payment.getOrderExpenditure, { ...ALL, ...filter })).body.data.data
  for (const [load, filter] of [
    [incomes, { income_from: 3 }],
    [incomes, { status: 1 }],
    [incomes, { income_from: 1, status: 3 }],
    [costs, { expenditure_to: 1 }],
    [costs, { status: 2 }],
  ] as const) {
    const all: object[] = await load()
    const fitting = all.filter((one) => Object.entries(filter).every(([name, code]) => one[name as never] === code))
    expect([fitting.length > 0, fitting.length < all.length]).toEqual([true, true])
    expect(await load(filter)).toEqual(fitting)
  }
})

it('lists purchases by their kind, and promotions only among all', async () => {
  const kindsOf = async (order_type: ShopKind) => {
    const pages = [1, 2, 3, 4].map(async (page) => (await as(9)(getShop, { order_type, page })).body.list)
    return [...new Set((await Promise.all(pages)).flat().map(({ order_from }) => order_from))].sort()
  }
  expect(await kindsOf('news')).toEqual(['NEWS_BUY'])
  expect(await kindsOf('video')).toEqual(['VIDEO_BUY'])
  expect(await kindsOf('circle')).toEqual(['CIRCLE_JOIN'])
  expect(await kindsOf('all')).toEqual(['CIRCLE_JOIN', 'NEWS_BUY', 'NEWS_PROMOTE', 'QW_TRAFFIC_PAY', 'VIDEO_BUY'])
})

it.each([
  ['discounts', { coupon_type: 1 }, '入圈八五折 找房服务八折 新人入圈七折'],
  ['vouchers', { coupon_type: 2 }, '入圈立减券 找房服务抵用券 机构认证立减券'],
  ['usable coupons for circles', { status: 1, use_type: 2 }, '入圈八五折 入圈立减券'],
] as const)('lists the %s', async (_, wanted, names) => {
  const { data } = (await as(3)(mine.usecouponList, wanted)).body
  expect(data.map(({ coupon_name }) => coupon_name).join(' ')).toBe(names)
})

it.each([
  ['99.99', '提现金额不能小于100元'],
  ['100.001', '提现金额最多保留两位小数'],
  ['99999999', '可提现余额不足'],
])('refuses a withdrawal of %s', async (price, message) => {
  const call = await opened(1)
  const { wallet_uuid } = (await call(payment.getWithdrawInfo)).body.data.money
  expect((await call(payment.incomeWithdraw, { price, wallet_uuid, flag: 2 })).body.message).toBe(message)
})
