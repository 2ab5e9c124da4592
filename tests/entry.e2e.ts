import type { Locator, Page } from '@playwright/test'
import { valuate } from '../server/data/valuation'
import { enterPayPassword, expect, logIn, open, test, top } from './app'
import { agentsRow, chooseCommunity, openPicker, projectNamed } from './entry'
import { hold } from './chat'
import {
  answer,
  ask,
  chooseFromAlbum,
  fill,
  formRow,
  isAt,
  labelled,
  pick,
  press,
  refused,
  said,
  start,
  tap,
  unanswered,
} from './taps'

const FORM = '/pages/house/listing/basicInformation'
const [home, shop] = [agentsRow('住宅', '出售'), agentsRow('商铺', '出租')]

const input = (page: Page, label: string) => labelled(page, label).first()
const ownCard = (page: Page, name: string) => top(page).locator('article.panel', { hasText: name }).first()

async function takeFirst(page: Page, ...labels: string[]) {
  for (const label of labels) await pick(page, label)
}

async function addPhoto(page: Page, tile: Locator) {
  await chooseFromAlbum(tile, 'server/samples/files/clip-home.jpg')
  await expect(tile).toHaveCount(0)
  await expect(page.getByText('上传中').filter({ visible: true })).toHaveCount(0)
}

async function fillHome(page: Page, name: string) {
  for (const side of ['上传人像页', '上传国徽页']) await addPhoto(page, top(page).getByRole('button', { name: side }))
  for (const label of ['封面图', '上传凭证']) await addPhoto(page, formRow(page, label).locator('.add'))
  await addPhoto(page, formRow(page, '室内图').locator('.tiles:not(:has(.tile)) .add'))
  await chooseCommunity(page, '湖滨里')
  await fill(page, {
    标题: name,
    姓名: '郑秀云',
    手机: '13900001111',
    楼栋: '2',
    总楼层: '18',
    单元号: '-1',
    楼层: '9',
    门牌: '902',
    面积: '100',
  })
  await takeFirst(page, '户型', '朝向', '装修')
  await top(page).getByLabel('同意条款').click()
}

async function startEntry(page: Page, kind: string, trade: string) {
  await page.goto('/#/pages/home/homePage/index')
  await press(page, '发 布')
  for (const choice of ['发房源', kind, trade]) await page.getByText(choice, { exact: true }).last().click()
  await isAt(page, 'basicInformation')
}

async function ownAction(page: Page, name: string, action: string) {
  // The page may already be open below, so this waits until it is open once more.
  const lists = page.locator('.page[data-route$="myRoom"]')
  const before = await lists.count()
  await open(page, '/pages/house/listing/room/myRoom')
  await expect(lists).toHaveCount(before + 1)
  await top(page).getByRole('searchbox').fill(name)
  await page.keyboard.press('Enter')
  const card = ownCard(page, name)
  if (action !== '楼盘问答') await card.getByRole('button', { name: '更多' }).click()
  await card.getByRole('button', { name: action, exact: true }).click()
}

test('readers find an agent’s new home after it was approved and offered', async ({ page, anotherPhone }) => {
  test.slow()
  await logIn(page, 'agent at 安居')
  await startEntry(page, '住宅', '出售')
  await page.locator('.van-dialog__cancel:visible').click()
  await fillHome(page, '湖景四房')
  await takeFirst(page, '看房时间')
  await fill(page, { 售价: '0' })
  await press(page, '提交')
  for (const label of ['房源编码', '售价'])
    await expect(labelled(page, label)).toHaveAccessibleDescription(`请输入${label}`)
  await expect(page.getByRole('status').getByText('请输入房源编码')).toBeAttached()
  await fill(page, { 售价: '520', 房源编码: '350201' })
  await press(page, '提交')
  await press(page, '去编辑')
  await expect(formRow(page, '详细地址')).toContainText('1单元9层902号')
  const uuid = new URLSearchParams(page.url().split('?')[1]).get('id')
  expect((await ask(page, `/room/ershoufang/${uuid}`)).data).toMatchObject({
    name: '湖景四房',
    YZXM: '郑秀云',
    YZSJ: '13900001111',
    with_building: '2',
    ZLC: '18',
    XXDZ: '1-9-902',
    MJ: 100,
    SJ: 520,
    YFYM: '350201',
  })
  await fill(page, { 售价: '' })
  await press(page, '完成')
  await expect(labelled(page, '售价')).toHaveAccessibleDescription('请输入售价')
  await fill(page, { 售价: '518' })
  await expect(formRow(page, '单价')).toContainText('51800')
  await press(page, '完成')
  await answer(page)
  await expect(ownCard(page, '湖景四房')).toContainText(/待审核.*518万/s)

  const head = await anotherPhone()
  await logIn(head, 'admin at 安居')
  await head.goto('/#/pages/mi/homePage/approvalManagement/approvalManagement')
  await head.getByText('我收到').click()
  await head.getByRole('button', { name: '审批', exact: true }).first().click()
  await head.getByText('通过', { exact: true }).click()
  await said(head, '审核通过')
  await ownAction(page, '湖景四房', '上架')
  await said(page, '已成功上架')

  const reader = await anotherPhone()
  await reader.goto('/#/pages/home/eightPage/secondHouse?city=350200&cityName=厦门市')
  await expect(reader.locator('.rooms .card', { hasText: '湖景四房' })).toContainText('518')
})

test('a message below an empty field doesn’t take taps from the next row', async ({ page }) => {
  await logIn(page, 'admin at 安居')
  await startEntry(page, '住宅', '出售')
  await labelled(page, '售价').click()
  await formRow(page, '朝向')
    .locator('.picker-row')
    .click({ position: { x: 40, y: 4 } })
  await expect(page.locator('.van-picker:visible')).toHaveCount(1)
  await expect(formRow(page, '售价')).toContainText('请输入售价')
})

test('a draft restores all values, and is deleted after the listing is submitted', async ({ page }) => {
  await logIn(page, 'admin at 安居')
  await page.goto('/#/pages/house/listing/room/myRoom')
  await isAt(page, 'myRoom')
  await open(page, `${FORM}?id=${shop.room.uuid}`)
  await fill(page, { 标题: '转角' })
  await unanswered(page, /save\/house/, async () => {
    await press(page, '保存')
    await said(page, /网络/)
  })
  await fill(page, { 标题: '转角旺铺' })
  await press(page, '保存')
  await isAt(page, 'myRoom')

  await open(page, `${FORM}?house=住宅&sell=出售`)
  await isAt(page, 'basicInformation')
  await page.reload()
  await answer(page)
  await expect(input(page, '标题')).toHaveValue('转角旺铺')
  await expect(input(page, '租价')).toHaveValue(String(shop.room.business!.business_info.ZJ_price))
  await expect(formRow(page, '楼盘').locator('.hint')).toHaveCount(0)
  await expect(formRow(page, '室内图').locator('.tile')).toHaveCount(3)
  await expect(top(page).locator('.contacts section')).toHaveCount(1)
  // Before the app opens a draft, it saves the form. Here the form belongs to the same draft, so the draft opens with
  // the new title.
  await fill(page, { 标题: '转角小铺' })
  await press(page, '草稿箱', '编辑')
  await said(page, '之前填写的内容已存入草稿箱')
  await expect(input(page, '标题')).toHaveValue('转角小铺')
  await top(page).getByLabel('同意条款').click()
  const deleted = page.waitForResponse(/del\/house/)
  await press(page, '提交')
  await deleted
  await open(page, '/pages/house/propertyButler/roomDrafts/roomDrafts')
  await said(page, '未查询到保存的房源~')
})

test('of two drafts of listings only the chosen one is deleted, or opened', async ({ page }) => {
  await start(page, 'agent at 安居', FORM)
  await answer(page, '取消')
  await press(page, '草稿箱')
  const drafts = top(page).locator('article')
  await expect(drafts).toHaveCount(2)
  const kept = (await drafts.nth(1).locator('h2').textContent())!
  const remove = async () => {
    await drafts.first().getByRole('button', { name: '删除' }).click()
    await answer(page)
  }
  await refused(page, '/common/del/house', remove)
  await expect(drafts).toHaveCount(2)
  await remove()
  await said(page, '删除成功')
  await expect(drafts.locator('h2')).toHaveText([kept])
  await press(page, '编辑')
  await expect(input(page, '标题')).toHaveValue(kept)
})

test('a new listing shows in the list of own listings, with the typed name of its owner', async ({ page }) => {
  await logIn(page, 'admin at 安居')
  await page.goto('/#/pages/house/listing/room/myRoom')
  await isAt(page, 'myRoom')
  await open(page, `${FORM}?id=${shop.room.uuid}`)
  await fill(page, { 标题: '街角小店', 姓名: '郑秀云' })
  await formRow(page, '上传业主身份证照片正、反面').getByRole('button', { name: '删除' }).first().click()
  await answer(page)
  await addPhoto(page, top(page).getByRole('button', { name: '上传人像页' }))
  await expect(input(page, '姓名')).toHaveValue('郑秀云')
  await top(page).getByLabel('同意条款').click()
  await unanswered(page, /ershoufang\?LRLX/, async () => {
    await press(page, '提交')
    await said(page, /网络/)
  })
  await press(page, '提交')
  await said(page, '提交成功！')
  await page.goBack()
  await expect(top(page).locator('article.panel', { hasText: '街角小店' })).toHaveCount(1)
})

test('the address book fills in the owner, unless the contact has no number', async ({ page }) => {
  await start(page, 'admin at 安居', FORM)
  for (const contact of ['白晓芸', '楼下便利店']) {
    await press(page, '导入通讯录')
    if (contact === '白晓芸') await answer(page, '允许')
    await tap(page, contact)
    await isAt(page, 'basicInformation')
    await expect(input(page, '手机')).toHaveValue('13959571417')
    await expect(input(page, '姓名')).toHaveValue('白晓芸')
  }
})

test('a private owner buys the service once, and offers the home', async ({ page, anotherPhone }) => {
  test.slow()
  await logIn(page, 'reader')
  await startEntry(page, '住宅', '出租')
  await fillHome(page, '自家两房')
  await fill(page, { 租价: '3600' })
  await openPicker(page, '可入住时间')
  await page.getByText('随时入住').click()
  await press(page, '提交')
  await expect(top(page)).toContainText(/4[78]小时/)
  await press(page, '去开通')
  await answer(page)
  await press(page, '确认支付')
  await answer(page)
  await enterPayPassword(page)
  await expect(top(page)).toContainText(/服务有效期至：\d{4}-/)
  await expect(top(page).getByRole('button', { name: '已开通' })).toBeDisabled()
  const guest = await anotherPhone()
  await guest.goto('/#/pages/home/eightPage/thirdHouse')
  await expect(top(guest).getByText('自家两房')).toBeVisible()
  // Once the listing is entered, a reload leads to the list of own listings.
  await page.reload()
  await isAt(page, 'myRoom')
  await expect(ownCard(page, '自家两房').getByRole('button', { name: '下架' })).toBeVisible()
})

test('readers see the lease terms and the review, and can’t edit them', async ({ page, anotherPhone }) => {
  const details = ({ room }: typeof shop) => `/pages/house/info/index?id=${room.uuid}&type=1`
  await logIn(page, 'admin at 安居')
  await page.goto(`/#${details(shop)}`)
  await fill(page, { 押金: '43210', 最短租期: '7', 最长租期: '31', 装修免租期: '19' })
  await takeFirst(page, '租金年增长频率')
  await press(page, '导入机构人员')
  for (const name of ['贺佳宁', '庄永辉']) await top(page).getByRole('checkbox', { name }).click()
  await press(page, '完成')
  // The order matters: the first agent takes over the listing if its keeper isn't among the chosen agents.
  const agents = top(page).locator('.agents')
  await expect(agents).toContainText(/贺佳宁.*庄永辉/)
  // Uses the keyboard: a tap at the same place as the picker's button would count as a double tap.
  const save = async () => {
    await top(page).getByRole('button', { name: '完成' }).press('Enter')
    await answer(page)
  }
  await refused(page, `/room/ershoufang/${shop.room.uuid}`, save)
  await save()
  await said(page, '保存成功')
  await page.goto('about:blank')
  await page.goto(`/#${details(shop)}`)
  await expect(input(page, '押金')).toHaveValue('43210')
  await expect(formRow(page, '租金年增长频率')).toContainText('1个月1增')
  await expect(agents).toContainText(/贺佳宁.*庄永辉/)

  await open(page, details(home))
  await openPicker(page, '房源点评')
  const review = '三面采光'.repeat(15)
  const further = { 户型介绍: '两房朝南', 小区介绍: '人车分流', 周边配套: '楼下地铁', 其它描述: '随时看房' }
  await fill(page, { 核心卖点: review, ...further })
  const cutOff = await input(page, '核心卖点').evaluate((box) => box.scrollHeight - box.clientHeight)
  expect(cutOff, 'the field grows with its text').toBe(0)
  await refused(page, '/room/room/comment/create', () => press(page, '提交评价'))
  await press(page, '提交评价')
  await expect(formRow(page, '房源点评')).toContainText('三面采光')

  const reader = await anotherPhone()
  await logIn(reader, 'reader')
  await reader.goto(`/#/pages/houseDetail/roomDetail/index?id=${shop.room.uuid}&LRLX=商铺&JYLX=出租`)
  await expect(top(reader)).toContainText('43210')
  await expect(top(reader)).toContainText(/租期：7~31个月/)
  await expect(top(reader)).toContainText(/装修免租期：\s*19/)
  await open(reader, `/pages/house/evaluateInfo/evaluateInfo?id=${home.id}`)
  await said(reader, review)
  for (const [label, text] of Object.entries(further)) await expect(formRow(reader, label)).toContainText(text)
  await press(reader, '私信')
  await expect(top(reader)).toHaveAttribute('data-route', /[Cc]hat/)
  await expect(top(reader)).toContainText('林晓雯')
  await open(reader, details(home))
  await expect(formRow(reader, '售价')).toBeVisible()
  await expect(top(reader).locator('input')).toHaveCount(0)
  await expect(top(reader).getByRole('button', { name: /完成|编辑/ })).toHaveCount(0)
})

test('an agent answers a reader’s question', async ({ page, anotherPhone }) => {
  await logIn(page, 'reader')
  await page.goto(`/#/pages/houseDetail/more/answer?id=${projectNamed('木棉公馆').id}`)
  await press(page, '立即提问')
  await top(page).getByRole('textbox').fill('几号交房')
  await press(page, '发布')
  await said(page, '回答限制5-50字内')
  await top(page).getByRole('textbox').fill('明年几号交房')
  await refused(page, '/room/room/question/create', () => press(page, '发布'))
  await press(page, '发布')
  await expect(top(page).locator('.question').first()).toContainText('#木棉公馆#明年几号交房？')
  await press(page, '立即提问')
  await top(page).getByRole('textbox').fill('车位怎么卖')
  await press(page, '发布')
  await expect(top(page).locator('.question').first()).toContainText('车位怎么卖？')

  const agent = await anotherPhone()
  await logIn(agent, 'agent at 安居')
  await agent.goto('/#/pages/home/homePage/index')
  await ownAction(agent, '木棉公馆', '楼盘问答')
  const asked = top(agent).locator('.question', { hasText: '明年几号交房' })
  await asked.getByRole('button', { name: '我来回答' }).click()
  await agent.getByPlaceholder('详情回答用户的问题').fill('六月三十日')
  await refused(agent, '/room/room/question/reply', () => press(agent, '发布回答'))
  await press(agent, '发布回答')
  await asked.getByText('全部1个回答').click()
  await expect(top(agent)).toContainText(/明年几号交房？.*六月三十日/s)
  await page.reload()
  await expect(top(page).locator('.question', { hasText: '六月三十日' })).toContainText('明年几号交房')
})

test('a report and a correction name their listing, its fault and the sender', async ({ page }) => {
  const { uuid, with_room } = home.room
  await start(page, 'reader', `/pages/houseDetail/roomDetail/index?id=${uuid}`)
  const send = async (path: string, choice: string, texts: Record<string, string>, sent: Record<string, unknown>) => {
    await top(page).getByRole('radio', { name: choice }).click()
    await fill(page, texts)
    await refused(page, path, () => press(page, '提交'))
    const [request] = await Promise.all([page.waitForRequest((one) => one.url().endsWith(path)), press(page, '提交')])
    expect(request.postDataJSON()).toMatchObject(sent)
    await answer(page)
  }
  await press(page, '举报该房源')
  const reason = '上周已经成交，电话里仍说在售'
  await send(
    `/room/ershoufang/${uuid}/report`,
    '房源已售',
    { 填写举报说明: `${reason}。`, 姓名: '陈一舟', 联系电话: '13800000001', 身份证号: '350203199001010018' },
    { JBLX: '房源已售', reason: `${reason}。`, YHMC: '陈一舟', YHK: '13800000001', SFZ: '350203199001010018' },
  )
  await press(page, '纠错')
  const fault = { 请详细描述您遇到的问题: '一共三十层' }
  await send(`/room/ershoufang/${uuid}/report`, '总楼层有误', fault, { WTD: '总楼层有误', WT: '一共三十层' })
  await open(page, `/pages/house/propertyButler/communityCorrection/communityCorrection?id=${with_room}`)
  await send('/room/room/project/report', '物业信息有误', fault, { WTD: '物业信息有误', project_id: String(with_room) })
})

test('a home is valued by what the form says, and stays in the form if that fails', async ({ page }) => {
  await start(page, 'reader', '/pages/house/purchaseTools/houseValuation/houseValuation')
  await chooseCommunity(page, '湖滨里')
  await pick(page, '居室', '2室')
  await fill(page, { 面积: '96' })
  const send = () => press(page, '立即估值')
  await refused(page, '/room/room/valuation', send)
  await send()
  await isAt(page, 'houseValuationInfo')
  const { price, lastPrice } = valuate(projectNamed('湖滨里'), 2, 96).area_price_array
  const change = Number((price - lastPrice).toFixed(2))
  await expect(top(page).locator('.estimate')).toHaveText(new RegExp(`约${price}\\s*万\\s*${change}万`))
  await expect(top(page).getByLabel('户型')).toHaveText('2室')
  await page.goBack()
  await press(page, '估值历史')
  await expect(top(page).locator('article').first()).toContainText(/湖滨里.*2室\/96m²/s)
})

test('comment rules hide and refuse comments, and a failed change is undone', async ({ page, anotherPhone }) => {
  const text = page.getByPlaceholder('请输入内容')
  async function comment(words: string) {
    await press(page, '我要写点评')
    await text.fill(words)
    await press(page, '点评')
  }
  await logIn(page, 'reader')
  await page.goto(`/#/pages/houseDetail/roomDetail/moreComment?id=${home.room.uuid}`)
  await comment('楼道很吵')
  await expect(page.locator('.comment', { hasText: '楼道很吵' })).toBeVisible()
  await page.locator('.comment', { hasText: '楼道很吵' }).getByRole('button', { name: /^点赞/ }).click()
  await said(page, '点赞成功')
  await comment('采光很好')
  await expect(page.locator('.comment', { hasText: '采光很好' })).toBeVisible()

  const agent = await anotherPhone()
  await logIn(agent, 'agent at 安居')
  await agent.goto(`/#/pages/houseDetail/roomDetail/index?id=${home.room.uuid}`)
  const comments = top(agent).locator('.room-comments .comment')
  const manage = async (words: string, action: string) => {
    await hold(comments.filter({ hasText: words }))
    await tap(agent, action)
  }
  await expect(comments.first()).toContainText('采光很好')
  await expect(comments.filter({ hasText: '楼道很吵' }).getByRole('button', { name: '点赞 1' })).toBeVisible()
  await manage('楼道很吵', '置顶')
  await expect(comments.first()).toContainText('楼道很吵')
  await manage('采光很好', '删除')
  await expect(comments.filter({ hasText: '采光很好' })).toHaveCount(0)
  await expect(comments.first()).toContainText('楼道很吵')
  await ownAction(agent, home.room.name!, '评论管理')
  const toggle = top(agent).getByRole('switch')
  const save = (act: () => Promise<unknown>) => Promise.all([agent.waitForResponse(/forbidden\/create/), act()])
  await save(() => toggle.click())
  await top(agent).getByRole('textbox').fill('很吵')
  await refused(agent, '/room/forbidden/create', () => toggle.click())
  await expect(toggle).toBeChecked()
  await save(() => agent.getByText('机构内成员').click())
  await refused(agent, '/room/forbidden/create', () => press(agent, '保存'))
  await press(agent, '保存')
  await isAt(agent, 'myRoom')

  await page.reload()
  await comment('再说一句')
  await said(page, '该房源暂不开放评论')
  await expect(text).toHaveValue('再说一句')
  await expect(page.locator('.comment', { hasText: '楼道很吵' })).toHaveCount(0)
})
