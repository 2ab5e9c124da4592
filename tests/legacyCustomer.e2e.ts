import type { Page } from '@playwright/test'
import { expect, open, test, top } from './app'
import { BOOK, card } from './customerBook'
import {
  answer,
  button,
  dialled,
  formRow,
  isAt,
  pick,
  press,
  refused,
  said,
  shows,
  start,
  tab,
  unanswered,
} from './taps'

const NAME = '贺先生'

async function send(page: Page, type: string, property: string) {
  const texts = { 姓名: NAME, 手机: '13700001234', 目的: '自住', 商圈: '湖滨商圈', 小区: '湖滨里', 工作地点: '软件园' }
  for (const [label, text] of Object.entries(texts)) await formRow(page, label).locator('input').fill(text)
  await formRow(page, '心理总价').locator('.picker-row').click()
  await said(page, '请先选择需求物业')
  for (const name of ['女士', type, property]) await top(page).getByRole('radio', { name, exact: true }).click()
  await formRow(page, '客户意愿').getByRole('radio').last().click()
  await pick(page, '委托来源', '网络端口', '同城')
  await pick(page, '心理总价', '价格区间', '300-500万')
  await pick(page, '居室', '3居', '4室')
  for (const label of ['客源分组', '贷款情况', '心理租金', '面积']) await pick(page, label)
  if (property !== '住宅') await pick(page, '心理单价')
  await press(page, '提交')
  await said(page, '请同意客服隐私')
  await top(page).getByText('同意', { exact: true }).click()
  await press(page, '提交')
}

async function enter(page: Page, type: string, property: string) {
  await send(page, type, property)
  // After a reload the form must not contain this customer again.
  await isAt(page, 'perfect')
  await page.reload()
  const kept = () => Object.entries(localStorage).filter(([key]) => key.startsWith('quorvi:input:'))
  expect(JSON.stringify(await page.evaluate(kept))).not.toContain(NAME)
  await press(page, '立即查看')
  await expect(top(page).locator('.customer').first()).toContainText(NAME)
  await open(page, `${BOOK}/myCustomer`)
}

test('the older form stores a customer, who can then be edited', async ({ page }) => {
  await start(page, 'agent at 安居', `${BOOK}/add`)
  await enter(page, '买二手', '住宅')
  await expect(card(page, NAME)).toContainText('300-500万·1-50㎡·3居-3居')
  await button(card(page, NAME), '编辑').click()
  for (const text of ['优质客户', '无贷款', '网络端口-同城', '自住', '湖滨商圈', '湖滨里'])
    await expect(top(page)).toContainText(text)
  await expect(top(page).getByRole('radio', { name: '女' })).toBeChecked()
  await expect(top(page).getByLabel('工作地点')).toHaveValue('软件园')
  await press(page, '保存')
  await answer(page)
  await said(page, '已保存')
})

test('a lost answer, a second tap and a left page store one customer, and the form is empty afterwards', async ({
  page,
}) => {
  await start(page, 'agent at 安居')
  await open(page, `${BOOK}/add`)
  await unanswered(page, /client\/enter/, async () => {
    await send(page, '买二手', '住宅')
    await said(page, '创建失败')
  })
  await page.route(/client\/enter/, async (route) => {
    await page.waitForTimeout(2000)
    await route.continue()
  })
  const again = page.waitForRequest(/client\/enter/)
  await press(page, '提交')
  await again
  await open(page, '/pages/mi/homePage/setUp')
  await expect(page.locator('[data-route$="Customer/add"]')).toHaveCount(0)
  await isAt(page, 'setUp')
  await open(page, `${BOOK}/myCustomer`)
  await expect(card(page, NAME)).toHaveCount(1)
})

test('the copy of the older form passes its values to a page that reports no success', async ({ page }) => {
  await start(page, 'agent at 安居', `${BOOK}/addtwo`)
  await enter(page, '租赁', '商铺')
  await expect(card(page, NAME)).toContainText('租赁商铺:1-5000元/月')

  await open(page, `${BOOK}/edit`)
  await isAt(page, 'edit')
  await page.reload()
  await expect(formRow(page, '姓名')).toContainText(NAME)
  await press(page, '提交')
  const marked = top(page).locator('.form-row:has(.error)')
  await expect(marked).toHaveCount(14)
  for (let left = 14; left; left--) {
    await marked.first().locator('.picker-row').click()
    const sheet = page.locator('.van-popup:visible')
    await sheet.waitFor()
    if (await sheet.locator('.chips').count()) await sheet.locator('.chips button').first().click()
    await sheet.getByRole('button', { name: /^确[定认]$/ }).click()
    await expect(sheet).toHaveCount(0)
  }
  await top(page).getByText('同意', { exact: true }).click()
  await press(page, '提交')
  await said(page, '暂未开放')
  await isAt(page, 'edit')
})

test('the older lists of customers serve the customer of each card', async ({ page }) => {
  await start(page, 'agent at 安居', `${BOOK}/index?type=6`)
  await expect(card(page, '谢先生')).toBeVisible()
  expect(await dialled(page, () => button(card(page, '谢先生'), '打电话').click())).toBe('13800001183')
  await tab(page, '租赁').click()
  await expect(card(page, '林先生')).toBeVisible()
  await expect(card(page, '谢先生')).toHaveCount(0)

  await open(page, `${BOOK}/index?type=7`)
  await expect(card(page, '许先生')).toContainText(/合作人: *庄永辉业绩比例: *60%/)
  await button(card(page, '许先生'), '终止合作').click()
  await page.getByPlaceholder('请输入终止原因').fill('客户已买房')
  await refused(page, '/mechanism/cooperate', () => press(page, '确认'), '已终止')
  await press(page, '确认')
  await said(page, '已终止')
  await expect(card(page, '许先生')).toHaveCount(0)
  await expect(card(page, '吴先生')).toBeVisible()

  await open(page, `${BOOK}/index?type=8`)
  await expect(card(page, '邱女士')).toBeVisible()
  const claim = () =>
    button(card(page, '蔡女士'), '认领')
      .click()
      .then(() => answer(page))
  await refused(page, '/mechanism/claim', claim, '认领成功')
  await claim()
  await expect(card(page, '蔡女士')).toHaveCount(0)
  await expect(card(page, '邱女士')).toBeVisible()

  await open(page, `${BOOK}/index?type=5`)
  await button(card(page, '王先生'), '查看详情').click()
  await isAt(page, 'customerDetails')
  await shows(page, '王先生')
})
