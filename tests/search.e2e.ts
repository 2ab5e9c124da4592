import type { Page } from '@playwright/test'
import { expect, logIn, open, test, top } from './app'
import { backTo, button, chooseFromAlbum, isAt, press, said, start, tab } from './taps'

const SEARCH = '/pages/home/search/search'
const results = (page: Page) => top(page).locator('.found')

async function search(page: Page, text: string) {
  const box = top(page).getByRole('searchbox')
  await box.fill(text)
  await box.press('Enter')
}

test('a popular word finds content of all kinds, and the scroll position stays after reading a result', async ({
  page,
}) => {
  await page.goto('/#/pages/home/homePage/index')
  const opener = top(page).getByRole('button', { name: '搜索' })
  await expect(opener).not.toContainText('热门搜索')
  await opener.click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/search/search')
  const word = await top(page).getByRole('searchbox').getAttribute('placeholder')
  await top(page).getByRole('searchbox').press('Enter')
  await expect(top(page).getByRole('searchbox')).toHaveValue(word!)
  await expect(results(page).first()).toBeVisible()

  await search(page, '厦门')
  await tab(page, '用户').click()
  await expect(results(page).first().getByRole('button', { name: '关注' })).toBeVisible()
  await tab(page, '文章').click()
  const last = results(page).nth(8)
  await last.scrollIntoViewIfNeeded()
  const title = await last.getByRole('heading').innerText()
  await last.getByRole('heading').click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/informationDetails/index')
  await expect(top(page).getByText(title).first()).toBeVisible()
  await page.goBack()
  await expect(last).toBeInViewport()
  await expect(tab(page, '文章')).toHaveAttribute('aria-selected', 'true')
})

test('each kind of result opens its own page, and a followed user is found as followed', async ({ page }) => {
  await start(page, 'reader', SEARCH)
  await search(page, '厦门')
  await expect(results(page).first()).toBeVisible()
  for (const [kind, opened, shows] of [
    ['视频', 'listLook/index/index'],
    ['微文', 'informationDetails/index'],
    ['圈文', 'circle/details'],
    ['话题', 'topicNews', '多地推行“带押过户”'],
    ['讨论', 'topic/topic'],
    ['找房', 'roomDetail/index'],
    ['用户', 'ownHomepage'],
    ['图片', 'informationDetails/index'],
    ['文档', 'informationDetails/index'],
    ['机构', 'mechanismHome'],
  ] as const) {
    await tab(page, kind).click()
    await expect(tab(page, kind)).toHaveAttribute('aria-selected', 'true')
    await expect(top(page).locator('[data-state=shown]').first()).toBeVisible()
    const name = results(page)
      .nth(1)
      .locator(kind === '图片' ? 'img' : '.name, [role=link]:not(.who)')
      .first()
    const words = shows ?? (await name.innerText()).split('\n').reduce((a, b) => (b.length > a.length ? b : a))
    await name.click()
    await isAt(page, opened)
    if (!['图片', '文档'].includes(kind)) await expect(top(page)).toContainText(words.slice(0, 12))
    await page.goBack()
    await isAt(page, 'search/search')
  }

  await tab(page, '用户').click()
  const follows = async () => {
    await expect(results(page).nth(9).locator('.follow')).toBeVisible()
    return (await results(page).locator('.follow').allTextContents()).slice(0, 10)
  }
  const before = await follows()
  const at = before.lastIndexOf('关注')
  const refused = results(page).locator('.follow').nth(before.indexOf('关注'))
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /user/follow' })
  await refused.click()
  await said(page, '操作失败')
  await expect(refused).toHaveText('关注')
  await page.setExtraHTTPHeaders({})
  await results(page).locator('.follow').nth(at).click()
  await said(page, '关注成功')
  await page.reload()
  expect(await follows()).toEqual(before.with(at, '已关注'))
})

test('popular circles, authors and articles open, and the next ones follow', async ({ page }) => {
  await start(page, 'agent', SEARCH)
  const rows = top(page).locator('.hot .row')
  for (const [kind, opened] of [
    ['热门圈子', 'circle/(info|punch)'],
    ['优质作者', 'ownHomepage'],
    ['资讯热榜', 'informationDetails/index'],
  ] as const) {
    await tab(page, kind).click()
    const row = rows.nth(1).locator('.title')
    const first = (await row.textContent())!
    await button(page, '换一批').click()
    await expect(row).not.toHaveText(first)
    const name = (await row.textContent())!
    await row.click()
    await isAt(page, opened)
    await expect(top(page)).toContainText(name)
    await backTo(page, 'search/search')
  }
  await press(page, '五缘湾')
  await expect(top(page).getByRole('searchbox')).toHaveValue('五缘湾')
  await expect(results(page).first()).toContainText('五缘湾')
})

test('the results of a blocked author disappear, and the follow ends', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${SEARCH}`)
  await search(page, '学区')
  const theirs = results(page).filter({ hasText: '李牧远' })
  const rest = results(page).filter({ hasText: '颜如玉' })
  await theirs.first().getByRole('heading').click()
  await isAt(page, 'pages/home/informationDetails/index')
  await expect(top(page).getByRole('button', { name: '已关注' })).toBeVisible()
  await top(page).getByRole('button', { name: '更多' }).click()
  await page.getByText('拉黑', { exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByRole('button', { name: '已关注' })).toBeHidden()
  await page.goBack()
  await expect(rest).toBeVisible()
  await expect(theirs).toHaveCount(0)
})

test('a late answer doesn’t replace the results of a newer search', async ({ page }) => {
  await page.goto(`/#${SEARCH}`)
  await page.route(/home\/search\?.*type=2/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 800))
    await route.continue()
  })
  await search(page, '厦门')
  await expect(results(page).first()).toBeVisible()
  const late = page.waitForResponse(/home\/search\?.*type=2/)
  await tab(page, '文章').click()
  await tab(page, '机构').click()
  await late
  await expect(results(page)).toHaveText([/机构/, /机构/, /机构/, /机构/, /机构/, /机构/])
})

test('the history keeps the latest twenty texts without repetitions, shows ten, and can be cleared', async ({
  page,
}) => {
  const kept = () =>
    page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:__local_search_history') ?? '[]') as string[])
  await page.addInitScript(() => {
    const texts = Array.from({ length: 20 }, (_, at) => `词${at}`)
    if (!sessionStorage.length) localStorage.setItem('quorvi:__local_search_history', JSON.stringify(texts))
    sessionStorage.setItem('seeded', '1')
  })
  await page.goto(`/#${SEARCH}`)
  await expect(top(page).getByRole('button', { name: /^词/ })).toHaveCount(10)
  await search(page, ' 词5 ')
  expect(await kept()).toHaveLength(20)
  await search(page, '学区')
  expect((await kept()).slice(0, 3)).toEqual(['学区', '词5', '词0'])
  expect(await kept()).toHaveLength(20)

  await top(page).getByRole('button', { name: '清除' }).click()
  await top(page).getByRole('button', { name: '删除搜索历史' }).click()
  await top(page).getByRole('button', { name: '学区' }).first().click()
  expect((await kept())[0]).toBe('词5')
  await top(page).getByRole('button', { name: '全部删除' }).click()
  await page.getByRole('button', { name: '删除', exact: true }).click()
  await expect(top(page).getByText('搜索历史')).toBeHidden()
  expect(await kept()).toEqual([])
})

test('a report keeps its values after a failure, and goes back once it is sent', async ({ page }) => {
  await logIn(page, 'reader')
  const answer = await page.request.get('/app/v2/news/recommend/list?page=1')
  const { data } = (await answer.json()) as { data: { uuid: string }[] }
  await page.goto('/#/pages/home/homePage/index')
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  await open(page, `/pages/home/report/index?uuid=${data[0]!.uuid}`)

  const form = top(page)
  const submit = form.getByRole('button', { name: '提交' })
  await submit.click()
  await said(page, '请完善举报内容')
  await form.getByRole('button', { name: '内容侵权' }).click()
  await submit.click()
  await said(page, '请选择具体原因')
  await form.getByRole('button', { name: '抄袭剽窃' }).click()
  await form.getByPlaceholder('请描述你遇到的问题').fill('整篇搬运了我的文章')
  await chooseFromAlbum(
    form.locator('.add'),
    ['clip-city', 'clip-home'].map((name) => `server/samples/files/${name}.jpg`),
  )
  await expect(form.locator('.tile')).toHaveCount(2)
  await form.getByLabel('姓名').fill('陈舟')
  await form.getByLabel('身份证号码').fill('35020319910412001X')
  await form.getByLabel('联系方式').fill('13800000001')

  await page.route(/\/report\?/, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await expect(form.getByText('上传中')).toHaveCount(0)
  await submit.click()
  await said(page, '提交失败，请重试')
  await expect(form.getByPlaceholder('请描述你遇到的问题')).toHaveValue('整篇搬运了我的文章')

  const sent = page.waitForRequest(/\/report\?/)
  await submit.click()
  expect((await sent).postDataJSON()).toMatchObject({
    report_reason1: '内容侵权',
    report_reason2: '抄袭剽窃',
    report_desc: '整篇搬运了我的文章',
    report_file: [expect.stringContaining('/circle/'), expect.stringContaining('/circle/')],
    report_user: '陈舟',
  })
  await said(page, '举报已提交')
  await expect(page.locator('[data-route="pages/home/report/index"]')).toHaveCount(0)
  await said(page, '您的举报已收到，我们将尽快核实')
})
