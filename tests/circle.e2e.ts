import type { Page } from '@playwright/test'
import { posts } from '../server/data/circlePosts'
import { expect, logIn, open, pauseTaps, test, top, type Account } from './app'
import { idOf, post } from './circle'
import {
  answer,
  ask,
  backTo,
  chooseFiles,
  coins,
  hold,
  isAt,
  payFromWallet,
  press,
  refused,
  said,
  start,
  tab,
  tap,
} from './taps'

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
  await refused(page, '/circles/join', () => tapFirst(page, '立即加入'), '加入成功')
  await tapFirst(page, '立即加入')
  await payFromWallet(page)
  await isAt(page, 'circle/info')
  await post(page, '组合贷怎么配最省').locator('.text').click()
  await expect(top(page).getByText('能少跑一趟')).toBeVisible()
  await expect(top(page).getByText('贷款申请资料清单.pdf')).toBeVisible()
  await expect(top(page).locator('.thread').first()).toBeVisible()
  expect(await coins(page)).toBe(before - 168)

  await press(page, '赞赏作者')
  await tap(page, '₮20', '钱包支付')
  await payFromWallet(page)
  await said(page, '支付成功')
  expect(await coins(page)).toBe(before - 188)
  await top(page).getByLabel('转发').click()
  await tap(page, '微信')
  const address = await page.evaluate(() => location.hash.replace(/&.*/, ''))
  await expect(page.getByRole('dialog', { name: '模拟分享' }).locator('.link')).toContainText(address)
})

test('a member renews at the early price, and the reminder disappears', async ({ page, anotherPhone }) => {
  const late = await anotherPhone()
  await enter(late, 'agent', '商铺投资日记')
  await expect(top(late).getByText('已过期10天，请及时续费')).toBeVisible()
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
  const like = bar.getByLabel('点赞')
  await refused(page, '/circles/article-like', () => like.click(), '点赞成功')
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await like.click()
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

test('each tab of a circle shows its own posts, from the first one on', async ({ page }) => {
  await enter(page, 'agent', '我们上车了')
  const posts = top(page).locator('.post')
  await expect(posts.nth(5)).toBeAttached()
  await posts.last().scrollIntoViewIfNeeded()
  const list = await hold(page, /article-list/)
  await top(page).getByRole('tab', { name: '精华' }).click()
  await expect(posts).toHaveCount(0)
  list.release()
  await expect(posts.first()).toBeInViewport({ ratio: 1 })

  for (const [name, texts] of [
    ['只看圈主', ['首付表格更新', '提醒一下后来的人', '写下你最在意的三条']],
    ['问答', ['两个人买房']],
    ['作业', ['最在意：离学校近', '写下你最在意的三条']],
    ['打卡', ['喜欢：厨房有窗', '喜欢：电梯快']],
    ['文件', ['首付表格更新']],
    ['精华', ['看了第二十三套', '首付表格更新', '入住满一个月']],
  ] as const) {
    await pauseTaps(page)
    await tab(page, name).click()
    await expect(posts).toHaveText(texts.map((text) => new RegExp(text)))
  }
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

test('the tab 圈子 leads to the chosen circle, theme, ranking and post', async ({ page }) => {
  const HOME = 'homePage/index'
  await start(page, 'reader')
  await press(page, '圈子')
  const featured = top(page).locator('.essence').nth(1)
  const text = (await featured.getByRole('link').textContent())!.slice(0, 12)
  await featured.click()
  await isAt(page, 'circle/details')
  await expect(top(page)).toContainText(text)
  const [id] = /id=\d+/.exec(page.url())!
  await press(page, /^热度/)
  await isAt(page, 'promotionPage')
  await expect(page).toHaveURL(new RegExp(`${id}&type=4`))
  await backTo(page, 'circle/details', HOME)

  for (const [board, names] of [
    ['财富榜', ['商铺投资日记', '看懂房价', '合同里的小字']],
    ['活跃榜', ['经纪人成长营', '小户型改造现场', '看懂房价']],
  ] as const) {
    await press(page, new RegExp(board))
    await expect(top(page).locator('.rank-row')).toContainText(names)
    await backTo(page, HOME)
  }
  await press(page, /财富榜/)
  await tap(page, '合同里的小字')
  await isAt(page, 'circle/punch')
  await expect(top(page)).toContainText('圈主：许知夏')
  await backTo(page, 'circleWealth', HOME)

  await tab(page, '贷款理财').click()
  await expect(top(page).locator('.circle-row h2')).toHaveText([/房贷算清楚/, /商铺投资日记/])
  await tap(page, '房贷算清楚')
  await expect(top(page).locator('.facts')).toHaveText(/14\s*主题.*1\s*问答.*4\s*精华.*26\s*成员.*圈主：蔡老师聊贷款/s)
  await expect(top(page).getByText('付费须知')).toContainText('₮ 168')
  await backTo(page, HOME)

  await tab(page, '我的圈子').click()
  await expect(top(page).locator('.my-circles .card')).toHaveCount(6)
  await press(page, /地铁沿线找家/)
  await isAt(page, 'circle/info')
  await expect(top(page)).toContainText('地铁沿线找家')
})

test('a post’s menu pins, deletes, files and reports that post, and names its author', async ({ page }) => {
  const shown = top(page).locator('.post')
  const choosing = async (words: string, entry: string) => {
    await pauseTaps(page)
    await post(page, words).getByLabel('更多').click()
    await tap(page, entry)
  }
  await enter(page, 'reader', '我们上车了')
  await expect(shown.first()).toContainText('看了第二十三套')
  await choosing('看了第二十三套', '取消置顶')
  await said(page, '取消成功')
  await refused(page, '/circles/article-top', () => choosing('入住满一个月', '置顶'), '置顶成功')
  await choosing('谈价那天', '置顶')
  await said(page, '置顶成功')
  const remove = async () => {
    await choosing('提醒一下后来的人', '删除')
    await answer(page)
  }
  await refused(page, '/circles/article-delete', remove, '删除成功')
  await remove()
  await said(page, '删除成功')
  await expect(post(page, '提醒一下后来的人')).toHaveCount(0)
  await refused(page, '/circles/column-cancel', () => choosing('翻到拿到钥匙那晚', '移出专栏'), '移出成功')
  await choosing('翻到拿到钥匙那晚', '移出专栏')
  await said(page, '移出成功')
  await choosing('入住满一个月', '举报')
  await isAt(page, 'report/index')
  const { id } = posts.find(({ content }) => content.startsWith('入住满一个月'))!
  await expect(page).toHaveURL(new RegExp(`circleArtId=${id}$`))
  await backTo(page, 'circle/info')
  await page.reload()
  await expect(shown.first()).toContainText('谈价那天')
  await expect(shown.filter({ hasText: '置顶' })).toHaveCount(1)
  await expect(post(page, '入住满一个月')).toBeVisible()
  await expect(post(page, '提醒一下后来的人')).toHaveCount(0)

  await post(page, '入住满一个月').getByRole('link', { name: '傅欣然' }).first().click()
  await expect(page.locator('.intro')).toContainText(/2\s*发表主题/)
  await tap(page, '查看他的足迹')
  await isAt(page, 'footprint')
  await expect(top(page)).toContainText('入住满一个月')
  await expect(top(page)).not.toContainText('谈价那天')
  await backTo(page, 'circle/info')
  await tapFirst(page, '专栏：看房笔记')
  await tapFirst(page, '看房笔记')
  await isAt(page, 'columnArticle')
  await expect(top(page).locator('article')).toHaveCount(1)
  await expect(top(page).locator('article')).toContainText('看了第二十三套')
})

test('the history in circles has a list for each kind, and a removed entry or comment leaves the others', async ({
  page,
}) => {
  await enter(page, 'agent', '我们上车了')
  for (const words of ['入住满一个月', '首付表格更新']) {
    await post(page, words).locator('.text').click()
    await isAt(page, 'circle/details')
    await expect(top(page)).toContainText(words)
    if (words === '首付表格更新') break
    await top(page).locator('.detail-footer').getByLabel('点赞').click()
    await said(page, '点赞成功')
    await backTo(page, 'circle/info')
  }
  const threads = top(page).locator('.thread')
  for (const text of ['先写的', '写错的', '后写的']) {
    await top(page).locator('.detail-footer').getByLabel('评论').click()
    await send(page, text)
    await expect(threads.first()).toContainText(text)
  }
  await threads.filter({ hasText: '写错的' }).getByRole('button', { name: '删除' }).click()
  await answer(page)
  await said(page, '删除成功')
  await page.reload()
  await expect(threads.first()).toContainText('后写的')
  await expect(threads.nth(1)).toContainText('先写的')
  await top(page).locator('.detail-footer').getByLabel('收藏').click()
  await said(page, '收藏成功')

  await open(page, '/pages/circle/interactive')
  await isAt(page, 'circle/interactive')
  const entries = top(page).locator('.paged-row')
  for (const [name, texts] of [
    ['点赞', ['入住满一个月']],
    ['收藏', ['首付表格更新']],
    ['评论', ['后写的', '先写的']],
    ['历史', ['首付表格更新', '入住满一个月']],
  ] as const) {
    await tab(page, name).click()
    await expect(entries).toContainText(texts)
    // 评论 and 历史 also have sample entries.
    if (texts.length === 1) await expect(entries).toHaveCount(1)
  }
  await tapFirst(page, '管理')
  await top(page)
    .getByRole('checkbox', { name: /入住满一个月/ })
    .click()
  await refused(page, '/circles/article-history-delete', () => press(page, '删除(1)'), '移除成功')
  await press(page, '删除(1)')
  await said(page, '移除成功')
  await expect(top(page).getByText('入住满一个月')).toHaveCount(0)
  await expect(top(page).getByText('首付表格更新').first()).toBeVisible()
})

test('a new clock-in challenge has the chosen length and place, and counts its own participants', async ({
  page,
  anotherPhone,
}) => {
  await enter(page, 'reader', '我们上车了', 'setUp/cadr')
  await press(page, '发布打卡挑战')
  await top(page).getByPlaceholder('为打卡挑战定一个清晰的目标吧～').fill('每天早起')
  await top(page).getByPlaceholder('参与本次打卡挑战有哪些规则或奖励？').fill('六点起床')
  await tap(page, '累计打卡', '30天', '确定')
  await tap(page, '展现方式', '仅展示在打卡挑战内', '确定')
  await refused(page, '/circles/punch-clock', () => press(page, '发布'), '发布成功')
  await press(page, '发布')
  await said(page, '发布成功')
  const { data } = await ask(page, `/circles/punch-clock-list?circle_id=${idOf('我们上车了')}`)
  expect(data.list[0]).toMatchObject({ title: '每天早起', total_days: 30 })

  const agent = await anotherPhone()
  await enter(agent, 'agent', '我们上车了', 'setUp/cadr')
  const challenge = (name: string) => top(agent).locator('.challenge', { hasText: name })
  await expect(challenge('看房打卡')).toContainText('2人已打卡')
  await expect(challenge('每天早起')).toContainText('0人已打卡')
  await challenge('每天早起').getByText('去打卡').click()
  await isAt(agent, 'editCon')
  await top(agent).locator('textarea').filter({ visible: true }).fill('今天做到了')
  await tap(agent, '下一步', '二创', '分类', '二手房', '保存', '发布')
  await expect.poll(() => agent.url()).not.toContain('editCon')
  await open(agent, `/pages/circle/setUp/cadr?id=${idOf('我们上车了')}`)
  await expect(challenge('每天早起')).toContainText('1人已打卡')
  await expect(challenge('看房打卡')).toContainText('2人已打卡')
  await tap(agent, '每天早起')
  await isAt(agent, 'cardOk')
  await expect(top(agent)).toContainText('六点起床')
  await expect(post(agent, '今天做到了')).toBeVisible()
  await expect(top(agent).locator('.post')).toHaveCount(1)
  await open(agent, `/pages/circle/info?id=${idOf('我们上车了')}`)
  await expect(post(agent, '谈价那天')).toBeVisible()
  await expect(post(agent, '今天做到了')).toHaveCount(0)
})
