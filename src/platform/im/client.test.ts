import { expect, it, vi } from 'vitest'
import { services } from '../local'
import { createImClient } from './client'
import type { ImMessage } from './records'

it('keeps for its writer what is written after another tab has found the session over', () => {
  vi.stubGlobal(
    'WebSocket',
    class {
      addEventListener() {}
    },
  )
  services.host = 'http://127.0.0.1'
  const me = { id: '1', name: '一舟', avatar: '', token: 'a' }
  const kept: ImMessage[] = []
  const session = { account: (): typeof me | undefined => me }
  const open = () =>
    createImClient({
      account: () => session.account(),
      upload: async (path) => path,
      addressOf: (key) => key,
      kept: {
        all: () => JSON.parse(JSON.stringify(kept)) as ImMessage[],
        put: (record) => void kept.push({ ...record }),
        remove() {},
      },
      keptFiles: { put: async () => {}, restore: async () => undefined, remove: async () => {} },
    })
  const im = open()
  im.connect()
  session.account = () => undefined
  const record = im.create({ scene: 'private', id: '2' }, 'text', { text: '还在吗' })
  im.send(record)
  expect(record).toMatchObject({ senderId: '1', senderData: { name: '一舟' } })

  session.account = () => me
  expect(open().unsent()).toMatchObject([{ payload: { text: '还在吗' } }])
  vi.unstubAllGlobals()
})
