/** The choices in the filter bars for buyers and tenants, and the homes that they find. */
import { expect, it } from 'vitest'
import * as room from '../../../src/api/room'
import { businessMenuList } from '../../../src/tables/filters/commercial'
import {
  findHouseMenuList,
  newHouseMenuList,
  priceMenu,
  rentalHouseMenuList,
  rentMenu,
  secondHouseMenuList,
} from '../../../src/tables/filters/consumer'
import type { MenuTable, OptionGroup } from '../../../src/tables/types'
import { as } from '../../as'
import { findEstate } from '../../data/projects'
import type { Estate } from '../../data/projectTypes'
import { buildingOf, findRoom } from '../../data/rooms'
import type { Room } from '../../data/roomTypes'
import { ago } from '../../data/seed'

type Query = Record<string, string | number>

/** What a page requests after these choices. */
const chosen = (menus: MenuTable, choices: Record<string, string>): Query =>
  Object.fromEntries(
    Object.entries(choices).map(([name, label]) => {
      const groups = menus.flatMap((menu) => (menu.fliterName ? [menu] : menu.submenu) as OptionGroup[])
      const { fliterName, submenu } = groups.find((one) => one.name === name)!
      return [fliterName, submenu.find((one) => one.name === label)!.value]
    }),
  )

const lists: Record<string, { menus: MenuTable; fixed: Query }> = {
  找房: { menus: findHouseMenuList, fixed: {} },
  二手房: { menus: secondHouseMenuList, fixed: { sort_room_use_type: 1 } },
  租赁: { menus: rentalHouseMenuList, fixed: { sort_room_use_type: 3 } },
  商办: { menus: businessMenuList, fixed: { business_flag: 1 } },
  买商铺: { menus: [priceMenu], fixed: { business_flag: 1, sort_room_use_type: 5 } },
  租写字楼: { menus: [rentMenu], fixed: { business_flag: 1, sort_room_use_type: 6 } },
}

const found = async (params: Query) => {
  const { body } = await as(0)(room.getHouseCommonList, {
    type: 'ershoufang',
    page: 1,
    params: { ...params, limit: 200 },
  })
  return body.data.map(({ id }) => findRoom(id)!)
}
const ofBusiness = (name: string, value: RegExp) => (one: Room) => value.test(String(one.business?.business_info[name]))
const offer = (kind: string, trade: string) => (one: Room) => one.LRLX === kind && one.JYLX === trade

it.each<[string, Record<string, string>, (one: Room) => unknown]>([
  ['找房', { 类型: '二手' }, offer('住宅', '出售')],
  ['找房', { 类型: '租房' }, offer('住宅', '出租')],
  ['找房', { 类型: '租商铺' }, offer('商铺', '出租')],
  ['找房', { 类型: '买商铺' }, offer('商铺', '出售')],
  ['找房', { 类型: '租写字楼' }, offer('写字楼', '出租')],
  ['找房', { 类型: '买写字楼' }, offer('写字楼', '出售')],

  ['二手房', { 价格: '300-400万' }, ({ SJ }) => SJ! >= 300 && SJ! < 400],
  ['二手房', { 面积: '90-120㎡' }, ({ MJ }) => Number(MJ) >= 90 && Number(MJ) < 120],
  ['二手房', { 房型: '2室', 朝向: '南' }, ({ HX, CX }) => HX?.startsWith('2室') && CX === '南'],
  ['二手房', { 房型: '5室及以上' }, ({ HX }) => /^[5-9]室/.test(HX ?? '')],
  ['二手房', { 朝向: '东南' }, ({ CX }) => CX === '东南'],
  ['二手房', { 楼层: '低' }, ({ XXDZ, ZLC }) => Number(XXDZ!.split('-')[1]) <= Number(ZLC) / 5],
  ['二手房', { 装修: '豪装' }, ({ ZX }) => ZX === '豪华装修'],
  ['二手房', { 卫生间: '5卫以上' }, ({ HX }) => HX!.endsWith('7卫')],
  ['二手房', { 电梯: '无电梯' }, (one) => buildingOf(one)!.SFYDT === '否'],
  ['二手房', { 用途: '别墅' }, ({ info }) => info!.FWYT === '别墅'],
  ['二手房', { 用途: '商住两用' }, ({ info }) => info!.FWYT === '商住两用'],
  ['二手房', { 特色: '随时看房' }, ({ KFSJ }) => KFSJ === '提前预约随时可看'],
  ['二手房', { 特色: '满五年' }, ({ info }) => String(info!.SFMN).slice(4) < ago(1826)],
  ['二手房', { 特色: '48H新上' }, ({ created_at }) => created_at > ago(2)],

  ['租赁', { 租金: '2000-2500元/月' }, ({ ZJ }) => ZJ! >= 2000 && ZJ! < 2500],
  ['租赁', { 入住时间: '立即入住' }, ({ KFSJ }) => KFSJ === '随时入住'],
  ['租赁', { 入住时间: '近14天内' }, ({ KFSJ }) => KFSJ === '随时入住' || String(KFSJ) < ago(-14)],
  ['租赁', { 租期: '可月租' }, ({ rent }) => /无要求|1-3/.test(String(rent!.ZQYQ))],
  ['租赁', { 租期: '年租' }, ({ rent }) => !/短租|半年|4-6/.test(String(rent!.ZQYQ))],
  ['租赁', { 特色: '公寓' }, ({ rent }) => rent!.FWYT === '公寓'],
  ['租赁', { 特色: '押一付一' }, ({ rent }) => rent!.FKFS === '押一付一'],
  ['租赁', { 特色: '近地铁' }, ({ BQ }) => BQ!.includes('地铁房')],

  ['商办', { 朝向: '南' }, ofBusiness('CX', /^南$/)],
  ['商办', { 物业类型: '社区底商' }, ofBusiness('WYZT', /社区底商/)],
  ['商办', { 业态: '零售' }, ofBusiness('YT', /零售/)],
  ['商办', { 车位: '有车位' }, ofBusiness('TCWLX', /车位可租|免费使用/)],
  ['商办', { 车位: '无车位' }, ofBusiness('TCWLX', /无车位/)],
  ['商办', { 家具情况: '包含' }, ofBusiness('JJQK', /^包含/)],
  ['商办', { 可否注册公司: '可注册' }, ofBusiness('KFZCGS', /0/)],
  ['商办', { 可否注册公司: '不可注册' }, ofBusiness('KFZCGS', /1/)],
  ['买商铺', { 价格: '500-600万' }, ofBusiness('SJ_price', /^5\d\d$/)],
  ['租写字楼', { 租金: '15000-20000元/月' }, ofBusiness('ZJ_price', /^1[5-9]\d{3}$/)],
])('under %s, the choice %o finds the homes that fit, and no others', async (name, choices, fits) => {
  const { menus, fixed } = lists[name]!
  const [list, whole] = [await found({ ...fixed, ...chosen(menus, choices) }), await found({ ...fixed })]
  expect(list).not.toEqual([])
  expect(list.map(({ name }) => name)).toEqual(whole.filter(fits).map(({ name }) => name))
})

it('understands filters of other lists, too', async () => {
  const whole = await found({})
  const inDistrict = whole.filter(({ with_room }) => findEstate(with_room)!.SSCQ!.endsWith('湖里区'))
  expect(await found({ region: '湖里区' })).toEqual(inDistrict)
  expect(await found({ region: '福州市' })).toEqual([])
  // Without a kind, a price is a rent.
  expect(await found({ business_flag: 1, room_price: '1_99999999' })).toEqual(
    whole.filter(({ LRLX, JYLX }) => LRLX !== '住宅' && JYLX === '出租'),
  )
  const vacant = await found({ sort_room_use_type: 3, open_time: 2 })
  expect(vacant).toEqual(whole.filter(({ ZJ, KFSJ }) => ZJ && (KFSJ === '随时入住' || String(KFSJ) < ago(-1))))
})

const [price, rent, area] = [({ SJ }: Room) => SJ!, ({ ZJ }: Room) => ZJ!, ({ MJ }: Room) => Number(MJ)]
it.each([
  ['二手房', '总价由低到高', price, 1],
  ['二手房', '总价由高到低', price, -1],
  ['二手房', '单价由低到高', (one: Room) => price(one) / area(one), 1],
  ['二手房', '单价由高到低', (one: Room) => price(one) / area(one), -1],
  ['二手房', '面积由小到大', area, 1],
  ['二手房', '面积由大到小', area, -1],
  ['二手房', '最新发布', ({ created_at }: Room) => Date.parse(created_at), -1],
  ['租赁', '租金由低到高', rent, 1],
  ['租赁', '租金由高到低', rent, -1],
] as const)('%s: %s', async (name, order, figure, up) => {
  const { menus, fixed } = lists[name]!
  const figures = (await found({ ...fixed, ...chosen(menus, { 排序: order }) })).map(figure)
  expect(new Set(figures).size).toBeGreaterThan(9)
  expect(figures).toEqual(figures.toSorted((a, b) => up * (a - b)))
})

const newHomes = async (params: Query) =>
  (await as(0)(room.newProjectList, { page: 1, params: { limit: 100, ...params } })).body.data.map(({ id }) =>
    findEstate(id)!,
  )

it.each<[Record<string, string>, (one: Estate) => unknown]>([
  [{ 类型: '商业' }, ({ LRLX }) => LRLX === '商铺'],
  [{ 状态: '待售' }, ({ XSZT }) => XSZT === '待售'],
  [{ 装修: '毛坯' }, ({ building }) => building[0]?.ZX === '毛坯'],
  [{ 特色: '文化学区' }, ({ LPBQ }) => LPBQ?.includes('文化学区')],
  // One house type must fit both.
  [
    { 房型: '4室', 价格: '250-300万' },
    (one) => one.house_type.some(({ HX, CKZJ }) => HX.startsWith('4') && Number(CKZJ) >= 250 && Number(CKZJ) < 300),
  ],
  [{ 面积: '500-1000㎡' }, ({ LPMJ }) => Number(String(LPMJ).split('-')[1]) >= 500],
])('under 新房, the choice %o finds the projects that fit, and no others', async (choices, fits) => {
  const [list, whole] = [await newHomes(chosen(newHouseMenuList, choices)), await newHomes({})]
  expect(list).not.toEqual([])
  expect(list.map(({ LPMC }) => LPMC)).toEqual(whole.filter(fits).map(({ LPMC }) => LPMC))
})

it('lists the projects of a city or a district, by price or opening', async () => {
  for (const region of ['福州市', '集美区'])
    expect(await newHomes({ region })).toEqual((await newHomes({})).filter(({ SSCQ }) => SSCQ!.includes(region)))
  const average = ({ DJ }: Estate) => Number(DJ)
  const opening = ({ sell }: Estate) => Date.parse(sell?.[0]?.ZXKPSJ ?? '') || 0
  for (const [order, figure, up] of [
    ['单价由低到高', average, 1],
    ['单价由高到低', average, -1],
    ['开盘时间顺序', opening, 1],
    ['开盘时间倒序', opening, -1],
  ] as const) {
    const figures = (await newHomes(chosen(newHouseMenuList, { 排序: order }))).map(figure)
    expect(figures, order).toEqual(figures.toSorted((a, b) => up * (a - b)))
    expect(new Set(figures).size).toBeGreaterThan(9)
  }
})

it('finds projects among all kinds of homes', async () => {
  const projects = async (面积: string) => {
    const query = chosen(findHouseMenuList, { 类型: '新房', 面积 })
    return (await as(0)(room.findHouseList, { page: 1, limit: 100, ...query })).body.data.map((row) => !!row.project)
  }
  expect(new Set(await projects('90-120㎡'))).toEqual(new Set([true]))
  expect(await projects('1000㎡以上')).toEqual([])
})
