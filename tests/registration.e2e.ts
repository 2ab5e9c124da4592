import type { Page, Route } from '@playwright/test'
import { enterPayPassword, expect, logIn, open, test, top } from './app'
import { box, enterCode, fillRegistration, pickPicture, pictures } from './registration'
import { button, isAt, said } from './taps'

const FORM = '/pages/mi/registration/register'

async function confirmFee(page: Page) {
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /payPassword/)
}
async function submitToPassword(page: Page) {
  await button(page, '提交').click()
  await confirmFee(page)
}

test('an agency is registered once, paid for, and passes its review', async ({ page }) => {
  test.slow()
  let registrations = 0
  page.on('request', (request) => (registrations += Number(request.url().endsWith('/mechanism/register'))))
  await logIn(page, 'reader')
  await page.goto('/#/pages/mi/homePage/switchInstitution')
  await button(page, '创建机构').click()
  await button(page, '提交').click()
  await said(page, '请输入验证码')
  await fillRegistration(page)
  await expect(box(page, '公司全称')).toHaveValue('厦门晴川里房产经纪有限公司')

  await submitToPassword(page)
  await page.goBack()
  await submitToPassword(page)
  expect(registrations).toBe(1)

  await page.goBack()
  await isAt(page, 'registration/register')
  await box(page, '手机验证码').fill('654321')
  await expect(box(page, '手机验证码')).toHaveValue('654321')
  // The reload ends the countdown, so that the next SMS code can be requested at once.
  await page.reload()
  await expect(box(page, '手机验证码')).toBeVisible()
  await box(page, '公司全称').fill('厦门晴川居房产经纪有限公司')
  await button(page, '提交').click()
  await said(page, '请输入验证码')
  await box(page, '银行账号').fill('6222021001')
  await box(page, '运营负责人身份证号').fill('11010519491231002X')
  await enterCode(page)
  await button(page, '提交').click()
  await page.locator('.pay-sheet').getByRole('button', { name: '关闭' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /switchInstitution/)
  expect(registrations).toBe(2)

  // The fee can be paid later, without filling in the form again.
  await open(page, '/pages/mi/certification/index')
  await expect(top(page)).toHaveAttribute('data-route', /certification\/index/)
  await top(page).getByText('待支付').click()
  await confirmFee(page)
  await enterPayPassword(page)
  await expect(top(page).getByText('审核中')).toBeVisible()
  // The form was kept until the payment.
  await open(page, FORM)
  await expect(box(page, '公司全称')).toHaveValue('厦门晴川居房产经纪有限公司')
  await button(page, '提交').click()
  await said(page, '已支付，无需重复支付')
  await expect(async () => {
    await page.reload()
    await expect(
      top(page)
        .getByText(/晴川居/)
        .first(),
    ).toBeVisible()
    expect(await top(page).getByText('审核中').count()).toBe(0)
  }).toPass()
})

test('an agency that the server has lost is registered again instead of being paid for', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${FORM}`)
  await fillRegistration(page)
  await submitToPassword(page)
  await page.goBack()
  await isAt(page, 'registration/register')
  await page.route(/\/mechanism\/\d+\/info/, (route) =>
    route.fulfill({ status: 404, json: { message: '未查询到该机构' } }),
  )
  await button(page, '提交').click()
  await said(page, '请重新获取验证码并提交')
  await expect(box(page, '手机验证码')).toHaveValue('')
})

test('a document counts only while its picture is stored and recognised', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(`/#${FORM}`)
  await pickPicture(button(page, '上传人像页').first(), pictures.back)
  await said(page, '请上传身份证人物页')
  await expect(button(page, '删除图片')).toHaveCount(0)

  await page.route('**/_platform/oss/**', (route) => route.abort(), { times: 1 })
  await pickPicture(button(page, '上传营业执照'))
  const nextReading = () => new Promise<Route>((resolve) => void page.route('**/ocr/recognize', resolve, { times: 1 }))
  const asked = nextReading()
  await button(page, '上传失败').click()
  const held = await asked
  await expect(top(page).locator('footer')).toHaveText('上传中')

  await button(page, '删除图片').click()
  await box(page, '公司全称').fill('自己写的')
  await Promise.all([page.waitForResponse('**/ocr/recognize'), held.continue()])
  await pickPicture(button(page, '上传营业执照'), pictures.front)
  await said(page, '请上传营业执照')
  await expect(box(page, '公司全称')).toHaveValue('自己写的')

  const reading = nextReading()
  await pickPicture(button(page, '上传营业执照'))
  const late = await reading
  await box(page, '公司全称').fill('读图时写的')
  await late.continue()
  await expect(box(page, '组织机构代码')).not.toHaveValue('')
  await expect(box(page, '公司全称')).toHaveValue('读图时写的')
})
