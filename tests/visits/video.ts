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
  {
    path: FEED,
    query: { id: rich.uuid },
    shows: ['@租客之家 两千五的一居室，带你看看 #租房日记##买房&租房#@林晓雯', '27 15 友善是交流的起点'],
  },
  {
    path: FEED,
    query: { id: charged.uuid, newsId: charged.id },
    shows: ['@老黄验房 乒乓球滚一滚，阳台坡度看得见 #验房手册#'],
  },
  {
    path: FEED,
    query: { id: first.uuid },
    steps: tap('评论'),
    shows: ['18楼早高峰等电梯要多久？'],
  },
  { path: FEED, query: { id: called('抢先看新地铁站').uuid }, steps: tap('评论'), shows: ['0条评论 ～ 快来评论吧 ～'] },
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
    shows: ['12人付费'],
  },
  {
    path: SWIPE,
    query: { id: rich.uuid },
    shows: ['南山小筑 老小区 买菜方便 带车位 看懂房价 @租客之家 两千五的一居室，带你看看', '27 15 友善是交流的起点'],
  },
  { path: SWIPE, query: { id: first.uuid }, steps: tap('评论') },
  { path: SWIPE, query: { id: first.uuid }, steps: tap('评论', '回复5条'), shows: ['两分钟左右'] },
  { path: 'pages/video/reward', query: { uuid: first.uuid, writerId: first.by }, shows: ['赞赏明远说房'] },
  {
    path: 'pages/video/videoPay',
    query: { uuid: charged.id, writerId: charged.by, uid: charged.uuid },
    shows: ['付费观看《乒乓球滚一滚，阳台坡度看得见》 内容付费 实际支付 ₮8/¥8'],
  },
  { path: 'pages/video/subnvue/reward', query: { id: first.uuid } },
  { path: 'pages/video/index' },
] satisfies Visit[]
