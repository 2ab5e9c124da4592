// @vitest-environment happy-dom
import { createApp, h, type Component } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { $showMsg, openDialogs } from '@/platform/dialogs'
import PageStack from '@/platform/PageStack.vue'
import * as pages from '@/platform/pages'
import { pause } from '@/utils/pause'
import { actionsOf, useAct, type Act } from './action'

// The paths are those of the tests' own page table.
type Open = (target: unknown) => Promise<boolean>
const push = pages.push as Open
const replaceAll = pages.replaceAll as Open
const routes = () => pages.openPages().map(({ route }) => route)

let act: Act
const returned = vi.fn()
const Page: Component = {
  setup() {
    act = useAct()
    pages.onReturn(returned)
    return () => h('p')
  },
}
pages.setPageTable(['list', 'form', 'other'].map((path) => ({ path, meta: {}, window: {}, load: async () => Page })))
document.body.innerHTML = '<div id="app"></div>'
createApp(PageStack).mount('#app')

function slow() {
  let answer!: (value?: unknown) => void
  const answered = new Promise((resolve) => (answer = resolve))
  return { answer, send: vi.fn(() => answered) }
}
const told = () => openDialogs.toast?.title
const indicator = () => document.querySelector('.page:last-child [role=status]')?.textContent

beforeEach(async () => {
  await replaceAll('list')
  await push('form')
  openDialogs.toast = undefined
})

it('ignores a second tap, which has another result than a success', async () => {
  const { answer, send } = slow()
  const first = act(send)
  expect(await act(send)).toBeUndefined()
  answer()
  expect(await first).toBe(true)
  expect(send).toHaveBeenCalledTimes(1)
  expect(await act(() => false)).toBe(false)
})

it('lets the top page reload after an answer to a page that has closed', async () => {
  for (const [leaves, reads] of [
    [false, 0],
    [true, 1],
  ] as const) {
    const { answer, send } = slow()
    const sent = act(send)
    if (leaves) await pages.back()
    returned.mockClear()
    answer()
    await sent
    expect(returned).toHaveBeenCalledTimes(reads)
  }
})

it('sends at the same time for two records, and for two pages of the same kind', async () => {
  const sends = [slow(), slow(), slow()]
  const early = [act(sends[0]!.send, { of: 1 }), act(sends[1]!.send, { of: 2 })]
  await push('form')
  const late = act(sends[2]!.send, { of: 1 })
  for (const { answer } of sends) answer()
  expect(await Promise.all([...early, late])).toEqual([true, true, true])
})

it('waits with a reopened form until the earlier visit’s request has ended', async () => {
  const [early, late, other] = [slow(), slow(), slow()]
  const first = act(early.send, { busy: '保存中' })
  await pages.back()
  await push('other')
  void act(other.send, { busy: '保存中' })
  await push('form')
  const second = act(late.send, { busy: '保存中' })
  await pause(0)
  expect([other.send, late.send].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  early.answer()
  late.answer()
  expect(await Promise.all([first, second])).toEqual([true, true])
  expect(late.send).toHaveBeenCalledTimes(1)
})

it('finishes the work of a page that was left, without changing the next page', async () => {
  const page = pages.currentPage()!
  const { answer, send } = slow()
  const work = act(send, { busy: '提交中', done: '提交成功' })
  await vi.waitFor(() => expect(indicator()).toContain('提交中'))
  await pages.back()
  await push('other')
  expect(indicator()).toBeUndefined()
  answer()
  expect(await work).toBe(true)
  expect(await Promise.all([page.back(), (page.push as Open)('form'), (page.replace as Open)('form')])).toEqual([
    false,
    false,
    false,
  ])
  expect([routes(), told()]).toEqual([['list', 'other'], undefined])
})

it('closes the page wherever it is in the stack, and tells the one below', async () => {
  const page = pages.currentPage()!
  await push('other')
  const success = vi.fn()
  expect(await page.back(1, { success })).toBe(true)
  expect(routes()).toEqual(['list', 'other'])
  expect(success).toHaveBeenCalledWith(pages.openPages()[0])
})

it('shows a failure on any page', async () => {
  const page = pages.currentPage()!
  await pages.back()
  const work = () => Promise.reject(new Error('refused'))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await actionsOf(page)(work, { done: '提交成功', failed: '提交失败' })).toBe(false)
  expect(told()).toBe('提交失败')

  const refused = () => ($showMsg('房源已下架'), Promise.reject({ message: '房源已下架' }))
  await actionsOf(page)(refused, { failed: '提交失败' })
  expect(openDialogs.toast!.lines).toEqual(['提交失败', '房源已下架'])
})
