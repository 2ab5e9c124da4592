/*
 * Builds the visits to the entry page, the home feeds, search, login and some single pages such as
 * the wallet's password form. Each feed becomes a visit that opens the home page and switches to
 * its tab.
 */
import { ENTRY, HOME } from '../../src/pages'
import { top } from '../app'
import type { Visit } from '../visit'

const feeds = [
  { name: '视频', shows: ['加装电梯全过程，十九个月剪成三分钟 加装电梯 钟立恒 2127'] },
  { name: '热点', shows: ['傍晚六点四十，整片海都是橘子味的。 23 25 228 2056'] },
  { name: '深度', shows: ['小区车位从七百涨到一千二，业主怎么谈 6520 戴语嫣'] },
  { name: '问道', shows: ['回答首付不够，先买小的还是再等两年？'] },
]

/**
 * The entry page has no expected texts; it names the page it leads to, with `advertLook` stored
 * beforehand.
 */
export default [
  { path: ENTRY, storage: { advertLook: 1 }, leadsTo: HOME },
  {
    path: HOME,
    shows: ['学区政策变化后的三个价格信号 置顶 9690 李牧远 已关注', '二手房挂牌量回落之后，买家该重新看哪三件事'],
  },
  ...feeds.map(({ name, shows }): Visit => ({
    path: HOME,
    shows,
    // Several tabs can match the name, and a click on more than one element would throw, so the
    // first is taken.
    steps: (page) => top(page).getByRole('tab', { name }).first().click(),
  })),
  { path: 'pages/home/components/search' },
  {
    path: 'pages/home/search/search',
    query: { text: '学区' },
    shows: ['学区政策变化后的三个价格信号 47人已收藏'],
  },
  { path: 'components/search/search1' },
  { path: 'pages/login/phone', as: 'guest' },
  { path: 'pages/login/bingPhone', as: 'guest', records: { data: { type: 'wechat', openid: 'wechat-fresh' } } },
  { path: 'pages/login/web', query: { urlType: '/protocol/user.html' } },
  { path: 'pages/webview/webview', query: { url: '/calc/' } },
  { path: 'pages/upgrade/popup' },
  { path: 'pages/mi/homePage/privacyDetails', query: { type: '隐私政策' } },
  { path: 'pages/mi/homePage/wallet/payPassword/index', query: { type: 1 } },
  { path: 'pages/mi/homePage/wallet/payForget/payForget' },
] satisfies Visit[]
