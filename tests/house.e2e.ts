import type { Page } from '@playwright/test'
import { rooms } from '../server/data/rooms'
import { expect, goBack, logIn, open, phones, test, top } from './app'
import { bubble, hideBanners } from './chat'
import { agentsRow } from './entry'
import { backTo, button, dialled, followCopiedLink, hold, isAt, press, refused, said, start, tab } from './taps'

const NAME = '湖滨里 南北通透 满五唯一'
const home = rooms.find(({ name }) => name === NAME)!
const LISTING = `/pages/houseDetail/roomDetail/index?id=${home.uuid}`
const city = (name: string) => `/#/pages/home/eightPage/${name}?city=350200&cityName=厦门市`

const cards = (page: Page) => top(page).locator('article.card')
async function choose(page: Page, menu: number, option: string) {
  await top(page).locator('.filter .title').nth(menu).click()
  await top(page).locator('.filter .entry').getByText(option, { exact: true }).click()
}

test('a list that fails to load shows one message and a retry button', async ({ page }) => {
  await start(page, 'reader')
  await expect(top(page)).toBeVisible()
  await page.route('**/app/v2/**', (route) => route.fulfill({ status: 500, json: {} }))
  await open(page, '/pages/home/eightPage/secondHouse')
  await expect(button(page, '重新加载')).toBeVisible()
  expect(await page.getByText('服务暂不可用，请稍后再试').count()).toBe(1)
  await page.unroute('**/app/v2/**')
  await press(page, '重新加载')
  await expect(top(page)).toContainText('湖滨里 南北通透 满五唯一')
})

test('a guest filters a city’s homes, and logs in to open one', async ({ page }) => {
  await page.goto(city('secondHouse'))
  await choose(page, 0, '思明区')
  await choose(page, 1, '500-600万')
  await choose(page, 4, '总价由低到高')
  await expect(top(page).getByText('实在没有了')).toBeVisible()
  const prices = (await cards(page).locator('.q-price').allTextContents()).map((text) => Number.parseFloat(text))
  expect(prices).toEqual(prices.toSorted((a, b) => a - b))
  expect(prices.filter((price) => price < 500 || price >= 600)).toEqual([])
  await expect(cards(page).filter({ hasNotText: '思明区' })).toHaveCount(0)
  await top(page).getByText(NAME).click()
  await isAt(page, 'login/phone')
})

test('a district lists no homes of another city with a district of that name', async ({ page }) => {
  await page.route(/room\/ershoufang\?/, async (route) => {
    const url = new URL(route.request().url())
    url.searchParams.delete('region')
    const response = await route.fetch({ url: url.href })
    const { data } = await response.json()
    const homes = ['福建省-福州市-鼓楼区', '江苏省-南京市-鼓楼区'].map((SSCQ, at) => ({ ...data[at], room: { SSCQ } }))
    await route.fulfill({ response, json: { data: homes, meta: { current_page: 1, last_page: 1 } } })
  })
  await page.goto('/#/pages/home/eightPage/secondHouse?city=350100&cityName=福州市')
  await expect(cards(page)).toHaveCount(2)
  await choose(page, 0, '鼓楼区')
  await expect(cards(page)).toHaveCount(1)
})

test('the nearest rentals are those near the phone', async ({ page, context }) => {
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 24.46, longitude: 118.09 })
  await page.goto(city('thirdHouse'))
  await choose(page, 4, '最近距离')
  await expect(cards(page).first()).toContainText('思明区')
})

test('the list loads without the districts', async ({ page }) => {
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /communal/city' })
  await page.goto(city('thirdHouse'))
  await expect(cards(page).first()).toBeVisible()
  await button(page, '全部').click()
  await expect(top(page).locator('.filter .entry')).toHaveText(['全部'])
})

test(
  'a question and the listing’s card reach the agent in this order, and the reminder links to the page',
  { tag: '@plain' },
  async ({ page, anotherPhone }) => {
    const agent = await anotherPhone()
    const heard: { messageType: number; content: string }[] = []
    const connected = agent.waitForEvent('websocket', (socket) => socket.url().includes('/connect'))
    await logIn(agent, 'agent')
    await agent.goto(`/#${LISTING}`)
    ;(await connected).on('framereceived', ({ payload }) => {
      const { serverType, subData } = JSON.parse(String(payload))
      if (serverType === 20) heard.push(subData)
    })
    await button(agent, '咨询楼层').click()
    await said(agent, '不能跟自己聊天')

    await logIn(page, 'reader')
    await page.goto(`/#/pages/houseDetail/roomDetail/index?id=${home.id}`)
    await button(page, '咨询楼层').click()
    await isAt(page, 'chat/chat')
    await expect.poll(() => heard.map(({ messageType }) => messageType)).toEqual([1, 7])
    expect(heard[0]!.content).toBe('请问这套房子在哪层楼？')
    expect(JSON.parse(heard[1]!.content)).toMatchObject({ type: 'room', id: home.uuid, price: `${home.SJ}万` })

    // The page doesn't send the same question twice, even after a reload.
    for (const isDropped of [false, true]) {
      if (isDropped) await page.reload()
      await page.goBack()
      await button(page, '咨询楼层').click()
      await isAt(page, 'chat/chat')
    }
    await page.goBack()
    const subscribed = page.waitForRequest('**/notify/subscribe')
    await button(page, '变价提醒').click()
    expect((await subscribed).postDataJSON().path).toBe(`/pages/houseDetail/roomDetail/index?id=${home.id}`)
    await said(page, '订阅通知成功')
    await expect.poll(() => heard.map(({ messageType }) => messageType)).toEqual([1, 7, 1])
  },
)

test('a long press on a photo offers to save it after the finger has lifted', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${LISTING}`)
  await top(page).locator('.gallery img').first().click()
  await page.locator('.pswp--ui-visible .pswp__img').last().hover()
  const finger = await page.context().newCDPSession(page)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 180, y: 400 }] })
  const save = page.getByText('保存到我的下载')
  await expect(save).toBeInViewport({ ratio: 1 })
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await save.tap()
  await page.getByRole('button', { name: /^确/ }).click()
  await open(page, '/pages/mi/myDownload/myDownload2')
  await isAt(page, 'myDownload2')
  await top(page).locator('article img').first().click()
  await isAt(page, 'secondHouse/index')
})

test('a collected home is marked everywhere, and can be compared', async ({ page }) => {
  await logIn(page, 'agent')
  await page.goto(`/#${LISTING}`)
  await isAt(page, 'roomDetail/index')
  await open(page, `${LISTING}&again=1`)
  await expect(page.locator('.page[data-route$="roomDetail/index"]')).toHaveCount(2)
  const footer = top(page).locator('footer')
  await refused(page, '/room/ershoufang', () => footer.getByRole('button', { name: '收藏' }).click())
  await expect(footer.locator('[aria-pressed="true"]')).toHaveCount(0)
  for (const name of ['收藏', '点赞']) {
    const sent = page.waitForResponse(/\/(collect|like)$/)
    await footer.getByRole('button', { name }).click()
    await sent
  }
  const marks = top(page).locator('footer [aria-pressed="true"]')
  const counts = [String(home.collection_number! + 1), String(home.like_count! + 1)]
  await page.goBack()
  await expect(marks).toHaveText(counts)
  await page.reload()
  await expect(marks).toHaveText(counts)
  await button(page, '对比').click()
  await expect(top(page).getByText('暂无内容')).toBeVisible()
  await page.goBack()

  await cards(page).first().click()
  await expect(top(page).locator('h1')).not.toHaveText(NAME)
  await button(page, '对比').click()
  await top(page).locator('.contrast').getByText(NAME).click()
  await expect(top(page).getByRole('row', { name: '总售价' }).locator('td')).toHaveText([/^\d+万元$/, `${home.SJ}万元`])
})

test('tabs jump to their sections, and follow the scrolling when the page grows', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${LISTING}`)
  const tabs = top(page).locator('.anchors')
  await expect(button(page, '更多反馈')).toBeAttached()
  await expect(cards(page)).toHaveCount(3)
  await tabs.getByText('小区详情').click()
  await expect(tabs.locator('.on')).toHaveText('小区详情')
  const section = top(page).locator('[data-anchor="housing"]')
  const gap = async () => {
    const bar = (await tabs.boundingBox())!
    return Math.abs((await section.boundingBox())!.y - bar.y - bar.height)
  }
  await expect.poll(gap).toBeLessThan(2)

  await top(page)
    .locator('[data-anchor="look"]')
    .evaluate((look) => void (look.style.paddingBottom = '900px'))
  await expect(async () => {
    await top(page)
      .locator('.page-body')
      .evaluate((body) => body.scrollBy(0, -20))
    await expect(tabs.locator('.on')).toHaveText('看房动态', { timeout: 200 })
  }).toPass()
})

test('an agent’s like shows on all pages, and the agency’s figures match its lists', async ({ page, anotherPhone }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${LISTING}`)
  const like = button(page, '赞经纪人').first()
  const count = Number(await like.textContent()) + 1
  await like.dblclick()
  await expect(like).toHaveText(String(count))
  await top(page).getByText('经纪人数').click()
  await isAt(page, 'morePersonnel')
  await expect(top(page).locator('[aria-pressed="true"]')).toHaveText([String(count)])
  const second = top(page).locator('.agent').nth(1)
  const name = (await second.locator('h2').textContent())!
  await button(second, '私信').click()
  await isAt(page, 'chat/chat')
  await expect(top(page).locator('header')).toContainText(name)

  const agent = await anotherPhone()
  await logIn(agent, 'agent')
  await agent.goto(`/#${LISTING}`)
  await expect(button(agent, '赞经纪人').first()).toHaveText(String(count))
  const figure = top(agent).getByRole('button', { name: /[1-9]\d* 房源数/ })
  const listings = Number.parseInt((await figure.textContent())!)
  await figure.click()
  await isAt(agent, 'moreRoom')
  await expect(async () => {
    await top(agent)
      .locator('.page-body')
      .evaluate((body) => body.scrollBy(0, 5000))
    await expect(top(agent).getByText('没有更多了')).toBeAttached({ timeout: 100 })
  }).toPass({ intervals: [50] })
  await expect(cards(agent)).toHaveCount(listings)
})

test('the map links to the homes of a community', async ({ page }) => {
  await page.goto('/#/pages/houseDetail/more/map')
  const map = page.frameLocator('iframe')
  await map.getByText('湖滨里(一期) 4.8万').click()
  await map.getByRole('link', { name: '查看房源' }).click()
  await expect(top(page).getByText('湖滨里 南北通透 满五唯一')).toBeVisible()
  await goBack(page)
  await isAt(page, 'map')
})

test('the map closes only at the system’s second back gesture', async ({ page }) => {
  await page.clock.setFixedTime(Date.now())
  await page.goto('/#/pages/home/eightPage/serve')
  await isAt(page, 'serve')
  // Without this first tap, the system's back would leave the app.
  await top(page).locator('h1').click()
  const map = await hold(page, /mapRoom/)
  await open(page, '/pages/houseDetail/more/map')
  await isAt(page, 'map')
  // Before the map has loaded, the first gesture closes it.
  await page.goBack()
  await isAt(page, 'serve')
  map.release()
  await open(page, '/pages/houseDetail/more/map')
  await isAt(page, 'map')
  await expect(top(page).getByRole('button', { name: '关闭' })).toHaveCount(0)
  await page.goBack()
  await said(page, '再按一次退出地图')
  await isAt(page, 'map')
  await page.goBack()
  await isAt(page, 'serve')
})

test('each list shows homes of its kind, filtered as chosen, and opens the tapped one', async ({ page }) => {
  await start(page, 'reader', '/pages/home/eightPage/serve')
  for (const [list, menu, option, text] of [
    ['secondHouse', '价格', '300-400万', /3\d\d万元/],
    ['thirdHouse', '租金', '2000-2500元/月', /2[0-4]\d\d元\/月/],
    ['fourHouse', '类型', '买商铺', /商铺 出售.*万元/s],
    ['newHouse', '全部', '集美区', /集美区/],
    ['findHouse', '类型', '租写字楼', /商办.*元\/月/s],
  ] as const) {
    await open(page, city(list).slice(2))
    await isAt(page, list)
    await button(page, menu).click()
    await top(page).locator('.filter .entry').getByText(option, { exact: true }).click()
    await expect(button(page, option)).toBeVisible()
    await expect(cards(page).nth(2)).toBeVisible()
    await expect(cards(page).filter({ hasNotText: text })).toHaveCount(0)
    const third = cards(page).nth(2).locator('h2')
    const name = (await third.textContent())!
    await third.click()
    await isAt(page, list === 'newHouse' ? 'houseDetail/index' : 'roomDetail/index')
    await expect(top(page).locator('h1')).toHaveText(name)
  }
})

test('each question below a listing reaches the chat as its button says, with the card of this listing', async ({
  page,
}) => {
  await hideBanners(page)
  await start(page, 'reader', '/pages/home/eightPage/serve')
  const [rental, shop] = [agentsRow('住宅', '出租').room, agentsRow('商铺', '出售').room]
  for (const [{ uuid, name, LRLX, JYLX }, questions] of [
    [
      home,
      { 咨询价格: '具体价格是多少', 咨询面积: '套内面积多大', 咨询更多情况: '首付和税费是多少', 去咨询: '的更多详情' },
    ],
    [rental, { 预约看房: '什么时候可以看', 咨询租金详情: '的租金详情', '可以短租吗？': '可以短租吗？' }],
    [shop, { 咨询更多详情: '首付和税费是多少', '好不好停车？': '好不好停车？' }],
  ] as const) {
    await open(page, `/pages/houseDetail/roomDetail/index?id=${uuid}&LRLX=${LRLX}&JYLX=${JYLX}`)
    await expect(top(page).locator('h1')).toHaveText(name!)
    for (const [label, words] of Object.entries(questions)) {
      await button(page, label).click()
      await isAt(page, 'chat/chat')
      await expect(top(page).locator('.text-bubble').last()).toContainText(words)
      await expect(bubble(page, name!)).toHaveCount(1)
      await goBack(page)
      await isAt(page, 'roomDetail/index')
    }
    await expect(cards(page).first()).toBeVisible()
    await expect(cards(page).filter({ hasNotText: JYLX === '出售' ? '万元' : '元/月' })).toHaveCount(0)
    await expect(cards(page).filter({ hasText: '商铺' })).toHaveCount(LRLX === '商铺' ? await cards(page).count() : 0)
  }
})

test('the links of a listing lead to its own facts, reviews and forms, and a shared link back to it', async ({
  page,
}) => {
  await start(page, 'reader', '/pages/home/eightPage/serve')
  await open(page, LISTING)
  for (const [link, at, ...texts] of [
    ['点击更多', 'moreInfo', `${home.SJ}`, `${home.MJ}`],
    ['更多反馈', 'moreLookList', '电梯维护得不错，客户当场问了税费。'],
    ['更多点评', 'moreComment', '请问车位是一起卖的吗？'],
    [/^经纪人说/, 'evaluateInfo', '走到湖滨站大约6分钟，早高峰也不用开车。'],
    ['举报该房源', 'operation/report', '房源已售'],
    ['纠错', 'operation/report', '梯户比例有误'],
    [/^推广/, 'promotionPage', NAME],
  ] as const) {
    await button(page, link).last().click()
    await isAt(page, at)
    for (const text of texts) await expect(top(page)).toContainText(text)
    await backTo(page, 'roomDetail/index')
  }
  const nearest = top(page).locator('.around li').first()
  for (const [kind, place] of Object.entries({
    教育: '湖滨花园幼儿园',
    医疗: '湖滨三里医院',
    生活: '湖滨西里购物广场',
    休闲: '湖滨南路影城',
    交通: '湖滨站(地铁站)',
  })) {
    await tab(page, kind).click()
    await expect(nearest).toContainText(place)
  }
  expect(await dialled(page, () => button(page, '打电话').click())).toBe(phones.agent)
  const feedback = top(page).locator('.feedback').nth(1)
  const name = await feedback.locator('b').innerText()
  await button(feedback, '咨询经纪人').click()
  await isAt(page, 'chat/chat')
  await expect(top(page).locator('header')).toContainText(name)
  await goBack(page)
  await button(page, /^分享/).click()
  await followCopiedLink(page)
  await expect(top(page).locator('h1')).toHaveText(NAME)
})

test('a community’s page lists its own homes for sale and to let', async ({ page }) => {
  await start(page, 'reader', '/pages/home/eightPage/serve')
  await open(page, LISTING)
  await top(page).getByText('同小区热卖房源').click()
  await isAt(page, 'sameProjectHouse')
  await expect(cards(page).locator('h2')).toHaveText([NAME, /^湖滨里 一楼出入方便/])
  await page.goBack()
  await button(page, '小区详情').last().click()
  await isAt(page, 'secondHouse/index')
  for (const fact of ['一期', '964个', '福建省/厦门市/思明区', '湖滨南路128号'])
    await expect(top(page)).toContainText(fact)
  const panels = top(page).locator('.listings article')
  await expect(top(page).locator('.listings')).toContainText(/4\.79万元\/m².*2套.*在售房源/s)
  await expect(panels.filter({ hasText: '元/月' })).toHaveCount(0)
  await tab(page, '在租房源').click()
  await expect(panels.filter({ hasText: '元/月' })).toHaveCount(2)
  const second = panels.nth(1).locator('h2')
  const name = (await second.textContent())!
  await second.click()
  await isAt(page, 'roomDetail/index')
  await expect(top(page).locator('h1')).toHaveText(name)
  await page.goBack()
  await button(page, '查看全部').click()
  await isAt(page, 'sameProjectHouse')
  await expect(cards(page)).toHaveCount(4)
})
