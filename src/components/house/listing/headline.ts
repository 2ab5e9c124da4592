/** The figures and facts at the top of a listing's page. */
import { fact, factIfGiven, orDash, type FactLine, type FactLink } from '@/components/detail/facts'
import type { Figure } from '@/components/detail/FigureStrip.vue'
import { openListingDetails } from '@/composables/house/links'
import { hasPlace, showPlace } from '@/composables/house/place'
import type { QuestionCode } from '@/composables/house/listingChat'
import { floorLevel } from '@/model/houseDetails'
import { businessOf, isHome, perSquareMetre, priceOf, regionText } from '@/model/houseFacts'
import type { Listing } from '@/model/room'

/** Creates a link `text` that asks the listing's agent or owner the question `code` in a chat. */
export type Asking = (text: string, code: QuestionCode) => FactLink

const figure = (value: unknown, unit: string, caption: string, small = false): Figure => ({
  parts: [[value, unit]],
  caption,
  small,
})
const twoDecimals = (value: number) => (Number.isFinite(value) ? value.toFixed(2) : '-')
/** "3室2厅1卫" becomes the counts 3, 2 and 1 with the units 室, 厅 and 卫. */
const layoutParts = (HX?: string) =>
  [...(HX ?? '').matchAll(/([^室厅卫]+)([室厅卫]?)/g)].map(([, count, unit]) => [count, unit] as const)
const level = (listing: Listing) => floorLevel(listing, { lowUpTo: 3 })

export function headlineFigures(listing: Listing): Figure[] {
  const isSale = listing.JYLX === '出售'
  if (isHome(listing)) {
    const { SJ, ZJ, HX, MJ, ZLC } = listing
    const area = figure(MJ, '㎡', '建筑面积')
    if (isSale) return [figure(SJ, '万', '售价'), { parts: layoutParts(HX), caption: '房型' }, area]
    const floor = `${level(listing)}/${orDash(ZLC)}层`
    return [figure(ZJ, '元/月', '租金'), figure(HX, '', '房型', true), area, figure(floor, '', '楼层', true)]
  }
  const { SJ_price, ZJ_price, DJ_price, MJ } = businessOf(listing)
  const area = figure(MJ, '㎡', '面积')
  const daily = twoDecimals(perSquareMetre(ZJ_price, MJ, false))
  return isSale
    ? [
        figure(SJ_price, '万元', '售价'),
        figure(twoDecimals(Number(DJ_price || undefined)), '元/m²', '单价', true),
        area,
      ]
    : [figure(ZJ_price, '元/月', '月租金'), figure(daily, '元/m²/天', '日租金', true), area]
}

export function headlineFacts(listing: Listing, ask: Asking): FactLine[] {
  const { room, LRLX, JYLX, ZLC, CX, ZX, YFYM, created_at } = listing
  const community = fact(
    '小区：',
    [room?.LPMC, regionText(room)].filter(Boolean).join('|'),
    room && hasPlace(room)
      ? { text: '查看位置', wide: true, run: () => showPlace(room, { name: room.XZDZ }) }
      : undefined,
  )
  if (!isHome(listing) || JYLX !== '出售') return [LRLX === '商铺' && fact('业态：', businessOf(listing).YT), community]

  const building = listing.room_building?.[0]
  const { perSquare = Infinity } = priceOf(listing)
  return [
    community,
    fact('单价：', Number.isFinite(perSquare) ? `${Math.round(perSquare)}元/m²` : '-', ask('咨询价格', 2)),
    fact('楼层：', `${level(listing)}（共${orDash(ZLC)}层）`, ask('咨询楼层', 3)),
    fact('套内：', '暂无数据', ask('咨询面积', 4)),
    [fact('朝向：', CX), factIfGiven('电梯：', building?.SFYDT)],
    [factIfGiven('年代：', building?.JCND), factIfGiven('楼型：', building?.JZJG)],
    [factIfGiven('权属：', building?.JYQS), factIfGiven('用途：', building?.TJYT)],
    fact('装修：', ZX, { text: '查看更多', run: () => openListingDetails(listing) }),
    fact('首付：', '暂无数据', ask('咨询更多情况', 5)),
    fact('挂牌：', created_at?.slice(0, 10).replaceAll('-', '.')),
    fact('房源编码：', orDash(YFYM)),
  ]
}
