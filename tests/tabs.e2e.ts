/** Tabs on one phone share a login, so a logout or a switch of identity in one tab must reach the others. */
import { expect, open, phones, test, top } from './app'
import { answer, button, chooseOptions, field, isAt, press, said, start, tap } from './taps'
import type { Page } from '@playwright/test'

const HOME = '/pages/home/homePage/index'

/** Logs in through the form. After a logout, `logIn` of `app.ts` would log the user in again at the next reload. */
async function logIn(page: Page, phone: string) {
  await open(page, '/pages/login/phone')
  await top(page).getByRole('checkbox').click()
  await field(page, '请输入手机号').fill(phone)
  await Promise.all([page.waitForResponse(/sms\/send/), tap(page, '获取验证码')])
  await field(page, '请输入验证码').fill('123456')
  await tap(page, '立即登录')
  await isAt(page, 'homePage/index')
}

test('a logout in one tab closes the pages of all tabs, with a message', async ({ page, anotherTab }) => {
  await page.goto(`/#${HOME}`)
  await logIn(page, phones.reader)
  const other = await anotherTab()
  await other.goto(`/#${HOME}`)
  await open(page, '/pages/redact/send')
  await isAt(page, 'send')

  await open(other, '/pages/mi/homePage/setUp')
  await tap(other, '退出登录')
  await answer(other)
  await said(page, '账号已退出登录，之前打开的页面已关闭。')
  await isAt(page, 'homePage/index')
  await expect(page.locator('.page')).toHaveCount(1)
  // A login in the other tab restarts this one, but the message must stay.
  await Promise.all([page.waitForEvent('load'), logIn(other, phones.agent)])
  await said(page, '账号已退出登录，之前打开的页面已关闭。')
})

test('a login in one tab also counts in a tab with an open login page', async ({ page, anotherTab }) => {
  await page.goto(`/#${HOME}`)
  const other = await anotherTab()
  await other.goto('/#/pages/login/phone')
  await field(other, '请输入手机号').fill(phones.agent)
  await logIn(page, phones.reader)
  await isAt(other, 'homePage/index')
})

test('a session that another tab finds ended leads a chat to the login, and a login there continues the chat', async ({
  page,
  anotherTab,
  anotherPhone,
}) => {
  const agent = await start(await anotherPhone(), 'agent', '/pages/chat/chat?rid=66817007')
  await start(page, 'reader', '/pages/chat/chat?rid=66817014')
  await field(page, '发送消息').fill('写到一半')
  // Keeps this tab from noticing by itself that the session has ended.
  await page.route('**/user/info', () => {})
  const other = await anotherTab()
  await other.goto(`/#${HOME}`)
  await other.evaluate(async () => {
    const { token } = JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string }
    await fetch('/app/v2/user/auth/logout', { method: 'POST', headers: { authorization: `Bearer ${token}` } })
  })
  await tap(other, '我的')
  for (const tab of [other, page]) await isAt(tab, 'login/phone')
  await field(agent, '发送消息').fill('过期时来的')
  await press(agent, '发送')
  await logIn(other, phones.reader)
  await isAt(page, 'chat/chat')
  await expect(top(page).getByText('过期时来的')).toBeVisible()
  await press(page, '发送')
  await expect(top(agent).getByText('写到一半')).toBeVisible()
})

/** Simulates a tab that the phone has frozen and that gets no storage events. */
const deafen = (page: Page) =>
  page.addInitScript(() => addEventListener('storage', (event) => event.stopImmediatePropagation(), true))

for (const [path, name] of [
  ['/pages/chat/chat?rid=66817021', 'chat/chat'],
  ['/pages/IM/chat/privateChat/privateChat?to=1003', 'privateChat'],
] as const)
  test(`in ${name}, nothing is sent in the name of the next user`, async ({ page, anotherTab }) => {
    await page.goto(`/#${HOME}`)
    await logIn(page, phones.reader)
    const other = await anotherTab()
    await deafen(other)
    await other.goto(`/#${path}`)
    await isAt(other, name)
    const loaded = '[data-state=shown], [data-state=empty]'
    await expect(top(other).locator(loaded).first()).toBeVisible()
    await open(page, '/pages/mi/homePage/setUp')
    await tap(page, '退出登录')
    await answer(page)
    await said(page, '退出登录成功')
    await logIn(page, phones.agent)

    // The page may close during the input.
    await field(other, '发送消息')
      .fill('是谁在说话', { timeout: 3000 })
      .then(() => button(other, '发送').click({ timeout: 3000 }))
      .catch(() => {})
    await said(other, '已登录账号“林晓雯”，之前打开的页面已关闭。')
    await open(page, path)
    await isAt(page, name)
    await expect(top(page).locator(loaded).first()).toBeVisible()
    await expect(top(page).getByText('是谁在说话')).toHaveCount(0)
  })

test('an identity chosen in one tab doesn’t change the open pages of another tab', async ({ page, anotherTab }) => {
  await deafen(page)
  // A chat connection that opens after the switch would restart the home page, without a message.
  const connected = page.waitForEvent('websocket')
  await start(page, 'admin')
  await connected
  const other = await anotherTab()
  await other.goto(`/#${HOME}`)
  await open(other, '/pages/mi/homePage/switchInstitution')
  await press(other, /安居置业/)
  await said(other, '切换成功')

  // Opening this page sends a request, whose refusal tells the tab of the switch.
  await open(page, '/pages/redact/send')
  await said(page, '当前身份已切换，之前打开的页面已关闭。')
})

const MICRO_POST = '/pages/redact/article/releaseWechat?type=wechat'
const words = (page: Page) => field(page, '分享，让思想更有价值')

test('two tabs have separate texts', async ({ page, anotherTab }) => {
  await start(page, 'reader', MICRO_POST)
  await words(page).fill('这边的微文')
  await chooseOptions(page, '二创')
  const other = await anotherTab()
  await other.goto(`/#${MICRO_POST}`)
  await words(other).fill('那边的微文')
  await press(other, '下一步')
  await isAt(other, 'articleSave')

  // Phones close hidden tabs, and reload them later.
  await page.reload()
  await expect(top(page).getByText('这边的微文')).toBeVisible()
  await press(page, '发布')
  await isAt(page, 'article/success')
  await other.goBack()
  await other.waitForTimeout(500)
  await expect(words(other)).toHaveValue('那边的微文')
})

test('when a phone ends the browser, the texts of its hidden tabs come back once', async ({ page, anotherTab }) => {
  const hide = (tab: Page) =>
    tab.evaluate(() => {
      for (const [name, value] of Object.entries({ hidden: true, visibilityState: 'hidden' }))
        Object.defineProperty(document, name, { value })
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
    })
  const newTab = async () => {
    const tab = await anotherTab()
    await tab.goto(`/#${MICRO_POST}`)
    return tab
  }
  await start(page, 'reader', MICRO_POST)
  await words(page).fill('这边的微文')
  await hide(page)
  const other = await newTab()
  await expect(words(other)).toHaveValue('')
  await words(other).fill('那边的微文')
  await hide(other)
  for (const tab of [page, other]) {
    const crashed = tab.waitForEvent('crash')
    void (await tab.context().newCDPSession(tab)).send('Page.crash').catch(() => {})
    await crashed
  }
  for (const text of ['那边的微文', '这边的微文', '']) await expect(words(await newTab())).toHaveValue(text)
})

test('a duplicated tab has a text of its own, which is neither lost nor published over the other one', async ({
  page,
  anotherTab,
}) => {
  await start(page, 'reader', MICRO_POST)
  await words(page).fill('半句')
  await page.reload()
  await expect(words(page)).toHaveValue('半句')
  // The browser copies the tab's storage, as for a duplicated tab.
  const [copy] = await Promise.all([page.waitForEvent('popup'), page.evaluate(() => void window.open(location.href))])
  await expect(words(copy)).toHaveValue('半句')
  await words(page).fill('半句，写完了')
  await words(copy).fill('半句，换个说法')
  for (const tab of [page, copy]) await tab.goto('about:blank')
  for (const text of ['半句，换个说法', '半句，写完了']) {
    const tab = await anotherTab()
    await tab.goto(`/#${MICRO_POST}`)
    await expect(words(tab)).toHaveValue(text)
    await chooseOptions(tab, '二创')
    await press(tab, '发布')
    await isAt(tab, 'article/success')
    await open(tab, '/pages/mi/common/createCore')
    await expect(top(tab).getByText(text)).toBeVisible()
    await expect(top(tab).getByText(/半句，/)).toHaveCount(text.includes('写完') ? 2 : 1)
  }
})

test.describe('with the demo account of the IM cloud', () => {
  test.use({ settings: { QUORVI_IM_PASSWORD: 'demo' } })

  test('a chat below the login with a demo account starts anew for that account', async ({ page }) => {
    await start(page, 'reader', '/pages/IM/chat/privateChat/privateChat?to=1002')
    const messages = top(page).locator('.chat-row')
    await expect(messages.first()).toBeVisible()
    await open(page, '/pages/IM/login/login')
    await field(page, '请输入账号').fill('200')
    await field(page, '请输入密码').fill('demo')
    await press(page, '登录')
    for (const below of ['login/login', 'privateChat']) {
      await expect(page.locator('.page[class*="slide"]')).toHaveCount(0)
      await page.waitForTimeout(250)
      await page.goBack()
      await isAt(page, below)
    }
    await said(page, '已经没有更多的历史消息')
    await expect(messages).toHaveCount(0)
  })
})
