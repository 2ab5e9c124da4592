import { expect, it } from 'vitest'
import { detailFormOf, detailPayloadOf, formatUnitPrice, listingFormOf, isAmount, shownUnitPrice } from './listingEntry'
import type { Listing } from './room'

const listing = (values: Partial<Listing>) => ({ id: 1, uuid: 'u', LRLX: '住宅', JYLX: '出售', ...values }) as Listing
const shop = (business_info: object, business_rent = {}) =>
  listing({ LRLX: '商铺', JYLX: '出租', business: { business_info: { ...business_info }, business_rent } })

it('reads only the form’s fields, and both stored forms of lists', () => {
  const form = listingFormOf({
    ...shop({ YT: '餐饮、零售,批发', WYDZ: 'a|-=-|b,c', XXDZ: '2-15-1502', QTYZ: '[{' }),
    status: 5,
    hots: 9,
  })
  expect(form).toEqual({
    LRLX: '商铺',
    JYLX: '出租',
    YT: ['餐饮', '零售', '批发'],
    WYDZ: ['a', 'b', 'c'],
    QTYZ: [],
    unit: '2',
    louceng: '15',
    mengpai: '1502',
  })
})

it.each([
  [{ SJ_price: '150', MJ: '75' }, '20000.00'],
  [{ ZJ_price: '1000', MJ: '70' }, '14.29'],
  [{ ZJ_price: '1000', MJ: '' }, null],
])('stores the unit price of %o', (form, price) => expect(formatUnitPrice(form)).toBe(price))

it.each([
  [listing({ SJ: 120, MJ: 89 }), '13483.15'],
  [listing({ JYLX: '出租', ZJ: 3000, MJ: 50 }), '2'],
  [shop({ DJ_price: 90 }), '3'],
  [listing({ SJ: 120, MJ: 0 }), ''],
])('shows the unit price %#', (record, price) => expect(shownUnitPrice(detailFormOf(record))).toBe(price))

it('accepts plain numbers above 0 as amounts', () => {
  expect(['0', '', '-3', '1e3', '0x10', '九十', '1.2.3', '88.5', 7].filter(isAmount)).toEqual(['88.5', 7])
})

it('sends a shop’s lease terms unchanged, and a home’s missing lists as empty texts', () => {
  expect(detailPayloadOf(detailFormOf(shop({ ZJ_price: 9000, MJ: 100 }, { YJ: 500 })))).toMatchObject({
    room: { DJ_price: '90.00' },
    rent: { YJ: 500 },
  })
  expect(detailPayloadOf(detailFormOf(listing({})))).toMatchObject({
    room: { BQ: '' },
    rent: { FWSS: '', JJ: '', JD: '' },
  })
})
