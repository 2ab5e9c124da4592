// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import type { OuterChain } from '@/model/news'
import { currentPage, push, setPageTable } from '@/platform/pages'
import { outerLinkCard } from './outerLink'

const [HOME, CIRCLE, VIDEO] = [
  'pages/houseDetail/roomDetail/index',
  'pages/circle/punch',
  'pages/video/listLook/index/index',
] as const
setPageTable(['article', HOME, CIRCLE, VIDEO].map((path) => ({ path, meta: {}, window: {}, load: async () => ({}) })))

const home = { uuid: 'r', name: '湖滨里', SJ: '398', ZJ: '5200' }
it.each([
  [{ type: 'room', roomInfo: { ...home, JYLX: '出售' } }, '湖滨里 398万元', HOME, { id: 'r', JYLX: '出售' }],
  [{ type: 'room', roomInfo: { ...home, JYLX: '出租' } }, '湖滨里 5200元/月', HOME, { id: 'r', JYLX: '出租' }],
  [{ type: 'circle', circleInfo: { id: 5, title: '看房' } }, '看房 ', CIRCLE, { id: 5 }],
  [{ type: 'video', videoInfo: { uuid: 'v', title: '三分钟' } }, '三分钟 ', VIDEO, { id: 'v' }],
])('the linked record of %o shows as “%s”, and opens its own page', async (chain, shown, route, query) => {
  await push('/article' as '/pages/topic/topic')
  const { title, price = '', open } = outerLinkCard(chain as unknown as OuterChain)!
  expect(`${title} ${price}`).toBe(shown)
  open()
  await vi.waitFor(() => expect(currentPage()).toMatchObject({ route, query }))
})
