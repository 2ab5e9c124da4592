import type { Page, Route } from '@playwright/test'
import { sumOf } from '../src/utils/money'
import { enterPayPassword, expect, goBack, logIn, open, test, top, type Account } from './app'
import {
  answer,
  backTo,
  chooseFiles,
  formRow,
  isAt,
  labelled,
  payFromWallet,
  refused,
  said,
  shown,
  start,
  tap,
  toast,
  unanswered,
  walletFigure,
} from './taps'

const WALLET = 'pages/mi/homePage/wallet'
const rows = (page: Page) => top(page).locator('.bill-row:not(.heads)')
const amount = async (page: Page, name: string) => Number((await walletFigure(page, name).innerText()).replace('₮', ''))
const expectAmount = (page: Page, name: string, ...parts: number[]) =>
  expect.poll(() => amount(page, name)).toBe(sumOf(parts))

async function walletShown(page: Page) {
  await isAt(page, 'wallet/wallet')
  await expect(top(page).locator('.q-panel').first()).toHaveAttribute('data-state', 'shown')
}

async function openWallet(page: Page, account: Account) {
  await start(page, account)
  await tap(page, '我的', '我的钱包')
  await enterPayPassword(page)
  await walletShown(page)
}

test('a recharge adds its coins, and a cancelled or unconfirmed one adds none', async ({ page }) => {
  await openWallet(page, 'reader')
  const coins = await amount(page, 'Quorvi币')
  for (const [name, sum] of Object.entries({ 提现中: 800, 待结算: 560, 冻结款: 50 }))
    await expectAmount(page, name, sum)
  const largest = (name: string) =>
    top(page)
      .locator('.q-panel', { hasText: `${name}概览` })
      .locator('li')
      .first()
  await expect(largest('收益')).toHaveText(/付费圈子\s*11152$/)
  await expect(largest('费用')).toHaveText(/付费圈子\s*527$/)
  await tap(page, '充值', '确认支付')
  await said(page, '请选择充值金额')
  await tap(page, '₮30', '确认支付')
  await said(page, '请选择支付方式')
  await tap(page, '微信支付', '确认支付')
  await page.getByRole('button', { name: '支付成功' }).click()
  await expectAmount(page, 'Quorvi币', coins, 30)

  await top(page).getByRole('button', { name: '充值', exact: true }).click()
  await tap(page, '其他金额')
  await expect(top(page).getByPlaceholder('请输入充值金额')).toBeFocused()
  await page.keyboard.type('12.5')
  await tap(page, '确认', '确认支付')
  await page.getByRole('dialog', { name: '模拟收银台' }).getByRole('button', { name: '取消', exact: true }).click()
  await expect(toast(page, '支付失败')).toBeAttached()
  await tap(page, '确认支付')
  await page.getByRole('button', { name: '已付未到账' }).click()
  await page.getByRole('button', { name: '确认已支付' }).click()
  await said(page, '支付未成功')
  await expectAmount(page, 'Quorvi币', coins, 30)

  await tap(page, '充值记录')
  await expect(rows(page).first()).toHaveText(/^12\.5.*支付失败/)
  await expect(rows(page).nth(2)).toHaveText(/^30.*支付成功/)
})

test.describe('on an iPhone', () => {
  test.use({ userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X)' })

  test('a recharge adds the coins that its tile shows', async ({ page }) => {
    await logIn(page, 'reader')
    await page.goto(`/#/${WALLET}/wallet`)
    await enterPayPassword(page)
    await walletShown(page)
    const coins = await amount(page, 'Quorvi币')
    await tap(page, '充值', '₮7.00', '支付宝', '确认支付')
    await expect(page.getByRole('dialog', { name: '模拟收银台' })).toContainText('¥10.00')
    await page.getByRole('button', { name: '支付成功' }).click()
    await expectAmount(page, 'Quorvi币', coins, 7)
  })
})

test('no address opens the wallet without the pay password', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/home/informationDetails/orderPage')
  await tap(page, '查看')
  await isAt(page, 'wallet/payPassword/index')
  await expect(page.locator('.page')).toHaveCount(2)
  await goBack(page)
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/informationDetails/orderPage')

  await open(page, `/${WALLET}/payPassword/index?type=6`)
  await expect(shown(page, '修改密码')).toBeVisible()
})

test('a withdrawal needs a linked bank card, and keeps the typed amount meanwhile', async ({ page }) => {
  await openWallet(page, 'agent')
  const balance = await amount(page, '余额')
  // Refuses the next request that matches `call`, as if the user had to enter the pay password again.
  const lapse = (call: RegExp) =>
    page.route(call, (route) => route.fulfill({ status: 461, json: { message: '请先输入密码' } }), { times: 1 })
  await lapse(/withdrawal\/info$/)
  await tap(page, '提现')
  await enterPayPassword(page)
  await tap(page, '全部提现')
  await expect(labelled(page, '提现金额')).toHaveValue(String(balance))
  await labelled(page, '提现金额').fill('100')
  await tap(page, '确认提现')
  await said(page, '请先绑定银行卡')
  await tap(page, '请绑定银行卡')
  await expect(formRow(page, '持卡人姓名')).toContainText('林晓雯')
  await labelled(page, '银行卡号').fill('62220')
  await tap(page, '确认提交')
  await said(page, '银行卡号不正确')
  await labelled(page, '银行卡号').fill('6222021001112340001')
  await tap(page, '确认提交')
  await expect(top(page).getByRole('button', { name: '6222021001112340001' })).toBeVisible()
  await lapse(/order\/withdraw$/)
  await tap(page, '确认提现')
  await enterPayPassword(page)
  await isAt(page, 'withdraw/index')
  await expect(labelled(page, '提现金额')).toHaveValue('100')
  await top(page).getByRole('button', { name: '确认提现' }).dblclick()
  await expect(labelled(page, '提现金额')).toHaveValue('')

  await goBack(page)
  await expectAmount(page, '余额', balance, -100)
  await expectAmount(page, '提现中', 100)
  await tap(page, '提现记录')
  await expect(rows(page).filter({ hasText: '提现中' })).toHaveCount(1)

  await lapse(/my\/wallet/)
  await open(page, `/${WALLET}/wallet`)
  await enterPayPassword(page)
  await walletShown(page)
})

async function uploadInvoice(page: Page) {
  const invoice = { name: '专票.ofd', mimeType: 'application/ofd', buffer: Buffer.from('ofd') }
  await chooseFiles(shown(page, '+上传发票'), invoice)
  await expect(shown(page, '专票.ofd')).toBeVisible()
  await expect(top(page).getByText('上传中')).toHaveCount(0)
}

test('an agency saves an application with an uploaded invoice, and then withdraws with a posted one', async ({
  page,
}) => {
  await openWallet(page, 'admin at 安居')
  const balance = await amount(page, '余额')
  await tap(page, '提现', '确认提现')
  await said(page, '请上传发票')
  await uploadInvoice(page)
  await tap(page, '保存')
  await said(page, '保存成功')
  await goBack(page)
  await expectAmount(page, '余额', balance)

  await tap(page, '提现')
  await expect(shown(page, '专票.ofd')).toBeVisible()
  await tap(page, '邮寄发票')
  const address = { 收件人: '王芳', 联系电话: '13912345678', 回寄地址: '湖滨南路1号' }
  for (const [name, text] of Object.entries(address)) await labelled(page, name).last().fill(text)
  await tap(page, '确认提交')
  await unanswered(page, /order\/withdraw/, async () => {
    await tap(page, '保存')
    await said(page, '网络连接失败，请稍后再试')
  })
  // The server has saved the application, although its answer was lost. The withdrawal must still work. It takes the
  // whole balance, so the form then shows 0元 as the amount of the next withdrawal.
  const [sent] = await Promise.all([page.waitForRequest(/order\/withdraw$/), tap(page, '确认提现')])
  expect(sent.postDataJSON()).toMatchObject({
    user_name: '王芳',
    user_phone: '13912345678',
    user_address: '湖滨南路1号',
  })
  await expect(shown(page, '提现金额：0元')).toBeVisible()
  await expect(shown(page, '专票.ofd')).toBeHidden()
  await goBack(page)
  await expectAmount(page, '提现中', balance)
})

const BANK_ACCOUNT = '6222021001112340001'

/** Opens the withdrawal form and fills it in. Returns the sum. */
async function fillWithdrawal(page: Page, account: Account): Promise<number> {
  await openWallet(page, account)
  const balance = await amount(page, '余额')
  await tap(page, '提现')
  if (account === 'agent') {
    await tap(page, '请绑定银行卡')
    await labelled(page, '银行卡号').fill(BANK_ACCOUNT)
    await tap(page, '确认提交')
    // The form has loaded again.
    await expect(shown(page, BANK_ACCOUNT)).toBeVisible()
    await labelled(page, '提现金额').fill('100')
    return 100
  }
  await uploadInvoice(page)
  return balance
}

async function withdrawUnanswered(page: Page, arrives = true) {
  const failure = '网络连接失败，请稍后再试'
  const withdraw = async () => {
    await tap(page, '确认提现')
    await said(page, failure)
  }
  await unanswered(page, /order\/withdraw$/, withdraw, arrives)
  await expect(page.getByText(failure)).toHaveCount(0)
}

for (const [account, limit] of [
  ['agent', '提现金额不能小于100元'],
  ['admin at 安居', '提现金额不能小于1000元'],
] as const) {
  test(`a second tap after a lost answer withdraws nothing more for ${account} @plain`, async ({ page, program }) => {
    const sum = await fillWithdrawal(page, account)
    await withdrawUnanswered(page)
    await tap(page, '确认提现')
    await said(page, /提现.*申请成功/)
    // The local back end repeats its first answer. The plain one refuses the retry, and the page closes.
    if (program.includes('plain')) {
      await isAt(page, 'wallet/wallet')
      await tap(page, '提现')
    }
    await tap(page, '确认提现')
    await said(page, limit)
    await goBack(page)
    await expectAmount(page, '提现中', sum)
  })

  test(`after a lost answer, ${account} is told once and sees the next withdrawal @plain`, async ({ page }) => {
    const sum = await fillWithdrawal(page, account)
    const entered = account === 'agent' ? labelled(page, '提现金额') : shown(page, '专票.ofd')
    const openAgain = async () => {
      await goBack(page)
      await walletShown(page)
      await tap(page, '提现')
    }
    // The request hasn't reached the server, so the form still shows it.
    await withdrawUnanswered(page, false)
    await openAgain()
    await (account === 'agent' ? expect(entered).toHaveValue('100') : expect(entered).toBeVisible())

    await withdrawUnanswered(page)
    if (account === 'agent') {
      // Also a form that stays open shows the next withdrawal.
      await tap(page, BANK_ACCOUNT)
      await isAt(page, 'withdraw/bankInfo')
      await goBack(page)
    } else await openAgain()
    const warning = page.getByRole('dialog', { name: `上次的提现（${sum}元）可能已申请成功，请先查看提现记录` })
    await expect(warning).toBeVisible()
    await answer(page)
    await tap(page, '确认提现')
    await said(page, limit)

    if (account === 'agent') {
      await entered.fill('100')
      await withdrawUnanswered(page)
      await openAgain()
      await expect(warning).toBeVisible()
      await answer(page)
      await expect(entered).toHaveValue('')
    }
    await openAgain()
    await tap(page, '确认提现')
    await said(page, limit)
    await expect(warning).toHaveCount(0)
    await goBack(page)
    await expectAmount(page, '提现中', account === 'agent' ? 200 : sum)
  })
}

test('an amount that was sent isn’t offered again after another tab has shown the warning', async ({
  page,
  anotherTab,
}) => {
  await fillWithdrawal(page, 'agent')
  await withdrawUnanswered(page)
  const other = await anotherTab()
  await other.goto(`/#/${WALLET}/withdraw/index`)
  await answer(other)
  await expect(labelled(other, '提现金额')).toHaveValue('')
  await goBack(page)
  await walletShown(page)
  await tap(page, '提现')
  await expect(labelled(page, '提现金额')).toHaveValue('')
})

test('an invoice covers two orders, with a title that is added on the way', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto(`/#/${WALLET}/billList?type=FP`)
  const open = top(page).locator('.amount b')
  await expect(open).toHaveText(/^￥[1-9]/)
  const before = Number((await open.innerText()).slice(1))
  await tap(page, '立即开票')
  await isAt(page, 'wallet/compents/invoiceOrder')
  await expect(rows(page).nth(2)).toBeVisible()
  const [first, second] = await rows(page).allTextContents()
  for (const at of [1, 2]) await rows(page).nth(at).click()
  await tap(page, '去开票')
  await labelled(page, '电子邮箱').fill('wang.fang@example.com')
  await goBack(page)
  await isAt(page, 'wallet/compents/invoiceOrder')
  await tap(page, '去开票')
  await expect(labelled(page, '电子邮箱')).toHaveValue('wang.fang@example.com')
  await tap(page, '申请')
  await said(page, '身份证名称不能为空')
  const sum = Number(await top(page).locator('.q-price').innerText())

  await top(page).getByRole('button', { name: '选择身份证名称' }).click()
  await tap(page, '添加抬头')
  await isAt(page, 'wallet/invoiceTitle/titleEdit')
  for (const [name, text] of Object.entries({
    身份证名称: '李明',
    身份证号: '350203199001010017',
    电子邮箱: 'li.ming@example.com',
  }))
    await labelled(page, name).fill(text)
  await refused(page, '/bill/create/title', () => tap(page, '保存'), '保存成功')
  await tap(page, '保存')
  await isAt(page, 'wallet/invoice')
  await tap(page, '李明')
  await expect(labelled(page, '身份证号')).toHaveValue('350203199001010017')
  await expect(labelled(page, '电子邮箱')).toHaveValue('li.ming@example.com')
  await refused(page, '/bill/apply', () => tap(page, '申请'))
  await tap(page, '申请')

  await isAt(page, 'wallet/billList')
  await expect(rows(page).first()).toContainText(new RegExp(`李明.*¥${sum}`))
  await expect(open).toHaveText(`￥${sumOf([before, -sum])}`)
  const document = page.context().waitForEvent('response', (answer) => answer.url().endsWith('.pdf'))
  await rows(page).first().getByText('下载').click()
  expect((await document).headers()['content-type']).toBe('application/pdf')
  await tap(page, '立即开票')
  await isAt(page, 'wallet/compents/invoiceOrder')
  await expect(rows(page).first()).toHaveText(first!)
  await expect(rows(page).nth(1)).not.toHaveText(second!)
  await tap(page, '全选')
  for (const at of [0, 2]) await expect(rows(page).nth(at).getByRole('checkbox')).toBeChecked()
})

test('an agency requests a special invoice for its own name', async ({ page }) => {
  await start(page, 'admin at 安居', `/${WALLET}/billList?type=FP`)
  await tap(page, '立即开票')
  await isAt(page, 'invoiceOrder')
  const sum = await rows(page).nth(1).locator('b').textContent()
  await rows(page).nth(1).click()
  await tap(page, '去开票', '专用发票')
  await expect(formRow(page, '单位名称')).toContainText('厦门安居置业有限公司')
  const recipient = { 姓名: '周明远', 联系电话: '13800000003', 电子邮箱: 'service1@example.com' }
  for (const [name, text] of Object.entries(recipient)) await expect(labelled(page, name)).toHaveValue(text)
  await tap(page, '申请')
  await isAt(page, 'wallet/billList')
  await expect(rows(page).first()).toContainText('厦门安居置业有限公司')
  await expect(rows(page).first().locator('b')).toHaveText(sum!)
})

test('the lists of incomes, costs and coupons show only what is chosen', async ({ page }) => {
  await start(page, 'reader', `/${WALLET}/billList?type=SY`)
  for (const [type, all, chosen, title, fitting] of [
    ['SY', '全部收益', ['付费圈子', '已结算'], '已结算付费圈子', /付费圈子.*已结算/],
    ['FY', '全部费用', ['加热推广'], '加热推广', /加热推广/],
  ] as const) {
    await open(page, `/${WALLET}/billList?type=${type}`)
    await expect(rows(page).filter({ hasNotText: fitting }).first()).toBeVisible()
    if (type === 'SY') {
      await rows(page).nth(9).scrollIntoViewIfNeeded()
      await expect(rows(page).nth(10)).toBeAttached()
    }
    await tap(page, all, ...chosen, '确定')
    await expect(shown(page, title)).toBeVisible()
    await expect(rows(page).filter({ hasText: fitting }).first()).toBeVisible()
    await expect(rows(page).filter({ hasNotText: fitting })).toHaveCount(0)
  }
  await open(page, `/${WALLET}/billList?type=KJ`)
  const coupons = top(page).locator('.coupon h2')
  await expect(coupons).toHaveText(['入圈八五折', '找房服务八折', '新人入圈七折'])
  await tap(page, '抵用券')
  await expect(coupons).toHaveText(['入圈立减券', '找房服务抵用券', '机构认证立减券'])
})

test('a renewal extends the chosen circle, and no other service', async ({ page }) => {
  await start(page, 'reader', `/${WALLET}/billList?type=XF`)
  await tap(page, '去续费')
  await expect(shown(page, '高楼层采光好 学区名额未使用')).toBeVisible()
  await tap(page, '立即续费')
  await isAt(page, 'room/myRoom')
  await expect(page.locator('.pay-sum')).toBeVisible()
  await page.goBack()
  await expect(page.locator('.pay-sum')).toBeHidden()
  await backTo(page, 'renewDetails', 'billList')
  await tap(page, '付费圈子续费')
  await expect(rows(page)).toHaveCount(3)
  const [due, ...others] = await rows(page).allTextContents()
  await rows(page).last().getByText('去续费').click()
  await expect(shown(page, '看懂房价')).toBeVisible()
  await tap(page, '立即续费')
  await said(page, /到期前30天内可续费/)
  await goBack(page)
  await rows(page).first().getByText('去续费').click()
  await expect(shown(page, '小户型改造现场')).toBeVisible()
  await tap(page, '立即续费')
  await expect(page.locator('.pay-sum')).toContainText('₮79.2')
  await payFromWallet(page)
  await said(page, '支付成功')
  await isAt(page, 'renewDetails')
  await goBack(page)
  await tap(page, '付费圈子续费')
  await expect(rows(page).filter({ hasText: '79.2' })).toHaveCount(1)
  const after = await rows(page).allTextContents()
  expect(after).toEqual(expect.arrayContaining(others))
  expect(after).not.toContain(due)
})

test('purchases and promotions are found by kind and name, and open', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/shop/shop')
  const orders = top(page).locator('.order h2')
  const titles = ['签二手房合同前，请先问这九个问题Ⓟ', '装修预算二十万，钱应该花在看不见的地方Ⓟ']
  await expect(orders).toHaveText([...titles, /带看实战课/, /小户型改造现场/, /看懂房价/])
  await tap(page, '付费圈子')
  await expect(orders).toHaveText([/带看实战课/, /小户型改造现场/, /看懂房价/])
  await tap(page, '付费文章')
  await expect(orders).toHaveText(titles)
  await top(page).getByPlaceholder('搜索内容').fill('装修')
  await expect(orders).toHaveText(titles.slice(1))
  await orders.click()
  await isAt(page, 'informationDetails/index')
  await expect(top(page).getByRole('heading', { name: '装修预算二十万' })).toBeVisible()

  await open(page, '/pages/mi/HotsPromotion/HotsPromotion')
  await orders.nth(1).click()
  await isAt(page, 'hotsDeatil')
  for (const fact of ['带着卷尺看房的第三个月Ⓟ', '同城读者 1000+', '₮38']) await said(page, fact)
})

test('going back while a new pay password is being stored asks no question', async ({ page }) => {
  await start(page, 'reader', `/${WALLET}/billList?type=AQ`)
  await tap(page, '支付密码')
  await enterPayPassword(page)
  await expect(shown(page, /^请设置Quorvi支付密码/)).toBeVisible()
  await enterPayPassword(page, '258036')
  await expect(shown(page, '请再次填写以确认。')).toBeVisible()
  const held = new Promise<Route>((hold) => void page.route('**/change_password', hold))
  await enterPayPassword(page, '258036')
  const call = await held
  await page.goBack()
  await isAt(page, 'billList')
  await call.continue()
})

test('after setting, changing and resetting it, only the last pay password opens the wallet', async ({
  page,
  anotherPhone,
}) => {
  async function enter(phone: Page, tip: string, password: string) {
    await expect(shown(phone, tip)).toBeVisible()
    await enterPayPassword(phone, password)
  }
  const [VERIFY, NEW] = ['请输入支付密码，以验证身份。', '请设置Quorvi支付密码，用于钱包验证和Quorvi币支付。']
  async function choose(tip: string, password: string) {
    await enter(page, tip, password)
    await enter(page, '请再次填写以确认。', password)
    await walletShown(page)
  }
  await logIn(page, 'fresh')
  await page.goto('/#/pages/home/homePage/index')
  await page.getByRole('button', { name: '跳过', exact: true }).click()
  await tap(page, '我的', '我的钱包')
  await choose('支付密码设置说明：', '135790')
  await expect(shown(page, '暂无收益概览')).toBeVisible()

  await tap(page, '安全管理', '支付密码')
  await enter(page, VERIFY, '135790')
  await choose(NEW, '246802')

  await tap(page, '安全管理', '支付密码', '忘记密码')
  await top(page).getByPlaceholder('请输入手机号').fill('13800000004')
  await tap(page, '获取验证码')
  await said(page, '验证码已发送')
  await top(page).getByPlaceholder('请输入验证码').fill('123456')
  await tap(page, '确认')
  await choose(NEW, '975310')

  const later = await anotherPhone()
  await logIn(later, 'fresh')
  await later.goto(`/#/${WALLET}/wallet`)
  await enter(later, VERIFY, '246802')
  await said(later, '支付密码错误')
  await enter(later, VERIFY, '975310')
  await walletShown(later)
})
