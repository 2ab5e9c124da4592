// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { sendThrough, type Call } from '@/api/endpoint'
import ItemPoll from '@/components/article/ItemPoll.vue'
import type { Poll } from '@/model/news'
import { openDialogs, ShowToast } from '@/platform/dialogs'
import { pageKey, type PageInstance } from '@/platform/pages'
import { storage } from '@/platform/storage'

async function show(e_time: string) {
  const option = [1, 2, 0, 1].map((count, at) => ({ title: `${at + 1}楼`, count }))
  const poll = ref<Poll>({ id: 7, title: '几楼好？', option, is_vote: -1, e_time } as Poll)
  const app = createApp({ render: () => h(ItemPoll, { modelValue: poll.value }) })
  app.provide(pageKey, { say: ShowToast, showBusy: () => () => {} } as unknown as PageInstance)
  const host = document.createElement('div')
  app.mount(host)
  const options = [...host.querySelectorAll<HTMLElement>('button[aria-pressed]')]
  const state = () =>
    options.map((one) => {
      const figures = one.textContent!.replace(/^\d楼/, '')
      return one.getAttribute('aria-pressed') === 'true' ? `${figures} 已选` : figures
    })
  return { options, state }
}

it('marks and counts the chosen option once the server has taken the vote, and not after a refusal', async () => {
  storage.set('user', { token: 't', userinfo: { id: 1 } })
  const calls: Call[] = []
  let answer: () => Promise<unknown> = () => Promise.reject({ message: '投票选项不存在' })
  sendThrough((call) => (calls.push(call), answer()))
  const { options, state } = await show('2999-01-01 00:00:00')
  const before = ['1/25%', '2/50%', '0/0%', '1/25%']
  expect(state()).toEqual(before)
  options[3]!.click()
  await vi.waitFor(() => expect(openDialogs.toast?.title).toBe('投票失败:投票选项不存在'))
  expect(state()).toEqual(before)

  const option = [1, 2, 0, 2].map((count, at) => ({ title: `${at + 1}楼`, count }))
  answer = async () => ({ message: 'success', data: { is_vote: 3, option } })
  options[3]!.click()
  await vi.waitFor(() => expect(openDialogs.toast?.title).toBe('投票成功'))
  await nextTick()
  expect(state()).toEqual(['1/20%', '2/40%', '0/0%', '2/40% 已选'])
  expect(calls.map(({ body }) => body)).toEqual([1, 2].map(() => ({ vote_id: 7, option_id: 3 })))
})

it('takes no vote after the deadline', async () => {
  const send = vi.fn(async () => ({}))
  sendThrough(send)
  const { options } = await show('2001-01-01 00:00:00')
  options[0]!.click()
  await nextTick()
  expect(send).not.toHaveBeenCalled()
})
