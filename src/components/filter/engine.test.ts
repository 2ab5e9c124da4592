import { describe, expect, it } from 'vitest'
import { commercialFilter, businessMenuList } from '@/tables/filters/commercial'
import { consumerQuery, listingPoolQuery } from '@/tables/filters/query'
import { areaOptions } from '@/tables/filters/regionOptions'
import { allData, rent, roomTrade } from '@/tables/filters/workbench'
import { areaList } from '@/tables/regions/areaTree'
import type { DeepReadonly, FilterMenu, FilterOption, MenuTable, OptionGroup } from '@/tables/types'
import * as engine from './engine'

const regions = areaOptions(areaList)
const withRegions = (menus: MenuTable): MenuTable =>
  menus.map((menu) => (menu.type === 'grade' ? { ...menu, submenu: regions } : menu))

/** Taps on a bar by the texts that it shows. */
function open(menus: MenuTable) {
  let bar = engine.startBar(menus)
  let reports = 0
  const at = (name: string) => bar.vlaue.findIndex((menu) => menu.name === name)
  const step = ({ bar: next, report }: engine.Step) => {
    bar = next
    reports += report ? 1 : 0
  }
  const taps = {
    bar: () => bar,
    titles: () => bar.vlaue.map((_, index) => engine.titleOf(bar, index).text),
    reports: () => reports,
    set: (next: engine.FilterBar) => (bar = next),
    title: (name: string) => (bar = engine.tapTitle(bar, at(name))),
    pick(menu: string, ...names: string[]) {
      taps.title(menu)
      names.forEach((name, level) => {
        const position = engine.columns(bar.vlaue[bar.open!])[level].findIndex((option) => option.name === name)
        expect(position, name).toBeGreaterThanOrEqual(0)
        step(engine.tapOption(bar, level, position))
      })
    },
    confirm(menu: string, choices: Record<string, string | [min: string, max: string]>) {
      const index = at(menu)
      const groups = bar.vlaue[index].submenu as OptionGroup[]
      const drafts = engine.draftSheet(groups, []).map((draft, group) => {
        const choice = choices[groups[group].name]
        if (Array.isArray(choice)) return { chosen: null, min: choice[0], max: choice[1] }
        const chosen = groups[group].submenu.findIndex(({ name }) => name === choice)
        return { ...draft, chosen: chosen < 0 ? null : chosen }
      })
      step(
        engine.confirmSheet(
          bar,
          index,
          groups.map((group, n) => engine.groupResult(group, drafts[n])),
        ),
      )
    },
    drop: () => Object.fromEntries(Object.entries(listingPoolQuery('all', bar)).filter(([, value]) => value !== null)),
  }
  return taps
}

it('reports the choices of all menus at once', () => {
  const bar = open(withRegions(allData))
  bar.pick('状态', '上架')
  expect(bar.bar().indexs).toEqual([[1], [null], [null], [null], [null]])
  bar.confirm('更多', { 面积: ['60', '90'], 朝向: '南' })
  bar.pick('区域', '福建省', '厦门市', '思明区')
  bar.pick('排序', '最新发布')
  expect(bar.drop()).toEqual({ status: 5, region: '思明区', sort_type: 1, room_area: '60_90', direction: 2 })
  expect(bar.reports()).toBe(4)
  expect(bar.titles()).toEqual(['上架', '思明区', '房型', '最新发布', '更多'])
})

describe('region cascade', () => {
  it('counts a region only when it is complete, and goes back to the last complete one', () => {
    const bar = open(withRegions(allData))
    bar.pick('区域', '浙江省', '杭州市')
    bar.title('状态')
    expect([bar.titles()[1], bar.reports()]).toEqual(['区域', 0])

    bar.pick('区域', '福建省', '厦门市', '思明区')
    const reported = bar.bar().indexs[1]
    bar.pick('区域', '浙江省')
    expect(bar.titles()[1]).toBe('区域')
    bar.title('区域')
    expect(bar.titles()[1]).toBe('思明区')
    expect(bar.bar().indexs[1]).toBe(reported)
    expect(engine.columns(bar.bar().vlaue[1])).toHaveLength(3)

    // Choosing the same district again closes the menu and reports nothing. A district at the same position in another
    // city is a new choice.
    bar.title('区域')
    const [province, city, district] = reported[0] as number[]
    bar.set(engine.tapOption(bar.bar(), 2, district).bar)
    expect([bar.bar().open, bar.reports()]).toEqual([null, 1])
    bar.title('区域')
    bar.set(engine.tapOption(bar.bar(), 1, city - 1).bar)
    const step = engine.tapOption(bar.bar(), 2, district)
    expect([step.report, step.bar.indexs[1]]).toEqual([true, [[province, city - 1, district]]])
  })

  it('offers a city without districts as its own district', () => {
    const bar = open(withRegions(allData))
    bar.pick('区域', '广东省', '东莞市', '东莞市')
    expect(bar.drop()).toEqual({ region: '东莞市' })
  })
})

it('never marks a given menu: the next page starts without choices', () => {
  const menus = withRegions(allData)
  open(menus).pick('区域', '福建省', '厦门市', '思明区')
  open(menus).pick('状态', '上架')
  expect(JSON.stringify(menus)).not.toContain('isSubmenu')
})

it('clears the lists, but keeps region and sheet', () => {
  const bar = open(withRegions(roomTrade))
  bar.pick('价格', '100-150万')
  bar.pick('区域', '福建省', '厦门市', '思明区')
  bar.confirm('更多', { 装修: '毛坯' })
  bar.set(engine.clear(bar.bar()))
  expect(bar.titles()).toEqual(['状态', '思明区', '价格', '排序', '更多'])
  bar.confirm('更多', { 装修: '精装' })
  expect(listingPoolQuery('sale', bar.bar())).toMatchObject({ room_price: null, region: '思明区', fit_out: '精装' })

  bar.pick('价格', '100-150万')
  bar.set(engine.replaceMenu(bar.bar(), 2, rent))
  expect([bar.titles()[2], bar.bar().indexs[2]]).toEqual(['租金', [null]])
})

describe('menus that change under the bar', () => {
  it('keep their choices while another one is filled, and accept an option that comes marked', () => {
    const region: DeepReadonly<FilterMenu> = { name: '区域', type: 'hierarchy', fliterName: 'region', submenu: [] }
    const list = (name: string, options: FilterOption[]) => ({ name, type: 'hierarchy' as const, submenu: options })
    const status = list('状态', [{ name: '在售', value: 1 }])
    const bar = open([region, status])
    bar.pick('状态', '在售')
    const options = [
      { name: '全部', value: null, isSubmenu: true },
      { name: '思明区', value: '思明区' },
    ]
    bar.set(engine.changeMenus(bar.bar(), [{ ...region, submenu: options }, status]))
    expect([bar.titles(), bar.bar().indexs]).toEqual([
      ['全部', '在售'],
      [[0], [0]],
    ])
    bar.pick('区域', '思明区')
    expect(consumerQuery(bar.bar())).toEqual({ region: '思明区' })
  })

  it('drop a price with its menu, and find the groups of another sheet by their options', () => {
    const bar = open(businessMenuList)
    const filter = commercialFilter()
    const query = () => {
      const { menus, query: made } = filter(bar.bar())
      bar.set(engine.changeMenus(bar.bar(), menus))
      return made
    }
    bar.pick('类型', '买商铺')
    query()
    bar.pick('价格', '150-200万')
    query()
    bar.confirm('更多', { 业态: '餐饮', 车位: '有车位' })
    expect(query()).toMatchObject({ room_price: '150_200', business_type: '餐饮', parking_space: '1' })
    bar.pick('类型', '租写字楼')
    expect(query()).toEqual({ sort_room_use_type: '6', parking_space: '1' })

    const sheet = bar.bar().vlaue[4].submenu as OptionGroup[]
    const drafts = engine.draftSheet(sheet, bar.bar().indexs[4] as never)
    const chosen = sheet.flatMap(
      ({ name, submenu }, n) => submenu[drafts[n].chosen ?? -1]?.name.replace(/^/, `${name} `) ?? [],
    )
    expect(chosen.filter((text) => !text.endsWith('不限'))).toEqual(['车位 有车位'])
    // The rent menu stands where the price menu stood.
    bar.pick('租金', '1000-1500元/月')
    expect(query()).toEqual({ sort_room_use_type: '6', parking_space: '1', rent_price: '1000_1500' })
  })
})

it.each([
  [
    { chosen: null, min: '60', max: '' },
    { min: null, max: null, indexs: [null], value: null },
  ],
  [
    { chosen: null, min: '60', max: '90' },
    { min: '60', max: '90', indexs: [null], value: ['60', '90'] },
  ],
  [
    { chosen: 1, min: '', max: '' },
    { min: null, max: null, indexs: [1], value: [1, 50] },
  ],
])('reads a group of a sheet as %j', (draft, result) => {
  const area = (allData.at(-1)!.submenu as unknown as OptionGroup[])[1]
  expect(engine.groupResult(area, draft)).toEqual(result)
  const [again] = engine.draftSheet([area], [engine.groupResult(area, draft)])
  expect(again).toEqual(result.value ? draft : { chosen: null, min: '', max: '' })
})
