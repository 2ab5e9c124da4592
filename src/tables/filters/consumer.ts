/*
 * Builds the menus and fixed filter bars of the lists for buyers and tenants, and the menus from
 * which `commercial.ts` composes its bars. Ranges and codes become options, options become menus
 * or groups, and groups are gathered in sheets. The name given last to a menu or group is the
 * request parameter under which `consumerQuery` sends the chosen value, and null means that
 * nothing is sent. Several bars share the same menu objects, so a bar must be copied before
 * options are marked or filled in.
 */
import { listingOrder, newHomeOrder, type ListingOrder, type NewHomeOrder } from '@/model/sortOrders'
import { deepFreeze } from '../copy'
import type { MenuTable } from '../types'
import { coded, group, hierarchy, type Options, region, sheet, withNone } from './build'
import { areaRanges, priceRanges, rentRanges, type Ranges } from './ranges'

/** Ranges as texts such as "100_150". */
const texts = (ranges: Ranges, top: number): Options => [
  ...coded({ 不限: null }),
  ...Object.entries(ranges).map(([name, [min, max]]) => ({ name, value: `${min}_${max ?? top}` })),
]

/**
 * A range without an upper end gets `top` as its end, because `queryValue` drops a range that
 * lacks one. "50000元/月以上" is sent as "50000_999999999".
 */
export const rentMenu = hierarchy('租金', texts(rentRanges, 999999999), 'rent_price')
export const priceMenu = hierarchy('价格', texts(priceRanges, 999999999), 'room_price')
export const areaMenu = hierarchy('面积', texts(areaRanges, 99999999), 'room_area')
/**
 * In a group, "不限" must stay first: `consumerQuery` skips position 0, whatever its value.
 */
export const bedroomMenu = group(
  '房型',
  coded({ 不限: null, '1室': '1', '2室': '2', '3室': '3', '4室': '4', '5室及以上': '5' }),
  'bedroom',
)
export const directionMenu = group(
  '朝向',
  coded({ 不限: null, 东: '1', 南: '2', 西: '3', 北: '4', 东南: '5', 西南: '6', 西北: '7', 东北: '8' }),
  'direction',
)
export const fitoutMenu = group('装修', coded({ 不限: null, 毛坯: '1', 简装: '2', 精装: '3', 豪装: '4' }), 'fit_out')
export const floorMenuType = group(
  '楼层',
  coded({ 不限: null, 低: '1', 中低: '2', 中: '3', 中高: '4', 高: '5' }),
  'floor',
)

export const findHouseMenuType = hierarchy(
  '类型',
  coded({ 全部: null, 新房: '2', 二手: '1', 租房: '3', 租商铺: '4', 买商铺: '5', 租写字楼: '6', 买写字楼: '7' }),
  'sort_room_use_type',
)
/**
 * The position of an option selects the row of `byType` in `commercial.ts`, so both must change
 * together. "买写字楼" has position 4 and gets the fifth row.
 */
export const businessMenuType = hierarchy(
  '类型',
  coded({ 全部: null, 租商铺: '4', 买商铺: '5', 租写字楼: '6', 买写字楼: '7' }),
  'sort_room_use_type',
)
export const businessMenuArea = region('hierarchy', 'region')

const { latest, priceUp, priceDown, unitPriceUp, unitPriceDown, areaUp, areaDown, nearest, rentUp, rentDown } =
  listingOrder
/**
 * The orders in `own` stand between the newest first and the two by area, since the spread keeps
 * their written order. Codes become strings here, so "面积由小到大" is sent as "6".
 */
const sorts = (own: Record<string, ListingOrder>) => {
  const orders = { 最新发布: latest, ...own, 面积由小到大: areaUp, 面积由大到小: areaDown }
  const options = Object.entries(orders).map(([name, code]) => ({ name, value: String(code) }))
  return hierarchy('排序', [...coded({ 默认排序: null }), ...options], 'sort_type')
}
const rentSorts = { 租金由低到高: rentUp, 租金由高到低: rentDown }

export const businessMenuSort = sorts({})
export const businessSellMenuSort = sorts({ 价格由低到高: priceUp, 价格由高到低: priceDown })
export const businessRentMenuSort = sorts(rentSorts)

const propertyType = group(
  '物业类型',
  coded({ 不限: null, 社区底商: '1', 临街店铺: '2', 档口摊位: '3', 综合商业体: '4', 写字楼: '5', 其他: '6' }),
  'property_type',
)
const businessType = group(
  '业态',
  withNone('不限', '餐饮 美容美发 儿童亲子 休闲娱乐 生活服务 零售 批发 宾馆住宿 汽车服务'),
  'business_type',
)
const parking = group('车位', coded({ 不限: null, 有车位: '1', 无车位: '2' }), 'parking_space')
const furniture = group('家具情况', coded({ 不限: null, 包含: '1', 不包含: '2' }), 'furniture')
const company = group('可否注册公司', coded({ 不限: null, 可注册: '1', 不可注册: '2' }), 'can_register_company')
/**
 * "不限" has a text as its value, yet it is not sent, because it is the first option of its group.
 */
const saleStatus = group('状态', coded({ 不限: '不限', 在售: '在售', 待售: '待售', 尾盘: '尾盘' }), 'status')

/**
 * `trades` is a list so that a sheet can do without that group. The later groups then move up:
 * "朝向" has position 3 with "业态" and 2 without. `changingFilter` compares groups by content, so a
 * chosen "朝向" survives the move.
 */
const businessMore = (trades: (typeof businessType)[], last: typeof furniture) =>
  sheet('更多', [areaMenu, propertyType, ...trades, directionMenu, parking, fitoutMenu, last, company])

export const businessMenuMore = businessMore([businessType], furniture)
/** The sheet "更多" for offices. */
export const businessMenuMoreNo = businessMore([], furniture)
/** The sheet "更多" once the user has set a filter, but not the filter "类型". */
export const businessMenuMoreNew = businessMore([businessType], saleStatus)

export const findHouseMenuList: MenuTable = deepFreeze([
  businessMenuArea,
  findHouseMenuType,
  areaMenu,
  sheet('更多', [directionMenu, floorMenuType, fitoutMenu]),
])

/**
 * New homes have their own sort codes and the parameter `sort`. The codes stay numbers, so
 * "开盘时间倒序" is sent as 4.
 */
export const newHouseMenuList: MenuTable = deepFreeze([
  businessMenuArea,
  priceMenu,
  sheet('房型', [bedroomMenu, areaMenu]),
  sheet('更多', [
    group('类型', withNone('不限', '住宅 商业 写字楼'), 'project_type'),
    group('状态', withNone('不限', '待售 在售 尾盘'), 'sale_status'),
    fitoutMenu,
    group(
      '特色',
      withNone(
        '全部',
        '地铁沿线 交通便利 公园社区 文化学区 临山临水 CBD社区 运动社区 高端社区 高性价比 现房发售 红盘头盘',
      ),
      'tag',
    ),
  ]),
  hierarchy(
    '排序',
    coded<NewHomeOrder | null>({
      不限: null,
      单价由低到高: newHomeOrder.unitPriceUp,
      单价由高到低: newHomeOrder.unitPriceDown,
      开盘时间顺序: newHomeOrder.openingUp,
      开盘时间倒序: newHomeOrder.openingDown,
    }),
    'sort',
  ),
])

export const secondHouseMenuList: MenuTable = deepFreeze([
  businessMenuArea,
  priceMenu,
  sheet('房型', [bedroomMenu, areaMenu, directionMenu]),
  sheet('更多', [
    group('特色', withNone('不限', '满两年 满五年 48H新上 随时看房 近期降价'), 'tag'),
    group(
      '卫生间',
      coded({ 不限: null, '1卫': '1', '2卫': '2', '3卫': '3', '4卫': '4', '5卫': '5', '5卫以上': '6' }),
      'toilet',
    ),
    floorMenuType,
    fitoutMenu,
    group('用途', withNone('不限', '普通住宅 商住两用 别墅 车位 其他'), 'room_use_type'),
    group('电梯', coded({ 不限: null, 有电梯: '1', 无电梯: '2' }), 'elevator'),
  ]),
  sorts({
    总价由低到高: priceUp,
    总价由高到低: priceDown,
    单价由低到高: unitPriceUp,
    单价由高到低: unitPriceDown,
  }),
])

export const rentalHouseMenuList: MenuTable = deepFreeze([
  businessMenuArea,
  sheet('房型', [bedroomMenu, areaMenu, directionMenu]),
  rentMenu,
  sheet('更多', [
    group('特色', withNone('不限', '近地铁 押一付一 公寓 随时看房 可月付'), 'tag'),
    floorMenuType,
    fitoutMenu,
    group('租期', coded({ 不限: null, 可月租: '1', 季租: '2', 半年租: '3', 年租: '4', 公寓: '5' }), 'tenancy'),
    group('入住时间', coded({ 不限: null, 立即入住: '1', 近7天内: '2', 近14天内: '3', 近30天内: '4' }), 'checkInTime'),
  ]),
  sorts({ 最近距离: nearest, ...rentSorts }),
])
