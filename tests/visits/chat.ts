import type { Page } from '@playwright/test'
import { groups } from '../../server/data/groups'
import { people, type User } from '../../server/data/people'
import type { Visit } from '../visit'

const [, agent, head] = people as [User, User, User]
const group = { uuid: groups.at(-1)!.uuid }
const CENTRE = 'pages/IM/conversations/conversations'

const tab = (name: string) => (page: Page) => page.getByRole('tab', { name }).tap()
const messagesTab = (name: string): Visit => ({
  path: 'pages/home/homePage/index',
  async steps(page) {
    await page.getByText('消息', { exact: true }).tap()
    await tab(name)(page)
  },
})

export default [
  ...['私信', '@我', '动态', '推送', '通知'].map(messagesTab),
  { path: 'pages/chat/chat', query: { rid: agent.u_number } },
  { path: 'pages/chat/chat', query: { rid: head.u_number }, as: 'agent' },
  { path: 'pages/redact/article/viewVideo', query: { src: '/oss/seed/clip-home.mp4' } },
  { path: 'pages/IM/contacts/contacts', storage: { contactsPermission: 'authorized' } },
  { path: CENTRE },
  ...['@我', '通知'].map((name) => ({
    path: CENTRE,
    steps: (page: Page) => page.getByRole('tab', { name }).dispatchEvent('click'),
  })),
  { path: 'pages/IM/chat/privateChat/privateChat', query: { to: agent.id, data: [] } },
  { path: 'pages/IM/chat/privateChat/privateChat', query: { to: head.id }, as: 'agent' },
  { path: 'pages/IM/chat/groupChat/groupChat', query: group },
  { path: 'pages/IM/chat/groupChat/member', query: group },
  { path: 'pages/IM/list/addchatuers', query: group },
  { path: 'pages/IM/chatuser/chatuser' },
  { path: 'pages/IM/list/link', query: { title: '常用链接' } },
  ...['userList', 'addUser', 'newUser', 'setTitle', 'subscribe', 'service', 'quotation', 'push', 'web'].map((name) => ({
    path: `pages/IM/list/${name}`,
  })),
  { path: 'pages/IM/login/login' },
  { path: 'pages/IM/mine/mine' },
] satisfies Visit[]
