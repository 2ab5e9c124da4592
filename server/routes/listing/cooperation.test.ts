import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import {
  adminAllHouse,
  adminMyHouse,
  editHouse,
  getClientWatchDetail,
  lookRecordList,
  SecondBusinessEdit,
  SecondRoomDetail,
  SecondRoomEdit,
  uploadClientWatch,
} from '../../../src/api/room'
import { as } from '../../as'
import { closePairs } from '../../data/cooperations'
import { accept, addClient, addNote, clients, deals, findClient, invitations, invite } from '../../data/customers'
import { messages } from '../../data/messages'
import { people } from '../../data/people'
import { blocks } from '../../data/relations'
import { enterRoom, findRow, rows } from '../../data/rooms'
import { agencies, members } from '../../data/agencies'

const [, agent, head] = people.map(({ id }) => id) as [number, number, number]
const homesOf = (id: number) =>
  rows.filter(({ room, keeper, status }) => room?.SJ && keeper === id && status === 5).map((row) => row.id)
const customersOf = (id: number) => clients.filter(({ with_user }) => with_user === id).map((client) => client.id)

it('lets the other side’s agent accept an invitation for several customers, one at a time', async () => {
  const [first, second] = customersOf(agent) as [number, number]
  const invitation = invite({ side: 'room', from: head, rooms: homesOf(head).slice(0, 1), clients: [first, second] })
  const confirm = async (account: number, client_id?: number) =>
    (await as(account)(broker.inviteConfirm, { invite: invitation.uuid, client_id })).status

  // Neither its sender nor a colleague or a stranger may accept this invitation.
  for (const account of [3, 14, 1]) expect(await confirm(account, first)).toBe(403)
  expect(await confirm(2, customersOf(agent)[2])).toBe(422)
  expect([await confirm(2, first), await confirm(2, first)]).toEqual([200, 200])
  expect(invitation.accepted.map(({ client }) => client)).toEqual([first])
  expect(await confirm(2, second)).toBe(200)
  expect(invitation.accepted).toHaveLength(2)
})

it('accepts only the caller’s own customers or listings when the call names none', async () => {
  const rooms = [homesOf(agent)[0]!, homesOf(head)[0]!]
  const invitation = invite({ side: 'client', from: head, rooms, clients: customersOf(head).slice(0, 1) })
  await as(3)(broker.clientConfirmCooperate, { uuid: invitation.uuid })
  expect(invitation.accepted).toMatchObject([{ row: rooms[1], by: head }])
  await as(2)(broker.clientConfirmCooperate, { uuid: invitation.uuid, room_id: rooms[0] })
  expect(invitation.accepted[1]).toMatchObject({ row: rooms[0], by: agent })
})

const [asAgent, asHead] = [as(2, '安居置业'), as(3, '安居置业')]
/** An ordinary member of the agency. */
const colleague = members.find(({ role, uid }) => role === 'C' && uid !== agent)!.uid
const asColleague = as(people.findIndex(({ id }) => id === colleague) + 1, '安居置业')

const inviteFor = (room: number, client: number[], ZLYJ = '40') =>
  asAgent(broker.roomInviteCooperate, { model: 'ershoufang', room, client, ZLYJ })
async function cooperate(room: number, client: number[]) {
  const { invite: uuid } = (await inviteFor(room, client)).body.data
  await asHead(broker.inviteConfirm, { invite: uuid })
  return uuid
}
const partnersIn = async (uuid: string) =>
  (await asAgent(adminAllHouse, { params: { cooperate: 1, limit: 100 } })).body.data
    .filter(({ cooperate_uuid }) => cooperate_uuid === uuid)
    .map(({ cooperate_user }) => cooperate_user?.id)

it('accepts invitations from the agent of one side, and a share of 100% only from the agent of both', async () => {
  const [own, other] = [homesOf(agent)[0]!, homesOf(head)[0]!]
  const [mine, theirs] = [customersOf(agent)[0]!, customersOf(head)[0]!]
  const cases = [
    [other, theirs, '40', 403],
    [own, theirs, '100', 422],
    [own, theirs, '4x', 422],
    [own, theirs, '', 422],
    [other, mine, '0', 200],
    [own, mine, '100', 200],
  ] as const
  for (const [room, client, ZLYJ, status] of cases) expect((await inviteFor(room, [client], ZLYJ)).status).toBe(status)
})

it('refuses invitations from outside for a listing in review, and between users who have blocked each other', async () => {
  const outsider = people.find(({ phone }) => phone === '13950117318')!
  const agency = agencies.find(({ PPMC }) => PPMC === '澜湾地产')!
  const person = { name: '客', phone: '13511112222', sex: '男', score: 0 } as const
  const client = addClient({ ...person, demand: [] }, outsider, agency.id)
  const row = findRow(homesOf(agent)[0])!
  Object.assign(row.room!, { ZLYJ: '50' })
  const offer = { client: client.id, room: [{ room_id: row.id }], ZLYJ: '50' }
  const invited = async (status: 1 | 5) => {
    row.status = status
    return (await as(people.indexOf(outsider) + 1, agency.PPMC)(broker.clientInviteCooperate, offer as never)).status
  }
  expect([await invited(1), await invited(5)]).toEqual([403, 200])

  const offered = async () => JSON.stringify((await asAgent(broker.clientCooperateList, {})).body)
  expect(await offered()).toContain(outsider.nickname)
  blocks.set({ id: agent }, outsider.id, true)
  expect(await offered()).not.toContain(outsider.nickname)
  expect(await invited(5)).toBe(403)
  expect((await asAgent(broker.clientConfirmCooperate, { uuid: invitations[0]!.uuid })).status).toBe(422)
})

it('ends only one cooperation, only for a partner, and by every id of the listing', async () => {
  const row = findRow(homesOf(agent)[0])!
  const [first, second] = customersOf(head) as [number, number]
  const uuid = await cooperate(row.id, [first, second])
  const end = { invite: uuid, ZZYY: '', client_id: first, room_id: row.room!.id }

  expect((await asColleague(broker.inviteRoomEnd, end)).status).toBe(403)
  expect((await asAgent(broker.inviteRoomEnd, { ...end, room_id: homesOf(head)[0] })).status).toBe(422)
  expect((await asAgent(broker.inviteRoomEnd, end)).status).toBe(200)
  expect(await partnersIn(uuid)).toEqual([second])
  expect((await asHead(broker.inviteConfirm, { invite: uuid, client_id: first })).status).toBe(422)
})

it('stores a deal with another agency’s customer, and ends the listing’s other cooperations', async () => {
  const row = findRow(homesOf(agent)[0])!
  const [stranger] = customersOf(head) as [number]
  const rival = people.find(({ card_name }) => card_name === '潘少聪')!
  const { id: KY } = addClient({ name: '客户乙', demand: [] } as never, rival, 5003)
  const { uuid: cooperate_uuid } = invite({ side: 'client', from: rival.id, rooms: [row.id], clients: [KY] })
  await asAgent(broker.clientConfirmCooperate, { uuid: cooperate_uuid })
  const terms = { type: 1, ershoufang: row.room!.uuid, KY, cooperate_uuid, CJRQ: '2026-03-05', CJZJ: '368.5' } as const

  expect((await asColleague(broker.dealRoom, terms)).status).toBe(403)
  expect((await asAgent(broker.dealRoom, { ...terms, KY: stranger })).status).toBe(422)
  await asAgent(broker.dealRoom, { ...terms, ZQ: '2026-03-05,2027-03-04', status: 2, ABC: 'x' })
  expect(deals[0]).toMatchObject({ row: row.id, status: 1, CJZJ: 368.5, ZQ: '["2026-03-05","2027-03-04"]' })
  expect(deals[0]).not.toHaveProperty('ABC')
  const { kyInfo } = (await asHead(broker.contractDetail, { contract_id: deals[0]!.id })).body.data
  expect(kyInfo).toMatchObject({ name: '客户乙', manage: { machanism_user: { XM: '潘少聪' } } })
  expect([row.status, await partnersIn(cooperate_uuid)]).toEqual([7, []])
})

it('shows the contract to the partner who has recorded the deal, as the agent of their own agency', async () => {
  const row = findRow(homesOf(agent)[0])!
  const rival = people.find(({ card_name }) => card_name === '潘少聪')!
  const { id: client } = addClient({ name: '客户丙', demand: [] } as never, rival, 5003)
  const { uuid } = invite({ side: 'client', from: rival.id, rooms: [row.id], clients: [client] })
  await asAgent(broker.clientConfirmCooperate, { uuid })
  const form = { invite: uuid, room_id: row.id, HTBH: 'A2', HTJE: '3685000', CJYJ: '5', CJRQ: '2026-03-05' }
  const asRival = as(people.indexOf(rival) + 1, '澜湾地产')
  await asRival(broker.inviteDeal, form)
  for (const call of [asRival, asAgent]) {
    const contract = (await call(broker.contractList, { page: 1 } as never)).body.data.find(
      ({ id }) => id === deals[0]!.id,
    )
    expect(contract).toMatchObject({
      machanism: { XM: '潘少聪', machanism_name: '厦门澜湾地产开发有限公司' },
      roomInfo: { manage: { machanism_user: { XM: '林晓雯' } } },
    })
  }

  // After the signing agent has left the agency, the other agency sees the nickname in place of the real name.
  const place = members.findIndex(({ uid, mechanism_id }) => uid === rival.id && mechanism_id === 5003)
  const [left] = members.splice(place, 1)
  rival.nickname = '小潘'
  const { data } = (await asAgent(broker.contractDetail, { contract_id: deals[0]!.id })).body
  expect(data.machanism).toMatchObject({ XM: '小潘' })
  members.splice(place, 0, left!)
  rival.nickname = '潘少聪'
  row.status = 5
})

it('converts the sums of a cooperation’s deal into the units of a contract', async () => {
  const row = findRow(homesOf(agent)[0])!
  const uuid = await cooperate(row.id, customersOf(head).slice(0, 1))
  const form = { invite: uuid, room_id: row.room!.id, HTBH: 'A1', HTJE: '3685000', CJYJ: '5.51', CJRQ: '2026-03-05' }
  expect((await asColleague(broker.inviteDeal, form)).status).toBe(403)
  await asHead(broker.inviteDeal, form)
  expect([row.status, deals[0]]).toMatchObject([7, { row: row.id, CJZJ: 368.5, YJZE: 55_100, HTBH: 'A1' }])
})

it('shows each partner their own share, and for a deal that of the customer’s side', async () => {
  const { id, agency } = findRow(homesOf(agent)[0])!
  const uuid = await cooperate(id, customersOf(head).slice(0, 1))
  const share = async (call: typeof asAgent, room_id?: number) => {
    const { data } = (await call(broker.clientList, { id: agency, params: { cooperate: 1, room_id, limit: 100 } })).body
    return data.find(({ cooperate_uuid }) => cooperate_uuid === uuid)
  }
  const shares = [await share(asAgent, id), await share(asAgent), await share(asHead)]
  expect(shares).toMatchObject([{ ZLYJ: '60' }, { ZLYJ: '40' }, { ZLYJ: '60' }])
})

it('shows each of several partners only their own part of an invitation', async () => {
  const partners = members.filter(({ role, uid }) => role === 'C' && uid !== agent && homesOf(uid).length).slice(0, 2)
  const homes = partners.map(({ uid }) => homesOf(uid)[0]!)
  const customer = addClient({ name: '程', sex: '女', phone: '13900000071', score: 1, demand: [] }, { id: agent }, 5001)
  const { uuid } = invite({ side: 'client', from: agent, rooms: homes, clients: [customer.id] })
  for (const [at, { uid }] of partners.entries()) {
    const call = as(people.findIndex(({ id }) => id === uid) + 1, '安居置业')
    const offer = async () => (await call(broker.clientCooperateList, { params: { invite: uuid } })).body.data[0]!
    const own = [findRow(homes[at])!.room!.id]
    const idsIn = ({ room }: Awaited<ReturnType<typeof offer>>) => room.map(({ ershoufang }) => ershoufang.id)
    expect(idsIn(await offer())).toEqual(own)
    await call(broker.clientConfirmCooperate, { uuid })
    expect(idsIn(await offer())).toEqual(own)
    expect(await offer()).toMatchObject({ to: { id: uid } })
  }
})

it('shows a private owner which agents offer the home, until the owner ends that', async () => {
  const reader = people[0]!.id
  const own = rows.find(({ room, keeper, agency, status }) => room && !agency && keeper === reader && status === 5)!.id
  const offer = { client: customersOf(agent)[0]!, room: [{ room_id: own }], ZLYJ: '50' }
  const { invite: uuid } = (await asAgent(broker.clientInviteCooperate, offer as never)).body.data
  await as(1)(broker.clientConfirmCooperate, { uuid })
  const offering = async () =>
    (await as(1)(adminAllHouse, { params: { cooperate: 1 } })).body.data.map((one) => one.cooperate_user?.user?.id)
  expect(await offering()).toEqual([agent])
  await as(1)(broker.inviteRoomEnd, { invite: uuid, room_id: own, ZZYY: '' })
  expect(await offering()).toEqual([])

  // The owner and the agency find the sale among their contracts. The agent doesn't find it while acting as a private
  // person.
  const { invite: sale } = (await asAgent(broker.clientInviteCooperate, { ...offer, ZLYJ: '60' } as never)).body.data
  await as(1)(broker.clientConfirmCooperate, { uuid: sale })
  await asAgent(broker.inviteDeal, { invite: sale, room_id: own, HTBH: 'C', HTJE: '1', CJYJ: '1', CJRQ: '2026-03-05' })
  const reads = async (call: typeof asAgent) =>
    (await call(broker.contractList, { page: 1 } as never)).body.data.some(({ id }) => id === deals[0]!.id)
  expect(await Promise.all([as(1), asAgent, asHead, as(2)].map(reads))).toEqual([true, true, true, false])
})

it('records the deal of the right customer, and divides the commission as agreed', async () => {
  const [row, buyers] = [findRow(homesOf(agent)[0])!, customersOf(head).slice(0, 2)]
  const uuid = await cooperate(row.id, buyers)
  const earned = async () => {
    const { data } = (await asHead(broker.managementList, { month: Date.now() })).body.data
    return [agent, head].map((id) => data.find(({ with_user }) => with_user === id)!.receivablesTotal)
  }
  const before = await earned()
  const terms = { HTBH: 'B', HTJE: '1', CJYJ: '6', CJRQ: '2026-03-05' }
  const { id: other } = addClient({ name: '客户丁', demand: [] } as never, { id: colleague }, row.agency)
  const offer = invite({ side: 'room', from: agent, rooms: [row.id], clients: [other] })
  accept(offer, { row: row.id, client: other }, colleague)
  await asAgent(broker.inviteDeal, { invite: uuid, room_id: row.id, client_id: buyers[1], ...terms })
  expect(deals[0]).toMatchObject({ row: row.id, client: buyers[1] })
  const told = (uid: number) => messages.find(({ to }) => to === uid)
  expect(told(head)).toMatchObject({ title: '合作已成交' })
  expect(told(colleague)).toMatchObject({ title: '合作已终止', content: expect.stringContaining('已成交') })
  expect((await earned()).map((sum, at) => sum - before[at]!)).toEqual([24_000, 36_000])

  // If a contract is cancelled, the agents who earned its commission lose it, even if the customer has another agent by
  // now.
  findClient(buyers[1])!.with_user = colleague
  await asAgent(broker.contractUpdate, { contract_id: deals[0]!.id, status: 3, lose_efficacy: '贷款未获批' } as never)
  expect(await earned()).toEqual(before)
  expect(messages[0]).toMatchObject({ to: head, title: '合作已失效', content: expect.stringContaining('贷款未获批') })

  // The agent of both listing and customer earns the whole commission, even if a colleague records the deal.
  const [home, [client]] = [homesOf(agent)[0]!, customersOf(agent)]
  const { invite: own } = (await inviteFor(home, [client!], '100')).body.data
  await asAgent(broker.inviteConfirm, { invite: own })
  await asHead(broker.inviteDeal, { invite: own, room_id: home, client_id: client!, ...terms })
  expect((await earned()).map((sum, at) => sum - before[at]!)).toEqual([60_000, 0])
})

it('refuses to end a cooperation or sell its listing after the partner has left the agency', async () => {
  const row = findRow(homesOf(agent)[0])!
  const uuid = await cooperate(row.id, customersOf(head).slice(0, 1))
  const at = members.findIndex(({ uid, mechanism_id }) => uid === agent && mechanism_id === row.agency)
  const [left] = members.splice(at, 1)
  const sold = await as(2)(broker.inviteDeal, {
    invite: uuid,
    room_id: row.id,
    HTBH: 'A',
    HTJE: '1',
    CJYJ: '0',
    CJRQ: '2026-03-05',
  })
  const ended = await as(2)(broker.inviteEnd, { invite: uuid, ZZYY: '' })
  members.splice(at, 0, left!)
  expect([sold.status, ended.status, row.status]).toEqual([403, 403, 5])
})

it('shows the customer’s notes to a partner only during the cooperation', async () => {
  const rival = people.find(({ card_name }) => card_name === '潘少聪')!
  const { mechanism_id } = members.find(({ uid }) => uid === rival.id)!
  const fields = { name: '客户甲', sex: '男', phone: '13977000001', score: 1, demand: [] } as const
  const client = addClient({ ...fields, demand: [] }, rival, mechanism_id)
  addNote(client, rival, '急着成交')
  const pair = { row: homesOf(agent)[0]!, client: client.id }
  const invitation = invite({ side: 'client', from: rival.id, rooms: [pair.row], clients: [pair.client] })
  const seen = async () => {
    const { data } = (await asAgent(broker.clientCooperateList, { params: { invite: invitation.uuid } })).body
    return data.map(({ client: { name, phone, follow } }) => [name, !!phone, !!follow])
  }
  expect(await seen()).toEqual([['客户甲', false, false]])
  accept(invitation, pair, agent)
  expect(await seen()).toEqual([['客户甲', true, true]])

  // The partner still can't see the other agency's unpublished listings.
  const inReview = enterRoom({ name: '待审' }, rival, mechanism_id)
  const viewing = { client: client.id, DKFY: [inReview.id], DKRQ: '2099-01-01 10:00', address: '门口' }
  expect((await asAgent(uploadClientWatch, viewing as never)).status).toBe(404)
  const asRival = as(people.indexOf(rival) + 1)
  const [id] = (await asRival(uploadClientWatch, viewing as never)).body.data
  expect((await asRival(getClientWatchDetail, { id: id! })).status).toBe(200)
  expect((await asAgent(getClientWatchDetail, { id: id! })).status).toBe(404)
  expect((await asAgent(lookRecordList, { client_id: client.id } as never)).body.data).toEqual([])
  closePairs(invitation, [pair], 2)
  expect(await seen()).toEqual([])
})

it('shows owner and door number only to the agent in charge and the heads', async () => {
  for (const { room } of rows.filter(({ room, keeper, status }) => room && keeper === agent && status === 5)) {
    const { YZSJ, XXDZ } = room!.business
      ? { ...room!.business.business_info, YZSJ: room!.business.business_info.SJ }
      : room!
    const seen = async (call: typeof asAgent) => {
      const { data } = (await call(broker.ershoufangRoom, { ershoufang: room!.uuid })).body
      return [YZSJ!, XXDZ!].map((secret) => JSON.stringify(data).includes(`"${secret}"`))
    }
    for (const call of [asAgent, asHead]) expect(await seen(call)).toEqual([true, true])
    for (const call of [asColleague, as(0)]) expect(await seen(call)).toEqual([false, false])
  }
})

it('hides the owner’s data from colleagues and guests, and keeps it when they edit the listing', async () => {
  const room = findRow(homesOf(agent)[0])!.room!
  const info = { HYZK: '离异', SFYY: '急用钱', YGJG: '217' }
  const told = { id: room.uuid, room: { WTLY: '老客户' }, info, rent: { YSQK: '在物业' } }
  expect((await asAgent(SecondRoomEdit, told)).status).toBe(200)
  const before = structuredClone(room)
  const read = async (call: typeof asAgent) => (await call(broker.ershoufangRoom, { ershoufang: room.uuid })).body.data
  expect((await read(asAgent)).info).toMatchObject(told.info)
  const [inside, outside] = await Promise.all(
    [asColleague, as(0)].map(async (call) => JSON.stringify(await read(call))),
  )
  for (const internal of ['"217"', '老客户', '"ZLYJ":50', '在物业'])
    expect([inside, outside].map((seen) => seen!.includes(internal))).toEqual([true, false])

  const blank = { YZXM: '', YZSJ: '', XXDZ: '' }
  for (const call of [asColleague, as(0)]) {
    expect(JSON.stringify(await read(call))).not.toMatch(/离异|急用钱/)
    for (const edit of [SecondRoomEdit, SecondBusinessEdit])
      expect((await call(edit, { ...told, room: blank })).body.message).not.toBe('success')
    await call(editHouse, { id: room.uuid, ...blank })
  }
  expect(room).toEqual(before)
})

it('lists only the current identity’s listings, and counts only visits with a page', async () => {
  const own = async (call: typeof asAgent) => (await call(adminMyHouse, { params: { limit: 100 } })).body.data
  expect(new Set((await own(asHead)).map(({ mechanism }) => mechanism?.PPMC))).toEqual(new Set(['安居置业']))
  expect(await own(as(3))).toEqual([])

  const ershoufang = findRow(homesOf(head)[0])!.room!.uuid
  const history = async () => (await asColleague(broker.roomHistoryList, {})).body.data
  await asColleague(broker.ershoufangRoom, { ershoufang })
  expect(await history()).toEqual([])
  await asColleague(broker.ershoufangRoom, { ershoufang, from_page: 2 })
  expect(await history()).toMatchObject([{ from_page: 2, room: { uuid: ershoufang } }])
})

it('counts a claimed listing for its new agent, whose own visits make no leads', async () => {
  const entry = findRow(homesOf(agent)[0])!
  await asColleague(SecondRoomDetail, { id: entry.room!.uuid })
  entry.keeper = colleague
  const [client] = customersOf(head) as [number]
  const { uuid } = invite({ side: 'room', from: colleague, rooms: [entry.id], clients: [client] })
  await asHead(broker.inviteConfirm, { invite: uuid })
  for (const call of [asColleague, asHead])
    expect((await call(broker.roomCooperateList, { params: { invite: uuid } })).body.data).toMatchObject([
      { form: { id: colleague }, room: { with_user: colleague } },
    ])
  const leads = (await asColleague(broker.clientActionList, { page: 1, limit: 100 })).body.data
  expect(leads.flatMap(({ userList }) => userList).filter(({ user }) => user.id === colleague)).toEqual([])
})
