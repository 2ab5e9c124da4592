import { expect, logIn, test, top } from './app'
import { FIRST_SCRIPT_KB, scriptOfFirstCard } from './firstScreen'

test('the first feed card needs only the scripts of the first page, and they stay within their budget', async ({
  page,
}) => {
  expect(await scriptOfFirstCard(page)).toBeLessThanOrEqual(FIRST_SCRIPT_KB * 1024)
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
