// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { openDialogs } from '@/platform/dialogs'
import { storage } from '@/platform/storage'
import { storedSession } from '@/store/session'
import { changeUserInfo, switchCredential, updateUserInfoPerson } from './account'
import { switchToAgency } from './identity'

it('drops a credential that arrives after another user has logged in', async () => {
  const logIn = (id: number) => storage.set('user', { token: `of ${id}`, userinfo: { id } })
  logIn(1)
  let answer = (_token: string) => {}
  const switching = switchCredential(new Promise((resolve) => (answer = resolve)))
  logIn(2)
  answer('agency of 1')
  expect(await switching).toBe(false)
  expect(storedSession()?.token).toBe('of 2')
})

it('keeps a newly chosen identity while the old one is being refreshed', async () => {
  const userinfo = { id: 1, mechanism: { uuid: 'agency' } }
  storage.set('user', { token: 'first', userinfo })
  let answer = (_answer: unknown) => {}
  sendThrough(() => new Promise((resolve) => (answer = resolve)))
  const refreshing = updateUserInfoPerson()
  await switchCredential(Promise.resolve('chosen'))
  answer({ token: { token: 'refreshed' }, data: userinfo })
  await refreshing
  expect(storedSession()?.token).toBe('chosen')
})

it('keeps the identity and the record when the server refuses a change', async () => {
  const session = { token: 'own', userinfo: { id: 1, mechanism: [], wechat: 1 } }
  storage.set('user', session)
  const refuse = () => Promise.reject({ message: '你不是该机构的成员' })
  sendThrough(refuse)
  expect(await switchToAgency('agency')).toBeUndefined()
  expect(openDialogs.toast?.title).toBe('你不是该机构的成员')
  await changeUserInfo({ wechat: '' as never }, refuse).catch(() => {})
  expect(storedSession()).toEqual(session)
})
