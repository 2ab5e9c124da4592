import { afterEach, expect, it, vi } from 'vitest'
import { services } from '../local'
import { createConnection } from './connection'

/** Answers everything after ten seconds. */
class SlowSocket {
  onopen = () => {}
  onmessage = (_: { data: string }) => {}
  constructor(opening = 0) {
    setTimeout(() => this.onopen(), opening)
  }
  send(text: string) {
    const { call } = JSON.parse(text) as { call?: number }
    const reply = call ? { call, result: { content: [] } } : { ready: 1 }
    setTimeout(() => this.onmessage({ data: JSON.stringify(reply) }), 10_000)
  }
  addEventListener() {}
  close() {}
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('gives a call its full time for the answer after waiting for the connection', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', SlowSocket)
  services.host = 'http://127.0.0.1'
  const line = createConnection({ account: () => ({ id: '1', token: 'a' }), hear() {}, connected() {} })
  const answer = line.call('history', { scene: 'private', id: '2', limit: 10 })
  const settled = expect(answer).resolves.toEqual({ content: [] })
  await vi.advanceTimersByTimeAsync(21_000)
  await settled
})

it('connects even if the connection opens slowly', async () => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'WebSocket',
    class extends SlowSocket {
      constructor() {
        super(10_000)
      }
    },
  )
  services.host = 'http://127.0.0.1'
  const connected = vi.fn()
  createConnection({ account: () => ({ id: '1', token: 'a' }), hear() {}, connected }).connect()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(connected).toHaveBeenCalled()
})

it('continues after a login that replaces a session which another tab has found ended', async () => {
  vi.useFakeTimers()
  const opened: { hello?: unknown; close(): void }[] = []
  vi.stubGlobal(
    'WebSocket',
    class extends SlowSocket {
      hello?: unknown
      onclose = () => {}
      constructor() {
        super()
        opened.push(this)
      }
      send(text: string) {
        this.hello = JSON.parse(text)
        this.onmessage({ data: JSON.stringify({ ready: 7 }) })
      }
      close() {
        this.onclose()
      }
    },
  )
  services.host = 'http://127.0.0.1'
  const me = { id: '1', token: 'a' }
  let session: typeof me | undefined = me
  const line = createConnection({ account: () => session, hear() {}, connected() {} })
  line.connect()
  await vi.advanceTimersByTimeAsync(100)
  session = undefined
  opened[0]!.close()
  await vi.advanceTimersByTimeAsync(60_000)
  session = { ...me, token: 'b' }
  await vi.advanceTimersByTimeAsync(5000)
  expect(opened.map(({ hello }) => hello)).toEqual([{ hello: '1' }, { hello: '1', since: 7 }])
})

it('notices a dead connection without sending anything', async () => {
  vi.useFakeTimers()
  let opened = 0
  vi.stubGlobal(
    'WebSocket',
    class extends SlowSocket {
      constructor() {
        super()
        opened++
      }
      send(text: string) {
        if (text.includes('hello')) super.send(text)
      }
    },
  )
  services.host = 'http://127.0.0.1'
  createConnection({ account: () => ({ id: '1', token: 'a' }), hear() {}, connected() {} }).connect()
  await vi.advanceTimersByTimeAsync(10_000 + 30_000 + 15_000 + 3000)
  expect(opened).toBe(2)
})
