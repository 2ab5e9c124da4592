import { expect, it } from 'vitest'
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import { as } from '../../as'
import { agencies, memberOf } from '../../data/agencies'
import { people } from '../../data/people'

const [reader, agent, manager] = [as(1), as(2), as(3)]
const agency = agencies[0]!
const uuid = agency.uuid

it('takes an invitation once, from the one whom it names', async () => {
  const offer = { mechanism: uuid, role: 'C', params: '{}', phone: people[0]!.phone } as const
  expect((await agent(user.mechanism, offer)).status).toBe(403)
  const { invite } = (await manager(user.mechanism, offer)).body.data
  expect((await as(4)(mechanism.mechanisminvite, { uuid: invite })).status).toBe(403)
  expect((await reader(mechanism.mechanisminvite, { uuid: invite })).status).toBe(200)
  expect(memberOf(people[0], agency.id)?.role).toBe('C')
  expect((await reader(mechanism.mechanisminvite, { uuid: invite })).body.message).toBe('邀请已过期')
})

it('lets administrators alone change roles, and never the last of them', async () => {
  const set = (call: typeof agent, user_id: number, role: 'C' | 'F') =>
    call(mechanism.mechanismPermissionSetting, { uuid, user_id, role })
  const [, worker, head] = people as { id: number }[]
  expect((await set(agent, worker!.id, 'F')).status).toBe(403)
  expect((await set(manager, worker!.id, 'F')).status).toBe(200)
  expect((await set(manager, head!.id, 'C')).status).toBe(422)
  expect((await agent(user.deleteMechanism, { mechanism: uuid })).status).toBe(403)
})

it('keeps what members say about themselves, and lets nobody else but the administrator change it', async () => {
  const [, worker] = people
  const mine = memberOf(worker, agency.id)!
  const edit = { mechanism: mine.uuid, nickname: '新名字', XM: '周明远', ZW: '店长', QX: '' }
  expect((await reader(user.updataMechanismUser, edit)).status).toBe(403)
  expect((await agent(user.updataMechanismUser, edit)).status).toBe(200)
  expect([mine.ZW, worker!.nickname]).toEqual(['店长', '新名字'])
})
