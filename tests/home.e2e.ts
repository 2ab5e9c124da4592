import { expect, logIn, open, test, top } from './app'
import { button, isAt, said, start, tap, toast } from './taps'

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

test('a reader’s like is still there after a reload', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(HOME)
  const like = top(page).locator('article', { hasText: '看房记得挑个傍晚' }).getByRole('button', { name: '点赞' })
  const count = Number(await like.textContent())
  await like.click()
  await expect(like).toHaveText(String(count + 1))
  await said(page, '点赞成功')
  await page.reload()
  await expect(like).toHaveText(String(count + 1))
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
  for (const interest of ['买房攻略', '二手房', '新房楼盘', '租房生活', '装修设计'])
    await button(page, interest).click()
  await button(page, /进入Quorvi/).click()
  await expect(page.getByText('选择兴趣')).toBeHidden()
  await open(page, '/pages/mi/homePage/mi')
  await expect(top(page).getByText('女', { exact: true })).toBeVisible()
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
