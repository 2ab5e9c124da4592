/*
 * Measures the home feed from a cold start up to a thousand cards: the first card, the script
 * before it, opening articles, the growth of the heap, the return to a long feed, and scrolling.
 * Only the cold start uses new phones. The later steps share one page and build on each other,
 * since `fill` lengthens the same feed to 500 and then to 1,000 cards, so their order matters.
 */
import type { Page } from '@playwright/test'
import { FIRST_SCRIPT_KB, scriptOfFirstCard } from '../firstScreen'
import { heap, longTasks, middle, ms, scrollThrough, tapTo, tasksText, type Bench } from './tools'

declare const scheduler: { postTask(task: () => void, options: { priority: string }): Promise<void> }

const FEED = '#/pages/home/homePage/index'
const TOP = '.page:not([inert])'
const CARD = `${TOP} .card`
/** The scroll area that contains the first card. */
const FEED_AREA = '.page:not([inert]) .platform-scroll:has(.card):not(:has(.platform-scroll))'
const ARTICLE = '[data-route="pages/home/informationDetails/index"]:not([inert])'

/**
 * Scrolls to the end again and again until the feed has loaded enough cards. It gives up after as
 * many tries as cards wanted, and returns the real count, which the figures' names then show.
 */
async function fill(page: Page, cards: number) {
  const scroll = (to: number) =>
    page
      .locator(FEED_AREA)
      .first()
      .evaluate((area, top) => void (area.scrollTop = top), to)
  for (let tries = 0; tries < cards; tries++) {
    if ((await page.locator(CARD).count()) >= cards) break
    // The browser limits this to the last possible position, so the height needn't be known.
    await scroll(1e7)
    await page.waitForTimeout(60)
  }
  return page.locator(CARD).count()
}

/** The time from the start of navigation until the first card has been drawn. */
async function start(page: Page) {
  // Runs before the app's own scripts, so the search for the card begins with the document.
  await page.addInitScript((card) => {
    const drawn = new Promise((resolve) => {
      // `look` finds the card in a frame callback, before that frame is drawn. A task posted there
      // runs after the callback, and its high priority keeps the app's other tasks from delaying
      // it. `performance.now()` counts from the start of navigation.
      const afterFrame = () => scheduler.postTask(() => resolve(performance.now()), { priority: 'user-blocking' })
      const look = () => void (document.querySelector(card) ? afterFrame() : requestAnimationFrame(look))
      look()
    })
    Object.assign(window, { drawn })
  }, `${TOP} .paged-row .card`)
  // Returns as soon as the document arrives. The evaluation below then waits for the `drawn`
  // promise.
  await page.goto(`/${FEED}`, { waitUntil: 'commit' })
  return page.evaluate<number>('drawn')
}

export default async function ({ page, cdp, report, firstTime }: Bench) {
  report('start to first feed card', ms(await firstTime(start)), '1000 ms')
  const { size } = await scriptOfFirstCard(page)
  report('script before the first feed card, zipped', `${(size / 1024).toFixed(1)} KB`, `${FIRST_SCRIPT_KB} KB`)
  await page.reload()
  await page.waitForSelector(CARD)

  // The code of the article's page loads meanwhile.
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
  // Drops the first of the six times, in which code may still load, and takes the middle of the
  // other five.
  report('tap to the article’s first content', ms(middle(opened.slice(1))), '150 ms')

  // The base is taken after six visits, so that what the first visits load once doesn't count as
  // growth. An increase from 20 MB to 21 MB would give 5.0 %.
  const before = await heap(cdp)
  for (let n = 0; n < 50; n++) {
    await tapTo(page, `${CARD} .q-meta`, content)
    await page.evaluate(() => history.back())
    await page.waitForSelector(CARD)
  }
  await page.waitForTimeout(1000)
  const grown = (await heap(cdp)) / before - 1
  report('heap after 50 articles opened and closed', `${(grown * 100).toFixed(1)} %`, '10 %')

  const feed = await fill(page, 500)
  const place = () =>
    page
      .locator(FEED_AREA)
      .first()
      .evaluate((area) => area.scrollTop)
  const at = await place()
  // `tapTo` clicks the first card from within the page. A Playwright click would scroll to it
  // first and change the position that is compared below.
  await tapTo(page, `${CARD} .q-meta`, ARTICLE)
  await page.waitForTimeout(500)
  const back = await tapTo(page, `${ARTICLE} button`, CARD)
  report(`back to a feed of ${feed} cards`, ms(back), '50 ms')
  report('its position kept', (await place()) === at ? 'yes' : 'no', 'yes')

  const thousand = await fill(page, 1000)
  await page
    .locator(FEED_AREA)
    .first()
    .evaluate((area) => void (area.scrollTop = 0))
  await page.waitForTimeout(2000)
  // Stops before the end, where the feed would load further pages.
  const long = await longTasks(page, () => scrollThrough(page, FEED_AREA, 4))
  report(`scrolling ${thousand} cards: tasks over 50 ms`, tasksText(long), '0')
}
