import { describe, expect, it } from 'vitest'
import { areaOf, factsLine, heatText, panelFacts, priceOf, tagsOf } from './houseFacts'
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

  it('keeps the layout to homes on the panels', () => {
    expect(panelFacts(home({ MJ: 118.6 }))).toBe('3室2厅2卫 118.6m²')
    expect(panelFacts(shop({ HX: '3室2厅2卫', business: info }))).toBe('80m²')
    expect(areaOf(shop({}))).toBeUndefined()
  })
})

it('cuts tags and shortens heat', () => {
  expect([tagsOf('满五、地铁、学区、电梯、江景', 3), tagsOf(''), tagsOf(null)]).toEqual([
    ['满五', '地铁', '学区'],
    [],
    [],
  ])
  expect([undefined, 0, 10000, 10001, 12345].map(heatText)).toEqual(['0', '0', '10000', '1.0万', '1.2万'])
})
