import { setTimeout } from 'node:timers/promises'
import { expect, it, vi } from 'vitest'
import * as login from '../../../src/api/login'
import * as mechanism from '../../../src/api/mechanism'
import * as payment from '../../../src/api/payment'
import * as room from '../../../src/api/room'
import * as user from '../../../src/api/user'
import { requiredFields } from '../../../src/model/registration'
import type { Agency, MemberRole } from '../../../src/model/user'
import { as } from '../../as'
import { addAgency, agencies, joinAgency, memberOf, membersOf, startClosing } from '../../data/agencies'
import { messages } from '../../data/messages'
import { wares } from '../../data/wares'
import { findSale } from '../../data/orders'
import { markPaid } from '../../data/payments'
import { moneyOf, withdraw } from '../../data/wallets'
import { people, type User } from '../../data/people'
import { blocks } from '../../data/relations'
import { rooms } from '../../data/rooms'

const [guest, reader, agent, admin, manager, partner] = [as(0), as(1), as(2), as(3), as(19), as(14)]
type Caller = typeof reader
const agency = agencies[0]!
const { uuid } = agency
const [readerUser, agentUser, adminUser] = people as [User, User, User]

const invite = (call: Caller, role: MemberRole, phone?: string, key = uuid) =>
  call(user.mechanism, { mechanism: key, role, params: '{}', phone })

/** An agency under review. Its only member is the user of this account. */
function founded(account: number): Agency {
  const founder = people[account - 1]!
  const papers = Object.fromEntries(requiredFields.map((name) => [name, '已填']))
  const fresh = addAgency({ ...papers, mechanism_name: `新机构${account}`, operator_phone: founder.phone }, founder)
  joinAgency(founder, fresh, 'F')
  return fresh
}

it('lets each role invite only certain roles, and nobody into an agency under review', async () => {
  const cases: [Caller, MemberRole, number][] = [
    [admin, 'G', 200],
    [manager, 'H', 200],
    [manager, 'F', 403],
    [partner, 'C', 403],
    [reader, 'C', 403],
  ]
  for (const [call, role, status] of cases) expect((await invite(call, role)).status).toBe(status)
  expect((await invite(as(10), 'C', undefined, founded(10).uuid)).status).toBe(422)
  for (const phone of ['13999999999', agentUser.phone]) expect((await invite(admin, 'C', phone)).status).toBe(422)
})

it('sends an invitation to the invited user, who can accept it once', async () => {
  const [earlier, code] = [await invite(admin, 'H', readerUser.phone), await invite(admin, 'C', readerUser.phone)].map(
    ({ body }) => body.data.invite,
  )
  expect(messages[0]).toMatchObject({ to: readerUser.id, type: 'call_me', path: expect.stringContaining(code) })
  expect((await as(11)(mechanism.mechanisminvite, { uuid: code })).status).toBe(403)
  expect((await reader(mechanism.mechanisminvite, { uuid: earlier })).body.message).toBe('邀请已过期')
  expect((await reader(mechanism.mechanisminvite, { uuid: code })).status).toBe(200)
  expect((await reader(user.joined, {})).body.data).toMatchObject([{ role: 'C', user: { id: adminUser.id } }])
  // A retry after a lost answer.
  expect((await reader(mechanism.mechanisminvite, { uuid: code })).status).toBe(200)
  expect((await reader(mechanism.mechanismInviteInfo, { invite: code })).body.message).toBe('你已加入该机构')
})

it('refuses a removed member’s return by an earlier invitation', async () => {
  const codes = [await invite(admin, 'C'), await invite(admin, 'C')].map(({ body }) => body.data.invite)
  const accept = async (code: string) => (await as(12)(mechanism.mechanisminvite, { uuid: code })).status
  expect(await accept(codes[0]!)).toBe(200)
  await admin(user.deleteMechanismUser, { mechanism: uuid, user: people[11]!.id })
  expect(await accept(codes[1]!)).toBe(422)
  await setTimeout(2)
  expect(await accept((await invite(admin, 'C')).body.data.invite)).toBe(200)
  await admin(user.deleteMechanismUser, { mechanism: uuid, user: people[11]!.id })
})

it('refuses an invitation whose sender has blocked the invited user since', async () => {
  const { id, phone } = people[11]!
  const code = (await invite(admin, 'C', phone)).body.data.invite
  blocks.set(adminUser, id, true)
  expect((await as(12)(mechanism.mechanisminvite, { uuid: code })).body.message).toBe('邀请已过期')
  blocks.set(adminUser, id, false)
})

it('refuses a removed administrator’s return by their own invitation', async () => {
  const { id } = joinAgency(people[12]!, agency, 'G')
  const code = (await invite(as(13), 'G')).body.data.invite
  await admin(user.deleteMechanismUser, { mechanism: uuid, user: id })
  expect((await as(13)(mechanism.mechanisminvite, { uuid: code })).body.message).toBe('邀请已过期')
})

it('closes an agency only with the code that its operator gets', async () => {
  expect((await admin(user.deleteMechanism, { mechanism: uuid })).status).toBe(422)
  expect(agency.status).toBe(1)
})

it('hides members’ documents and the operator’s number from outsiders, and identity cards from members', async () => {
  const cards = [
    agency.operate_card,
    ...membersOf(agency).flatMap(({ SFZJ, uid }) => (uid === agentUser.id ? [] : SFZJ)),
  ]
  const secrets = [agency.operator_phone, ...cards, ...membersOf(agency).flatMap(({ ZGZJ, YX }) => [ZGZJ, YX])]
  const told = (answer: unknown) => secrets.filter((secret) => secret && JSON.stringify(answer).includes(secret))
  const listing = rooms.find(({ with_user }) => with_user === agentUser.id)!
  const outside = [
    await guest(user.mechanisminfo, { mechanism: uuid }),
    await guest(room.getroomErshoufang, { id: listing.uuid }),
  ]
  expect(outside.map(({ status }) => status)).toEqual([200, 200])
  expect(told(outside)).toEqual([])
  expect(told(await admin(user.mechanisminfo, { mechanism: uuid }))).toEqual(secrets.filter(Boolean))
  for (const seen of [await agent(user.mechanisminfo, { mechanism: uuid }), await agent(user.joined, {})])
    expect(told(seen).filter((secret) => cards.includes(secret))).toEqual([])
})

it('lets members edit only what their role allows, and stores nothing of a refused edit', async () => {
  const [own, chief] = [memberOf(agentUser, uuid)!, memberOf(adminUser, uuid)!]
  const other = joinAgency(people[11]!, agency, 'G')
  const edit = async (call: Caller, member: typeof own, fields: object) =>
    (await call(user.updataMechanismUser, { mechanism: member.uuid, ...fields })).status
  expect(await edit(partner, own, { ZW: '甲' })).toBe(403)
  expect(await edit(admin, other, { ZW: '甲' })).toBe(403)
  expect(await edit(agent, own, { ZW: '甲', nickname: '甲', QX: 'G' })).toBe(403)
  expect([own.ZW, own.role, agentUser.nickname]).toEqual(['经纪人', 'C', '林晓雯'])
  expect(await edit(agent, own, { ZW: '乙', nickname: '新名字', QX: 'C' })).toBe(200)
  expect(await edit(manager, chief, { ZW: '丙', nickname: '不改' })).toBe(200)
  expect([own.ZW, agentUser.nickname, chief.ZW, adminUser.nickname]).toEqual(['乙', '新名字', '丙', '明远说房'])
  const entry = { XM: '林小雯', LXDH: '13811112222', YX: 'lin@example.com', SFZJ: '350203199001011234', ZGZJ: 'a.png' }
  await edit(admin, own, entry)
  expect((await admin(user.mechanismUserList, { mechanism: uuid })).body.data).toContainEqual(
    expect.objectContaining({ ...entry, uuid: own.uuid, ZW: '乙', role: 'C' }),
  )
})

it('lets only administrators and managers change or close an agency, or remove a member', async () => {
  const { id } = joinAgency(people[11]!, agency, 'C')
  const requests = (call: Caller) => [
    call(mechanism.mechanismLogoff, { uuid, code: '123456' }),
    call(mechanism.mechanismLogoffSure, { uuid, type: 'confirm' }),
    call(mechanism.mechanismInfoEdit, { uuid, PPJJ: '改了' }),
    call(user.deleteMechanism, { mechanism: uuid }),
    call(user.deleteMechanismUser, { mechanism: uuid, user: id }),
  ]
  for (const call of [partner, agent, reader, as(10)])
    expect((await Promise.all(requests(call))).map(({ status }) => status)).toEqual([403, 403, 403, 403, 403])
  expect((await manager(user.deleteMechanismUser, { mechanism: uuid, user: id })).status).toBe(200)
  expect(messages[0]).toMatchObject({ to: people[11]!.id, title: '你已被移出机构' })
  expect([memberOf(people[11]!, uuid), !!memberOf(agentUser, uuid)]).toEqual([undefined, true])
})

it('lets only administrators and managers set roles, and always keeps an administrator', async () => {
  const set = async (call: Caller, key: string, user_id: number, role: MemberRole) =>
    (await call(mechanism.mechanismPermissionSetting, { uuid: key, user_id, role })).status
  expect(await set(partner, uuid, agentUser.id, 'H')).toBe(403)
  expect(await set(manager, uuid, agentUser.id, 'H')).toBe(200)
  const [alone, { id }] = [founded(13), people[12]!]
  alone.is_pay = 1
  expect([await set(as(13), alone.uuid, id, 'C'), await set(as(13), alone.uuid, id, 'F')]).toEqual([422, 200])
  expect((await as(13)(user.deleteMechanismUser, { mechanism: alone.id, user: id })).status).toBe(422)
})

it('sends the code for closing an agency only to administrators and managers', async () => {
  const send = (call: Caller) => call(login.sendSms, { phone: agency.operator_phone!, type: 'MECHANISM_LOGOFF' })
  withdraw({ by: agency.uuid, price: moneyOf(agency.uuid).income, card: '' })
  expect((await Promise.all([guest, partner, manager].map(send))).map(({ status }) => status)).toEqual([401, 403, 200])
})

it('opens an agency only by a payment of its heads, and never reopens a closed one', async () => {
  const { id: commodity, options } = wares.find(({ kind }) => kind === 'AGENCY_AUTH')!
  const [head, fresh] = [as(16), founded(16)]
  const order = (call: Caller) =>
    call(payment.placeOrder, { commodity, pay_type: 'wechat', specifications_id: options[0]!.id, type_id: fresh.id })
  const settleClosing = (type: 'confirm' | 'cancle') => head(mechanism.mechanismLogoffSure, { uuid: fresh.uuid, type })

  startClosing(fresh, '')
  await settleClosing('cancle')
  expect(fresh.status).toBe(0)
  expect(JSON.stringify((await guest(room.houseService)).body)).not.toContain(fresh.mechanism_name)
  expect((await order(reader)).status).toBe(403)

  startClosing(fresh, '')
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  markPaid(findSale((await order(head)).body.data.system_order)!)
  vi.runOnlyPendingTimers().useRealTimers()
  expect(fresh.status).toBe(-1)
  await settleClosing('cancle')
  expect(fresh.status).toBe(1)

  // Within an hour nobody can pay the fee again.
  joinAgency(people[11]!, fresh, 'F')
  expect([(await order(as(12))).status, (await order(head)).status]).toEqual([422, 422])

  const code = (await invite(head, 'C', undefined, fresh.uuid)).body.data.invite
  startClosing(fresh, '')
  await settleClosing('confirm')
  expect(messages[0]).toMatchObject({ to: people[11]!.id, title: '机构已注销' })
  expect([(await order(head)).status, (await reader(mechanism.mechanisminvite, { uuid: code })).status]).toEqual([
    422, 422,
  ])
})
