/** Retries of a change with the same key: who gets the first answer again, and who doesn't. */
import { afterEach, expect, it, vi } from 'vitest'
import { issueTicket } from './tickets'
import { answerAt, dispatch } from './answers'
import { people } from './data/people'
import './routes'
import { endSession, issueCredential, startSession } from './sessions'

const record = { bank: '6222' }
let done = 0
for (const path of ['/test/change', '/test/other']) answerAt('POST', path, () => ({ done: ++done, record }))
answerAt('GET', '/test/change', () => ({ done: ++done }))

const person = (at: number) => {
  const session = startSession(people[at]!)
  return { session, authorization: `Bearer ${issueCredential(session).token}` }
}
const send = (key: string, { authorization }: { authorization?: string }, path = '/test/change', method = 'POST') =>
  dispatch({ method, path, query: {}, body: {}, key, authorization })

afterEach(() => vi.useRealTimers())

it('repeats the first answer to a retry, but only to the same caller and while that has the right', async () => {
  const [me, other] = [person(0), person(1)]
  await send('a', me)
  record.bank = '6228'
  expect((await send('a', me)).body).toEqual({ done: 1, record: { bank: '6222' } })
  expect((await send('a', other)).body).toMatchObject({ done: 2 })
  expect((await send('a', me, '/test/other')).body).toMatchObject({ done: 3 })
  for (const count of [4, 5]) expect((await send('b', me, '/test/change', 'GET')).body).toEqual({ done: count })
  endSession(me.session)
  expect((await send('a', me)).status).toBe(401)
})

it('keeps a caller’s answers although others send many calls, and stores no long lists', async () => {
  const [me, other] = [person(0), person(1)]
  await send('mine', me)
  const before = done
  for (let n = 0; n < 100; n++) {
    await send(`guest ${n}`, {})
    await send(`other ${n}`, other)
  }
  expect((await send('mine', me)).body).toMatchObject({ done: before })
  record.bank = '6'.repeat(600_000)
  const count = async () => ((await send('list', me)).body as { done: number }).done
  expect(await count()).toBeLessThan(await count())
})

it('repeats its answers to guests for a minute, so that a retry sends no second SMS code and still logs in', async () => {
  const codes = vi.spyOn(console, 'log')
  const call = { method: 'POST', path: '/PHONE_LOGIN/sms/send', query: {}, key: 'code' }
  for (const _ of ['first attempt', 'retry'])
    expect((await dispatch({ ...call, body: { phone: '13800000001', type: 'PHONE_LOGIN' } })).status).toBe(200)
  expect(codes).toHaveBeenCalledOnce()

  const body = { phone: '13800000001', proof: issueTicket('phone', '13800000001') }
  const tries = async (key: string) =>
    (await dispatch({ method: 'POST', path: '/user/login', query: {}, body, key })).status
  vi.useFakeTimers({ toFake: ['Date'] })
  expect([await tries('a'), await tries('a'), await tries('b')]).toEqual([200, 200, 400])
  vi.advanceTimersByTime(60_000)
  expect(await tries('a')).toBe(400)
})
