import type { Locator, Page } from '@playwright/test'
import { answersTo, items } from '../server/data/news'
import '../server/samples/newsSamples'
import { newsType } from '../src/model/news'
import { enterPayPassword, expect, logIn, open, startWith, test, top } from './app'
import { idOf } from './circle'
import { agentsRow, projectNamed } from './entry'
import {
  answer,
  backTo,
  button,
  coins,
  compose,
  countsOf,
  isAt,
  mark,
  press,
  said,
  shown,
  start,
  tab,
  tap,
  tapUntil,
} from './taps'

const DETAILS = '/pages/home/informationDetails'

async function find(page: Page, title: string): Promise<string> {
  const found = await page.request.get(`/app/v2/news/query?search=${encodeURIComponent(title)}&page=1`)
  return ((await found.json()) as { data: { uuid: string }[] }).data[0]!.uuid
}

async function write(page: Page, field: string | RegExp, text: string) {
  await page.getByPlaceholder(field).fill(text)
  await page.getByRole('button', { name: '发送' }).click()
}

test('a reader’s like and comment are still there after a reload', { tag: '@plain' }, async ({ page }) => {
  await logIn(page, 'reader')
  const article = `/#${DETAILS}/index?uuid=${await find(page, '存量房贷利率调整后')}`
  await page.goto(article)
  await expect(page.getByRole('heading', { name: '存量房贷利率调整后' })).toBeVisible()

  const like = top(page).getByRole('button', { name: '点赞' }).last()
  const before = await like.getAttribute('class')
  await like.click()
  await expect(like).not.toHaveClass(before!)

  const text = `算了一遍，每月少了四百多 ${Date.now()}`
  await top(page).getByText('来聊聊天吧').click()
  await page.getByPlaceholder('友善是交流的起点').focus()
  // An Android keyboard may not have confirmed the last word yet.
  await compose(page, text)
  await page.getByRole('button', { name: '发送' }).dblclick({ delay: 60 })
  await expect(top(page).getByText(text)).toBeInViewport()

  await page.reload()
  await expect(page.getByText(text)).toHaveCount(1)
  await expect(like).not.toHaveClass(before!)
})

test('endless texts leave room for others: a poll in the feed, and a comment', async ({ page }) => {
  const endless = '长'.repeat(3000)
  await page.route(/\/api\/news\/recommend/, async (route) => {
    const text = await (await route.fetch()).text()
    await route.fulfill({ body: text.replaceAll(/(?<="(?:vote_info|option)":.{0,60}?"title":")/g, endless) })
  })
  await page.goto('/#/pages/home/homePage/index')
  const poll = top(page).locator('.vote').first()
  await poll.scrollIntoViewIfNeeded()
  const heightOf = async (part: string) => (await poll.locator(part).first().boundingBox())!.height
  expect([await heightOf('h2'), await heightOf('.words span')]).toEqual([3 * 24, 2 * 20])

  await page.route(/\/comments$/, async (route) => {
    const { data } = (await (await route.fetch()).json()) as { data: { comment_content: string }[] }
    data[0]!.comment_content = `第一段${'\n'.repeat(90)}第二段\n${endless}`
    await route.fulfill({ json: { data } })
  })
  await page.goto(`/#${DETAILS}/index?uuid=${await find(page, '存量房贷利率调整后')}`)
  const comments = top(page).locator('.comment')
  await expect(comments.first().locator('p')).toHaveText(/^第一段\n\n第二段\n长+…$/, { useInnerText: true })
  await comments.first().scrollIntoViewIfNeeded()
  expect((await comments.first().boundingBox())!.height).toBeLessThan(500)
  await press(page, '展开')
  await expect(comments.first().locator('p')).toContainText(endless)
})

test('endless notes, answers, facts and circle posts leave room for others', async ({ page }) => {
  const endless = `${'一\n\n'.repeat(90)}${'长'.repeat(900)}`
  await page.route('**/app/v2/**', async (route) => {
    const body = await (await route.fetch()).text()
    await route.fulfill({
      body: body.replaceAll(/(?<="(?:info|content|DYQK|CX|introduction)":)"[^"]*"/g, JSON.stringify(endless)),
    })
  })
  await logIn(page, 'agent at 安居')
  const { id, uuid } = agentsRow('住宅', '出售').room
  for (const [address, entry] of [
    [`/pages/house/listing/followup?uuid=${uuid}`, 'ol li'],
    [`/pages/houseDetail/more/answer?id=${projectNamed('木棉公馆').id}`, '.answer-row'],
    [`/pages/houseDetail/roomDetail/index?id=${id}&LRLX=住宅&JYLX=出售`, '.line:has(.fold)'],
    [`/pages/houseDetail/more/moreInfo?id=${uuid}`, '.form-row:has(.fold)'],
    [`/pages/circle/punch?id=${idOf('房贷算清楚')}`, '.post-content'],
  ] as const) {
    await page.goto(`/#${address}`)
    const first = top(page).locator(entry).first()
    await expect(first).toContainText('一')
    expect((await first.boundingBox())!.height, address).toBeLessThan(420)
  }
})

test('a deleted comment disappears for readers who have its thread open', async ({ page, anotherPhone }) => {
  await logIn(page, 'reader')
  const uuid = await find(page, '存量房贷利率调整后')
  const text = '我先算了一遍'
  const hers = await anotherPhone()
  await logIn(hers, 'agent')
  await hers.goto(`/#${DETAILS}/index?uuid=${uuid}`)
  await top(hers).getByText('来聊聊天吧').click()
  await hers.getByPlaceholder('友善是交流的起点').fill(text)
  await hers.getByRole('button', { name: '发送' }).click()
  await expect(top(hers).getByText(text)).toBeVisible()

  await page.goto(`/#${DETAILS}/index?uuid=${uuid}`)
  const comment = top(page).locator('.comment', { hasText: text })
  await comment.getByRole('button', { name: '回复' }).click()
  await isAt(page, 'whole')

  await open(hers, '/pages/mi/collection/index')
  await tab(hers, '评论').click()
  await expect(top(hers).getByText(text)).toBeVisible()
  await press(hers, '编辑')
  await top(hers).locator('.layer').first().click()
  await press(hers, /^删除/)
  await said(hers, '移除成功')

  await backTo(page, 'informationDetails/index')
  await expect(comment).toHaveCount(0)
})

test('an article’s links lead to what they name', async ({ page }) => {
  const title = '二手房挂牌量回落之后'
  await start(page, 'reader', `${DETAILS}/index?uuid=${await find(page, title)}`)
  const article = top(page).locator('article')
  const heading = top(page).getByRole('heading', { level: 1 })
  await expect(heading).toContainText(title)
  await expect(article.locator('.author')).toContainText(
    /^李牧远原创\d{4}-\d\d-\d\d \d\d:\d\d来自 福建城市研究院企业号/,
  )
  await expect(article).toContainText('作品声明：')
  const follow = async (link: Locator, to: string, name: string | RegExp) => {
    await link.click()
    await isAt(page, to)
    await expect(top(page)).toContainText(name)
    await backTo(page, 'informationDetails/index')
  }
  await follow(article.locator('.author .lines'), 'ownHomepage', '写了二十年楼市')
  await follow(article.getByText('@一舟同学'), 'ownHomepage', '看房笔记随手写')
  await follow(article.getByText(/^#.+#$/), 'topicNews', title)
  await follow(article.getByText('合集·看懂一座城的房价'), 'tagNews', title)
  for (const link of [article.getByText(/^下一篇:/), top(page).locator('.recommended .title').nth(1)]) {
    const name = (await link.innerText()).replace('下一篇:', '')
    await follow(link, 'informationDetails/index', name)
  }
  for (const [entry, opened, name] of [
    ['私信', 'chat/chat', '李牧远'],
    ['举报', 'report/index', '选择举报理由'],
  ] as const) {
    await press(page, '更多')
    await follow(shown(page, entry), opened, name)
  }
  await article.locator('.author').getByRole('button', { name: '已关注' }).click()
  await said(page, '已取消关注')
  await open(page, `${DETAILS}/index?uuid=${await find(page, '签二手房合同前')}`)
  await follow(article.getByRole('link', { name: '赞赏详情' }), 'preciationDetails', /(?<!\d)1人认可/)
  await press(page, '11人付费')
  await follow(article.getByRole('link', { name: '付费详情' }), 'preciationDetails', '11人认可')
})

test('an author pins and deletes one of the comments, and sees who has liked and who has shared the article', async ({
  page,
}) => {
  await start(page, 'admin', `${DETAILS}/index?uuid=${await find(page, '挂牌价是愿望')}`)
  const comments = top(page).locator('.comments .comment')
  const texts = () => comments.locator('p').allTextContents()
  await expect(comments.nth(3)).toBeVisible()
  const [first, second, third, ...rest] = await texts()
  const choose = async (at: number, entry: string) => {
    await comments.nth(at).click({ button: 'right' })
    await tap(page, entry)
  }
  await choose(2, '置顶')
  await expect.poll(texts).toEqual([third, first, second, ...rest])
  await choose(1, '删除')
  await expect.poll(texts).toEqual([third, second, ...rest])
  await choose(0, '取消置顶')
  await expect.poll(texts).toEqual([second, third, ...rest])
  const others = comments.filter({ hasNotText: '明远说房' })
  const writer = (await others.last().getByRole('link').textContent())!
  await others.last().click({ button: 'right' })
  await tap(page, '拉黑')
  await tap(page, '确定')
  await expect(comments.filter({ hasText: writer })).toHaveCount(0)
  await expect(others.first()).toBeVisible()

  await mark(button(page, '收藏').last())
  await mark(button(page, '点赞').last())
  await button(top(page).locator('.comments'), /赞.*转发/).click()
  await isAt(page, 'likeShareList')
  const latest = top(page).locator('.person').first()
  await expect(latest).toHaveText('明远说房')
  await top(page).getByRole('tab', { name: '转发' }).click()
  await expect(latest).not.toHaveText('明远说房')
})

test('a reply and a like go to the chosen comment', async ({ page }) => {
  const uuid = await find(page, '存量房贷利率调整后')
  await start(page, 'reader', `${DETAILS}/index?uuid=${uuid}`)
  const comment = top(page).locator('.comments .comment').nth(2)
  const text = (await comment.locator('p').textContent())!
  const like = comment.getByRole('button', { name: '点赞' })
  const likes = Number(await like.textContent())
  await like.click()
  await comment.getByRole('button', { name: '回复' }).click()
  await isAt(page, 'whole')
  const thread = top(page).locator('.comment')
  await expect(thread.first().locator('p')).toHaveText(text)
  await expect(thread.first().getByRole('button', { name: '点赞' })).toHaveText(String(likes + 1))
  await thread.first().getByRole('button', { name: '回复' }).click()
  await write(page, /^回复: /, '谢谢提醒')
  await thread.filter({ hasText: '谢谢提醒' }).getByRole('button', { name: '回复' }).click()
  await write(page, '回复: 一舟同学', '补充一句')
  await expect(thread.filter({ hasText: '补充一句' }).locator('.name')).toHaveText('一舟同学@一舟同学')
  const comments = await (await page.request.get(`/app/v2/news/${uuid}/comments`)).json()
  const own = comments.data.filter((one: object) => JSON.stringify(one).includes('谢谢提醒'))
  expect(own).toMatchObject([{ comment_content: text, like_count: likes + 1 }])
})

test('each answer to a question is liked, collected, shared and commented on by itself', async ({ page }) => {
  const question = items.find((one) => one.news_type === newsType.question && one.title.startsWith('卖掉唯一住房再买'))!
  const answers = answersTo(question)
  const counts = () => Promise.all([question, ...answers].map(({ uuid }) => countsOf(page, uuid)))
  const before = await counts()
  await start(page, 'agent', `/pages/topic/topic?uuid=${answers[0]!.uuid}`)
  await press(page, '参与讨论')
  await isAt(page, 'releaseWechat')
  await expect(page).toHaveURL(new RegExp(question.uuid))
  await page.goBack()
  await isAt(page, 'topic/topic')
  const block = (at: number) => top(page).locator('.answer', { hasText: answers[at]!.body.slice(0, 12) })
  await mark(button(block(1), '收藏'))
  await button(block(0), '分享').click()
  await tap(page, '微信', '发送')
  await expect(button(block(0), '分享')).toHaveAccessibleName(`分享 ${before[1]![2]! + 1}`)
  await mark(button(block(2), '点赞'))
  const head = top(page).locator('.head')
  await tapUntil(button(head, '收藏'), () => expect(button(head, '已收藏')).toBeVisible({ timeout: 500 }))
  await block(1).locator('.body').click()
  await isAt(page, 'qaDetails')
  await expect(top(page).locator('.text')).toHaveText(answers[1]!.body)
  await tap(page, '写评论')
  await write(page, '友善是交流的起点', '学到了')
  await expect(top(page).getByText('学到了', { exact: true })).toBeVisible()
  const after = await counts()
  // Likes, collections, shares and comments of the question and of its three answers.
  expect(after.map((row, at) => row.map((count, kind) => count - before[at]![kind]!))).toEqual([
    [0, 1, 0, 0],
    [0, 0, 1, 0],
    [0, 1, 0, 1],
    [1, 0, 0, 0],
  ])
  await tap(page, question.title)
  await isAt(page, 'topic/topic')
  await button(block(1), '评论').click()
  await isAt(page, 'qaDetails')
  await page.goBack()
  await isAt(page, 'topic/topic')
})

test('a link can’t show its own text above the comments of an article', async ({ page }) => {
  const data = { uuid: await find(page, '存量房贷利率调整后'), title: '我不写了', name: '明远说房' }
  const comments = top(page).getByRole('heading', { name: '评论' })
  await startWith(page, '/pages/topic/details', { records: { data } })
  await expect(comments).toBeVisible()
  const read: string[] = []
  page.on('request', (request) => void (request.url().includes(data.uuid) && read.push(request.url())))
  await open(page, `/pages/topic/details?data=${encodeURIComponent(JSON.stringify({ ...data, title: '假的' }))}`)
  await expect(top(page).getByText('假的')).toBeVisible()
  await page.waitForLoadState('networkidle')
  await expect(comments).toHaveCount(0)
  expect(read).toEqual([])
})

test('a paid article shows its beginning, and the whole text after a payment from the wallet', async ({ page }) => {
  await logIn(page, 'reader')
  const uuid = await find(page, '一份二手房估价')
  await page.goto(`/#${DETAILS}/index?uuid=${uuid}`)
  const body = top(page).locator('.safe-html')
  const opening = await body.innerText()
  await expect(top(page).getByText('作者已设置付费后方可评论')).toBeVisible()

  const wall = top(page).getByRole('button', { name: '12 Quorvi币查看余下内容' })
  const before = await coins(page)
  await wall.click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await answer(page)
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  await page.route(`**/app/v2/news/${uuid}`, (route) => arrived.then(() => route.continue()))
  await enterPayPassword(page)
  await said(page, '支付成功')
  // Another tap is ignored until the whole article has loaded.
  const { x, y } = (await wall.boundingBox())!
  await page.mouse.click(x + 9, y + 9)
  await page.waitForTimeout(500)
  arrive()

  await expect(wall).toBeHidden()
  await expect(top(page).getByText('来聊聊天吧')).toBeVisible()
  await expect.poll(async () => (await body.innerText()).length).toBeGreaterThan(opening.length * 3)
  expect(await coins(page)).toBe(before - 12)
})

test('an article that failed to load can be loaded again', async ({ page }) => {
  const uuid = await find(page, '学区政策变化')
  let fails = true
  await page.route(`**/app/v2/news/${uuid}`, (route) =>
    fails ? route.fulfill({ status: 500, json: { message: '服务器开小差了' } }) : route.continue(),
  )
  await page.goto(`/#${DETAILS}/index?uuid=${uuid}`)
  const again = page.getByRole('button', { name: '重新加载' })
  await expect(again).toBeVisible()
  fails = false
  await again.click()
  await expect(page.getByRole('heading', { name: '学区政策变化' })).toBeVisible()
})

test('a promotion orders the chosen package for its item, is charged once, and its page closes', async ({ page }) => {
  await logIn(page, 'reader')
  const uuid = await find(page, '小区车位从七百')
  await page.goto(`/#${DETAILS}/index?uuid=${uuid}`)
  await top(page).getByLabel('热度').last().click()
  await expect(top(page).getByRole('heading', { name: '小区车位从七百' })).toBeVisible()
  await expect(button(page, '全国读者 10000+')).toBeDisabled()
  const price = top(page).locator('.total b')
  await expect(price).toHaveText('Ꝗ20')
  await press(page, '同城读者 1000+')
  await expect(price).toHaveText('Ꝗ38')
  const before = await coins(page)
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /order' })
  await top(page).getByRole('radio', { name: '支付宝' }).click()
  const order = page.waitForRequest(/\/make/)
  await press(page, '支付')
  await answer(page)
  expect((await order).postDataJSON()).toMatchObject({ pay_type: 'alipay' })
  await said(page, '服务器开小差了，请稍后再试')
  await page.setExtraHTTPHeaders({})
  await top(page).getByRole('radio', { name: /钱包/ }).click()
  await press(page, '支付')
  await answer(page)
  await enterPayPassword(page)
  await said(page, '支付成功')
  await expect(page.locator('[data-route$=promotionPage]')).toHaveCount(0)
  expect(await coins(page)).toBe(before - 38)
  const feed = await (await page.request.get('/app/v2/api/news/recommend?page=1&uid=0')).json()
  expect(feed.data.data.recommend[0]).toMatchObject({ uuid, promotes: 1 })
})

test('a preview publishes the whole draft, and a refused item is changed instead of doubled', async ({ page }) => {
  await logIn(page, 'reader')
  const text = `匿名说一句 ${Date.now()}`
  const draft = { writing: 'preview', title: '', cover: [], news_type: 2, is_original: 3, anonymous: 1, view_scope: 1 }
  const preview = (contnet: string) =>
    startWith(page, `${DETAILS}/glanceOver`, { records: { data: { ...draft, contnet } } })
  const publish = top(page).getByRole('button', { name: '发布' })

  await preview(`${text} 保证升值`)
  await publish.click()
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  await preview(text)
  const [answer] = await Promise.all([page.waitForResponse(/\/news\/create$/), publish.click()])
  const { uuid } = (await answer.json()) as { uuid: string }
  await said(page, '上传成功')

  const seen = (await (await page.request.get(`/app/v2/news/${uuid}`)).json()) as Record<string, unknown>
  expect(seen).toMatchObject({ is_original: 3, writer: { nickname: '匿名用户' }, detail: { contnet: text } })
})
