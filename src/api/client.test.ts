/** The client against the real local back end, and against made-up answers. */
import type { AddressInfo, Server } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { answerAt, refuse } from '../../server/answers'
import { listen } from '../../server/app'
import { people } from '../../server/data/people'
import { issueCredential, lifetime, startSession } from '../../server/sessions'
import { updateUserInfo } from '@/composables/account/account'
import { bus } from '@/platform/bus'
import { openDialogs } from '@/platform/dialogs'
import { NO_CONNECTION } from '@/platform/failure'
import { openPages, replaceAll, setPageTable, type PagePath } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import { UNAVAILABLE } from '@/utils/answers'
import type { Session } from '@/model/user'
import { QUIET, setUpClient } from './client'
import { change, create, get, post } from './endpoint'
import { changeOrganize2 } from './organize'
import { retryPolicy } from './repeats'
import { getAppUserInfo } from './user'

let server: Server
const wait = lifetime.use

const logIn = (user = people[0]!) => {
  const credential = issueCredential(startSession(user))
  storage.set('user', { ...credential, userinfo: user })
  return credential.token
}
const top = () => openPages().at(-1)?.route

beforeAll(async () => {
  server = await listen(0)
  retryPolicy.waits = []
  settings.apiHost = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  setUpClient()
  const page = (path: string) => ({ path, meta: {}, window: {}, load: async () => ({ render: () => null }) })
  setPageTable(
    ['start', 'pages/login/phone', 'pages/mi/authentication/list', 'pages/mi/homePage/wallet/payPassword/index'].map(
      page,
    ),
  )
  for (const status of [302, 403, 405, 428, 460, 461, 500, 418])
    answerAt('GET', `/test/${status}`, () => refuse(status, `实名认证${status}`, { msg: `另${status}` }))
  answerAt('GET', '/test/refused', () => refuse(401, '不行'))
})
afterAll(() => server.close())
beforeEach(async () => {
  lifetime.use = wait
  openDialogs.toast = undefined
  storage.remove('user')
  await replaceAll('start' as PagePath)
})

it.each([undefined, QUIET])(
  'refreshes an expired credential once and repeats the call, with options %o',
  async (how) => {
    lifetime.use = -1
    const old = logIn()
    lifetime.use = wait
    const { data } = await getAppUserInfo(undefined, how)
    expect(data.id).toBe(people[0]!.id)
    expect(storage.get('user')).toMatchObject({ token_type: 'Bearer', userinfo: { id: data.id } })
    expect((storage.get('user') as Session).token).not.toBe(old)
  },
)

it('renews the credential once for several calls, also if a refusal comes late', async () => {
  lifetime.use = -1
  const old = logIn()
  lifetime.use = wait
  const { fetch } = globalThis
  let renewed = 0
  let calls = 0
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...call) => {
    const isRenewal = String(call[0]).endsWith('/auth/token')
    const isLate = !isRenewal && ++calls === 3
    const answer = await fetch(...call)
    // This back end accepts a credential for renewal only once.
    if (isRenewal && ++renewed > 1) return new Response('{}', { status: 401 })
    if (isLate) await vi.waitFor(() => expect((storage.get('user') as Session).token).not.toBe(old))
    return answer
  })
  const answers = await Promise.all([getAppUserInfo(), getAppUserInfo(), getAppUserInfo()])
  expect(answers.map(({ data }) => data.id)).toEqual([1, 2, 3].map(() => people[0]!.id))
  expect(renewed).toBe(1)
})

it('shares a renewal also when an earlier one has just ended, or ends late', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const old = logIn()
  /** How long each renewal takes. Only the last one succeeds. */
  const seconds = [1, 12, 5]
  let renewed = 0
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, how) => {
    if (!String(url).endsWith('/auth/token'))
      return new Response('{}', { status: JSON.stringify(how).includes(old) ? 401 : 200 })
    const isLast = ++renewed === seconds.length
    await new Promise((resolve) => setTimeout(resolve, seconds[renewed - 1]! * 1000))
    return isLast ? Response.json({ data: { token: 'new' } }) : new Response('', { status: 502 })
  })
  const calls: Promise<unknown>[] = []
  for (const pause of [9, 2, 9, 2, 5]) {
    calls.push(getAppUserInfo(undefined, QUIET).catch(() => 'failed'))
    await vi.advanceTimersByTimeAsync(pause * 1000)
  }
  vi.useRealTimers()
  expect(await Promise.all(calls)).toEqual(['failed', 'failed', 'failed', {}, {}])
  expect(renewed).toBe(3)
})

it('gives up on a call that stays refused after the refresh, and keeps the session', async () => {
  logIn()
  const called = vi.spyOn(globalThis, 'fetch')
  await expect(get.path('/test/refused')()).rejects.toMatchObject({ statusCode: 401 })
  const paths = called.mock.calls.map(([url]) => String(url).split('/app/v2')[1])
  expect(paths.filter(Boolean)).toEqual(['/test/refused', '/user/auth/token', '/test/refused'])
  expect(storage.get('user')).not.toBe('')
})

it('ends the session once when the credential cannot be refreshed', async () => {
  storage.set('user', { token: 'gone', token_type: 'Bearer', userinfo: {} })
  const calls = [getAppUserInfo(), getAppUserInfo()].map((call) => call.catch((failure: unknown) => failure))
  expect(await Promise.all(calls)).toEqual([
    expect.objectContaining({ statusCode: 401 }),
    expect.objectContaining({ statusCode: 401 }),
  ])
  await vi.waitFor(() => expect(top()).toBe('pages/login/phone'), 10_000)
  expect(openPages()).toHaveLength(2)
  expect(openDialogs.toast?.title).toBe('更新用户信息失败，请重新登录')
  expect(storage.get('user')).toBe('')
  // The user is a guest by now: another refused call has no session to end.
  const ended = vi.fn()
  bus.on('sessionChange', ended)
  await expect(getAppUserInfo()).rejects.toMatchObject({ statusCode: 401 })
  expect(ended).not.toHaveBeenCalled()
})

it('keeps the login when no answer, or a broken server, stands in the way of its renewal', async () => {
  lifetime.use = -1
  logIn()
  lifetime.use = wait
  const { fetch } = globalThis
  const trouble = [
    [() => Promise.reject(new TypeError('connection lost')), NO_CONNECTION],
    [async () => new Response('<h1>Bad gateway</h1>', { status: 502 }), UNAVAILABLE],
  ] as const
  for (const [answer, message] of trouble) {
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (...call) => {
      const arrived = await fetch(...call)
      return String(call[0]).endsWith('/auth/token') ? answer() : arrived
    })
    await expect(getAppUserInfo()).rejects.toMatchObject({ message })
  }
  expect([(storage.get('user') as Session).userinfo.id, top()]).toEqual([people[0]!.id, 'start'])
  // The old credential can be renewed again, since the new one has never been used.
  vi.restoreAllMocks()
  vi.useFakeTimers({ now: Date.now() + 10 * lifetime.grace, toFake: ['Date'] })
  expect((await getAppUserInfo()).data.id).toBe(people[0]!.id)
  vi.useRealTimers()
})

it('changes nothing when a refusal comes after a logout, or after the next login', async () => {
  for (const next of [() => storage.remove('user'), () => void logIn(people[1]!)]) {
    logIn()
    let answer = (_status: number) => {}
    vi.spyOn(globalThis, 'fetch').mockImplementationOnce(
      () => new Promise((resolve) => (answer = (status) => resolve(new Response('{}', { status })))),
    )
    const call = get.path('/test/refused')()
    next()
    const then = storage.get('user')
    answer(401)
    await expect(call).rejects.toMatchObject({ statusCode: 401 })
    expect([storage.get('user'), top(), openDialogs.toast]).toEqual([then, 'start', undefined])
  }
})

it('does not repeat a refused call in the name of a user who logs in during the renewal', async () => {
  logIn()
  const called = vi.spyOn(globalThis, 'fetch')
  called.mockResolvedValueOnce(new Response('{}', { status: 401 })).mockImplementationOnce(async () => {
    logIn(people[1])
    return Response.json({ data: { token: 'of the first user' } })
  })
  await expect(getAppUserInfo()).rejects.toMatchObject({ statusCode: 401 })
  expect(called).toHaveBeenCalledTimes(2)
  expect((storage.get('user') as Session).userinfo.id).toBe(people[1]!.id)
})

it('lets a guest be refused in silence where the home page asks', async () => {
  answerAt('GET', '/circle/home', () => refuse(401, ''))
  await expect(get.path('/circle/home')()).rejects.toBeTruthy()
  expect(openDialogs.toast).toBeUndefined()
  expect(top()).toBe('start')
})

it('shows and fails each status in its own way', async () => {
  const whole = (statusCode: number) => ({ statusCode })
  const body = (status: number) => ({ message: `实名认证${status}` })
  const cases: [status: number, shown: string | undefined, failure: object, opened: string][] = [
    [403, '实名认证403', whole(403), 'start'],
    [405, '另405', whole(405), 'start'],
    [428, '实名认证428', body(428), 'pages/mi/authentication/list'],
    [460, '请先设置密码', whole(460), 'pages/mi/homePage/wallet/payPassword/index'],
    [461, '请先输入密码', whole(461), 'pages/mi/homePage/wallet/payPassword/index'],
    [500, '实名认证500', body(500), 'start'],
    [418, '实名认证418', body(418), 'start'],
  ]
  for (const [status, shown, failure, opened] of cases) {
    openDialogs.toast = undefined
    await replaceAll('start' as PagePath)
    await expect(get.path(`/test/${status}`)()).rejects.toMatchObject(failure)
    await vi.waitFor(() => expect([openDialogs.toast?.title, top()]).toEqual([shown, opened]), 10_000)
  }
  expect(await get.path('/test/302')()).toMatchObject(body(302))
})

it('tells a late refusal of a change wherever the user is, but that of a reading only on its page', async () => {
  for (const [send, shown] of [
    [get.path('/late'), undefined],
    [post.path('/late'), '已下架'],
  ] as const) {
    let refuse = () => {}
    vi.spyOn(globalThis, 'fetch').mockImplementationOnce(
      () => new Promise((resolve) => (refuse = () => resolve(Response.json({ message: '已下架' }, { status: 500 })))),
    )
    const call = send()
    await replaceAll('start' as PagePath)
    refuse()
    await expect(call).rejects.toMatchObject({ message: '已下架' })
    expect(openDialogs.toast?.title).toBe(shown)
  }
})

it('says that the service is out where a gateway answers, and names a lost connection in plain words', async () => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('<h1>Bad gateway</h1>', { status: 502 }))
  await expect(post.path('/user/auth/logout')()).rejects.toMatchObject({ message: UNAVAILABLE })
  expect(openDialogs.toast?.title).toBe(UNAVAILABLE)
  // A public Wi-Fi may answer with its login page.
  logIn()
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('<h1>Welcome</h1>'))
  expect(await updateUserInfo()).toBeUndefined()
  expect((storage.get('user') as Session).userinfo.id).toBe(people[0]!.id)
  // A bare text as JSON is a valid answer.
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(Response.json('100'))
  expect(await get.path('/review')()).toBe('100')
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('fetch failed'))
  await expect(post.path('/user/auth/logout')()).rejects.toMatchObject({ message: '网络连接失败，请稍后再试' })
})

it('sends the credential to the API host alone, and chooses the base by the template', async () => {
  logIn()
  const called = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{}'))
  await get.path('/api/news/recommend')()
  await get.path<string>('user/info?word={value}')('/api/')
  await get.path('https://map.example/v3/place')()
  const sent = called.mock.calls.map(([url, init]) => [
    String(url).replace(settings.apiHost, ''),
    'authorization' in ((init?.headers ?? {}) as object),
  ])
  expect(sent).toEqual([
    ['/api/news/recommend', true],
    ['/app/v2/user/info?word=%2Fapi%2F', true],
    ['https://map.example/v3/place', false],
  ])
})

/** The server receives the next call, but its answer is lost. */
function loseAnswer() {
  const { fetch } = globalThis
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...call) => {
    await fetch(...call)
    throw new TypeError('connection lost')
  })
}

it('makes a record once when the first answer was lost, and another one when the same is meant again', async () => {
  logIn()
  let made = 0
  answerAt('POST', '/test/make', () => ({ made: ++made }))
  const make = create.body<object, { made: number }>('/test/make')
  loseAnswer()
  await expect(make({ title: '甲' })).rejects.toThrow()
  expect(await make({ title: '乙' })).toEqual({ made: 2 })
  expect(await make({ title: '甲' })).toEqual({ made: 1 })
  expect(await make({ title: '甲' })).toEqual({ made: 3 })

  loseAnswer()
  await expect(make({ title: '丙' })).rejects.toThrow()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_001 })
  expect(await make({ title: '丙' })).toEqual({ made: 5 })
  vi.useRealTimers()
})

it('repeats a change by itself while the line is gone for seconds, and has it done once', async () => {
  logIn()
  retryPolicy.waits = [1, 1]
  let made = 0
  for (const method of ['GET', 'POST'] as const)
    answerAt(method, '/test/more', () => ({ made: ++made }), { changes: true })
  for (const kind of [create, post, change]) {
    const add = kind.object<object, { made: number }>('/test/more')
    made = 0
    loseAnswer()
    loseAnswer()
    expect(await add({})).toEqual({ made: 1 })
    expect(await add({})).toEqual({ made: 2 })
  }
  retryPolicy.waits = []
})

it('tells another back end nothing but the interface, and sends nothing twice by itself', async () => {
  logIn()
  settings.extensions = false
  retryPolicy.waits = [1, 1]
  const sent = vi.spyOn(globalThis, 'fetch')
  for (const call of [
    () => Promise.reject(new TypeError('connection lost')),
    async () => Response.json({ message: '身份已变更' }, { status: 412 }),
  ]) {
    sent.mockReset().mockImplementation(call)
    await expect(changeOrganize2()).rejects.toBeTruthy()
    await expect(get.path('/test/read')()).rejects.toBeTruthy()
    const paths = sent.mock.calls.map(([url]) => String(url).split('/app/v2')[1])
    expect(paths.filter((path) => path !== '/user/info')).toEqual(['/user/auth/switch', '/test/read'])
    for (const [, how] of sent.mock.calls) expect(Object.keys(how!.headers!)).toEqual(['authorization'])
  }
  sent.mockReset().mockImplementation(async () => Response.json({}))
  await post.body('/test/write')({ data: { title: '看房', writing: '1' }, edits: '2', after: '3' })
  expect(sent.mock.calls[0]![1]!.body).toBe('{"data":{"title":"看房"}}')
  settings.extensions = true
  retryPolicy.waits = []
})

it('reads codes and counts that arrive as texts, leaves out null, and keeps what people have typed', async () => {
  const codes = {
    status: 1,
    view_scope: 3,
    pay_statu: 1,
    is_pay: 0,
    newsType: 6,
    like_number: 1200,
    free_question_times: -1,
  }
  const texts = { name: '12', title: '3', card_number: '350203199001011234', type: '身份证', mechanism_number: '007' }
  const sent = Object.fromEntries(Object.entries(codes).map(([name, code]) => [name, String(code)]))
  answerAt('GET', '/test/texts', () => ({ data: [{ ...sent, ...texts, nickname: null }] }))
  expect(await get.path('/test/texts')()).toStrictEqual({ data: [{ ...codes, ...texts }] })
})
