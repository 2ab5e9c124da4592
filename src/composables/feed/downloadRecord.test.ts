// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { sendThrough, type Call } from '@/api/endpoint'
import { openDialogs } from '@/platform/dialogs'
import { push, setPageTable } from '@/platform/pages'
import { previewImages } from '@/platform/preview'
import { storage } from '@/platform/storage'
import { previewPictures } from './downloadRecord'

vi.mock('@/platform/preview', () => ({ previewImages: vi.fn() }))
setPageTable([{ path: 'article', meta: {}, window: {}, load: async () => ({}) }])

it('adds the chosen picture to 我的下载, and says so only if the server has taken it', async () => {
  storage.set('user', { token: 't', userinfo: { id: 1 } })
  await push('/article' as '/pages/topic/topic')
  vi.mocked(previewImages).mockResolvedValue({ itemIndex: 0, imageIndex: 2 })
  const save = () => previewPictures(['a.jpg', 'b.jpg', 'c.jpg'], 1, { with_news: 4 })
  sendThrough(() => Promise.reject({ message: '操作太频繁' }))
  await save()
  expect(openDialogs.modals).toEqual([])
  const calls: Call[] = []
  sendThrough(async (call) => calls.push(call))
  await save()
  expect(openDialogs.modals[0]!.options.content).toContain('下载成功')
  expect(calls[0]!.body).toMatchObject({ files_url: expect.stringMatching(/c\.jpg$/), with_news: 4 })
})
