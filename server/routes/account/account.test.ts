import { expect, it, vi } from 'vitest'
import * as login from '../../../src/api/login'
import * as lookup from '../../../src/api/lookup'
import * as news from '../../../src/api/news'
import * as user from '../../../src/api/user'
import { bindAccount, userOfAccount } from '../../socialAccounts'
import { issueTicket } from '../../tickets'
import { as } from '../../as'
import { sendCode } from '../../codes'
import { createClub, addMembership, formerMemberships } from '../../data/circles'
import { items } from '../../data/news'
import { isGone, people } from '../../data/people'
import { ago } from '../../data/seed'
import { completeDeactivations } from './account'
import { newLoginCode } from './lookup'

it('deletes an account for good, and only if its user has requested that', async () => {
  const [reader, leaving] = [as(1), as(5)]
  expect((await reader(user.logoffConfirm)).status).toBe(422)
  expect((await as(2)(user.canCel, { phone: '13800000002' })).body).toMatchObject({ code: 50004 })
  expect((await leaving(user.canCel, { phone: '13800000006' })).status).toBe(422)

  const record = people[4]!
  const { uuid } = (await leaving(news.homeCreate, { title: '再见', contnet: '', news_type: 2, is_release: 1 })).body
  await reader(user.addFriends, { uuid: record.id } as never)
  const [request] = (await leaving(user.newFriends)).body.list
  await leaving(user.acceptFriends, { request_id: request!.id } as never)
  await leaving(user.checktest, { name: '邻居', userList: JSON.stringify([people[0]!.id]) } as never)
  const left = async () =>
    JSON.stringify([(await reader(user.groupChatList)).body, (await reader(user.noticelist)).body])
  expect(await left()).toMatch(/沈嘉禾同意.*f8\.svg|f8\.svg.*沈嘉禾同意/)
  expect((await leaving(user.logoffConfirm)).status).toBe(200)
  expect(await left()).not.toMatch(/沈嘉禾|f8\.svg/)
  expect((await leaving(user.getAppUserInfo)).status).toBe(401)
  expect(items.some((item) => item.uuid === uuid)).toBe(false)
  expect(JSON.stringify(record)).not.toMatch(/13800000005|沈嘉禾/)
})

it('deletes an account after seven days, even if the user never returns', async () => {
  const [one, member] = [people[3]!, people[1]!]
  const { uuid } = (await as(4)(news.homeCreate, { title: '旧话', contnet: '', news_type: 2, is_release: 1 })).body
  const club = createClub({ title: '留名', avatar: '', themes: [], price: 0, pay_type: 2, owner: people[0]!.id })
  addMembership(club, one.id, 5, { name: '真名实姓' })
  expect((await as(4)(user.canCel, { phone: one.phone })).status).toBe(200)
  Object.assign(member, { logoff_time: ago(9) })
  const stands = () => [items.some((item) => item.uuid === uuid), isGone(one), isGone(member)]
  completeDeactivations()
  expect(stands()).toEqual([true, false, false])
  one.logoff_time = ago(7)
  completeDeactivations()
  // The user has to leave the agency first.
  expect(stands()).toEqual([false, true, false])
  expect(JSON.stringify(formerMemberships)).not.toContain('真名实姓')
  member.logoff_time = null
})

it('logs a web browser in once for each QR code', async () => {
  const scan = async (code: string) => (await as(1)(lookup.scanAppUserLogin, { code })).status
  const code = newLoginCode()
  expect([await scan(code), await scan(code), await scan('made-up')]).toEqual([200, 422, 422])
})

it('binds an account of another app only on the device that has logged in with it', async () => {
  const guest = as(0)
  const openid = 'wechat-stranger'
  await guest(login.thirdPartyLogin, { type: 'wechat', code: issueTicket('wechat', openid), clientid: 'first phone' })
  const terminal = vi.spyOn(console, 'log').mockReturnValue()
  const bind = async (clientid?: string) => {
    const phone = '13800000002'
    sendCode({ caller: '' }, phone, 'PHONE_LOGIN')
    const code = String(terminal.mock.lastCall).slice(-6)
    const form = { type: 'wechat', openid, phone, code, clientid } as const
    return (await guest(login.thirdPartyLoginBindPhone, form)).status
  }
  // Only the phone that has logged in with a WeChat account may link it to a user. Otherwise a stranger could trick a
  // user into linking the stranger's WeChat account, and then log in as that user.
  expect([await bind('other phone'), await bind(), userOfAccount('wechat', openid)]).toEqual([400, 400, undefined])
  // The WeChat account that was bound before must not be able to log in any more.
  bindAccount.link('wechat', 'wechat-former', people[1]!)
  expect(await bind('first phone')).toBe(200)
  expect(userOfAccount('wechat', 'wechat-former')).toBeUndefined()
})

it('unlinks only the chosen account of another app', async () => {
  const me = people[5]!
  for (const type of ['wechat', 'qq'] as const) bindAccount.link(type, 'mine', me)
  await as(6)(user.unbindOtherparty, { type: 'qq' })
  expect([userOfAccount('wechat', 'mine'), userOfAccount('qq', 'mine')]).toEqual([me, undefined])
})

it('links no account that another user has linked', async () => {
  bindAccount.link('qq', 'of the agent', people[1]!)
  const form = { type: 'qq', access_token: issueTicket('qq', 'of the agent') } as const
  expect((await as(6)(user.otherInfoBind, form)).body.message).toBe('该账号已绑定其他用户')
  expect(userOfAccount('qq', 'of the agent')).toBe(people[1])
})

it('logs in without a code only with the carrier’s proof for this number', async () => {
  const [phone, other] = [people[5]!.phone, people[4]!.phone]
  const logIn = async (phone: string, proof: string) => (await as(0)(login.onePhoneLogin, { phone, proof })).status
  expect(await logIn(phone, issueTicket('phone', other))).toBe(400)
  expect(await logIn(phone, issueTicket('phone', phone))).toBe(200)
})

it('accepts an SMS code only for its own phone number and purpose', async () => {
  const terminal = vi.spyOn(console, 'log').mockReturnValue()
  const [phone, other] = [people[5]!.phone, people[4]!.phone]
  const guest = as(0)
  const logIn = async (phone: string) => {
    const { status, body } = await guest(login.phoneLogin, { phone, code: String(terminal.mock.lastCall).slice(-6) })
    return status === 200 ? body.data.phone : status
  }
  await guest(login.sendSms, { phone: other, type: 'PHONE_LOGIN' })
  await guest(login.sendSms, { phone, type: 'FORGET_PASSWORD' })
  expect(await logIn(phone)).toBe(400)
  await guest(login.sendSms, { phone, type: 'PHONE_LOGIN' })
  expect([await logIn(other), await logIn(phone), await logIn(phone)]).toEqual([400, phone, 400])
  await guest(login.sendSms, { phone, type: 'PHONE_LOGIN' })
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 301_000 })
  expect(await logIn(phone)).toBe(400)
  vi.useRealTimers()
})

it('changes the phone number only after the old number was confirmed', async () => {
  const reader = as(1)
  const change = { sendPhone: '13900000001', test_code: '1234' }
  expect((await reader(user.updatePhone, change)).status).toBe(403)
  expect((await reader(user.checkOldPhone, change)).status).toBe(400)
  expect((await reader(user.sendNewPhoneMsg, { sendPhone: '13800000002' })).status).toBe(422)
  expect(people[0]!.phone).toBe('13800000001')
})

it('limits wrong SMS codes for each caller and across phone numbers, without locking the owner out', async () => {
  const terminal = vi.spyOn(console, 'log').mockReturnValue()
  const guest = as(0)
  const phone = '13800000007'
  const request = async (address: string) =>
    (await guest(login.sendSms, { phone, type: 'PHONE_LOGIN' }, { address })).status
  const enter = async (address: string, code: string) =>
    (await guest(login.phoneLogin, { phone, code } as never, { address })).status
  for (let n = 0; n < 5; n++) expect(await request('stranger')).toBe(200)
  expect([await request('stranger'), await request('owner')]).toEqual([400, 200])
  const code = String(terminal.mock.lastCall).slice(-6)
  for (let n = 0; n < 5; n++) await enter('stranger', 'wrong')
  expect([await enter('stranger', code), await enter('owner', 'wrong'), await enter('owner', code)]).toEqual([
    400, 400, 200,
  ])

  // Wrong guesses for several new numbers are counted together.
  const thief = as(8)
  await thief(user.sendOldPhoneMsg, { sendPhone: people[7]!.phone })
  await thief(user.checkOldPhone, { sendPhone: '', test_code: String(terminal.mock.lastCall).slice(-4) })
  const bind = async (sendPhone: string) => {
    await thief(user.sendNewPhoneMsg, { sendPhone })
    return (await thief(user.updatePhone, { sendPhone, test_code: 'none' })).body.message
  }
  for (let n = 10; n < 40; n++) expect(await bind(`139000000${n}`)).toBe('验证码不正确')
  expect(await bind('13900000040')).toBe('验证码错误次数过多，请稍后再试')
})

it('shows feedback only to its sender', async () => {
  await as(6)(user.subFeedBack, { theme: '平台问题', content: '打不开' } as never)
  const contents = async (account: number) =>
    (await as(account)(user.feedbackList)).body.list.map(({ content }) => content)
  expect([await contents(6), (await contents(1)).includes('打不开')]).toEqual([['打不开'], false])
})

it('turns youth mode on and off', async () => {
  const call = as(6)
  for (const [type, on] of [
    [1, 1],
    [2, 0],
  ] as const) {
    await call(user.updateUserMode, { type })
    expect((await call(user.getAppUserInfo)).body.data.is_youth_mode).toBe(on)
  }
})

it('hides the gender that a new user has given only for recommendations', async () => {
  const shown = async () => (await as(1)(news.getPersonalHomeInfo, { uid: people[3]!.id } as never)).body.data.sex
  await as(4)(user.updateUser, { sex: 2, age: '3', interest: '二手房' })
  expect([people[3]!.sex, await shown()]).toEqual([2, 0])
  expect((await as(4)(user.updateUser, { sex: '' as never, age: '3' })).status).toBe(200)
  expect(people[3]!.sex).toBe(0)
  await as(4)(user.useredit, { sex: 2 })
  expect(await shown()).toBe(2)
})
