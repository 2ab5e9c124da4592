/** Measures how much script the first screen needs, for its test and for the bench. */
import type { Page } from '@playwright/test'
import { gzipSync } from 'node:zlib'
import { top } from './app'

export const FIRST_SCRIPT_KB = 89

/** Opens the home page until its first card shows. Returns the compressed size, in bytes, of the scripts in the app's
 *  HTML page, and the addresses of `further` scripts that the app has requested. These are held back, which proves that
 *  the first card doesn't need them. */
export async function scriptOfFirstCard(page: Page): Promise<{ size: number; further: string[] }> {
  const text = async (path: string) => (await page.request.get(path)).text()
  const html = await text('/')
  const named: string[] = html.match(/\/assets\/[^"]+\.js/g) ?? []
  const further: string[] = []
  await page.route(
    ({ pathname }) => pathname.endsWith('.js') && !named.includes(pathname),
    (route) => void further.push(route.request().url()),
  )
  await page.goto('/#/pages/home/homePage/index')
  await top(page).locator('.card').first().waitFor()
  await page.unrouteAll()

  const inline = html.match(/(?<=<script>).*?(?=<\/script>)/gs) ?? []
  const scripts = [...inline, ...(await Promise.all(named.map(text)))]
  return { size: scripts.reduce((sum, script) => sum + gzipSync(script).length, 0), further }
}
