import { logIn, top } from '../app'
import { middle, ms, tapTo, type Bench } from './tools'

const DICTIONARY = '[data-route="pages/mi/properties/index"]'

export default async function ({ page, report }: Bench) {
  const charts: string[] = []
  page.on('request', (request) => /\/drawing-/.test(request.url()) && charts.push(request.url()))
  await logIn(page, 'admin at 安居')
  await page.goto('/#/pages/mi/common/houseMore')
  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    await page.getByText('楼盘字典').waitFor()
    times.push(await tapTo(page, '.tool-grid button:nth-child(8)', `${DICTIONARY} article`))
    await page.waitForLoadState('networkidle')
    await page.locator(DICTIONARY).getByRole('button', { name: '返回' }).click()
    await page.locator(DICTIONARY).waitFor({ state: 'detached' })
  }
  report('tap on the building dictionary to its first card', ms(middle(times)), '150 ms')

  report('chart scripts before the market index opens', String(charts.length), '0')
  // The figures must be shown before the code for charts has loaded.
  await page.route(/\/drawing-/, () => {})
  await page.getByText('楼市指数').click()
  const shown = top(page).locator('[data-state="shown"]').getByText('均价(元/平)')
  report(
    'market figures that wait for the charts',
    await shown.waitFor().then(
      () => '0',
      () => 'all',
    ),
    '0',
  )
}
