/*
 * Measures an agent's customer pages: the detail, a form with nine demands and the city picker.
 * The customer for the form is first created through the API with the token that the app keeps in
 * `localStorage`, and the form is then opened by the returned id. The picker needs new phones for
 * its first opening, but its jump to the last letter is measured on the area's own phone.
 */
import type { Page } from '@playwright/test'
import { logIn, open, top } from '../app'
import { BOOK } from '../customerBook'
import { press } from '../taps'
import { longTasks, middle, ms, startApp, tapTo, tasksText, type Bench } from './tools'

const pageOf = (name: string) => `[data-route="${BOOK.slice(1)}/${name}"]`
/**
 * Pairs each of three GMLX values with each of three FWLX values, which gives the nine demands.
 */
const demands = ['买二手', '租赁', '买新房'].flatMap((GMLX) =>
  ['住宅', '商铺', '写字楼'].map((FWLX) => ({ GMLX, FWLX })),
)

/** Opens the city picker by a link, since no page leads there. */
async function openCities(page: Page) {
  await page.evaluate((address) => {
    document.body.append(Object.assign(document.createElement('a'), { id: 'cities', href: `#${address}` }))
  }, `${BOOK}/compent/city`)
  return tapTo(page, '#cities', '.city')
}

export default async function ({ page, report, firstTime }: Bench) {
  await logIn(page, 'agent at 安居')
  await page.goto(`/#${BOOK}/myCustomer`)
  // Waits until the page that was left is out of the document. Otherwise the next `tapTo` could
  // match its old heading and report a time near zero.
  async function goBack(from: string) {
    await press(page, '返回')
    await page.locator(pageOf(from)).waitFor({ state: 'detached' })
  }

  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    await page.locator('.customer').first().waitFor()
    times.push(await tapTo(page, '.customer', `${pageOf('customerDetails')} h1`))
    await goBack('customerDetails')
  }
  report('tap on a customer to the detail', ms(middle(times)), '150 ms')

  const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string })
  const entered = await page.request.post('/app/v2/mechanism/client/enter', {
    headers: { authorization: `Bearer ${token}` },
    data: { name: '九种需求', phone: '13700000009', demand: demands },
  })
  const { data } = (await entered.json()) as { data: { id: number } }
  const asked: string[] = []
  // Listens only from here, so that the counts below cover the form and not the customer list.
  page.on('request', (request) => asked.push(request.url()))
  const tasks = await longTasks(page, async () => {
    await open(page, `${BOOK}/enterClient?id=${data.id}`)
    // Uses no locators: their own work in the page would count among the page's tasks.
    const tab = (at: number) => `${pageOf('enterClient')} [role="tab"]:nth-of-type(${at + 1})`
    // The last tab is `tab(8)`, thus `:nth-of-type(9)`. Once it exists, all nine can be tapped.
    await page.waitForFunction((last) => document.querySelector(last), tab(demands.length - 1))
    for (const at of demands.keys()) {
      await tapTo(page, tab(at), `${tab(at)}[aria-selected="true"]`)
      // Leaves time for work that a tab starts after it is selected, so that its long tasks are
      // still observed.
      await page.waitForTimeout(200)
    }
  })
  report('a form with nine demands, through its tabs, tasks over 50 ms', tasksText(tasks), '0')
  const counts = [/communal\/city\?level/, /room\/project/, /areaTree|divisions/].map(
    (kind) => asked.filter((url) => kind.test(url)).length,
  )
  report('its requests for provinces, projects, the area tree', counts.join(', '), '1, 1, 0')
  await goBack('enterClient')

  const first = await firstTime((fresh) => startApp(fresh, 'agent at 安居').then(() => openCities(fresh)))
  report('the city picker to its first rows', ms(first), '150 ms')
  await openCities(page)
  const letter = top(page).locator('.van-index-bar__index').last()
  // Moves the pointer there beforehand, so that scrolling to the letter and hover effects stay out
  // of the measured click.
  await letter.hover()
  report('its jump to Z, tasks over 50 ms', tasksText(await longTasks(page, () => letter.click())), '0')
}
