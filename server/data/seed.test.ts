import { expect, it, vi } from 'vitest'

it('gives new records other ids after a restart, but new accounts the same', async () => {
  async function start(time: string) {
    vi.resetModules()
    vi.setSystemTime(time)
    const { listen } = await import('../app')
    ;(await listen(0, '127.0.0.1')).close()
    const [{ newItem }, { createUser }] = [await import('./news'), await import('./people')]
    const user = createUser('13912345678')
    return [newItem({ news_type: 1, by: user.id }).uuid, user.id]
  }
  const [[item, user], [later, same]] = [await start('2026-05-05'), await start('2026-05-06')]
  expect(later).not.toBe(item)
  expect(same).toBe(user)
})
