import { expect, it } from 'vitest'
import { shownLines, type FactLine } from '@/components/detail/facts'
import type { Project } from '@/model/project'
import type { Listing } from '@/model/room'
import { listingRows, projectRows, type ContrastRow } from '../compare/rows'
import { descriptionFacts, rentFacts } from './description'
import { headlineFacts, headlineFigures, type Asking } from './headline'
import { layoutOf } from './layouts'
import { detailFields, getFormData } from './moreDetails'

const listing = (LRLX: string, JYLX: string, more: object = {}) =>
  ({ id: 1, uuid: 'a', LRLX, JYLX, ...more }) as Listing
const premises = (LRLX: string, JYLX: string, business_info: object, business_rent?: object) =>
  listing(LRLX, JYLX, { business: { business_info, business_rent } })
const ask: Asking = (text) => ({ text, run: () => {} })
const written = (lines: FactLine[]) =>
  shownLines(lines).map((line) => line.map(({ label, value }) => label + value).join(' '))
const cellsOf = (rows: ContrastRow[], name: string) => rows.find(({ label }) => label === name)!.cells!

it('hides tabs without content for an owner’s home, and shows nothing for an unknown kind', () => {
  expect(
    layoutOf(listing('住宅', '出售'))
      .tabs.map(({ name }) => name)
      .join(),
  ).toBe('周边配套,看房动态,小区详情,小区点评,推荐房源')
  expect(layoutOf(listing('写字楼', '出租')).sections.join()).toBe('detail,desc,periphery,look,housing,store,recommend')
  expect(layoutOf(listing('厂房', '出租'))).toEqual({ sections: [], tabs: [] })
})

it.each([
  ['商铺', '出租', '套内面积：暂无数据|楼层：- 装修：-|类型：-|停车位：-'],
  ['商铺', '出售', '套内面积：暂无数据|楼层：- 装修：-|类型：-|首付：暂无数据|挂牌：-'],
  ['写字楼', '出租', '套内面积：暂无数据|楼层：-|工位数量：- 隔间数量：-|会议室数量：0'],
  ['写字楼', '出售', '套内面积：暂无数据|楼层：-|工位数量：-|首付：暂无数据|挂牌：-'],
])('describes a bare %s %s', (LRLX, JYLX, lines) => {
  expect(written(descriptionFacts(premises(LRLX, JYLX, { HYSSL: '0' }), ask)).join('|')).toBe(lines)
})

it('leaves out missing facts', () => {
  const head = written(headlineFacts(listing('住宅', '出售', { SJ: 300, XXDZ: '1-10' }), ask))
  expect(head.join('|')).toBe(
    '小区：|单价：-|楼层：-（共-层）|套内：暂无数据|朝向：|装修：|首付：暂无数据|挂牌：|房源编码：-',
  )
  expect(written(rentFacts(listing('住宅', '出租')))).toEqual(['租金：-元/月'])
  expect(written(rentFacts(premises('商铺', '出租', {}, { ZDZQ: 12, ZXMZQ: 30 })))).toEqual([
    '租金：-元/月',
    '装修免租期：30',
  ])
})

const place = { id: 9, LPMC: '湖滨里', SSCQ: '福建省-厦门市-思明区', SSSQ: '湖滨', KFQY: '鹭澜置业' }
const room_building = [{ LDMC: '2号楼', JCND: '2012', SFYDT: '是', JZJG: '钢结构', JYQS: '商品房', TJYT: '普通住宅' }]
const size = { MJ: 87.5, HX: '3室2厅1卫', CX: '南', ZX: '精装修', ZLC: 18, XXDZ: '1-15-1501' }
const entry = { created_at: '2026-12-31 22:55:15', YFYM: '3502', mechanism: { id: 1 }, room: place, room_building }
const home = (JYLX: string, more: object = {}) =>
  listing('住宅', JYLX, { SJ: 350, ZJ: 4200, ...size, ...entry, ...more })
const terms = { YJ: 11000, JZPL: 3, ZRFQK: '无转让费', ZDZQ: 12, ZCZQ: 60, ZXMZQ: '30天' }
const prices = { SJ_price: 585, ZJ_price: 5500, DJ_price: 68023.26, MJ: 86 }
const layout = { XXDZ: '1-1-101', ZLC: 4, ZXQK: '精装修', GG: '面宽6米', TCWLX: '车位可租', JJQK: '包含' }
const shop = { ...prices, ...layout, YT: '餐饮', HY: '零售', WYZT: '临街店铺', XYZLSJ: '无租约', KFZCGS: '0' }
const figures = (one: Listing) =>
  headlineFigures(one)
    .map(({ caption, parts }) => caption + parts.flat().join(''))
    .join(' ')

it.each([
  [home('出售'), '售价350万 房型3室2厅1卫 建筑面积87.5㎡'],
  [home('出租'), '租金4200元/月 房型3室2厅1卫 建筑面积87.5㎡ 楼层高/18层'],
  [premises('商铺', '出售', shop), '售价585万元 单价68023.26元/m² 面积86㎡'],
  [premises('商铺', '出租', shop), '月租金5500元/月 日租金2.13元/m²/天 面积86㎡'],
])('puts the main figures of %o first', (one, text) => expect(figures(one)).toBe(text))

it('shows each fact of a home or a shop at its label', () => {
  expect(written(headlineFacts(home('出售'), ask)).join('|')).toBe(
    '小区：湖滨里|思明区-湖滨|单价：40000元/m²|楼层：高（共18层）|套内：暂无数据|朝向：南 电梯：是|年代：2012 楼型：钢结构|' +
      '权属：商品房 用途：普通住宅|装修：精装修|首付：暂无数据|挂牌：2026.12.31|房源编码：3502',
  )
  const info = { DYQK: '无抵押', HKQK: '可迁出', SFMN: '房本日期2012-05-28' }
  expect(written(descriptionFacts(home('出售', { info }), ask)).join('|')).toBe(
    '抵押情况：无抵押|户口名额：可迁出|房屋年限：满五年',
  )
  expect(written(descriptionFacts(home('出租'), ask)).join('|')).toBe(
    '建筑面积：87.5m² 房型：3室2厅1卫|朝向：南 年代：2012年|装修：精装修 电梯：是',
  )
  const rent = { YJ: 4300, FKFS: '押一付三', ZQYQ: '半年起租' }
  expect(written(rentFacts(home('出租', { rent }))).join('|')).toBe(
    '租金：4200元/月|押金：4300元|付款：押一付三|租期：半年起租|中介服务费：需咨询',
  )
  expect(written(rentFacts(premises('商铺', '出租', shop, terms))).join('|')).toBe(
    '租金：5500元/月|押金：11000元|付款：3个月支付一次租金|转让费：无转让费|租期：12~60个月 装修免租期：30天',
  )
  expect(written(descriptionFacts(premises('商铺', '出售', shop), ask)).join('|')).toBe(
    '建筑面积：86m²|套内面积：暂无数据|规格：面宽6米 行业：零售|楼层：低 装修：精装修|类型：临街店铺|状态：无租约 停车位：车位可租|' +
      '家具：包含 注册：可注册公司|首付：暂无数据|挂牌：-',
  )
})

it('shows the lease terms and trades of a shop among its details', () => {
  const form = getFormData(
    premises('商铺', '出租', { YT: '餐饮、零售,批发', KFZCGS: '0' }, { YJ: 9000, ZDZQ: 12, JZPL: 0 }),
  )
  expect(form).toMatchObject({ YT: ['餐饮', '零售', '批发'], KFZCGS: '可注册' })
  expect(
    detailFields(form)
      .map(({ label }) => label)
      .join(),
  ).toBe('小区,租金,面积,可否注册公司,业态,装修情况,押金,最短租期,挂牌时间')
})

it('lists the other facts of a home at their labels', () => {
  const info = { TNMJ: 70, ZXQK: '豪装', FWYT: '别墅', SFMN: '房本日期2012-05-28', YWCW: '有车位', XQME: '有名额' }
  const rent = { FKFS: '押一付三', ZQYQ: '半年起租', ZKYQ: '上班族', JJ: '双人床', JD: '冰箱', FWSS: '宽带、天然气' }
  const facts = (one: Listing) => {
    const form = getFormData(one)
    return detailFields(form).map(({ label, name, suffix = '' }) => `${label}${form[name!]}${suffix}`)
  }
  expect(facts(home('出售', { info, with_room: 9 })).join('|')).toBe(
    '小区9|售价350万元|单价40000元/平|面积87.5㎡|朝向南|户型3室2厅1卫|装修精装修|有无车位有车位|学区名额有名额|套内面积70㎡|' +
      '是否满N房本日期2012-05-28|房屋用途别墅|是否有电梯是|年代2012|挂牌时间2026-12-31 22:55:15|房源编码3502',
  )
  expect(facts(home('出租', { rent, with_room: 9 })).join('|')).toBe(
    '小区9|租金4200元/月|付款方式押一付三|面积87.5㎡|朝向南|户型3室2厅1卫|装修精装修|房屋设施宽带,天然气|家具双人床|家电冰箱|' +
      '是否有电梯是|年代2012|租客要求上班族|租期要求半年起租|挂牌时间2026-12-31 22:55:15|房源编码3502',
  )
})

it('compares only sales of the same kind, each with its own building', () => {
  const room = { building: [{ DYH: 1, SFYDT: '否' }] }
  const sale = listing('住宅', '出售', { XXDZ: '1-5', room })
  const rows = listingRows([{ ...sale, room_building: [{ LDMC: '2号楼', SFYDT: '是' }] }, sale])
  expect(cellsOf(rows, '电梯')).toEqual([{ text: '是' }, { text: '否' }])
  expect(listingRows([sale, listing('商铺', '出售')])).toEqual([])
  expect(listingRows([listing('住宅', '出租'), listing('住宅', '出租')])).toEqual([])
  const shops = listingRows([premises('商铺', '出售', { KFZCGS: '0' }), premises('商铺', '出售', {})])
  expect(cellsOf(shops, '可否注册公司')).toEqual([{ text: '可注册' }, { text: '' }])
})

it('puts the facts of both homes, shops or projects next to each other', () => {
  const info = { TNMJ: 70, ZXQK: '豪装', FWYT: '别墅' }
  const plot = { LHL: 30, JJMJ: 62000, ZDMJ: 31000 }
  const texts = (rows: ContrastRow[]) =>
    rows.flatMap(({ label, cells }) =>
      cells
        ? `${label} ${cells.map((cell) => cell.text ?? cell.picture ?? cell.entries?.flat().join()).join(' / ')}`
        : [],
    )
  const other = {
    name: '海湾',
    SJ: 700,
    MJ: 100,
    HX: '4室2厅2卫',
    XXDZ: '1-1-101',
    CX: '北',
    room: {},
    room_building: [],
  }
  const homes = [
    home('出售', { name: '湖滨', HXT: 'a.svg|-=-|b.svg', info, room: { ...place, info: plot } }),
    home('出售', other),
  ]
  expect(texts(listingRows(homes))).toEqual([
    '房源 湖滨 / 海湾',
    '总售价 350万元 / 700万元',
    '单价 40000元/平 / 70000元/平',
    '户型图 a.svg / ',
    '户型 3室2厅1卫 / 4室2厅2卫',
    '产权面积 87.5 / 100',
    '套内面积 70 / ',
    '楼层 高层 共(18层) / 低层 共(18层)',
    '朝向 南 / 北',
    '装修 豪装 / ',
    '电梯 是 / ',
    '房屋用途 别墅 / ',
    '房本年限  / ',
    '挂牌时间 2026-12-31 22:55:15 / 2026-12-31 22:55:15',
    '开发商 鹭澜置业 / ',
    '建造年代 2012年 / ',
    '区域商圈 思明区-湖滨 / ',
    '绿化率 30% / ',
    '容积率 2 / ',
  ])
  const shops = [premises('商铺', '出售', shop), premises('商铺', '出售', { SJ_price: 90, TCWLX: '无车位' })]
  expect(texts(listingRows(shops))).toEqual(
    expect.arrayContaining(['总售价 585万元 / 90万元', '面积 86 / ', '业态 餐饮 / ', '停车位类型 车位可租 / 无车位']),
  )
  const service = { WYF: 1.8, WYGS: '安里', XMPT: '["会所"]' }
  const project: Project = {
    id: 1,
    LPMC: '澜悦湾',
    DJ: 56800,
    KFS: '鹭澜置业',
    SSCQ: place.SSCQ,
    SSSQ: '五缘湾',
    house_type: [{ HX: '', HXMC: '2-1-1', MJ: 68, CKZJ: 386 }],
    info: { ...plot, ZJZMJ: 62000, LDSL: 8, ZHS: 640, GHCW: 576, CWPB: '1:0.9', ...service },
  }
  expect(texts(projectRows([{ id: 2, LPMC: '青禾里', DJ: 27600 }, project]))).toEqual([
    '房源 青禾里 / 澜悦湾',
    '均价 27600元/m² / 56800元/m²',
    '总价(户型)  / 2室1厅1卫,建面68m²,约386万/套',
    '开发商  / 鹭澜置业',
    '区域  / 思明区-五缘湾',
    '占地面积  / 31000m²',
    '建筑面积  / 62000m²',
    '绿化率  / 30%',
    '容积率  / 2',
    '楼栋数量  / 8',
    '总户数  / 640',
    '规划车位  / 576',
    '车位配比  / 1:0.9',
    '项目配套  / 会所',
    '物业费  / 1.8元',
    '物业公司  / 安里',
    '在售楼栋  / ',
  ])
})

it('gives building 1 its own structure, not that of building 11', () => {
  const project: Project = {
    id: 1,
    LPMC: '澜悦湾',
    sell: [
      { XSZT: '在售', BDLD: '1', ZXKPSJ: '2024-03-05' },
      { XSZT: '待售', BDLD: '2' },
    ],
    installment: [
      { LDH: '11,12', JZJG: '钢结构' },
      { LDH: '1号楼、2号楼', JZJG: '框架结构' },
    ],
  }
  const [cell] = cellsOf(projectRows([project, { id: 2, LPMC: '' }]), '在售楼栋')
  expect(cell!.entries!.map((lines) => lines.filter(Boolean))).toEqual([['1号楼', '框架结构', '2024.03.05开盘']])
})
