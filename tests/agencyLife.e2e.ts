/** An agency from its founder's first login to its first deal. */
import type { Page } from '@playwright/test'
import { expect, goBack, open, test, top } from './app'
import { bubble, hideBanners, say } from './chat'
import { signContract } from './contract'
import { card } from './customerBook'
import { chooseCommunity } from './entry'
import { fillTiles } from './registration'
import {
  answer,
  backTo,
  button,
  chooseFromAlbum,
  fill,
  formRow,
  isAt,
  pick,
  press,
  said,
  shown,
  tap,
  turn,
} from './taps'

const people = {
  founder: { phone: '13912340001', name: '方晴', card: '11010519491231002X' },
  agent: { phone: '13912340002', name: '许知远', card: '350203199001010018' },
  reader: { phone: '13912340003', name: '沈先生' },
}
const AGENCY = '厦门晴川里房产经纪有限公司'
const HOME = '湖景四房 南北通透'
const OWNER = { 姓名: '黄国强', 手机: '13900001111' }
const PHOTO = 'server/samples/files/clip-home.jpg'

const shows = (page: Page, text: string | RegExp) => expect(top(page)).toContainText(text)
const listing = (page: Page) => top(page).locator('article', { hasText: HOME })

const [TABS, MENU] = ['homePage/index', 'houseMore']

async function signUp(page: Page, phone: string) {
  await hideBanners(page)
  await page.goto('/')
  // The splash advert is shown first.
  await button(page, '立即登录').click({ timeout: 60_000 })
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await press(page, '获取验证码')
  await expect(button(page, '获取验证码')).toHaveCount(0)
  await page.getByPlaceholder('请输入验证码').fill('123456')
  await top(page).getByRole('checkbox').click()
  await press(page, '立即登录')
  await isAt(page, TABS)
  await tap(page, '跳过')
}

async function passRealName(page: Page, person: { name: string; card: string }) {
  await isAt(page, 'authentication/list')
  await tap(page, '实名认证')
  const hosted = top(page).frameLocator('iframe')
  await expect(hosted.getByText(/为账号“.+”（.+）认证/)).toBeVisible()
  await hosted.getByLabel('真实姓名').fill(person.name)
  await hosted.getByLabel('身份证号').fill('110105194912310021')
  await hosted.getByText('提交认证').click()
  await expect(hosted.getByText('请填写正确的姓名和身份证号码')).toBeVisible()
  await hosted.getByLabel('身份证号').fill(person.card)
  await hosted.getByText('提交认证').click()
  await expect(hosted.getByText('实名认证已完成')).toBeVisible()
  await goBack(page)
}

async function payByWeChat(page: Page) {
  await tap(page, '微信支付', '确认支付')
  await answer(page)
  await page.getByRole('button', { name: '支付成功' }).click()
}

async function actForAgency(page: Page) {
  await isAt(page, 'switchInstitution')
  await tap(page, AGENCY)
  await said(page, '机构助理')
}

test('a new agency, from its registration to its first deal', async ({ page: founder, anotherPhone }) => {
  test.setTimeout(600_000)
  const [agent, reader] = [await anotherPhone(), await anotherPhone()]

  await test.step('three new users log in', () =>
    Promise.all([
      signUp(founder, people.founder.phone),
      signUp(agent, people.agent.phone),
      signUp(reader, people.reader.phone),
    ]))

  await test.step('the founder passes the real-name check, registers an agency and pays its fee', async () => {
    await tap(founder, '我的', '切换', '创建机构')
    await passRealName(founder, people.founder)
    await said(founder, '已完成')
    await goBack(founder)
    await isAt(founder, 'switchInstitution')
    await tap(founder, '创建机构')
    await expect(button(founder, '上传委托书')).toBeAttached()
    await fillTiles(founder)
    await fill(founder, {
      开户银行: '海峡银行',
      银行账号: '6222021001',
      联系电话: '0592-5800000',
      机构账号名称: '晴川里',
      运营负责人姓名: people.founder.name,
      机构联系邮箱: 'hi@example.com',
    })
    await pick(founder, '选择机构类型')
    await pick(founder, '选择行业类型', '商务服务', '中介经纪')
    await press(founder, '获取验证码')
    await expect(button(founder, '获取验证码')).toHaveCount(0)
    await fill(founder, { 手机验证码: '123456' })
    await press(founder, '提交')
    await payByWeChat(founder)
    await actForAgency(founder)
  })

  await test.step('the agency passes its review, and the founder buys the find-house service', async () => {
    await tap(founder, '消息')
    // The notices are reloaded each time their tab is selected.
    await expect(async () => {
      await tap(founder, '@我', '通知')
      await expect(shown(founder, '机构审核通过')).toBeVisible({ timeout: 2000 })
    }).toPass()
    await tap(founder, '我的', 'dera')
    await payByWeChat(founder)
  })

  await test.step('a colleague is invited, and joins after the real-name check', async () => {
    await tap(founder, '人员管理', '邀请成员加入', '手机号邀请加入')
    await founder.getByLabel('手机号', { exact: true }).fill(people.agent.phone)
    await founder.getByRole('radio', { name: '运营成员' }).click()
    await tap(founder, '发起邀请')
    await expect(founder.getByLabel('手机号', { exact: true })).toBeHidden()
    await backTo(founder, TABS)

    await tap(agent, '消息', '@我')
    await top(agent).getByText(`成为${AGENCY}的运营成员`).click()
    await answer(agent)
    // The user goes back before the phone gets the answer.
    let release = () => {}
    const left = new Promise<void>((resolve) => (release = resolve))
    await agent.route('**/check/certified', (route) => left.then(() => route.continue()))
    await passRealName(agent, people.agent)
    await backTo(agent, 'certification/index')
    release()
    await shows(agent, '2人')
    await backTo(agent, TABS)
    await tap(agent, '我的', '切换')
    await actForAgency(agent)
  })

  await test.step('the colleague enters a home', async () => {
    await tap(agent, '首页', '发 布', '发房源', '住宅', '出售')
    await isAt(agent, 'basicInformation')
    for (const side of ['上传人像页', '上传国徽页']) await chooseFromAlbum(button(agent, side), PHOTO)
    for (const label of ['封面图', '上传凭证', '室内图'])
      await chooseFromAlbum(formRow(agent, label).locator('.add'), PHOTO)
    await chooseCommunity(agent, '湖滨里')
    await isAt(agent, 'basicInformation')
    await fill(agent, { ...OWNER, 标题: HOME, 房源编码: '350201', 售价: '520', 面积: '130' })
    await fill(agent, { 楼栋: '2', 总楼层: '18', 单元号: '1', 楼层: '9', 门牌: '902' })
    await pick(agent, '户型', '4室', '2厅', '2卫')
    for (const label of ['朝向', '装修', '看房时间']) await pick(agent, label)
    await top(agent).getByLabel('同意条款').click()
    await expect(top(agent).getByText('上传中')).toHaveCount(0)
    await press(agent, '提交')
    await shows(agent, '经机构审核通过')
    await backTo(agent, TABS)
  })

  await test.step('the founder approves the home, and the colleague offers it after a notice', async () => {
    await tap(founder, '审批管理', '我收到', '审批', '通过')
    await expect(listing(founder)).toContainText('待上架')
    await backTo(founder, TABS)

    await tap(agent, '消息', '通知', '房源上架申请已通过')
    await isAt(agent, 'myRoom')
    await button(listing(agent), '更多').click()
    await button(listing(agent), '上架').click()
    await expect(listing(agent)).toContainText('已上架')
    await backTo(agent, TABS)
  })

  await test.step('a reader finds the home, collects it and chats with the colleague', async () => {
    await tap(reader, '问道')
    await press(reader, '二手')
    await isAt(reader, 'secondHouse')
    await expect(listing(reader)).toContainText(/4室2厅2卫\/130㎡.*520\s*万元\s*40000元/s)
    await listing(reader).click()
    await isAt(reader, 'roomDetail/index')
    await expect(button(reader, '赞经纪人')).toHaveText('0')
    for (const secret of Object.values(OWNER)) await expect(top(reader)).not.toContainText(secret)
    await press(reader, '收藏')
    await expect(button(reader, '收藏')).toHaveText('1')
    await press(reader, '联系')
    await say(reader, '周六可以看房吗？')

    await tap(agent, '私信')
    await shown(agent, /^用户\d{4}$/).click()
    for (const text of [HOME, '周六可以看房吗？']) await expect(bubble(agent, text)).toBeVisible()
    await say(agent, '可以，我来安排')
    await expect(bubble(reader, '可以，我来安排')).toBeVisible()
    await backTo(agent, TABS)
    await tap(agent, '我的', 'dera', '客户获取')
    await shows(agent, /线索来源:\s*收藏\s*用户名称:\s*用户\d{4}/)
    await backTo(agent, MENU)
  })

  let itinerary = ''
  await test.step('the colleague enters the reader as a customer, and arranges a viewing', async () => {
    await tap(agent, '我的客源')
    await isAt(agent, 'myCustomer')
    await press(agent, '添加')
    await fill(agent, { 姓名: people.reader.name, 手机: people.reader.phone })
    await press(agent, '添加需求')
    await turn(agent, '买二手', '住宅')
    await pick(agent, '心理总价', '500-800万')
    await pick(agent, '面积')
    await pick(agent, '居室', '3居', '4居')
    await press(agent, '提交')
    await answer(agent)
    await isAt(agent, 'myCustomer')
    await card(agent, people.reader.name).getByRole('heading').click()
    await press(agent, '约带看')
    await pick(agent, '开始日期')
    await formRow(agent, '见面地点').locator('.picker-row').click()
    await agent.locator('.list > .row').first().click()
    await tap(agent, '确定', '添加房源')
    await top(agent).getByRole('checkbox', { name: HOME }).click()
    await press(agent, '完成')
    await shows(agent, '带看房源(1套)')
    await press(agent, '提交')
    await tap(agent, '私信')
    await expect(bubble(reader, '我是【晴川里】经纪人【许知远】')).toContainText('湖滨里')
    await isAt(agent, 'chat')
    await backTo(agent, 'houseViewSchedule')
    itinerary = new URL(agent.url()).hash.slice(1)
    await tap(agent, '取消')
    await backTo(agent, 'customerDetails', 'myCustomer', MENU)
  })

  await test.step('the colleague records the deal', async () => {
    await tap(agent, '我的房源')
    await button(listing(agent), '更多').click()
    await button(listing(agent), '成交').click()
    await top(agent).getByRole('radio', { name: people.reader.name }).click()
    await press(agent, '确认')
    await signContract(agent, {
      成交总价: '507',
      服务佣金: '101400',
      实收佣金: '80000.5',
      服务费: '3000',
      实收服务费: '2000',
    })
    await expect(listing(agent)).toContainText('已成交')
  })

  await test.step('the reader’s collection and itinerary show that the home is sold', async () => {
    await backTo(reader, 'roomDetail/index', 'secondHouse', TABS)
    await tap(reader, '我的', 'dera', '收藏关注')
    await isAt(reader, 'roomCollection')
    await listing(reader).click()
    await isAt(reader, 'roomDetail/index')
    await said(reader, '已成交')
    await open(reader, itinerary)
    await isAt(reader, 'houseViewSchedule')
    await expect(listing(reader)).toContainText('已成交')
  })

  await test.step('the founder sees the deal in contract, performance and finance', async () => {
    await tap(founder, 'dera', '合同管理')
    await expect(listing(founder)).toContainText(/已签约.*黄国强.*沈先生.*507\s*万元/s)
    await listing(founder).click()
    await shows(founder, `许知远·${AGENCY}`)
    const terms = {
      卖方: OWNER.姓名,
      买方: people.reader.name,
      客源维护人: people.agent.name,
      成交单价: '39000',
      服务佣金: '101400',
      实收佣金: '80000.5',
      服务费: '3000',
      合同附件: '合同.pdf',
    }
    for (const [label, value] of Object.entries(terms)) await expect(formRow(founder, label)).toContainText(value)
    await backTo(founder, 'contractManagement', MENU)

    await tap(founder, '业绩管理')
    await expect(top(founder).locator('.member-row')).toHaveText([
      /方晴.*应收总业绩：\s*0\s*实收总业绩：\s*0\s*$/s,
      /许知远.*应收总业绩：\s*101400\s*实收总业绩：\s*80000\.5\s*$/s,
    ])
    await tap(founder, '租赁')
    await expect(top(founder).locator('.member-row', { hasText: '许知远' })).toHaveText(/应收总业绩：\s*0\s*实收/s)
    await backTo(founder, MENU)

    await tap(founder, '财务管理')
    // The agency has spent 300 on its certification and 298 on the find-house service.
    await shows(founder, /应收款总额\s*101,400\.00.*实收款总额\s*80,000\.50.*退款总额\s*0\.00.*支出总额\s*598\.00/s)
    await shows(founder, new RegExp(`${HOME}.*\\+80,000\\.50元.*-298\\.00元.*-300\\.00元`, 's'))
    await tap(founder, '租赁')
    await shows(founder, /实收款总额\s*0\.00.*未查询到相关明细/s)
  })
})
