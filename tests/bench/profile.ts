/*
 * Measures homepages and data pages for a reader in three parts that run in turn on one page: the
 * way from an avatar to its homepage, scrolling an agency's homepage with 300 cards, and the
 * charts of the creator centre. The long homepage is made by repeating the back end's first page
 * of news under new ids.
 */
import { items } from '../../server/data/news'
import { brokerAgency } from '../../server/samples/cast'
import '../../server/samples/newsSamples'
import { logIn, open } from '../app'
import { longTasks, middle, ms, scrollThrough, tapTo, tasksText, type Bench } from './tools'

const TOP = '.page:not([inert])'
const CARDS = 300

async function homepage({ page, report }: Bench) {
  const avatar = `${TOP} .card .q-ava`
  await page.goto('/#/pages/home/homePage/index')
  const opened: number[] = []
  for (let n = 0; n < 6; n++) {
    await page.waitForSelector(avatar)
    await page.waitForTimeout(600)
    opened.push(await tapTo(page, avatar, '[data-route$="ownHomepage"]:not([inert]) .profile-head'))
    await page.waitForTimeout(600)
    await page.evaluate(() => history.back())
  }
  // The first of six times is left out, since code may still be loading then. The middle of the
  // other five counts.
  report('tap on an avatar to the homepage’s head', ms(middle(opened.slice(1))), '150 ms')
}

async function scrolling({ page, report }: Bench) {
  // No sample agency has as many items as `CARDS`, so the first page is repeated with new ids.
  await page.route(/my\/agency\/news/, async (route) => {
    const url = new URL(route.request().url())
    const current_page = Number(url.searchParams.get('page'))
    // Whatever page the app asks for, the back end is asked for the first, which surely has rows.
    url.searchParams.set('page', '1')
    const { data } = (await (await route.fetch({ url: url.href })).json()) as { data: { id: number }[] }
    // Shifts the ids by a multiple of the number of items, so that they differ between pages. With
    // 40 items, id 7 becomes 47 on page 1 and 87 on page 2.
    const rows = data.map((row) => ({ ...row, id: row.id + current_page * items.length }))
    // With 20 rows a page, `last_page` is 15, and the app stops asking after 300 cards.
    await route.fulfill({ json: { data: rows, meta: { current_page, last_page: CARDS / data.length } } })
  })
  await open(page, `/pages/mi/information/mechanismHome?uuid=${brokerAgency.uuid}`)
  await page.waitForSelector(`[data-route$="mechanismHome"] .paged-row`)
  const area = page.locator(`${TOP} .page-body`)
  while ((await area.locator('.paged-row').count()) < CARDS) {
    await area.evaluate((body) => void (body.scrollTop = body.scrollHeight))
    await page.waitForTimeout(100)
  }
  await area.evaluate((body) => void (body.scrollTop = 0))
  await page.waitForTimeout(2000)

  // The handle keeps `seen` alive in the page. The observer goes on counting during the scrolling,
  // and the total is read through the handle afterwards.
  const changes = await area.locator('.works').evaluateHandle((works) => {
    const seen = { count: 0 }
    new MutationObserver(({ length }) => (seen.count += length)).observe(works, { childList: true, subtree: true })
    return seen
  })
  const long = await longTasks(page, () => scrollThrough(page, `${TOP} .page-body`))
  report(`scrolling ${CARDS} cards of a homepage: tasks over 50 ms`, tasksText(long), '0')
  report('cards drawn again meanwhile', String(await changes.evaluate(({ count }) => count)), '0')
}

async function figures({ page, report }: Bench) {
  let chartScripts = 0
  page.on('request', (request) => void (/drawing|CustomCharts/.test(request.url()) && chartScripts++))
  await open(page, '/pages/mi/common/createCore')
  await page.waitForSelector(`${TOP} .work`)
  report('chart scripts that the creator centre loads', String(chartScripts), '0')

  await open(page, '/pages/mi/common/detailAllData')
  const tab = (at: number) => `${TOP} .navbar [role="tab"]:nth-child(${at})`
  const switched: number[] = []
  for (let n = 0; n < 3; n++) {
    await page.waitForSelector(`${TOP} .chart svg`)
    await page.waitForTimeout(1000)
    // Waits for a drawn path in the third panel, not just for the tab to change, so the time
    // includes loading and drawing that chart.
    switched.push(await tapTo(page, tab(2), `${TOP} .load-state > .q-panel:nth-of-type(3) .chart svg path`))
    // Returns to the first tab, so that each round starts from the same state.
    await page.click(tab(1))
  }
  report('data page to "粉丝" with its four charts', ms(middle(switched)), '400 ms')
}

export default async function (bench: Bench) {
  await logIn(bench.page, 'reader')
  for (const measure of [homepage, scrolling, figures]) await measure(bench)
}
