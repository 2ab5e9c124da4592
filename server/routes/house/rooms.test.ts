import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import { homeSearch } from '../../../src/api/public'
import * as room from '../../../src/api/room'
import { noticeMessageList } from '../../../src/api/user'
import { as } from '../../as'
import { findEstate } from '../../data/projects'
import { findRoom, findRow, rooms, rowOf, rows } from '../../data/rooms'
import type { Room, Row } from '../../data/roomTypes'
import { distance } from '../../map/places'
import { areaOf, priceOf } from './roomFilter'
import { members } from '../../data/agencies'
import { wares } from '../../data/wares'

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

it('lists a community’s homes of one kind, and counts them', async () => {
  const { with_room, LRLX, JYLX } = home
  const names = (list: readonly { name?: string }[]) => list.map(({ name }) => name).toSorted()
  const there = rooms.filter((one) => one.with_room === with_room && rowOf(one).status === 5)
  const offered = names(there.filter((one) => one.JYLX === JYLX && one.LRLX === LRLX))
  expect(names((await guest(room.getRoomList, { project: with_room, JYLX, LRLX, limit: 50 })).body.data)).toEqual(
    offered,
  )
  for (const trade of ['出售', '出租'] as const) {
    const { body } = await guest(room.roomProjectRoomList, { project_id: with_room, house_user_type: trade, limit: 50 })
    const wanted = names(there.filter((one) => one.JYLX === trade))
    expect([names(body.data), body.total]).toEqual([wanted, wanted.length])
  }
})

it('lists only the agency’s or the agent’s own offers', async () => {
  const [own, other] = [
    rowOf(home),
    rows.find(({ agency, status }) => agency && agency !== home.with_mechanism && status === 5)!,
  ]
  for (const { agency, keeper } of [own, other]) {
    const offers = async (of: object) =>
      new Set((await guest(room.findHouseList, { limit: 200, ...of })).body.data.map(({ id }) => findRow(id)!))
    const shelf = rows.filter(({ status }) => status === 5)
    expect(await offers({ with_mechanism: agency })).toEqual(new Set(shelf.filter((row) => row.agency === agency)))
    expect(await offers({ with_user: keeper })).toEqual(new Set(shelf.filter((row) => row.keeper === keeper)))
  }
})

it('keeps a reader’s collection and likes, each home under its kind', async () => {
  const { id: project } = findEstate(61036)!
  const collected = async (call: typeof reader, room_type?: 1 | 2 | 3 | 4) =>
    (await call(room.roomCollectList, { room_type })).body.data.map((row) => row.hand_house?.uuid ?? row.project!.id)
  const rental = rooms.find((one) => one.LRLX === '商铺' && one.JYLX === '出租' && rowOf(one).status === 5)!
  const before = [await collected(as(4)), await collected(as(5))]
  const sale = rooms.find((one) => one.SJ && rowOf(one).status === 5 && !before[0]!.includes(one.uuid))!
  for (const { id } of [sale, rental])
    expect((await as(4)(room.secondRoomOperate, { id, type: 'collect' })).status).toBe(200)
  await as(4)(room.secondRoomOperate, { id: sale.id, type: 'like' })
  await as(4)(room.projectNewOperate, { id: project, type: 'collect' })
  expect(await collected(as(4), 1)).toContain(sale.uuid)
  expect(await collected(as(4), 1)).not.toContain(rental.uuid)
  expect(await collected(as(4), 4)).toContain(rental.uuid)
  expect(await collected(as(4), 2)).toEqual([project])
  expect(await collected(as(5))).toEqual(before[1])
  const marks = async (call: typeof reader, { id }: Room) => {
    const { is_like, is_flow, like_count } = (await call(room.SecondRoomDetail, { id })).body.data
    return { is_like, is_flow, like_count }
  }
  const like_count = sale.like_count! + 1
  expect(await marks(as(4), sale)).toEqual({ is_like: true, is_flow: true, like_count })
  expect(await marks(as(5), sale)).toEqual({ is_like: false, is_flow: false, like_count })
  expect(await marks(as(4), rental)).toMatchObject({ is_like: false, is_flow: true })

  await as(4)(room.secondRoomOperate, { id: sale.id, type: 'uncollect' })
  await as(4)(room.secondRoomOperate, { id: sale.id, type: 'unlike' })
  expect(await marks(as(4), sale)).toEqual({ is_like: false, is_flow: false, like_count: sale.like_count })
  expect(await collected(as(4), 4)).toContain(rental.uuid)
  expect((await guest(room.secondRoomOperate, { id: sale.id, type: 'collect' })).status).toBe(401)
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

it('lets only the agency pin a comment, and shows a reader’s likes and answers at their comment', async () => {
  const comments = async (call: typeof reader) => (await call(room.houseCommentList, { id: home.uuid })).body.data
  const [first, second] = await comments(reader)
  expect((await reader(room.TopComment, { comment_id: second!.id })).status).toBe(403)
  await reader(room.ershoufangLike, { id: second!.id })
  const liked = async (call: typeof reader) => (await comments(call)).slice(0, 2).map(({ is_like }) => is_like)
  expect([await liked(reader), await liked(agent)]).toEqual([
    [false, true],
    [false, false],
  ])
  await agent(room.houseCommentReply, { id: home.uuid, commentId: first!.id, comment: '谢谢' } as never)
  const answer = (await comments(reader)).find(({ comment_content }) => comment_content === '谢谢')
  expect(answer).toMatchObject({ parent_id: first!.id, comment_user: { comment_user_id: 1002 } })
})

it('sends a reward to the agent who looks after the home, or to the project’s creator', async () => {
  const rental = rooms.find((one) => one.ZJ && one.with_mechanism && rowOf(one).status === 5 && one.with_user !== 1002)!
  const project = findEstate(61036)!
  for (const [group, id, seller] of [
    ['SECOND_HOUSE_REWARD', rental.id, rowOf(rental).keeper],
    ['NEW_HOUSE_REWARD', project.id, project.with_user],
  ] as const) {
    const { commodity } = (await reader(broker.rewardGroup, { group, reward_type_id: id })).body.data!
    expect(wares.find((ware) => ware.id === commodity)).toMatchObject({ kind: group, about: String(id), seller })
  }
})
