import { expect, it, vi } from 'vitest'

const refuse = () => {
  throw new DOMException('no', 'QuotaExceededError')
}
const start = async () => {
  vi.resetModules()
  return (await import('./storage')).storage
}

it('keeps values in memory if the browser’s storage is full, and can still read earlier ones', async () => {
  const kept = new Map([['quorvi:user', '{"token":"a"}']])
  vi.stubGlobal('localStorage', {
    getItem: (name: string) => kept.get(name) ?? null,
    setItem: refuse,
    removeItem: (name: string) => void kept.delete(name),
  })
  const storage = await start()
  expect([storage.lasting, storage.get('user')]).toEqual([false, { token: 'a' }])
  storage.set('user', { token: 'b' })
  expect(storage.get('user')).toEqual({ token: 'b' })
  storage.remove('user')
  expect([storage.get('user'), storage.has('user')]).toEqual(['', false])
  kept.set('quorvi:user', '{"token":')
  expect(storage.get('user')).toBe('')
})

it('works if the browser forbids storage', async () => {
  vi.stubGlobal('localStorage', undefined)
  const storage = await start()
  storage.set('isUpdate', 0)
  expect([storage.lasting, storage.get('isUpdate'), storage.keys()]).toEqual([false, 0, ['isUpdate']])
  vi.unstubAllGlobals()
})
