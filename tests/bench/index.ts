/** Measures the built app in Chromium with the processor slowed four times, and prints a table. */
import { chromium, type CDPSession, type Page } from '@playwright/test'
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { gzipSync } from 'node:zlib'
import { findChromium } from '../chromium'

const SLOWED = 4
const port = Number(process.env.PORT ?? 8079)
const origin = `http://127.0.0.1:${port}`
const env = { ...process.env, PORT: String(port), QUORVI_TEST: '1', QUORVI_SMS_CODE: '123456' }

const FEED = '#/pages/home/homePage/index'
const CARD = '.page:not([inert]) .card'
/** The scroll area that the first card lies in. */
const FEED_AREA = '.page:not([inert]) .platform-scroll:has(.card):not(:has(.platform-scroll))'
const ARTICLE = '[data-route="pages/home/informationDetails/index"]:not([inert])'

const rows: [figure: string, value: string, budget: string][] = []
const ms = (value: number) => `${Math.round(value)} ms`
const middle = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** From a tap in the page to the frame in which the selector matches. */
const tapTo = (page: Page, tap: string, shown: string) =>
  page.evaluate(
    ([from, to]) =>
      new Promise<number>((resolve) => {
        const start = performance.now()
        ;(document.querySelector(from) as HTMLElement).click()
        const look = () =>
          document.querySelector(to) ? resolve(performance.now() - start) : requestAnimationFrame(look)
        requestAnimationFrame(look)
      }),
    [tap, shown] as const,
  )

async function heap(cdp: CDPSession): Promise<number> {
  await cdp.send('HeapProfiler.collectGarbage')
  const { metrics } = await cdp.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'JSHeapUsedSize')!.value
}

/** Scrolls the feed to its end until it holds this many cards. */
async function fill(page: Page, cards: number) {
  const scroll = (to: number) =>
    page
      .locator(FEED_AREA)
      .first()
      .evaluate((area, top) => void (area.scrollTop = top), to)
  for (let tries = 0; tries < cards; tries++) {
    if ((await page.locator(CARD).count()) >= cards) break
    await scroll(1e7)
    await page.waitForTimeout(60)
  }
  return page.locator(CARD).count()
}

const started = performance.now()
const server = spawn(process.execPath, ['--import', 'tsx', 'server/index.ts'], {
  env,
  stdio: ['ignore', 'pipe', 'inherit'],
})
await once(server.stdout, 'data')
const browser = await chromium.launch({ executablePath: findChromium() })

try {
  rows.push(['back end ready, app built', ms(performance.now() - started), '10 s with the build'])

  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, isMobile: true, hasTouch: true })
  // The script runner names functions through a helper that the page lacks.
  await context.addInitScript('globalThis.__name = (named) => named')
  await context.addInitScript(() => {
    if (window.origin !== 'null') localStorage.setItem('quorvi:hideTime', String(Date.now()))
  })
  const page = await context.newPage()
  const cdp = await context.newCDPSession(page)
  await cdp.send('Performance.enable')

  // The first screen: what it loads, and how long it takes with a cold cache.
  let scripts = 0
  const count = async (body: Promise<Buffer>) => {
    const { length } = gzipSync(await body)
    scripts += length
  }
  const counting: Promise<void>[] = []
  page.on('response', (answer) => {
    if (answer.request().resourceType() === 'script') counting.push(count(answer.body()))
  })
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
  await page.goto(`${origin}/${FEED}`)
  await page.waitForSelector(CARD)
  const first = await page.evaluate(() => performance.now())
  await Promise.all(counting.splice(0))
  rows.push(['script before the first feed card, zipped', `${(scripts / 1024).toFixed(0)} KB`, '130 KB'])
  rows.push(['start to first feed card', ms(first), '1500 ms'])

  // Opening an article, its code at hand, and coming back.
  await page.waitForTimeout(1500)
  const opened: number[] = []
  const content = `${ARTICLE} h1`
  for (let n = 0; n < 6; n++) {
    opened.push(await tapTo(page, `${CARD} .q-meta`, content))
    await page.waitForTimeout(300)
    await page.evaluate(() => history.back())
    await page.waitForSelector(CARD)
    await page.waitForTimeout(300)
  }
  rows.push(['tap to the article’s first content', ms(middle(opened.slice(1))), '150 ms'])

  const before = await heap(cdp)
  for (let n = 0; n < 50; n++) {
    await tapTo(page, `${CARD} .q-meta`, content)
    await page.evaluate(() => history.back())
    await page.waitForSelector(CARD)
  }
  await page.waitForTimeout(1000)
  const grown = (await heap(cdp)) / before - 1
  rows.push(['heap after 50 articles opened and closed', `${(grown * 100).toFixed(1)} %`, '10 %'])

  const feed = await fill(page, 500)
  const place = () =>
    page
      .locator(FEED_AREA)
      .first()
      .evaluate((area) => area.scrollTop)
  const at = await place()
  await tapTo(page, `${CARD} .q-meta`, ARTICLE)
  await page.waitForTimeout(500)
  const back = await tapTo(page, `${ARTICLE} button`, CARD)
  rows.push([`back to a feed of ${feed} cards`, ms(back), '50 ms'])
  rows.push(['its position kept', (await place()) === at ? 'yes' : 'no', 'yes'])

  const thousand = await fill(page, 1000)
  const long = await page.evaluate(async (selector) => {
    const tasks: number[] = []
    new PerformanceObserver((list) => tasks.push(...list.getEntries().map(({ duration }) => duration))).observe({
      type: 'longtask',
    })
    const area = document.querySelector(selector)!
    area.scrollTop = 0
    await new Promise((resolve) => setTimeout(resolve, 2000))
    tasks.length = 0
    // Not to the very end: what counts is the way there, not the next pages that it asks for.
    const far = area.scrollHeight - 4 * area.clientHeight
    for (let top = 0; top < far; top += 400) {
      area.scrollTop = top
      await new Promise(requestAnimationFrame)
    }
    await new Promise((resolve) => setTimeout(resolve, 200))
    return tasks
  }, FEED_AREA)
  rows.push([
    `scrolling ${thousand} cards: tasks over 50 ms`,
    `${long.length}${long.length ? `, longest ${ms(Math.max(...long))}` : ''}`,
    '0',
  ])
} finally {
  await browser.close()
  server.kill()
}

const width = Math.max(...rows.map(([figure]) => figure.length))
console.log(`\n${'figure'.padEnd(width)}  measured        budget`)
for (const [figure, value, budget] of rows) console.log(`${figure.padEnd(width)}  ${value.padEnd(14)}  ${budget}`)
