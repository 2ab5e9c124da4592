// @vitest-environment happy-dom
import { createApp, h } from 'vue'
import { expect, it, vi } from 'vitest'
import SettingRows from './SettingRows.vue'

const turn = () => new Promise((resolve) => setTimeout(resolve))

it('moves a switch at once, asks once, and puts it back after a refusal', async () => {
  let refuse = (_answer: unknown) => {}
  const toggle = vi.fn(() => new Promise((_, reject) => (refuse = reject)))
  const host = document.createElement('div')
  const app = createApp(() => h(SettingRows, { rows: [{ title: '青少年模式', on: false, toggle }] }))
  app.mount(host)
  const lever = host.querySelector<HTMLElement>('[role=switch]')!

  lever.click()
  await turn()
  lever.click()
  await turn()
  expect([lever.getAttribute('aria-checked'), toggle.mock.calls]).toEqual(['true', [[true]]])
  refuse({ message: '无权限' })
  await turn()
  expect(lever.getAttribute('aria-checked')).toBe('false')
  app.unmount()
})
