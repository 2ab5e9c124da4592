import { ENTRY, HOME } from '../../src/pages'
import { top } from '../app'
import type { Visit } from '../visit'

const feeds = ['视频', '热点', '深度', '问道']

export default [
  { path: ENTRY, storage: { advertLook: 1 }, leadsTo: HOME },
  { path: HOME },
  ...feeds.map((name): Visit => ({
    path: HOME,
    steps: (page) => top(page).getByRole('tab', { name }).first().click(),
  })),
  { path: 'pages/home/components/search' },
  { path: 'pages/home/search/search', query: { text: '学区' } },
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
