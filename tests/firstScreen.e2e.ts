import { expect, logIn, test, top } from './app'
import { FIRST_SCRIPT_KB, scriptOfFirstCard } from './firstScreen'

const INPUT = /\/assets\/input-/

test('until the first feed card the app requests only the scripts of the first page, within their budget', async ({
  page,
}) => {
  // Scripts that wait for a fixed time can't load while the clock stands still.
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 60_000)
  const { size, further } = await scriptOfFirstCard(page)
  expect(further).toEqual([])
  expect(size).toBeLessThanOrEqual(FIRST_SCRIPT_KB * 1024)

  const input = page.waitForRequest(INPUT)
  await page.clock.runFor(100)
  await input
})

test('taps and keys work while the first feed is still loading', async ({ page }) => {
  await page.route('**/news/recommend?*', () => {})
  const input = page.waitForRequest(INPUT)
  await page.goto('/#/pages/home/homePage/index')
  await input

  await page.reload({ waitUntil: 'commit' })
  const menu = page.getByRole('button', { name: '菜单' })
  await menu.tap()
  await expect(page.getByRole('dialog', { name: '菜单' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(menu).toBeFocused()
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('the first feed is requested before the script has loaded, and only once', async ({ page }) => {
  const asked: string[] = []
  page.on(
    'request',
    (request) => void (/news\/recommend(\/top|\?page=1&)/.test(request.url()) && asked.push(request.url())),
  )
  await page.route('**/assets/*.js', async (route) => {
    await expect.poll(() => asked).toHaveLength(2)
    await route.continue()
  })
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  await expect(top(page).locator('.paged-row').first()).toBeVisible()
  expect(asked).toHaveLength(2)
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})
