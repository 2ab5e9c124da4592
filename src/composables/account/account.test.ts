// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { storedSession } from '@/store/session'
import { switchCredential } from './account'

it("gives nobody a credential that the phone's last user had asked for", async () => {
  const logIn = (id: number) => storage.set('user', { token: `of ${id}`, userinfo: { id } })
  logIn(1)
  let answer = (_token: string) => {}
  const switching = switchCredential(new Promise((resolve) => (answer = resolve)))
  logIn(2)
  answer('agency of 1')
  expect(await switching).toBe(false)
  expect(storedSession()?.token).toBe('of 2')
})
