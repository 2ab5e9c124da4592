// @vitest-environment happy-dom
import { createApp, h } from 'vue'
import { expect, it, vi } from 'vitest'
import SettingRows from './SettingRows.vue'

/**
 * A timer fires after the waiting promise callbacks, so Vue has rendered by then.
 */
const nextTask = () => new Promise((resolve) => setTimeout(resolve))

it('moves a switch at once, sends changes one after the other, and moves it back after a refusal', async () => {
  // Holds the handles of the latest call, so a test step answers the request that was sent last.
  let answer: { resolve(): void; reject(reason: unknown): void }
  const toggle = vi.fn(() => new Promise<void>((resolve, reject) => (answer = { resolve, reject })))
  const host = document.createElement('div')
  const app = createApp(() => h(SettingRows, { rows: [{ title: '青少年模式', on: false, toggle }] }))
  app.mount(host)
  const lever = host.querySelector<HTMLElement>('[role=switch]')!
  // What the switch shows, and the states sent so far.
  const state = () => [lever.getAttribute('aria-checked'), toggle.mock.calls.flat()]

  lever.click()
  await nextTask()
  expect(state()).toEqual(['true', [true]])
  lever.click()
  await nextTask()
  // The second tap shows at once but isn't sent while the first request runs.
  expect(state()).toEqual(['false', [true]])
  answer!.resolve()
  await nextTask()
  expect(state()).toEqual(['false', [true, false]])
  answer!.resolve()
  await nextTask()
  lever.click()
  await nextTask()
  answer!.reject({ message: '无权限' })
  await nextTask()
  // The third request asked for true; its refusal puts the switch back to false.
  expect(state()).toEqual(['false', [true, false, true]])
  app.unmount()
})
