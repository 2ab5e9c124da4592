// @vitest-environment happy-dom
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { cancelled, NoAnswer } from '@/platform/failure'
import { pageKey, type PageInstance } from '@/platform/pages'
import { noteStatus } from '@/utils/answers'
import { optimisticUpdate } from './action'
import { useLoad } from './load'
import { usePagedList } from './pagedList'

const gone = { message: '内容不存在' }
noteStatus(gone, 404)
const offline = new NoAnswer('request', 'network')

it.each<[string, () => Promise<unknown> | '', string]>([
  ['a record', async () => ({ id: 1 }), 'shown'],
  ['a count of 0', async () => 0, 'shown'],
  ['an empty list', async () => [], 'empty'],
  ['no value', async () => null, 'empty'],
  ['nothing to ask for', () => '', 'empty'],
  ['a record that the server lacks', () => Promise.reject(gone), 'empty'],
  ['a failure', () => Promise.reject(offline), 'failed'],
])('%s', async (_, fetch, expected) => {
  const { state } = useLoad(fetch)
  expect(state.value).toBe('loading')
  await vi.waitFor(() => expect(state.value).toBe(expected), 10_000)
})

it('shows the answer to the latest request, and keeps the old data after a failure', async () => {
  const asked: { resolve(value: string): void; reject(): void }[] = []
  const { data, state, reload } = useLoad(
    () => new Promise<string>((resolve, reject) => asked.push({ resolve, reject })),
    {
      lazy: true,
    },
  )
  const both = [reload(), reload()]
  asked[1]!.resolve('new')
  asked[0]!.resolve('old')
  await Promise.all(both)
  const failing = reload()
  asked[2]!.reject()
  await failing
  expect([data.value, state.value]).toEqual(['new', 'shown'])
})

it('reloads a record that was marked as changed while it was loading', async () => {
  let stored = 'old'
  let late = Promise.resolve()
  const { data, reload } = useLoad(
    async () => {
      const read = stored
      await late
      return read
    },
    { lazy: true },
  )
  await reload()
  let answer = () => {}
  late = new Promise((resolve) => (answer = resolve))
  const reading = reload()
  const like = async () => void (stored = 'liked')
  await optimisticUpdate('record', () => () => {}, like)
  answer()
  await reading
  expect(data.value).toBe('liked')
})

it('retries all failed parts of a page after one retry has succeeded', async () => {
  let online = false
  const ask = async () => online || Promise.reject(offline)
  const app = createApp({})
  app.provide(pageKey, {} as PageInstance)
  const [record, extra] = app.runWithContext(() => [useLoad(ask), useLoad(ask)])
  await vi.waitFor(() => expect([record.state.value, extra.state.value]).toEqual(['failed', 'failed']))
  online = true
  await record.reload()
  await vi.waitFor(() => expect(extra.state.value).toBe('shown'))
})

it('logs an error in the code, but no refusal and no lost connection', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const bug = new TypeError('a member of undefined')
  for (const reason of [bug, gone, offline, cancelled('choose')]) {
    await useLoad(() => Promise.reject(reason), { lazy: true }).reload()
    await usePagedList(() => Promise.reject(reason)).reload()
  }
  expect(log.mock.calls).toEqual([[bug], [bug]])
})
