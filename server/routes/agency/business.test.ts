import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import * as room from '../../../src/api/room'
import * as user from '../../../src/api/user'
import { as } from '../../as'
import { addDeal, deals } from '../../data/customers'
import { messages } from '../../data/messages'
import { people } from '../../data/people'
import { estates } from '../../data/projects'
import { rows } from '../../data/rooms'

const [agent, admin, partner] = [as(2, '安居置业'), as(3, '安居置业'), as(14, '安居置业')]
const [agentId, adminId] = [people[1]!.id, people[2]!.id]

it('lets all but ordinary members decide on requests, and returns a refused claim to the pool', async () => {
  const received = async (call: typeof agent) =>
    (await call(broker.examineMechanismApi.salesCenterMechanismList, { status: 1, limit: 50 })).body.data
  expect(await received(agent)).toEqual([])
  expect((await received(partner)).length).toBeGreaterThan(10)
  const claim = rows.find(
    ({ status, before_status, keeper }) => status === 1 && before_status === 2 && keeper === agentId,
  )!
  const rival = as(people.findIndex(({ card_name }) => card_name === '潘少聪') + 1, '澜湾地产')
  expect((await received(rival)).filter(({ id }) => id === claim.id)).toEqual([])
  for (const call of [agent, rival])
    expect((await call(broker.salesCenterUpdateStatus, { id: claim.id, status: 4 })).status).toBe(403)
  expect((await partner(broker.salesCenterStatusNoPass, { id: claim.id, reason: '已有人跟进' })).status).toBe(200)
  expect(claim).toMatchObject({ keeper: 0, economic_man: [] })
  expect(messages[0]).toMatchObject({ to: agentId, content: expect.stringMatching(`${claim.room!.name}.*已有人跟进`) })
  const shelving = rows.find((row) => row.status === 1 && row.before_status === 0 && row.keeper === agentId)!
  await partner(broker.salesCenterStatusNoPass, { id: shelving.id, reason: '照片不清楚' })
  expect(shelving).toMatchObject({ status: 0, keeper: agentId, reason: '照片不清楚' })
  // Now the administrator requests the same listing, and once more after a lost answer. The partner can approve this
  // request, but not the agent's, which was refused.
  const ask = async (call: typeof agent) =>
    (await call(broker.updateStatusByStatus, { id: claim.id, room_status: 1 })).status
  expect([await ask(admin), await ask(admin), await ask(agent)]).toEqual([200, 200, 403])
  const decide = (with_user: number) => partner(broker.salesCenterUpdateStatus, { id: claim.id, with_user, status: 4 })
  expect((await decide(agentId)).body.message).toBe('该申请已被处理')
  expect((await decide(adminId)).status).toBe(200)
})

it('stores only valid terms of a contract, and none after it is closed', async () => {
  const deal = deals.find(({ by, status }) => by === adminId && status === 1)!
  const save = async (terms: object, call = admin) =>
    (await call(broker.contractUpdate, { contract_id: deal.id, ...terms } as never)).status
  const before = { ...deal }
  for (const terms of [{ CJZJ: -1 }, { area: '大' }, { HTFJ: 'a.pdf' }, { status: 9 }])
    expect(await save({ YJZE: 1, ...terms })).toBe(422)
  expect(await save({ CJZJ: 1 }, agent)).toBe(404)
  expect(deal).toEqual(before)
  expect(await save({ CJZJ: '368.5', real_kickback: '0', status: 2 })).toBe(200)
  expect(deal).toMatchObject({ CJZJ: 368.5, real_kickback: 0, status: 2 })
  expect(await save({ CJZJ: 1 })).toBe(422)
})

it('has the same totals in performance and finance, and shows ordinary members only their own', async () => {
  const results = async (call: typeof agent, type_flag?: 1) =>
    (await call(broker.managementList, { month: Date.now(), type_flag })).body.data.data
  for (const type_flag of [undefined, 1] as const) {
    const counted = deals.filter(
      (deal) => deal.agency && deal.status !== 3 && (!type_flag || deal.type_flag === type_flag),
    )
    const total = counted.reduce((sum, { YJZE }) => sum + Number(YJZE), 0)
    expect((await results(partner, type_flag)).reduce((sum, row) => sum + row.receivablesTotal, 0)).toBe(total)
    expect((await partner(broker.getManagement, { type_flag })).body.data.receivablesTotal).toBe(total)
  }
  expect((await results(agent)).map(({ with_user }) => with_user)).toEqual([agentId])
  expect((await agent(broker.getManagement, { with_user: adminId })).body.data.data).toEqual([])
  expect((await as(3, '澜湾地产')(broker.getManagement, {})).body.data.receivablesTotal).toBe(0)
})

it('filters contracts, performance and finance by month, kind, state, member and name', async () => {
  const deal = (room_name: string, day: string, by: number, type_flag: 1 | 2, status: 1 | 2 | 3, sums: number[]) => {
    const [YJZE, real_kickback] = sums
    const one = addDeal({ room_name, by, agency: 5001, type_flag, status, YJZE, real_kickback })
    return Object.assign(one, { created_at: `2020-${day} 10:00:00` })
  }
  const shared = deal('湖景三房', '03-01', agentId, 1, 1, [9000, 4000])
  deal('街角商铺', '03-31', adminId, 2, 2, [500, 450])
  deal('湖景两房', '03-15', adminId, 1, 3, [70, 60])
  deal('山景别墅', '04-01', adminId, 1, 1, [11, 10])
  // A colleague gets 20 % of the commission, an agent of another agency 30 %.
  shared.earners = [
    { uid: agentId, agency: 5001, percent: 50 },
    { uid: adminId, agency: 5001, percent: 20 },
    { uid: people[4]!.id, agency: 5003, percent: 30 },
  ]
  const march = { start_time: '2020-03-01', end_time: '2020-03-31' }

  for (const [call, filter, names] of [
    [admin, {}, ['街角商铺', '湖景两房', '湖景三房']],
    [agent, {}, ['湖景三房']],
    [admin, { type_flag: 2 }, ['街角商铺']],
    [admin, { status: 3 }, ['湖景两房']],
    [admin, { room_name: '湖景' }, ['湖景两房', '湖景三房']],
  ] as const)
    expect(
      (await call(broker.contractList, { ...march, ...filter })).body.data.map(({ room_name }) => room_name),
    ).toEqual(names)

  for (const [call, filter, totals, rows] of [
    [admin, {}, [6800, 3250, 60], [450, 2800]],
    [agent, {}, [4500, 2000, 0], [2000]],
    [admin, { type_flag: 1 }, [6300, 2800, 60], [2800]],
    [admin, { with_user: adminId }, [2300, 1250, 60], [450, 800]],
  ] as const) {
    const { data } = (await call(broker.getManagement, { ...march, ...filter })).body
    expect([data.receivablesTotal, data.actualPaymentTotal, data.refundTotal]).toEqual(totals)
    expect(data.data.map((row) => row.real_kickback)).toEqual(rows)
  }

  const performance = async (filter: object) =>
    (await admin(broker.managementList, { ...march, ...filter })).body.data.data
      .filter((row) => row.receivablesTotal)
      .map((row) => [row.XM, row.receivablesTotal, row.actualPaymentTotal])
  const [head, colleague] = [
    ['周明远', 2300, 1250],
    ['林晓雯', 4500, 2000],
  ]
  expect(await performance({})).toEqual([head, colleague])
  expect(await performance({ with_user: agentId })).toEqual([colleague])
  expect(await performance({ type_flag: 2 })).toEqual([['周明远', 500, 450]])
})

it('sorts the building dictionary, and lets creators, administrators and managers submit a project', async () => {
  for (const [status, direction] of [
    [0, 1],
    [1, -1],
  ] as const) {
    const { data } = (await admin(room.roomProjectList, { is_fast: 1, status, limit: 99 })).body
    const prices = data.map(({ DJ }) => Number(DJ)).filter(Boolean)
    expect(prices).toEqual(prices.toSorted((a, b) => (a - b) * direction))
    expect(new Set(data.map((one) => one.status))).toEqual(new Set([2]))
  }
  const draft = estates.find(({ status, with_user }) => status === 0 && with_user === agentId)!
  const submit = async (call: typeof agent) => (await call(user.project, { id: draft.id, is_submit: 1 })).status
  expect([await submit(partner), await submit(agent)]).toEqual([403, 200])
  expect(draft).toMatchObject({ status: 1, LPMC: '海韵华庭' })
})
