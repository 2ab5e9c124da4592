/** A laptop without a touch screen: everything by mouse and keyboard. */
import { test, top } from './app'
import { button, isAt, start } from './taps'

test.use({ hasTouch: false, isMobile: false })

test('the mouse enters the pay password, and a slip is taken back', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/wallet/wallet')
  await isAt(page, 'payPassword/index')
  const keys = top(page).locator('.van-number-keyboard')
  for (const digit of '12399') await button(keys, digit).click()
  for (let slips = 0; slips < 2; slips++) await keys.locator('.van-key--delete').click()
  for (const digit of '456') await button(keys, digit).click()
  await button(page, '确认').click()
  await isAt(page, 'wallet/wallet')
})
