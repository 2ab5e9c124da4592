import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { expect, test, top } from './app'

const BUDGET = 95 * 1024

test('the first feed card needs only the scripts of the first page, and they stay within their budget', async ({
  page,
}) => {
  const dist = process.env.QUORVI_DIST ?? 'dist'
  const scripts: string[] = readFileSync(`${dist}/index.html`, 'utf8').match(/\/assets\/[^"]+\.js/g) ?? []
  // All other scripts are left waiting.
  await page.route(
    ({ pathname }) => pathname.endsWith('.js') && !scripts.includes(pathname),
    () => {},
  )
  await page.goto('/#/pages/home/homePage/index')
  await expect(top(page).locator('.card').first()).toBeVisible()

  const zipped = scripts.reduce((sum, script) => sum + gzipSync(readFileSync(dist + script)).length, 0)
  expect(zipped).toBeLessThanOrEqual(BUDGET)
})
