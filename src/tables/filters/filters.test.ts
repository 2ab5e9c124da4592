/*
 * Plays a user's choices on a simulated filter bar and compares the queries that result. `openBar`
 * keeps the menus and the reported positions, and its methods change them and return the selection
 * that a query function takes. For bars with changing menus, the tests hand the new menus back to
 * the bar after each choice, because the next step depends on them. The expected values also tie
 * the positions in `query.ts` to the order of the menus in `workbench.ts`.
 */
import { describe, expect, it } from 'vitest'
import { copyTable } from '../copy'
import { areaList } from '../regions/areaTree'
import type { FilterMenu, FilterOption, GroupResult, MenuTable, OptionGroup, Selection } from '../types'
import { businessMenuList, commercialFilter } from './commercial'
import { findHouseMenuList, newHouseMenuList, rentalHouseMenuList, secondHouseMenuList } from './consumer'
import { officeFilter } from './office'
import { consumerQuery, customerPoolQuery, propertiesQuery, listingPoolQuery, type PoolTab } from './query'
import { areaOptions, regionOptions } from './regionOptions'
import { allData, filterCustomer, propertiesList, roomLease, roomTrade, shangbanLease } from './workbench'

/** Stands for a filter bar. Each choice returns a selection, like the bar's `select` event. */
function openBar(table: MenuTable) {
  // A copy, because the tables are frozen and `pick` marks options in place. It also keeps the
  // marks of one test out of the next.
  let menus: FilterMenu[] = copyTable(table)
  let indexs: Selection['indexs'] = menus.map(() => [null])
  const menu = (name: string) => menus.findIndex((entry) => entry.name === name)
  // Hands out the bar's own menu objects. `changingFilter` can therefore return an unchanged menu
  // with its marks.
  const report = (): Selection => ({ indexs, vlaue: menus })

  return {
    menus: () => menus,
    // Replaces the menus but leaves `indexs` alone, so the bar can still report a position that
    // was chosen in a menu now gone.
    show: (next: FilterMenu[]) => (menus = next),
    fill: (name: string, options: FilterOption[]) => (menus[menu(name)].submenu = options),
    // Looks the option up by its label and fails if the menu lacks it, so a test can't pass on a
    // choice that the user wouldn't see.
    pick(name: string, label: string) {
      const options = menus[menu(name)].submenu as FilterOption[]
      expect(options.map((option) => option.name)).toContain(label)
      for (const option of options) option.isSubmenu = option.name === label
      // Reads the positions of all simple menus anew from their marks, not just the one picked. A
      // menu that was replaced has no marks and so falls back to null. Other menus keep their last
      // report.
      indexs = menus.map(({ type, submenu }, index) => {
        if (type !== 'hierarchy') return indexs[index]
        const chosen = (submenu as FilterOption[]).findIndex((option) => option.isSubmenu)
        // Position 0 is a real choice, so only a negative result means that nothing is chosen.
        return [chosen < 0 ? null : chosen]
      })
      return report()
    },
    // The whole path is one entry of the report, such as `[[0, 0, 0]]`, which `menuValue` follows
    // level by level.
    path(name: string, path: number[]) {
      indexs = indexs.with(menu(name), [path])
      return report()
    },
    // A string chooses an option by its label, and a pair sets the two ends of a range. Each call
    // replaces the whole report of the sheet, so choices of an earlier call are gone. The other
    // menus keep their positions, even outdated ones.
    confirm(name: string, choices: Record<string, string | [string, string]>) {
      const groups = menus[menu(name)].submenu as OptionGroup[]
      expect(groups.map((group) => group.name)).toEqual(expect.arrayContaining(Object.keys(choices)))
      // Returns a result for every group, also for those without a choice, because the query
      // functions match results to groups by position.
      const results = groups.map((group): GroupResult => {
        const choice = choices[group.name]
        if (Array.isArray(choice)) return { min: choice[0], max: choice[1], indexs: [null], value: choice }
        const position = group.submenu.findIndex((option) => option.name === choice)
        if (position < 0) return { min: null, max: null, indexs: [null], value: null }
        return { min: null, max: null, indexs: [position], value: group.submenu[position].value }
      })
      indexs = indexs.with(menu(name), results)
      return report()
    },
  }
}

describe('consumer lists', () => {
  it('name their parameters, and leave out choices without a limit', () => {
    const second = openBar(secondHouseMenuList)
    // "不限" is the first option of its group, so `room_area` is missing from the query.
    expect(consumerQuery(second.confirm('房型', { 房型: '2室', 面积: '不限', 朝向: '东南' }))).toEqual({
      bedroom: '2',
      direction: '5',
    })
    // The sheet keeps its earlier choice while another menu changes. The open range ends in the
    // upper limit set in `consumer.ts`.
    expect(consumerQuery(second.pick('价格', '3000万以上'))).toMatchObject({
      room_price: '3000_999999999',
      bedroom: '2',
    })
    expect(consumerQuery(second.pick('价格', '不限'))).not.toHaveProperty('room_price')
    expect(consumerQuery(second.confirm('更多', { 特色: '满五年', 卫生间: '5卫以上' }))).toMatchObject({
      tag: '满五年',
      toilet: '6',
    })

    expect(consumerQuery(openBar(newHouseMenuList).pick('排序', '开盘时间倒序'))).toEqual({ sort: 4 })
    expect(consumerQuery(openBar(rentalHouseMenuList).pick('租金', '50000元/月以上'))).toEqual({
      rent_price: '50000_999999999',
    })
    expect(consumerQuery(openBar(findHouseMenuList).pick('面积', '1000㎡以上'))).toEqual({ room_area: '1000_99999999' })
  })

  it('send the region by its name, and nothing for "全部"', () => {
    const bar = openBar(rentalHouseMenuList)
    const districts = regionOptions([{ title: '思明区', children: [{ title: '厦港街道' }] }, { title: '湖里区' }])
    expect(districts[0].submenu).toEqual([{ name: '厦港街道', value: '厦港街道' }])
    // Region options are filled in after the bar opens. "全部" is marked from the start and has the
    // value null, which `consumerQuery` leaves out.
    bar.fill('区域', [{ name: '全部', value: null, isSubmenu: true }, ...districts])
    expect(consumerQuery(bar.pick('区域', '湖里区'))).toEqual({ region: '湖里区' })
    expect(consumerQuery(bar.pick('区域', '全部'))).toEqual({})
  })
})

/**
 * `commercialFilter` remembers earlier choices, so each test needs its own. `query` shows the new
 * menus before it returns, as the next choice is made in them.
 */
function openCommercial() {
  const bar = openBar(businessMenuList)
  const select = commercialFilter()
  return {
    bar,
    query(selection: Selection) {
      const { menus, query } = select(selection)
      bar.show(menus)
      return query
    },
  }
}

describe('commercial list', () => {
  it('changes its menus with the type', () => {
    const { bar, query } = openCommercial()
    const sheet = () => bar.menus()[4].submenu.map(({ name }) => name)
    // The first choice leaves the type at null, which brings the sheet with "状态" in place of
    // "家具情况".
    expect(query(bar.pick('价格', '不限'))).toEqual({ price: '' })
    expect(sheet()).toContain('状态')
    expect(query(bar.confirm('更多', { 状态: '不限' }))).toEqual({ price: '' })
    expect(query(bar.pick('类型', '买写字楼'))).toEqual({ sort_room_use_type: '7' })
    // The last entry is undefined because a sheet has no parameter of its own; its groups have
    // them.
    expect(bar.menus().map(({ fliterName }) => fliterName)).toEqual([
      'sort_room_use_type',
      'region',
      'room_price',
      'sort_type',
      undefined,
    ])
    expect(sheet()).not.toContain('业态')
    query(bar.pick('类型', '全部'))
    expect(sheet()).toEqual(expect.arrayContaining(['业态', '家具情况']))
  })

  it('drops a price when the type removes its menu, even if the bar still reports it', () => {
    const { bar, query } = openCommercial()
    query(bar.pick('类型', '买商铺'))
    expect(query(bar.pick('价格', '150-200万'))).toMatchObject({ room_price: '150_200' })
    // Both types for buyers share one price menu, so the price stays. The next step, to a type
    // with rents, removes it.
    expect(query(bar.pick('类型', '买写字楼'))).toEqual({ sort_room_use_type: '7', room_price: '150_200' })
    expect(query(bar.pick('类型', '租商铺'))).toEqual({ sort_room_use_type: '4' })
    // `confirm` reports the old price position again. The filter still links it to the price menu,
    // which is no longer shown, so no rent is sent.
    expect(query(bar.confirm('更多', { 车位: '有车位' }))).toEqual({ sort_room_use_type: '4', parking_space: '1' })
    // Rent and price have the same position.
    expect(query(bar.pick('租金', '1000-1500元/月'))).toMatchObject({ rent_price: '1000_1500' })
  })

  // "朝向" moves from position 3 to 2 when "业态" disappears. The choice survives because groups are
  // compared by content, not by position.
  it('keeps a choice of the sheet only together with its group', () => {
    const { bar, query } = openCommercial()
    query(bar.pick('类型', '买商铺'))
    query(bar.confirm('更多', { 朝向: '东', 业态: '餐饮' }))
    expect(query(bar.pick('类型', '租写字楼'))).toEqual({ sort_room_use_type: '6', direction: '1' })
    expect(query(bar.pick('排序', '最新发布'))).toEqual({ sort_room_use_type: '6', direction: '1', sort_type: '1' })
  })

  it('counts a choice once if it replaces the sheet', () => {
    const { bar, query } = openCommercial()
    // This first choice itself replaces the sheet. It is new, so "家具情况" still counts although the
    // new sheet lacks it. With the next choice it is dropped, while "装修" stays.
    expect(query(bar.confirm('更多', { 家具情况: '包含', 装修: '精装' }))).toEqual({ furniture: '1', fit_out: '3' })
    expect(query(bar.pick('排序', '面积由小到大'))).toEqual({ fit_out: '3', sort_type: '6' })
    expect(query(bar.pick('类型', '全部'))).toMatchObject({ sort_type: '6' })
  })
})

describe('listing pools', () => {
  // Each row guards the group positions of one tab in `poolPositions`. Unlike `consumerQuery`,
  // these queries also send the first option of a group: "不限" gives 0 or its text. In the tab
  // `lease`, "房型" has no position and so sends nothing.
  it.each<{ tab: PoolTab; table: MenuTable; group: Record<string, string>; query: object }>([
    {
      tab: 'all',
      table: allData,
      group: { 房龄: '5年以内', 朝向: '不限', 家具情况: '包含', 可否注册公司: '不可注册' },
      query: { house_age: 5, direction: 0, furniture: 'YES', can_register_company: 0 },
    },
    {
      tab: 'sale',
      table: roomTrade,
      group: { 楼龄: '5年以内', 房型: '2室', 装修: '不限', 用途: '别墅' },
      query: { house_age: '5年以内', bedroom: 2, fit_out: '不限', room_use_type: '别墅' },
    },
    {
      tab: 'lease',
      table: roomLease,
      group: { 房龄: '20年以上', 房型: '2室', 可看时间: '只周末可看' },
      query: { house_age: 21, open_time: 3 },
    },
    {
      tab: 'commercial',
      table: shangbanLease,
      group: { 面积: '1000㎡以上', 物业类型: '写字楼', 业态: '餐饮', 家具情况: '包含' },
      query: { property_type: '写字楼', business_type: '餐饮' },
    },
  ])('send the groups of tab $tab by position', ({ tab, table, group, query }) => {
    const drop = listingPoolQuery(tab, openBar(table).confirm('更多', group))
    // Fields without a choice are null and are removed here, so each row needs to name only what
    // was chosen.
    expect(Object.fromEntries(Object.entries(drop).filter(([, value]) => value !== null))).toEqual(query)
  })

  it('send every field of the tab, ranges as texts and null for no limit', () => {
    const sale = openBar(roomTrade)
    sale.pick('价格', '3000万以上')
    sale.confirm('更多', { 面积: ['0', '50'] })
    // `toEqual` demands every field of the tab, including those that are null. The end "0" counts
    // as given, so the range becomes "0_50".
    expect(listingPoolQuery('sale', sale.pick('状态', '上架'))).toEqual({
      status: 5,
      region: null,
      room_price: '3000_999999999999999',
      sort_type: null,
      room_area: '0_50',
      bedroom: null,
      direction: null,
      house_age: null,
      fit_out: null,
      room_use_type: null,
      open_time: null,
    })
    expect(listingPoolQuery('sale', sale.pick('价格', '100万以下'))).toMatchObject({ room_price: '0_100' })
    expect(listingPoolQuery('sale', sale.pick('价格', '不限'))).toMatchObject({ room_price: null, room_area: '0_50' })
    expect(listingPoolQuery('sale', sale.confirm('更多', { 面积: '不限' }))).toMatchObject({ room_area: null })
    expect(listingPoolQuery('lease', openBar(roomLease).pick('排序', '最近距离'))).toMatchObject({ sort_type: null })
  })

  it.each<[PoolTab, MenuTable, Record<string, string>, object]>([
    ['all', allData, { 状态: '成交', 房型: '2室', 排序: '总价由高到低' }, { status: 7, bedroom: 2, sort_type: 3 }],
    ['sale', roomTrade, { 价格: '100-150万', 排序: '单价由低到高' }, { room_price: '100_150', sort_type: 4 }],
    [
      'lease',
      roomLease,
      { 状态: '下架', 租金: '500-1000元/月', 排序: '租金由高到低' },
      { status: 6, room_price: '500_1000', sort_type: 12 },
    ],
    [
      'commercial',
      shangbanLease,
      { 类型: '待审', 租商铺: '买写字楼', 排序: '面积由大到小' },
      { status: 1, sort_room_use_type: 7, sort_type: 7 },
    ],
  ])('send each menu of tab %s under its own name', (tab, table, choices, query) => {
    // All choices are made on one bar, so the last selection contains the earlier ones as well.
    const bar = openBar(table)
    const selections = Object.entries(choices).map(([menu, option]) => bar.pick(menu, option))
    expect(listingPoolQuery(tab, selections.at(-1)!)).toMatchObject(query)
  })

  it('send the district of a region', () => {
    const bar = openBar(allData)
    bar.fill('区域', areaOptions(areaList))
    // In a menu of the type "grade", a path with fewer than three positions counts as no choice.
    expect(listingPoolQuery('all', bar.path('区域', [0, 0, 0])).region).toBe('江岸区')
    expect(listingPoolQuery('all', bar.path('区域', [0, 0])).region).toBeNull()
  })

  it('show "商办" with its own price menu, and keep a choice while the menu stays', () => {
    const bar = openBar(shangbanLease)
    const select = officeFilter()
    const drop = (selection: Selection) => {
      const { menus, query } = select(selection)
      bar.show(menus)
      return query
    }
    expect(drop(bar.pick('租金', '500-1000元/月'))).toMatchObject({ room_price: '500_1000', sort_room_use_type: null })
    // The rent menu is built anew for each selection, but its content is the same, so the choice
    // stays. "买写字楼" then brings the price menu and drops the rent.
    expect(drop(bar.pick('租商铺', '租写字楼'))).toMatchObject({ room_price: '500_1000', sort_room_use_type: 6 })
    expect(drop(bar.pick('租商铺', '买写字楼'))).toMatchObject({ room_price: null, sort_room_use_type: 7 })
    // `confirm` repeats the old rent position, which must not be read as a price.
    expect(drop(bar.confirm('更多', { 装修: '毛坯' }))).toMatchObject({ room_price: null, fit_out: '毛坯' })
    expect(drop(bar.pick('价格', '100-150万'))).toMatchObject({ room_price: '100_150', fit_out: '毛坯' })
  })
})

it('maps the customer pools and the building dictionary by position', () => {
  const customers = openBar(filterCustomer)
  expect(customerPoolQuery(customers.pick('进度', '已成交'))).toEqual({
    score: null,
    flag: 1,
    sort_type: null,
    user_levele: null,
    cooperate: null,
  })
  customers.pick('意向', '三星')
  customers.pick('排序', '按最近客户录入时间')
  // `confirm` reports the earlier picks too. "无合作" sends 0, which is a value here and not a
  // missing choice.
  expect(customerPoolQuery(customers.confirm('更多', { 客源分组: '优质客户', 合作: '无合作' }))).toEqual({
    score: 3,
    flag: 1,
    sort_type: 2,
    user_levele: 1,
    cooperate: 0,
  })

  const buildings = openBar(propertiesList)
  buildings.pick('类型', '办公')
  expect(propertiesQuery(buildings.pick('排序', '单价从低到高'))).toEqual({
    project_type: '写字楼',
    SSCQ: null,
    status: 0,
  })
})
