import type { Page, Route } from '@playwright/test'
import { builderAgency } from '../server/samples/cast'
import { enterPayPassword, expect, logIn, open, test, top } from './app'
import { box, enterCode, fillRegistration, pickPicture, pictures } from './registration'
import { answer, button, coins, formRow, isAt, pick, refused, said, shows, start, tap } from './taps'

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
  await refused(page, '/MECHANISM_REGISTER/sms', () => button(page, '获取验证码').click(), '验证码发送成功')
  await fillRegistration(page)
  for (const [name, text] of Object.entries({
    公司全称: '厦门晴川里房产经纪有限公司',
    组织机构代码: '91350203MA2XQ10000',
    公司地址: '厦门市思明区湖滨南路128号',
    公司法人姓名: '陈一舟',
    运营负责人身份证号: /^35020319900101001.$/,
  }))
    await expect(box(page, name)).toHaveValue(text)
  await expect(top(page)).toContainText('认证费用：300元')
  const before = await coins(page)

  await refused(page, '/mechanism/register', () => button(page, '提交').click())
  await expect(page.getByRole('button', { name: '确认支付' })).toHaveCount(0)
  registrations = 0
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
  expect(await coins(page)).toBe(before - 300)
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

test('an agency’s data can be changed, and a new legal representative must be certified', async ({ page }) => {
  await logIn(page, 'manager at 澜湾')
  await page.goto(`/#/pages/mi/certification/publish/institutionInfo?id=${builderAgency.uuid}`)
  async function change(label: string, value: string) {
    await button(page, '编辑').click()
    await expect(box(page, '银行账号')).toHaveValue(builderAgency.bank_num!)
    await box(page, label).fill(value)
    await enterCode(page)
    const submit = () =>
      button(page, '提交')
        .click()
        .then(() => answer(page))
    await refused(page, `/mechanism/${builderAgency.uuid}/update`, submit, '修改成功')
    await submit()
  }
  await change('机构品牌简介', '十二年，十个社区。')
  await said(page, '修改成功')
  await isAt(page, 'institutionInfo')
  await expect(top(page)).toContainText('机构品牌简介： 十二年，十个社区。')

  await change('公司法人姓名', '叶承泽')
  await tap(page, '微信支付', '确认支付')
  await answer(page)
  await page.getByRole('button', { name: '支付成功' }).click()
  await isAt(page, 'institutionInfo')
  await expect(top(page)).toContainText('公司法人姓名： 叶承泽')
  await expect(top(page)).toContainText('机构品牌简介： 十二年，十个社区。')
})

test('only its owner sees the number and the picture of a qualification', async ({ page, anotherPhone }) => {
  const facts = { 资质名称: '高级心理咨询师', 补充说明: '十年经验' }
  const secrets = { 资料编号: 'XL20260417', 资料期限: '2031-04-17' }
  await start(page, 'reader', '/pages/mi/authentication/list')
  await shows(page, '实名认证', '已完成', '资质认证', '去认证')
  await tap(page, '资质认证')
  await isAt(page, 'authentication/qualification')
  await pick(page, '资质类型', '医疗卫生', '心理')
  await pickPicture(button(page, '上传图片'))
  for (const [name, text] of Object.entries({ ...facts, ...secrets })) await box(page, name).fill(text)
  await expect(top(page).locator('footer')).toHaveText('提交')
  await refused(page, '/user/qualification', () => button(page, '提交').click(), '认证成功')
  await button(page, '提交').click()
  await said(page, '认证成功')
  await isAt(page, 'authentication/list')
  await shows(page, '资质认证', '已完成')
  await tap(page, '资质认证')
  const all = { 资质类型: '心理', ...facts, ...secrets }
  for (const [label, text] of Object.entries(all)) await expect(formRow(page, label)).toContainText(text)
  await expect(formRow(page, '认证资料').locator('img')).toBeVisible()

  const other = await anotherPhone()
  await start(other, 'agent', '/pages/mi/information/ownHomepage?id=1001')
  await tap(other, facts.资质名称)
  for (const [label, text] of Object.entries(facts)) await expect(formRow(other, label)).toContainText(text)
  await expect(top(other)).not.toContainText(/资料编号|资料期限|认证资料:/)
})
