import type { Page, Route } from '@playwright/test'
import { isPublished, items } from '../server/data/news'
import { people, type User } from '../server/data/people'
import '../server/samples/newsSamples'
import { enterPayPassword, expect, logIn, open, test, top } from './app'
import { answer, ask, backTo, button, field, isAt, press, said, tab, tap, tapUntil, toast } from './taps'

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

const fail = (page: Page, path: string) => page.setExtraHTTPHeaders({ 'x-disturb': `fail ${path}` })
const recover = (page: Page) => page.setExtraHTTPHeaders({})
const REFUSED = /服务器开小差/

const rows = (page: Page) => top(page).locator('.paged-row')
const figure = (page: Page, label: string) => top(page).locator('dl > div', { hasText: label }).locator('dd').first()

async function comment(page: Page, text: string) {
  await top(page).getByText('来聊聊天吧').click()
  await page.getByPlaceholder('友善是交流的起点').fill(text)
  await page.getByRole('button', { name: '发送' }).click()
}

test('a homepage leads to the works, homes and circles of its owner, and of the owner’s agency', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${HOMEPAGE}?id=${admin.id}`)
  const { follow_count, fans_count } = (await ask(page, `/user/new/info?uid=${admin.id}`)).data
  await expect(top(page).locator('.counters b')).toHaveText([String(follow_count), String(fans_count), /万$/])
  const works = {
    文章: '挂牌价是愿望，成交价是答案',
    视频: '三分钟走完观澜雅苑，从大门到18楼',
    微文: '补充条款写了',
    讨论: '房东临时加价十万',
  }
  for (const [kind, shown] of Object.entries(works)) {
    await tab(page, kind).click()
    await expect(top(page).getByText(shown)).toBeVisible()
    for (const text of Object.values(works)) await expect(top(page).getByText(text)).toHaveCount(text === shown ? 1 : 0)
  }
  const colleagues = { 圈子: '带看实战课', 找房: '联排别墅 前后带花园', 展厅: '总价三百万上下的房子，最近为什么抢手' }
  const ownersOf = async (shown: Record<string, string>, alone: boolean) => {
    for (const [service, other] of Object.entries(colleagues)) {
      await press(page, service)
      await expect(top(page).getByText(shown[service]!).first()).toBeVisible()
      await expect(top(page).getByText(other)).toHaveCount(alone ? 0 : 1)
      await page.goBack()
    }
  }
  const own = { 圈子: '经纪人成长营', 找房: '次新小区 长租优先', 展厅: '这三种房子再便宜也别碰' }
  await ownersOf(own, true)
  await press(page, '圈子')
  await tap(page, own.圈子)
  await isAt(page, 'circle/punch')
  await expect(top(page)).toContainText(own.圈子)
  await backTo(page, 'ownCircle', 'ownHomepage')
  await press(page, '私信')
  await expect(top(page)).toHaveAttribute('data-route', /[Cc]hat/)
  await expect(top(page)).toContainText(admin.nickname)
  await page.goBack()
  await press(page, '查看')
  await expect(top(page).getByRole('heading', { name: '安居置业' })).toBeVisible()
  await ownersOf(own, false)
  await tab(page, '视频').click()
  await expect(top(page).getByText(works.视频)).toBeVisible()
  await expect(top(page).getByText(works.文章)).toHaveCount(0)
})

test('two users follow each other, and one of them unfollows in the list', async ({ page, anotherPhone }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${HOMEPAGE}?id=${agent.id}`)
  const fans = top(page).locator('.counters b').nth(1)
  const before = Number(await fans.innerText())
  await fail(page, '/user/follow')
  await button(page, '关注').click()
  await said(page, '关注失败请重试')
  await expect(button(page, '关注')).toBeVisible()
  await recover(page)

  const hers = await anotherPhone()
  await logIn(hers, 'agent')
  await tapUntil(button(page, '关注'), () => expect(button(page, '已关注')).toBeVisible({ timeout: 400 }))
  await expect(fans).toHaveText(String(before + 1))

  await hers.goto('/#/pages/mi/focusUser/fans')
  const fan = rows(hers).filter({ hasText: reader.nickname })
  await fail(hers, '/user/follow')
  await fan.getByRole('button', { name: '回关' }).click()
  await said(hers, '回关失败请重试')
  await recover(hers)
  await fan.getByText(reader.nickname).click()
  await expect(top(hers).getByRole('heading', { name: reader.nickname })).toBeVisible()
  await press(hers, '我的看房笔记')
  await expect(top(hers).locator('.work').first()).toContainText('卖一买一，先卖还是先买')
  await backTo(hers, 'ownHomepage', 'fans')
  await fan.getByRole('button', { name: '回关' }).click()
  await fan.getByRole('button', { name: '私信' }).click()
  await expect(top(hers)).toHaveAttribute('data-route', /[Cc]hat/)
  await expect(top(hers)).toContainText(reader.nickname)

  await page.reload()
  await button(page, '互为关注').click()
  await said(page, '已取消关注')
  await expect(fans).toHaveText(String(before))
  await tapUntil(button(page, '回关'), () => expect(button(page, '互为关注')).toBeVisible({ timeout: 400 }))
  await open(page, '/pages/mi/focusUser/user')
  const followed = rows(page).filter({ hasText: agent.nickname })
  const unfollow = followed.getByRole('button', { name: '互关' })
  await fail(page, '/user/cancelfollow')
  await tapUntil(unfollow, () => expect(toast(page, REFUSED)).toBeAttached({ timeout: 400 }))
  await expect(followed).toBeVisible()
  await recover(page)
  await tapUntil(unfollow, () => expect(followed).toHaveCount(0, { timeout: 400 }))
  await said(page, '已取消')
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
    const next = await rows(page).nth(1).textContent()
    await button(page, '编辑').click()
    await rows(page).first().locator('.layer').click()
    await button(page, `${removal}(1)`).click()
    await expect(button(page, '编辑')).toBeVisible()
    await expect(rows(page).first()).not.toContainText(title)
    expect(await rows(page).first().textContent()).toBe(next)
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
  await tab(page, '赞赏').click()
  await expect(rows(page).filter({ hasText: '写字楼空置率下降' })).toBeVisible()
  await button(page, '编辑').click()
  await said(page, '付费内容不能编辑')
  await tab(page, '举报').click()
  await expect(rows(page)).toHaveText([/谣言虚假.*正文没有数据来源/s, /营销广告.*多次私信推销/s])
  await tab(page, '评论').click()
  await expect(rows(page).nth(2)).toBeVisible()
  await button(page, '编辑').click()
  await top(page).getByRole('checkbox', { name: '全部' }).click()
  await expect(button(page, `删除(${await rows(page).count()})`)).toBeEnabled()
  await button(page, '取消').click()
  const title = (await rows(page).nth(1).locator('.line p').textContent())!
  await rows(page).nth(1).locator('.item').click()
  await expect(top(page).getByRole('heading', { name: title })).toBeVisible()
  await backTo(page, 'collection/index')
  await backTo(page, 'homePage/index')
  await expect(like).toHaveAttribute('aria-pressed', 'false')
})

test('a blocked user disappears from the homepage and the feed, and can’t be written to', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  const herCards = top(page).locator('.card', { hasText: agent.nickname })
  await herCards.locator('.q-ava').first().click()
  await button(page, '找房').waitFor()
  await button(page, '更多').click()
  await tap(page, '举报')
  await isAt(page, 'report/index')
  await expect(page).toHaveURL(new RegExp(`userId=${agent.id}$`))
  await backTo(page, 'ownHomepage')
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

test('the creator centre lists works by kind and state, and its menu changes only the chosen one', async ({ page }) => {
  const [sold, ruler, table, small] = [
    '卖一买一，先卖还是先买',
    '带着卷尺看房的第三个月',
    '看了二十一套房，我把表格发出来',
    '住了六年的小两房，教会我的五件事',
  ]
  await logIn(page, 'reader')
  await page.goto(`/#${CENTRE}`)
  const titles = top(page).locator('.work .title')
  const choose = (group: string, name: string) =>
    top(page).getByRole('tablist', { name: group }).getByRole('tab', { name }).click()
  for (const [state, found] of [
    ['未通过', /包过贷款/],
    ['被举报', sold],
  ] as const) {
    await choose('状态', state)
    await expect(titles).toHaveText([found])
  }
  await choose('类型', '文章')
  await expect(titles).toHaveText([sold, ruler, table, small])

  const menu = (title: string, ...entries: string[]) => press(page, `更多 ${title}`, ...entries)
  await menu(table, '置顶')
  await expect(titles).toHaveText([table, sold, ruler, small])
  await menu(table, '取消置顶')
  await expect(titles).toHaveText([sold, ruler, table, small])
  await menu(ruler, '移出合集')
  await said(page, '移除成功')
  await tap(page, '我的合集')
  await press(page, '创建合集')
  await field(page, '请输入合集名称').fill('换房手账')
  await fail(page, '/news/tag')
  await press(page, '提交')
  await said(page, REFUSED)
  await recover(page)
  await press(page, '提交')
  await isAt(page, 'tagList')
  await backTo(page, 'createCore')
  await menu(ruler, '加入合集')
  await page.getByRole('option', { name: '换房手账' }).dispatchEvent('click')
  await button(page.locator('.van-picker'), '确认').click()
  await said(page, '加入成功')
  await tap(page, '我的合集')
  for (const [collection, works] of [
    ['我的看房笔记', [sold, table, small]],
    ['换房手账', [ruler]],
  ] as const) {
    await tap(page, collection)
    await isAt(page, 'tagNews')
    await expect(titles).toHaveText([...works])
    await backTo(page, 'tagList')
  }
  await backTo(page, 'createCore')
  await press(page, '换房手账')
  await expect(titles).toHaveText([ruler])
  await fail(page, '/news/tag/update')
  await press(page, '编辑')
  await page.locator('.platform-modal input').fill('看房手账')
  await answer(page)
  await said(page, REFUSED)
  await expect(top(page).getByText('看房手账')).toHaveCount(0)
  await backTo(page, 'createCore')
  await fail(page, '/api/news/delete')
  await menu(ruler, '删除')
  await answer(page)
  await said(page, REFUSED)
  await expect(top(page).locator('.platform-note')).toHaveCount(0)
  await expect(toast(page, '删除成功')).toHaveCount(0)
  await recover(page)
  await menu(ruler, '删除')
  await answer(page)
  await expect(titles).toHaveText([sold, table, small])
  await press(page, '创作活动', '旧房变新家')
  await expect(top(page).getByRole('heading', { name: '#旧房变新家#' })).toBeVisible()
  await expect(button(page, '参与活动')).toBeVisible()
  await backTo(page, 'createActivity', 'createCore')

  await menu(small, '推广')
  await isAt(page, 'promotionPage')
  expect(page.url()).toContain(items.find(({ title }) => title === small)!.uuid)
  await page.goBack()
  await isAt(page, 'createCore')
  const row = top(page).locator('.work', { hasText: small })
  const reads = /(\d+)阅读/.exec((await row.textContent())!)![1]!
  await row.getByText('详细数据').click()
  await expect(figure(page, '阅读量')).toHaveText(reads)
  await backTo(page, 'createCore')
  await tap(page, small)
  await expect(top(page).getByRole('heading', { name: small })).toBeVisible()
  await backTo(page, 'createCore')
  await choose('类型', '讨论')
  await tap(page, '卖掉唯一住房再买，个税能退多少？')
  await isAt(page, 'topic/topic')
  await expect(top(page).getByRole('heading', { name: '卖掉唯一住房再买，个税能退多少？' })).toBeVisible()
})

test('the data pages show each figure in its place, for the chosen works and days', async ({ page }) => {
  const asked: string[] = []
  const fans = { rose_lose: 21, rose: 22, lose: 1, sum: 23, active: 24, active_sum: '25%' }
  const figures = {
    'data/works': { show: 11, preview: 12, fans_show: 13, like: 14, fans_preview: 15, comment: 16 },
    'data/fans': { ...fans, ZRJZFS: 61, ZRZFSS: 62, ZRHYFSS: 63, ZRHYFSZB: '64%' },
    'data/admire-income': { yesterday: 31, sum: 32, map_data: [] },
    'user/creation/center': { ZYDL: 51, ZRYDL: 52, ZFS: 53, ZRZFSS: 54, ZSY: 55, ZRSY: 56 },
    'data/news/': { ZRZXL: 41, ZRYDL: 42, FSYDL: 43, ZRDZL: 44, ZRPLL: 45 },
  }
  for (const [path, data] of Object.entries(figures))
    await page.route(new RegExp(`${path}(\\?|:|$)`), (route) => route.fulfill({ json: { message: 'success', data } }))
  page.on('request', (request) => asked.push(request.url().split('/data/').at(-1)!))
  const shown = (...texts: string[]) => expect(top(page).locator('dl dd.q-num')).toHaveText(texts)
  // Days begin at midnight in China.
  const day = (back: number) => new Date(Date.now() + (8 - back * 24) * 3_600_000).toISOString().slice(0, 10)
  await logIn(page, 'admin')
  await page.goto('/#/pages/mi/common/detailAllData')
  await shown('11', '12', '13', '14', '15', '16')
  for (const [kind, code] of Object.entries({ 文章: 0, 微文: 2, 讨论: 3, 视频: 1 })) {
    await tab(page, kind).click()
    await expect.poll(() => asked).toContain(`works?news_type=${code}`)
  }
  await tap(page, '近7天', '近30天')
  await expect.poll(() => asked).toContain(`traffic?news_type=1&s_date=${day(30)}&e_date=${day(0)}`)
  await tab(page, '粉丝').click()
  await shown('21', '23', '24', '25%')
  await said(page, '涨粉 22 | 掉粉1')
  await tab(page, '收益').click()
  await shown('31', '32')
  await open(page, CENTRE)
  for (const name of [/^总阅读.*51.*昨日 52/, /^总收益.*55.*昨日 56/]) await expect(button(page, name)).toBeVisible()
  await press(page, /^总粉丝.*53.*昨日 54/)
  await shown('21', '23', '24', '25%')
  await open(page, '/pages/mi/homePage/dataAssistant')
  await shown('41', '42', '43', '44', '45')
  for (const [kind, code] of Object.entries({ 微文: 0, 文章: 1, 视频: 2, 问答: 3 })) {
    await tab(page, kind).click()
    await expect.poll(() => asked).toContain(`news/:${code}`)
  }
  await tab(page, '粉丝').click()
  await shown('61', '62', '63', '64%')
})

test('downloads are found by kind and name, and only the chosen one is pinned, deleted or opened', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/mi/myDownload/myDownload2')
  const files = top(page).locator('article.download')
  await tab(page, '图片').click()
  await expect(files).toHaveCount(6)
  await tab(page, '视频').click()
  await expect(files.first()).toContainText('加装电梯全过程')
  await tab(page, '文件').click()
  const [first, second, third, fourth] = [
    '收房工具与步骤',
    '租房合同要点十二条',
    '二手房税费对照表',
    '看房检查表四十项',
  ]
  const texts = (...names: (string | undefined)[]) => names.map((name) => new RegExp(name!))
  await expect(files).toHaveText(texts(first, second, third, fourth))
  const change = async (name: string, action: string, done: string) => {
    await files.filter({ hasText: name }).getByRole('button', { name: '更多' }).click()
    await tap(page, action)
    await said(page, done)
  }
  await change(third!, '置顶', '置顶成功')
  await expect(files).toHaveText(texts(third, first, second, fourth))
  await change(third!, '取消置顶', '取消成功')
  await expect(files).toHaveText(texts(first, second, third, fourth))
  await change(second!, '删除', '删除成功')
  await expect(files).toHaveText(texts(first, third, fourth))
  const saved = page.waitForEvent('download')
  await change(first!, '下载到手机', '下载成功')
  expect((await saved).suggestedFilename()).toContain(first)
  await field(page, '搜索内容').fill('看房')
  await expect(files).toHaveText(texts(fourth))
  await files.click()
  await expect(top(page).getByText(`${fourth}.pdf`).first()).toBeVisible()
  await isAt(page, 'informationDetails/index')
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
  await saved(top(page).getByRole('radio', { name: '不接受此类消息' }).click())
  await page.reload()
  await expect(top(page).getByRole('radio', { checked: true })).toHaveText(['我的粉丝', '不接受此类消息'])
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
