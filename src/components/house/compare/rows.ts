/** The rows of a comparison of two listings or projects. */
import { isGiven, orDash, withUnit } from '@/components/detail/facts'
import { buildingOf, floorLevel, plotRatio, registrationText } from '@/model/houseDetails'
import { businessOf, formatOnePrice, layoutText, picturesOf, regionText } from '@/model/houseFacts'
import type { Project } from '@/model/project'
import type { Listing } from '@/model/room'
import { clock } from '@/utils/clock'
import { fromJson } from '@/utils/untrustedRecord'

/**
 * What one side shows in one row. The table decides which of the members are set.
 */
export interface Cell {
  text?: string
  picture?: string
  /** A tap on the text opens a map of this place. */
  place?: Project
  /** House types or buildings, each with several lines. */
  entries?: string[][]
}
/** A row without cells is a heading. */
export interface ContrastRow {
  label: string
  cells?: Cell[]
}
/**
 * Pairs a label with the function that builds one side's cell. A label without a function becomes
 * a heading.
 */
type Table<T> = [label: string, cell?: (side: T) => Cell][]

const plain = (value: unknown, unit?: string): Cell => ({ text: withUnit(value, unit) })
const region = (place?: Project): Cell => ({ text: regionText(place), place })

/**
 * The opening rows shared by homes and business premises. Price and floor plan come in as
 * functions because homes keep them on the listing itself and premises in their business record.
 * The unit price loses its unit when it is '-', so that no '-元/平' appears.
 */
const head = (price: (one: Listing) => unknown, plan: (one: Listing) => unknown): Table<Listing> => [
  ['房源', ({ cover, name }) => ({ picture: cover, text: name })],
  ['价格'],
  ['总售价', (one) => plain(price(one), '万元')],
  ['单价', (one) => plain(formatOnePrice(one), formatOnePrice(one) === '-' ? '' : '元/平')],
  ['房源基本信息'],
  ['户型图', (one) => ({ picture: picturesOf(plan(one))[0] })],
]

const homes: Table<Listing> = [
  ...head(
    ({ SJ }) => SJ,
    ({ HXT }) => HXT,
  ),
  ['户型', ({ HX }) => plain(HX)],
  ['产权面积', ({ MJ }) => plain(MJ)],
  ['套内面积', ({ info }) => plain(info?.TNMJ)],
  ['楼层', (one) => plain(`${floorLevel(one)}层 共(${orDash(one.ZLC)}层)`)],
  ['朝向', ({ CX }) => plain(CX)],
  ['装修', ({ info }) => plain(info?.ZXQK)],
  ['电梯', (one) => plain(buildingOf(one).SFYDT)],
  ['房屋用途', ({ info }) => plain(info?.FWYT)],
  ['房本年限', () => plain('')],
  ['挂牌时间', ({ created_at }) => plain(created_at)],
  ['小区信息'],
  ['开发商', ({ room }) => plain(room?.KFQY)],
  ['建造年代', (one) => plain(buildingOf(one).JCND, '年')],
  ['区域商圈', ({ room }) => region(room)],
  ['绿化率', ({ room }) => plain(room?.info?.LHL, '%')],
  ['容积率', ({ room }) => plain(plotRatio(room?.info))],
]

/**
 * Turns pairs of label and field name into rows, in the order in which they are written. The field
 * is read from the business record.
 */
const ofBusiness = (fields: Record<string, string>): Table<Listing> =>
  Object.entries(fields).map(([label, field]) => [label, (one) => plain(businessOf(one)[field])])
/**
 * `own` holds the rows that only one kind of premises has. They stand between 物业类型 and 停车位类型.
 */
const premises = (own: Record<string, string>): Table<Listing> => [
  ...head(
    (one) => businessOf(one).SJ_price,
    (one) => businessOf(one).HXT,
  ),
  ...ofBusiness({ 面积: 'MJ' }),
  ['可否注册公司', (one) => plain(registrationText(businessOf(one).KFZCGS))],
  ...ofBusiness({ 物业类型: 'WYZT', ...own, 停车位类型: 'TCWLX', 装修: 'ZXQK', 现有租赁情况: 'XYZLSJ' }),
  ['区域位置', ({ room }) => region(room)],
]

/**
 * The keys are values of `LRLX`. A kind without a table here can't be compared.
 */
const listings: Record<string, Table<Listing>> = {
  住宅: homes,
  商铺: premises({ 业态: 'YT' }),
  写字楼: premises({ 隔间数量: 'GJSL', 老板间数量: 'LBJSL', 会议室数量: 'HYSSL' }),
}

/**
 * A missing size or price leaves an empty string, so each house type keeps three lines and the
 * lines keep their places.
 */
const houseTypes = ({ house_type }: Project): Cell => ({
  entries: house_type?.map(({ HXMC, MJ, CKZJ }) => [
    layoutText(HXMC),
    isGiven(MJ) ? `建面${MJ}m²` : '',
    isGiven(CKZJ) ? `约${CKZJ}万/套` : '',
  ]),
})

/**
 * '2024-05-01' with 开盘 gives '2024.05.01开盘'. A missing or unreadable date gives an empty text.
 */
const onDay = (date: string | undefined, event: string) =>
  date && clock(date).isValid() ? clock(date).format('YYYY.MM.DD') + event : ''

/**
 * Starts from the sales records marked 在售 and looks up the building and the construction stage for
 * each. Either may be absent, hence the optional access below.
 */
const buildingsOnSale = ({ sell, building, installment }: Project): Cell => ({
  entries: sell
    ?.filter(({ XSZT }) => XSZT === '在售')
    .map(({ BDLD, ZXKPSJ, ZJJFSJ }) => {
      // Compared as text, so that 3 and '3' are the same building.
      const own = building?.find(({ LDH }) => String(LDH) === String(BDLD))
      // A stage can name several buildings in one text. '1#,12#' is split into '1' and '12', and
      // whole names are compared, so building 2 doesn't match 12.
      const stage = installment?.find(({ LDH }) =>
        String(LDH)
          .match(/[\dA-Za-z]+/g)
          ?.includes(String(BDLD)),
      )
      return [
        withUnit(BDLD, '号楼'),
        withUnit(own?.FWYT),
        withUnit(own?.CQNX, '年产权'),
        withUnit(stage?.JZJG),
        withUnit(own?.ZX),
        onDay(ZXKPSJ, '开盘'),
        onDay(ZJJFSJ, '交房'),
      ]
    }),
})

function amenities({ info }: Project): Cell {
  // '["学校","地铁"]' becomes '学校、地铁'. Anything that isn't a JSON list is shown as it was stored.
  const names = fromJson(info?.XMPT)
  return plain(Array.isArray(names) ? names.join('、') : info?.XMPT)
}
const ofPlot = (field: string, unit?: string) => (one: Project) => plain(one.info?.[field], unit)

const projects: Table<Project> = [
  ['房源', ({ LPFM, LPMC }) => ({ picture: LPFM, text: LPMC })],
  ['价格'],
  ['均价', ({ DJ }) => plain(DJ, '元/m²')],
  ['总价(户型)', houseTypes],
  ['楼盘信息'],
  ['开发商', ({ KFS }) => plain(KFS)],
  ['区域', region],
  ['占地面积', ofPlot('ZDMJ', 'm²')],
  ['建筑面积', ofPlot('ZJZMJ', 'm²')],
  ['绿化率', ofPlot('LHL', '%')],
  ['容积率', ({ info }) => plain(plotRatio(info))],
  ['楼栋数量', ofPlot('LDSL')],
  ['总户数', ofPlot('ZHS')],
  ['规划车位', ofPlot('GHCW')],
  ['车位配比', ofPlot('CWPB')],
  ['项目配套', amenities],
  ['物业费', ofPlot('WYF', '元')],
  ['物业公司', ofPlot('WYGS')],
  ['楼栋信息'],
  ['在售楼栋', buildingsOnSale],
]

/**
 * Keeps the order of the table for the rows and the order of `sides` for the cells. `cells` stays
 * undefined for a heading.
 */
const filled = <T>(table: Table<T>, sides: T[]): ContrastRow[] =>
  table.map(([label, cell]) => ({ label, cells: cell && sides.map((side) => cell(side)) }))

/** Listings can be compared if they are for sale and of the same kind, such as two shops. Other listings get no
 *  rows. */
export function listingRows(sides: Listing[]): ContrastRow[] {
  const kind = sides[0]?.LRLX
  // A side that is still undefined fails the check on `JYLX`. An empty list passes it, but then
  // `kind` is undefined and finds no table, so the result is empty as well.
  const alike = sides.every((side) => side?.LRLX === kind && side?.JYLX === '出售')
  return alike ? filled(listings[kind] ?? [], sides) : []
}

export const projectRows = (sides: Project[]): ContrastRow[] => (sides.every(Boolean) ? filled(projects, sides) : [])
