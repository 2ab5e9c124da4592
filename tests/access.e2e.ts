/** Uses the app as with a screen reader, which finds controls by their role and name. */
import type { Page } from '@playwright/test'
import { expect, test, top } from './app'
import { idOf } from './circle'
import { hold, settled, start as startApp, toast } from './taps'
import { items } from '../server/data/news'
import { people } from '../server/data/people'
import { rooms } from '../server/data/rooms'
import '../server/samples/newsSamples'
import { newsType } from '../src/model/news'

type Role = Parameters<Page['getByRole']>[0]

/** Starts the app and waits for the code that names dialogs and moves the focus: it loads after the first card. */
async function start(...given: Parameters<typeof startApp>): Promise<Page> {
  const page = await startApp(...given)
  await expect(page.locator('.q-closer')).toBeAttached()
  return page
}

/** Checks that the opened page or dialog has the focus, so that a screen reader says its name. */
async function opened(page: Page, role: 'region' | 'dialog', name: string) {
  const place = page.getByRole(role, { name, exact: true })
  await expect(place).toBeFocused()
  const control = (role: Role, name: string) => place.getByRole(role, { name, exact: true })
  return { control, press: (role: Role, name: string) => control(role, name).press('Enter') }
}

test('a reward is paid by ear', async ({ page }) => {
  await start(page, 'admin')
  const unwanted = page.getByRole('button', { name: '不感兴趣 地铁6号线通车在即' })
  await expect(unwanted).toHaveAttribute('aria-haspopup', 'dialog')
  await unwanted.press('Enter')
  await opened(page, 'dialog', (await unwanted.getAttribute('aria-label'))!)
  await page.getByRole('button', { name: '回到页面' }).tap()
  await expect(unwanted).toBeFocused()

  const card = page.getByRole('link', { name: /^地铁6号线通车在即/ })
  await card.press('Enter')
  const article = await opened(page, 'region', '文章详情')
  await article.press('button', '赞赏作者')

  const reward = await opened(page, 'dialog', '赞赏作者')
  await reward.press('button', 'Quorvi币20')
  await expect(reward.control('button', 'Quorvi币20')).toHaveAttribute('aria-pressed', 'true')
  await reward.press('button', '自定义')
  await expect(page.getByRole('textbox', { name: '小于200元' })).toBeFocused()
  await expect(page.getByRole('alert')).toHaveCount(0, { timeout: 100 })
  await page.keyboard.type('30')
  await page.keyboard.press('Enter')
  await expect(reward.control('button', '自定义 Quorvi币30')).toHaveAttribute('aria-pressed', 'true')
  await reward.press('radio', '钱包支付')
  await reward.press('button', '确认支付')
  const question = await opened(page, 'dialog', '确认支付吗？')
  await expect(page.getByRole('dialog', { name: '确认支付吗？' })).toHaveAccessibleDescription('30Quorvi币')
  await question.press('button', '确定')

  const password = await opened(page, 'region', '支付密码')
  for (const digit of '123456') await password.control('button', digit).press(' ')
  await expect(page.getByRole('status').getByText('已输入6位')).toBeAttached()
  const payment = await hold(page, /balance\/notify/)
  await password.press('button', '确认')
  await expect(page.getByRole('status').getByText('加载中')).toBeVisible()
  payment.release()
  await expect(toast(page, '支付成功')).toBeAttached()

  await expect(article.control('button', '赞赏作者')).toBeFocused()
  await article.press('button', '返回')
  await expect(card).toBeFocused()
})

test('a pay password is set by ear', async ({ page }) => {
  await start(page, 'fresh', '/pages/mi/homePage/wallet/wallet')
  const password = await opened(page, 'region', '设置密码')
  const confirm = password.control('button', '确认')
  const enter = async () => {
    for (const digit of '159357') await password.press('button', digit)
    await confirm.press('Enter')
  }
  await enter()
  await expect(page.getByRole('status').getByText('请再次填写以确认。')).toBeAttached()
  await expect(confirm).toBeFocused()
  await enter()
  await opened(page, 'region', '我的钱包')
})

test('a chat is answered by ear', async ({ page, anotherPhone }) => {
  const agent = await start(await anotherPhone(), 'agent', `/pages/chat/chat?rid=${people[0]!.u_number}`)
  await start(page, 'reader')
  await page.getByRole('button', { name: '消息' }).press('Enter')
  await page.getByRole('tab', { name: '私信' }).press('Enter')
  await page.getByRole('link', { name: /^林晓雯/ }).press('Enter')
  const chat = await opened(page, 'region', '林晓雯')
  const log = chat.control('log', '聊天记录')

  await agent.getByRole('textbox', { name: '发送消息' }).fill('周六看房吗')
  await agent.getByRole('button', { name: '发送', exact: true }).press('Enter')
  await expect(log.getByText('周六看房吗')).toBeVisible()
  await expect(log).toHaveAttribute('aria-live', 'polite')
  await expect(log.getByRole('img', { name: '林晓雯' }).last()).toBeVisible()

  await chat.control('textbox', '发送消息').fill('好，十点见')
  await chat.press('button', '发送')
  await expect(log.getByText('好，十点见')).toBeVisible()
  await expect(chat.control('button', '发送')).toBeFocused()
  await expect(page.getByRole('status').getByText('已发送')).toBeAttached()
})

test('pictures in full screen have names, and a button leads to the next', async ({ page }) => {
  const { uuid } = items.find(({ cover, news_type }) => news_type === newsType.micro && cover.length === 2)!
  await start(page, 'reader', `/pages/home/informationDetails/index?uuid=${uuid}`)
  await (await opened(page, 'region', '文章详情')).press('button', '查看图片1')
  const viewer = await opened(page, 'dialog', '查看图片')
  await expect(viewer.control('img', '图片 1 / 2')).toBeVisible()
  await viewer.press('button', '下一张')
  await expect(page.getByRole('status').getByText('图片 2 / 2')).toBeAttached()
  await expect(page.getByRole('dialog', { name: '查看图片' }).locator(':focus')).toBeVisible()
})

test('the focus stays on the page when a notice is closed', async ({ page }) => {
  await page.goto('/#/pages/home/homePage/index')
  const home = await opened(page, 'region', 'Quorvi')
  await home.press('button', '关闭')
  await expect(home.control('button', '关闭')).toHaveCount(0)
  await expect(top(page).locator(':focus')).toBeVisible()
})

test('a page is called by its heading once that has loaded', async ({ page }) => {
  await start(page, 'reader', `/pages/circle/info?id=${idOf('我们上车了')}`)
  await opened(page, 'region', '我们上车了')
  await expect(page).toHaveTitle('我们上车了')
})

test('a micro-post is published by ear', async ({ page }) => {
  await start(page, 'reader')
  await page.getByRole('button', { name: '发 布' }).press('Enter')
  await (await opened(page, 'dialog', '发布')).press('button', '发资讯')
  await (await opened(page, 'region', '发布微文')).press('button', '微文')
  const editor = await opened(page, 'region', '写微文')
  await editor.press('button', '添加标题')
  await expect(editor.control('textbox', '填写标题会有更多关注哦～')).toBeFocused()
  await editor.control('textbox', '分享，让思想更有价值').fill('今天看了三套房')
  await editor.press('button', '下一步')

  const options = await opened(page, 'region', '发布设置')
  await options.control('radio', '原创').press(' ')
  await options.press('button', '标注 无需标注')
  const labels = await opened(page, 'dialog', '标注')
  await labels.control('option', '无需标注').press('ArrowDown')
  await expect(labels.control('option', 'AI生成')).toHaveAttribute('aria-selected', 'true')
  await labels.press('button', '确定')
  await expect(options.control('button', '标注 AI生成')).toBeFocused()
  await options.press('button', '必填 分类')
  const categories = await opened(page, 'dialog', '选择分类(至多选择3项)')
  await categories.control('checkbox', '买房攻略').press(' ')
  await categories.press('button', '保存')
  await expect(options.control('button', '必填 分类 买房攻略')).toBeFocused()
  await options.press('button', '发布')
  await opened(page, 'region', '审核中')
  await expect(page).toHaveTitle('审核中')
})

test('the focus goes to what takes the place of a pressed button', async ({ page }) => {
  await start(page, 'reader')
  const poll = top(page).locator('article', { hasText: '准备换房的朋友来投一票' })
  await poll.getByRole('button', { name: /^查看全部选项/ }).press('Enter')
  await expect(poll.getByRole('button', { name: /^小区环境/ })).toBeFocused()
})

test('the focus stays in a search bar whose text is cleared', async ({ page }) => {
  await start(page, 'agent at 安居', '/pages/house/listing/room/wholeroom')
  const search = top(page).getByRole('searchbox')
  await search.click()
  await search.fill('湖滨')
  await top(page).getByRole('button', { name: '清除' }).press('Enter')
  await expect(top(page).locator('.q-search')).toBeFocused()
})

test('the focus moves to the first of the homes that a button adds', async ({ page }) => {
  const home = rooms.find(({ name }) => name === '湖滨里 南北通透 满五唯一')!
  await start(page, 'reader', `/pages/houseDetail/roomDetail/index?id=${home.id}`)
  const place = await opened(page, 'region', '房源详情')
  const links = top(page).locator('.rooms').last().getByRole('link')
  await expect(links).toHaveCount(3)
  await place.press('button', '更多二手房')
  await expect(links.nth(3)).toBeFocused()
})

test('a list is filtered by ear', async ({ page }) => {
  await page.goto('/#/pages/home/eightPage/secondHouse?city=350200&cityName=厦门市')
  const homes = await opened(page, 'region', '二手房')
  const home = top(page).getByRole('link').first()
  await expect(home).toBeVisible()
  await homes.press('button', '房型')
  const any = homes.control('radiogroup', '房型').getByRole('radio', { checked: true })
  await expect(any).toBeFocused()
  // The list below the menu can't take the focus.
  await expect(page.getByRole('button', { name: '回到页面' })).toBeVisible()
  await home.focus()
  await expect(any).toBeFocused()
  await homes.press('radio', '3室')
  await homes.press('button', '确认')
  await expect(page.getByRole('status').getByText(/^(共|已显示)\d+条$/)).toBeAttached()
  const layout = homes.control('button', '房型 已筛选 3室')
  await expect(layout).toBeFocused()

  await layout.press('Enter')
  await expect(homes.control('radio', '3室')).toBeFocused()
  await homes.press('button', '重置')
  await expect(page.getByRole('status').getByText('已重置')).toBeAttached()
  await expect(homes.control('radio', '3室')).not.toBeChecked()
  // The bar stays active, and closes its menu.
  await homes.press('button', '房型 已筛选 3室')
  await home.focus()
  await expect(home).toBeFocused()
})

test('a wrong code is said, and its field is marked', async ({ page }) => {
  await page.goto('/#/pages/login/phone')
  const login = await opened(page, 'region', '登录')
  await login.control('textbox', '手机号').fill('13800000001')
  await login.press('button', '获取验证码')
  const code = login.control('textbox', '验证码')
  await code.fill('654321')
  await login.control('checkbox', '同意条款').press(' ')
  await login.press('button', '立即登录')
  await expect(code).toHaveAccessibleDescription('验证码不正确')
  await expect(code).toHaveAttribute('aria-invalid', 'true')
  await code.fill('1')
  await expect(code).toHaveAttribute('aria-invalid', 'false')
})

test('what a search has found is said once', async ({ page }) => {
  await start(page, 'reader', '/pages/home/search/search')
  const search = async (text: string) => {
    await page.getByRole('searchbox').fill(text)
    await page.keyboard.press('Enter')
  }
  const status = page.getByRole('status')
  await search('厦门')
  await expect(status.getByText('已显示10条')).toBeAttached()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('searchbox', { name: '搜索' })).toBeFocused()
  await search('外星人')
  await expect(toast(page, '没有搜索到相关内容')).toBeAttached()
  await settled(page)
  await expect(status.getByText(/./)).toHaveCount(0)
})
