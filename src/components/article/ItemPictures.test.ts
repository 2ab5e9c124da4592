// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { createApp, h } from 'vue'
import { sendThrough, type Call } from '@/api/endpoint'
import { openDialogs } from '@/platform/dialogs'
import { push, setPageTable } from '@/platform/pages'
import { previewImages } from '@/platform/preview'
import { storage } from '@/platform/storage'
import ItemPictures from './ItemPictures.vue'

vi.mock('@/platform/preview', () => ({ previewImages: vi.fn() }))
setPageTable([{ path: 'article', meta: {}, window: {}, load: async () => ({}) }])

it('shows the tapped picture, and adds the chosen one to 我的下载, unless the server refuses', async () => {
  storage.set('user', { token: 't', userinfo: { id: 1 } })
  await push('/article' as '/pages/topic/topic')
  const host = document.createElement('div')
  createApp({ render: () => h(ItemPictures, { images: ['a.jpg', 'b.jpg', 'c.jpg'], id: 4 }) }).mount(host)
  // The user taps the second picture, swipes on to the third, and chooses to save it.
  vi.mocked(previewImages).mockResolvedValue({ itemIndex: 0, imageIndex: 2 })
  const calls: Call[] = []
  const save = async (answer: () => Promise<unknown>) => {
    const count = calls.length
    sendThrough((call) => (calls.push(call), answer()))
    host.querySelector<HTMLElement>('[aria-label=查看图片2]')!.click()
    await vi.waitFor(() => expect(calls).toHaveLength(count + 1))
    await new Promise((resolve) => setTimeout(resolve))
  }
  await save(() => Promise.reject({ message: '操作太频繁' }))
  expect(openDialogs.modals).toEqual([])
  await save(async () => ({}))
  expect(openDialogs.modals[0]!.options.content).toContain('下载成功')
  expect(vi.mocked(previewImages).mock.lastCall![0]).toMatchObject({ current: 1 })
  expect(calls[1]!.body).toMatchObject({ files_url: expect.stringMatching(/c\.jpg$/), with_news: 4 })
})
