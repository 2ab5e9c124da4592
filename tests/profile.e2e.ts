import type { Page, Route } from '@playwright/test'
import { isPublished, items } from '../server/data/news'
import { people, type User } from '../server/data/people'
import '../server/samples/newsSamples'
import { enterPayPassword, expect, logIn, open, test, top } from './app'
import { backTo, button, isAt, said, tab, tap } from './taps'

const HOMEPAGE = '/pages/mi/information/ownHomepage'
const ARTICLE = '/pages/home/informationDetails/index'
const TRACES = '/pages/mi/collection/index'
const CENTRE = '/pages/mi/common/createCore'

const [reader, agent, admin] = people as [User, User, User, ...User[]]
const articleOf = ({ id }: User) =>
  items.findLast(
    (one) =>
      one.by === id &&
      one.news_type === 0 &&
      isPublished(one) &&
      one.is_original === 1 &&
      !one.price &&
      !one.restricted,
  )!

const rows = (page: Page) => top(page).locator('.paged-row')
const figure = (page: Page, label: string) => top(page).locator('dl > div', { hasText: label }).locator('dd').first()

async function comment(page: Page, text: string) {
  await top(page).getByText('来聊聊天吧').click()
  await page.getByPlaceholder('友善是交流的起点').fill(text)
  await page.getByRole('button', { name: '发送' }).click()
}

test('two users follow each other, and one of them unfollows in the list', async ({ page, anotherPhone }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${HOMEPAGE}?id=${agent.id}`)
  const fans = top(page).locator('.counters b').nth(1)
  const before = Number(await fans.innerText())
  await button(page, '关注').click()
  await expect(button(page, '已关注')).toBeVisible()
  await expect(fans).toHaveText(String(before + 1))

  const hers = await anotherPhone()
  await logIn(hers, 'agent')
  await hers.goto('/#/pages/mi/focusUser/fans')
  const fan = rows(hers).filter({ hasText: reader.nickname })
  await fan.getByRole('button', { name: '回关' }).click()
  await expect(fan.getByRole('button', { name: '私信' })).toBeVisible()

  await open(page, '/pages/mi/focusUser/user')
  const followed = rows(page).filter({ hasText: agent.nickname })
  await followed.getByRole('button', { name: '互关' }).click()
  await said(page, '已取消')
  await expect(followed).toHaveCount(0)
})

test('a guest who taps "follow" gets the login page, and no error message', async ({ page }) => {
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  await page.goto(`/#${HOMEPAGE}?id=${agent.id}`)
  await button(page, '关注').click()
  await isAt(page, 'login/phone')
  expect(asked.filter((url) => url.includes('/user/follow'))).toEqual([])
})

test('the history lists the latest item first, and can be deleted', async ({ page }) => {
  const { uuid, title } = articleOf(admin)
  await logIn(page, 'reader')
  await page.goto(`/#${ARTICLE}?uuid=${uuid}`)
  const bar = top(page).locator('.detail-footer')
  const untouched = await bar.innerHTML()
  await bar.getByRole('button', { name: '点赞' }).click()
  await said(page, '点赞成功')
  await comment(page, '记一笔，回头再看')
  await expect(top(page).getByText('记一笔，回头再看')).toBeVisible()
  // The app ignores a tap too soon after the like.
  await expect(async () => {
    await bar.getByRole('button', { name: '收藏' }).click()
    await said(page, '收藏成功')
  }).toPass()

  await open(page, TRACES)
  for (const [name, removal] of Object.entries({ 历史: '删除', 收藏: '取消收藏', 评论: '删除', 点赞: '取消点赞' })) {
    await tab(page, name).click()
    await expect(rows(page).first()).toContainText(title)
    await button(page, '编辑').click()
    await rows(page).first().locator('.layer').click()
    await button(page, `${removal}(1)`).click()
    await expect(button(page, '编辑')).toBeVisible()
    await expect(rows(page).first()).not.toContainText(title)
  }

  await open(page, `${ARTICLE}?uuid=${uuid}`)
  await expect(top(page).getByRole('heading', { name: title })).toBeVisible()
  await page.reload()
  await expect(bar).toBeVisible()
  const pressed = (html: string) => html.match(/class="counter[^"]*"/g)
  expect(pressed(await bar.innerHTML())).toEqual(pressed(untouched))
  await expect(top(page).getByText('记一笔，回头再看')).toHaveCount(0)
})

test('a row that couldn’t be removed stays selected, and a removed one is marked in the feed', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  const like = top(page)
    .locator('.card', { hasText: '三分钟走完观澜雅苑' })
    .getByRole('button', { name: /^点赞/ })
    .first()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  await open(page, TRACES)
  await tab(page, '点赞').click()
  await button(page, '编辑').click()
  for (const at of [0, 1]) await rows(page).nth(at).locator('.layer').click()
  await page.route(/unlike/, (route) => route.fulfill({ status: 500, json: { message: '稍后再试' } }), { times: 1 })
  await button(page, '取消点赞(2)').click()
  await expect(button(page, '取消点赞(1)')).toBeEnabled()
  await expect(page.getByText('移除成功')).toHaveCount(0)
  await button(page, '取消点赞(1)').click()
  await said(page, '移除成功')
  await backTo(page, 'homePage/index')
  await expect(like).toHaveAttribute('aria-pressed', 'false')
})

test('a blocked user disappears from the homepage and the feed, and can’t be written to', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  const herCards = top(page).locator('.card', { hasText: agent.nickname })
  await herCards.locator('.q-ava').first().click()
  await button(page, '找房').waitFor()
  await tab(page, '视频').click()
  await button(page, '更多').click()
  await page.getByText('拉黑', { exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByText('还没有内容哦~')).toBeVisible()
  await expect(top(page).getByRole('tab')).toHaveText(['全部'])
  await button(page, '私信').click()
  await said(page, /对方用户信息尚未完善/)
  await page.goBack()
  await expect(top(page).locator('.card').first()).toBeVisible()
  await expect(herCards).toHaveCount(0)
})

test('a blocked user’s replies disappear from the thread below', async ({ page }) => {
  await logIn(page, 'reader')
  const discussed = items.find(({ title }) => title.startsWith('地铁6号线'))!
  await page.goto(`/#${ARTICLE}?uuid=${discussed.uuid}`)
  await button(page, /^回复\s*\d/)
    .first()
    .click()
  await isAt(page, 'whole')
  const replies = top(page).locator('.replies .comment')
  const theirs = replies.filter({ hasText: await replies.first().locator('.name').innerText() })
  await replies.first().locator('.q-ava').click()
  await isAt(page, 'ownHomepage')
  await button(page, '更多').click()
  await page.getByText('拉黑', { exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByText('还没有内容哦~')).toBeVisible()
  await page.goBack()
  await isAt(page, 'whole')
  await expect(theirs).toHaveCount(0)
})

test('the system’s back closes the calendar, but not the page below it', async ({ page }) => {
  await logIn(page, 'admin')
  await page.goto(`/#${CENTRE}`)
  await button(page, /总收益/).click()
  await tap(page, '近7天', '自定义时间')
  const calendar = page.getByRole('dialog', { name: '选择日期' })
  await expect(calendar).toBeVisible()
  await page.goBack()
  await expect(calendar).toBeHidden()
  await backTo(page, 'createCore')
})

test('a reward shows in the author’s income and in the figures of the work', async ({ page, anotherPhone }) => {
  const { id, uuid } = articleOf(admin)
  await logIn(page, 'admin')
  await page.goto(`/#${CENTRE}`)
  await button(page, /总收益/).click()
  const before = Number(await figure(page, '累计收益').innerText())
  await open(page, `/pages/mi/common/detailedData?uuid=${id}`)
  const brought = Number(await figure(page, '创作收益').innerText())
  await open(page, CENTRE)

  const readersPhone = await anotherPhone()
  await logIn(readersPhone, 'reader')
  await readersPhone.goto(`/#${ARTICLE}?uuid=${uuid}`)
  await top(readersPhone).getByText('赞赏作者').click()
  await readersPhone.getByText('₮20', { exact: true }).click()
  await readersPhone.getByRole('radio', { name: '钱包支付' }).click()
  await readersPhone.getByRole('button', { name: '确认支付' }).click()
  await readersPhone.getByRole('button', { name: '确定' }).click()
  await enterPayPassword(readersPhone)
  await said(readersPhone, '支付成功')
  await top(readersPhone).locator('.rewards .people').click()
  await top(readersPhone).getByAltText(reader.nickname).click()
  await expect(top(readersPhone).getByRole('heading', { name: reader.nickname })).toBeVisible()

  await button(page, /总收益/).click()
  await expect.poll(async () => Number(await figure(page, '累计收益').innerText())).toBeCloseTo(before + 20)
  await open(page, `/pages/mi/common/detailedData?uuid=${id}`)
  await expect.poll(async () => Number(await figure(page, '创作收益').innerText())).toBeCloseTo(brought + 20)
})

test('comment settings refuse strangers and banned words, and a failed change keeps its text', async ({
  page,
  anotherPhone,
}) => {
  await logIn(page, 'agent')
  await page.goto(`/#${CENTRE}`)
  await tap(page, '评论管理')
  const fansOnly = top(page).getByRole('radio', { name: '我的粉丝' })
  const words = top(page).getByLabel('输入禁评词')
  const saved = (tap: Promise<void>) => Promise.all([page.waitForResponse(/user\/edit/), tap])
  await saved(top(page).getByRole('switch').click())
  await words.fill('垃圾')

  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /user/edit' })
  await saved(fansOnly.click())
  await saved(button(page, '保存').click())
  await expect(fansOnly).not.toBeChecked()
  await expect(words).toHaveValue('垃圾')

  await page.setExtraHTTPHeaders({})
  await saved(fansOnly.click())
  await saved(button(page, '保存').click())
  await page.reload()
  await expect(fansOnly).toBeChecked()
  await expect(words).toHaveValue('垃圾')

  // Opening the page again while the words are being saved shows the new ones.
  await words.fill('垃圾,骗子')
  const held = new Promise<Route>((hold) => void page.route('**/user/edit', hold, { times: 1 }))
  await button(page, '保存').click()
  const call = await held
  await backTo(page, 'createCore')
  await tap(page, '评论管理')
  await call.continue()
  await expect(words).toHaveValue('垃圾,骗子')

  const readersPhone = await anotherPhone()
  await logIn(readersPhone, 'reader')
  await readersPhone.goto(`/#${ARTICLE}?uuid=${articleOf(agent).uuid}`)
  await expect(top(readersPhone).getByText('已设置仅粉丝可评论')).toBeVisible()
  await button(readersPhone, '关注').first().click()
  await said(readersPhone, '关注成功')
  await comment(readersPhone, '写得真垃圾')
  await said(readersPhone, '评论包含作者屏蔽的词语')
  await readersPhone.getByPlaceholder('友善是交流的起点').fill('写得真细致')
  await readersPhone.getByRole('button', { name: '发送' }).click()
  await expect(top(readersPhone).getByText('写得真细致')).toBeVisible()
})
