/** Filters and sorts listings and projects by the choices in the filter bars for consumers and for agents. */
import { holdingPeriod } from '../../../src/model/houseDetails'
import { listingStatus, offerType } from '../../../src/model/room'
import { listingOrder, type ListingOrder } from '../../../src/model/sortOrders'
import type { Ask } from '../../answers'
import { findEstate, placeText } from '../../data/projects'
import type { Estate } from '../../data/projectTypes'
import { buildingOf, isOfFamily, rowOf } from '../../data/rooms'
import type { Room, Row } from '../../data/roomTypes'
import { ago, DAY, same } from '../../data/seed'
import { entryOf } from '../../json'
import { distance, type Point } from '../../map/places'

type Filter = (room: Room, value: string, ask: Ask) => boolean

const info = (room: Room) => room.business?.business_info
export const areaOf = (room: Room) => Number(room.MJ ?? info(room)?.MJ ?? 0)
const isLease = ({ JYLX }: Room) => JYLX === '出租'
/** 万元 for sale, 元 a month to let. */
export const priceOf = (room: Room) => {
  const sale = room.JYLX === '出售'
  if (room.LRLX === '住宅') return Number((sale ? room.SJ : room.ZJ) ?? 0)
  return Number((sale ? info(room)?.SJ_price : info(room)?.ZJ_price) ?? 0)
}
const unitPrice = (room: Room) => priceOf(room) / (areaOf(room) || 1)
const roomsOf = (room: Room) => Number.parseInt(room.HX ?? '0') || 0
const tagged = (room: Room, tag: string) => (room.BQ ?? '').includes(tag)

/** "50_70" includes 50, but not 70. With `top`, the figures from `figure` to `top` are on offer, and one of them must
 *  fit. */
const within = (value: string, figure: number, top = figure) => {
  const [low = 0, high = Infinity] = value.split('_').map(Number)
  return top >= low && figure < high
}

const directions = ['', '东', '南', '西', '北', '东南', '西南', '西北', '东北']
const fitOuts = ['', '毛坯', '简装', '精装', '豪装']
/** Compares only the first character, since records and menus use different words, such as "豪华装修" and "豪装". */
const fittedOut = (stored: unknown, value: string) => String(stored ?? '')[0] === (fitOuts[Number(value)] ?? value)[0]
const propertyTypes = ['', '社区底商', '临街店铺', '档口摊位', '综合商业体', '写字楼', '其他']

/** The floor's position in its building, in fifths from the ground. */
const level = (room: Room) => {
  const floor = Number((room.XXDZ ?? info(room)?.XXDZ ?? '').split('-')[1] ?? 1)
  return Math.min(5, Math.ceil((floor * 5) / (Number(room.ZLC ?? info(room)?.ZLC) || 1)))
}
const age = (room: Room) => new Date().getFullYear() - Number(buildingOf(room)?.JCND ?? 2015)

const purposeOf = (room: Room) => String(room.info?.FWYT ?? room.rent?.FWYT ?? (room.LRLX === '住宅' ? '普通住宅' : ''))
/** Purposes as the menu names them. */
const purposes: Record<string, string> = {
  普通住宅: '普通住宅',
  商住两用: '商住两用',
  别墅: '别墅',
  车库: '车位',
  车位: '车位',
}
const isApartment = (room: Room) => purposeOf(room).includes('公寓') || tagged(room, '公寓')

/** The lease terms that match the options 可月租 (1), 季租 (2), 半年租 (3) and 年租 (4) of the 租期 filter. */
const leases: Record<string, RegExp> = {
  1: /^无要求|1-3/,
  2: /^无要求|1-3|4-6/,
  3: /^无要求|4-6|1年以内/,
  4: /^无要求|7-12|年/,
}
function freeWithin({ KFSJ }: Room, days = 0) {
  const from = String(KFSJ)
  return from === '随时入住' || (/^\d{4}-/.test(from) && from <= ago(-days).slice(0, 10))
}

const offers: Record<string, number> = {
  住宅出售: offerType.homeSale,
  住宅出租: offerType.homeRent,
  商铺出租: offerType.shopRent,
  商铺出售: offerType.shopSale,
  写字楼出租: offerType.officeRent,
  写字楼出售: offerType.officeSale,
}
export const offerOf = ({ LRLX, JYLX }: Room) => offers[`${LRLX}${JYLX}`]

const filters: Record<string, Filter> = {
  sort_room_use_type: (room, use) => offerOf(room) === Number(use),
  business_flag: ({ LRLX }, on) => on !== '1' || LRLX !== '住宅',
  LRLX: (room, kind) => (/^[a-z]/.test(kind) ? isOfFamily(kind, room) : room.LRLX === kind),
  JYLX: ({ JYLX }, trade) => JYLX === trade,
  // Every listing that readers can find is on offer. Lists for agents send a `listingStatus`, which `fitsPool` and
  // `fitsList` check.
  status: (_, state) => state !== '待售' && state !== '尾盘',
  project: ({ with_room }, id) => same(with_room, id),
  region: (room, name) => (findEstate(room.with_room)?.SSCQ ?? '').includes(name),
  // If the app asks for shops and offices (`business_flag` 1) without a `sort_room_use_type`, `range` is a monthly
  // rent. So listings for sale don't match.
  room_price: (room, range, ask) =>
    within(range, priceOf(room)) &&
    (isLease(room) || ask.text('business_flag') !== '1' || meant(ask.text('sort_room_use_type'))),
  rent_price: (room, range) => isLease(room) && within(range, priceOf(room)),
  room_area: (room, range) => within(range, areaOf(room)),
  bedroom: (room, count) => (count === '5' ? roomsOf(room) >= 5 : roomsOf(room) === Number(count)),
  toilet: ({ HX }, count) => Math.min(6, Number(/(\d{1,2})卫/.exec(HX ?? '')?.[1])) === Number(count),
  direction: (room, code) => code === '0' || (room.CX ?? info(room)?.CX) === directions[Number(code)],
  fit_out: (room, value) => fittedOut(room.ZX ?? info(room)?.ZXQK, value),
  floor: (room, fifth) => level(room) === Number(fifth),
  elevator: (room, code) => (buildingOf(room)?.SFYDT === '是') === (code === '1'),
  room_use_type: (room, use) => purposeOf(room) === use || (entryOf(purposes, purposeOf(room)) ?? '其他') === use,
  house_age: (room, years) =>
    years === '21' || years === '20年以上' ? age(room) > 20 : age(room) <= Number.parseInt(years),
  property_type: (room, value) => info(room)?.WYZT === (propertyTypes[Number(value)] ?? value),
  business_type: (room, name) => String(info(room)?.YT ?? '').includes(name),
  parking_space: (room, code) =>
    (code === '1' ? ['免费使用', '车位可租'] : ['无车位']).includes(String(info(room)?.TCWLX)),
  furniture: (room, value) => info(room)?.JJQK === (value === '1' || value === 'YES' ? '包含' : '不包含'),
  // `KFZCGS` is "0" where a company can be registered. The filter sends 1 for yes, and 0 or 2 for no.
  can_register_company: (room, code) => !!info(room) && (info(room)!.KFZCGS === '0') === (code === '1'),
  // The filter asks when a home can be viewed. For a home to let, `KFSJ` tells when a tenant can move in instead. If
  // that is possible now, the home is vacant and can be viewed at any time, so every choice finds it.
  open_time: (room, code) =>
    room.LRLX === '住宅' && isLease(room)
      ? freeWithin(room)
      : room.KFSJ === ['', '下班后可看', '提前预约随时可看', '只周末可看'][Number(code)],
  tenancy: (room, code) => (code === '5' ? isApartment(room) : !!entryOf(leases, code)?.test(String(room.rent?.ZQYQ))),
  checkInTime: (room, code) => freeWithin(room, [0, 7, 14, 30][Number(code) - 1]),
  tag: (room, tag) => {
    if (tag === '48H新上') return Date.parse(room.created_at) > Date.now() - 2 * DAY
    if (tag === '近期降价') return (room.cut_at ?? '') > ago(30)
    if (tag === '公寓') return isApartment(room)
    if (tag === '近地铁') return tagged(room, '地铁')
    if (tag === '随时看房') return String(room.KFSJ).includes('随时')
    if (tag === '押一付一' || tag === '可月付') return room.rent?.FKFS === '押一付一'
    return tagged(room, tag) || holdingPeriod(String(room.info?.SFMN)) === tag
  },
}

const named = (room: Room, text: string) => {
  const all = [room.name, placeText(findEstate(room.with_room)), room.YFYM].join(' ')
  return text.split(/\s+/).every((word) => all.includes(word))
}

const meant = (value: string) => value !== '' && value !== '不限' && value !== 'null' && value !== 'undefined'

export function fitsFilter(ask: Ask, room: Room): boolean {
  const words = [ask.text('name'), ask.text('search')].filter(meant).join(' ')
  if (words && !named(room, words)) return false
  return Object.entries(filters).every(([name, filter]) => {
    const value = ask.text(name)
    return !meant(value) || filter(room, value, ask)
  })
}

type Order = [figure: (room: Room) => number, up: 1 | -1, money?: 'money']
const { latest, nearest } = listingOrder
const orders: Record<Exclude<ListingOrder, typeof latest | typeof nearest>, Order> = {
  2: [priceOf, 1, 'money'],
  3: [priceOf, -1, 'money'],
  4: [unitPrice, 1, 'money'],
  5: [unitPrice, -1, 'money'],
  6: [areaOf, 1],
  7: [areaOf, -1],
  8: [roomsOf, 1],
  9: [roomsOf, -1],
  11: [priceOf, 1, 'money'],
  12: [priceOf, -1, 'money'],
}

function nearestTo(here: Point): Order | undefined {
  const wayTo = ({ with_room }: Room) => {
    const community = findEstate(with_room)
    return community ? distance(here, { lat: Number(community.lat), lng: Number(community.lng) }) : 0
  }
  return here.lat && here.lng ? [wayTo, 1] : undefined
}

export function sortedRooms<T extends { created_at?: string }>(
  ask: Ask,
  list: T[],
  roomOf: (item: T) => Room | undefined,
): T[] {
  const sort = ask.text('sort_type')
  // A project's row has no listing, so the row's own date counts. Sorting by price or area puts it last.
  const dateOf = (item: T) => (roomOf(item) ?? item).created_at ?? ''
  if (same(sort, latest)) return list.toSorted((a, b) => dateOf(b).localeCompare(dateOf(a)))
  const order = same(sort, nearest)
    ? nearestTo({ lat: ask.number('lat'), lng: ask.number('lng') })
    : entryOf(orders, sort)
  if (!order) return list
  const [figure, up, money] = order
  const entries = list.map((item) => {
    const room = roomOf(item)
    const value = room ? figure(room) : 0
    // Sale prices and rents can't be compared, so sorting by price puts sales first.
    return { item, value, group: !value ? 2 : money && isLease(room!) ? 1 : 0 }
  })
  return entries.sort((a, b) => a.group - b.group || up * (a.value - b.value)).map(({ item }) => item)
}

type HouseType = Estate['house_type'][number]
/** One house type of the project must fit all of these together. */
const typeFilters: Record<string, (type: HouseType, value: string) => boolean> = {
  room_price: ({ CKZJ }, range) => within(range, Number(CKZJ)),
  room_area({ MJ }, range) {
    const [least = 0, most] = String(MJ).split('-').map(Number)
    return within(range, least, most)
  },
  bedroom: ({ HX }, count) => Math.min(5, Number.parseInt(HX)) === Number(count),
  direction: ({ CX }, code) => code === '0' || CX === directions[Number(code)],
}
const projectFilters: Record<string, (one: Estate, value: string) => boolean> = {
  region: ({ SSCQ = '' }, name) => SSCQ.includes(name),
  project_type: ({ LRLX }, kind) => LRLX === (kind === '商业' ? '商铺' : kind),
  sale_status: ({ XSZT }, state) => XSZT === state,
  fit_out: ({ building }, value) => building.some(({ ZX }) => fittedOut(ZX, value)),
  tag: ({ LPBQ = '' }, tag) => LPBQ.includes(tag),
}
const fitsAll = <T>(ask: Ask, one: T, tests: Record<string, (one: T, value: string) => boolean>) =>
  Object.entries(tests).every(([name, test]) => !meant(ask.text(name)) || test(one, ask.text(name)))
/** Projects of offices and shops have no house types, but a range of sizes such as "80-640". */
const typesOf = ({ house_type, LPMJ }: Estate) => (house_type.length ? house_type : [{ MJ: LPMJ } as HouseType])
export const fitsProject = (ask: Ask, one: Estate) =>
  fitsAll(ask, one, projectFilters) && typesOf(one).some((type) => fitsAll(ask, type, typeFilters))

const ofProject = ({ project }: Row, ask: Ask) => {
  const use = ask.text('sort_room_use_type')
  return (
    (!meant(use) || Number(use) === offerType.project) &&
    !['business_flag', 'LRLX', 'JYLX'].some((name) => meant(ask.text(name))) &&
    fitsProject(ask, project!) &&
    placeText(project).includes(ask.text('name') || ask.text('search'))
  )
}
export const fitsSale = (ask: Ask, row: Row) => (row.room ? fitsFilter(ask, row.room) : ofProject(row, ask))

/** Rows in the public pool have no keeper. */
export function fitsPool(ask: Ask, row: Row): boolean {
  const status = ask.text('status')
  const isAsked = same(status, listingStatus.inPool)
    ? !row.keeper
    : row.keeper && (!/^\d$/.test(status) || same(row.status, status))
  if (!isAsked || row.status === listingStatus.deleted) return false
  if (ask.text('48flag') === '1' && Date.parse(row.created_at) < Date.now() - 2 * DAY) return false
  return fitsSale(ask, row)
}

export function fitsList(ask: Ask, room: Room): boolean {
  const [from, to] = [ask.number('mj_s'), ask.number('mj_e', Infinity)]
  const [since, until] = [ask.text('time_s'), ask.text('time_e')]
  const status = ask.text('status')
  return (
    areaOf(room) >= from &&
    areaOf(room) <= to &&
    (!meant(since) || room.created_at >= since) &&
    (!meant(until) || room.created_at.slice(0, 10) <= until) &&
    (!meant(ask.text('with_user')) || same(room.with_user, ask.text('with_user'))) &&
    (!/^\d$/.test(status) || String(rowOf(room).status) === status) &&
    fitsFilter(ask, room)
  )
}
