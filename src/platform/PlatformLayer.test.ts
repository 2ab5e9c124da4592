// @vitest-environment happy-dom
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { bus } from './bus'
import PlatformLayer from './PlatformLayer.vue'

it('shows one banner at a time, and updates it for news from the same place', async () => {
  await import('./NoticeBanner.vue')
  vi.useFakeTimers()
  document.body.innerHTML = '<div id="app"></div>'
  createApp(PlatformLayer).mount('#app')
  const tell = (title: string, content = '') => bus.emit('platformNotice', { title, content, payload: { path: title } })
  const shown = async (passed: number) => {
    await vi.advanceTimersByTimeAsync(passed)
    return document.querySelector('.notice')?.textContent?.trim()
  }
  tell('林晓雯', '在吗')
  tell('你收到3条消息')
  expect(await shown(3000)).toBe('林晓雯在吗')
  tell('林晓雯', '明天见')
  expect(await shown(4000)).toBe('林晓雯明天见')
  expect(await shown(1000)).toBe('你收到3条消息')
  tell('你收到3条消息')
  expect(await shown(5000)).toBeUndefined()
})
