import { describe, expect, it } from 'vitest'
import { floorLevel, holdingPeriod, plotRatio, workstations } from './houseDetails'
import { areaOf, factsLine, formatOnePrice, handleMoney, heatText, shortFacts, priceOf, tagsOf } from './houseFacts'
import type { Listing } from './room'

const room = { id: 1, LPMC: '湖滨里', SSCQ: '福建省-厦门市-思明区' }
const home = (values: object) => ({ LRLX: '住宅', JYLX: '出售', HX: '3室2厅2卫', room, ...values }) as Listing
const shop = (values: object) => ({ LRLX: '商铺', JYLX: '出售', room, ...values }) as Listing
const info = { SJ_price: 200, ZJ_price: 18000, MJ: 80 }

describe('listings', () => {
  it.each([
    ['home for sale', home({ SJ: 350, ZJ: 0, MJ: 87.5 }), 350, 40000, '3室2厅2卫/87.5㎡/思明区 湖滨里'],
    [
      'home to let',
      home({ JYLX: '出租', SJ: 350, ZJ: 4200, MJ: 87.5 }),
      4200,
      undefined,
      '3室2厅2卫/87.5㎡/思明区 湖滨里',
    ],
    ['no area', home({ SJ: 350, MJ: '' }), 350, undefined, '3室2厅2卫/思明区 湖滨里'],
    ['area 0', home({ SJ: 350, MJ: 0 }), 350, undefined, '3室2厅2卫/思明区 湖滨里'],
    ['no price, no community', home({ SJ: null, MJ: 90, room: null }), undefined, undefined, '3室2厅2卫/90㎡'],
    ['shop for sale', shop({ SJ: 999, business: { business_info: info } }), 200, 25000, '80㎡ 湖滨里 商铺 出售'],
    [
      'shop to let',
      shop({ JYLX: '出租', business: { business_info: info } }),
      18000,
      undefined,
      '80㎡ 湖滨里 商铺 出租',
    ],
    [
      'shop, values not wrapped',
      shop({ business: { ...info, business_info: null } }),
      200,
      25000,
      '80㎡ 湖滨里 商铺 出售',
    ],
    ['shop without values', shop({ business: null, MJ: 5 }), undefined, undefined, '湖滨里 商铺 出售'],
  ])('%s', (_, listing, amount, perSquare, facts) => {
    expect(priceOf(listing)).toEqual({ isSale: listing.JYLX === '出售', amount, perSquare })
    expect(factsLine(listing)).toBe(facts)
  })

  it('shows the layout only for homes', () => {
    expect(shortFacts(home({ MJ: 118.6 }))).toBe('3室2厅2卫 118.6m²')
    expect(shortFacts(shop({ HX: '3室2厅2卫', business: info }))).toBe('80m²')
    expect(areaOf(shop({}))).toBeUndefined()
  })
})

it('limits the tags, and shortens the heat', () => {
  expect([tagsOf('满五、地铁、学区、电梯、江景', 3), tagsOf(''), tagsOf(null)]).toEqual([
    ['满五', '地铁', '学区'],
    [],
    [],
  ])
  expect([undefined, 0, 10000, 10001, 12345].map(heatText)).toEqual(['0', '0', '10000', '1.0万', '1.2万'])
})

describe('figures of a detail page', () => {
  it.each([
    ['1-5-501', 18, '低', '低'],
    ['1-6', 18, '中', '中'],
    ['1-12', 18, '高', '高'],
    ['1-2-201', 3, '高', '低'],
    ['1-10', undefined, '-', '-'],
    ['1', 18, '-', '-'],
    [undefined, 18, '-', '-'],
  ])('the floor of %s among %s is %s, and %s where the first three are low', (XXDZ, ZLC, byRatio, inHeadline) => {
    expect([floorLevel({ XXDZ, ZLC }), floorLevel({ XXDZ, ZLC }, { lowUpTo: 3 })]).toEqual([byRatio, inHeadline])
  })

  it('counts a holding period in whole local days', () => {
    const after = (days: number) => holdingPeriod('房本日期2019-01-10', new Date(2019, 0, 10 + days, 1, 30).getTime())
    expect([-5, 729, 730, 1825, 1826].map(after)).toEqual(['不满两年', '不满两年', '满两年', '满两年', '满五年'])
    expect(holdingPeriod('其他日期')).toBe('不满两年')
  })

  it('rounds prices, ratios and desks', () => {
    const price = (SJ: number, MJ?: number) => formatOnePrice({ LRLX: '住宅', JYLX: '出售', SJ, MJ })
    expect([price(123.45, 88), price(300, 100), price(300, 0), price(300)]).toEqual(['14028.41', '30000', '-', '-'])
    expect([{ JJMJ: 5, ZDMJ: 2 }, { ZJZMJ: 4, ZDMJ: 2 }, { JJMJ: 5 }].map(plotRatio)).toEqual(['2.50', '2', ''])
    expect([100, 0, undefined].map(workstations)).toEqual(['13-26', '0-0', '-'])
    expect([9999.5, 10000, 23456.78, 0].map(handleMoney).map(({ num, unit }) => num + unit)).toEqual([
      '9999.50元',
      '1.00万元',
      '2.35万元',
      '',
    ])
  })
})
