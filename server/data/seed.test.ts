import { expect, it, vi } from 'vitest'

it('gives new records other ids after a restart, but each phone number the same', async () => {
  async function start(time: string, ...phones: string[]) {
    vi.resetModules()
    vi.setSystemTime(time)
    const { listen } = await import('../app')
    ;(await listen(0, '127.0.0.1')).close()
    const [{ newItem }, { createUser }] = [await import('./news'), await import('./people')]
    return { item: newItem({ news_type: 1, by: 1001 }).uuid, users: phones.map((phone) => createUser(phone).id) }
  }
  const [one, other] = ['13912345678', '13912345679']
  const before = await start('2026-05-05', one, other)
  const after = await start('2026-05-06', other, one)
  expect(after.item).not.toBe(before.item)
  expect(after.users.toReversed()).toEqual(before.users)
})
