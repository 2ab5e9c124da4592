/** The sheets for sharing a record, and what else they offer. */
import { isPublished, items } from '../server/data/news'
import { userOf } from '../server/data/people'
import { rooms } from '../server/data/rooms'
import '../server/samples/newsSamples'
import '../server/samples/videoSamples'
import { newsType } from '../src/model/news'
import { expect, goBack, open, test, top } from './app'
import { projectNamed } from './entry'
import { button, countsOf, isAt, press, said, start, tap } from './taps'

const HOME = '湖滨里 南北通透 满五唯一'
const itemOfKind = (kind: number) =>
  items.findLast((one) => one.news_type === kind && isPublished(one) && !one.price && !one.restricted && one.title)!

test('the shared link of a home, a project, a video or the own homepage opens it', async ({ page }) => {
  const home = rooms.find(({ name }) => name === HOME)!
  const video = itemOfKind(newsType.video)
  // Pages open at once. While one slides in, a tap on a video's button could scroll to the next video.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await start(page, 'reader')
  for (const [path, title, ...target] of [
    [`/pages/houseDetail/roomDetail/index?id=${home.id}`, HOME, '微信'],
    [`/pages/houseDetail/index?id=${projectNamed('木棉公馆').id}`, '木棉公馆', '微信'],
    [`/pages/video/listLook/index/index?id=${video.uuid}`, video.title, '微信'],
    ['/pages/mi/homePage/mineuser', '一舟同学'],
  ] as const) {
    await open(page, path)
    await expect(top(page).getByText(title).first()).toBeVisible()
    await button(page, /^分享(?!APP)/)
      .first()
      .click()
    await tap(page, ...target)
    const sheet = page.getByRole('dialog', { name: '模拟分享' })
    const link = (await sheet.locator('.link').textContent())!
    await expect(sheet.locator('h3')).toContainText(title)
    await sheet.getByRole('button', { name: '发送' }).click()
    await expect(sheet).toBeHidden()
    await open(page, '/pages/mi/homePage/fontSize')
    await open(page, link.split('#')[1]!)
    await expect(top(page).getByText(title).first()).toBeVisible()
  }
})

test('the menu of an article copies, collects and hides it, and leads to its author’s chat', async ({ page }) => {
  const { uuid, by } = itemOfKind(newsType.article)
  const address = `/pages/home/informationDetails/index?uuid=${uuid}`
  await start(page, 'reader', address)
  const choose = async (entry: string) => {
    await press(page, '更多')
    await tap(page, entry)
  }
  await choose('复制链接')
  await said(page, '复制成功')
  const copied = await page.evaluate(() => localStorage.getItem('quorvi:clipboard'))
  expect(copied).toContain(address)

  await choose('收藏')
  await expect(button(page, '收藏')).toHaveAttribute('aria-pressed', 'true')
  const shares = (await countsOf(page, uuid))[2]!
  await button(page, '转发').last().click()
  await tap(page, '微信', '发送')
  await expect.poll(async () => (await countsOf(page, uuid))[2]).toBe(shares + 1)
  await choose('私信')
  await expect(page).toHaveTitle(userOf(by)!.nickname)
  await goBack(page)
  await choose('举报')
  await isAt(page, 'report/index')
  expect(page.url()).toContain(uuid)
  await goBack(page)
  const [hidden] = await Promise.all([page.waitForRequest(/uninterested/), choose('屏蔽')])
  expect(hidden.postDataJSON()).toMatchObject({ news_id: uuid })
  await said(page, '屏蔽成功')
})
