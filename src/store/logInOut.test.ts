// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import type { UserInfo } from '@/model/user'
import { app } from '@/platform/app'
import { storage } from '@/platform/storage'
import { useStore } from '.'
import { endSession, startSession } from './logInOut'
import { changeSession, dropSession, KEPT_INPUT_PREFIX, storedSession } from './session'

const logIn = (id: number) =>
  startSession({ token: { token: `of ${id}` } as never, data: { id, nickname: '' } as UserInfo })

beforeEach(() => {
  // A new user or identity restarts the app, which a test can't do.
  vi.spyOn(app, 'restart').mockReturnValue()
  localStorage.clear()
  storage.set('fontScale', 1.3)
  logIn(1)
  for (const key of ['zzrz_info', 'filePath', 'seeFile', 'unsent:1:draft', 'added next year']) storage.set(key, '秘密')
})

it.each([
  ['a logout', endSession],
  ['the login of another person after the session has lapsed', () => (dropSession(), logIn(2))],
])('keeps nothing of a user after %s', (_, change) => {
  change()
  dispatchEvent(new Event('pagehide'))
  expect(Object.values(localStorage).join()).not.toContain('秘密')
  expect(storage.get('fontScale')).toBe(1.3)
})

it('stops push messages after a logout without a connection', () => {
  storage.set('pushClientId', 'an id')
  endSession()
  expect(storage.has('pushClientId')).toBe(false)
})

it('keeps drafts when the session expires', () => {
  dropSession()
  logIn(1)
  expect(storage.get('unsent:1:draft')).toBe('秘密')
})

it('keeps what a guest has typed when another user logs in after the session has lapsed', () => {
  dropSession()
  const place = `${KEPT_INPUT_PREFIX}:question::1`
  localStorage.setItem(place, '几号交房')
  logIn(2)
  dispatchEvent(new Event('pagehide'))
  expect(localStorage.getItem(place)).toBe('几号交房')
})

it('clears the search history when the identity changes', () => {
  useStore().enterCustomerHistory('王女士')
  changeSession({ userinfo: { id: 1, mechanism: { uuid: 'other' } } as UserInfo }, storedSession())
  expect(storage.has('customerHistory')).toBe(false)
})
