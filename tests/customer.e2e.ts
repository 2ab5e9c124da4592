import type { Page } from '@playwright/test'
import { clients } from '../server/data/customers'
import { expect, goBack, open, phones, test, top } from './app'
import { showTab } from './chat'
import { BOOK, card } from './customerBook'
import {
  answer,
  button,
  dialled,
  filterBy,
  formRow,
  isAt,
  pick,
  press,
  refused,
  said,
  shows,
  start,
  tab,
  tap,
  turn,
} from './taps'

const NAME = '沈太太'
const HOME = '湖滨里 南北通透 满五唯一'

async function addDemand(page: Page, ...type: string[]) {
  await press(page, '添加需求')
  await turn(page, ...type)
}

/** Enters the reader as the agent's customer. */
async function enterReader(page: Page) {
  await press(page, '添加')
  await top(page).getByLabel('姓名').fill(NAME)
  await top(page).getByLabel('手机').fill(phones.reader)
  await addDemand(page, '买二手', '住宅')
  await pick(page, '心理总价', '300-500万')
  await pick(page, '面积', '90-110㎡')
  await pick(page, '居室', '2居', '3居')
  await pick(page, '区域', '福建省', '厦门市', '思明区')
  await pick(page, '小区', '湖滨里')
  const submit = () => press(page, '提交')
  await refused(page, '/mechanism/client/enter', () => submit().then(() => answer(page)), '已提交')
  await submit()
  await expect(top(page).locator('.customer').first()).toContainText(NAME)
}

test('an agent enters and edits a customer and adds notes, and the administrator can only read them', async ({
  page,
  anotherPhone,
}) => {
  await start(page, 'agent at 安居', `${BOOK}/myCustomer`)
  await enterReader(page)
  await card(page, NAME).getByRole('heading').click()
  await expect(top(page)).toContainText('19%')
  await shows(page, NAME, '总价300-500', '90-110㎡', '2居-3居', '福建省-厦门市-思明区')
  await press(page, '编辑需求')
  await pick(page, '首付', '100-150万')
  await pick(page, '装修', '精装')
  const save = () => press(page, '保存')
  await refused(page, '/mechanism/client', () => save().then(() => answer(page)), '已保存')
  await save()
  await expect(top(page)).toContainText('26%')

  await press(page, '返回')
  await button(card(page, NAME), '写跟进').click()
  await top(page).getByRole('radio', { name: '电话' }).click()
  await top(page).getByLabel('跟进内容').fill('先写一句')
  await press(page, '未联系上')
  await page.goBack()
  await button(card(page, NAME), '写跟进').click()
  await press(page, '有看房意向')
  await expect(button(page, '有看房意向')).toHaveAttribute('aria-pressed', 'true')
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail' })
  await press(page, '提交')
  await said(page, '写跟进失败请重试')
  await expect(top(page).getByLabel('跟进内容')).toHaveValue('有看房意向，先写一句')
  await page.setExtraHTTPHeaders({})
  await press(page, '提交')
  await expect(card(page, NAME)).toContainText('有看房意向，先写一句 | 未带看')

  const admin = await anotherPhone()
  await start(admin, 'admin at 安居', `${BOOK}/wholeCustomer`)
  await card(admin, NAME).click()
  await expect(top(admin).getByRole('tab', { name: '维护人' })).toBeVisible()
  await expect(top(admin).getByText(/编辑/)).toHaveCount(0)
})

test('an agent narrows the list of customers, and reaches the customer that a card shows', async ({ page }) => {
  await start(page, 'agent at 安居', `${BOOK}/myCustomer`)
  const narrowed = async (found: string[], missing: string[]) => {
    for (const name of found) await expect(card(page, name)).toBeVisible()
    for (const name of missing) await expect(card(page, name)).toHaveCount(0)
  }
  await narrowed(['黄先生', '林先生', '张太太'], ['蔡女士', '陈女士'])
  await tab(page, '租赁').click()
  await narrowed(['林先生', '张太太'], ['黄先生', '谢先生'])
  await filterBy(page, '意向', '三星')
  await narrowed(['张太太'], ['林先生'])
  await expect(card(page, '张太太').locator('.stars .on')).toHaveCount(3)
  await tab(page, '新房').click()
  await narrowed(['叶女士', '谢先生'], ['张太太'])
  await tab(page, '全部').click()
  await filterBy(page, '进度', '已成交')
  await narrowed(['张太太'], ['黄先生'])
  await filterBy(page, '已成交', '未成交')
  await narrowed(['黄先生'], ['张太太'])
  await top(page).getByRole('searchbox').fill('杨女士')
  await page.keyboard.press('Enter')
  await narrowed(['杨女士'], ['黄先生'])
  await tab(page, '新房').click()

  await card(page, '叶女士').getByRole('heading').click()
  await shows(
    page,
    '叶女士',
    '其他客户',
    '资产情况:本市有',
    '客源委托:实体开发-店面接待',
    '总价200-250',
    '刚需',
    '90-110㎡',
    '3居-4居',
  )
  await tab(page, '租住宅').click()
  await shows(page, '租价3000-5000', '70-90㎡', '2居-3居')
  await tab(page, '跟进记录').click()
  await shows(page, '录入人-林晓雯', '已发三套房源资料')
  await tab(page, '带看反馈').click()
  const viewed = top(page).locator('article h2').nth(1)
  const home = (await viewed.textContent())!
  await viewed.click()
  await isAt(page, 'lookDetails')
  await shows(page, home)
  await goBack(page)
  expect(await dialled(page, () => press(page, '电话'))).toBe('13800001118')

  await open(page, `${BOOK}/wholeCustomer`)
  await isAt(page, 'wholeCustomer')
  await card(page, '王先生').getByRole('heading').click()
  await tab(page, '维护人').click()
  await shows(page, '王先生', '维护人:曾婉婷', '联系方式:13950116081')
  expect(await dialled(page, () => press(page, '电话'))).toBe('13950116081')
  await press(page, '在线联系')
  await isAt(page, 'chat')
  await shows(page, '曾婉婷')
})

test('an agent brings customers and listings of a colleague and their own together', async ({ page, anotherPhone }) => {
  const SHOP = '湖滨商业街 临街店铺 可做餐饮'
  const THEIRS = '次新电梯房 业主诚心卖'
  const find = async (name: string) => {
    await top(page).getByRole('searchbox').fill(name)
    await page.keyboard.press('Enter')
    await top(page).locator('.card').filter({ hasText: name }).locator('h2').click()
  }
  const offer = async (name: string, share: string) => {
    await top(page).getByRole('checkbox', { name }).click()
    const send = async () => {
      await press(page, '确认(1)')
      await page.getByPlaceholder('请输入自留的业绩比例').fill(share)
      await answer(page, '确认')
    }
    await refused(page, '/mechanism', send, '已发送邀请')
    await send()
    await said(page, '已发送邀请')
  }
  await start(page, 'agent at 安居', `${BOOK}/wholeCustomer`)
  await find('纪先生')
  await press(page, '合作邀约')
  await offer(SHOP, '30')
  await open(page, '/pages/house/listing/room/wholeroom')
  await isAt(page, 'wholeroom')
  await find(THEIRS)
  await press(page, '合作邀请')
  await isAt(page, 'mateList')
  await expect(top(page).getByRole('checkbox', { name: '黄先生' })).toBeVisible()
  await expect(top(page).getByRole('checkbox', { name: '陈女士' })).toHaveCount(0)
  await offer('林先生', '20')

  const partner = await start(await anotherPhone(), 'admin at 安居', '/pages/home/homePage/index')
  await showTab(partner, '私信')
  await top(partner).getByText('林晓雯').filter({ visible: true }).first().click()
  for (const pair of [/湖滨商业街.*纪先生/, /次新电梯房.*林先生/]) {
    const invitation = top(partner).locator('.invite').filter({ hasText: pair })
    await button(invitation, '同意邀请').click()
    await expect(invitation).toContainText('已同意对方合作邀请')
  }
  for (const [phone, shares] of [
    [page, ['30%', '20%']],
    [partner, ['70%', '80%']],
  ] as const) {
    await open(phone, `${BOOK}/cooperateCustomer`)
    await isAt(phone, 'cooperateCustomer')
    for (const [at, pair] of [/湖滨商业街.*纪先生/, /次新电梯房.*林先生/].entries())
      await expect(top(phone).locator('.card').filter({ hasText: pair })).toContainText(`我的业绩分成:${shares[at]}`)
  }

  await open(page, `${BOOK}/myCustomer`)
  await isAt(page, 'myCustomer')
  await button(card(page, '谢先生'), '配房源').click()
  await isAt(page, 'mateList')
  await button(top(page).locator('.tick-row').filter({ hasText: HOME }), '我的房源').click()
  await answer(page)
  await isAt(page, 'makeLook')
  await shows(page, '谢先生', '带看房源(1套)', '湖滨里')
})

test('an agent answers one of the users who have shown interest in a home', async ({ page }) => {
  await start(page, 'agent at 安居', `${BOOK}/obtainCustomer`)
  const home = top(page).locator('.leads').filter({ hasText: HOME })
  await tab(page, '租赁').click()
  await expect(top(page)).toContainText('次卧合租')
  await expect(home).toHaveCount(0)
  await tab(page, '买卖').click()
  await button(home, '展开全部线索').click()
  const contact = () => button(home, '咨询').last().click()
  await refused(page, '/room/my/client/update/status', contact)
  await expect(home.getByText('已联系')).toHaveCount(0)
  await contact()
  await isAt(page, 'chat')
  await expect(top(page)).toContainText('邱国栋')
  await page.goBack()
  await isAt(page, 'obtainCustomer')
  await expect(home.getByText('已联系')).toBeVisible()
  await page.reload()
  await button(home, '展开全部线索').click()
  await shows(page, HOME, '待联系', '罗建平', '已联系', '邱国栋')
})

test('the form for a customer shows its messages at the incomplete demand', async ({ page }) => {
  await start(page, 'agent at 安居', `${BOOK}/enterClient`)
  await top(page).getByLabel('手机').fill(phones.agent)
  await said(page, '不可将自己作为客户')
  await press(page, '提交')
  for (const text of ['请检查表单', '客户姓名不能为空', '客户需求不能为空']) await said(page, text)
  await top(page).getByLabel('姓名').fill(NAME)
  await top(page).getByLabel('手机').fill(phones.reader)

  await addDemand(page, '租赁', '住宅')
  await addDemand(page, '租赁', '住宅')
  await said(page, '需求类型不能重复')
  await turn(page, '租赁', '写字楼')
  await formRow(page, '居室').locator('.picker-row').click()
  await turn(page, '3居', '2居')
  await said(page, '左边居室不能大于右边')
  await turn(page, '3居', '3居')
  await pick(page, '心理租金')
  await pick(page, '面积')
  await press(page, '提交')
  await said(page, '请选择你的心理单价')
  await press(page, '管理需求')
  await press(page, '删除租赁写字楼')
  await expect(formRow(page, '居室')).toContainText('3居-3居')
})

test('a record that fails to load shows no edit form', async ({ page }) => {
  await page.route('**/mechanism/client/81002', (route) => route.fulfill({ status: 500, json: { message: '出错了' } }))
  await start(page, 'agent at 安居', `${BOOK}/enterClient?id=81002`)
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(top(page).locator('.form')).toHaveCount(0)
})

test('homes chosen for a viewing are there the next time', async ({ page }) => {
  await start(page, 'agent at 安居', `${BOOK}/myCustomer`)
  await top(page).locator('article').first().getByRole('heading').click()
  await press(page, '约带看', '添加房源')
  await top(page).getByRole('checkbox').first().click()
  await top(page).getByRole('checkbox', { name: HOME }).click()
  await press(page, '完成')
  await shows(page, '带看房源(2套)', '听涛苑', '湖滨里')
  await button(page, '移除').first().click()
  await goBack(page)
  await press(page, '约带看')
  await shows(page, '带看房源(1套)', '湖滨里')
  await press(page, '添加房源')
  await tab(page, '合作房源').click()
  await top(page).getByRole('checkbox', { name: '五房三代同住' }).click()
  await press(page, '完成')
  await shows(page, '带看房源(1套)', '南山小筑')
})

test('a viewing is arranged, shared, reviewed and deleted', async ({ page, anotherPhone }) => {
  await start(page, 'agent at 安居', `${BOOK}/myCustomer`)
  await enterReader(page)
  await card(page, NAME).getByRole('heading').click()
  await press(page, '约带看')
  await pick(page, '开始日期')
  await formRow(page, '见面地点').locator('.picker-row').click()
  await page.locator('.list > .row').first().click()
  await page.getByRole('button', { name: '确定' }).last().click()
  const chosen = async (label: string) => (await formRow(page, label).innerText()).split('\n').at(-1)!
  const time = (await chosen('开始日期')).replace(/.* |分/g, '').replace('时', ':')
  const place = await chosen('见面地点')

  // A house stays ticked when a search hides it, and after a reload.
  await press(page, '添加房源')
  await top(page).getByRole('checkbox', { name: HOME }).click()
  await press(page, '搜索')
  await page.getByPlaceholder('请输入需要查询的房源').fill('一室朝南')
  await page.keyboard.press('Enter')
  await expect(top(page).getByRole('checkbox', { name: HOME })).toHaveCount(0)
  await top(page).getByRole('checkbox').first().click()
  await page.reload()
  await press(page, '完成')
  await expect(top(page)).toContainText('带看房源(2套)')
  await refused(page, '/mechanism/client', () => press(page, '提交'))
  await press(page, '提交')
  await shows(
    page,
    '预约时间:',
    time,
    '见面地点:',
    place,
    '预约经纪人:',
    '林晓雯',
    '约看房源（共2套）',
    HOME,
    '一室朝南',
  )
  const itinerary = new URL(page.url()).hash.slice(1)
  await expect.poll(() => page.evaluate(() => localStorage.getItem('quorvi:clipboard'))).toContain('个小区2套房源')
  await tap(page, '私信')
  await expect(top(page)).toContainText('我已经为您安排')
  await isAt(page, 'chat')
  await press(page, '返回')
  // After a cancelled share the user can still choose another way to share.
  await tap(page, '微信')
  const sharing = page.getByText('模拟分享')
  await expect(sharing).toBeVisible()
  await expect(page.locator('.share .link')).toContainText(itinerary)
  await tap(page, '取消')
  await expect(sharing).toBeHidden()
  await tap(page, '取消')
  await press(page, '返回')
  await isAt(page, 'customerDetails')

  const reader = await anotherPhone()
  await start(reader, 'reader', '/pages/home/homePage/index')
  await reader.getByText('消息', { exact: true }).last().click()
  await top(reader).getByText('私信', { exact: true }).click()
  await expect(top(reader)).toContainText('我是【安居置业】经纪人')

  await press(page, '在线联系')
  await isAt(page, 'chat')
  await shows(page, '一舟同学')
  await press(page, '返回')

  const TEXT = '客户喜欢朝南的阳台'
  await press(page, '录带看')
  await top(page).getByText(HOME).click()
  for (const name of ['本房', '有意向']) await top(page).getByRole('checkbox', { name }).click()
  await top(page).locator('textarea').fill(TEXT)
  await pick(page, '对外展示', '是')
  await refused(page, '/mechanism/client/watch/update', () => press(page, '提交'))
  await press(page, '提交')
  await isAt(page, 'leadLook')
  await open(reader, '/pages/home/eightPage/secondHouse?city=350200&cityName=厦门市')
  await isAt(reader, 'secondHouse')
  await top(reader).getByText(HOME).first().click()
  await expect(top(reader)).toContainText(TEXT)
  await top(page).getByText(HOME).click()
  await expect(top(page).getByRole('checkbox', { name: '有意向' })).toBeChecked()
  await expect(top(page).getByRole('checkbox', { name: '再考虑' })).not.toBeChecked()
  await pick(page, '对外展示', '否')
  await press(page, '提交')
  await isAt(page, 'leadLook')
  await reader.reload()
  await expect(top(reader)).toContainText('带看反馈')
  await expect(top(reader)).not.toContainText(TEXT)

  await top(page).getByText('一室朝南').click()
  await isAt(page, 'lookDetails')
  const remove = () => press(page, '删除').then(() => answer(page))
  await refused(page, '/mechanism/client/watch/update', remove, '删除成功')
  await isAt(page, 'leadLook')
  await top(page).getByText('一室朝南').click()
  await isAt(page, 'lookDetails')
  await remove()
  await shows(page, '带看房源（1套）', HOME)
  await open(reader, itinerary)
  await shows(reader, '约看房源（共1套）', HOME)
  await top(reader).getByText(HOME).click()
  await isAt(reader, 'mainInfo')
  await shows(reader, HOME, '568万')
})

test('an edit restored after a reload keeps a demand that a colleague has added', async ({ page }) => {
  const stored = (added: object[] = []) =>
    page.evaluate(async (more) => {
      const { token } = JSON.parse(localStorage.getItem('quorvi:user')!)
      const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
      const address = '/app/v2/mechanism/client/81002'
      const { demand } = (await (await fetch(address, { headers })).json()).data as { demand: object[] }
      if (more.length)
        await fetch(address, { method: 'POST', headers, body: JSON.stringify({ demand: [...demand, ...more] }) })
      return demand
    }, added)
  await start(page, 'agent at 安居', `${BOOK}/enterClient?id=81002`)
  await top(page).getByLabel('工作地点').fill('软件园')
  const before = await stored([{ GMLX: '租赁', FWLX: '住宅', XLZJ_ZU: '3000-5000', MJ: '50-70', JS: '2-3' }])
  await page.reload()
  await expect(top(page).getByLabel('工作地点')).toHaveValue('软件园')
  await press(page, '保存')
  await answer(page)
  await said(page, '已保存')
  const after = await stored()
  expect(after).toHaveLength(before.length + 1)
  expect(after[0]).toMatchObject({ GZDD: '软件园' })
})

test('a viewing that was deleted on another phone leaves the list on return', async ({ page, anotherPhone }) => {
  const other = await anotherPhone()
  for (const phone of [page, other]) {
    await start(phone, 'agent at 安居', `${BOOK}/myCustomer`)
    await top(phone).locator('.customer h2').first().click()
    await press(phone, '录带看')
    await top(phone).getByText('带看房源（4套）').waitFor()
    await top(phone).locator('h2 [role=link], .panel h2').first().click()
    await isAt(phone, 'lookDetails')
  }
  await press(other, '删除')
  await answer(other)
  for (const phone of [other, page]) {
    if (phone === page) await goBack(page)
    await isAt(phone, 'leadLook')
    await expect(top(phone)).toContainText('带看房源（3套）')
  }
})

test('a customer of the public pool is claimed, and then deleted', async ({ page, anotherPhone }) => {
  await start(page, 'agent at 安居', `${BOOK}/publicCustomer`)
  await card(page, '蔡女士').click()
  await press(page, '电话')
  await said(page, '该客源还不属于你')
  const admin = await anotherPhone()
  await start(admin, 'admin at 安居', `${BOOK}/publicCustomer`)
  await card(admin, '蔡女士').click()
  await isAt(admin, 'customerDetails')
  for (const phone of [page, admin]) {
    await press(phone, '客源获取')
    await answer(phone)
    if (phone === admin) await said(phone, '该客户已被认领')
    await isAt(phone, 'publicCustomer')
  }
  for (const phone of [page, admin]) {
    await expect(card(phone, '邱女士')).toBeVisible()
    await expect(card(phone, '蔡女士')).toHaveCount(0)
  }

  await open(page, `${BOOK}/myCustomer`)
  const remove = async () => {
    await button(card(page, '蔡女士'), '删除').click()
    await answer(page)
  }
  await refused(page, `/mechanism/client/${clients.find(({ name }) => name === '蔡女士')!.id}`, remove, '删除成功')
  await remove()
  await said(page, '删除成功')
  await expect(card(page, '蔡女士')).toHaveCount(0)
  await page.reload()
  await expect(card(page, '张太太')).toBeVisible()
  await expect(card(page, '蔡女士')).toHaveCount(0)
})
