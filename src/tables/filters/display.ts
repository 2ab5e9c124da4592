/*
 * Holds the menus of the fixed filter bars, found by a numeric label, and those of one page with
 * coded options. Compact texts and records are turned into options by `tree`, `single` and `tags`,
 * and the results are frozen because bars share menus. In the bars found by label, an option
 * usually has its own text as its value. `dropDownTable` hands out the shared table itself, so a
 * caller that marks options needs a copy.
 */
import { deepFreeze } from '../copy'
import { labels } from '../labels'
import type { DeepReadonly, FilterMenu, MenuTable } from '../types'
import { coded, group, hierarchy, type Options, sheet } from './build'

type Menu = DeepReadonly<FilterMenu>
/**
 * A string lists the labels of the last level, separated by spaces. A record adds a level above.
 * Its names keep their written order, except that a name such as "5" would move to the front, as
 * integer keys do in JavaScript.
 */
interface Branches {
  [name: string]: string | Branches
}

/** Makes options. The names in a record open what stands below them. */
const tree = (branches: string | Branches): Options =>
  typeof branches === 'string'
    ? labels(branches)
    : Object.entries(branches).map(([name, under]) => ({ name, value: name, submenu: tree(under) }))

/**
 * The depth of `branches` decides the number of columns. A string gives one column. In `cities`,
 * the path 厦门, 地铁, 2号线 needs three.
 */
const columns = (name: string, branches: string | Branches): Menu =>
  deepFreeze({ name, type: 'hierarchy-column', submenu: tree(branches) })
/**
 * Each option gets an empty submenu, so it opens nothing further. The spread builds new options
 * instead of changing those from `labels`.
 */
const single = (name: string, text: string): Menu =>
  hierarchy(
    name,
    labels(text).map((option) => ({ ...option, submenu: [] })),
  )
/**
 * Copies the menu instead of changing its type in place, since it may be frozen. `query.ts` finds
 * a sheet by the type "radio", so it doesn't read the groups of a menu with the type "filter".
 */
const asFilter = (menu: Menu): Menu => deepFreeze({ ...menu, type: 'filter' })
/**
 * `tags` is defined below, which works because it is looked up only when `filter` is called. The
 * first call must therefore stay below `tags`.
 */
const filter = (name: string, groups: Record<string, string>): Menu => asFilter(tags(name, groups))
const tags = (name: string, groups: Record<string, string>): Menu =>
  sheet(
    name,
    Object.entries(groups).map(([title, text]) => group(title, labels(text))),
  )

/**
 * Shared by `secondHand`, `lease` and `feeds`, so a change here shows in all three.
 */
const districts = columns('区域', {
  全部分类: '全部分类',
  思明区: '不限 厦港街道 中华街道 滨海街道 鹭江街道',
  海沧区: '不限',
  湖里区: '不限',
  集美区: '不限',
  同安区: '不限',
  翔安区: '不限',
})
const layout = filter('户型', {
  居室选择: '一室 二室 三室 四室 五室及以上',
  户型特色: '全南户型 南北通透 卧室带卫 全明格局 明厨明卫 开放厨房 带露台',
})
const details = filter('筛选', {
  装修: '精装修 普通装修 毛坯房',
  用途: '普通住宅 商业类 别墅 车位 其他',
  电梯: '有电梯 无电梯',
  建筑面积: '50m²以下 50-70m² 70-90m² 90-120m² 120-150m² 150-200m² 200m²以上',
  房源特色: '满两年 满五年 近地铁 停车位 随时看房',
  朝向: '南北 朝东 朝南 朝西 朝北',
  楼层: '低楼层 中楼层 高楼层',
})

const secondHand = [
  districts,
  filter('价格', {
    租金筛选: '80万以下 80-100万 100-120万 120-150万 150-200万 200-250万 250-300万 300-400万 400-500万 500万以上',
  }),
  layout,
  details,
]

/**
 * Differs from `secondHand` only in the second menu, which offers rents instead of prices.
 */
const lease = [
  districts,
  filter('租金', { 租金筛选: '≤1000 1000-1500 1500-2000 2000-2500 2500-3000 3000-4000 4000-5000 ≥5000' }),
  layout,
  details,
]

/**
 * Serves two labels, `estates` and `moreEstates`. In the first menu "区域" opens two further
 * columns, but "附近" only one. Names such as "半山" recur under several districts, so such a value
 * identifies a place only together with its path.
 */
const estates = [
  columns('区域', {
    区域: {
      不限: '不限',
      西湖: '不限 翠苑 古荡 黄龙 湖墅 嘉绿 九莲 良渚 留下 清波 三墩 申花 文教',
      钱塘区: '不限 大江东 大学城北 高教园区东',
      临平区: '不限 半山 崇贤 丁桥',
      下城: '不限 半山 长庆 朝晖',
      拱墅: '不限 半山 长庆 朝晖',
      上城: '不限 半山 采荷 潮鸣',
      滨江: '不限 奥体 白马湖 滨江区政府',
      余杭: '不限 崇贤 翡翠城 勾庄',
      萧山: '不限 奥体 白马湖 大江东',
      桐庐: '不限 桐庐',
    },
    附近: '不限 1km 1.5km 2km',
  }),
  filter('价格', { 租金筛选: '不限 1万以下 1-1.5万 1.5-2万 2-2.5万 2.5-3万 3万以上' }),
  single('附近', '附近 塔楼 板楼 塔板结合 其他'),
  single('楼龄', '不限 5年以内 10年以内 15年以内 20年以内 20年以上'),
  single('排序', '默认排序 均价从低到高 均价从高到底'),
]

const customers = [
  columns('意向', '不限 三星 二星 一星 暂不关注'),
  columns('未成交', '不限 已成交 未成交'),
  filter('更多', {
    业务偏好: '不限 潜在新房客',
    客源标签: '不限 好客',
    系统标签: '不限 偏好VR带看 即将逾期 即将掉落 接收人带看',
    客源分组: '不限 西雅图',
    推荐状态: '无推荐状态 我推荐的客户 我接受的推荐',
    合作状态: '无合作 我发起-待处理',
  }),
  single('排序', '默认排序 按客源评分从高到低 按客源评分从低到高 按最近维护时间 按最远维护时间 按最近客户录入时间'),
]

const allotment = [
  columns('总价', '不限 100万以下 100-150万 150-200万 200-250万 250-300万 300-500万'),
  columns('房型', '不限 1室 2室 3室 4室 5室 5室以上'),
  single('排序', '默认排序 单价由低到高 单价由高到低 总价由低到高 总价由高到低 居室由小到大 居室由大到小'),
  single('更多', '好赞好房 必看好房 48小时上新 近7天降价 带看热门'),
]

const cities = [
  columns('区域', {
    不限: { 不限: '不限' },
    厦门: {
      不限: '不限',
      区域: '不限 思明 湖里 翔安 同安 集美 海沧',
      地铁: '不限 2号线 3号线 1号线',
      附近: '不限 1km 3km',
    },
    长沙: {
      不限: '不限',
      区域: '不限 天心 宁乡 岳麓 开福 望城 浏阳',
      地铁: '不限 2号线 3号线 1号线',
      环线: '不限 1km 3km',
      附近: '不限 1km 3km',
    },
    福州: {
      不限: '不限',
      区域: '不限 永泰县 长乐区 罗源县 闽侯县 平潭县 连江县',
      地铁: '不限 1号线 2号线 5号线 6号线',
      附近: '不限 1km 3km',
    },
    惠州: {
      不限: '不限',
      区域: '不限 仲恺高新技术产业开发区 博罗 大亚湾 惠东 惠城 惠阳',
      附近: '不限 1km 3km',
    },
  }),
  tags('价格', { '': '30万以下 30-40万 40-60万 60-80万 80-100万 100-120万 120-150万 150-200万 200万以上' }),
  filter('居室', { 居室: '1居 2居 3居 4居 5居 5居+' }),
  single('排序', '默认排序 高带看量有限 高商机量优先 高总价优先 低总价优先 高单价优先 低单价优先'),
]

/**
 * "4居" stands in both groups of "居室", so a choice needs its group to be clear.
 */
const rentals = [
  columns('区域', '全部房源 角色房源'),
  filter('居室', {
    居室: '1居 2居 3居 4居 5居 5居+',
    合租: '不限 2室 3居 4居 5居+',
  }),
  tags('租金', {
    '价格区间（元/月）':
      '不限 3000元以下 3000-4000元 4000-5000元 5000-6000元 6000-7000元 7000-8000元 8000-10000元 10000元以上',
  }),
  single(
    '排序',
    '默认排序 租金从低到高 租金从高到低 居室从小到大 居室从大到小 面积从小到大 面积从大到小 楼层由低到高 楼层由高到低 带看量从低到高 带看量从高到低 挂牌从低到高 挂牌从高到低',
  ),
]

const commercial = [
  columns('租商铺', '租商铺 买商铺 租写字楼 买写字楼'),
  columns('月租', '不限 0-5千元/月 5千-1万元/月 1-2万元/月 2-5万元/月 5-10万元/月 大于10万元/月'),
  columns('面积', '不限 小于100m² 100-300m² 300-500m² 500-1000m² 1000-5000m² 大于5000m²'),
  columns('房源', '不限 角色房源 非角色房源 共享池'),
  columns('行政区', '不限 思明区 湖里区 海沧区 集美区 翔安区 同安区'),
]

const feeds = [
  districts,
  filter('交易', { 交易: '买卖 租赁' }),
  filter('产品', {
    产品: '新房 二手 租赁 商铺 办公',
    面积: '不限 ≤80m² 80-120m² 120-144m² 144-180m² 180-300m² 300-500m² 500-1000m² ≥1000m²',
  }),
  filter('更多', {
    朝向: '不限 东 南 西 北',
    楼层: '不限 低 中 高',
    装修: '不限 精装 简装 毛坯',
    用途: '不限 住宅 别墅 商铺 写字楼 车位 其它',
    楼龄: '不限 ≤5年 ≤10年 ≤15年',
  }),
]

/** The `label` of a fixed filter bar. */
export const filterBar = {
  secondHand: 0,
  lease: 1,
  estates: 2,
  moreEstates: 3,
  customers: 4,
  allotment: 5,
  cities: 6,
  rentals: 7,
  commercial: 8,
  feeds: 9,
} as const

/**
 * The type accepts any number as a key, so the compiler doesn't notice a label of `filterBar` that
 * has no entry here. Such a label would show an empty bar.
 */
const tables: Readonly<Record<number, MenuTable>> = deepFreeze({
  [filterBar.secondHand]: secondHand,
  [filterBar.lease]: lease,
  [filterBar.estates]: estates,
  [filterBar.moreEstates]: estates,
  [filterBar.customers]: customers,
  [filterBar.allotment]: allotment,
  [filterBar.cities]: cities,
  [filterBar.rentals]: rentals,
  [filterBar.commercial]: commercial,
  [filterBar.feeds]: feeds,
})

/**
 * Labels outside the table, such as -1 or 10, give an empty bar instead of undefined.
 */
export const dropDownTable = (label: number): MenuTable => tables[label] ?? []

/**
 * Puts all options into one group and gives each a code as its value: "40-60m²" has the value
 * "area_1".
 */
const codedTags = (name: string, values: Record<string, string>): Menu => sheet(name, [group('', coded(values))])

/** The menus of the page 楼盘字典, `pages/house/floorDict/floorDict`. */
export const floorDictMenus: MenuTable = deepFreeze([
  hierarchy('类型', coded({ 综合: 'type_all', 提交: 'type_1', 上架: 'type_2', 待审: 'type_3', 下架: 'type_4' })),
  hierarchy(
    '区域',
    coded({
      全部: 'address_all',
      厦门: 'address_1',
      泉州: 'address_2',
      龙岩: 'address_3',
      福州: 'address_4',
      江西: 'address_5',
      南昌: 'address_6',
    }),
  ),
  asFilter(
    codedTags('面积', {
      '<=40m²': 'area_0',
      '40-60m²': 'area_1',
      '60-80m²': 'area_2',
      '80-100m²': 'area_3',
      '100-120m²': 'area_4',
      '>=120m²': 'area_5',
    }),
  ),
  asFilter(
    codedTags('楼龄', {
      '5年以内': 'building_1',
      '10年以内': 'building_2',
      '15年以内': 'building_3',
      '20年以内': 'building_4',
    }),
  ),
  codedTags('均价', {
    不限: 'money_1',
    '<=1000': 'money_2',
    '1000-1500': 'money_3',
    '1500-2000': 'money_4',
    '2000-3000': 'money_5',
    '3000-4500': 'money_6',
    '>=4500': 'money_7',
  }),
  hierarchy(
    '排序',
    coded({
      综合排序: 'sort_1',
      最新发布: 'sort_2',
      最近距离: 'sort_3',
      '价格（从高到底）': 'sort_4',
      '价格（从低到高）': 'sort_5',
      '面积（从大到小）': 'sort_6',
      '面积（从小到到）': 'sort_7',
    }),
  ),
])
