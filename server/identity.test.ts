/*
 * Checks which agency a session acts for, as reported by the user info call, and which requests
 * still get an answer once a membership or the whole account has ended. The cases share the people
 * and agencies in memory and change them as they go, so their order matters. In `as`, a person's
 * number is one more than the index in `people`: `as(3)` acts as `people[2]`.
 */
import { expect, it } from 'vitest'
import * as mechanism from '../src/api/mechanism'
import * as organize from '../src/api/organize'
import * as user from '../src/api/user'
import { as } from './as'
import { createUser, people } from './data/people'
import { agencies } from './data/agencies'

const identity = async (call: ReturnType<typeof as>) => (await call(user.getAppUserInfo)).body.data.mechanism
const { uuid, mechanism_name } = agencies[0]!

it('switches one session, and only to an agency of its user', async () => {
  const [here, elsewhere] = [as(3), as(3)]
  const [membership] = (await here(organize.getOrganizeList)).body.data
  // Person 1 sends a membership of person 3, which must be refused although the id itself exists.
  expect((await as(1)(organize.changeOrganize, { mechanism: membership!.uuid })).status).toBe(403)
  await here(organize.changeOrganize, { mechanism: membership!.uuid })
  expect(await identity(here)).toMatchObject({ role: 'G', mechanism_name, mechanism_avatar: 'seed/m1.svg' })
  expect(await identity(elsewhere)).toEqual([])
})

it('ends an identity when the membership in the agency ends', async () => {
  const [agent, admin, user_id] = [as(2, '安居置业'), as(3), people[1]!.id]
  await admin(mechanism.mechanismPermissionSetting, { uuid, user_id, role: 'F' })
  expect((await identity(agent)).role).toBe('F')
  await admin(user.deleteMechanismUser, { mechanism: uuid, user: user_id })
  expect(await identity(agent)).toEqual([])
})

it('repeats the answer to a user who has left the agency, but accepts nothing else in its name', async () => {
  const member = as(3, '澜湾地产')
  // The same format as `identityKey`, taken before the user quits. After the first `quit` it no
  // longer matches the session, so the second gets its 200 only for repeating the key `quit`.
  const openedFor = `${people[2]!.id}/${(await identity(member)).uuid}`
  const quit = () => member(user.mechanismUserQuit, undefined, { key: 'quit', openedFor })
  expect((await quit()).status).toBe(200)
  expect((await quit()).status).toBe(200)
  expect((await member(user.useredit, { school: '' }, { key: 'edit', openedFor })).status).toBe(412)
})

it('repeats the answer to a user whose account and session have just ended', async () => {
  createUser('13800138035')
  const person = as(people.length)
  await person(user.canCel, { phone: '13800138035' })
  const giveUp = (key: string) => person(user.logoffConfirm, undefined, { key })
  expect((await giveUp('once')).status).toBe(200)
  expect((await giveUp('once')).status).toBe(200)
  // With a new key there is no earlier answer to repeat, and the session is gone.
  expect((await giveUp('again')).status).toBe(401)
})

it('answers an edit with the user’s whole record, but without the password', async () => {
  const { body } = await as(3)(user.useredit, { school: '校'.repeat(70), watermark: true })
  expect(body).toMatchObject({
    school: '校'.repeat(70),
    watermark: 1,
    nickname: '明远说房',
    fans_count: expect.any(Number),
  })
  expect(body).not.toHaveProperty('payPassword')
})
