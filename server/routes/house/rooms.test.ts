import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import { homeSearch } from '../../../src/api/public'
import * as room from '../../../src/api/room'
import { noticeMessageList } from '../../../src/api/user'
import { as } from '../../as'
import { findEstate } from '../../data/projects'
import { buildingOf, findRoom, findRow, rooms, rowOf, rows } from '../../data/rooms'
import type { Room, Row } from '../../data/roomTypes'
import { ago } from '../../data/seed'
import { distance } from '../../map/places'
import { areaOf, priceOf } from './roomFilter'
import { members } from '../../data/agencies'

const [guest, reader, agent, manager] = [as(0), as(1), as(2), as(3)]
const home = rooms.find((one) => one.with_mechanism && one.LRLX === '住宅' && rowOf(one).status === 5)!
const shop = rooms.find((one) => one.with_mechanism && one.LRLX === '商铺' && rowOf(one).status === 5)!

it('shows a listing’s owner only to its agency', async () => {
  const detail = { ershoufang: home.uuid }
  // The caller is account 4, not 1: account 1 owns one of the listings, and may see the owner's data in it.
  for (const call of [guest, as(4)]) {
    const texts = JSON.stringify([
      (await call(broker.ershoufangRoom, detail)).body,
      (await call(broker.ershoufangRoom, { ershoufang: shop.uuid })).body,
      (await call(room.findHouseList, { page: 1, limit: 200 })).body,
    ])
    expect(texts).toContain(home.name)
    expect(texts).not.toMatch(/YZXM|YZSJ|YZSFZ|QTLXR|"XM":"[^"]+","SJ"/)
    expect(texts).not.toMatch(/operate_card|lp_card_front|bank_num/)
    expect(texts).not.toContain(home.YZSJ)
    expect(texts).not.toContain(shop.business!.business_info.SJ)
  }
  expect((await agent(broker.ershoufangRoom, detail)).body.data).toMatchObject({ YZXM: home.YZXM, YZSJ: home.YZSJ })
})

it('changes a listing’s status only step by step, and only by users with the right to do so', async () => {
  const setStatus = (call: typeof agent, id: number, room_status: 1 | 5 | 6 | 7 | 8) =>
    call(broker.updateStatusByStatus, { id, room_status })
  const shelved = rows.find(({ keeper, status }) => keeper === 1002 && status === 5)!
  expect((await setStatus(reader, shelved.id, 6)).status).toBe(403)
  expect((await setStatus(agent, shelved.id, 5)).status).toBe(200)
  expect((await setStatus(agent, shelved.id, 7)).status).toBe(422)
  expect((await setStatus(agent, shelved.id, 6)).status).toBe(200)
  expect((await setStatus(agent, shelved.id, 5)).status).toBe(200)

  const open = rows.find(({ keeper, agency }) => !keeper && agency)!
  expect((await setStatus(reader, open.id, 1)).status).toBe(403)
  expect((await setStatus(agent, open.id, 1)).status).toBe(200)
  expect((await setStatus(manager, open.id, 1)).status).toBe(403)
  expect((await agent(broker.salesCenterUpdateStatus, { id: open.id, status: 4 })).status).toBe(403)
  expect((await manager(broker.salesCenterUpdateStatus, { id: open.id, status: 4 })).body.data).toEqual({ status: 4 })
  expect(findRow(open.id)!.keeper).toBe(1002)
})

it('ends the rights to an agency’s listings when an agent leaves it', async () => {
  const entry = rows.find(({ room: one, keeper, status }) => one && keeper === 1002 && status === 5)!
  const at = members.findIndex(({ uid }) => uid === 1002)
  const [left] = members.splice(at, 1)
  const { body } = await agent(broker.ershoufangRoom, { ershoufang: entry.room!.uuid })
  expect(body.data).not.toHaveProperty('YZSJ')
  expect((await agent(broker.updateStatusByStatus, { id: entry.id, room_status: 8 })).status).toBe(403)
  members.splice(at, 0, left!)
})

it('notifies users who have asked for it of a new price, with a link into the app', async () => {
  const { id } = rowOf(home)
  const path = `/pages/houseDetail/roomDetail/index?id=${home.uuid}`
  const subscribe = (to: string) => reader(room.getInfoNotice, { message: '变价提醒订阅成功', path: to, id })
  expect((await subscribe('https://elsewhere.test/')).status).toBe(422)
  expect((await subscribe(path)).status).toBe(200)
  const setPrice = (price: string) =>
    agent(room.SecondRoomEdit, {
      id: home.uuid,
      room: { [home.JYLX === '出售' ? 'SJ' : 'ZJ']: price },
      info: {},
      rent: {},
    })
  const told = async () => (await reader(noticeMessageList, { type: 'notify', page: 1 })).body.data[0]!.data
  await setPrice('3880')
  expect(await told()).toMatchObject({ title: '变价提醒', path, content: expect.stringContaining('3880') })
  // If the price changes while the listing is off the shelf (6), users are notified once it is back on the shelf (5).
  await agent(broker.updateStatusByStatus, { id, room_status: 6 })
  await setPrice('3770')
  expect((await told()).content).toContain('3880')
  await agent(broker.updateStatusByStatus, { id, room_status: 5 })
  expect((await told()).content).toContain('3770')
})

it('asks a private owner to buy the service before a new listing is offered', async () => {
  const form = {
    name: '阳台看得见海',
    with_room: home.with_room,
    SJ: '300',
    MJ: '90',
    JYLX: '出售',
    YZSJ: '13800009999',
  }
  const { body } = await reader(room.uploadRoomErshoufang, { roomType: '住宅', room: form })
  expect(body.checkInfo).toEqual({ status: 0 })
  const { id } = rowOf(rooms.find(({ uuid }) => uuid === body.data.uuid)!)
  expect((await reader(broker.updateStatusByStatus, { id, room_status: 5 })).body).toMatchObject({ code: 500112 })
  expect((await guest(broker.ershoufangRoom, { ershoufang: body.data.uuid })).status).toBe(404)
})

it.each([
  [
    { region: '湖里区', sort_room_use_type: '1' },
    (one: string) => one.includes('"JYLX":"出售"') && one.includes('湖里区'),
  ],
  [{ sort_room_use_type: '3', rent_price: '2000_3000' }, (one: string) => /"ZJ":2\d{3},/.test(one)],
  [{ business_flag: '1' }, (one: string) => !one.includes('"LRLX":"住宅","JYLX"')],
])('finds listings by %o', async (params, fits) => {
  const { body } = await guest(room.getHouseCommonList, { type: 'ershoufang', page: 1, params })
  expect(body.data.length).toBeGreaterThan(3)
  for (const one of body.data) expect(fits(JSON.stringify(one)), one.name).toBe(true)
})

it('shows the door number only to the agents in charge', async () => {
  for (const one of [home, shop]) {
    const whole = (one.XXDZ ?? one.business!.business_info.XXDZ)!
    const seenBy = async (call: typeof agent) =>
      JSON.stringify([
        (await call(broker.ershoufangRoom, { ershoufang: one.uuid })).body,
        (await call(room.findHouseList, { page: 1, limit: 200 })).body.data.find(
          (row) => row.hand_house?.id === one.id,
        ),
      ])
    expect(await seenBy(guest)).not.toContain(whole)
    expect(await seenBy(guest)).toContain(`"XXDZ":"${whole.replace(/-\d+$/, '')}"`)
    expect(await seenBy(manager)).toContain(whole)
  }
})

const found = async (params: Record<string, string>) => {
  const { body } = await guest(room.getHouseCommonList, {
    type: 'ershoufang',
    page: 1,
    params: { ...params, limit: 200 },
  })
  return body.data.map(({ id }) => findRoom(id)!)
}

it.each<[Record<string, string>, (one: Room) => unknown]>([
  [{ sort_room_use_type: '1', fit_out: '4' }, ({ ZX }) => ZX === '豪华装修'],
  [{ toilet: '6' }, ({ HX }) => HX!.endsWith('7卫')],
  [{ elevator: '2' }, (one) => buildingOf(one)!.SFYDT === '否'],
  [{ room_use_type: '别墅' }, ({ info }) => info!.FWYT === '别墅'],
  [{ room_use_type: '商住两用' }, ({ info }) => info!.FWYT === '商住两用'],
  [{ checkInTime: '1' }, ({ KFSJ }) => KFSJ === '随时入住'],
  [{ checkInTime: '3' }, ({ KFSJ }) => KFSJ === '随时入住' || String(KFSJ) < ago(-15)],
  [{ tenancy: '1' }, ({ rent }) => /无要求|1-3/.test(String(rent!.ZQYQ))],
  [{ tenancy: '4' }, ({ rent }) => !String(rent!.ZQYQ).includes('短租')],
  [{ sort_room_use_type: '3', tag: '公寓' }, ({ rent }) => rent!.FWYT === '公寓'],
  [{ business_flag: '1', direction: '2' }, ({ business }) => business!.business_info.CX === '南'],
  [{ business_flag: '1', room_price: '1_99999999' }, ({ JYLX }) => JYLX === '出租'],
  [{ business_flag: '1', sort_room_use_type: '5', room_price: '1_99999999' }, ({ JYLX }) => JYLX === '出售'],
  [{ can_register_company: '0' }, ({ LRLX }) => LRLX !== '住宅'],
  [{ sort_room_use_type: '3', open_time: '2' }, ({ KFSJ }) => KFSJ === '随时入住' || String(KFSJ) < ago(-1)],
])('selects by the record’s own values for %o', async (params, fits) => {
  const list = await found(params)
  expect(list.length).toBeGreaterThan(0)
  expect(list.filter((one) => !fits(one))).toEqual([])
})

it('finds homes by their community, also in the search over all content', async () => {
  const { LPMC, SSSQ, LPDZ } = findEstate(home.with_room)!
  for (const title of [LPMC, SSSQ, LPDZ, `${SSSQ} ${home.JYLX}`] as string[]) {
    expect(await found({ name: title.split(' ')[0]! })).toContain(home)
    const pages = await Promise.all([1, 2, 3].map((page) => guest(homeSearch, { params: { title, type: '7', page } })))
    expect(JSON.stringify(pages), title).toContain(home.uuid)
  }
})

it('finds homes by their number of rooms, in figures or in words', async () => {
  const homes = async (title: string) => (await guest(homeSearch, { params: { title, type: '7', page: 1 } })).body.data
  for (const [usual, ...others] of [
    ['3室', '三室', '3房', '三房', '三居室'],
    ['思明区 3室 2厅', '思明3室2厅', '思明 三房两厅'],
  ]) {
    expect(await homes(usual!)).not.toEqual([])
    for (const title of others) expect(await homes(title), title).toEqual(await homes(usual!))
  }
})

it('lists a home under "近期降价" after a price cut, and not after a later rise', async () => {
  const one = rooms.find((it) => it.SJ && !it.cut_at && it.with_user === 1002 && rowOf(it).status === 5)!
  for (const [by, listed] of [
    [-5, true],
    [9, false],
  ] as const) {
    await agent(room.SecondRoomEdit, { id: one.uuid, room: { SJ: String(one.SJ! + by) }, info: {}, rent: {} })
    expect((await found({ tag: '近期降价' })).includes(one)).toBe(listed)
  }
})

it('filters projects by their house types and buildings', async () => {
  const sized = async (room_area: string) =>
    (await guest(room.findHouseList, { sort_room_use_type: '2', room_area })).body.data.length
  expect(await sized('90_120')).toBeGreaterThan(0)
  expect(await sized('1000_99999999')).toBe(0)
  const { body } = await guest(room.newProjectList, { page: 1, params: { fit_out: '1' } })
  expect([...new Set(body.data.map(({ id }) => findEstate(id)!.building[0]!.ZX))]).toEqual(['毛坯'])
})

it('has averages in the unit of sales or rents', async () => {
  const rental = rooms.find((one) => one.ZJ && rowOf(one).status === 5)!
  const sale = rooms.find((one) => one.SJ && rowOf(one).status === 5)!
  const average = async ({ uuid }: Room) =>
    (await guest(room.SecondRoomDetail, { id: uuid })).body.sales.ProjectAvgPrice
  expect(await average(sale)).toBeCloseTo(Number(findEstate(sale.with_room)!.DJ) / 10_000, 1)
  const { body } = await guest(room.roomProjectRoomList, { project_id: rental.with_room, house_user_type: '出租' })
  expect(await average(rental)).toBe(body.average_price)
  expect(body.average_price).toBeGreaterThan(10)
  expect(body.average_price).toBeLessThan(200)
})

it('sorts by date for the latest listings, with the projects among them', async () => {
  const listed = async (sort_type?: number) =>
    (await guest(room.findHouseList, { page: 1, limit: 500, sort_type })).body.data.map(({ id }) => findRow(id)!)
  const latest = await listed(1)
  const dates = latest.map((row) => (row.room ?? row).created_at)
  expect(dates).toEqual(dates.toSorted().toReversed())
  expect(latest).toHaveLength((await listed()).length)
})

it('sorts by price within sales, rents and projects, in this order', async () => {
  const sorted = async (sort_type: number) =>
    (await guest(room.findHouseList, { page: 1, limit: 500, sort_type })).body.data.map(({ id }) => findRow(id)!)
  const kind = (row: Row) => (!row.room ? 2 : row.room.JYLX === '出租' ? 1 : 0)
  for (const [code, up] of [
    [2, 1],
    [3, -1],
  ] as const) {
    const list = await sorted(code)
    const kinds = list.map(kind)
    expect(kinds).toEqual(kinds.toSorted())
    expect(new Set(kinds).size).toBe(3)
    for (const one of [0, 1]) {
      const prices = list.filter((row) => kind(row) === one).map((row) => priceOf(row.room!))
      expect(prices).toEqual(prices.toSorted((a, b) => up * (a - b)))
    }
  }
})

it('lists the nearest homes first for a reader who has sent a position', async () => {
  const here = { lat: 24.48, lng: 118.1 }
  const { data } = (
    await guest(room.getHouseCommonList, { type: 'ershoufang', page: 1, params: { sort_type: 10, ...here } })
  ).body
  const ways = data.map(({ uuid }) => {
    const { lat, lng } = findEstate(rooms.find((one) => one.uuid === uuid)!.with_room)!
    return distance(here, { lat: Number(lat), lng: Number(lng) })
  })
  expect(new Set(ways).size).toBeGreaterThan(1)
  expect(ways).toEqual(ways.toSorted((a, b) => a - b))
})

it('sorts the older lists as well', async () => {
  const { body } = await agent(broker.newRoomFortyEightList, { params: { limit: 100, sort_type: 7 } })
  const areas = body.data.map(({ uuid }) => areaOf(rooms.find((one) => one.uuid === uuid)!))
  expect(areas.length).toBeGreaterThan(2)
  expect(areas).toEqual(areas.toSorted((a, b) => b - a))
})

it('keeps a comment pinned that two colleagues have pinned, until one of them releases it', async () => {
  for (const comment of ['第一条', '第二条']) await reader(room.houseComment, { id: home.uuid, comment } as never)
  const comments = async () => (await agent(room.houseCommentList, { id: home.uuid })).body.data.slice(0, 2)
  const order = async () => (await comments()).map((one) => one.comment_content)
  const comment_id = (await comments())[1]!.id
  expect(await order()).toEqual(['第二条', '第一条'])
  for (const colleague of [agent, manager]) await colleague(room.TopComment, { comment_id })
  expect(await order()).toEqual(['第一条', '第二条'])
  await manager(room.TopComment, { comment_id, release: 1 })
  expect(await order()).toEqual(['第二条', '第一条'])
})
