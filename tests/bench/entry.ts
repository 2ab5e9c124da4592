/*
 * Measures an agent's work on listings: opening one for editing, typing in a form with 100 photos,
 * and a valuation with its chart. The photos come from a made-up answer to the form's request.
 * `charts` counts requests for chart scripts from the login on, so its value before the valuation
 * also covers the two earlier parts.
 */
import { logIn, open, top } from '../app'
import { agentsRow, chooseCommunity } from '../entry'
import { formRow, press } from '../taps'
import { longTasks, middle, ms, tapTo, tasksText, type Bench } from './tools'

const DETAILS = '[data-route="pages/house/info/index"]'

export default async function ({ page, report }: Bench) {
  let charts = 0
  page.on('request', (request) => void (/\/drawing-/.test(request.url()) && charts++))
  await logIn(page, 'agent at 安居')
  await page.goto('/#/pages/house/listing/room/myRoom')
  await top(page).getByRole('searchbox').fill(agentsRow('住宅', '出售').room.name!)
  // Starts waiting before Enter is pressed, since a quick answer could otherwise arrive unnoticed.
  await Promise.all([page.waitForResponse(/search=/), page.keyboard.press('Enter')])
  await top(page).locator('.q-acts').getByRole('button', { name: '更多' }).first().click()
  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    // The menu was opened once, before the loop. Each round taps its first button, which is still
    // in the document after the return.
    times.push(await tapTo(page, '.q-acts-more button', `${DETAILS} .form-row`))
    await page.locator(DETAILS).getByRole('button', { name: '返回' }).click()
    await page.locator(DETAILS).waitFor({ state: 'detached' })
  }
  report('tap on 编辑 to a listing’s first rows', ms(middle(times)), '150 ms')

  // The names repeat after nine photos: 0 gives `living1-0`, 1 gives `living2-1`, and 9 gives
  // `living1-0` again.
  const SNT = Array.from({ length: 100 }, (_, at) => `seed/living${1 + (at % 3)}-${at % 9}.svg`)
  await page.route(/common\/get\/house\?/, (route) =>
    route.fulfill({ json: { message: 'success', data: { key: 'photos', SNT } } }),
  )
  await open(page, '/pages/house/listing/basicInformation')
  await page.locator('.van-dialog__confirm').click()
  // Index 99 is the hundredth tile, so typing can't begin before all photos have their place.
  await formRow(page, '室内图').locator('.tile').nth(99).waitFor()
  await top(page).getByLabel('标题').click()
  await page.waitForTimeout(1000)
  const tasks = await longTasks(page, () => page.keyboard.type('sunny flat by the lake', { delay: 60 }))
  report('typing beside 100 photos, tasks over 50 ms', tasksText(tasks), '0')

  await open(page, '/pages/house/purchaseTools/houseValuation/houseValuation')
  await top(page).getByText('填写房屋信息').waitFor()
  await chooseCommunity(page, '湖滨里')
  await top(page).getByLabel('面积').fill('96')
  const before = charts
  await press(page, '立即估值')
  await top(page).locator('.chart :is(canvas, svg)').waitFor()
  report('chart scripts before and after a valuation’s result', `${before}, ${charts}`, '0, 1')
}
