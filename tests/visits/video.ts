import type { Page } from '@playwright/test'
import { items } from '../../server/data/news'
import '../../server/samples/newsSamples'
import { newsType } from '../../src/model/news'
import { named } from '../taps'
import type { Visit } from '../visit'

const FEED = 'pages/video/listLook/index/index'
const LINKED = 'pages/video/listLook/nvueSwiper/nvueSwiper'
const SWIPE = 'pages/video/css3/index'

const called = (start: string) => items.find((one) => one.news_type === newsType.video && one.title.startsWith(start))!
const [first, rich, charged] = [called('三分钟走完'), called('两千五的一居室'), called('乒乓球滚')]

const tap =
  (...names: (string | RegExp)[]) =>
  async (page: Page) => {
    for (const name of names)
      await page
        .getByRole('button', { name: named(name) })
        .and(page.locator(':not([inert] *)'))
        .first()
        .tap()
  }

export default [
  { path: FEED, query: { id: rich.uuid } },
  { path: FEED, query: { id: charged.uuid, newsId: charged.id } },
  { path: FEED, query: { id: first.uuid }, steps: tap('评论') },
  { path: FEED, query: { id: called('抢先看新地铁站').uuid }, steps: tap('评论') },
  { path: FEED, query: { id: rich.uuid }, steps: tap('更多') },
  { path: FEED, query: { id: first.uuid }, steps: tap('分享') },
  {
    path: LINKED,
    query: { id: charged.uuid },
    // Sends the click directly to the button, since a tap first makes some checks. On a slow machine the free preview
    // may end during these checks, and the dialog that offers the purchase would then block the tap.
    steps: (page) =>
      page
        .getByRole('button', { name: '付费详情' })
        .and(page.locator(':not([inert] *)'))
        .first()
        .dispatchEvent('click'),
  },
  { path: SWIPE, query: { id: rich.uuid } },
  { path: SWIPE, query: { id: first.uuid }, steps: tap('评论') },
  { path: SWIPE, query: { id: first.uuid }, steps: tap('评论', '回复5条') },
  { path: 'pages/video/reward', query: { uuid: first.uuid, writerId: first.by } },
  { path: 'pages/video/videoPay', query: { uuid: charged.id, writerId: charged.by, uid: charged.uuid } },
  { path: 'pages/video/subnvue/reward', query: { id: first.uuid } },
  { path: 'pages/video/index' },
] satisfies Visit[]
