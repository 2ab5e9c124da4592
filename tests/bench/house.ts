/*
 * Times the tap from the list of second-hand homes to a listing's headline five times, then
 * scrolls the last listing opened, which is why the loop goes back at the start of a round and not
 * at its end.
 */
import { logIn } from '../app'
import { longTasks, middle, ms, scrollThrough, tapTo, tasksText, type Bench } from './tools'

const LISTING = '[data-route="pages/houseDetail/roomDetail/index"]'

export default async function ({ page, report }: Bench) {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/eightPage/secondHouse?city=350200&cityName=厦门市')
  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    if (round) await page.locator(LISTING).getByRole('button', { name: '返回' }).click()
    await page.locator(LISTING).waitFor({ state: 'detached' })
    await page.locator('.rooms .card').first().waitFor()
    times.push(await tapTo(page, '.rooms .card', `${LISTING} h1`))
    // Lets the listing's own cards arrive, so that their loading doesn't run into the next round.
    await page.locator(`${LISTING} .rooms .card`).first().waitFor()
  }
  report('tap on a listing to its headline', ms(middle(times)), '150 ms')

  await page.waitForLoadState('networkidle')
  const tasks = await longTasks(page, () => scrollThrough(page, `${LISTING} .page-body`))
  report('scrolling a listing to its end, tasks over 50 ms', tasksText(tasks), '0')
}
