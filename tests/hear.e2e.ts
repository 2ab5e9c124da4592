/** Notices reach the phone at once, and a tap opens the right page. */
import type { Page } from '@playwright/test'
import { expect, goBack, open, test, top } from './app'
import { idOf } from './circle'
import { hold, choose, row, say, showTab, startQuiet } from './chat'
import { answer, button, field, isAt, said, start, tap } from './taps'
import { pinnedItems } from '../server/samples/newsSamples'
import { rows } from '../server/data/rooms'

/** Calls the API as the user who is logged in on `page`. If a test expects push messages, it must first call
 *  `/user/edit`, which registers the phone's push id (`clientid`). Usually the login page registers it, but the tests
 *  skip that page. */
const callAs = (page: Page, path: string, data: object = {}) =>
  page.evaluate(
    async ([to, body]) => {
      const kept = (name: string) => JSON.parse(localStorage.getItem(`quorvi:${name}`)!)
      const headers = { authorization: `Bearer ${kept('user').token}`, 'content-type': 'application/json' }
      const form = JSON.stringify({ clientid: kept('pushClientId'), ...body })
      await fetch(`/app/v2${to}`, { method: 'POST', headers, body: form })
    },
    [path, data] as const,
  )

test('two notices at the same time are both shown, and each opens its page', async ({ page: reader, anotherPhone }) => {
  const agent = await start(await anotherPhone(), 'agent')
  const listening = reader.waitForRequest(/_platform\/push/)
  await start(reader, 'reader')
  await listening
  await callAs(reader, '/user/edit')
  const banner = reader.locator('button.notice')

  const second = await anotherPhone()
  const listeningToo = second.waitForRequest(/_platform\/push/)
  const elsewhere = await startQuiet(second, 'reader', 'home/homePage/index')
  await showTab(elsewhere, '@我')
  await listeningToo
  await callAs(elsewhere, '/user/edit')
  const unread = row(elsewhere, '关注了你').filter({ hasText: '林晓雯' }).locator('.van-badge')

  // An open comment field must not cover the page that the banner opens.
  await open(reader, `/pages/home/informationDetails/index?uuid=${pinnedItems[0]!.uuid}`)
  await tap(reader, '来聊聊天吧')
  await expect(reader.locator('.enter')).toBeVisible()

  await showTab(agent, '私信')
  await row(agent, '一舟同学').tap()
  await say(agent, '周六下午看房吗')
  await callAs(agent, '/user/follow', { follow_id: 1001 })
  await expect(banner).toContainText('周六下午看房吗')
  await banner.tap()
  await isAt(reader, 'chat/chat')
  await expect(reader.locator('.enter')).toBeHidden()
  await expect(banner).toContainText('林晓雯关注了你')
  await expect(unread).toBeVisible()
  // A page that is already open isn't opened again.
  await open(reader, '/pages/mi/information/ownHomepage?id=1002')
  await isAt(reader, 'ownHomepage')
  await banner.tap()
  await expect(unread).toHaveCount(0)

  // Reading or muting a conversation on one device applies to the others, too.
  await showTab(elsewhere, '私信')
  await reader.goBack()
  await isAt(reader, 'chat/chat')
  await say(agent, '三点在地铁口见')
  await expect(row(elsewhere, '林晓雯')).toContainText('三点在地铁口见')
  // No banner announces the message, since the open list shows it. Screen readers still say it.
  await expect(elsewhere.getByRole('status').getByText('林晓雯 三点在地铁口见')).toBeAttached()
  await expect(elsewhere.locator('button.notice', { hasText: '三点' })).toHaveCount(0, { timeout: 100 })
  await expect(row(elsewhere, '林晓雯').locator('.van-badge')).toHaveCount(0)
  await hold(row(elsewhere, '林晓雯'))
  await choose(elsewhere, '屏蔽')
  await expect(row(elsewhere, '林晓雯').getByLabel('已屏蔽')).toBeVisible()
  await reader.goBack()
  await say(agent, '到了')
  await expect(row(elsewhere, '林晓雯')).toContainText('到了')
  await expect(banner).toHaveCount(0)
})

test('a circle opens as soon as its owner has accepted the request to join', async ({ page, anotherPhone }) => {
  const circles_id = idOf('我们上车了')
  const owner = await start(await anotherPhone(), 'reader')
  await callAs(owner, '/circles/config', { circles_id, is_approve: 1 })
  const listening = page.waitForRequest(/_platform\/push/)
  await start(page, 'admin')
  await listening
  await callAs(page, '/user/edit')
  await callAs(page, '/circles/join', { circles_id, join_type: 1 })
  await open(page, `/pages/circle/info?id=${circles_id}`)
  await said(page, '等待审批')
  await callAs(owner, '/circles/approve', { circles_id, uid: 1003 })
  await expect(button(page, '发表')).toBeVisible()
  await expect(page.getByText('等待审批')).toBeHidden()
})

test('an agency’s notice switches to the agency before it opens', async ({ page: agent, anotherPhone }) => {
  const { id, room } = rows.find(
    ({ keeper, status, before_status }) => keeper === 1002 && status === 1 && before_status !== 2,
  )!
  const admin = await start(await anotherPhone(), 'admin at 安居')
  await callAs(admin, '/room/sales/center/statusNoPass', { id, reason: '图片不清楚' })
  await start(agent, 'agent')
  // A text begun as a person isn't continued for the agency.
  const title = () => field(agent, '请输入标题')
  await open(agent, '/pages/redact/article/articleEdit')
  await title().fill('以个人身份写的标题')
  await open(agent, '/pages/IM/conversations/conversations')
  await isAt(agent, 'conversations')
  await top(agent).getByRole('tab', { name: '通知' }).tap()
  await row(agent, '房源上架申请被驳回').tap()
  await expect(agent.getByText(/这条通知属于机构“厦门安居置业有限公司”/)).toBeVisible()
  await answer(agent)
  await isAt(agent, 'listing/mainInfo')
  await expect(top(agent)).toContainText(room!.name!)

  await goBack(agent)
  await isAt(agent, 'homePage/index')
  // A text begun for the agency isn't continued as a person.
  await open(agent, '/pages/redact/article/articleEdit')
  await title().fill('以机构身份写的标题')
  await open(agent, '/pages/mi/homePage/switchInstitution')
  await tap(agent, '切换为“个人用户”')
  await isAt(agent, 'homePage/index')
  const actsFor = () => agent.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!).userinfo.mechanism?.uuid)
  await expect.poll(actsFor).toBeFalsy()
  await open(agent, '/pages/redact/article/articleEdit')
  await expect(title()).toHaveValue('以个人身份写的标题')
})
