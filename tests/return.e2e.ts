/** After a reload or a login, users find their page, choices and unsent text again. What they change on one page shows
 *  on the pages below. */
import type { Page, Route } from '@playwright/test'
import { isPublished, items } from '../server/data/news'
import '../server/samples/newsSamples'
import { membershipTerm } from '../src/model/circleSettings'
import { newsType } from '../src/model/news'
import { expect, goBack, open, phones, startWith, test, top } from './app'
import { idOf } from './circle'
import { chooseCommunity, projectNamed } from './entry'
import {
  answer,
  ask,
  backTo,
  button,
  chooseFiles,
  field,
  formRow,
  isAt,
  labelled,
  pick,
  press,
  refused,
  said,
  start,
  tab,
  tap,
  unanswered,
} from './taps'

const HOUSES = '/pages/home/eightPage/secondHouse?city=350200&cityName=厦门'

const filterTitle = (page: Page, at: number) => top(page).locator('.filter .title').nth(at)

test('going back works after a reload, with the same search and filter', async ({ page }) => {
  await page.goto('/#/pages/home/homePage/index')
  await top(page).getByRole('button', { name: '搜索' }).click()
  await top(page).getByRole('searchbox').fill('厦门')
  await top(page).getByRole('searchbox').press('Enter')
  await tab(page, '文章').click()
  await expect(tab(page, '文章')).toHaveAttribute('aria-selected', 'true')
  await open(page, HOUSES)
  await filterTitle(page, 1).click()
  const entry = top(page).locator('.filter .entry').nth(2)
  const chosen = (await entry.innerText()).trim()
  await entry.click()
  await expect(filterTitle(page, 1)).toContainText(chosen)
  await open(page, '/pages/mi/homePage/setUp')
  await isAt(page, 'setUp')

  // On a slow connection the user reloads again before the page is shown.
  const late = (route: Route) => void setTimeout(() => route.continue().catch(() => {}), 2000)
  await page.route(/setUp[^/]*\.js/, late, { times: 1 })
  await page.reload()
  await page.reload()
  await isAt(page, 'setUp')
  await backTo(page, 'secondHouse')
  await expect(filterTitle(page, 1)).toContainText(chosen)
  await page.reload()
  await backTo(page, 'search')
  await expect(top(page).getByRole('searchbox')).toHaveValue('厦门')
  await expect(tab(page, '文章')).toHaveAttribute('aria-selected', 'true')
  await backTo(page, 'homePage/index')
  await expect(page.locator('.page')).toHaveCount(1)
})

test('a filter for a kind of property survives a reload, with an order that only this kind has', async ({ page }) => {
  await page.goto('/#/pages/home/eightPage/fourHouse?city=350200&cityName=厦门市')
  const choose = async (menu: number, choice: string) => {
    await filterTitle(page, menu).click()
    await top(page).locator('.filter .entry').getByText(choice, { exact: true }).click()
  }
  await choose(0, '买商铺')
  await choose(3, '价格由低到高')
  await page.reload()
  await expect(filterTitle(page, 0)).toHaveText('买商铺')
  await expect(filterTitle(page, 3)).toHaveText('价格由低到高')
})

test('the chosen tab and the search text survive a reload', async ({ page }) => {
  await start(page, 'admin at 安居', '/pages/mi/homePage/contractManagement/contractManagement')
  await tab(page, '租赁').click()
  await open(page, '/pages/circle/search')
  await isAt(page, 'circle/search')
  await top(page).getByRole('searchbox').fill('看房')
  await page.keyboard.press('Enter')
  for (const again of [false, true]) {
    if (again) await page.reload()
    await expect(top(page)).toContainText('看房时打开手机测一下网速')
    await expect(top(page).getByRole('searchbox')).toHaveValue('看房')
  }
  await goBack(page)
  await expect(tab(page, '租赁')).toHaveAttribute('aria-selected', 'true')

  await backTo(page, 'homePage/index')
  await press(page, '圈子')
  await tab(page, '我的圈子').click()
  await page.reload()
  await expect(tab(page, '我的圈子')).toHaveAttribute('aria-selected', 'true')
})

test('a home’s facts survive a reload, and so does its estimated value', async ({ page }) => {
  await start(page, 'reader', '/pages/house/purchaseTools/houseValuation/houseValuation')
  await chooseCommunity(page, '湖滨里')
  await pick(page, '居室', '2室')
  await top(page).getByLabel('面积').fill('96')
  await page.reload()
  await expect(formRow(page, '楼盘')).toContainText('湖滨里')
  await press(page, '立即估值')
  const report = top(page).getByText('本楼盘价格走势')
  await expect(report).toBeVisible()
  await page.reload()
  await expect(report).toBeVisible()
  const [{ average_price: price }] = (await ask(page, '/room/room/valuation/list')).data.data
  await expect(top(page).locator('.estimate')).toContainText(`约${price}万`)
  await expect(top(page).locator('.place')).toContainText(/湖滨里.*2室/)
  await open(page, '/pages/house/purchaseTools/houseValuationRecord/houseValuationRecord')
  await expect(top(page).locator('article').first()).toContainText(new RegExp(`湖滨里.*2室/96m².*约${price}万`, 's'))
})

/** `dropped`: the page is reloaded before the SMS code is entered. `binds`: the user logs in with a WeChat account that
 *  has no phone number yet. */
async function logInThere(page: Page, { dropped = false, binds = false, phone = phones.reader } = {}) {
  await isAt(page, 'login/phone')
  if (binds) {
    await top(page).getByRole('checkbox').click()
    await press(page, '微信')
    await tap(page, '尚未绑定手机号的账号')
    await isAt(page, 'login/bingPhone')
  }
  await field(page, '请输入手机号').fill(phone)
  await Promise.all([page.waitForResponse(/sms\/send/), tap(page, '获取验证码')])
  if (dropped) await page.reload()
  await top(page).getByRole('checkbox').click()
  await field(page, '请输入验证码').fill('123456')
  await press(page, binds ? '绑定' : '立即登录')
}

for (const way of ['', ' in the running app', ' and logs in with an account that has no number yet'])
  test(`a guest who opens a link${way} gets to its page after the login`, async ({ page }) => {
    if (way.includes('running')) {
      await page.goto('/#/pages/home/homePage/index')
      await isAt(page, 'homePage/index')
    }
    // Guests can't open a circle's home at all. They can open the list of invoices, but its request leads to the login.
    const [link, words] = way.includes('running')
      ? ['/pages/mi/homePage/wallet/billList?type=FP', '开票历史']
      : [`/pages/circle/info?id=${idOf('看懂房价')}`, '看懂房价']
    await page.goto(`/#${link}`)
    const binds = way.includes('account')
    await logInThere(page, { binds, dropped: binds })
    await expect(top(page)).toContainText(words)
  })

const PREVIEW = '/pages/home/informationDetails/glanceOver'
const OPTIONS = '/pages/redact/article/articleSave'
for (const binds of [false, true])
  test(`a page gets its records back after a login${binds ? ' that adds a phone number' : ''}`, async ({ page }) => {
    await startWith(page, OPTIONS, { records: { article: { title: '周末看房', type: newsType.micro } } })
    await logInThere(page, { binds, dropped: true })
    await isAt(page, 'articleSave')
    await expect(top(page)).toContainText('周末看房')
  })

test('a page below the login gets its records back, but a link brings none', async ({ page }) => {
  await startWith(page, PREVIEW, { records: { data: { contnet: '周末看房' } } })
  await press(page, '发布')
  await logInThere(page)
  await isAt(page, 'glanceOver')
  await expect(top(page)).toContainText('周末看房')

  await page.evaluate(() => localStorage.clear())
  const records = encodeURIComponent('{"data":{"contnet":"别人的话"}}')
  await page.goto(`/?again#/pages/login/phone?asked=${PREVIEW}&records=${records}`)
  await logInThere(page)
  await isAt(page, 'glanceOver')
  await expect(top(page)).toContainText('还没有内容哦~')
  await expect(button(page, '发布')).toHaveCount(0)
})

test('the SMS code still works after a reload during the login', async ({ page }) => {
  await page.goto('/#/pages/login/phone')
  const logIn = async () => {
    await top(page).getByRole('checkbox').click()
    await field(page, '请输入验证码').fill('123456')
    await press(page, '立即登录')
  }
  await field(page, '请输入手机号').fill(phones.reader)
  await Promise.all([page.waitForResponse(/sms\/send/), tap(page, '获取验证码')])
  await unanswered(page, /user\/login$/, async () => {
    await Promise.all([page.waitForEvent('requestfailed'), logIn()])
    await page.reload()
  })
  await logIn()
  await isAt(page, 'homePage/index')
})

test('the login page keeps the phone number and the countdown for the next visit', async ({ page }) => {
  await page.goto('/#/pages/home/homePage/index')
  await open(page, '/pages/login/phone')
  await field(page, '请输入手机号').fill(phones.reader)
  await press(page, '获取验证码')
  await said(page, '验证码发送成功')
  await backTo(page, 'homePage/index')
  await open(page, '/pages/login/phone')
  await expect(field(page, '请输入手机号')).toHaveValue(phones.reader)
  await expect(button(page, '稍后可重新获取验证码')).toBeVisible()
})

test('a link in the running app opens its page after the login, even if the login page was reloaded', async ({
  page,
}) => {
  await page.goto('/#/pages/home/homePage/index')
  await isAt(page, 'homePage/index')
  await open(page, '/pages/mi/information/ownHomepage?id=1002')
  await press(page, '私信')
  await logInThere(page, { dropped: true })
  await isAt(page, 'ownHomepage')
})

const lapse = (page: Page) => page.evaluate(() => localStorage.setItem('quorvi:user', '""'))

test('a comment is restored after an expired session and a login, also after a reload', async ({ page }) => {
  await start(page, 'reader')
  await isAt(page, 'homePage/index')
  await open(page, `/pages/home/informationDetails/index?uuid=${items.find(isPublished)!.uuid}`)
  await isAt(page, 'informationDetails/index')
  const write = () => top(page).getByText('来聊聊天吧').click()
  const comment = page.getByPlaceholder('友善是交流的起点')
  await write()
  await comment.fill('写得真好')
  await lapse(page)
  await page.getByRole('button', { name: '发送' }).click()
  await logInThere(page, { dropped: true })
  await isAt(page, 'informationDetails/index')
  await write()
  await expect(comment).toHaveValue('写得真好')
})

for (const lapsed of [false, true])
  test(`${lapsed ? 'a user who has to log in again' : 'a guest who has to log in'} keeps the unsent text, also after a reload`, async ({
    page,
  }) => {
    await (lapsed ? start(page, 'reader') : page.goto('/#/pages/home/homePage/index'))
    await isAt(page, 'homePage/index')
    await open(page, `/pages/houseDetail/more/questions?id=${projectNamed('木棉公馆').id}`)
    await isAt(page, 'more/questions')
    const question = top(page).getByRole('textbox')
    await question.fill('明年几号交房')
    if (lapsed) await lapse(page)
    await press(page, '发布')
    await logInThere(page, { dropped: true })
    await isAt(page, 'more/questions')
    await expect(question).toHaveValue('明年几号交房')
    await page.reload()
    await expect(question).toHaveValue('明年几号交房')
  })

test('another account’s login asks before it deletes unsent texts', async ({ page }) => {
  const form = '/pages/mi/homePage/userFeedback'
  const text = labelled(page, '内容描述')
  async function logInAsReader() {
    await press(page, '微信')
    await tap(page, '已绑定手机号的账号')
    await isAt(page, 'userFeedback')
  }
  await page.goto(`/#${form}`)
  await top(page).getByRole('checkbox').click()
  await logInAsReader()
  await text.fill('地图打不开')
  await open(page, '/pages/home/homePage/index')
  await isAt(page, 'homePage/index')
  await lapse(page)
  await open(page, form)
  await logInThere(page, { phone: phones.agent })
  // The phone must not go on to get this account's push messages.
  await Promise.all([
    page.waitForResponse((reply) => reply.url().endsWith('auth/logout') && reply.ok()),
    answer(page, '取消'),
  ])
  await isAt(page, 'login/phone')
  await logInAsReader()
  await expect(text).toHaveValue('地图打不开')
})

test('the payment sheet doesn’t open again after a reload, since the fee may be paid', async ({ page }) => {
  await start(page, 'reader', '/pages/house/listing/room/myRoom?id=1')
  const sheet = page.getByRole('button', { name: '确认支付' })
  await expect(sheet).toBeVisible()
  await page.reload()
  await expect(button(page, '编辑').first()).toBeVisible()
  await expect(sheet).toBeHidden()
})

test('a long form is restored the next time, also after the browser was closed', async ({ page, anotherTab }) => {
  const name = (tab: Page) => formRow(tab, '楼盘名称').locator('input')
  const FORM = '/pages/mi/certification/publish/createSale'
  await start(page, 'admin at 安居')
  await open(page, FORM)
  let words = '一个写了很久也很长很长的楼盘名称'.repeat(3)
  await name(page).fill(words)
  await goBack(page)
  await isAt(page, 'homePage/index')
  await open(page, '/pages/mi/homePage/setUp')
  await press(page, '退出登录')
  await said(page, /^填写的内容还没有提交，退出后会被清除。/)
  await answer(page, '取消')

  const next = await anotherTab()
  await next.goto('/#/pages/home/homePage/index')
  await open(next, FORM)
  // Leaving the form keeps the text and asks nothing.
  for (const more of ['', '！', '']) {
    await expect(name(next)).toHaveValue(words)
    words += more
    if (more) await name(next).fill(words)
    await goBack(next)
    await isAt(next, 'homePage/index')
    await open(next, FORM)
  }
  await press(next, '撤销')
  await expect(name(next)).toHaveValue('')
  await goBack(next)
  await isAt(next, 'homePage/index')
  await open(next, FORM)
  await expect(name(next)).toHaveValue('')
  await expect(button(next, '撤销')).toHaveCount(0)

  // While the form is open in the tab `next`, the tab `page` shows it empty. Once `next` is closed, `page` restores the
  // text.
  await name(next).fill(words)
  await next.reload()
  await expect(name(next)).toHaveValue(words)
  await expect(button(next, '撤销')).toHaveCount(0)
  await open(page, FORM)
  await expect(name(page)).toHaveValue('')
  await goBack(page)
  await isAt(page, 'setUp')
  await next.close({ runBeforeUnload: true })
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain(words)
  await open(page, FORM)
  await expect(name(page)).toHaveValue(words)
  await expect(button(page, '撤销')).toBeVisible()
})

test('leaving a form asks nothing, and what was typed is there the next time', async ({ page }) => {
  const LISTING = '/pages/house/listing/basicInformation'
  const title = formRow(page, '标题').locator('input')
  await start(page, 'agent at 安居')
  await open(page, LISTING)
  await answer(page, '取消')
  await press(page, '草稿箱', '编辑')
  await expect(title).not.toHaveValue('')
  await title.pressSequentially('江')
  await goBack(page)
  await isAt(page, 'homePage/index')

  await open(page, '/pages/redact/article/releaseWechat?type=wechat')
  const post = field(page, '分享，让思想更有价值')
  await post.fill('早上好')
  await button(page, '关闭').tap()
  await isAt(page, 'homePage/index')
  await open(page, '/pages/redact/article/releaseWechat?type=wechat')
  await expect(post).toHaveValue('早上好')
  await expect(button(page, '撤销')).toBeVisible()
  await post.fill('')
  await button(page, '关闭').tap()
  await isAt(page, 'homePage/index')
  await open(page, '/pages/redact/article/releaseWechat?type=wechat')
  await expect(post).toHaveValue('')
  await expect(button(page, '撤销')).toHaveCount(0)
  await button(page, '关闭').tap()
  await isAt(page, 'homePage/index')

  await open(page, '/pages/chat/chat?rid=66817007')
  await field(page, '发送消息').fill('好的')
  await goBack(page)
  await open(page, '/pages/mi/homePage/setUp')
  await press(page, '退出登录')
  await said(page, /你确定要退出登录吗？$/)
})

test('a reload asks no question about an unchanged form', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/send')
  for (const editor of ['article/releaseWechat?type=wechat', 'article/articleEdit?id=1']) {
    await open(page, `/pages/redact/${editor}`)
    await expect(top(page).getByRole('textbox').first()).toBeVisible()
    await page.reload()
    await expect(top(page).getByRole('textbox').first()).toBeVisible()
    await button(page, '关闭').tap()
    await isAt(page, 'redact/send')
  }
})

test('a post is restored after its author has created a first circle for it', async ({ page }) => {
  const EDITOR = '/pages/circle/edit/editCon'
  const words = '想认识一下同小区的邻居，周末一起带娃去公园'
  const text = top(page).getByRole('textbox')
  await start(page, 'fresh')
  await open(page, EDITOR)
  await text.fill(words)
  await press(page, '下一步', '去创建')
  await field(page, '请输入圈子名称').fill('湖滨遛娃群')
  await chooseFiles(button(page, '上传'), 'server/samples/files/clip-home.jpg')
  await said(page, '上传图片成功')
  await press(page, '下一步')
  // The arrow leads to the first step, and from there out.
  await goBack(page)
  await expect(field(page, '请输入圈子名称')).toBeVisible()
  await goBack(page)
  await press(page, '下一步', '去创建')
  await expect(button(page, '撤销')).toBeVisible()
  await tap(page, '法律')
  await press(page, '下一步')
  await tap(page, '收费', '不同截止日期：自加入日起1年')
  await field(page, '₮99-9999的整数').fill('168')
  await top(page).getByRole('checkbox').click()
  await refused(page, '/circles/create', () => press(page, '创建'), '创建成功')
  await press(page, '创建')
  await said(page, '创建成功')
  await expect(button(page, '撤销')).toHaveCount(0)
  await press(page, '完成')
  await isAt(page, 'circle/info')
  const id = new URLSearchParams(page.url().split('?')[1]).get('id')
  expect((await ask(page, `/circles/detail?circles_id=${id}`)).data).toMatchObject({
    title: '湖滨遛娃群',
    pay_number: 168,
    pay_type: membershipTerm.yearFromJoining,
    CirclesThemeModel: [{}, { title: '法律' }],
  })
  await open(page, EDITOR)
  await expect(text).toHaveValue(words)
})

test('a choice from a picker page reaches its form after a reload', async ({ page }) => {
  const title = formRow(page, '标题').locator('input')
  const estate = formRow(page, '楼盘').locator('.picker-row')
  await start(page, 'agent at 安居', '/pages/house/listing/basicInformation')
  await answer(page, '取消')
  await title.fill('江景大房')
  await estate.click()
  await field(page, '请输入楼盘名称').fill('湖滨')
  await expect(top(page)).toContainText('湖滨里')
  await page.reload()
  await button(page, /^湖滨里/).click()
  await isAt(page, 'basicInformation')
  await expect(estate).toContainText('湖滨里')
  await expect(title).toHaveValue('江景大房')

  await open(page, '/pages/mi/service/center')
  await press(page, '搜索内容')
  await isAt(page, 'service/search')
  await page.reload()
  await field(page, '请输入小区或商圈名称').fill('圈子')
  await page.keyboard.press('Enter')
  await isAt(page, 'service/center')
  await expect(button(page, '圈子')).toBeVisible()
})

test('a follow shows on the page below a video, a homepage or the list of followed users', async ({ page }) => {
  const video = items.find((item) => item.news_type === newsType.video && isPublished(item) && item.by > 1002)!
  const follow = () => button(page, /关注/).first()
  const follows = async (on: boolean) => {
    await expect(follow()).toHaveText(on ? '关注' : '已关注')
    // Waits until the video page has slid in. Before that, Playwright would scroll, and so move on to the next video.
    await expect(follow()).toBeInViewport({ ratio: 1 })
    await follow().click()
    await expect(follow()).toHaveText(on ? '已关注' : '关注')
  }
  await start(page, 'fresh')
  await open(page, `/pages/mi/information/ownHomepage?id=${video.by}`)
  await isAt(page, 'ownHomepage')
  await open(page, `/pages/video/listLook/index/index?id=${video.uuid}`)
  await isAt(page, 'listLook/index/index')
  await follows(true)
  await backTo(page, 'ownHomepage')
  await expect(follow()).toHaveText('已关注')

  await open(page, '/pages/mi/focusUser/user')
  await isAt(page, 'focusUser/user')
  const followed = top(page).locator('.person-row')
  await expect(followed).toHaveCount(1)
  await followed.locator('h2').click()
  await isAt(page, 'ownHomepage')
  await follows(false)
  await backTo(page, 'focusUser/user')
  await expect(followed).toHaveCount(0)
})

test('a deleted work disappears from lists and feeds on other pages', async ({ page }) => {
  const { title, body } = items.find((item) => item.by === 1001 && item.tag && isPublished(item))!
  const work = top(page).getByText((title || body).slice(0, 12))
  const poll = top(page).getByText('准备换房的朋友来投一票')
  await start(page, 'reader')
  await expect(poll).toHaveCount(1)
  await open(page, '/pages/mi/common/createCore')
  await expect(work).toBeVisible()
  await button(page, '我的看房笔记').click()
  await isAt(page, 'tagNews')
  await expect(work).toBeVisible()
  await button(page, /^更多 /)
    .first()
    .click()
  await tap(page, '删除')
  await answer(page)
  await expect(work).toHaveCount(0)
  await backTo(page, 'createCore')
  await expect(work).toHaveCount(0)
  await top(page).locator('.work', { hasText: '准备换房的朋友来投一票' }).getByRole('button', { name: '更多' }).click()
  await tap(page, '删除')
  await answer(page)
  await expect(poll).toHaveCount(0)
  await backTo(page, 'homePage/index')
  await expect(top(page).getByText('下拉刷新').first()).toBeAttached()
  await expect(poll).toHaveCount(0)
})
