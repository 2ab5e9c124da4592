import { expect, it } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { discounted, isAmount, payKinds, type PayLabel, type Purchase } from './orders'

const base: Purchase = {
  label: 'reward',
  channel: 'wechat',
  commodity: 5,
  specification: 8,
  price: '20',
  uuid: 'u1',
  uid: 'u2',
  writerId: 3,
  conapi: { type: 'project', id: 9 },
}
const room = { conapi: { type: 'ershoufang', id: 9 } }

it.each<[PayLabel, Partial<Purchase>, string, object]>([
  ['reward', {}, 'POST /news/u1/reward', { commodity: 71, with_news: 'u1', price: '20' }],
  ['circleReward', {}, 'POST /circle/u1/reward', { commodity: 72, type_id: 'u1', buy_type: 4, price: '20' }],
  [
    'roomReward',
    {},
    'GET /order/reward/group?group=NEW_HOUSE_REWARD&reward_type_id=9',
    { commodity: 71, with_news: 'u1', buy_type: 2, type_id: 9, price: '20' },
  ],
  [
    'roomReward',
    room,
    'GET /order/reward/group?group=SECOND_HOUSE_REWARD&reward_type_id=9',
    { commodity: 71, with_news: 'u1', buy_type: 1, type_id: 9, price: '20' },
  ],
  ['PERSON_PUBLISH', {}, '', { commodity: 5, specifications_id: 8, type_id: 'u1', buy_type: 1 }],
  ['AGENCY_AUTH', {}, '', { commodity: 5, specifications_id: 8, type_id: 'u1' }],
  ['extension', {}, '', { commodity: 5, specifications_id: 8, type_id: 'u1', buy_type: 3, price: '20' }],
  ['circleJoin', {}, '', { commodity: 5, with_circle: 'u1' }],
  ['NEWS_BUY', {}, '', { commodity: 5, with_news: 'u2' }],
  ['circleQuestion', {}, '', { commodity: 5 }],
])('orders %s', async (label, more, request, order) => {
  let sent = ''
  sendThrough(async ({ method, path }) => {
    sent = `${method} ${path}`
    return { data: { commodity: path.startsWith('/circle') ? { id: 72 } : 71 } }
  })
  expect(await payKinds[label].order({ ...base, ...more, label })).toEqual(order)
  expect(sent).toBe(request)
})

it('shows no amount below 0 or with rounding errors', () => {
  const coupon = { id: 1, status: 1 as const, coupon_name: '', effective_time: '' }
  expect(discounted(100, { ...coupon, coupon_type: 1, discount: 8 })).toBe(80)
  expect(discounted(9.9, { ...coupon, coupon_type: 1, discount: 8.5 })).toBe(8.42)
  expect(discounted(20, { ...coupon, coupon_type: 2, price: 30 })).toBe(0)
})

it('accepts amounts above 0 up to 200', () => {
  expect(['5', '0.01', '200', '99.5'].every((text) => isAmount(text, 200))).toBe(true)
  expect(['', '0', '-50', '200.01', '1e2', '1.005', '.'].some((text) => isAmount(text, 200))).toBe(false)
})
