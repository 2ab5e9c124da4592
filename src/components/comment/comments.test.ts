// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, reactive } from 'vue'
import { sendThrough, type Call } from '@/api/endpoint'
import { bus } from '@/platform/bus'
import { pageKey, type PageInstance } from '@/platform/pages'
import { openScreens } from '@/platform/present'
import { storage } from '@/platform/storage'
import { pinia } from '@/store'
import { enterInput } from './enterInput'
import { likeNewsComment } from './likes'
import NewsComments from './NewsComments.vue'
import WriteComments from './WriteComments.vue'

vi.mock('./EnterInput.vue', () => ({ default: {} }))

const calls: Call[] = []
let answer: (call: Call) => unknown

beforeEach(() => {
  calls.length = 0
  answer = () => ({ data: [] })
  sendThrough(async (call) => {
    calls.push(call)
    return answer(call)
  })
  storage.set('user', { token: 'x' })
})

it('counts a double tap once, undoes a refused like, and never counts below 0', async () => {
  const comment = reactive({ id: 1, is_like: 0 as const, like_count: 0 })
  const first = likeNewsComment(comment, 'a')
  expect(comment).toMatchObject({ is_like: true, like_count: 1 })
  expect([await likeNewsComment(comment, 'a'), await first]).toEqual([false, true])
  expect(calls.map(({ path }) => path)).toEqual(['/news/comment/1/like'])

  answer = () => Promise.reject(new Error('refused'))
  const refused = reactive({ id: 2, is_like: 1 as const, like_count: 4 })
  expect(await likeNewsComment(refused, 'a')).toBe(false)
  expect(refused).toEqual({ id: 2, is_like: 1, like_count: 4 })

  answer = () => ({})
  const miscounted = reactive({ id: 3, is_like: 1 as const, like_count: 0 })
  await likeNewsComment(miscounted, 'a')
  expect(miscounted).toMatchObject({ is_like: false, like_count: 0 })
})

it('shows a like from a thread in the list of the same item, even if lists have closed', async () => {
  answer = () => ({
    data: [
      {
        id: 7,
        comment_content: '好',
        like_count: 1,
        is_like: 0,
        created_at: '',
        comment_user: { comment_user_nickname: '许念' },
      },
    ],
  })
  const show = (uuid: string) => {
    const place = document.createElement('div')
    const app = createApp({ render: () => h(NewsComments, { uuid }) })
    app.provide(pageKey, { hooks: {} } as unknown as PageInstance)
    app.use(pinia).mount(place)
    return { app, likes: () => place.querySelector('.like')?.textContent?.trim() }
  }
  const [below, top, gone] = [show('a'), show('b'), show('a')]
  await vi.waitFor(() => expect([below.likes(), top.likes()]).toEqual(['1', '1']), 10_000)
  gone.app.unmount()

  // A copy of the record: the list may have been reloaded since the tap.
  await likeNewsComment({ id: '7', is_like: 0, like_count: 1 }, 'a')
  await nextTick()
  expect([below.likes(), top.likes()]).toEqual(['2', '1'])
})

it('keeps a text until it is sent', async () => {
  const submit = vi.fn<(text: string) => Promise<unknown>>().mockRejectedValueOnce(new Error('refused'))
  const open = async (to?: number) => {
    const sent = enterInput({ about: 'news a', to, submit })
    await vi.waitFor(() => expect(openScreens).toHaveLength(1), 10_000)
    return { sent, ...(openScreens[0]!.props as { draft: { text: string }; send(): Promise<boolean | undefined> }) }
  }
  const first = await open()
  first.draft.text = '写了很久'
  expect(await first.send()).toBe(false)
  openScreens[0]!.cancel()
  expect(await first.sent).toBeUndefined()

  storage.set('user', { token: 'y', userinfo: { id: 2 } })
  expect((await open()).draft.text).toBe('')
  openScreens[0]!.cancel()
  storage.set('user', { token: 'x' })

  const second = await open()
  expect(second.draft.text).toBe('写了很久')
  expect(await Promise.all([second.send(), second.send()])).toEqual([true, undefined])
  expect(await second.sent).toBe('写了很久')
  expect(submit).toHaveBeenCalledTimes(2)
  openScreens[0]!.cancel()

  const third = await open()
  expect(third.draft.text).toBe('')

  // The user closes the input while its text is being sent, and opens it again. The input is now empty, and the same
  // text can't be sent a second time.
  let arrive = () => {}
  submit.mockReturnValueOnce(new Promise<void>((resolve) => (arrive = resolve)))
  third.draft.text = '在路上'
  const sending = third.send()
  openScreens[0]!.cancel()
  const fourth = await open()
  expect(fourth.draft.text).toBe('')
  fourth.draft.text = '在路上'
  expect(await fourth.send()).toBe(undefined)
  arrive()
  expect([await sending, await third.sent, fourth.draft.text]).toEqual([true, '在路上', ''])

  // If sending fails after the user has begun another text, the failed text comes back in front of it.
  let fail = () => {}
  submit.mockReturnValueOnce(new Promise<void>((_, reject) => (fail = () => reject(new Error('lost')))))
  fourth.draft.text = '先说的'
  const failing = fourth.send()
  openScreens[0]!.cancel()
  const fifth = await open()
  fifth.draft.text = '再说的'
  fail()
  expect([await failing, fifth.draft.text]).toEqual([false, '先说的\n再说的'])

  // The same text for another person is not a repetition.
  submit.mockReturnValueOnce(new Promise<void>((resolve) => (arrive = resolve)))
  fifth.draft.text = '谢谢'
  const thanked = fifth.send()
  openScreens[0]!.cancel()
  const sixth = await open(2)
  sixth.draft.text = '谢谢'
  arrive()
  expect([await thanked, sixth.draft.text, await sixth.send()]).toEqual([true, '谢谢', true])
})

it('counts a comment for its item once the server has taken it', async () => {
  const counted = vi.fn()
  bus.on('itemChange', counted)
  const place = document.createElement('div')
  createApp({ render: () => h(WriteComments, { uuid: 'w' }) }).mount(place)
  openScreens.splice(0)
  place.querySelector<HTMLElement>('button, [role=button]')!.click()
  await vi.waitFor(() => expect(openScreens).toHaveLength(1))
  const { draft, send } = openScreens[0]!.props as { draft: { text: string }; send(): Promise<boolean> }
  draft.text = '学到了'
  answer = () => Promise.reject({ message: '操作太频繁' })
  expect([await send(), counted.mock.calls]).toEqual([false, []])
  answer = () => ({})
  expect([await send(), counted.mock.calls]).toEqual([true, [[{ uuid: 'w', comments: 1 }]]])
  expect(calls.at(-1)!.body).toMatchObject({ type: 'comment', message: '学到了' })
})

it.each([
  [true, 0, '已设置仅粉丝可评论'],
  [true, 1, '作者已设置付费后方可评论'],
  [false, 0, '已设置仅粉丝可评论'],
  [false, 1, '来聊聊天吧'],
] as const)('says why the reader can’t comment: unpaid %s, open %s', (payStatus, commentStatus, text) => {
  const place = document.createElement('div')
  const props = { uuid: 'a', payStatus, commentStatus, commentDesc: '仅粉丝可评论' }
  createApp({ render: () => h(WriteComments, props) }).mount(place)
  expect(place.textContent).toContain(text)
})
