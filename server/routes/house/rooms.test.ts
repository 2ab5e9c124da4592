import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import * as room from '../../../src/api/room'
import { noticeMessageList } from '../../../src/api/user'
import { as } from '../../as'
import { members } from '../../data/agencies'
import { findRow, rooms, rowOf, rows } from '../../data/rooms'

const [guest, reader, agent, manager] = [as(0), as(1), as(2), as(3)]
const home = rooms.find((one) => one.with_mechanism && one.LRLX === '住宅' && rowOf(one).status === 5)!
const shop = rooms.find((one) => one.with_mechanism && one.LRLX === '商铺' && rowOf(one).status === 5)!

it('tells only the listing’s agency who owns it', async () => {
  const detail = { ershoufang: home.uuid }
  // The reader has a listing too.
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

it('moves a listing only along its way, by those who may', async () => {
  const turn = (call: typeof agent, id: number, room_status: 1 | 5 | 6 | 7 | 8) =>
    call(broker.updateStatusByStatus, { id, room_status })
  const shelved = rows.find(({ keeper, status }) => keeper === 1002 && status === 5)!
  expect((await turn(reader, shelved.id, 6)).status).toBe(403)
  expect((await turn(agent, shelved.id, 5)).status).toBe(422)
  expect((await turn(agent, shelved.id, 7)).status).toBe(422)
  expect((await turn(agent, shelved.id, 6)).status).toBe(200)
  expect((await turn(agent, shelved.id, 5)).status).toBe(200)

  const open = rows.find(({ keeper, agency }) => !keeper && agency)!
  expect((await turn(reader, open.id, 1)).status).toBe(403)
  expect((await turn(agent, open.id, 1)).status).toBe(200)
  expect((await turn(manager, open.id, 1)).status).toBe(403)
  expect((await agent(broker.salesCenterUpdateStatus, { id: open.id, status: 4 })).status).toBe(403)
  expect((await manager(broker.salesCenterUpdateStatus, { id: open.id, status: 4 })).body.data).toEqual({ status: 4 })
  expect(findRow(open.id)!.keeper).toBe(1002)
})

it('takes the rights to an agency’s listings from who has left it', async () => {
  const entry = rows.find(({ room: one, keeper, status }) => one && keeper === 1002 && status === 5)!
  const at = members.findIndex(({ uid }) => uid === 1002)
  const [left] = members.splice(at, 1)
  const { body } = await agent(broker.ershoufangRoom, { ershoufang: entry.room!.uuid })
  expect(body.data).not.toHaveProperty('YZSJ')
  expect((await agent(broker.updateStatusByStatus, { id: entry.id, room_status: 8 })).status).toBe(403)
  members.splice(at, 0, left!)
})

it('tells those who asked for it of a new price, by a page of the app alone', async () => {
  const { id } = rowOf(home)
  const path = `/pages/houseDetail/roomDetail/index?id=${home.uuid}`
  const subscribe = (to: string) => reader(room.getInfoNotice, { message: '变价提醒订阅成功', path: to, id })
  expect((await subscribe('https://elsewhere.test/')).status).toBe(422)
  expect((await subscribe(path)).status).toBe(200)
  const price = home.JYLX === '出售' ? { SJ: '388' } : { ZJ: '3880' }
  await agent(room.SecondRoomEdit, { id: home.uuid, room: price, info: {}, rent: {} })
  const [message] = (await reader(noticeMessageList, { type: 'notify', page: 1 })).body.data
  expect(message!.data).toMatchObject({ title: '变价提醒', path })
  expect(message!.data.content).toContain('388')
})

it('asks a person to buy the service before a new listing goes on shelf', async () => {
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
