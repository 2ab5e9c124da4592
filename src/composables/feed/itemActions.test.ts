// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { sendThrough, type Call } from '@/api/endpoint'
import type { NewsItem } from '@/model/news'
import { openDialogs } from '@/platform/dialogs'
import { push, setPageTable } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { useStore } from '@/store'
import { useItemActions } from './itemActions'

setPageTable([{ path: 'article', meta: {}, window: {}, load: async () => ({}) }])

let calls: Call[]
let refuses: boolean
let now = 0
beforeEach(async () => {
  calls = []
  sendThrough(async (call) => {
    calls.push(call)
    if (refuses) throw Object.assign(new Error(), { message: '操作太频繁' })
    return {}
  })
  storage.set('user', { token: 't', token_type: 'Bearer', userinfo: { id: 1 } })
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1000))
  openDialogs.toast = undefined
  await push('/article' as '/pages/topic/topic')
})

const unmarked = { is_like: 0, like_count: 3, is_flow: 0, collection_number: 5, is_subscribe: 0, share_count: 7 }
let authors = 50
const article = (uuid: string) =>
  reactive({ id: 4, uuid, writer: { id: authors++, nickname: '' }, ...unmarked } as unknown as NewsItem)

it.each([
  ['like', { is_like: true, like_count: 4 }, '点赞成功', '点赞失败请重试'],
  ['collect', { is_flow: true, collection_number: 6 }, '收藏成功', '收藏失败请重试'],
  ['subscribe', { is_subscribe: true }, '关注成功', undefined],
] as const)('marks only the tapped item after “%s”, and none after a refusal', async (action, marked, done, failed) => {
  const [item, beside] = [article('a'), article('b')]
  const actions = useItemActions({ items: () => [beside, item], counting: true })
  refuses = true
  void actions[action](item)
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await vi.waitFor(() => expect(item).toMatchObject(unmarked))
  expect(openDialogs.toast?.title).toBe(failed)

  refuses = false
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 1000)
  void actions[action](item)
  await vi.waitFor(() => expect(openDialogs.toast?.title).toBe(done))
  expect(item).toMatchObject({ ...unmarked, ...marked })
  expect(beside).toMatchObject(unmarked)
})

it('counts a share of the shared item only, and only if the server has counted it', async () => {
  const [item, beside] = [article('a'), article('b')]
  const { shared } = useItemActions({ items: () => [beside, item] })
  refuses = true
  await shared('share', 'a')
  expect(item.share_count).toBe(7)
  refuses = false
  await shared('share', 'a')
  expect([item.share_count, beside.share_count]).toEqual([8, 7])
  expect(calls.at(-1)!.body).toMatchObject({ type: 'share' })
})

it('offers to follow neither the user nor an anonymous author', () => {
  const { canFollow } = useItemActions({ items: () => [] })
  Object.assign(useStore().user, { userinfo: { id: 1 } })
  const by = (id: number, anonymous = 0) => canFollow({ ...article('a'), writer: { id }, anonymous } as NewsItem)
  expect([by(7), by(7, 1), by(0), by(1)]).toEqual([true, false, false, false])
})
