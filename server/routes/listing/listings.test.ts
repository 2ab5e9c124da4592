import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import * as room from '../../../src/api/room'
import { dealType } from '../../../src/model/customer'
import { listingStatus } from '../../../src/model/room'
import { roomTrade } from '../../../src/tables/filters/workbench'
import type { FilterOption } from '../../../src/tables/types'
import { as } from '../../as'
import { agencies } from '../../data/agencies'
import { clients, deals } from '../../data/customers'
import { people } from '../../data/people'
import { enterRoom, findRow, rows } from '../../data/rooms'
import type { Room, Row } from '../../data/roomTypes'
import { ago } from '../../data/seed'

const [agent, head, outsider] = [as(2, '安居置业'), as(3, '安居置业'), as(3, '澜湾地产')]
const [, me] = people
const agency = agencies.find(({ PPMC }) => PPMC === '安居置业')!.id
const { onShelf, offShelf, sold, deleted, inPool, inReview } = listingStatus

const found = async (params: object, list = room.adminAllHouse, caller = agent) =>
  (await caller(list, { params: { limit: 500, with_mechanism: agency, ...params } })).body.data.map(({ id }) =>
    findRow(id)!,
  )
const isRecent = ({ created_at }: Row) => created_at > ago(2)

it.each<[object, (row: Row) => unknown]>([
  [{}, ({ keeper }) => keeper],
  [{ status: offShelf }, ({ status, keeper }) => status === offShelf && keeper],
  [{ status: sold }, ({ status, keeper }) => status === sold && keeper],
  [{ status: inPool }, ({ keeper }) => !keeper],
  [{ '48flag': 1 }, (row) => row.keeper && isRecent(row)],
  [{ with_user: me!.id }, ({ keeper }) => keeper === me!.id],
  [{ sort_room_use_type: 1 }, ({ room: one, keeper }) => keeper && one?.LRLX === '住宅' && one.JYLX === '出售'],
  [
    { business_flag: 1, sort_room_use_type: 6 },
    ({ room: one, keeper }) => keeper && one?.LRLX === '写字楼' && one.JYLX === '出租',
  ],
])('lists all the agency’s listings that fit %j, and no others', async (params, fits) => {
  const wanted = rows.filter((row) => row.agency === agency && row.status !== deleted && fits(row))
  expect(wanted.length).toBeGreaterThan(0)
  expect(new Set(await found(params))).toEqual(new Set(wanted))
})

it.each([
  ['总价由低到高', ({ SJ }: Room) => SJ!, 1],
  ['单价由高到低', ({ SJ, MJ }: Room) => SJ! / Number(MJ), -1],
  ['面积由大到小', ({ MJ }: Room) => Number(MJ), -1],
  ['房型由小到大', ({ HX }: Room) => Number.parseInt(HX!), 1],
] as const)('sorts an agency’s homes for sale: %s', async (order, figure, up) => {
  const sort_type = (roomTrade.find(({ name }) => name === '排序')!.submenu as FilterOption[]).find(
    ({ name }) => name === order,
  )!.value
  const figures = (await found({ sort_room_use_type: 1, sort_type })).map((row) => figure(row.room!))
  expect(new Set(figures).size).toBeGreaterThan(1)
  expect(figures).toEqual(figures.toSorted((a, b) => up * (a - b)))
})

it('deletes the named listing from all lists, but no sold one', async () => {
  const [first, next] = ['东窗', '西窗'].map((name) =>
    enterRoom({ name, LRLX: '住宅', JYLX: '出售', SJ: 300, MJ: 80 }, me!, agency),
  ) as [Row, Row]
  Object.assign(first, { status: onShelf })
  Object.assign(next, { status: onShelf })
  expect((await as(1)(room.deleteRoom, { id: next.room!.uuid })).status).toBe(403)
  expect((await agent(room.deleteRoom, { id: next.room!.uuid })).status).toBe(200)
  for (const list of [room.adminAllHouse, room.adminMyHouse]) {
    const listed = await found({}, list)
    expect([first, next].map((row) => listed.includes(row))).toEqual([true, false])
  }
  first.status = sold
  expect((await agent(room.deleteRoom, { id: first.room!.uuid })).status).toBe(422)
  expect(first.status).toBe(sold)
})

it('offers a listing only after its review, and only if the agency has bought the service', async () => {
  const theirs = agencies.find(({ PPMC }) => PPMC === '澜湾地产')!.id
  for (const [call, owner, code] of [
    [agent, agency, undefined],
    [outsider, theirs, 500111],
  ] as const) {
    const row = enterRoom(
      { name: '新房源', LRLX: '住宅', JYLX: '出售', SJ: 300, MJ: 80 },
      people[owner === agency ? 1 : 2]!,
      owner,
    )
    row.status = inReview
    const offer = () => call(broker.updateStatusByStatus, { id: row.id, room_status: onShelf })
    expect((await offer()).status).toBe(422)
    expect(row.status).toBe(inReview)
    row.status = listingStatus.toShelve
    expect((await offer()).body).toMatchObject(code ? { code } : { message: 'success' })
    expect(row.status).toBe(code ? listingStatus.toShelve : onShelf)
  }
})

it('adds an agent’s note to the named listing, with its writer', async () => {
  const [one, other] = rows.filter((row) => row.room && row.keeper === me!.id && row.status === onShelf) as [Row, Row]
  const notes = async ({ room: home }: Row) =>
    (await head(broker.ershoufangRoom, { ershoufang: home!.uuid })).body.data.follow!
  const before = await notes(one)
  await agent(broker.newRoomFollow, { id: other.room!.id, info: '钥匙在店里', type: 'ershoufang' })
  expect((await notes(other)).at(-1)).toMatchObject({ info: '钥匙在店里', user: { nickname: me!.nickname } })
  expect(await notes(one)).toEqual(before)
})

it.each([
  ['出售', { CJZJ: '368.5', CJRQ: '2026-03-05' }, { CJZJ: 368.5, ZJ: 0, type_flag: dealType.sale }],
  [
    '出租',
    { CJZJ: '4200', CJRQ: '2026-03-05', ZQ: ['2026-04-01', '2027-03-31'] },
    { CJZJ: 4200, ZJ: 4200, type_flag: dealType.rent, ZQ: '["2026-04-01","2027-03-31"]' },
  ],
] as const)('stores each value of the contract for a home: %s', async (trade, terms, stored) => {
  const row = rows.find(
    ({ room: home, keeper, status }) => home?.JYLX === trade && keeper === me!.id && status === onShelf,
  )!
  const buyer = clients.find(({ with_user }) => with_user === me!.id)!
  const sums = { area: '88', YJZE: '5000', real_kickback: '4000', FWF: '300', real_service_fee: '200' }
  const deal = { type: 1, ershoufang: row.room!.uuid, KY: buyer.id, HTFJ: ['a.pdf'] }
  const { CJRQ: _date, ...undated } = terms
  expect((await agent(broker.dealRoom, { ...deal, ...sums, ...undated } as never)).status).toBe(422)
  expect(row.status).toBe(onShelf)
  await agent(broker.dealRoom, { ...deal, ...sums, ...terms } as never)
  const numbers = { area: 88, YJZE: 5000, real_kickback: 4000, FWF: 300, real_service_fee: 200 }
  expect(deals[0]).toMatchObject({
    ...numbers,
    ...stored,
    row: row.id,
    client: buyer.id,
    buy_user: buyer.name,
    sell_user: row.room!.YZXM,
    room_name: row.room!.name,
    HTFJ: ['a.pdf'],
    by: me!.id,
    agency,
  })
  expect(row.status).toBe(sold)
})
