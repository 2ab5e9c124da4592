/*
 * Measures the wallet from the home page: chart scripts loaded too early, the first and later
 * openings, and scrolling through a long list of costs. The steps share one page, so their order
 * matters: the scripts are counted before the first opening, which has to enter the password.
 */
import { enterPayPassword, logIn, top } from '../app'
import { longTasks, middle, ms, scrollThrough, tapTo, tasksText, type Bench } from './tools'

const TOP = '.page:not([inert])'
const ROWS = 500

export default async function ({ page, report }: Bench) {
  let charts = 0
  page.on('request', (request) => (charts += Number(/\/drawing-/.test(request.url()))))
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/homePage/index')
  await top(page).getByText('我的', { exact: true }).click()
  const door = top(page).getByRole('button', { name: '我的钱包' })
  // The id gives `tapTo` a plain selector for the button in each of the five rounds.
  await door.evaluate((button) => (button.id = 'wallet'))
  report('chart scripts before the wallet', String(charts), '0')

  await door.click()
  await enterPayPassword(page)
  const shown = `${TOP} .wallet [data-state="shown"]`
  await page.waitForSelector(shown)
  const start = Date.now()
  await page.waitForSelector(`${TOP} .chart .box path`)
  report('balances to the rings, first use', ms(Date.now() - start), '800 ms')

  const times: number[] = []
  for (let n = 0; n < 5; n++) {
    await page.goBack()
    await page.waitForTimeout(700)
    times.push(await tapTo(page, '#wallet', shown))
    await page.waitForTimeout(700)
  }
  report('tap to the balances', ms(middle(times)), '150 ms')

  await page.route('**/order/expenditure/list*', (route) => {
    // Ten costs a page: page 50 starts at 490 and is full, page 51 starts at 500 and is empty,
    // which ends the list.
    const from = (Number(new URL(route.request().url()).searchParams.get('page')) - 1) * 10
    const data = Array.from({ length: from < ROWS ? 10 : 0 }, (_, at) => {
      return { id: from + at, expenditure_to: 1 + (at % 9), status: 1, price: 9.9, created_at: '2025-03-01 14:05:00' }
    })
    return route.fulfill({ json: { data: { data } } })
  })
  await top(page).getByText('费用明细').click()
  await page.waitForSelector(`${TOP} .bill-row`)
  await page.waitForTimeout(700)
  const tasks = await longTasks(page, async () => {
    // Loads all the rows first by scrolling 600 pixels at a time, then scrolls through the
    // complete list. Both count towards the long tasks.
    while ((await page.locator(`${TOP} .bill-row`).count()) < ROWS)
      await page.locator(`${TOP} .page-body`).evaluate((area) => void (area.scrollTop += 600))
    await scrollThrough(page, `${TOP} .page-body`)
  })
  report(`long tasks while scrolling ${ROWS} costs`, tasksText(tasks), '0')
}
