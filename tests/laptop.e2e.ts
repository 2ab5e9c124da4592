/** A laptop without a touch screen: mouse and keyboard only. */
import type { Locator } from '@playwright/test'
import { items } from '../server/data/news'
import { rooms } from '../server/data/rooms'
import { pinnedItems } from '../server/samples/newsSamples'
import { expect, open, phones, test, top } from './app'
import { button, formRow, isAt, start } from './taps'

test.use({ hasTouch: false, isMobile: false })

async function drag(from: Locator, x: number, y: number) {
  const { mouse } = from.page()
  await from.hover()
  const box = (await from.boundingBox())!
  await mouse.down()
  await mouse.move(box.x + box.width / 2 + x, box.y + box.height / 2 + y, { steps: 8 })
  await mouse.up()
}

test('the pay password can be clicked or typed, and corrected', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/wallet/wallet')
  await isAt(page, 'payPassword/index')
  const keys = top(page).locator('.van-number-keyboard')
  for (const digit of '12399') await button(keys, digit).click()
  await keys.locator('.van-key--delete').click()
  await page.keyboard.press('Backspace')
  await page.keyboard.type('456')
  await page.keyboard.press('Enter')
  await isAt(page, 'wallet/wallet')
})

test('a picker can be changed by the mouse wheel, an arrow key or dragging, and closed by Escape', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/registration/register')
  await formRow(page, '选择行业类型').locator('.picker-row').first().click()
  const column = page.locator('.van-picker-column').first()
  const chosen = column.locator('.van-picker-column__item--selected')
  const names = await column.getByRole('option').allInnerTexts()
  await expect(chosen).toHaveText(names[0]!)
  await column.hover()
  for (const at of [1, 2]) {
    await page.mouse.wheel(0, 100)
    await expect(chosen).toHaveText(names[at]!)
  }
  await chosen.press('ArrowUp')
  await expect(chosen).toHaveText(names[1]!)
  await drag(chosen, 0, 44)
  await expect(chosen).not.toHaveText(names[1]!)
  await page.keyboard.press('Escape')
  await expect(column).toBeHidden()
  await isAt(page, 'register')
})

test('the mouse swipes photos and feeds, pulls to refresh, and can still select text', async ({ page }) => {
  await start(page, 'reader')
  const feeds = top(page).getByRole('tab', { selected: true })
  const picture = top(page).locator('.strip > :not([inert]) .card img').filter({ visible: true }).first()
  await expect(feeds.first()).toHaveText('推荐')
  let refreshed = 0
  page.on('request', (request) => void (request.url().includes('recommend/top') && refreshed++))
  await drag(top(page).locator('.card .q-l2').first(), 60, 150)
  expect(await page.evaluate(() => String(getSelection()))).not.toBe('')
  expect(refreshed).toBe(0)
  await drag(picture, 0, 250)
  await expect.poll(() => refreshed).toBe(1)
  // Waits for the end of the refresh, which could remove the card during the drag.
  await expect(top(page).getByText('刷新中')).toHaveCount(0)
  await drag(picture, -150, 0)
  await expect(feeds.first()).toHaveText('视频')
  await isAt(page, 'homePage/index')
})

test('a menu closes when the page scrolls, but stays while another page covers it', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/collectChecklist/device')
  await button(page, /^最近/).click()
  const entry = page.getByRole('menuitem', { name: '30天' })
  await expect(entry).toBeVisible()
  await page.mouse.move(200, 500)
  await page.mouse.wheel(0, 10)
  await expect(entry).toBeHidden()
  await button(page, /^最近/).click()
  await expect(entry).toBeVisible()
  await open(page, '/pages/mi/homePage/fontSize')
  await isAt(page, 'fontSize')
  await expect(entry).toBeHidden()
})

test('a wider window keeps the typed text and the width of a phone', async ({ page }) => {
  await start(page, 'reader', '/pages/home/search/search')
  const words = top(page).locator('input').first()
  await words.fill('湖滨')
  await page.setViewportSize({ width: 1280, height: 900 })
  await expect.poll(async () => (await top(page).boundingBox())!.width).toBe(390)
  await expect(words).toHaveValue('湖滨')
})

test('the mouse swipes the carousel of tools, and a click on its second page opens a tool', async ({ page }) => {
  await start(page, 'reader')
  await button(page, '我的').click()
  const last = button(page, '客服中心')
  await expect(last).not.toBeInViewport()
  await drag(button(page, 'dera'), -200, 0)
  await expect(last).toBeInViewport()
  await last.click()
  await isAt(page, 'service/center')
})

async function tabTo(goal: Locator, key = 'Tab') {
  await expect(async () => {
    await goal.page().keyboard.press(key)
    await expect(goal).toBeFocused({ timeout: 1 })
  }).toPass({ intervals: [0] })
}

test('the keyboard reaches sheets and conversations without passing the endless feed', async ({ page }) => {
  const { keyboard } = page
  await start(page, 'reader')
  await expect(top(page).locator('.card').first()).toBeVisible()
  await tabTo(button(page, '菜单'))
  await keyboard.press('Enter')
  await expect(top(page).getByRole('dialog')).toBeFocused()
  await keyboard.press('Escape')
  await expect(button(page, '菜单')).toBeFocused()

  await tabTo(button(page, '消息'), 'Shift+Tab')
  await keyboard.press('Enter')
  await tabTo(top(page).getByRole('tab', { name: '私信' }))
  await keyboard.press('Enter')
  await tabTo(top(page).getByRole('link', { name: '林晓雯', exact: true }))
  await keyboard.press('Enter')
  await isAt(page, 'chat/chat')
})

test('a photo opens by a click or a key, and the page below still takes clicks afterwards', async ({ page }) => {
  const home = rooms.find(({ name }) => name === '湖滨里 南北通透 满五唯一')
  await start(page, 'reader', `/pages/houseDetail/roomDetail/index?id=${home!.id}`)
  const second = button(page, /^室内图 2/)
  const openSecond = async () => {
    await tabTo(second)
    await expect(second).toBeInViewport({ ratio: 1 })
    await page.keyboard.press('Enter')
  }
  for (const [open, close, rings] of [
    [() => page.mouse.click(180, 150), () => page.keyboard.press('Escape'), 0],
    [openSecond, () => page.goBack(), 1],
  ] as const) {
    await expect(button(page, '对比')).toBeVisible()
    await open()
    await expect(page.getByRole('dialog', { name: '查看图片' })).toBeFocused()
    await close()
    await expect(page.locator('.platform-preview')).toHaveCount(0)
    await button(page, '对比').click({ trial: true })
    // The focus ring is visible only if the photo was opened by a key.
    await expect(top(page).locator('.page-body :focus')).toHaveCount(1)
    await expect(top(page).locator('.page-body :focus-visible')).toHaveCount(rings)
  }
})

test('closing a full-screen picture returns the focus to that picture', async ({ page }) => {
  const { uuid } = items.find((item) => item.body.includes('<img') && !item.price)!
  await start(page, 'reader', `/pages/home/informationDetails/index?uuid=${uuid}`)
  // The click must wait until `src/platform/focus.ts` has loaded, since this code remembers the clicked picture. Once
  // loaded, it focuses the page.
  await expect(top(page)).toBeFocused()
  const picture = top(page).locator('.safe-html img').first()
  await picture.click()
  await expect(page.getByRole('dialog', { name: '查看图片' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(picture).toBeFocused()
})

test('the space key scrolls a page', async ({ page }) => {
  await start(page, 'reader', `/pages/home/informationDetails/index?uuid=${pinnedItems[0]!.uuid}`)
  const area = top(page).getByRole('group', { name: '页面内容' })
  // Before the article has loaded, there is hardly anything to scroll.
  await expect(top(page).locator('.safe-html')).toBeVisible()
  await area.focus()
  await page.keyboard.press('Space')
  await expect.poll(() => area.evaluate((one) => one.scrollTop)).toBeGreaterThan(100)
})

test('a user can log in with the keyboard alone', async ({ page }) => {
  await page.goto('/#/pages/login/phone')
  const { keyboard } = page
  await tabTo(top(page).getByPlaceholder('请输入手机号'))
  await keyboard.type(phones.reader)
  await tabTo(top(page).getByRole('checkbox'))
  await keyboard.press('Space')
  await tabTo(button(page, '获取验证码'))
  await keyboard.press('Enter')
  await tabTo(top(page).getByPlaceholder(/验证码/))
  await keyboard.type('123456')
  await keyboard.press('Enter')
  await isAt(page, 'homePage/index')
})
