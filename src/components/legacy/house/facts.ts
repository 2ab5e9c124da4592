/** Facts and figures for older pages and sample pages. */
import { fact, factOrDash, orDash, type Fact, type FactLine } from '@/components/detail/facts'
import type { Figure } from '@/components/detail/FigureStrip.vue'
import { flatListing } from '@/model/houseDetails'
import { areaOf, priceOf } from '@/model/houseFacts'
import type { Project } from '@/model/project'
import { entriesOf } from '@/model/projectFacts'
import type { Id } from '@/model/answer'
import type { Listing } from '@/model/room'

type Run = () => unknown

/**
 * Keeps a zero: `withUnit(0, '户')` is "0户".
 */
const withUnit = (value: unknown, unit: string) => `${value ?? ''}${unit}`
/**
 * Replaces the empty string alone. Zero, null and undefined pass through unchanged.
 */
const dashIfEmpty = (value: unknown) => (value === '' ? '-' : value)
/**
 * The second part of the address: "1-15-1501" gives "15". Without an address or a hyphen the
 * result is undefined.
 */
const floorOf = ({ XXDZ }: Listing) => XXDZ?.split('-')[1]

export const figure = (caption: string, value: unknown, unit = '', small = false): Figure => ({
  parts: [[value, unit]],
  caption,
  small,
})

/**
 * The order of the keys is the order on the page, so callers write the labels in the order in
 * which they should appear.
 */
export const facts = (values: Record<string, unknown>): Fact[] =>
  Object.entries(values).map(([label, value]) => fact(label, value))

/** Two facts in each line. */
export const pairs = (values: Record<string, unknown>): Fact[][] =>
  facts(values).flatMap((_, at, all) => (at % 2 ? [] : [all.slice(at, at + 2)]))

export const originOf = (isOwners: boolean) => (isOwners ? '业主直发' : '机构优选')

/** The price or the rent in 元 a m². */
function unitPrice(listing: Listing): string {
  // A sale price is in 万 and a rent in 元, so only the sale price is multiplied: 350 for 100 m²
  // gives "35000.00".
  const { amount, isSale } = priceOf(listing)
  const price = ((isSale ? 10_000 : 1) * Number(amount)) / Number(areaOf(listing))
  // A missing price or area gives NaN, and an area of zero gives NaN or Infinity. They all become
  // "0".
  return Number.isFinite(price) ? price.toFixed(2) : '0'
}

const floorLine = (floor: unknown, run: Run) => fact('楼层：', orDash(floor), { text: '咨询楼层', run })
const paymentLine = (run: Run) => fact('首付：', '-', { text: '月供、税费点击查看', run })

/**
 * Serves both kinds of offer: the listing itself decides whether the first figure is a price in 万
 * or a monthly rent.
 */
export function saleFigures(listing: Listing): Figure[] {
  const { amount, isSale } = priceOf(listing)
  return [
    isSale ? figure('售价', amount, '万') : figure('租金', amount, '元/月'),
    figure('房型', listing.LRLX),
    figure('建筑面积', areaOf(listing), '㎡'),
  ]
}

/**
 * `flatListing` lifts nested facts to the top, such as the `JYQS` that the test puts under `info`.
 * The unit price is worked out from the listing as it came. `ask` and `calculate` run from the
 * links beside the floor and the down payment.
 */
export function saleFacts(listing: Listing, ask: Run, calculate: Run): FactLine[] {
  const flat = flatListing(listing)
  const { CX, ZX, DT, JYQS, FWYT, room } = flat
  return [
    fact('单价：', `${unitPrice(listing)}元/㎡`),
    floorLine(floorOf(flat), ask),
    ...pairs({ '挂牌：': '-', '朝向：': orDash(CX), '年代：': '-', '层高：': '-', '权属：': JYQS, '用途：': FWYT }),
    ...pairs({ '结构：': '-', '装修：': ZX, '电梯：': orDash(DT), '小区：': room?.name }),
    paymentLine(calculate),
    fact('地区：', room?.address),
  ]
}

export function rentalFigures(listing: Listing): Figure[] {
  const flat = flatListing(listing)
  return [
    figure('户型', orDash(flat.HX), '', true),
    figure('面积', areaOf(listing), 'm²', true),
    figure('楼层', floorOf(flat), '', true),
    figure('朝向', dashIfEmpty(flat.CX), '', true),
  ]
}

export function rentalFacts({ room_type, HX, DT, project }: Listing, openCommunity: Run): FactLine[] {
  // The fallback object lets a listing without a project through; destructuring undefined would
  // throw.
  const { name, address } = (project ?? {}) as { name?: string; address?: string }
  // 0 is a home and 1 a shop. Any other number, and an undefined type, which becomes NaN, counts
  // as an office.
  const kind = ['住宅', '商铺'][Number(room_type)] ?? '写字楼'
  return [
    ...pairs({ '类型：': kind, '户型：': orDash(HX), '建筑年代：': '-', '是否有电梯：': dashIfEmpty(DT) }),
    fact('小区：', name, { text: '在租43套', run: openCommunity }),
    fact('地址：', address),
  ]
}

export function communityFacts({ ZLDS, ZHS, info, life }: Project): FactLine[] {
  // A count that is missing or not a number adds 0, so one known count is still shown. Without
  // `info` there is no sum at all.
  const parking = info && (Number(info.DSCWS) || 0) + (Number(info.DXCWS) || 0)
  return [
    ...pairs({
      '楼栋总数：': withUnit(ZLDS, '栋'),
      '总户数：': withUnit(ZHS, '户'),
      '总建筑面积：': withUnit(info?.JZMJ, '㎡'),
      '占地总面积：': withUnit(info?.ZDMJ, '㎡'),
      '容积率：': info?.RJL,
      '绿化率：': withUnit(info?.LHL, '%'),
      '车位数：': withUnit(parking, '个'),
      '车位比：': info?.CWPB,
      '物业费：': withUnit(info?.WYF, '元/㎡/月'),
      '燃气费：': life?.RQF,
      '用水：': life?.YSLX,
      '用电：': life?.YDLX,
      '停车费用：': info?.TCFWF,
    }),
    ...facts({ '物业公司：': info?.WYGS, '开发商：': info?.KFQY, '小区配套：': entriesOf(info?.XQSS).join('、') }),
  ]
}

type Offer = Partial<Record<'CKZJ' | 'JZMJ' | 'CKJJ' | 'JZLX' | 'ZXBZ' | 'SFYDT', Id>>

/** The facts of a project in the older workbench. */
export function projectFacts(project: Project, ask: Run, calculate: Run) {
  // Only the first entry of `detail` is used. A project without one gets dashes from `offered`.
  const offer = (project.detail as Offer[] | undefined)?.[0]
  const offered = (name: keyof Offer) => (offer ? dashIfEmpty(offer[name]) : '-')
  // The price comes in 元 and is shown in 万: 3500000 becomes 350. Zero and empty prices skip the
  // division: 0 stays 0, and an empty one becomes a dash.
  const price = offer?.CKZJ ? Number(offer.CKZJ) / 10_000 : offered('CKZJ')
  // Splits at spaces, so a label can't contain one. The result as it stands is one line with
  // several facts, as in `basics`; spread, as in `upkeep`, it gives one line per fact.
  const unknown = (labels: string) => labels.split(' ').map((label) => factOrDash(label, ''))
  return {
    figures: [figure('售价', price, '万'), figure('房型', '-'), figure('建筑面积', offered('JZMJ'), '㎡')],
    basics: [
      fact('单价：', withUnit(offered('CKJJ'), '元/㎡')),
      floorLine('', ask),
      ...pairs({ '挂牌：': dashIfEmpty(project.GP), '朝向：': '-', '年代：': dashIfEmpty(project.ND), '层高：': '-' }),
      unknown('权属： 用途：'),
      ...pairs({ '结构：': offered('JZLX'), '装修：': offered('ZXBZ'), '电梯：': offered('SFYDT'), '更多：': '-' }),
      fact('小区：', project.name),
      paymentLine(calculate),
      fact('地区：', dashIfEmpty(project.address)),
    ],
    upkeep: [
      ...unknown('常规看房日期： 房屋现状： 是否唯一： 付款要求： 售房原因： 户口情况： 抵押情况： 是否随时可签：'),
      ...unknown('产权是否共有： 联系人是否为户主： 是否合同房： 是否限售： 有无车位： 学区名额：'),
      ...facts({ '装修情况：': offered('ZXBZ'), '房屋格局：': '-' }),
    ],
  }
}
