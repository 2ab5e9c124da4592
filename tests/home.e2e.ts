import { items } from '../server/data/news'
import '../server/samples/newsSamples'
import { expect, logIn, open, test, top } from './app'
import { backTo, button, countsOf, isAt, mark, press, said, start, tab, tap, toast, turn } from './taps'
import { shownVideo } from './videoFeed'

const HOME = '/#/pages/home/homePage/index'

test('a guest passes the splash page, scrolls through the feeds, and returns to the same place', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: '跳过' }).click()
  const rows = top(page).locator('.paged-row')
  await expect(rows.nth(5)).toBeAttached()
  const before = await rows.count()
  const feed = top(page).locator('.feed-panel').first()
  await feed.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await expect.poll(() => rows.count()).toBeGreaterThan(before)

  const firstSeen = () =>
    feed.evaluate((element) => {
      const { top } = element.getBoundingClientRect()
      const seen = [...element.querySelectorAll('.paged-row')].find(
        (row) => row.getBoundingClientRect().bottom > top + 1,
      )
      return seen?.textContent
    })
  // The end of the list still moves while further rows arrive.
  await rows.nth(5).evaluate((row) => row.scrollIntoView())
  const place = await firstSeen()
  for (const title of ['视频', '热点', '深度', '问道']) {
    await page.getByRole('tab', { name: title }).click()
    await expect(page.locator('.page:not([inert]) div:not([inert]) > * article').first()).toBeVisible()
  }
  await page.getByRole('button', { name: '圈子', exact: true }).click()
  await expect(page.getByRole('tab', { name: '我的圈子' })).toBeVisible()
  await page.getByRole('button', { name: '首页', exact: true }).click()
  await page.getByRole('tab', { name: '推荐' }).click()
  await expect.poll(firstSeen).toBe(place)

  await page.getByRole('button', { name: '我的', exact: true }).click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/login/phone')
})

test('nothing moves while the first feed loads and is read', async ({ page }) => {
  await page.addInitScript(() => {
    Object.assign(window, { moved: 0 })
    new PerformanceObserver((list) => {
      for (const shift of list.getEntries())
        (window as { moved?: number }).moved! += (shift as { value?: number }).value!
    }).observe({ type: 'layout-shift', buffered: true })
  })
  await page.goto(HOME)
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
  const feed = top(page).locator('.feed-panel').first()
  for (let screen = 1; screen < 6; screen++) {
    await feed.evaluate((element) => element.scrollBy(0, element.clientHeight))
    await page.waitForTimeout(200)
  }
  expect(await page.evaluate('moved')).toBeLessThan(0.05)
})

test('a poll that comes without its id opens its item, where readers can vote', async ({ page }) => {
  await page.route('**/article_news?*', async (route) => {
    const body = await (await route.fetch()).text()
    await route.fulfill({ body: body.replaceAll('"vote_info"', '"-"') })
  })
  await start(page, 'reader')
  await tap(page, '深度', '通勤时间')
  await isAt(page, 'informationDetails/index')
  await tap(page, '通勤时间')
  await said(page, '投票成功')
})

test('a reader’s like and share are still there after a reload', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(HOME)
  const card = top(page).locator('article', { hasText: '看房记得挑个傍晚' })
  const [like, share] = [button(card, '点赞'), button(card, '分享')]
  const count = Number(await like.textContent())
  const shares = Number(await share.textContent())
  await button(card, '关注').click()
  await expect(button(card, '已关注')).toBeVisible()
  await like.click()
  await expect(like).toHaveText(String(count + 1))
  await said(page, '点赞成功')
  await share.click()
  await tap(page, '微信', '发送')
  await expect(share).toHaveText(String(shares + 1))
  await page.reload()
  await expect(like).toHaveText(String(count + 1))
  await expect(share).toHaveText(String(shares + 1))
})

test('each card of the feed opens its own page', async ({ page }) => {
  await start(page, 'reader')
  for (const [text, opened, name = text] of [
    ['学区政策变化后的三个价格信号', 'informationDetails/index'],
    ['二手房挂牌量回落之后', 'informationDetails/index'],
    ['看房记得挑个傍晚再去一次', 'informationDetails/index'],
    ['老小区加装电梯之后', 'circle/details'],
    ['联排别墅 前后带花园', 'roomDetail/index'],
    ['房东临时加价十万', 'topic/topic'],
    ['合同里最容易漏掉的一行字', 'listLook/index/index'],
    ['改造前后对比', 'listLook/index/index'],
    ['澜悦湾', 'houseDetail/index'],
    ['姚静怡', 'ownHomepage', '先问清楚划片再付定金'],
  ] as const) {
    await top(page).locator('.feed-panel').getByText(text).first().click()
    await isAt(page, opened)
    await expect(top(page).getByText(name).first()).toBeAttached()
    await backTo(page, 'homePage/index')
  }
  await press(page, '查看更多')
  await expect(tab(page, '视频')).toHaveAttribute('aria-selected', 'true')
  const tile = top(page).locator('.waterfall h2').nth(2)
  const title = (await tile.textContent())!
  await tile.click()
  await expect(shownVideo(page)).toContainText(title)
})

test('a card is collected, shared, voted on and closed by itself', async ({ page }) => {
  const beginnings = [
    '第七次搬家',
    '校门口的梧桐',
    '设计师们吵起来了',
    '下夜班，豆浆铺',
    '客户问：“律师',
    '租客开店十周年',
  ]
  const posts = beginnings.map((text) => items.find(({ title, body }) => (title || body).startsWith(text))!)
  const counts = () => Promise.all(posts.map(({ uuid }) => countsOf(page, uuid)))
  const before = await counts()
  await start(page, 'reader')
  await tab(page, '热点').click()
  const card = (at: number) => top(page).locator('article:not([inert] *)', { hasText: beginnings[at] })
  await mark(button(card(1), '收藏'))
  await button(card(1), '分享').click()
  await tap(page, '微信')
  const link = page.getByRole('dialog', { name: '模拟分享' }).locator('.link')
  await expect(link).toContainText(`informationDetails/index?uuid=${posts[1]!.uuid}`)
  await tap(page, '发送')
  await expect(button(card(1), '分享')).toHaveAccessibleName(`分享 ${before[1]![2]! + 1}`)
  await mark(button(card(3), '点赞'))
  const options = card(2).locator('.vote button')
  await expect(options.nth(1)).toHaveAttribute('aria-pressed', 'true')
  await options.nth(0).click()
  await tap(page, '更改投票')
  await said(page, '投票成功')
  await expect(options.nth(0)).toHaveAttribute('aria-pressed', 'true')
  const after = await counts()
  // Likes, collections, shares and comments.
  expect(after.map((row, at) => row.map((count, kind) => count - before[at]![kind]!))).toEqual([
    [0, 0, 0, 0],
    [0, 1, 1, 0],
    [0, 0, 0, 0],
    [1, 0, 0, 0],
    [0, 0, 0, 0],
    [0, 0, 0, 0],
  ])

  for (const [at, ...choices] of [
    [0, '不感兴趣'],
    [4, '举报', '内容低质'],
    [5, '拉黑作者', '确定'],
  ] as const) {
    // Playwright would scroll to a covered button, and so move on to the next feed.
    await expect(page.locator('.platform-note.mask')).toHaveCount(0)
    await button(card(at), /^不感兴趣/).click()
    await tap(page, ...choices)
    await expect(card(at)).toHaveCount(0)
  }
  await page.reload()
  await expect(options.nth(0)).toHaveAttribute('aria-pressed', 'true')
  await expect(card(1)).toHaveCount(1)
  for (const at of [0, 4, 5]) await expect(card(at)).toHaveCount(0)
  await open(page, '/pages/mi/collection/index')
  await tab(page, '举报').click()
  await expect(top(page).locator('.paged-row')).toContainText(['内容低质'])
})

test('the property pages open for the chosen city', async ({ page }) => {
  await page.goto(HOME)
  await tab(page, '问道').click()
  await press(page, '厦门站')
  await turn(page, '福州')
  for (const [link, opened] of Object.entries({
    找房: 'findHouse',
    新房: 'newHouse',
    二手: 'secondHouse',
    租赁: 'thirdHouse',
    商办: 'fourHouse',
  })) {
    await press(page, link)
    await isAt(page, opened)
    await top(page).locator('.filter .title').getByText('全部').click()
    await expect(top(page).getByText('鼓楼区')).toBeVisible()
    await expect(top(page).getByText('思明区')).toHaveCount(0)
    await backTo(page, 'homePage/index')
  }
})

test('the menus of the home page open their pages', async ({ page }) => {
  await start(page, 'reader')
  await press(page, '菜单')
  for (const [entry, opened] of [
    ['浏览收藏', 'collection/index'],
    ['我的下载', 'myDownload2'],
    ['vud', 'shop'],
    ['我的钱包', 'payPassword/index'],
  ] as const) {
    await press(page, entry)
    await isAt(page, opened)
    await backTo(page, 'homePage/index')
  }
  await press(page, '消息中心')
  await expect(button(page, '消息')).toHaveAttribute('aria-current', 'page')
  for (const [entry, opened] of [
    ['发资讯', 'redact/send'],
    ['发圈文', 'edit/editCon'],
  ] as const) {
    await press(page, '发 布', entry)
    await isAt(page, opened)
    await page.goBack()
  }
  await press(page, '发 布', '发房源')
  await tap(page, '商铺', '出租')
  await isAt(page, 'basicInformation')
  await expect(top(page)).toContainText(/租价.*业态/)
})

test('a feed that failed to load can be loaded again', async ({ page }) => {
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /api/news/recommend' })
  await page.goto(HOME)
  const again = page.getByRole('button', { name: '重新加载' })
  await expect(again).toBeVisible()
  await page.setExtraHTTPHeaders({})
  await again.click()
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
})

test('a feed that was opened offline loads once there is a connection', async ({ page, context }) => {
  // Keeps the app from preloading this code before the connection is cut.
  await page.route(/assets\/Videos-.*\.js/, (route) => route.abort())
  await page.goto(HOME)
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
  await context.setOffline(true)
  await page.getByRole('tab', { name: '视频' }).tap()
  await page.waitForTimeout(500)
  await context.setOffline(false)
  await page.unrouteAll()
  await expect(page.locator('.waterfall article').first()).toBeVisible()
})

test('a tap on 首页 scrolls to the top and refreshes', async ({ page }) => {
  await page.goto(HOME)
  const feed = top(page).locator('.feed-panel').first()
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
  await feed.evaluate((element) => element.scrollTo(0, 900))
  const refreshed = page.waitForRequest(/\/api\/news\/recommend/)
  await page.getByRole('button', { name: '首页', exact: true }).click()
  await refreshed
  await expect.poll(() => feed.evaluate((element) => element.scrollTop)).toBe(0)
  await expect(page.getByText('刷新中')).toBeHidden()
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
})

test('a swipe moves to the next feed, and a tap on a tab during the swipe wins', async ({ page, context }) => {
  await page.goto(HOME)
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
  const finger = await context.newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  async function swipe() {
    await touch('touchStart', { x: 300, y: 500 })
    for (let x = 280; x >= 80; x -= 20) await touch('touchMove', { x, y: 500 })
    await touch('touchEnd')
  }
  const tab = (name: string) => page.getByRole('tab', { name })
  await swipe()
  await expect(tab('视频')).toHaveAttribute('aria-selected', 'true')
  await expect(page.locator('.waterfall article').first()).toBeVisible()

  await swipe()
  await page.waitForTimeout(100)
  await tab('问道').tap()
  await page.waitForTimeout(600)
  await expect(tab('问道')).toHaveAttribute('aria-selected', 'true')
  await expect(page.getByRole('button', { name: '找房' })).toBeInViewport()
})

test('热点 shows its failures, keeps its rows after an empty refresh, and shows its end', async ({ page }) => {
  await page.goto(HOME)
  const disturb = (how: string) => page.setExtraHTTPHeaders({ 'x-disturb': `${how} /api/news/micro_news` })
  const feed = top(page).locator('.feed-panel:not([inert] *)')
  await disturb('fail')
  await top(page).getByText('热点', { exact: true }).first().click()
  await said(page, '服务器出错')

  await page.setExtraHTTPHeaders({})
  await feed.getByText('重新加载').click()
  await expect(feed.locator('.paged-row').first()).toBeVisible()
  await expect(feed.locator('[data-state]')).toHaveAttribute('data-state', 'shown')

  await disturb('empty')
  const refreshed = page.waitForResponse(/micro_news\?page=1$/)
  await top(page).getByText('首页', { exact: true }).click()
  await refreshed
  await expect(feed.locator('[data-state]')).toHaveAttribute('data-state', 'shown')

  await expect(async () => {
    await feed.evaluate((element) => element.scrollTo(0, element.scrollHeight))
    await expect(toast(page, '暂无更多')).toBeAttached({ timeout: 500 })
  }).toPass()
})

test("the browser's back on the home page leaves the home page's address", async ({ page }) => {
  await page.goto('/')
  await page.getByText('跳过').click()
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
  const moved = page.evaluate(
    () => new Promise((done) => addEventListener('popstate', () => history.state === 'held' && done(location.hash))),
  )
  await page.evaluate(() => history.back())
  expect(await moved).toBe('#/pages/home/homePage/index')
})

test('the answers in the first form show in the user’s profile', async ({ page }) => {
  await start(page, 'fresh')
  await button(page, '女性').click()
  await button(page, '25-34岁').click()
  // Waits until the step has slid in: Playwright scrolls to the buttons, which would stop the slide.
  await expect(page.getByText('选择兴趣3/3')).toBeInViewport({ ratio: 1 })
  const interests = ['二手房', '新房楼盘', '租房生活', '装修设计', '海边生活']
  for (const interest of interests) await button(page, interest).click()
  const finish = button(page, /进入Quorvi/)
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /user/edit' })
  await finish.click()
  await said(page, '服务器开小差了，请稍后再试')
  await expect(finish).toBeVisible()
  await page.setExtraHTTPHeaders({})
  await finish.click()
  await expect(page.getByText('选择兴趣')).toBeHidden()
  await open(page, '/pages/mi/homePage/mi')
  await expect(top(page).getByText('女', { exact: true })).toBeVisible()
  await expect(top(page)).toContainText(interests.join('、'))
})

test('the first form stays closed on a new home page, but not after a restart', async ({ page }) => {
  const skip = button(page, '跳过')
  await start(page, 'fresh')
  await skip.click()
  await expect(skip).toBeHidden()
  await open(page, '/pages/mi/homePage/setUp')
  await isAt(page, 'setUp')
  // The new home page sends this request once it has decided whether to show the form.
  const decided = page.waitForResponse(/\/review$/)
  await open(page, '/pages/home/homePage/index')
  await decided
  await expect(skip).toBeHidden()
  await page.reload()
  await expect(skip).toBeVisible()
})
