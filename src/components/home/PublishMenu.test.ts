// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { createApp, h } from 'vue'
import { sendThrough } from '@/api/endpoint'
import { startListing } from '@/composables/listing/newListing'
import { pageKey, type PageInstance } from '@/platform/pages'
import { useStore, pinia } from '@/store'
import PublishMenu from './PublishMenu.vue'

/**
 * Vitest moves the vi.mock calls above the imports. vi.hoisted creates `pay` up there too, so the
 * factory can refer to it.
 */
const pay = vi.hoisted(() => vi.fn())
vi.mock('@/components/pay/usePayPopup', () => ({ usePayPopup: () => [undefined, pay] }))
vi.mock('@/composables/listing/newListing', () => ({ startListing: vi.fn() }))

// `id` is what the server answers about the service: 0 means there is none. The person has no
// `uuid`, so the same 0 must not lead to payment.
it.each([
  ['an agency with the service', 'a1', 5, startListing],
  ['an agency without the service', 'a1', 0, pay],
  ['a person', undefined, 0, startListing],
])('%s is asked to pay only for a missing service before it publishes a home', async (_, uuid, id, next) => {
  sendThrough(async () => ({ data: { id } }))
  const app = createApp({ render: () => h(PublishMenu, { show: true }) }).use(pinia)
  Object.assign(useStore(pinia).user, { userinfo: { id: 1, nickname: '周明远', mechanism: uuid && { uuid } } })
  app.provide(pageKey, { earlier: {} } as PageInstance)
  const host = document.createElement('div')
  app.mount(host)
  // The mocks are shared by all rows, so calls from the row before have to be forgotten.
  vi.clearAllMocks()
  const entry = [...host.querySelectorAll('button')].find((one) => one.textContent!.trim() === '发房源')!
  entry.click()
  await vi.waitFor(() => expect(next).toHaveBeenCalledTimes(1))
  // A total of one proves that the other function was not called.
  expect(vi.mocked(pay).mock.calls.length + vi.mocked(startListing).mock.calls.length).toBe(1)
  app.unmount()
})
