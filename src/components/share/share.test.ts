// @vitest-environment happy-dom
import { createApp, h, nextTick, ref, type App } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { publicPart } from '@/model/bodyText'
import { charge, newsType } from '@/model/news'
import { shareLayout } from '@/model/share'
import { pageKey, type PageInstance } from '@/platform/pages'
import type { Circle, CircleArticle } from '@/model/circle'
import { share } from '@/platform/sharing'
import { storage } from '@/platform/storage'
import { pinia } from '@/store'
import { postShareCard } from '../circle/share'
import { postCard, postRows } from './circlePostActions'
import ShareMenu from './ShareMenu.vue'
import { circlePostAddress, defaultCover, coverThumbnail } from './links'

vi.mock('@/platform/sharing', () => ({ share: vi.fn() }))

let app: App | undefined
afterEach(() => app?.unmount())

function mount(props: object = {}) {
  const sheet = ref<InstanceType<typeof ShareMenu>>()
  const heard: string[] = []
  const shareFun = (...payload: unknown[]) => heard.push(payload.join(' '))
  app = createApp({ render: () => h(ShareMenu, { ...props, ref: sheet, onShareFun: shareFun }) }).use(pinia)
  app.provide(pageKey, { route: 'pages/topic/topic', query: {} } as PageInstance)
  const host = document.createElement('div')
  app.mount(host)
  const popup = () => host.querySelector<HTMLElement>('.van-popup')
  const tap = async (text: string) => {
    await nextTick()
    const entry = [...host.querySelectorAll<HTMLElement>('.entry')].find((one) => one.textContent?.trim() === text)!
    entry.click()
    await new Promise((resolve) => setTimeout(resolve))
  }
  return { sheet: sheet.value!, heard, tap, popup }
}

it('shares the page on which the sheet was opened', async () => {
  const { sheet, heard, tap } = mount()
  const text = '挂'.repeat(40)
  vi.mocked(share).mockResolvedValue()
  sheet.clickShare({
    label: shareLayout.targets,
    uuid: 'a&b',
    title: '总价a<b，面积c>d',
    content: text,
    cover: 'x.jpg',
    promote: '9',
  })
  await tap('微信')
  sheet.clickShare({ label: shareLayout.answer, uuid: 'a&b', title: '标题', content: text })
  await tap('QQ')
  sheet.clickShare({ label: shareLayout.itemBar })
  await tap('朋友圈')
  const [first, second, third] = vi.mocked(share).mock.calls.map(([request]) => request)
  expect(first).toMatchObject({ scene: 'WXSceneSession', title: '总价a<b，面积c>d', summary: '挂'.repeat(30) })
  expect(first!.href).toMatch(/\/#\/pages\/topic\/topic\?uuid=a%26b&promote=9$/)
  expect(second).toMatchObject({ provider: 'qq', summary: text, imageUrl: defaultCover() })
  expect(second!.href).toMatch(/\?uuid=a%26b$/)
  expect(third!.href).toMatch(/\?uuid=&promote=promote$/)
  expect(third).toMatchObject({ provider: 'wechat', scene: 'WXSceneTimeline' })
  expect(heard).toEqual(['share', 'share', 'share'])
})

it.each([
  [newsType.article, 'pages/home/informationDetails/index?uuid=u&promote=promote'],
  [newsType.video, 'pages/video/listLook/index/index?id=u'],
  [newsType.question, 'pages/topic/topic?uuid=u&promote=promote'],
  [newsType.answer, 'pages/home/informationDetails/qaDetails?uuid=u&promote=promote'],
])('shares an item of kind %i in a list with the address of its own page', async (kind, address) => {
  const { sheet, tap } = mount()
  vi.mocked(share).mockResolvedValue()
  sheet.clickShare({ label: shareLayout.targets, uuid: 'u', kind })
  await tap('微信')
  expect(vi.mocked(share).mock.lastCall![0].href).toBe(`${location.origin}/#/${address}`)
})

it('counts a share to the moments only after it was sent', async () => {
  const { sheet, heard, tap } = mount()
  vi.mocked(share).mockRejectedValue(new Error('cancel'))
  sheet.clickShare({ label: shareLayout.targets, uuid: 'u' })
  await tap('朋友圈')
  expect(heard).toEqual([])
})

it('sends no private message for a guest, and keeps the sheet open', async () => {
  storage.remove('user')
  const send = vi.fn(async () => ({}))
  sendThrough(send)
  const { sheet, tap, popup } = mount({ infos: { writer: { id: 2, u_number: '2' } } })
  sheet.clickShare({ label: shareLayout.itemMenu, uuid: 'u' })
  await tap('私信')
  expect(send).not.toHaveBeenCalled()
  expect(popup()!.style.display).not.toBe('none')
})

it.each([
  [undefined, defaultCover()],
  ['a/b.jpg', '/oss/a/b.jpg/yasuo'],
  ['a/b.jpg?x=1', '/oss/a/b.jpg/yasuo'],
  ['a/b.jpg/txtshuiyin', '/oss/a/b.jpg/yasuo'],
  ['https://img.example.com/b.jpg', 'https://img.example.com/b.jpg'],
])('shows the cover %s as %s', (key, address) =>
  expect(coverThumbnail(key)).toBe(new URL(address, location.origin).href),
)

it.each([
  ['owner and author', 1, 1, ['置顶', '设为精华', '收进专栏', '修改', '删除']],
  ['owner', 1, 2, ['置顶', '设为精华', '收进专栏', '收藏', '举报', '拉黑用户', '不看他']],
  ['author', 3, '1', ['修改', '删除']],
  ['member', 3, 2, ['收藏', '举报', '不看他']],
])('offers the %s of a post the permitted actions', (_, owner, writer, texts) => {
  const post = {
    id: 7,
    content: '',
    circle: { name: '湖滨', owner: { id: owner } },
    writer: { id: writer, nickname: '' },
  }
  expect(postRows(post, 1, false)[0]!.entries.map(({ text }) => text)).toEqual(texts)
})

it('shares only the part of a circle post that outsiders can read', () => {
  const post = { id: 7, introduction: '底价是八十八块八' } as CircleArticle
  const summaries = [{}, { pay_number: 99 }, { config_model: { is_approve: 1 } }].map(
    (circle) => postShareCard(post, circle as Circle).summary,
  )
  expect(summaries).toEqual([post.introduction, '底价是八…', '底价是八…'])
})

it('shares only the public part of a paid item or an item for fans', () => {
  const item = { title: '湖滨三期', cover: ['seed/a.svg'], detail: { contnet: '底价是八十八块八吗' } }
  const told = (news_type: number, is_charge: number) => publicPart({ ...item, news_type, is_charge }).text
  expect(told(newsType.micro, charge.free)).toBe('底价是八十八块八吗')
  expect([newsType.micro, newsType.article].map((kind) => told(kind, charge.paid))).toEqual(['底价', '底价'])
  expect(told(newsType.video, charge.paid)).toBe('底价是八十八块八吗')
  expect(publicPart({ ...item, view_scope: 3 })).toEqual({ title: '仅粉丝可见', text: '仅粉丝可见' })
})

it('offers a guest no author’s actions, and a member no owner’s', () => {
  const post = { id: 7, content: '成交', circle: { name: '湖滨', owner: { id: 1 } } }
  expect(postRows(post, undefined, false)[0]!.entries.map(({ text }) => text)).toEqual(['收藏', '举报', '不看他'])
  expect(postCard({ ...post, writer: { id: 2, nickname: '林安' } })).toMatchObject({
    href: circlePostAddress(7),
    summary: '来自湖滨林安的分享',
  })
  const own = { name: '湖滨', lineup: { creater: { id: 2 } } }
  expect(postCard({ ...post, circle: own, writer: { id: 2, nickname: '林安' } }).summary).toBe('来自湖滨圈主林安的分享')
  // A member's nickname within the circle must not appear in shares.
  const writer = { id: 2, nickname: '林安（3栋）', account_name: '林安' }
  expect(postCard({ ...post, writer }).summary).toBe('来自湖滨林安的分享')
})
