/*
 * Builds the visits to the message tabs of the home page, the chats and the contact and group
 * pages. The people and the group come from the server's data by position, and their keys become
 * the queries. Two small helpers turn a tab name and its expected texts into a visit, while the
 * conversation centre gets its tab steps inline.
 */
import type { Page } from '@playwright/test'
import { groups } from '../../server/data/groups'
import { people, type User } from '../../server/data/people'
import type { Visit } from '../visit'

/**
 * Reads the second and third person by position, so a new entry at the front of `people` changes
 * who is visited. The cast removes `undefined` from the types but checks nothing.
 */
const [, agent, head] = people as [User, User, User]
const group = { uuid: groups.at(-1)!.uuid }
const CENTRE = 'pages/IM/conversations/conversations'

const tab = (name: string) => (page: Page) => page.getByRole('tab', { name }).tap()
/**
 * The first string is the tab and the rest are the expected texts, so a row without a tab name
 * does not type-check.
 */
const messagesTab = ([name, ...shows]: [string, ...string[]]): Visit => ({
  path: 'pages/home/homePage/index',
  shows,
  // The tabs belong to the message view, so 消息 comes first; `exact` keeps longer texts that
  // contain the word from matching.
  async steps(page) {
    await page.getByText('消息', { exact: true }).tap()
    await tab(name)(page)
  },
})

export default [
  ...(
    [
      ['私信', '林晓雯 2条未读 置顶', '晚晴的家 1条未读'],
      ['@我', '评论了你：第二条底线我也有，抱抱。', '半山半海 有未读'],
      ['动态', '存量房贷利率调整后，你的月供会少多少'],
      ['推送', '学区政策变化后的三个价格信号 9690 李牧远'],
      ['通知', '本周热门文章已送达 有未读', '签约前请核实产权与抵押'],
    ] as [string, ...string[]][]
  ).map(messagesTab),
  { path: 'pages/chat/chat', query: { rid: agent.u_number }, shows: ['林晓雯 未关注', '湖滨实验小学，步行六分钟。'] },
  {
    path: 'pages/chat/chat',
    query: { rid: head.u_number },
    as: 'agent',
    shows: [
      '合作邀请 南北通透 业主诚心卖 学府青苑 309万元 118.6m² 维护人:明远说房 张太太',
      '明远说房自留业绩分成：60%',
    ],
  },
  { path: 'pages/redact/article/viewVideo', query: { src: '/oss/seed/clip-home.mp4' } },
  { path: 'pages/IM/contacts/contacts', storage: { contactsPermission: 'authorized' }, shows: ['共39位好友'] },
  { path: CENTRE, shows: ['林晓雯 2条未读', '湖滨看房小分队 1条未读', '明远说房:周六有小雨'] },
  ...[
    { name: '@我', shows: ['爱喝茶的老吴评论了你 第二条底线我也有，抱抱。'] },
    { name: '通知', shows: ['交易安全提醒 有未读 系统 签约前请核实产权与抵押'] },
  ].map(({ name, shows }) => ({
    path: CENTRE,
    // Sends the event straight to the tab, without the checks for visibility and position that
    // Playwright makes before a real click.
    steps: (page: Page) => page.getByRole('tab', { name }).dispatchEvent('click'),
    shows,
  })),
  {
    path: 'pages/IM/chat/privateChat/privateChat',
    query: { to: agent.id, data: [] },
    shows: ['编号：LF20480916 商品: 上门量房 金额: 199'],
  },
  {
    path: 'pages/IM/chat/privateChat/privateChat',
    query: { to: head.id },
    as: 'agent',
    shows: ['纪先生 房源需求:3居-4居 | 90-110m² 心理预期:300-500万'],
  },
  {
    path: 'pages/IM/chat/groupChat/groupChat',
    query: group,
    shows: ['湖滨看房小分队', '第二套的钥匙在店里，我带过去。'],
  },
  {
    path: 'pages/IM/chat/groupChat/member',
    query: group,
    shows: ['一舟同学 林晓雯 明远说房 晚晴的家', '群主 一舟同学'],
  },
  { path: 'pages/IM/list/addchatuers', query: group },
  { path: 'pages/IM/chatuser/chatuser', shows: ['湖滨看房小分队 1个群聊'] },
  { path: 'pages/IM/list/link', query: { title: '常用链接' } },
  { path: 'pages/IM/list/newUser', shows: ['雨桐搬家日记 添加 范子昂 已添加'] },
  ...['userList', 'addUser', 'setTitle', 'subscribe', 'service', 'quotation', 'push', 'web'].map((name) => ({
    path: `pages/IM/list/${name}`,
  })),
  { path: 'pages/IM/login/login' },
  { path: 'pages/IM/mine/mine' },
] satisfies Visit[]
