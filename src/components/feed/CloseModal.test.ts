// @vitest-environment happy-dom
import { createApp, h, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { confirmBlockAuthor } from '@/composables/feed/blockAuthor'
import { closeChoice } from '@/model/feed'
import { pageKey, type PageInstance } from '@/platform/pages'
import CloseModal from './CloseModal.vue'

vi.mock('@/composables/feed/blockAuthor', () => ({ confirmBlockAuthor: vi.fn() }))

it.each([
  ['不感兴趣', true, [closeChoice.dislike, '不感兴趣']],
  ['拉黑作者', true, [closeChoice.block]],
  ['拉黑作者', false, undefined],
  ['举报', true, undefined],
  ['举报 封面反感', true, [closeChoice.firstReason + 1, '封面反感']],
])('reports the choice “%s” (block confirmed: %s) as %o', async (taps, confirmed, reported) => {
  vi.mocked(confirmBlockAuthor).mockResolvedValue(confirmed)
  const onOperation = vi.fn()
  const app = createApp({ render: () => h(CloseModal, { showCloseModal: true, onOperation }) })
  app.provide(pageKey, {} as PageInstance)
  const host = document.createElement('div')
  app.mount(host)
  for (const text of taps.split(' ')) {
    await nextTick()
    const entries = [...host.querySelectorAll('button')]
    entries.find((one) => one.textContent!.trim() === text)!.click()
  }
  await nextTick()
  expect(onOperation.mock.lastCall).toEqual(reported)
  app.unmount()
})
