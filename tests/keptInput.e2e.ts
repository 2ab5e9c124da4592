import { expect, open, test, top } from './app'
import { button, formRow, isAt, start } from './taps'

const COOPERATIONS = '/pages/house/listing/mainList?type=2'

test('what was typed for one cooperation’s deal comes back in its form, and in no other', async ({ page }) => {
  const contract = formRow(page, '合同编号').locator('input')
  async function openDeal(at: number) {
    await open(page, COOPERATIONS)
    await button(page, '成交').nth(at).click()
    await isAt(page, 'dealForm')
  }
  await start(page, 'agent at 安居')
  await expect(top(page)).toBeVisible()
  await openDeal(0)
  await contract.fill('HT-1')
  await page.reload()
  await isAt(page, 'dealForm')
  await openDeal(1)
  await expect(contract).toHaveValue('')
  await openDeal(0)
  await expect(contract).toHaveValue('HT-1')
})

test('a registration outlasts a reload, without its identity and bank numbers', async ({ page }) => {
  const field = (label: string) => formRow(page, label).locator('input')
  await start(page, 'reader', '/pages/mi/registration/register')
  await field('开户银行').fill('海峡银行')
  await field('银行账号').fill('6222021001112340001')
  await field('运营负责人身份证号').fill('350203199001010018')
  await page.reload()
  await expect(field('开户银行')).toHaveValue('海峡银行')
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toMatch(/6222021001|3502031990/)
})
