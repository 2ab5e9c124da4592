import type { Page } from '@playwright/test'
import { enterPayPassword, expect, logIn, pauseTaps, test, top } from './app'
import { coins, countsOf, isAt, mark, said, tap, toast } from './taps'
import { control, drag, seekTo, shownVideo, stateOf, swipe, videoCalled } from './videoFeed'

const FEED = 'pages/video/listLook/index/index'
const SWIPE = 'pages/video/css3/index'
const WALL = '8Quorvi币观看完整视频'

async function watch(page: Page, title: string, path = FEED) {
  const { uuid } = await videoCalled(page, title)
  await page.goto(`/#/${path}?id=${uuid}`)
  await expect.poll(async () => (await stateOf(page)).currentTime).toBeGreaterThan(0)
  return uuid
}
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const rewarders = async (page: Page, uuid: string) =>
  ((await (await page.request.get(`/app/v2/news/${uuid}/reward/list?limit=all`)).json()) as { data: { count: number } })
    .data.count

test('only one video plays at a time, and the next one starts by itself, but not after a swipe back', async ({
  page,
}) => {
  await watch(page, '三分钟走完')
  await seekTo(page, 0.95)
  await expect(shownVideo(page)).toContainText('改造前后对比')
  await swipe(page)
  await swipe(page, -1)
  const players = () =>
    page.locator('video').evaluateAll((all: HTMLVideoElement[]) => all.map(({ paused, muted }) => !paused || !muted))
  await expect.poll(players).toEqual([false, true, false])

  await seekTo(page, 0.95)
  await expect.poll(async () => (await stateOf(page)).currentTime).toBeLessThan(6)
  await expect(shownVideo(page)).toContainText('改造前后对比')
})

for (const path of [FEED, SWIPE])
  test(`${path}: a paid video stops after its preview, and plays completely only for its buyer`, async ({
    page,
    anotherPhone,
  }) => {
    await logIn(page, 'reader')
    await watch(page, '乒乓球滚', path)
    const before = await coins(page)
    await control(page, '评论').tap()
    await expect(page.getByText('作者已设置付费后方可评论')).toBeVisible()
    await page.goBack()
    await button(page, '更多').tap()
    await expect(button(page, '举报')).toBeVisible()
    await expect(button(page, '保存我的下载')).toHaveCount(0)
    await button(page, '取消').tap()
    await expect(page.locator('.van-overlay:visible')).toHaveCount(0)

    await seekTo(page, 0.9)
    await expect(page.getByText(WALL)).toBeVisible()
    await button(page, '确定').tap()
    // The payment sheet must still be open after the user has gone back from the pay password.
    for (const goesOn of [false, true]) {
      await button(page, '确认支付').tap()
      await button(page, '确定').tap()
      await expect(top(page)).toHaveAttribute('data-route', /payPassword/)
      await (goesOn ? enterPayPassword(page) : page.goBack())
    }
    await expect(top(page)).toHaveAttribute('data-route', path)
    await expect.poll(async () => (await stateOf(page)).duration).toBeGreaterThan(20)
    expect(await coins(page)).toBe(before - 8)
    // If the video had started again from the beginning, it couldn't be this far yet.
    await expect.poll(async () => (await stateOf(page)).currentTime, { timeout: 8000 }).toBeGreaterThan(10)
    await expect.poll(async () => (await stateOf(page)).currentTime).toBeGreaterThan(12.5)
    if (path === FEED) {
      await control(page, '付费详情').tap()
      await expect(top(page)).toContainText('13人认可')
      await page.goBack()
      await isAt(page, path)
    }
    await button(page, '更多').tap()
    await button(page, '保存我的下载').tap()
    await said(page, /^下载成功/)
    await button(page, '确定').tap()
    await button(page, '取消').tap()
    await expect(page.locator('.van-overlay:visible')).toHaveCount(0)
    await control(page, '评论').tap()
    await expect(page.locator('.comment-sheet').getByText('友善是交流的起点')).toBeVisible()

    const agent = await anotherPhone()
    await logIn(agent, 'agent')
    await watch(agent, '乒乓球滚', path)
    await seekTo(agent, 0.9)
    await expect(agent.getByText(WALL)).toBeVisible()
    await button(agent, '取消').tap()
    await seekTo(agent, 0.05)
    await expect.poll(async () => (await stateOf(agent)).currentTime).toBeLessThan(5)
    await expect.poll(async () => (await stateOf(agent)).currentTime).toBeGreaterThan(5)
  })

test('a video that was interrupted by a lost connection continues after a tap', async ({ page }) => {
  const files = '**/oss/seed/clip-home.mp4'
  const player = page.locator('video')
  await page.route(files, (route) => route.abort())
  await page.goto('/#/pages/redact/article/viewVideo?src=/oss/seed/clip-home.mp4')
  const again = page.getByText('视频无法播放，点击重试')
  await expect(again).toBeVisible()
  await page.unroute(files)
  await again.tap()
  await expect.poll(() => player.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  await expect(again).toBeHidden()
})

test('a reward goes to the author of the current video, not of the first one', async ({ page }) => {
  await logIn(page, 'reader')
  const first = await watch(page, '三分钟走完')
  await swipe(page)
  await control(page, '赞赏').tap()
  await button(page, '确认支付').tap()
  await button(page, '确定').tap()
  await button(page, '支付成功').tap()
  await expect(toast(page, '支付成功')).toBeAttached()
  await expect(shownVideo(page)).toContainText('改造前后对比')
  expect(await rewarders(page, (await videoCalled(page, '改造前后')).uuid)).toBe(1)
  expect(await rewarders(page, first)).toBe(0)
})

test('the reward page accepts up to 1000, and closes after the payment', async ({ page }) => {
  await logIn(page, 'reader')
  const uuid = await watch(page, '三分钟走完')
  await page.goto(`/#/pages/video/subnvue/reward?id=${uuid}`)
  await button(page, '其他数量').tap()
  await page.getByPlaceholder('可填写1-1000').fill('0')
  await button(page, '确认').tap()
  await said(page, '金额不能为空')
  await page.getByPlaceholder('可填写1-1000').fill('1500')
  await button(page, '确认').tap()
  await page.getByRole('radio', { name: '支付宝' }).tap()
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /order' })
  await button(page, '确认支付').tap()
  await said(page, '服务器开小差了，请稍后再试')
  await page.setExtraHTTPHeaders({})
  const order = page.waitForRequest(/\/make/)
  await button(page, '确认支付').tap()
  expect((await order).postDataJSON()).toMatchObject({ price: '1000', pay_type: 'alipay' })
  await button(page, '支付成功').tap()
  await expect(top(page)).not.toHaveAttribute('data-route', /reward/)
  expect(await rewarders(page, uuid)).toBe(1)
})

test('a comment keeps its text until it is sent, counts, and can be deleted only by its author', async ({
  page,
  anotherPhone,
}) => {
  await logIn(page, 'reader')
  await watch(page, '三分钟走完')
  const count = Number(await control(page, '评论').innerText())
  await control(page, '评论').tap()
  await button(page, '展开剩余2条回复').tap()
  await page.getByText('请问顶上几层夏天热不热？').tap()
  await page.getByPlaceholder(/^回复：/).fill('顶层我也想问')
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail' })
  await button(page, '发送').tap()
  await said(page, '回复失败，请重试')
  await page.setExtraHTTPHeaders({})
  await pauseTaps(page)
  await button(page, '发送').tap()
  await expect(page.getByText(`${count + 1}条评论`)).toBeVisible()
  await expect(control(page, '评论')).toHaveText(String(count + 1))

  const agent = await anotherPhone()
  await logIn(agent, 'agent')
  await watch(agent, '三分钟走完')
  await control(agent, '评论').tap()
  for (const [phone, own] of [
    [agent, 0],
    [page, 1],
  ] as const) {
    await button(phone, '展开剩余3条回复').tap()
    const row = phone.locator('.comment', { hasText: '顶层我也想问' })
    await expect(row).toBeVisible()
    await expect(row.getByText('删除')).toHaveCount(own)
  }
  const own = page.locator('.comment', { hasText: '顶层我也想问' })
  const remove = async () => {
    await own.getByText('删除').tap()
    await button(page, '确定').tap()
  }
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /news/comment' })
  await own.getByRole('button', { name: '点赞' }).tap()
  await said(page, '操作失败')
  await expect(own.getByRole('button', { name: '点赞 0' })).toHaveAttribute('aria-pressed', 'false')
  await remove()
  await said(page, '删除失败')
  await expect(page.getByText(`${count + 1}条评论`)).toBeVisible()
  await page.setExtraHTTPHeaders({})
  await remove()
  await expect(page.getByText(`${count}条评论`)).toBeVisible()
  await expect(own).toHaveCount(0)
})

test('an undone like stays undone when an older answer with the video arrives', async ({ page }) => {
  await logIn(page, 'reader')
  const uuid = await watch(page, '三分钟走完')
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route(new RegExp(`/news/${uuid}$`), async (route) => {
    const response = await route.fetch()
    await released
    await route.fulfill({ response })
  })
  await control(page, '评论').tap()
  await page.getByText('友善是交流的起点').last().tap()
  const reading = page.waitForRequest(new RegExp(`/news/${uuid}$`))
  await page.getByPlaceholder('友善是交流的起点').fill('拍得真好')
  await button(page, '发送').tap()
  await reading
  await expect(page.locator('textarea')).toBeHidden()
  await page.goBack()
  await expect(page.locator('.van-overlay:visible')).toHaveCount(0)
  const like = control(page, '点赞')
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  const unliked = page.waitForResponse(/\/dislike\/|\/unlike\//)
  await like.tap()
  await unliked
  const count = Number(await control(page, '评论').innerText())
  release()
  await expect(control(page, '评论')).toHaveText(String(count + 1))
  await expect(like).toHaveAttribute('aria-pressed', 'false')
})

test('the controls act on the current video only, and its texts lead to what they name', async ({ page }) => {
  await logIn(page, 'reader')
  const [first, second] = [await watch(page, '三分钟走完'), (await videoCalled(page, '改造前后')).uuid]
  const counts = async () => [await countsOf(page, first), await countsOf(page, second)]
  const [untouched, [likes, collections, ...rest]] = (await counts()) as [number[], [number, number, ...number[]]]
  await swipe(page)
  await mark(control(page, '点赞'))
  await mark(control(page, '收藏'))
  await expect.poll(counts).toEqual([untouched, [likes + 1, collections + 1, ...rest]])
  await control(page, '作者主页').tap()
  await expect(top(page)).toContainText('小户型爱好者')

  await watch(page, '两千五的一居室')
  const texts = shownVideo(page).locator('.texts')
  for (const [link, name] of [
    [texts.getByText('#买房&租房#'), '两千五的一居室'],
    [texts.getByText('@林晓雯'), '安居置业湖滨店'],
    [texts.getByText('查看合集'), '两千八的单身公寓'],
    [control(page, '热度'), '推荐给更多潜在兴趣用户'],
  ] as const) {
    await expect(shownVideo(page)).toBeInViewport({ ratio: 0.99 })
    await link.tap()
    await expect(top(page)).toContainText(name)
    await page.goBack()
    await isAt(page, FEED)
  }
  // The page with earlier rewards opens first, and then the payment by itself.
  await expect(shownVideo(page)).toBeInViewport({ ratio: 0.99 })
  await control(page, '赞赏').tap()
  await isAt(page, 'video/reward')
  await expect(top(page)).toContainText('赞赏租客之家')
})

test('a reply goes to the chosen comment, and a share counts for its video', async ({ page }) => {
  await logIn(page, 'reader')
  const uuid = await watch(page, '三分钟走完', SWIPE)
  const [likes, collections, shares, comments] = await countsOf(page, uuid)
  await control(page, '评论').tap()
  await button(page, '回复5条').tap()
  const replies = page.locator('.replies .comment')
  const asked = replies.filter({ hasText: '请问顶上几层夏天热不热？' })
  const asker = (await asked.locator('.name').textContent())!
  await asked.getByRole('button', { name: '回复' }).tap()
  await page.locator('textarea').fill('顶层我也想问')
  await button(page, '发布').tap()
  await expect(replies.filter({ hasText: '顶层我也想问' }).locator('.name')).toHaveText(
    `一舟同学@${asker.split('@')[0]}`,
  )
  await expect(page.locator('textarea')).toBeHidden()
  const back = page.locator('.comment-sheet').getByRole('button', { name: '返回' })
  await back.tap()
  await expect(replies).toHaveCount(0)
  await pauseTaps(page)
  await back.tap()
  await expect(page.locator('.van-overlay:visible')).toHaveCount(0)
  await control(page, '分享').tap()
  await tap(page, '微信', '发送')
  await expect(control(page, '分享')).toHaveText(String(shares! + 1))
  expect(await countsOf(page, uuid)).toEqual([likes, collections, shares! + 1, comments! + 1])
})

test('a short slow drag springs back, and a long one opens the next video', async ({ page }) => {
  await watch(page, '两千五的一居室', SWIPE)
  await expect(async () => {
    await shownVideo(page).locator('.surface').tap()
    await expect(control(page, '播放')).toBeVisible({ timeout: 1000 })
  }).toPass()
  await drag(page, [150, 450], [150, 300], 400)
  await expect(control(page, '暂停')).toBeVisible()
  await expect(shownVideo(page)).toContainText('两千五的一居室')
  await drag(page, [150, 450], [150, 200], 400)
  await expect(shownVideo(page)).toContainText('三分钟走完')
})

test('following the author enables comments that are for followers only', async ({ page }) => {
  await logIn(page, 'reader')
  await watch(page, '定金和订金')
  await control(page, '评论').tap()
  await expect(page.getByText('已设置仅粉丝可评论')).toBeVisible()
  await page.goBack()
  // Waits until nothing covers the button. Otherwise Playwright would scroll, and so move on to the next video.
  await expect(page.locator('.van-overlay:visible')).toHaveCount(0)
  await control(page, '关注').tap()
  await said(page, '关注成功')
  await control(page, '评论').tap()
  await expect(page.locator('.comment-sheet').getByText('友善是交流的起点')).toBeVisible()
})

test('on an iPhone one tap turns on the sound of all further videos', async ({ page }) => {
  // Browsers on an iPhone play a video with sound only if a tap has started it. This script imitates that.
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    const started = new WeakSet()
    let tapping = false
    const tap = () => {
      tapping = true
      setTimeout(() => (tapping = false))
    }
    window.addEventListener('click', tap, { capture: true })
    HTMLMediaElement.prototype.play = function () {
      if (tapping) started.add(this)
      if (this.muted || started.has(this)) return play.call(this)
      return Promise.reject(new DOMException('', 'NotAllowedError'))
    }
  })
  await watch(page, '三分钟走完')
  expect(await stateOf(page)).toMatchObject({ muted: true, paused: false })
  await shownVideo(page).click({ position: { x: 150, y: 300 } })
  for (let videos = 0; videos < 5; videos++) {
    await expect.poll(() => stateOf(page)).toMatchObject({ muted: false, paused: false })
    await swipe(page)
  }
})
