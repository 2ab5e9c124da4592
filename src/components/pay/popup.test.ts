// @vitest-environment happy-dom
import { createApp, h, nextTick, reactive, ref, type App } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { pageKey, type PageInstance } from '@/platform/pages'
import { startPayment } from './attempt'
import PayPopup from './PayPopup.vue'
import type { PayLabel } from './orders'

vi.mock('./attempt', () => ({ startPayment: vi.fn(async (_purchase: unknown) => false) }))

let app: App
afterEach(() => app.unmount())

function mount(first: { label: PayLabel; uuid: string }) {
  const props = reactive({ ...first, finalPayment: 30 })
  const popup = ref<{ payment(): void }>()
  app = createApp({ render: () => h(PayPopup, { ...props, ref: popup }) })
  app.provide(pageKey, { ops: {} } as PageInstance)
  const host = document.createElement('div')
  app.mount(host)
  popup.value!.payment()
  const button = () => host.querySelector<HTMLButtonElement>('.pay-foot button')!
  return { host, props, button, sum: () => host.querySelector('.pay-sum b')?.textContent, open: popup.value!.payment }
}
const tick = () => new Promise((resolve) => setTimeout(resolve, 5))

it('loads the price of the shown product, and can’t be paid before', async () => {
  const waiting: Record<string, (answer: unknown) => void> = {}
  sendThrough(({ path }) => new Promise((resolve) => (waiting[path] = resolve)))
  const product = (id: number, price: number) => [{ id, specification: [{ id: id + 1, price, origin_price: 90 }] }]

  const { props, button, sum, open } = mount({ label: 'PERSON_PUBLISH', uuid: '1' })
  await nextTick()
  expect(button().disabled).toBe(true)

  props.label = 'MECHANISM_PUBLISH'
  await nextTick()
  waiting['/commodity/MECHANISM_PUBLISH/list']!(product(50, 298))
  waiting['/commodity/PERSON_PUBLISH/list']!(product(10, 28))
  await tick()
  expect([button().disabled, sum()]).toEqual([false, '₮298'])
  button().click()
  expect(vi.mocked(startPayment).mock.calls[0]![0]).toMatchObject({ commodity: 50, specification: 51, price: 298 })

  open()
  await nextTick()
  expect(button().disabled).toBe(true)
  waiting['/commodity/MECHANISM_PUBLISH/list']!(product(50, 320))
  await tick()
  expect([button().disabled, sum()]).toEqual([false, '₮320'])

  props.label = 'AGENCY_AUTH'
  await nextTick()
  waiting['/commodity/AGENCY_AUTH/list']!([])
  await tick()
  expect(button().disabled).toBe(true)
})

it('orders the chosen variant, with the chosen coupon and channel', async () => {
  const specification = [28, 68, 118].map((price, at) => ({ id: at + 1, name: `${at}`, price, origin_price: 200 }))
  const coupons = [{ discount: 8 }, { price: 30 }].map((worth, at) => {
    return { id: at + 1, coupon_name: `券${at}`, status: 1, coupon_type: at + 1, ...worth }
  })
  const asked: string[] = []
  sendThrough(async ({ path }) => {
    asked.push(path)
    return path.startsWith('/commodity') ? [{ id: 10, specification }] : { data: coupons }
  })
  const { host, button, sum } = mount({ label: 'PERSON_PUBLISH', uuid: 'home' })
  await tick()
  const click = async (selector: string, at: number) => {
    host.querySelectorAll<HTMLElement>(selector)[at]!.click()
    await tick()
  }
  await click('.pay-tile', 1)
  await click('button.pay-row', 0)
  await click('.coupon', 1)
  await click('[role=radio]', 1)
  expect(asked).toContain('/sys/usecoupon?status=1&use_type=3')
  expect(sum()).toBe('38')
  button().click()
  const purchase = { commodity: 10, specification: 2, coupon: 2, channel: 'alipay', price: 68, uuid: 'home' }
  expect(vi.mocked(startPayment).mock.lastCall![0]).toMatchObject(purchase)
})
