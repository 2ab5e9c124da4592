import type { Page } from '@playwright/test'
import { expect, logIn, open, test, top, type Account } from './app'
import { idOf, post } from './circle'
import { chooseFiles, coins, hold, isAt, payFromWallet, said, tap } from './taps'

const PICTURE = 'server/samples/files/clip-home.jpg'
const tapFirst = (page: Page, text: string) =>
  top(page).getByText(text, { exact: true }).filter({ visible: true }).first().click()

async function enter(page: Page, account: Account, name: string, at = 'info') {
  await logIn(page, account)
  await page.goto(`/#/pages/circle/${at}?id=${idOf(name)}`)
}

async function send(page: Page, text: string) {
  await page.locator('.enter textarea').fill(text)
  await page.getByRole('button', { name: '发送' }).click()
  await expect(page.locator('.enter')).toBeHidden()
}

test('a paid circle opens after its fee is paid, and charges it once', async ({ page }) => {
  await enter(page, 'reader', '房贷算清楚', 'punch')
  await top(page).locator('.preview').click()
  await said(page, '加入之后即可查看全部内容')
  const before = await coins(page)
  await tapFirst(page, '立即加入')
  await payFromWallet(page)
  await isAt(page, 'circle/info')
  await post(page, '组合贷怎么配最省').locator('.text').click()
  await expect(top(page).getByText('能少跑一趟')).toBeVisible()
  await expect(top(page).getByText('贷款申请资料清单.pdf')).toBeVisible()
  await expect(top(page).locator('.thread').first()).toBeVisible()
  expect(await coins(page)).toBe(before - 168)
})

test('a member renews at the early price, and the reminder disappears', async ({ page }) => {
  await enter(page, 'reader', '小户型改造现场')
  await expect(top(page).getByText('您还有12天将要过期，请及时续费')).toBeVisible()
  await tapFirst(page, '立即续费')
  await expect(top(page).locator('.pay-sum')).toContainText('₮79.2')
  await payFromWallet(page)
  await isAt(page, 'circle/info')
  await expect(top(page).getByText('立即续费')).toBeHidden()
  await page.reload()
  await expect(top(page).locator('.post').first()).toBeVisible()
  await expect(top(page).getByText('立即续费')).toBeHidden()

  // The wallet refuses another renewal so early.
  await open(page, '/pages/mi/homePage/wallet/billList?type=XF')
  await tap(page, '付费圈子续费', '去续费')
  await said(page, '小户型改造现场')
  await tap(page, '立即续费')
  await said(page, /到期前30天内可续费$/)
})

test('an applicant can’t read the circle before the approval', async ({ page }) => {
  await enter(page, 'reader', '六平米阳台', 'punch')
  await tapFirst(page, '立即加入')
  const waiting = top(page).getByText('审批通知已发送圈主,请耐心等待圈主审批')
  await expect(waiting).toBeVisible()
  await page.reload()
  await expect(waiting).toBeVisible()
  await expect(top(page).locator('.post')).toHaveCount(0)
})

test('a member and the owner comment under a post', async ({ page, anotherPhone }) => {
  const words = '谈价那天'
  await enter(page, 'agent', '我们上车了')
  await post(page, words).locator('.text').click()
  const bar = top(page).locator('.detail-footer')
  await bar.getByLabel('点赞').click()
  await bar.getByLabel('收藏').click()
  await said(page, '收藏成功')
  await bar.getByLabel('评论').click()
  await send(page, '沉得住气')

  const owner = await anotherPhone()
  await enter(owner, 'reader', '我们上车了')
  for (const entry of ['设为精华', '收进专栏']) {
    await post(owner, words).getByLabel('更多').click()
    await top(owner).locator('.van-popup').getByText(entry).click()
  }
  await tapFirst(owner, '确定')
  await said(owner, '加入成功')
  await post(owner, words).locator('.text').click()
  const thread = top(owner).locator('.thread', { hasText: '沉得住气' })
  await thread.getByRole('button', { name: '回复' }).click()
  await send(owner, '手心全是汗')
  await expect(thread).toContainText('手心全是汗')
  await thread.getByText('沉得住气').click({ delay: 900 })
  await Promise.all([owner.waitForResponse(/comment-top/), owner.getByRole('button', { name: '置顶' }).click()])

  await page.goBack()
  await top(page).getByRole('tab', { name: '精华' }).click()
  await expect(post(page, words)).toContainText('手心全是汗')
  await tapFirst(page, '专栏：看房笔记')
  await tapFirst(page, '看房笔记')
  await expect(top(page).getByText(words)).toBeVisible()

  await page.goto('/#/pages/circle/interactive')
  await isAt(page, 'circle/interactive')
  for (const tab of ['历史', '评论', '点赞', '收藏']) {
    await top(page).getByRole('tab', { name: tab }).click()
    await expect(top(page).getByText(words).first()).toBeVisible()
  }
  await tapFirst(page, '管理')
  await tapFirst(page, '全部')
  await tapFirst(page, '取消收藏(1)')
  await expect(top(page).getByText('暂无内容')).toBeVisible()
})

test('a circle’s tab starts with its first post, however far the last tab was scrolled', async ({ page }) => {
  await enter(page, 'agent', '我们上车了')
  const posts = top(page).locator('.post')
  await expect(posts.nth(5)).toBeAttached()
  await posts.last().scrollIntoViewIfNeeded()
  const list = await hold(page, /article-list/)
  await top(page).getByRole('tab', { name: '精华' }).click()
  await expect(posts).toHaveCount(0)
  list.release()
  await expect(posts.first()).toBeInViewport({ ratio: 1 })
})

test('questions reach the owner, anonymous ones without a name, and only free ones are counted', async ({
  page,
  anotherPhone,
}) => {
  await enter(page, 'agent', '我们上车了')
  async function write(text: string) {
    await isAt(page, 'circle/info')
    await tapFirst(page, '去提问')
    await tapFirst(page, '向TA提问')
    await top(page).locator('textarea').fill(text)
    return Number(/\d+/.exec(await top(page).getByText('本月免费提问剩余').innerText())![0])
  }
  const free = await write('首付不够怎么办')
  await tapFirst(page, '匿名')
  await top(page).getByLabel('添加图片').click()
  await chooseFiles(page.getByText('相册'), PICTURE)
  await expect(top(page).locator('.pictures img')).toBeVisible()
  await tapFirst(page, '写好了')
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /circles/questions-create' })
  await Promise.all([page.waitForResponse(/questions-create/), tapFirst(page, '发布')])
  await expect(top(page).locator('textarea')).toHaveValue('首付不够怎么办')
  await page.setExtraHTTPHeaders({})
  await tapFirst(page, '发布')

  expect(await write('中介费能谈吗')).toBe(free - 1)
  for (const text of ['写好了', '付费提问', '₮9']) await tapFirst(page, text)
  await payFromWallet(page)
  // Sending the same text again counts as another question.
  for (const left of [free - 1, free - 2]) {
    expect(await write('周末能看房吗')).toBe(left)
    for (const text of ['写好了', '发布']) await tapFirst(page, text)
  }
  expect(await write('')).toBe(free - 3)

  // The form for editing an anonymous question shows that it stays anonymous.
  await open(page, `/pages/circle/info?id=${idOf('我们上车了')}`)
  await post(page, '首付不够怎么办').getByLabel('更多').click()
  await tapFirst(page, '修改')
  await expect(top(page).locator('textarea')).toHaveValue('首付不够怎么办')
  await tapFirst(page, '下一步')
  await expect(top(page).getByText('匿名用户')).toBeVisible()

  const owner = await anotherPhone()
  await enter(owner, 'reader', '我们上车了')
  await top(owner).getByRole('tab', { name: '问答' }).click()
  await expect(post(owner, '周末能看房吗')).toHaveCount(2)
  await expect(post(owner, '首付不够怎么办')).toContainText('匿名成员')
  await expect(post(owner, '中介费能谈吗')).toContainText('林晓雯')
})

test('a circle without sharing offers none, and a member gets none of the owner’s actions', async ({ page }) => {
  await enter(page, 'reader', '看懂房价')
  const first = top(page).locator('.post').first()
  await first.locator('.post-footer button').last().click()
  await tapFirst(page, '微信')
  await said(page, '圈主当前设置无法分享内容')
  await first.getByLabel('更多').click()
  await expect(top(page).locator('.entry:visible')).toHaveText(['屏蔽', '举报'])
})
