import { afterEach, expect, it, vi } from 'vitest'
import { pause } from '@/utils/pause'
import { services } from '../local'
import { createImClient } from './client'
import type { ImMessage } from './records'

const me = { id: '1', name: '一舟', avatar: '', token: 'a' }
const kept = new Map<string, ImMessage>()
let account: () => typeof me | undefined
/** Uploads end once this returns true. */
let stored: () => boolean

function open(socket: object) {
  vi.stubGlobal('WebSocket', socket)
  services.host = 'http://127.0.0.1'
  account = () => me
  kept.clear()
  return another()
}
const another = () =>
  createImClient({
    account: () => account(),
    upload: (path) => vi.waitUntil(stored).then(() => path),
    addressOf: (key) => key,
    kept: {
      all: () => JSON.parse(JSON.stringify([...kept.values()])) as ImMessage[],
      get: (id) => kept.get(id),
      put: (record) => void kept.set(record.messageId, { ...record }),
      remove: (id) => void kept.delete(id),
    },
    keptFiles: { put: async () => {}, restore: async () => undefined, remove: async () => {} },
  })

afterEach(() => vi.unstubAllGlobals())

it('keeps messages that are written after another tab has found the session ended', () => {
  const im = open(
    class {
      addEventListener() {}
    },
  )
  im.connect()
  account = () => undefined
  const record = im.create({ scene: 'private', id: '2' }, 'text', { text: '还在吗' })
  im.send(record)
  expect(record).toMatchObject({ senderId: '1', senderData: { name: '一舟' } })

  account = () => me
  expect(another().unsent()).toMatchObject([{ payload: { text: '还在吗' } }])
})

/** Sockets that answer each call with what `reply` returns, if anything. */
const answering = (reply: (frame: { call: number; name: string; arg: { messageId: string } }) => object | undefined) =>
  class {
    onopen() {}
    onmessage(_: { data: string }) {}
    constructor() {
      setTimeout(() => this.onopen())
    }
    send(text: string) {
      const frame = JSON.parse(text) as Parameters<typeof reply>[0]
      const answer = frame.call ? reply(frame) : { ready: 1 }
      if (answer) setTimeout(() => this.onmessage({ data: JSON.stringify(answer) }))
    }
    addEventListener() {}
    close() {}
  }

it('stores a refusal at once, so that the message isn’t sent again after a reload', async () => {
  const im = open(answering(({ call }) => ({ call, error: '对方拒绝接收你的消息', status: 403 })))
  im.send(im.create({ scene: 'private', id: '2' }, 'text', { text: '还在吗' }))
  await vi.waitFor(() => expect([...kept.values()]).toMatchObject([{ status: 'fail' }]))
})

it('sends texts without waiting for earlier answers or for the upload of a video', async () => {
  const sent: string[] = []
  const im = open(answering(({ arg }) => void sent.push(arg.messageId)))
  stored = () => sent.length === 2
  for (const [messageId, payload] of Object.entries({ film: { url: 'a.mp4' }, first: { text: '你看' }, second: {} }))
    im.send(im.create({ scene: 'private', id: '2' }, 'any', payload, { messageId }))
  await vi.waitFor(() => expect(sent).toEqual(['first', 'second', 'film']))
})

it('recalls a message that is deleted while it is being sent, even after a reload', async () => {
  const calls: string[] = []
  const im = open(answering(({ name }) => void calls.push(name)))
  const record = im.create({ scene: 'private', id: '2' }, 'text', { text: '写错了' })
  im.send(record)
  await vi.waitFor(() => expect(calls).toEqual(['send']))
  void im.delete([record])
  another().connect()
  await vi.waitFor(() => expect(calls).toEqual(['send', 'recall', 'delete', 'recall']))
})

it('doesn’t send a message that was deleted in another tab', async () => {
  const sent: string[] = []
  const deletion = { number: 2, event: 'deleted', data: ['film'] }
  const im = open(answering(({ arg }) => (sent.push(arg.messageId), deletion)))
  stored = () => !im.has('film')
  for (const [messageId, payload] of Object.entries({ film: { url: 'a.mp4' }, text: { text: '删了' } }))
    im.send(im.create({ scene: 'private', id: '2' }, 'any', payload, { messageId }))
  await vi.waitUntil(stored)
  await pause(100)
  expect(sent).toEqual(['text'])
})
