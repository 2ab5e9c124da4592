import { enterPayPassword, expect, goBack, logIn, open, phones, test, top } from './app'
import { beAwayForLong, field, isAt, press, said, start, tap, toast } from './taps'

test('the first visit restarts the app once, passes the splash page and opens the home page', async ({
  browser,
  baseURL,
}) => {
  const page = await (await browser.newContext()).newPage()
  let loads = 0
  page.on('request', (request) => request.isNavigationRequest() && loads++)
  await page.goto(baseURL!)
  await expect(page.locator('[data-route="pages/home/homePage/index"]')).toBeVisible({ timeout: 15_000 })
  expect(loads).toBe(2)
})

const lacking = {
  'Chromium 92': {
    'Array.prototype': 'findLast findLastIndex toReversed toSorted toSpliced with',
    'String.prototype': 'toWellFormed',
    'Element.prototype': 'role',
    'HTMLElement.prototype': 'inert',
    Object: 'hasOwn',
    URL: 'canParse',
    AbortSignal: 'timeout',
    globalThis: 'reportError structuredClone',
  },
  'Firefox 115': {
    'String.prototype': 'toWellFormed',
    'Element.prototype': 'role ariaBusy ariaHidden ariaInvalid ariaLabel ariaMultiLine',
  },
}
for (const [browser, functions] of Object.entries(lacking))
  test(`${browser} gets the functions that it lacks before the app starts`, async ({ page }) => {
    const deletions = Object.entries(functions).flatMap(([owner, names]) =>
      names.split(' ').map((name) => `delete ${owner}.${name}`),
    )
    await page.addInitScript(deletions.join('\n'))
    await start(page, 'reader')
    await top(page).locator('.card').getByRole('heading').first().click()
    await isAt(page, 'informationDetails/index')
    await expect(top(page).locator('article h1')).toBeVisible()
    await expect(top(page).getByRole('group', { name: '页面内容' })).toBeVisible()

    await open(page, '/pages/redact/send')
    await press(page, '微文', '更多', '链接')
    await field(page, '请输入链接').fill('https://item.jd.com/1.html')
    await press(page, '确定')
    await expect(top(page).getByText('京东链接')).toBeVisible()
  })

test('a user logs in with a phone number and an SMS code', { tag: '@plain' }, async ({ page }) => {
  await page.goto('/#/pages/login/phone')
  await page.getByPlaceholder('请输入手机号').fill('13912345678')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await said(page, '验证码发送成功')
  const code = page.getByPlaceholder('请输入验证码')
  await code.fill('123456')

  for (const [link, words] of [
    ['《Quorvi用户服务协议》、', '欢迎使用Quorvi'],
    ['《Quorvi隐私政策》', '我们只收集提供服务所必需的信息'],
  ] as const) {
    await tap(page, link)
    await expect(top(page).getByText(words).first()).toBeVisible()
    await goBack(page)
  }
  await page.getByRole('button', { name: '立即登录' }).click()
  await said(page, '请先同意下方服务条款')
  // While the SMS is on its way, the user accepts the terms. The error of the empty field must not move them away.
  await code.clear()
  await page.getByRole('checkbox').tap()
  await expect(page.getByRole('checkbox')).toBeChecked()
  await code.fill('654321')
  await page.getByRole('button', { name: '立即登录' }).click()
  await said(page, '验证码不正确')
  expect(await page.evaluate(() => localStorage.getItem('quorvi:user'))).toBeNull()
  await code.fill('123456')
  await page.getByRole('button', { name: '立即登录' }).click()

  await said(page, '登录成功')
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  const session = await page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!))
  expect(session).toMatchObject({ token_type: 'Bearer', userinfo: { phone: '13912345678' } })
})

test('the carrier’s login doesn’t cover a number that is being typed, and shows its progress', async ({ page }) => {
  await page.addInitScript(() => Object.assign(window, { quorviAnswers: { loginProviders: ['oneTap'] } }))
  let answer = () => {}
  await page.route('**/_platform/login/oneTap**', async (route) => {
    await new Promise<void>((go) => (answer = go))
    await route.fallback()
  })
  const number = top(page).getByPlaceholder('请输入手机号')
  const screen = page.getByRole('dialog', { name: '一键登录' })
  await page.goto('/#/pages/login/phone')
  await number.pressSequentially('138')
  const known = page.waitForResponse(/oneTap\/number/)
  answer()
  await known
  await number.pressSequentially('12345678', { delay: 100 })
  await tap(page, '获取验证码')
  await said(page, '验证码发送成功')

  await page.reload()
  await expect(number).toBeVisible()
  answer()
  await screen.getByRole('checkbox').click()
  await screen.getByRole('button', { name: '本机号码一键登录' }).click()
  await said(page, '登录中')
  answer()
  await isAt(page, 'pages/home/homePage/index')
})

test('an account of another app needs a phone number at its first login', async ({ anotherPhone }) => {
  for (const [kind, name, number] of [
    ['wechat', '微信', '13912345671'],
    ['qq', 'QQ', '13912345672'],
    ['alipay', '支付宝', '13912345673'],
  ] as const) {
    const page = await anotherPhone()
    const quorviAnswers = { loginProviders: [], [kind]: 'fresh' }
    await page.addInitScript((answers) => Object.assign(window, { quorviAnswers: answers }), quorviAnswers)
    await page.goto('/#/pages/login/phone')
    await page.getByRole('checkbox').click()
    await page.getByRole('button', { name }).click()
    await expect(page.getByRole('heading', { name: '绑定手机号' })).toBeVisible()
    await top(page).getByPlaceholder('请输入手机号').fill(number)
    await top(page).getByRole('button', { name: '获取验证码' }).click()
    await top(page).getByPlaceholder('请输入验证码').fill('123456')
    await top(page).getByRole('checkbox').click()
    await top(page).getByRole('button', { name: '绑定' }).click()
    await said(page, '登录成功')
    const { userinfo } = await page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!))
    expect([userinfo.phone, Boolean(userinfo[kind])]).toEqual([number, true])
  }
})

test('the system’s back goes through the pages, also after a reload, and can’t skip a required question', async ({
  page,
}) => {
  await logIn(page, 'young')
  await page.clock.install({ time: new Date('2026-05-05T21:50:00+08:00') })
  await page.goto('/#/pages/home/homePage/index')
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  await page.locator('body').click({ position: { x: 180, y: 2 } })
  await page.reload()
  await page.locator('body').click({ position: { x: 180, y: 2 } })
  await open(page, '/pages/mi/homePage/privacyDetails?type=隐私政策')
  await expect(top(page)).toHaveAttribute('data-route', 'pages/mi/homePage/privacyDetails')
  await page.waitForFunction(() => history.state === 'held')
  await page.goBack()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  // This leads forward only if going back has added no history entry.
  await page.goForward()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/mi/homePage/privacyDetails')
  await page.waitForFunction(() => history.state === 'held')
  await page.goBack()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')

  // The youth mode dialog opens only at a full hour. The app's timer may start after the first `fastForward`, so the
  // time is moved on again.
  const answer = page.getByRole('button', { name: '关闭青少年模式' })
  await expect(async () => {
    await page.clock.fastForward('15:00')
    await expect(answer).toBeVisible({ timeout: 1000 })
  }).toPass()
  await page.goBack()
  await answer.click()
  for (const step of ['支付密码设置说明', '请再次填写以确认']) {
    await expect(top(page).getByText(step)).toBeVisible()
    await enterPayPassword(page, '246813')
  }
  await said(page, '功能已关闭')
})

test('a guest gets the login page for pages that need an account, and can go back', async ({ page }) => {
  await page.goto('/#/pages/home/homePage/index')
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  for (const path of [
    '/pages/home/report/theme',
    '/pages/mi/Customer/customerDetails?id=81004',
    '/pages/mi/homePage/wallet/withdraw/index',
  ]) {
    await open(page, path)
    await said(page, '你当前没有登录请先登录！')
    await expect(top(page)).toHaveAttribute('data-route', 'pages/login/phone')
    await goBack(page)
    await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  }
})

test('a user whose session has ended can go back from the login and read on as a guest', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  await page.locator('nav').getByText('我的').click()
  await expect(top(page).getByText('我的钱包')).toBeVisible()
  const authorization = await page.evaluate(() => `Bearer ${JSON.parse(localStorage.getItem('quorvi:user')!).token}`)
  await page.request.post('/app/v2/user/auth/logout', { headers: { authorization } })
  await top(page).getByText('我的钱包').click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/login/phone')
  await goBack(page)
  await expect(top(page).getByText(/多地推行/)).toBeVisible()
})

test('a form keeps its input after an ended session and a long absence', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  await open(page, '/pages/home/report/index?uuid=1')
  const words = page.getByPlaceholder('请描述你遇到的问题')
  await words.fill('写了很久的说明')

  await beAwayForLong(page)
  await expect(words).toHaveValue('写了很久的说明')

  await page.evaluate(() => localStorage.setItem('quorvi:user', '""'))
  await open(page, '/pages/login/phone')
  await page.getByPlaceholder('请输入手机号').fill(phones.reader)
  await page.getByRole('button', { name: '获取验证码' }).click()
  await page.getByPlaceholder('请输入验证码').fill('123456')
  await page.getByRole('checkbox').click()
  await top(page).getByRole('button', { name: '立即登录' }).click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/report/index')
  await expect(words).toHaveValue('写了很久的说明')
})

test('a tab, a page and a picture whose files were lost appear once the line is good', async ({ page }) => {
  let isWeak = true
  await page.route('**/oss/**', (route) => (isWeak ? route.abort() : route.continue()))
  // Most browsers remember a failed import until the app is loaded anew. The tests' Chromium doesn't, so this set does.
  const failed = new Set<string>()
  await page.route(/assets\/(common|pageFiles)-.*\.js/, async (route) => {
    const request = route.request()
    const url = request.url()
    const preload = page.locator(`link[rel="preload"][href="${new URL(url).pathname}"]`)
    if (isWeak && request.resourceType() === 'script' && !(await preload.count())) failed.add(url)
    return isWeak || failed.has(url) ? route.abort() : route.continue()
  })
  await logIn(page, 'reader')
  const lost = page.waitForEvent('requestfailed', (request) => request.url().includes('/oss/'))
  await page.goto('/#/pages/home/homePage/index')
  const picture = page.locator(`.card img[src$="${new URL((await lost).url()).pathname}"]`).first()
  await page.getByRole('button', { name: '我的' }).click()
  await said(page, /^网络连接失败/)
  // The app also asks for `index.html`, and gets no answer at all.
  await page.route('/', () => {})
  await open(page, '/pages/mi/homePage/setUp')
  await expect(toast(page, /^页面加载失败/)).toBeAttached({ timeout: 30_000 })
  await page.unroute('/')
  isWeak = false
  await expect(page.getByRole('button', { name: '我的钱包' })).toBeVisible()
  await open(page, '/pages/mi/homePage/fontSize')
  await isAt(page, 'homePage/fontSize')
  await expect(picture).not.toHaveJSProperty('naturalWidth', 0)
  isWeak = true
  await page.reload()
  await said(page, /^页面加载失败/)
  isWeak = false
  await isAt(page, 'homePage/fontSize')
})

test('after an update, a tap that needs removed code offers to reload the app', async ({ page }) => {
  await logIn(page, 'reader')
  const news = await (await page.request.get('/app/v2/news/recommend/list?page=1')).json()
  const article = news.data.find((one: { news_type: number }) => one.news_type === 0)
  await page.goto(`/#/pages/home/informationDetails/index?uuid=${article.uuid}`)
  const reward = top(page).getByText('赞赏作者')
  await expect(reward).toBeVisible()
  await page.waitForLoadState('networkidle')
  await page.route('**/assets/*', (route) => route.fulfill({ status: 404 }))
  await page.route('/', (route) => route.fulfill({ body: '<script type="module" src="/assets/newer.js"></script>' }))
  const updated = page.getByRole('dialog', { name: '需要重新加载' })
  for (const target of [
    reward,
    top(page).locator('.q-html img, article img').first(),
    top(page)
      .getByRole('button', { name: /分享|更多/ })
      .first(),
  ]) {
    await target.click()
    await updated.getByRole('button', { name: '以后再说' }).click()
    await expect(page.getByText('网络连接失败')).toBeHidden()
  }
  // After the reload, the app opens the page that it couldn't open before.
  await open(page, '/pages/mi/homePage/setUp')
  await expect(updated).toBeVisible()
  await page.unrouteAll()
  await updated.getByRole('button', { name: '重新加载' }).click()
  await isAt(page, 'homePage/setUp')
  await goBack(page)
  await reward.click()
  await expect(page.getByText('选择赞赏金额')).toBeVisible()
})

test('a tap on the blank screen while a link is loading doesn’t make the back button leave the app', async ({
  page,
}) => {
  await logIn(page, 'reader')
  let go = () => {}
  const tapped = new Promise<void>((resolve) => (go = resolve))
  await page.route('**/assets/pageFiles*', (route) => tapped.then(() => route.continue()))
  await page.goto('/#/pages/mi/homePage/setUp')
  await expect(page.locator('main')).toBeAttached()
  await page.mouse.click(180, 400)
  go()
  await isAt(page, 'homePage/setUp')
  await page.goBack()
  await isAt(page, 'homePage/index')
  // Two quick taps on the back arrow close two pages.
  for (const route of ['homePage/setUp', 'homePage/fontSize']) {
    await open(page, `/pages/mi/${route}`)
    await isAt(page, route)
  }
  await expect(page.locator('.page[class*="slide"]')).toHaveCount(0)
  const arrow = (await top(page).getByRole('button', { name: '返回' }).boundingBox())!
  for (const pause of [100, 0]) {
    await page.touchscreen.tap(arrow.x + 20, arrow.y + 20)
    await page.waitForTimeout(pause)
  }
  await isAt(page, 'home/homePage/index')
})
