// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import type { Call } from '@/api/endpoint'
import { sendThrough } from '@/api/endpoint'
import { toFeedItem, type FeedItem } from '@/model/feed'
import { bus } from '@/platform/bus'
import { openDialogs, ShowToast } from '@/platform/dialogs'
import { storage } from '@/platform/storage'
import { pageKey, type PageInstance } from '@/platform/pages'
import { useFeedInteraction as useFeed, type FeedOptions } from './feedInteraction'
import { tellItemChange } from './itemChange'

const app = createApp({})
let isOnTop = true
const say = (text: string) => void (isOnTop && ShowToast(text))
app.provide(pageKey, { inUse: () => isOnTop, say, showBusy: () => () => {} } as unknown as PageInstance)
const useFeedInteraction = (options: FeedOptions) => app.runWithContext(() => useFeed(options))

/** Answers wait until the test gives them. */
let calls: (Call & { accept(): void; refuse(): void })[] = []
const asked = (part: string) => calls.filter(({ path }) => path.includes(part))
const settle = async () => {
  for (let n = 0; n < 6; n++) await nextTick()
}

let now = 0
beforeEach(() => {
  calls = []
  sendThrough(
    (call) =>
      new Promise((accept, refuse) => {
        calls.push({ ...call, accept: () => accept({}), refuse: () => refuse({ message: '操作太频繁' }) })
      }),
  )
  storage.set('user', { token: 't', token_type: 'Bearer', userinfo: { id: 1 } })
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1000))
  openDialogs.toast = undefined
  isOnTop = true
})

const item = (id: number, author: number, more: object = {}) =>
  toFeedItem({
    id,
    uuid: `n${id}`,
    newsType: 2,
    news_type: 2,
    title: '',
    user: { id: author, nickname: '', avatar: '', is_subscribe: 0 },
    is_like: 0,
    like_number: 3,
    is_follow: 1,
    collection_number: 0,
    ...more,
  } as FeedItem)

function feedOf(...items: FeedItem[]) {
  const list = ref(items)
  return { list, feed: useFeedInteraction({ list, followEvents: true }) }
}

test('a like can be reported in the author’s name', async () => {
  const list = ref([item(1, 7)])
  useFeedInteraction({ list, likeNamesAuthor: true }).events(list.value[0]!).handleLike!()
  asked('/like/action')[0]!.accept()
  await settle()
  expect(JSON.stringify(asked('action_news'))).toContain('"uid":7')
})

test.each([
  [31, 0, '关注失败请重试'],
  [32, 1, '取消关注失败'],
])('a refused change of following author %i is undone, with a message', async (id, is_subscribe, title) => {
  const { list, feed } = feedOf(item(1, id, { user: { id, is_subscribe } }))
  feed.events(list.value[0]!).handleSubscribe!()
  asked('follow')[0]!.refuse()
  await settle()
  expect(Boolean(list.value[0]!.user!.is_subscribe)).toBe(Boolean(is_subscribe))
  expect(openDialogs.toast).toMatchObject({ title })
})

test('a like shows at once, counts once, and is undone after a refusal', async () => {
  const { list, feed } = feedOf(item(1, 7))
  const { handleLike, handleCollect } = feed.events(list.value[0]!)
  handleLike!()
  expect(list.value[0]).toMatchObject({ is_like: true, like_number: 4 })
  handleLike!()
  expect(asked('/like/action')).toHaveLength(1)
  expect(asked('/unlike/')).toHaveLength(0)

  asked('/like/action')[0]!.accept()
  await settle()
  expect(openDialogs.toast?.title).toBe('点赞成功')
  // A failed report doesn't undo the like.
  asked('action_news')[0]!.refuse()
  await settle()
  expect(list.value[0]).toMatchObject({ is_like: true, like_number: 4 })

  handleCollect!()
  expect(list.value[0]).toMatchObject({ is_follow: false, collection_number: 0 })
  asked('/uncollect/')[0]!.refuse()
  await settle()
  expect(list.value[0]).toMatchObject({ is_follow: 1, collection_number: 0 })
})

test('a success shows no toast after another page was opened', async () => {
  const { list, feed } = feedOf(item(1, 7))
  feed.events(list.value[0]!).handleLike!()
  isOnTop = false
  asked('/like/action')[0]!.accept()
  await settle()
  expect(list.value[0]).toMatchObject({ is_like: true })
  expect(openDialogs.toast).toBeUndefined()
})

test('likes and collects within half a second are one tap, and guests are sent to the login', () => {
  const { list, feed } = feedOf(item(1, 7), item(2, 7))
  vi.spyOn(performance, 'now').mockReturnValue(now + 2000)
  feed.events(list.value[0]!).handleLike!()
  feed.events(list.value[1]!).handleCollect!()
  expect(calls).toHaveLength(1)

  storage.remove('user')
  vi.spyOn(performance, 'now').mockReturnValue(now + 4000)
  feed.events(list.value[1]!).handleLike!()
  expect(calls).toHaveLength(1)
  expect(openDialogs.toast?.title).toBe('你当前未登录')
})

test('a follow on any page marks all items of the author', async () => {
  const { list, feed } = feedOf(item(1, 7), item(2, 8), item(3, 7))
  const followed = () => list.value.map(({ user }) => Boolean(user!.is_subscribe))
  feed.events(list.value[0]!).handleSubscribe!()
  expect(followed()).toEqual([true, false, true])
  asked('/user/follow')[0]!.refuse()
  await settle()
  expect(followed()).toEqual([false, false, false])
  bus.emit('followSuccess', { uid: '8' })
  expect(followed()).toEqual([false, true, false])
})

test('the close menu removes an item by its key, and a blocked author’s items from all feeds', async () => {
  const listing = { id: 4, newsType: 5, handHouse: { uuid: 'h4' }, roomErshoufangId: 4, withUser: 7 }
  const post = { id: 5, newsType: 1, circlesArticleId: 50, uid: 9 }
  const nameless = { id: 6, uuid: 'n6', newsType: 0 }
  const { list, feed } = feedOf(item(1, 7), item(2, 8), ...([listing, post, nameless] as unknown as FeedItem[]))
  const left = () => list.value.map(({ id }) => id)
  const beside = feedOf(item(20, 7), item(21, 8)).list

  feed.close.ask(list.value[1]!)
  list.value = [item(9, 3), ...list.value]
  void feed.close.operation(1, '不感兴趣')
  expect(left()).toEqual([9, 1, 2, 4, 5, 6])
  asked('/news/uninterested')[0]!.accept()
  await settle()
  expect(left()).toEqual([9, 1, 4, 5, 6])

  feed.close.ask(list.value[2]!)
  void feed.close.operation(2)
  expect(asked('/news/block/user')[0]!.body).toEqual({ block_uid: 7 })
  asked('/news/block/user')[0]!.accept()
  await settle()
  expect(left()).toEqual([9, 5, 6])
  expect(beside.value.map(({ id }) => id)).toEqual([21])

  feed.close.ask(list.value[1]!)
  void feed.close.operation(4, '标题夸张')
  expect(asked('/news/report/news')[0]!.body).toEqual({ news_type: 2, news_id: 50, report_desc: '标题夸张' })
  asked('/news/report/news')[0]!.refuse()
  await settle()
  expect(left()).toEqual([9, 5, 6])

  feed.close.ask(list.value[2]!)
  await feed.close.operation(2)
  expect(asked('/news/block/user')).toHaveLength(1)
  expect(left()).toEqual([9, 5, 6])
})

test('a like, a collect and comments on another page change the item’s card, and no other', () => {
  const { list } = feedOf(item(1, 7, { comment_number: 4 }), item(2, 8, { comment_number: 4 }))
  const marks = () =>
    list.value.map((one) => [one.is_like, one.like_number, one.is_follow, one.collection_number, one.comment_number])
  tellItemChange({ uuid: 'n2', like: true, collect: false, comments: 1 })
  expect(marks()).toEqual([
    [0, 3, 1, 0, 4],
    [true, 4, false, 0, 5],
  ])
  tellItemChange({ uuid: 'n2', like: false, comments: -2 })
  expect(marks()[1]).toEqual([false, 3, false, 0, 3])
})

test('a share counts for its item, even if the list has changed', async () => {
  const list = ref([
    item(1, 7),
    item(2, 8, { news_type: 0, share_number: 5, detail: { content: '<p>好</p><script>1</script>' } }),
  ])
  const open = vi.fn()
  const feed = useFeedInteraction({ list, share: { via: 'own', open } })
  feed.events(list.value[1]!).handleForward!()
  expect(open.mock.calls[0]![0]).toMatchObject({ uuid: 'n2', priveiw: '好', shareIndex: 1 })
  list.value = list.value.toReversed()
  void feed.clickShare()
  feed.events(list.value[1]!).handleForward!() // the next one, before the answer
  asked('/share/action')[0]!.accept()
  await settle()
  expect(list.value[0]).toMatchObject({ id: 2, share_number: 6, is_share: true })
  expect(asked('action_news')[0]!.body).toMatchObject({ news_id: 2, action: 11 })
})
