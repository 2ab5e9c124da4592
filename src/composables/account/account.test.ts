// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { storage } from '@/platform/storage'
import { storedSession } from '@/store/session'
import { switchCredential, updateUserInfoPerson } from './account'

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
