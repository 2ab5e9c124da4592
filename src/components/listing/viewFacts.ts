/** The facts about a listing on its page for agents, as lines of `FactRows`. */
import { fact, orDash, withUnit, type Fact, type FactLine } from '@/components/detail/facts'
import { flatListing, floorLevel } from '@/model/houseDetails'
import { isHome } from '@/model/houseFacts'
import { ownerOf } from '@/model/listingWork'
import type { PlotInfo } from '@/model/project'
import { inWords } from '@/model/projectFacts'
import type { Listing } from '@/model/room'
import { formatDate } from '@/utils/formatDate'

type Values = Record<string, unknown>
/** A fact takes half a line, unless it is `full`. */
type Cell = Fact & { full?: boolean }

const half = (label: string, value: unknown): Cell => fact(`${label}：`, value)
const full = (label: string, value: unknown): Cell => ({ ...half(label, value), full: true })

/** Puts two neighbouring half-line facts on one line. */
function lines(cells: (Cell | false)[]): FactLine[] {
  const laid: Cell[][] = []
  for (const cell of cells) {
    if (!cell) continue
    const last = laid.at(-1)
    if (!cell.full && last?.length === 1 && !last[0]!.full) last.push(cell)
    else laid.push([cell])
  }
  return laid
}

/** Makes facts from texts such as "押金 YJ 元": the label, the field, and the unit if there is one. */
const read = (size: typeof half, values: Values, ...rows: string[]): Cell[] =>
  rows.map((row) => {
    const [label, field, unit] = row.split(' ') as [string, string, string?]
    return size(label, withUnit(values[field], unit) || '-')
  })

const addressOf = ({ XXDZ }: Listing) => XXDZ?.split('-') ?? []

export function basicFacts(listing: Listing, isKeeper: boolean): FactLine[] {
  const flat = flatListing(listing)
  const home = isHome(listing)
  const floor = isKeeper ? `${addressOf(flat)[1] || 0}层 共(${flat.ZLC || '-'}层)` : `${floorLevel(flat)}层`
  return lines([
    full('小区', listing.room?.LPMC || flat.room?.LPMC),
    half('面积', withUnit(flat.MJ, '㎡')),
    half('用途', listing.LRLX),
    home && half('户型', flat.HX),
    home && half('朝向', flat.CX),
    half('楼层', floor),
    half('套内', '-'),
    half('装修', flat.ZX || flat.ZXQK),
    half('编码', flat.YFYM),
    full('创建时间', listing.created_at && formatDate(listing.created_at, 'spelled')),
    home && full('所在区域', orDash(listing.room?.SSSQ)),
  ])
}

// prettier-ignore
const ownerTerms = {
  出售: ['售房原因 SFYY', '户口情况 HKQK', '抵押情况 DYQK', '是否随时可签 SFSHKQ', '期望出售周期 QWCSZQ', '产权是否共有 CQSFGY',
    '联系人是否为业主 LXRSFWYZ', '婚姻状态 HYZK', '是否合同房 SFHTF', '是否限售 SFXS'],
  出租: ['租房原因 CZYY', '租赁方式 ZLYQ', '租赁要求 ZQYQ', '租客要求 ZKYQ', '付款方式 FKFS', '业主底价 YZDJ 元/月'],
}

export function ownerFacts(listing: Listing, inClear: boolean): FactLine[] {
  const { name, phone } = inClear ? ownerOf(listing) : { name: '***', phone: '******' }
  const terms = isHome(listing) ? read(half, flatListing(listing), ...(ownerTerms[listing.JYLX] ?? [])) : []
  return lines([half('业主姓名', name), half('联系方式', phone), ...terms])
}

const homeSale = (flat: Values) => [
  ...read(half, flat, '是否唯一 SFWY', '付款方式 FKFS', '是否限购 SFXG', '原购价格 YGJG'),
  ...read(full, flat, '是否提供原始税票 SFTGYSSP'),
  ...read(half, flat, '有无车位 YWCW', '学区名额 XQME', '装修情况 ZXQK', '装修日期 ZXRQ', '赠送面积 ZSMJ ㎡'),
  ...read(half, flat, '产权面积 CQMJ ㎡', '是否满N SFMN', '交易权属 JYQS', '房屋用途 FWYT', '改造情况 GZQK'),
  ...read(full, flat, '赠送情况 ZSXQ'),
]
const homeRent = (flat: Values) => [
  ...read(half, flat, '钥匙情况 YSQK', '房屋设施 FWSS', '房屋格局 FWGJ', '装修年份 ZXNF 年', '有无车位 YWCW'),
  ...read(full, flat, '家具 JJ', '家电 JD'),
]
const businessSale = (flat: Values) => [
  ...read(half, flat, '原成交价 YCJJ', '产权结构 CQJG', '抵押情况 DYQK'),
  ...read(full, flat, '现有租赁情况 XYZLSJ', '契税票日期 QSPRQ', '房本登记日期 FBDJRQ', '交房可用时间 JFKYSJ'),
  ...read(full, flat, '购房合同签约时间 GFHTQDSJ'),
]
const businessRent = (flat: Values) => [
  ...read(half, flat, '押金 YJ 元', '缴租频率 JZPL 个月', '装修情况 ZXQK', '家具情况 JJQK'),
  ...read(half, flat, '最短租期 ZDZQ 个月', '最长租期 ZCZQ 个月'),
  ...read(full, flat, '起租时间 QZSJ'),
  full('可否注册公司', String(flat.KFZCGS) === '0' ? '可注册' : '不可注册'),
  ...read(full, flat, '业态 YT', '停车位类型 TCWLX', '转让费情况 ZRFQK', '转让费 JTJE 元', '装修免租期 ZXMZQ 天'),
  ...read(full, flat, '租金年增长频率 ZJNZZPL', '租金年增长固定金额 ZJNZCGDJE 元'),
]

export function listingFacts(listing: Listing, isKeeper: boolean): FactLine[] {
  const flat = flatListing(listing)
  const [unit, , door] = addressOf(flat)
  const [sale, rent] = isHome(listing) ? [homeSale, homeRent] : [businessSale, businessRent]
  return lines([
    half('楼栋号', withUnit(flat.with_building, '号')),
    half('单元号', withUnit(unit, '单元')),
    full('门牌', isKeeper ? door : '***'),
    ...(listing.JYLX === '出售' ? sale : rent)(flat),
    half('看房时间', flat.KFSJ),
    ...read(half, flat, '委托来源 WTLY', '房屋现状 FWXZ'),
  ])
}

export const communityFacts = (room: Values = {}): FactLine[] =>
  lines([
    ...read(half, room, '楼盘别称 LPBC', '类型 LRLX'),
    ...read(full, room, '行政地址 XZDZ', '所属城区 SSCQ', '所属商圈 SSSQ'),
    ...read(half, room, '总楼栋数 ZLDS', '总户数 ZHS'),
  ])

export function plotFacts(stored: PlotInfo): FactLine[] {
  const info = inWords(stored)
  const spaces = Number.parseInt(String(info.DXCWS)) + Number.parseInt(String(info.DSCWS))
  return lines([
    ...read(full, info, '小区设施 XQSS'),
    half('占地面积', `${orDash(info.ZDMJ)}m²`),
    half('建筑面积', `${orDash(info.JJMJ)}m²`),
    ...read(half, info, '容积率 RJL', '绿化率 LHL', '是否封闭 SFFB', '人车分流 RCFL'),
    half('车位总数', spaces || '-'),
    ...read(half, info, '车位配比 CWPB', '地上车位数 DSCWS', '地下车位数 DXCWS'),
    half('物业费', `${orDash(info.WYF)}元/m²/月`),
    half('停车服务费', `${orDash(info.TCFWF)}元/月`),
    ...read(full, info, '开发企业 KFQY', '物业公司 WYGS', '物业电话 WYDH'),
  ])
}

export function lifeFacts(stored: PlotInfo): FactLine[] {
  const life = inWords(stored)
  return lines([
    ...read(half, life, '用电类型 YDLX', '用水类型 YSLX', '是否有燃气 SFYRQ', '燃气费 RQF', '是否有热水 SFYRS'),
    ...read(half, life, '热水费 RSF', '是否有中水 SFYZS', '中水费 ZSF', '供暖类型 GNLX', '供暖费用 GNFY'),
  ])
}
