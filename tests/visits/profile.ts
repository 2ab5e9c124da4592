import type { Page } from '@playwright/test'
import { isPublished, items } from '../../server/data/news'
import { supportersOf } from '../../server/data/newsViews'
import { people, type User } from '../../server/data/people'
import { brokerAgency } from '../../server/samples/cast'
import '../../server/samples/moneySamples'
import { top } from '../app'
import type { Visit } from '../visit'

const INFO = 'pages/mi/information'
const COMMON = 'pages/mi/common'

const [reader, agent, admin] = people as [User, User, User, ...User[]]
const rewarded = items.find((item) => item.title && supportersOf(item).length > 8)!
const work = items.find((item) => item.by === reader.id && isPublished(item))!
const tab = (name: string) => (page: Page) => top(page).getByRole('tab', { name }).first().click()
const button = (name: string) => (page: Page) => top(page).getByRole('button', { name }).first().click()

export default [
  { path: `${INFO}/ownHomepage`, query: { id: agent.id } },
  { path: `${INFO}/ownHomepage`, query: { id: reader.id } },
  { path: `${INFO}/mechanismHome`, query: { uuid: brokerAgency.uuid } },
  { path: `${INFO}/ownCircle`, query: { id: brokerAgency.id, type: 1 } },
  { path: `${INFO}/ownRoom`, query: { id: admin.id, type: 0 } },
  { path: `${INFO}/ownLink`, query: { id: brokerAgency.id, type: 1 } },
  {
    path: `${INFO}/preciationDetails/preciationDetails`,
    query: { type: '赞赏详情', uuid: rewarded.uuid, tit: rewarded.title, nick: '李牧远' },
  },
  { path: `${INFO}/other` },
  { path: 'pages/mi/focusUser/user' },
  { path: 'pages/mi/focusUser/fans' },
  { path: 'pages/mi/collection/index' },
  { path: 'pages/mi/collection/index', steps: (page) => tab('点赞')(page).then(() => button('编辑')(page)) },
  { path: 'pages/mi/collection/index', steps: tab('评论') },
  { path: 'pages/mi/collection/index', steps: tab('举报') },
  { path: 'pages/mi/userReport/userReport' },
  { path: 'pages/mi/myDownload/myDownload2' },
  { path: `${COMMON}/createCore` },
  { path: `${COMMON}/createCore`, steps: tab('定时发') },
  { path: `${COMMON}/createActivity` },
  { path: `${COMMON}/comment`, steps: (page) => top(page).getByRole('switch').click() },
  { path: `${COMMON}/detailAllData`, as: 'admin' },
  { path: `${COMMON}/detailAllData`, as: 'admin', query: { tab: 1 } },
  { path: `${COMMON}/detailAllData`, as: 'admin', query: { tab: 2 } },
  { path: `${COMMON}/detailedData`, query: { uuid: work.id } },
  { path: 'pages/mi/homePage/dataAssistant' },
  { path: 'pages/mi/homePage/dataAssistant2' },
  { path: 'pages/mi/homePage/dataAssistant2', steps: tab('性别分布') },
] satisfies Visit[]
