/*
 * Pays for rewards and a membership in a browser, from the choice of the sum to the result. Tests
 * that pay from the wallet compare the balance before and after, so a wrong or double charge
 * shows. `openReward` needs a logged-in user, and `confirm` follows once the sum and the means of
 * payment are chosen. `rewardFromWallet` joins these steps and leaves the password to the test.
 */
import type { Page } from '@playwright/test'
import { enterPayPassword, expect, logIn, phones, test, top } from './app'
import { idOf } from './circle'
import { answer, button, coins, field, payFromWallet, press, said, start, toast, translate } from './taps'

/**
 * Opens the first recommended item whose `news_type` is 0. If the first page of the feed has none,
 * the test fails here.
 */
async function openReward(page: Page) {
  const feed = await page.request.get('/app/v2/news/recommend/list?page=1')
  const { data } = (await feed.json()) as { data: { uuid: string; news_type: number }[] }
  const { uuid } = data.find(({ news_type }) => news_type === 0)!
  await page.goto(`/#/pages/home/informationDetails/index?uuid=${uuid}`)
  await top(page).getByText('赞赏作者').click()
  await expect(page.getByText('选择赞赏金额')).toBeVisible()
}

/**
 * Paying takes two clicks: the second button answers the question that the first one raises.
 */
async function confirm(page: Page) {
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.getByRole('button', { name: '确定' }).click()
}

/** Starts to pay a reward from the wallet, and stops at the page for the pay password. Returns the balance in coins. */
async function rewardFromWallet(page: Page): Promise<number> {
  await logIn(page, 'admin')
  await openReward(page)
  const before = await coins(page)
  await page.getByText('₮20', { exact: true }).click()
  await page.getByRole('radio', { name: '钱包支付' }).click()
  await confirm(page)
  return before
}

test('a reward from the wallet asks for the pay password, and is charged once', { tag: '@plain' }, async ({ page }) => {
  const before = await rewardFromWallet(page)
  await enterPayPassword(page, '654321')
  await said(page, '支付密码错误，请重试')
  await answer(page, '重试')
  // The wrong password must cost nothing. The last check uses the same `before`, so a charge for
  // both attempts would show there as 40 instead of 20.
  expect(await coins(page)).toBe(before)
  await enterPayPassword(page)
  await said(page, '支付成功')
  expect(await coins(page)).toBe(before - 20)
})

test('a first payment lets the user set a pay password, and then continues', async ({ page }) => {
  await logIn(page, 'fresh')
  await openReward(page)
  await page.getByRole('radio', { name: '钱包支付' }).click()
  await confirm(page)
  await expect(top(page).getByText('支付密码设置说明：')).toBeVisible()
  await enterPayPassword(page, '258036')
  await expect(top(page).getByText('请再次填写以确认。')).toBeVisible()
  await enterPayPassword(page, '258036')
  // The user has too little money, and this message shows that the payment went on by itself after
  // the password was set.
  await said(page, '支付余额不足')
})

test('a payment continues after a forgotten pay password was replaced', async ({ page }) => {
  const before = await rewardFromWallet(page)
  await press(page, '忘记密码')
  await field(page, '请输入手机号').fill(phones.admin)
  await press(page, '获取验证码')
  await said(page, '验证码已发送')
  await field(page, '请输入验证码').fill('123456')
  await press(page, '确认')
  // Each tip is awaited before typing, so that the second entry doesn't land in the first step.
  for (const tip of [/^请设置Quorvi支付密码/, '请再次填写以确认。']) {
    await said(page, tip)
    await enterPayPassword(page, '258036')
  }
  await said(page, '支付成功')
  expect(await coins(page)).toBe(before - 20)
})

test('a reward through another app succeeds only after the money has arrived', async ({ page }) => {
  await logIn(page, 'agent')
  await openReward(page)
  await confirm(page)
  await page.getByRole('button', { name: '已付未到账' }).click()
  // The other app reports a payment, but the money hasn't arrived, so it must count as failed.
  await said(page, '微信支付失败')

  await top(page).getByText('赞赏作者').first().click()
  await page.getByText('₮50', { exact: true }).click()
  // Some back ends send the state of an order as a text.
  await page.setExtraHTTPHeaders({ 'x-disturb': 'texts /order' })
  await confirm(page)
  await page.getByRole('button', { name: '支付成功' }).click()
  await expect(toast(page, '支付成功')).toBeAttached()
})

test('a coupon can be chosen with the keyboard, and lowers the price', async ({ page }) => {
  await start(page, 'reader', `/pages/circle/punch?id=${idOf('房贷算清楚')}`)
  const before = await coins(page)
  await press(page, '立即加入')
  const sum = page.locator('.pay-sum b')
  await expect(sum).toHaveText('₮168')
  await button(page, /^优惠/).press('Enter')
  await button(page, '入圈立减券').press('Enter')
  // The coupon takes 20 off: 168 - 20 = 148. The wallet must lose the same sum.
  await expect(sum).toHaveText('148')
  await payFromWallet(page)
  await said(page, '支付成功')
  expect(await coins(page)).toBe(before - 148)
})

test('the amount to pay follows the choice on a translated page', async ({ page }) => {
  await logIn(page, 'admin')
  await openReward(page)
  await translate(page)
  // Chosen only after the translation, to show that the sum still changes once the texts have been
  // replaced.
  await page.getByText('₮20', { exact: true }).click()
  await expect(page.locator('.pay-sum')).toContainText('₮20')
})
