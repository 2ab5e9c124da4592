/*
 * Builds the menu tables behind the filter bars of the listing pools, the customer pools and an
 * agency's dictionary page. Menus and groups that several tabs need are created once as constants
 * and then placed in each table, so changing one constant changes all the tabs that use it. The
 * tables are built while the module loads, so a constant has to stand above the first table that
 * uses it. The order inside a table matters too, since a `Selection` reports choices by position.
 */
import {
  customerOrder,
  dictionaryOrder,
  listingOrder,
  type CustomerOrder,
  type DictionaryOrder,
  type ListingOrder,
} from '@/model/sortOrders'
import { deepFreeze } from '../copy'
import { labels } from '../labels'
import type { MenuTable } from '../types'
import { coded, group, hierarchy, interval, type Options, region, sheet } from './build'
import { areaRanges, priceRanges, rentRanges, type Ranges } from './ranges'

/**
 * Turns named ranges into options. `top` replaces a maximum of null, so [x, null] becomes [x,
 * top]; with a `top` of null the end stays open. Because of `??`, a maximum of 0 would be kept.
 */
const pairs = (ranges: Ranges, top: number | null): Options =>
  Object.entries(ranges).map(([name, [min, max]]) => ({ name, value: [min, max ?? top] }))

/**
 * 5, 6 and 7 are the same listing codes that `status.ts` labels 已上架, 已下架 and 已成交.
 */
const status = hierarchy('状态', coded({ 全部: null, 上架: 5, 待审: 1, 下架: 6, 成交: 7 }))
/**
 * The same options under another heading, for the tabs that show the status as 类型.
 */
const statusAsType = { ...status, name: '类型' }
const areas = region('grade')
/**
 * 不限 has to stay first: `roomLease` cuts it off with `slice(1)` and puts an option with the text
 * 不限 as its value in its place.
 */
const roomCounts = coded({ 不限: null, '1室': 1, '2室': 2, '3室': 3, '4室': 4, '5室及以上': 5 })
const rooms = hierarchy('房型', roomCounts)
const sorts = hierarchy(
  '排序',
  coded<ListingOrder | null>({
    默认排序: null,
    最新发布: listingOrder.latest,
    总价由低到高: listingOrder.priceUp,
    总价由高到低: listingOrder.priceDown,
    单价由低到高: listingOrder.unitPriceUp,
    单价由高到低: listingOrder.unitPriceDown,
    面积由小到大: listingOrder.areaUp,
    面积由大到小: listingOrder.areaDown,
    房型由小到大: listingOrder.roomsUp,
    房型由大到小: listingOrder.roomsDown,
  }),
)
/**
 * Sorts by rent where `sorts` has total and unit prices. Positions differ as well: 面积由大到小 is at
 * index 5 here and at index 7 in `sorts`.
 */
const rentalSorts = hierarchy(
  '排序',
  coded<ListingOrder | null>({
    默认排序: null,
    最新发布: listingOrder.latest,
    最近距离: null,
    租金由低到高: listingOrder.rentUp,
    租金由高到低: listingOrder.rentDown,
    面积由大到小: listingOrder.areaDown,
    面积由小到大: listingOrder.areaUp,
  }),
)
/**
 * Has no default entry with null, so every choice here carries a real order, starting with 最新发布.
 */
const commercialSorts = hierarchy(
  '排序',
  coded<ListingOrder>({
    最新发布: listingOrder.latest,
    价格由低到高: listingOrder.priceUp,
    价格由高到低: listingOrder.priceDown,
    面积由小到大: listingOrder.areaUp,
    面积由大到小: listingOrder.areaDown,
  }),
)
/**
 * A range without a maximum gets the number 999999999999999 as its upper end, which is still below
 * the largest safe integer. 不限 is plain null, not a range.
 */
export const price = hierarchy('价格', [...coded({ 不限: null }), ...pairs(priceRanges, 999999999999999)])
export const rent = hierarchy('租金', [...coded({ 不限: null }), ...pairs(rentRanges, 9999999999)])
const useTypes = hierarchy('类型', coded({ 租商铺: 4, 买商铺: 5, 租写字楼: 6, 买写字楼: 7 }))

const floor = group('楼层', labels('地下室 一层 顶层'))
/**
 * Here 不限 is a range with two open ends, so every value in this group is a pair. Ranges without a
 * maximum keep null, unlike those of `price` and `rent`.
 */
const area = group('面积', [...coded({ 不限: [null, null] }), ...pairs(areaRanges, null)])
const propertyType = group('物业类型', labels('社区底商 临街店铺 档口摊位 综合商业体 写字楼 其他'))
const businessType = group('业态', labels('不限 餐饮 美容美发 儿童亲子 休闲娱乐 生活服务 零售 批发 宾馆住宿 汽车服务'))
/**
 * 不限 is the code 0 here, not null as in `age` or `furniture`, so a check for null doesn't
 * recognise it.
 */
const orientation = group('朝向', coded({ 不限: 0, 东: 1, 南: 2, 西: 3, 北: 4, 东南: 5, 西南: 6, 西北: 7, 东北: 8 }))
const parking = group('车位', labels('不限 有车位 无车位'))
const tags = group('标签', labels('不限购 满五年 满两年 地铁房 学区房 景观房 市中心 豪装房 临CBD'))
/**
 * The value is the number of years in the label, except that 20年以上 sends 21 to differ from 20年以内.
 */
const age = group(
  '房龄',
  coded({ 不限: null, '5年以内': 5, '10年以内': 10, '15年以内': 15, '20年以内': 20, '20年以上': 21 }),
)
const decoration = group('装修', labels('不限 毛坯 简装 精装 豪装'))
const use = group('用途', labels('普通住宅 商住两用 别墅 车位 其他'))
const occupancy = group('现状', labels('空置中 自住中 出租中'))
const leaseTerm = group('租期', labels('可月租 季租 半年租 年租 公寓'))
const furniture = group('家具情况', coded({ 不限: null, 包含: 'YES', 不包含: 'NO' }))
/**
 * 0 is a real choice (不可注册), so code that reads it mustn't treat a falsy value as no choice.
 */
const company = group('可否注册公司', coded({ 可注册: 1, 不可注册: 0 }))
const moveIn = group('入住时间', labels('立即入住 近7天内 近14天内 近30天内'))
const viewing = group('可看时间', coded({ 下班后可看: 1, 提前预约可看: 2, 只周末可看: 3 }))
/**
 * Sends the label as text, whereas the group 合作 of the customer pools sends 0 or 1.
 */
const cooperation = group('合作状态', labels('无合作 已合作'))

/** Tab "全部" of the listing pools. */
export const allData: MenuTable = deepFreeze([
  status,
  areas,
  rooms,
  sorts,
  sheet('更多', [
    interval(floor),
    interval(area),
    propertyType,
    businessType,
    orientation,
    parking,
    tags,
    age,
    decoration,
    use,
    occupancy,
    leaseTerm,
    furniture,
    company,
    moveIn,
    viewing,
    cooperation,
  ]),
])

/** Tab "买卖" of the listing pools. Its filter "楼龄" sends the chosen label. The filter "房龄" of other tabs sends a
 *  number. */
export const roomTrade: MenuTable = deepFreeze([
  status,
  areas,
  price,
  sorts,
  sheet('更多', [
    interval(floor),
    interval(area),
    rooms,
    orientation,
    parking,
    tags,
    group('楼龄', labels('不限 5年以内 10年以内 15年以内 20年以内 20年以上')),
    decoration,
    use,
    occupancy,
    viewing,
    cooperation,
  ]),
])

/** Tab "租赁". */
export const roomLease: MenuTable = deepFreeze([
  status,
  areas,
  rent,
  rentalSorts,
  sheet('更多', [
    floor,
    area,
    hierarchy('房型', [...labels('不限'), ...roomCounts.slice(1)]),
    orientation,
    parking,
    group('标签', labels('地铁房 学区房 景观房 市中心 豪装房 临CBD')),
    age,
    decoration,
    use,
    occupancy,
    leaseTerm,
    moveIn,
    viewing,
    cooperation,
  ]),
])

/**
 * Builds the sheet that the commercial and office tabs share. The groups passed in land right
 * after 物业类型; without arguments the sheet simply lacks them.
 */
const moreWith = (...trades: (typeof businessType)[]) =>
  sheet('更多', [
    interval(area),
    propertyType,
    ...trades,
    orientation,
    parking,
    decoration,
    furniture,
    company,
    cooperation,
  ])
const commercialMore = moreWith(businessType)
const officeMore = moreWith()

/** Tab "商办". */
export const shangbanLease: MenuTable = deepFreeze([
  statusAsType,
  { ...useTypes, name: '租商铺' },
  areas,
  rent,
  commercialSorts,
  commercialMore,
])

/**
 * The options of 类型 send their labels here, not the codes 4 to 7 of `useTypes`, and 商办新盘 is added
 * as a fifth.
 */
export const shangbanTrade: MenuTable = deepFreeze([
  statusAsType,
  hierarchy('类型', labels('租商铺 买商铺 租写字楼 买写字楼 商办新盘')),
  areas,
  price,
  commercialSorts,
  commercialMore,
])

export const officeBuildingLease: MenuTable = deepFreeze([status, useTypes, areas, rent, commercialSorts, officeMore])

export const officeBuildingTrade: MenuTable = deepFreeze([
  status,
  useTypes,
  region('hierarchy'),
  price,
  commercialSorts,
  officeMore,
])

/** The menus of the customer pools. */
export const filterCustomer: MenuTable = deepFreeze([
  hierarchy('意向', coded({ 不限: null, 三星: 3, 二星: 2, 一星: 1 })),
  hierarchy('进度', coded({ 不限: null, 已成交: 1, 未成交: 0 })),
  hierarchy(
    '排序',
    coded<CustomerOrder | null>({
      默认排序: null,
      按最近维护时间: customerOrder.lastTouched,
      按最远维护时间: customerOrder.firstTouched,
      按最近客户录入时间: customerOrder.lastAdded,
      按最远客户录入时间: customerOrder.firstAdded,
    }),
  ),
  sheet('更多', [
    group('客源分组', coded({ 优质客户: 1, 一般客户: 2, 其他客户: 3 })),
    group('合作', coded({ 无合作: 0, 合作: 1 })),
  ]),
])

/** The menus of an agency's page 楼盘字典, `pages/mi/properties/index`. */
export const propertiesList: MenuTable = deepFreeze([
  hierarchy('类型', coded({ 不限: null, 住宅: '住宅', 商铺: '商铺', 办公: '写字楼' })),
  areas,
  hierarchy(
    '排序',
    coded<DictionaryOrder>({
      单价从低到高: dictionaryOrder.unitPriceUp,
      单价从高到低: dictionaryOrder.unitPriceDown,
      租金从低到高: dictionaryOrder.rentUp,
      租金从高到低: dictionaryOrder.rentDown,
    }),
  ),
])
