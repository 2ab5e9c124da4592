// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import type { Session } from '@/model/user'
import { useStore } from '@/store'
import { endSession } from '@/store/session'
import { useKeptInput } from './keptInput'

vi.mock('@/platform/pages', () => ({ usePage: () => ({ route: 'form', rawQuery: '' }) }))

const actAs = (id: number, uuid?: string) => useStore().setUser({ userinfo: { id, mechanism: { uuid } } } as Session)

/** Opens the form, types, and leaves as a reload does: the page is not closed. Answers what the form began with. */
function visit(typed: object, { name = '', sent = false } = {}) {
  const form = reactive({ name, account: '' })
  const scope = effectScope()
  scope.run(() => useKeptInput('form', form, { secret: ['account'], sent: () => sent }))
  const shown = { ...form }
  Object.assign(form, typed)
  dispatchEvent(new Event('pagehide'))
  const stored = Object.entries(sessionStorage)
  scope.stop()
  for (const [key, value] of stored) sessionStorage.setItem(key, value)
  return shown
}

beforeEach(() => {
  sessionStorage.clear()
  actAs(1)
})

it('brings back what was typed, and never stores a secret', () => {
  visit({ name: '方晴', account: '6222021001' })
  expect(Object.values(sessionStorage).join()).not.toContain('6222021001')
  expect(visit({})).toEqual({ name: '方晴', account: '' })
  expect(visit({}).name).toBe('方晴')
})

it.each([
  ['another user', () => actAs(2)],
  ['another identity', () => actAs(1, 'agency')],
  ['a logout', () => (endSession(), actAs(1))],
  ['a form that was sent', () => visit({}, { sent: true })],
])('brings nothing back after %s', (_, change) => {
  visit({ name: '方晴' })
  change()
  expect(visit({}).name).toBe('')
})

it('does not cover a changed record with a form that nobody touched', () => {
  visit({}, { name: '旧名' })
  expect(visit({}, { name: '新名' }).name).toBe('新名')
})
