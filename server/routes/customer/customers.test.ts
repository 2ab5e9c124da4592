import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import { writeFollow } from '../../../src/api/mechanism'
import * as room from '../../../src/api/room'
import { clientEnter, clientID } from '../../../src/api/user'
import { customerStatus, type Customer, type CustomerCooperation } from '../../../src/model/customer'
import { as } from '../../as'
import { memberOf, setOpen } from '../../data/agencies'
import { accept, addDeal, leads, clients, findClient, findWatch, invite, viewings } from '../../data/customers'
import type { Client } from '../../data/customerTypes'
import { publicFeedback } from '../../data/customerViews'
import { people, type User } from '../../data/people'
import { blocks } from '../../data/relations'
import { findRoom, rowOf, rows } from '../../data/rooms'
import { brokerAgency } from '../../samples/cast'

const [reader, agent] = people
const colleague = people.find((one) => one !== agent && memberOf(one, brokerAgency.id)?.role === 'C')!
const [asAgent, asHead] = [as(2, '安居置业'), as(3, '安居置业')]
const asColleague = as(people.indexOf(colleague) + 1, '安居置业')
const homeOf = ({ id }: { id: number }) =>
  rows.find(({ room, keeper, status }) => room && keeper === id && status === 5)!

let entered = 0
const draft = (changes: object = {}) =>
  ({
    id: 0,
    name: '测试客户',
    sex: '女',
    phone: String(13_700_000_000 + entered++),
    score: 2,
    demand: [{ GMLX: '租赁', FWLX: '住宅', MJ: '50-70' }],
    ...changes,
  }) as Customer
const enter = async (changes?: object) => findClient((await asAgent(broker.uploadClient, draft(changes))).body.data.id)!
const listed = async (params: object, caller = asAgent) =>
  (await caller(broker.clientList, { id: brokerAgency.id, params: { limit: 100, ...params } })).body.data

function cooperate(client: number) {
  const pair = { row: homeOf(colleague).id, client }
  const invitation = invite({ side: 'client', from: agent.id, rooms: [pair.row], clients: [client], ZLYJ: '40' })
  accept(invitation, pair, colleague.id)
}
const viewingOf = (client: number, changes: object = {}) => ({
  client,
  DKFY: [homeOf(agent).id],
  DKRQ: '2024-05-01 09:05',
  address: '门店',
  ...changes,
})

it.each([
  ['the own number', { phone: agent.phone }],
  ['the number of a colleague’s customer', { phone: clients.findLast((one) => one.with_user === colleague.id)!.phone }],
  ['four stars', { score: 4 }],
  ['no demand', { demand: [] }],
  ['an unknown demand type', { demand: [{ GMLX: '换房', FWLX: '住宅' }] }],
  ['half a demand type', { demand: [{ GMLX: '租赁' }] }],
  ['one demand type twice', { demand: [...draft().demand, ...draft().demand] }],
])('refuses %s, both for a new customer and in an edit', async (_, changes) => {
  const { id } = await enter()
  expect((await asAgent(broker.uploadClient, draft(changes))).status).toBe(422)
  expect((await asAgent(broker.updataClient, { ...draft(changes), id })).status).toBe(422)
})

it('stores only known fields, and accepts every sample customer unchanged', async () => {
  const client = await enter({ with_user: colleague.id, demand: [{ GMLX: '租赁', FWLX: '商铺', stray: 1 }] })
  expect(client.with_user).toBe(agent.id)
  expect(client.demand[0]).not.toHaveProperty('stray')
  for (const customer of await listed({ user: agent.id })) {
    expect((await asAgent(broker.updataClient, customer)).status).toBe(200)
    expect(findClient(customer.id)!.demand).toEqual(customer.demand)
  }
})

it('shows phone number, notes and viewings only to the agent in charge, the heads and accepted partners', async () => {
  const { id, phone } = await enter()
  const [viewing] = (await asAgent(room.uploadClientWatch, viewingOf(id))).body.data
  const reach = async (caller: typeof asAgent) => [
    JSON.stringify((await caller(clientID, { client: id })).body).includes(phone),
    JSON.stringify(await listed({}, caller)).includes(phone),
    JSON.stringify((await caller(room.getClientWatchDetail, { id: viewing })).body).includes(phone),
    (await listed({ search: phone }, caller)).length > 0,
    (await caller(writeFollow, { client: id, type: '电话', content: '未联系上' })).status === 200,
    (await caller(room.uploadClientWatch, viewingOf(id))).status === 200,
  ]
  for (const caller of [asAgent, asHead]) expect(await reach(caller)).not.toContain(false)
  for (const caller of [asColleague, as(1)]) expect(await reach(caller)).not.toContain(true)
  cooperate(id)
  expect(await reach(asColleague)).not.toContain(false)
  expect((await asColleague(broker.deleteClient, { id })).status).toBe(403)
  // A partner can't delete a viewing made by the agent in charge.
  expect((await asColleague(room.clientWatchOperate, { id: viewing!, type: 'delete' })).status).toBe(403)
  // Follow-ups show the current name of their writer.
  colleague.nickname = '已注销用户'
  const { body } = await asAgent(clientID, { client: id })
  expect(body.data.follow!.at(-1)!.name).toBe(colleague.nickname)
  expect(JSON.stringify(body)).not.toMatch(/SFZJ|ZGZJ/)
})

it('shows only the appointment to the customer who gets the itinerary', async () => {
  const { id, name } = await enter({ phone: reader.phone, name: '难缠的客户' })
  const [viewing] = (await asAgent(room.uploadClientWatch, viewingOf(id))).body.data
  await asAgent(room.clientWatchOperate, { id: viewing!, type: 'update', describe: '犹豫不决' } as never)
  const { data } = (await as(1)(room.getClientWatchDetail, { id: viewing })).body
  expect(data).toMatchObject({
    address: '门店',
    room: { uuid: homeOf(agent).room!.uuid },
    user: { phone: agent.phone },
  })
  expect(JSON.stringify(data)).not.toMatch(`${name}|犹豫不决`)
  const refused = await as(4)(room.getClientWatchDetail, { id: viewing })
  expect([refused.status, JSON.stringify(refused.body)]).toEqual([403, expect.stringContaining('另一个手机号')])
  // The agency's name shows only while the agency has passed its review.
  const agencyNamed = async () =>
    JSON.stringify((await as(1)(room.getClientWatchDetail, { id: viewing })).body.data.user)
  expect(await agencyNamed()).toContain(brokerAgency.mechanism_name)
  setOpen(brokerAgency, false)
  expect(await agencyNamed()).not.toContain(brokerAgency.mechanism_name)
  setOpen(brokerAgency, true)
  // The customer also sees a home that isn't on the shelf yet, as long as the viewing's agent may read it.
  const home = homeOf(agent)
  home.status = 1
  expect(await agencyNamed()).toContain(brokerAgency.mechanism_name)
  findWatch(viewing)!.by = reader.id
  expect((await as(1)(room.getClientWatchDetail, { id: viewing })).status).toBe(404)
  home.status = 5
  // Agents appear only with an agency that they belong to.
  expect(await agencyNamed()).not.toContain(brokerAgency.mechanism_name)
})

it('filters cooperations like customers, and deletes them with their customer', async () => {
  const { id } = await enter({ name: '合作中的客户' })
  await asAgent(room.uploadClientWatch, viewingOf(id))
  cooperate(id)
  const found = async (params: object) =>
    ((await listed({ search: '合作中', cooperate: 1, ...params })) as unknown as CustomerCooperation[]).length
  for (const params of [{}, { score: 2 }, { room_type: 2 }, { flag: 0 }, { user: colleague.id }])
    expect(await found(params)).toBe(1)
  for (const params of [
    { cooperate: 0 },
    { score: 3 },
    { room_type: 1 },
    { flag: 1 },
    { user_levele: 1 },
    { room_id: 1 },
  ])
    expect(await found(params)).toBe(0)

  await asAgent(broker.deleteClient, { id })
  expect(await found({})).toBe(0)
  expect(viewings.some(({ client }) => client === id)).toBe(false)
  expect((await asAgent(broker.clientCooperateList, {})).status).toBe(200)
})

it('finds the customers who fit the search and the filters, in the chosen order', async () => {
  const made = [
    await enter({
      name: '甲方',
      score: 3,
      group: '优质客户',
      demand: [{ GMLX: '买二手', FWLX: '住宅', XQ: '甲一小区' }],
    }),
    await enter({ name: '乙方', score: 1, group: '一般客户', demand: [{ GMLX: '租赁', FWLX: '住宅' }] }),
    await enter({ name: '丙方', score: 2, group: '其他客户', demand: [{ GMLX: '租赁', FWLX: '写字楼' }] }),
    await enter({ name: '丁方', score: 0, group: '一般客户', demand: [{ GMLX: '买新房', FWLX: '住宅' }] }),
  ]
  for (const [at, one] of made.entries())
    Object.assign(one, {
      created_at: `2024-01-0${at + 1} 08:00:00`,
      touched_at: `2024-01-1${[3, 1, 4, 2][at]} 08:00:00`,
    })
  const [, second, third, last] = made as [Client, Client, Client, Client]
  last.with_user = colleague.id
  addDeal({ by: agent.id, agency: brokerAgency.id, client: second.id, status: 1 })
  const found = async (params: object) =>
    (await listed(params)).flatMap(({ id, name }) => (made.some((one) => one.id === id) ? name[0] : [])).join('')

  for (const [params, names] of [
    [{ sort_type: 0 }, '丙甲丁乙'],
    [{ sort_type: 1 }, '乙丁甲丙'],
    [{ sort_type: 2 }, '丁丙乙甲'],
    [{ sort_type: 3 }, '甲乙丙丁'],
    [{ room_type: 1 }, '甲'],
    [{ room_type: 2 }, '乙'],
    [{ room_type: 3 }, '丙'],
    [{ room_type: 4 }, '丁'],
    [{ score: 2 }, '丙'],
    [{ user_levele: 1 }, '甲'],
    [{ flag: 1 }, '乙'],
    [{ user: colleague.id }, '丁'],
    [{ user: agent.id, sort_type: 3 }, '甲乙丙'],
    [{ search: '丙方' }, '丙'],
    [{ search: '甲一' }, '甲'],
    [{ search: third.phone }, '丙'],
    [{ status: customerStatus.inPool }, ''],
  ] as const)
    expect([params, await found(params)]).toEqual([params, names])

  // An agent's customers are in no pool, and those in the pool have no agent.
  expect((await listed({ status: customerStatus.inPool })).map(({ user }) => user?.id)).toEqual(
    clients.flatMap(({ with_user }) => (with_user ? [] : [undefined])),
  )
  const page = (at: number) => listed({ limit: 2, page: at, user: agent.id })
  expect(new Set([...(await page(1)), ...(await page(2))].map(({ id }) => id)).size).toBe(4)
  expect(await listed({}, as(1))).toEqual([])
})

it('changes, deletes and claims the named customer only, and only for those who may', async () => {
  const [one, next] = [await enter({ name: '前一位' }), await enter({ name: '后一位' })]
  const changes = { id: next.id, name: '改名', score: 3, group: '优质客户', DKQK: '本市有', from: '网络端口-同城' }
  expect((await asColleague(broker.updataClient, draft(changes))).status).toBe(403)
  expect((await asAgent(broker.updataClient, draft({ ...changes, phone: '13711112222', sex: '男' }))).status).toBe(200)
  expect([next, one.name]).toEqual([expect.objectContaining({ ...changes, phone: '13711112222', sex: '男' }), '前一位'])
  expect((await asColleague(broker.deleteClient, { id: next.id })).status).toBe(403)
  await asAgent(broker.deleteClient, { id: next.id })
  expect([clients.includes(one), clients.includes(next)]).toEqual([true, false])

  const [open, other] = clients.filter(({ with_user }) => !with_user) as [Client, Client]
  expect((await asColleague(broker.claimClient, { id: open.id })).status).toBe(200)
  expect((await asAgent(broker.claimClient, { id: open.id })).status).toBe(422)
  expect([open, other]).toMatchObject([{ with_user: colleague.id, status: customerStatus.kept }, { with_user: 0 }])
})

it('lists the viewings of one customer, one for each home, and deletes only the named one', async () => {
  const [{ id: client }, { id: another }] = [await enter(), await enter()]
  const homes = rows.filter(({ room: home, keeper, status }) => home && keeper === agent.id && status === 5).slice(0, 3)
  const arrange = async (id: number, DKFY: number[], address: string) =>
    (await asAgent(room.uploadClientWatch, viewingOf(id, { DKFY, address }))).body.data
  const ids = homes.map((one) => one.id)
  const [first, second] = await arrange(client, ids.slice(0, 2), '南门')
  await arrange(another, ids.slice(2), '北门')
  const shown = async (client_id: number) =>
    (await asAgent(room.lookRecordList, { client_id, page: 1, limit: 10 })).body.data.map((one) => [
      one.id,
      one.room?.uuid,
      one.address,
      one.DKRQ,
    ])
  const time = '2024-05-01 09:05'
  expect((await shown(client)).toSorted()).toEqual([
    [first, homes[0]!.room!.uuid, '南门', time],
    [second, homes[1]!.room!.uuid, '南门', time],
  ])
  expect(await shown(another)).toMatchObject([[expect.any(Number), homes[2]!.room!.uuid, '北门', time]])
  await asAgent(room.clientWatchOperate, { id: second!, type: 'delete' })
  expect((await shown(client)).map(([id]) => id)).toEqual([first])
})

it('publishes feedback by its status, and refuses a viewing without time or place, or of a sold home', async () => {
  const { id: client } = await enter()
  const sold = rows.find(({ status, agency, room: home }) => status === 7 && home && agency === homeOf(agent).agency)!
  const tooLate = { DKFY: [sold.id], DKRQ: '2099-01-01 10:00' }
  for (const changes of [{ DKRQ: '明天' }, { DKRQ: '2024-02-31 09:00' }, { address: ' ' }, { DKFY: [] }, tooLate])
    expect((await asAgent(room.uploadClientWatch, viewingOf(client, changes))).status).toBe(422)
  const [id] = (await asAgent(room.uploadClientWatch, viewingOf(client))).body.data
  for (const [status, DWZS] of [
    [1, '是'],
    [2, '否'],
  ] as const) {
    await asAgent(room.clientWatchOperate, { id, type: 'update', status, describe: '采光很好', DKHX: ['本房'] })
    expect((await asAgent(room.getClientWatchDetail, { id })).body.data).toMatchObject({ DWZS, DKHX: '["本房"]' })
    const isPublicFor = (me?: User) => publicFeedback(homeOf(agent).id, me).some((one) => one.id === id)
    blocks.set(reader, agent.id, true)
    // Status 1 publishes the agent's feedback, but not for readers who have blocked the agent.
    expect([isPublicFor(), isPublicFor(reader)]).toEqual([status === 1, false])
    blocks.set(reader, agent.id, false)
  }
})

it('makes leads of other users’ actions, and allows five new contacts a day', async () => {
  const home = homeOf(agent).room!
  for (const caller of [as(1), asAgent]) await caller(room.secondRoomOperate, { id: home.id, type: 'like' })
  const groups = (await asAgent(broker.clientActionList, { page: 1, limit: 100 })).body.data
  expect(groups.length).toBeGreaterThan(10)
  expect(groups[0].userList[0]).toMatchObject({ action: 'like', user: { id: reader.id } })

  const waiting = leads.filter((one) => !one.status && rowOf(findRoom(one.room)!).keeper === agent.id)
  const contacts = [...new Map(waiting.map((one) => [one.by, one])).values()].slice(0, 6)
  const answers = []
  for (const { id } of contacts) answers.push((await asAgent(broker.updataClientStatus, { id, status: 1 })).status)
  expect(answers).toEqual([200, 200, 200, 200, 200, 422])
  expect(contacts.map(({ status }) => status)).toEqual([1, 1, 1, 1, 1, 0])
  const may = async (contact_uid: number) => (await asAgent(broker.userContactLimit, { contact_uid })).body.data
  expect([await may(contacts[0].by), await may(contacts[5].by)]).toEqual([true, false])
})

it('finds leads by the kind of listing, its name and the user, and only those of own listings', async () => {
  const found = async (params: object, caller = asAgent) =>
    (await caller(broker.clientActionList, { page: 1, limit: 100, ...params })).body.data
  const all = await found({})
  const kindOf = ({ house: { hand_house: home } }: (typeof all)[0]) => (home!.LRLX === '住宅' ? home!.JYLX : '商办')
  for (const [at, kind] of ['出售', '出租', '商办'].entries()) {
    const fitting = all.filter((one) => kindOf(one) === kind)
    expect(fitting).not.toEqual([])
    expect(await found({ room_type: at + 1 })).toEqual(fitting)
  }
  const { house, userList } = all.at(-1)!
  for (const search of [house.hand_house!.name!, userList[0]!.user.nickname!]) {
    const hits = await found({ search })
    expect(hits.length).toBeLessThan(all.length)
    expect(hits.map((one) => one.house.uuid)).toContain(house.uuid)
  }
  expect((await found({}, asColleague)).map((one) => one.house.uuid)).not.toContain(house.uuid)
})

it.each([
  ['买二手', '住宅', { XLZJ_ZONG: '1000-2000', XLZJ_ZU: '', XLDJ: '', JS: '3居-3居' }],
  ['租赁', '住宅', { XLZJ_ZONG: '', XLZJ_ZU: '1-5000', XLDJ: '', JS: '3居-3居' }],
  ['租赁', '商铺', { XLZJ_ZONG: '', XLZJ_ZU: '1-5000', XLDJ: '90-120', JS: '' }],
])('converts the older form into a customer: %s %s', async (way, type, wish) => {
  const prices = { total_price: '1000万-2000万', rent: '1-5000元/月', unit_price: '90-120元/平/月' }
  const body = {
    name: '老表单',
    phone: draft().phone,
    sex: '女士',
    score: 5,
    loan: '本市有',
    area: '200平以上',
    room: '3居 4室',
  }
  expect((await asAgent(clientEnter, { ...body, ...prices, way, type })).status).toBe(200)
  expect(clients[0]).toMatchObject({
    sex: '女',
    score: 3,
    DKQK: '本市有',
    demand: [{ GMLX: way, FWLX: type, MJ: '200', ...wish }],
  })
})
