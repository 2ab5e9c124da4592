/*
 * Times the tap from the strip of owners' listings to the title of the older listing page. Each of
 * the five rounds ends back on the strip, with the listing out of the document.
 */
import { middle, ms, tapTo, type Bench } from './tools'

const LISTING = '[data-route="pages/houseDetail/secondDetails/index"]'

export default async function ({ page, report }: Bench) {
  await page.goto('/#/pages/houseDetail/more/used')
  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    await page.locator('.owners .card').first().waitFor()
    times.push(await tapTo(page, '.owners .card', `${LISTING} h1`))
    await page.locator(LISTING).getByRole('button', { name: '返回' }).click()
    await page.locator(LISTING).waitFor({ state: 'detached' })
  }
  report('tap on the strip to the title of the older listing page', ms(middle(times)), '150 ms')
}
