// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { openDialogs, ShowToast } from '@/platform/dialogs'
import { pageKey, type PageInstance } from '@/platform/pages'
import { notify } from '@/platform/push'
import { useReportSending } from './sending'

vi.mock('@/platform/push', () => ({ notify: vi.fn() }))

it('thanks for a report and goes back only after the server has taken it', async () => {
  vi.useFakeTimers()
  const back = vi.fn()
  const app = createApp({})
  app.provide(pageKey, { back, say: ShowToast, earlier: {} } as unknown as PageInstance)
  const { closed, sent, send } = app.runWithContext(useReportSending)
  const state = () => [closed.value, sent.value, openDialogs.toast?.title, back.mock.calls.length]

  await send(() => Promise.reject({ message: '操作太频繁' }))
  expect(state()).toEqual([false, false, '提交失败，请重试', 0])
  await vi.advanceTimersByTimeAsync(5000)
  expect([back, notify].map((one) => vi.mocked(one).mock.calls.length)).toEqual([0, 0])

  await send(async () => ({}))
  expect(state()).toEqual([true, true, '举报已提交', 0])
  await vi.advanceTimersByTimeAsync(5000)
  expect([back, notify].map((one) => vi.mocked(one).mock.calls.length)).toEqual([1, 1])
})
