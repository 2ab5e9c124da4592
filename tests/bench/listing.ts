/*
 * Measures the pool of all listings for an agent: the time from the tap to the first card, the
 * region tables requested by then, and the long tasks while changing tabs. The loop leaves the
 * pool open after its last round, because the tabs are measured there.
 */
import { logIn, top } from '../app'
import { longTasks, middle, ms, tapTo, tasksText, type Bench } from './tools'

const POOL = '[data-route="pages/house/listing/room/wholeroom"]'

export default async function ({ page, report }: Bench) {
  await logIn(page, 'agent at 安居')
  await page.goto('/#/pages/mi/common/houseMore')
  const regionFiles: string[] = []
  page.on('request', (request) => /areaTree|division/.test(request.url()) && regionFiles.push(request.url()))
  // `tapTo` finds its target with `querySelector`, which can't search by text, so the entry gets
  // an id.
  await page.getByText('全部房源').evaluate((entry) => (entry.id = 'whole'))

  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    if (round) await page.locator(POOL).getByRole('button', { name: '返回' }).click()
    await page.locator(POOL).waitFor({ state: 'detached' })
    times.push(await tapTo(page, '#whole', `${POOL} .card`))
  }
  report('tap on 全部房源 to its first card', ms(middle(times)), '150 ms')
  report('region tables loaded before that card', String(regionFiles.length), '0')

  await page.waitForLoadState('networkidle')
  const tasks = await longTasks(page, async () => {
    for (const name of ['买卖', '租赁', '商办', '全部']) {
      await top(page).getByRole('tab', { name }).click()
      // Waits for the tab's content before the next tap, so that each change is carried out in
      // full.
      await page.locator(`${POOL} [data-state=shown]`).waitFor()
    }
  })
  report("changing through the pool's tabs, tasks over 50 ms", tasksText(tasks), '0')
}
