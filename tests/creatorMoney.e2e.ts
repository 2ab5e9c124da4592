/** Two new users: one sells content and the other buys it. All amounts must agree to the fen. */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { enterPayPassword, expect, test, top } from './app'
import {
  answer,
  backTo,
  button,
  chooseFiles,
  chooseFromAlbum,
  field,
  isAt,
  labelled,
  payFromWallet,
  press,
  said,
  tab,
  tap,
  turn,
  walletFigure,
} from './taps'
import { control, seekTo, stateOf } from './videoFeed'

const ARTICLE = '签约前要核对的七件事'
const LAST_LINE = '最后一件是钥匙。'
const VIDEO = '一镜到底看完样板间'
const CIRCLE = '知远看房会'
const PASSWORD = '135790'
const IDENTITY = '350203199001010018'

// Incomes are settled and withdrawals paid out at once, not after five minutes.
test.use({ settings: { QUORVI_SETTLE_SECONDS: '0' } })

/** A sample clip stretched to 96 s, since only videos of more than a minute can have a price. */
function longVideo() {
  const buffer = readFileSync('server/samples/files/clip-city.mp4')
  for (const header of ['mvhd', 'mdhd']) {
    // In a version 0 header of an MP4 file the ticks per second follow 16 bytes after the start of
    // the type: type, version and flags, creation time and modification time take 4 bytes each.
    // The duration in ticks stays as it is, so an eighth of the rate makes 96 s out of 12 s. Both
    // headers must change, as one holds the time of the movie and the other that of a track.
    const ticksPerSecond = buffer.indexOf(header) + 16
    buffer.writeUInt32BE(buffer.readUInt32BE(ticksPerSecond) / 8, ticksPerSecond)
  }
  return { name: 'tour.mp4', mimeType: 'video/mp4', buffer }
}

const choose = (page: Page, name: string) => top(page).getByRole('radio', { name, exact: true }).click()
/**
 * Leaves out the row of column heads, so that the expected lists hold bills only.
 */
const bills = (page: Page) => top(page).locator('.bill-row:not(.heads)')

const skipQuestions = (page: Page) => page.getByRole('button', { name: '跳过', exact: true }).click()

/**
 * Relies on a guest being led from 我的 to the login. Each phone number may be used for one sign-up
 * in the test, since the last step needs the questions that a new user gets.
 */
async function signUp(page: Page, phone: string) {
  await page.goto('/')
  await isAt(page, 'homePage/index')
  await press(page, '我的')
  await field(page, '请输入手机号').fill(phone)
  await press(page, '获取验证码')
  await field(page, '请输入验证码').fill('123456')
  await top(page).getByRole('checkbox').click()
  await press(page, '立即登录')
  await skipQuestions(page)
}

/**
 * Works once per user: a wallet without a password asks for it twice, and the second entry has to
 * match the first.
 */
async function openNewWallet(page: Page) {
  await press(page, '我的', '我的钱包')
  await enterPayPassword(page, PASSWORD)
  await said(page, '请再次填写以确认。')
  await enterPayPassword(page, PASSWORD)
  await isAt(page, 'wallet/wallet')
}

/**
 * A string must match the whole text of a figure, so '0' and '₮0' are not interchangeable.
 */
async function expectWallet(page: Page, figures: Record<string, string>) {
  for (const [name, text] of Object.entries(figures)) await expect(walletFigure(page, name)).toHaveText(text)
}

/**
 * Starts in the wallet and returns to it, so calls can follow one another. The rows must match in
 * number and order, with the newest bill first.
 */
async function expectBills(page: Page, list: string, rows: RegExp[]) {
  await press(page, list)
  await expect(bills(page)).toHaveText(rows)
  await backTo(page, 'wallet/wallet')
}

async function publishFor(page: Page, price: string) {
  await choose(page, '付费')
  await turn(page, price)
  await press(page, '发布')
  await isAt(page, 'article/success')
  await press(page, '完成')
}

// The steps build on each other: each user stays signed in on a page of their own, and a step
// starts where the previous one left that user. The amounts add up too, so a changed price alters
// the figures of the later steps.
test('a creator earns and withdraws exactly what a reader pays', async ({ page: creator, anotherPhone }) => {
  test.slow()
  const reader = await anotherPhone()

  await test.step('the creator passes the real-name check, and publishes an article for 13', async () => {
    await signUp(creator, '13912340001')
    await press(creator, '发 布')
    await tap(creator, '发资讯')
    await press(creator, '文章')
    await field(creator, '请输入标题').fill(ARTICLE)
    // The repeated sentence has 10 characters, which puts 1000 before the last line. That line can
    // thus show whether a reader sees the whole article or only its free beginning.
    await labelled(creator, '正文').fill('看房先看通勤再看房。'.repeat(100) + LAST_LINE)
    await press(creator, '下一步')
    await choose(creator, '原创')
    await press(creator, /分类/)
    await tap(creator, '买房攻略', '保存')
    await press(creator, '高级设置')
    await said(creator, '您暂未开通收费功能')
    await press(creator, '发布', /^实名认证/)
    // The form of the check is in an iframe, which locators of the page don't look into.
    const check = top(creator).frameLocator('iframe')
    await check.getByLabel('真实姓名').fill('陈知远')
    await check.getByLabel('身份证号').fill(IDENTITY)
    await check.getByRole('button', { name: '提交认证' }).click()
    await expect(check.getByText('实名认证已完成')).toBeVisible()
    // The price option must ask the server again whether the user may set a price, and not rely on the stored user.
    // The page `authentication/list` updates the stored user after this request, so the request gets no answer here.
    await creator.route(/check\/certified/, () => {}, { times: 1 })
    await backTo(creator, 'authentication/list', 'articleSave')
    await publishFor(creator, '13')
  })

  await test.step('the creator publishes a video for 7', async () => {
    await press(creator, '发 布')
    await tap(creator, '发资讯')
    await isAt(creator, 'redact/send')
    await chooseFromAlbum(button(creator, '视频'), longVideo())
    await field(creator, '添加标题').fill(VIDEO)
    await choose(creator, '原创')
    await press(creator, '高级设置')
    await publishFor(creator, '7')
  })

  await test.step('the creator founds a circle for 137 a year', async () => {
    await press(creator, '圈子')
    await tab(creator, '我的圈子').click()
    await press(creator, /^创建圈子/)
    await field(creator, '请输入圈子名称').fill(CIRCLE)
    await chooseFiles(button(creator, '上传'), 'server/samples/files/clip-home.jpg')
    await said(creator, '上传图片成功')
    await press(creator, '下一步', '收费')
    await field(creator, '₮99-9999').fill('137')
    await top(creator).getByRole('checkbox').click()
    await press(creator, '创建')
    await said(creator, '创建成功')
    // After the reload, 完成 must still be there and lead to the new circle.
    await creator.reload()
    await press(creator, '完成')
    await isAt(creator, 'circle/info')
    await backTo(creator, 'homePage/index')
    // The questions come up again after the reload and would be in the way of the next steps.
    await skipQuestions(creator)
  })

  await test.step('the reader recharges 200.37', async () => {
    await signUp(reader, '13912340002')
    await openNewWallet(reader)
    await press(reader, '充值')
    await tap(reader, '其他金额')
    await field(reader, '请输入充值金额').fill('200.37')
    await tap(reader, '确认', '支付宝', '确认支付')
    await answer(reader, '支付成功')
    await expectWallet(reader, { Quorvi币: '200.37' })
    await backTo(reader, 'homePage/index')
  })

  await test.step('the reader buys the article and rewards it with 6.66', async () => {
    await press(reader, '首页')
    await top(reader).getByText(ARTICLE).filter({ visible: true }).first().click()
    const wall = button(reader, /^13 .*查看余下内容/)
    await expect(wall).toBeVisible()
    // Checked before paying, since the same line must appear afterwards; otherwise its presence
    // would prove nothing about the purchase.
    await expect(top(reader).getByText(LAST_LINE)).toHaveCount(0)
    await wall.click()
    await payFromWallet(reader, PASSWORD)
    await expect(top(reader).getByText(LAST_LINE)).toBeVisible()

    await press(reader, '赞赏作者')
    await tap(reader, '自定义')
    await reader.getByPlaceholder('小于200元').fill('6.66')
    await tap(reader, '确认', '钱包支付')
    await payFromWallet(reader, PASSWORD)
    for (const name of ['1人付费', '1人赞赏']) await expect(button(reader, name)).toBeVisible()
    await backTo(reader, 'homePage/index')
  })

  await test.step('the reader buys the video', async () => {
    await top(reader).getByText(VIDEO).filter({ visible: true }).first().click()
    await expect(control(reader, '付费详情')).toBeVisible()
    await seekTo(reader, 0.9)
    await said(reader, '7Quorvi币观看完整视频')
    await answer(reader)
    await isAt(reader, 'videoPay')
    await payFromWallet(reader, PASSWORD)
    await isAt(reader, 'listLook/index/index')
    // The full clip lasts 96 s, so a duration above 90 shows that all of it is now available.
    // Polling gives the player time to load it.
    await expect.poll(async () => (await stateOf(reader)).duration).toBeGreaterThan(90)
    await backTo(reader, 'homePage/index')
  })

  await test.step('the reader pays for the circle', async () => {
    await press(reader, '圈子')
    await tab(reader, '购房指南').click()
    await top(reader).getByRole('heading', { name: CIRCLE }).click()
    await press(reader, '立即加入')
    await payFromWallet(reader, PASSWORD)
    await isAt(reader, 'circle/info')
    await backTo(reader, 'homePage/index')
  })

  await test.step('the reader’s purchases, coins and bills agree', async () => {
    await press(reader, '我的', 'vud')
    await isAt(reader, 'shop/shop')
    // The newest purchase comes first. The reward of 6.66 is not listed, because it buys nothing,
    // but it does appear among the bills below.
    await expect(top(reader).getByRole('link')).toHaveText([
      new RegExp(`${CIRCLE}.*₮137$`),
      new RegExp(`${VIDEO}.*₮7$`),
      new RegExp(`${ARTICLE}.*₮13$`),
    ])
    await backTo(reader, 'homePage/index')
    await press(reader, '我的钱包')
    // 13 + 6.66 + 7 + 137 = 163.66 were spent, and 200.37 - 163.66 leaves 36.71 coins.
    await expectWallet(reader, { Quorvi币: '36.71', 余额: '0' })
    await expectBills(reader, '充值记录', [/^200\.37.*支付成功/])
    await expectBills(reader, '费用明细', [
      /付费圈子.*支付成功.*- ₮137$/,
      /付费视频.*支付成功.*- ₮7$/,
      /赞赏作者.*支付成功.*- ₮6\.66$/,
      /付费文章.*支付成功.*- ₮13$/,
    ])
  })

  await test.step('the creator’s notices and figures agree', async () => {
    await press(creator, '消息')
    await tab(creator, '通知').click()
    await expect(top(creator).getByRole('heading', { name: '收益 ₮' })).toHaveText([
      '付费圈子收益 ₮137',
      '付费视频收益 ₮7',
      '赞赏收益 ₮6.66',
      '付费文章收益 ₮13',
    ])
    await press(creator, '我的', '创作中心', /^总收益 163\.66/)
    await isAt(creator, 'detailAllData')
    await expect(top(creator).getByRole('definition')).toHaveText(['0', '163.66'])
    await backTo(creator, 'createCore')
    await tap(creator, '详细数据')
    // Only the article's income counts here: 13 for the purchase and 6.66 for the reward make
    // 19.66, without the 7 of the video and the 137 of the circle.
    await said(creator, '19.66')
    await said(creator, '赞赏 6.66 | 付费13')
    await backTo(creator, 'createCore')
    await backTo(creator, 'homePage/index')
  })

  await test.step('the creator’s wallet has the sum, and pays out 120.01 of it', async () => {
    await openNewWallet(creator)
    // What the reader paid in coins arrives as balance, not as coins. Nothing is pending, because
    // incomes are settled at once in this test.
    await expectWallet(creator, { 余额: '163.66', 待结算: '₮0', Quorvi币: '0' })
    await expectBills(creator, '收益明细', [
      /付费圈子.*已结算.*\+ ₮137$/,
      /付费视频.*已结算.*\+ ₮7$/,
      /赞赏.*已结算.*\+ ₮6\.66$/,
      /付费文章.*已结算.*\+ ₮13$/,
    ])
    await press(creator, '提现')
    // The amount is entered before the bank card is added and not again afterwards, so the form
    // has to keep it during the detour.
    await labelled(creator, '提现金额').fill('120.01')
    await tap(creator, '请绑定银行卡')
    await labelled(creator, '银行卡号').fill('6222021001112340001')
    await press(creator, '确认提交')
    await expect(button(creator, /6222021001112340001/)).toBeVisible()
    await press(creator, '确认提现')
    // 163.66 - 120.01 = 43.65, the same figure that the wallet must show as its balance
    // afterwards.
    await said(creator, '可提现金额 43.65')
    await backTo(creator, 'wallet/wallet')
    await expectWallet(creator, { 余额: '43.65', 提现中: '₮0' })
    await expectBills(creator, '提现记录', [/^120\.01.*已提现成功/])
  })

  await test.step('the reader gets an invoice for the recharge, but not for purchases with coins', async () => {
    // The reader is still in the wallet, where the last `expectBills` ended.
    await press(reader, '发票管理', '立即开票')
    await isAt(reader, 'invoiceOrder')
    // One pattern means exactly one row: the recharge. The click on the next line depends on that,
    // since a locator that matches several elements can't be clicked.
    await expect(bills(reader)).toHaveText([/充值Quorvi币.*¥200\.37/])
    await bills(reader).click()
    await press(reader, '去开票')
    for (const [name, text] of Object.entries({ 身份证名称: '李明', 身份证号: IDENTITY, 电子邮箱: 'li@example.com' }))
      await labelled(reader, name).fill(text)
    await press(reader, '申请')
    await isAt(reader, 'billList')
    await expect(bills(reader)).toHaveText([/李明.*已开票.*¥200\.37/])
    await said(reader, '￥0')
    // The wait is set up before the press, so that a quick answer isn't missed. It listens on the
    // context, not on the page, and so also notices a PDF that opens in a new tab.
    const document = reader.context().waitForEvent('response', (one) => one.url().endsWith('.pdf'))
    await press(reader, '下载')
    expect((await document).headers()['content-type']).toBe('application/pdf')
  })
})
