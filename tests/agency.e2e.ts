/*
 * Plays the staff of two sample agencies, and checks who may do what: inviting and removing
 * members, approving listings, closing contracts, submitting projects, paying for and closing an
 * agency. The addresses and names come from the sample data of the server, so the tests follow it
 * when it changes. Where two people are involved, a second phone runs beside the first, and the
 * effect of one is looked up on the other, often after a reload. Many actions are first refused
 * and then repeated, to show that nothing changed and nothing typed was lost. In other places the
 * server does its work but the answer is dropped, and the app must still end in the right state.
 */
import type { Locator, Page, Route } from '@playwright/test'
import { ago } from '../server/data/seed'
import { brokerAgency, builderAgency } from '../server/samples/cast'
import { expect, goBack, logIn, open, phones, test, top } from './app'
import { attachPaper } from './contract'
import { answer, button, field, isAt, refused, said, shown, tap, turn } from './taps'

/**
 * These addresses begin with /#/ for loading the app anew. To open one within the running app, its
 * first two characters are cut off.
 */
const HOME = '/#/pages/home/homePage/index'
const BOOK = `/#/pages/mi/homePage/mechanism/info/info?id=${brokerAgency.uuid}`
const STORE = `/#/pages/mi/certification/publish/serviceStore?id=${brokerAgency.uuid}`
const APPROVALS = '/#/pages/mi/homePage/approvalManagement/approvalManagement'

const member = (page: Page, name: string) => top(page).locator('.member-row', { hasText: name })
/**
 * Opens the broker agency unless another one is given. It needs a page on top that lists
 * memberships.
 */
const openAgency = (page: Page, { mechanism_name } = brokerAgency) =>
  top(page).locator('.membership').getByText(mechanism_name).click()
/**
 * The app's clipboard is an entry in localStorage, stored as JSON. The exclamation mark holds only
 * after something was copied.
 */
const copiedText = (page: Page) => page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:clipboard')!) as string)
const card = (page: Page, name: string) => top(page).locator('article', { hasText: name })

/**
 * Drags a row 200 pixels to the left, which uncovers its actions, and taps one of them. The hover
 * comes first because it scrolls the row into view, and the box measured afterwards is then valid.
 * The move in 4 steps gives the row several move events, as a finger would.
 */
async function swipe(row: Locator, action: string) {
  const { mouse } = row.page()
  await row.locator('img').hover()
  const { y, height } = (await row.boundingBox())!
  await mouse.move(300, y + height / 2)
  await mouse.down()
  await mouse.move(100, y + height / 2, { steps: 4 })
  await mouse.up()
  await row.getByText(action, { exact: true }).click()
}

test('a user invited by phone gets a role and a position, and keeps an unsent text after being removed', async ({
  page,
  anotherPhone,
}) => {
  await logIn(page, 'admin at 安居')
  await page.goto(HOME)
  await tap(page, '我的', '人员管理')
  await field(page, '请输入').fill('贺佳宁')
  await expect(top(page).locator('.member-row')).toHaveText([/贺佳宁/])
  // Clears the search, so that the list later contains all members again.
  await field(page, '请输入').fill('')
  await tap(page, '邀请成员加入', '邀请码分享加入')
  await turn(page, '运营成员')
  await tap(page, '复制链接')
  await said(page, '复制邀请链接成功')
  expect(await copiedText(page)).toContain('成为厦门安居置业有限公司的运营成员&')
  await tap(page, '邀请成员加入', '手机号邀请加入')
  await page.getByRole('textbox', { name: '手机号' }).fill(phones.reader)
  await tap(page, '发起邀请')
  await said(page, '请选择权限')
  await page.getByRole('radio', { name: '运营成员' }).click()
  await refused(page, `/mechanism/${brokerAgency.uuid}/invite`, () => tap(page, '发起邀请'), '发送邀请成功')
  // The number and the role are still filled in after the refusal, so one tap is enough.
  await tap(page, '发起邀请')
  await said(page, '发送邀请成功')

  const reader = await anotherPhone()
  await logIn(reader, 'reader')
  await reader.goto(HOME)
  await tap(reader, '消息', '@我')
  await top(reader).getByText('邀请了你：成为厦门安居置业有限公司的运营成员').click()
  await expect(reader.getByText('明远说房邀请你成为厦门安居置业有限公司的运营成员,是否同意')).toBeVisible()
  await refused(reader, '/mechanism/confirm', () => tap(reader, '确定'), '加入成功')
  // The refused answer doesn't use up the invitation: after the reload, the question is there
  // again without opening the message.
  await reader.reload()
  await tap(reader, '确定')
  await expect(top(reader).getByRole('tab', { selected: true })).toHaveText('加入机构')
  await tap(reader, '厦门安居置业有限公司')
  // Membership alone doesn't open the agency. The reader has to act as this agency first.
  await said(reader, '请切换该机构身份后再尝试')

  // The list was loaded before the reader joined, and has to be loaded again to contain the new
  // member.
  await page.reload()
  await swipe(member(page, '陈一舟'), '设置权限')
  const newRole = page.getByRole('button', { name: '运营合伙人' })
  await expect(newRole).toBeVisible()
  // The browser's back closes the sheet with the roles and stays on the list, which the next swipe
  // needs.
  await page.goBack()
  await expect(newRole).toBeHidden()
  // The whole way, from the swipe to the choice, is a function because it's done twice: once
  // refused, when the role must stay as it was, and once accepted.
  const promote = () => swipe(member(page, '陈一舟'), '设置权限').then(() => newRole.click())
  await refused(page, '/mechanism/set/admin', promote, '设置成功')
  await expect(member(page, '陈一舟')).toContainText('运营成员')
  await promote()
  await member(page, '陈一舟').getByText('运营合伙人').click()
  await page.getByLabel('职务').fill('片区经理')
  await page.getByLabel('身份证').fill('350200199104120001')
  await refused(page, '/mechanism/user', () => tap(page, '提交'), '已提交')
  await tap(page, '提交')
  await said(page, '已提交')
  // Another member keeps the old role, so the change reached only the chosen row.
  await expect(member(page, '林晓雯')).toContainText('运营成员')

  await reader.goto(HOME)
  await isAt(reader, 'pages/home/homePage/index')
  await reader.reload()
  await tap(reader, '我的', '切换', '厦门安居置业有限公司')
  for (const text of ['运营合伙人', '片区经理']) await expect(shown(reader, text)).toBeVisible()
  // The locators are looked up at each use, so they still work after the reloads and identity
  // changes below.
  const writing = field(reader, '分享，让思想更有价值')
  const write = () => open(reader, '/pages/redact/article/releaseWechat?type=wechat')
  await write()
  await writing.fill('今天连看三套房')
  // The member is removed while the text is being written, and the phone doesn't learn of it until
  // the reload.
  await swipe(member(page, '陈一舟'), '移出机构')
  await expect(member(page, '陈一舟')).toHaveCount(0)
  await expect(top(page).locator('.member-row')).toHaveCount(6)
  await reader.reload()
  await said(reader, '当前身份已切换，之前打开的页面已关闭。')
  await answer(reader)
  await tap(reader, '我的')
  // The name of the person shows again instead of the one used in the agency, and the text is
  // found under this identity too.
  await expect(shown(reader, '一舟同学')).toBeVisible()
  await expect(top(reader).getByText('机构助理')).toHaveCount(0)
  await write()
  await expect(writing).toHaveValue('今天连看三套房')
})

test('a user invited by a link becomes a manager, can quit, and keeps an unsent text', async ({
  page,
  anotherPhone,
}) => {
  await logIn(page, 'admin at 安居')
  await page.goto(HOME)
  await tap(page, '我的', '机构管理')
  const agencies = top(page).locator('.membership')
  // One pattern in the list means exactly one row. The s flag lets the dots run across the line
  // breaks between name, role and number of people.
  await expect(agencies).toHaveText([/厦门安居置业.*管理员.*6人/s])
  await tap(page, '加入机构')
  await expect(agencies).toHaveText([/厦门澜湾地产.*运营成员.*3人/s])
  await tap(page, '我的机构')
  await openAgency(page)
  await tap(page, '人员管理')
  await expect(shown(page, '共6人')).toBeVisible()
  await tap(page, '运营负责人')
  await expect(top(page).locator('.member-row')).toHaveText([/谢俊豪/])
  await tap(page, '添加运营负责人', '复制链接')
  await said(page, '复制邀请链接成功')
  const copied = await copiedText(page)
  // The copied text has two lines: the words of the invitation, and the link. The first line is
  // what the app recognises on the clipboard, and the second is opened directly.
  const [text, address] = copied.split('\n')
  expect(text).toMatch(/^#明远说房邀请你成为厦门安居置业有限公司的运营负责人&qv[\da-f]+&qv复制全部内容打开QuorviAPP$/)

  const reader = await anotherPhone()
  await logIn(reader, 'reader')
  // The reader first opens the invitation by its link, and cancels. Then the app finds the invitation's text on the
  // clipboard, and the reader accepts.
  await reader.goto(address!)
  await tap(reader, '取消')
  await reader.goto(HOME)
  // Each phone has its own storage, so the text is put there as if the reader had copied it.
  await reader.evaluate((text) => localStorage.setItem('quorvi:clipboard', JSON.stringify(text)), copied)
  await reader.reload()
  // The call reaches the server and is carried out, but the app sees a broken connection. This
  // happens once only. The single tap on 确定 must still end in 加入成功, although the invitation was
  // already accepted.
  const losing = (route: Route) => route.fetch().then(() => route.abort())
  await reader.route('**/confirm/invite?*', losing, { times: 1 })
  await tap(reader, '确定')
  await said(reader, '加入成功')
  await expect(top(reader)).toHaveAttribute('data-route', 'pages/mi/certification/index')
  await expect(top(reader).locator('.membership')).toContainText(brokerAgency.mechanism_name)
  await page.reload()
  await tap(page, '运营负责人')
  await expect(member(page, '陈一舟')).toBeVisible()

  await goBack(reader)
  await tap(reader, '我的', '切换')
  await refused(reader, '/user/auth/mechanism', () => tap(reader, '厦门安居置业有限公司'), '切换成功')
  await tap(reader, '切换', '厦门安居置业有限公司')
  await expect(shown(reader, '人员管理')).toBeVisible()
  const writing = field(reader, '分享，让思想更有价值')
  await open(reader, '/pages/redact/article/releaseWechat?type=wechat')
  await writing.fill('今天连看三套房')
  // Without its first two characters, the address opens above the editor instead of loading the
  // app anew, so there are pages below to be closed.
  await open(reader, BOOK.slice(2))
  await refused(reader, '/user/quit/org', () => tap(reader, '退出机构'), '成功退出机构')
  await tap(reader, '退出机构')
  await said(reader, '成功退出机构')
  await expect(top(reader).getByRole('button', { name: '退出机构' })).toHaveCount(0)
  // The pages below belonged to the agency and have closed.
  await goBack(reader)
  await isAt(reader, 'homePage/index')
  await open(reader, '/pages/login/phone')
  await field(reader, '请输入手机号').fill(phones.reader)
  await tap(reader, '获取验证码')
  // The same person logs in again. The unsent text has to outlive both leaving the agency and this
  // login.
  await field(reader, '请输入验证码').fill('123456')
  await top(reader).getByRole('checkbox').click()
  await tap(reader, '立即登录')
  await isAt(reader, 'homePage/index')
  await open(reader, '/pages/redact/article/releaseWechat?type=wechat')
  await expect(writing).toHaveValue('今天连看三套房')
  // The message about closed pages is for someone whose identity was taken away. Here the reader
  // left the agency, so it must not appear.
  await expect(reader.getByText('之前打开的页面已关闭')).toHaveCount(0)
  await page.goto(BOOK)
  // Waits for a member who is surely there. Without this, the count of 0 below would also pass on
  // a list that hasn't loaded yet.
  await expect(member(page, '贺佳宁')).toBeVisible()
  await expect(member(page, '陈一舟')).toHaveCount(0)
})

test('an administrator changes the position of one member, and removes another', async ({ page }) => {
  await logIn(page, 'admin at 安居')
  await page.goto(STORE)
  await tap(page, '运营成员')
  const members = top(page).locator('.member-row')
  // A list of patterns fixes the number of rows and their order too, so an extra or missing member
  // fails the check.
  await expect(members).toHaveText([/林晓雯.*经纪人/, /庄永辉.*经纪人/, /贺佳宁.*经纪人/])
  await swipe(member(page, '庄永辉'), '编辑')
  await page.getByLabel('职务').fill('资深顾问')
  await tap(page, '提交')
  await said(page, '已提交')
  await expect(members).toHaveText([/林晓雯.*经纪人/, /庄永辉.*资深顾问/, /贺佳宁.*经纪人/])
  // Swipes and also answers the question, since it's run twice. After the refusal there are still
  // 3 rows, after the second time 2.
  const remove = () => swipe(member(page, '贺佳宁'), '删除').then(() => answer(page))
  await refused(page, `/mechanism/${brokerAgency.id}/user`, remove)
  await expect(members).toHaveCount(3)
  await remove()
  await expect(members).toHaveText([/林晓雯/, /庄永辉/])
  await tap(page, '运营负责人')
  await expect(members).toHaveText([/谢俊豪.*店长/])

  await page.goto('/#/pages/mi/certification/personnelSearch')
  await field(page, '请输入手机号').fill(phones.reader)
  await tap(page, '搜索', '添加')
  // The number found by the search is carried over into the invitation, and isn't typed again.
  await expect(page.getByLabel('手机号', { exact: true })).toHaveValue(phones.reader)
  await page.getByRole('radio', { name: '运营成员' }).click()
  await tap(page, '发起邀请')
  await said(page, '发送邀请成功')
})

test('an identity that is chosen after a reload opens its feed', { tag: '@plain' }, async ({ page }) => {
  await logIn(page, 'admin')
  // Opened by its address, this page has no page below it to return to. The choice must lead to
  // the home page by itself.
  await page.goto('/#/pages/mi/homePage/switchInstitution')
  await tap(page, brokerAgency.mechanism_name)
  await said(page, '切换成功')
  await expect(top(page)).toHaveAttribute('data-route', /homePage\/index$/)
  await expect(top(page).getByText(/多地推行/)).toBeVisible()
  await tap(page, '我的', '切换')
  // The first tap on 切换 left the agency, and the person's name shows. The next one opens the list
  // to choose from.
  await expect(shown(page, '明远说房')).toBeVisible()
  await tap(page, '切换')
  await field(page, '搜索机构').fill('澜湾')
  await expect(top(page).locator('.membership')).toHaveText([/澜湾/])
  // The search is emptied before choosing, so the choice is made from the full list.
  await field(page, '搜索机构').fill('')
  await tap(page, builderAgency.mechanism_name)
  for (const text of [builderAgency.mechanism_name, '运营成员']) await expect(shown(page, text)).toBeVisible()
})

test('an administrator of one agency can’t manage another one', async ({ page }) => {
  await logIn(page, 'manager at 澜湾')
  // All three pages belong to the broker agency, while the user manages the other one.
  for (const address of [BOOK, STORE, `/#/pages/mi/certification/publish/institutionInfo?id=${brokerAgency.uuid}`]) {
    await page.goto(address)
    // The agency's data must be visible first. An empty page has no buttons either, and would pass
    // the count of 0.
    await expect(
      top(page)
        .getByText(/明远说房|厦门安居置业/)
        .first(),
    ).toBeVisible()
    await expect(top(page).getByRole('button', { name: /注销|人员管理|退出机构|移出机构|删除|邀请|续费/ })).toHaveCount(
      0,
    )
  }
})

test('an administrator accepts one request and refuses another, and the agent is notified of both', async ({
  page,
  anotherPhone,
}) => {
  // Three listings with different fates: the first is approved, the second refused, and the third
  // belongs to a request of someone else that stays untouched.
  const [shelving, claim, theirs] = ['中庭楼王 前后无遮挡', '整租 随时入住', '单身公寓 家电齐全']
  const agent = await anotherPhone()
  await logIn(agent, 'agent at 安居')
  await agent.goto(APPROVALS)
  await expect(card(agent, claim)).toBeVisible()
  const cards = agent.locator('article')
  // The agent sees only their own requests, and at first only those that are still open.
  await expect(cards.filter({ hasText: theirs })).toHaveCount(0)
  await expect(cards.filter({ hasNotText: '待审核' })).toHaveCount(0)
  await tap(agent, '我收到')
  await expect(shown(agent, '无权限访问我收到的房源')).toBeVisible()

  await logIn(page, 'admin at 安居')
  await page.goto('/#/pages/mi/common/houseMore')
  // The dot marks that requests are waiting.
  await expect(page.getByRole('button', { name: '审批管理' }).locator('.dot')).toBeVisible()
  await tap(page, '审批管理', '我收到')
  await tap(page, theirs)
  await isAt(page, 'listing/mainInfo')
  await expect(shown(page, theirs)).toBeVisible()
  // Going back must return to the received requests and their filter, not to the first tab.
  await goBack(page)
  await expect(card(page, theirs)).toBeVisible()
  await expect(top(page).locator('article').filter({ hasNotText: '待审核' })).toHaveCount(0)
  // Opens the request anew each time, because it's run once with a refused call, when the card
  // must stay at 待审核, and once for real.
  const approve = () =>
    card(page, shelving)
      .getByRole('button')
      .click()
      .then(() => tap(page, '通过'))
  await refused(page, '/room/sales/center/update', approve, '审核通过')
  await expect(card(page, shelving)).toContainText('待审核')
  await approve()
  // Approval changes the state of the card but leaves it in the list, unlike the refusal below,
  // which removes it.
  await expect(card(page, shelving)).toContainText('待上架')
  await card(page, claim).getByRole('button').click()
  await tap(page, '驳回', '确认')
  await said(page, '驳回原因不能为空')
  await page.getByPlaceholder('请输入驳回原因').fill('已有同事在跟进')
  await refused(page, '/room/sales/center/status', () => tap(page, '确认'), '审批驳回，已通知对方')
  // The reason is still in its field after the failed call, so confirming again is enough.
  await tap(page, '确认')
  await expect(card(page, claim)).toHaveCount(0)
  await expect(card(page, theirs)).toContainText('待审核')

  // From here on, the agent's phone shows both results: the approved listing has moved on, the
  // refused one is still among the public ones, and the reason has arrived as a notification.
  await open(agent, '/pages/house/listing/room/myRoom')
  await top(agent).getByRole('searchbox').fill('中庭楼王')
  await agent.keyboard.press('Enter')
  await expect(card(agent, shelving)).toContainText('待上架')
  await open(agent, '/pages/house/listing/room/publicRoom')
  await expect(card(agent, claim)).toBeVisible()
  await agent.goto(HOME)
  await tap(agent, '消息', '通知')
  await expect(top(agent).getByText(/已有同事在跟进/)).toBeVisible()
})

test('a closed contract can’t be edited, and counts in the performance', async ({ page }) => {
  const name = '湖景高层 全明户型'
  // Reads the last figure in the row of one member. It's used before and after the contract, so
  // only the difference matters and not the sample amounts.
  const received = async () => Number(await member(page, '周明远').locator('.q-num').last().textContent())
  await logIn(page, 'admin at 安居')
  await page.goto('/#/pages/mi/common/houseMore')
  await tap(page, '业绩管理')
  const before = await received()
  await goBack(page)
  await tap(page, '合同管理', '买卖', '合同状态')
  await turn(page, '已签约')
  await expect(
    top(page)
      .locator('article')
      .filter({ hasText: /已失效|租金/ }),
  ).toHaveCount(0)
  await tap(page, name, '编辑')
  // Adds 1000 to the commission already there. If the field held 5000, it becomes 6000, and the
  // performance must grow by exactly 1000.
  const commission = Number(await page.getByLabel('实收佣金').inputValue()) + 1000
  await page.getByLabel('成交总价').fill('368.5')
  await page.getByLabel('实收佣金').fill('')
  await tap(page, '提交')
  await said(page, '实收佣金不能为空')
  await page.getByLabel('实收佣金').fill(String(commission))
  await attachPaper(page, '补充协议.pdf')
  await page.getByRole('radio', { name: '已成交' }).click()

  // The first attempt to close the contract fails. The price must still be in the form, and the
  // second attempt needs the header to be gone.
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /room/my/contract/update' })
  await Promise.all([page.waitForResponse(/contract\/update/), tap(page, '提交', '确定')])
  await expect(page.getByLabel('成交总价')).toHaveValue('368.5')
  await page.setExtraHTTPHeaders({})
  await tap(page, '提交', '确定')
  // The footer holds the actions, so without it the contract can't be edited any more.
  await expect(top(page).locator('footer')).toHaveCount(0)
  await expect(shown(page, '补充协议.pdf')).toBeVisible()
  await goBack(page)
  // The list below was loaded before the change. It must show the new state and price without a
  // reload.
  await expect(top(page)).toHaveAttribute('data-route', /contractManagement$/)
  await expect(card(page, name)).toContainText(/已成交.*368\.5/)

  await goBack(page)
  await tap(page, '业绩管理')
  await expect.poll(received).toBe(before + 1000)
  await tap(page, '全部人员')
  await turn(page, '林晓雯')
  await expect(top(page).locator('.member-row')).toHaveText([/林晓雯/])
  // The filter now bears the name of the chosen member, so this tap opens it again to choose
  // everyone.
  await tap(page, '林晓雯')
  await turn(page, '全部')
  await member(page, '林晓雯').click()
  // The total of a colleague can be seen in the list, but not the single contracts behind it.
  await said(page, '无权限访问')
  await member(page, '周明远').click()
  // The amount is written with commas between thousands: 6000 appears as +6,000.00元.
  await expect(top(page).locator('section', { hasText: '业绩明细' })).toContainText(
    `+${commission.toLocaleString('en')}.00元`,
  )
  await expect(top(page)).not.toContainText('江头晴园') // sold by a colleague
})

test('a contract keeps the attachments of two colleagues', async ({ page, anotherPhone }) => {
  const other = await anotherPhone()
  // Both phones open the same contract and attach a paper before either of them submits, so
  // neither form knows of the other's paper.
  for (const [phone, paper] of [
    [page, '甲.pdf'],
    [other, '乙.pdf'],
  ] as const) {
    await logIn(phone, 'admin at 安居')
    await phone.goto('/#/pages/mi/homePage/contractManagement/contractManagement')
    await tap(phone, '湖景高层 全明户型', '编辑')
    await attachPaper(phone, paper)
  }
  await tap(page, '提交', '确定')
  await said(page, '提交成功')
  await other.reload()
  // The second phone hasn't submitted yet. After the reload it must show its own paper together
  // with the one that the first has stored.
  for (const paper of ['甲.pdf', '乙.pdf']) await expect(shown(other, paper)).toBeVisible()
  await tap(page, '编辑')
  await attachPaper(page, '丙.pdf')
  // The second phone submits first, so the first then sends a form that was opened before 乙.pdf
  // was stored. All three papers must remain, which fails if a submission replaces the whole list.
  for (const phone of [other, page]) {
    await tap(phone, '提交', '确定')
    await said(phone, '提交成功')
  }
  for (const paper of ['甲.pdf', '乙.pdf', '丙.pdf']) await expect(shown(page, paper)).toBeVisible()
})

test('a contract that was closed without an answer is shown as closed, also in the list', async ({ page }) => {
  await logIn(page, 'admin at 安居')
  await page.goto('/#/pages/mi/homePage/contractManagement/contractManagement')
  await tap(page, '湖景高层 全明户型', '编辑')
  await page.getByRole('radio', { name: '已成交' }).click()
  // The server closes the contract, but the answer is lost once. The page has to find out the true
  // state instead of offering the form again.
  await page.route('**/contract/update', (route) => route.fetch().then(() => route.abort()), { times: 1 })
  await tap(page, '提交', '确定')
  await expect(top(page).locator('footer')).toHaveCount(0)
  await goBack(page)
  await expect(card(page, '湖景高层 全明户型')).toContainText('已成交')

  // The sample contracts are of this month, and of 38 and 71 days ago.
  await button(page, '搜索').click()
  await top(page).getByRole('searchbox').fill('随时可看')
  await page.keyboard.press('Enter')
  await expect(card(page, '银湖小镇')).toBeVisible()
  await expect(card(page, '湖景高层')).toHaveCount(0)
  // The search is cleared first, so that only the month decides what is shown below.
  await button(page, '清除搜索').click()
  await expect(card(page, '湖景高层')).toBeVisible()
  // No month has more than 31 days, so 38 days ago is never in the current month. The oldest
  // contract is another 33 days back and can't share that month either. The filter must therefore
  // leave exactly one of the three, on whatever day the test runs.
  const [year, month] = ago(38).split('-')
  await tap(page, '创建时间')
  await turn(page, `${year}年`, `${month}月`)
  await expect(card(page, '银湖小镇')).toBeVisible()
  for (const name of ['湖景高层', '次卧合租']) await expect(card(page, name)).toHaveCount(0)
})

test('the building dictionary submits only the chosen project, and none with unsaved changes', async ({ page }) => {
  await logIn(page, 'agent at 安居')
  await page.goto('/#/pages/mi/properties/index?data={"LPMC":"别的楼盘"}')
  await tap(page, '排序')
  // The wait is set up before the choice, since the list is requested at once.
  await Promise.all([page.waitForRequest(/room\/project\?.*status=0/), tap(page, '单价从低到高')])
  await tap(page, '区域', '福建省', '厦门市', '集美区')
  await expect(top(page).locator('article').first()).toContainText('集美区')
  await top(page).getByRole('searchbox').fill('杏北花城')
  await page.keyboard.press('Enter')
  await expect(top(page).locator('article')).toHaveText([/杏北花城/])
  await tap(page, '新建楼盘')
  await expect(shown(page, '排序')).toBeVisible()
  await card(page, '云栖雅苑').getByRole('button', { name: '提交' }).click()
  // This project isn't the agent's own. The one used below is.
  await said(page, '您无权限操作')
  const mine = (name: string) => card(page, '海韵华庭').getByRole('button', { name })
  await mine('基础信息').click()
  await page.getByLabel('总户数').fill('777')
  await goBack(page)
  // The changed number is left without saving. Submitting would send the old data, so the app
  // stops until the change is given up.
  await mine('提交').click()
  await said(page, '有修改还没有保存')
  await tap(page, '放弃')
  await goBack(page)
  await refused(page, '/room/project/', () => mine('提交').click(), '提交成功')
  await mine('提交').click()
  // One pattern allows one card only: the chosen project is under review, and no other went with
  // it.
  await expect(card(page, '审核中')).toHaveText([/海韵华庭/])
})

test('the market index shows the figures of the chosen district and kind of homes', async ({ page }) => {
  await logIn(page, 'reader')
  await page.goto('/#/pages/mi/purchaseTools/floorPolicy')
  const figures = top(page).locator('dl')
  // Each row gives the menu by its current label, the choice, and the region and type that must
  // then be requested. The choices add up: the district is joined to the city with a hyphen, and
  // the type is only sent after the third choice.
  for (const [menu, choice, region, type] of [
    ['厦门市', '福州市', '福州市'],
    ['城区', '仓山区', '福州市-仓山区'],
    ['房源类型', '新房', '福州市-仓山区', 1],
  ] as const) {
    // One choice causes three calls, whose paths differ in the part before statistics. The waits
    // are set up before the tap, and each accepts only a call with the new region and type, so
    // late calls for the previous choice don't count.
    const asked = ['', 'line/', 'average/'].map((kind) =>
      page.waitForRequest((request) => {
        const { pathname, searchParams } = new URL(request.url())
        return (
          pathname.endsWith(`/room/room/${kind}statistics`) &&
          searchParams.get('region') === region &&
          (searchParams.get('type') || undefined) === type?.toString()
        )
      }),
    )
    await button(page, menu).click()
    await top(page).getByRole('option', { name: choice }).click()
    // Only the first of the three calls is read, the one without a further part in its path, since
    // it contains the figures.
    const [request] = await Promise.all(asked)
    const { data } = await (await request!.response())!.json()
    // The price arrives in units of ten thousand: 3.2514 is shown as 32514.
    const price = Math.round(data.currentMothAveragePrice * 10_000)
    // The rates are fractions, shown as a percentage without their sign: -0.0153 becomes 1.53, and
    // 0.02 becomes 2 because .00 is dropped.
    const [month, year] = [data.averagePriceRate, data.averagePriceRateYear].map((rate) =>
      (Math.abs(rate) * 100).toFixed(2).replace('.00', ''),
    )
    const counts = `新增房源\\(套\\)${data.newHouseCount}.*${data.viewCount}.*${data.newUserCount}`
    await expect(figures).toHaveText(
      new RegExp(`均价\\(元/平\\)${price}环比上月${month}%\\s*同比上年${year}%.*${counts}`, 's'),
    )
    // The sign is shown as a direction instead. A rate of 0 counts as 下跌.
    const directions = [data.averagePriceRate, data.averagePriceRateYear].map((rate) => (rate > 0 ? '上涨' : '下跌'))
    for (const [at, direction] of directions.entries())
      await expect(
        figures
          .locator('dd')
          .nth(at + 1)
          .getByLabel(direction),
      ).toBeVisible()
  }
})

test('an expired certification is renewed for a year', async ({ page }) => {
  await logIn(page, 'manager at 澜湾')
  await page.goto(HOME)
  await tap(page, '我的', '机构信息', '续费', '微信支付', '确认支付', '确定')
  await page.getByRole('button', { name: '支付成功' }).click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/homePage/index')
  await said(page, '支付成功')
  await tap(page, '机构信息')
  await expect(shown(page, builderAgency.mechanism_name)).toBeVisible()
  // A renewal that has just been paid can't be paid a second time.
  await expect(top(page).getByRole('button', { name: '续费' })).toBeDisabled()
  // The last date on the page is the end of the term. Only its year is compared, with the year 365
  // days from now.
  await expect(
    top(page)
      .getByText(/^\d{4}-\d\d-\d\d /)
      .last(),
  ).toContainText(String(new Date(Date.now() + 365 * 86_400_000).getFullYear()))
})

test('an agency is closed by a code and a confirmation, and its members act as persons again', async ({
  page,
  anotherPhone,
}) => {
  // Used twice, since the first request is withdrawn. No button is tapped after the code: filling
  // in the sixth digit is what submits it, so the wrong code is refused and can be replaced
  // directly.
  async function askToClose() {
    await openAgency(page, builderAgency)
    await tap(page, '注销', '确定', '发送验证码')
    await page.getByLabel('验证码', { exact: true }).fill('123450')
    await said(page, '验证码不正确')
    await page.getByLabel('验证码', { exact: true }).fill('123456')
    await expect(top(page).getByText('当前机构处于注销状态')).toBeVisible()
  }
  await logIn(page, 'manager at 澜湾')
  await page.goto(HOME)
  await tap(page, '我的', '机构管理', '加入机构')
  await askToClose()
  const resume = () => tap(page, '取消注销', '确定')
  // After the failed call the agency is still being closed, and the same steps withdraw it.
  await refused(page, `/mechanism/${builderAgency.uuid}/logoff`, resume, '取消注销成功')
  await resume()
  await expect(top(page).getByText('当前机构处于注销状态')).toHaveCount(0)
  await askToClose()
  await tap(page, '确认注销', '确定')
  await said(page, '注销成功')
  await goBack(page)
  // The agency has gone, and the manager is shown under the person's own name, without choosing
  // it.
  await expect(shown(page, '叶承泽')).toBeVisible()
  await tap(page, '切换')
  await expect(shown(page, '暂无机构可登录，请先去加入/创建机构。收到的邀请在“消息-@我”中')).toBeVisible()

  // An agency with money in its account can't be closed.
  const head = await anotherPhone()
  await logIn(head, 'admin at 安居')
  await head.goto(HOME)
  await tap(head, '我的', '机构管理')
  // The closed agency has also disappeared for a user of another one.
  await expect(top(head).getByText(builderAgency.mechanism_name)).toHaveCount(0)
  await openAgency(head)
  await tap(head, '注销', '确定', '发送验证码')
  // The refusal already comes when the code is requested, so nothing can be entered or confirmed.
  await said(head, '机构账户还有余额，请先提现')
})

test('a policy article keeps its text after a refusal, and contains only the last document', async ({ page }) => {
  // A name with a slash is the path of a real file. Any other name becomes a tiny PDF made in
  // memory. The wait for the file dialog starts before the tap that opens it, or the dialog could
  // be missed.
  async function choose(name: string, opening: () => Promise<unknown>) {
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), opening()])
    await chooser.setFiles(
      name.includes('/') ? name : { name, mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') },
    )
  }
  await logIn(page, 'agent at 安居')
  await page.goto(HOME)
  await expect(shown(page, '我的')).toBeVisible()
  await open(page, '/pages/mi/purchaseTools/releaseTools')
  await page.getByPlaceholder('请输入标题').fill('契税新规')
  await page.getByPlaceholder('分享你的见解').fill('下月起执行。')
  await tap(page, '发布')
  await said(page, '封面不能为空')
  await choose('server/samples/files/clip-city.jpg', () => tap(page, '封面', '从相册选择'))
  // Two documents are chosen in turn. The article has room for one, so the second takes the place
  // of the first.
  for (const name of ['旧稿.pdf', '细则.pdf']) await choose(name, () => tap(page, '附件'))
  await tap(page, '链接')
  await page.getByPlaceholder('输入链接地址').fill('example.com')
  await tap(page, '确认')
  await said(page, '链接地址无效，请重新输入')
  await page.getByPlaceholder('输入链接地址').fill('https://example.com/a')
  await tap(page, '确认')
  // The files must be uploaded before publishing, because the article refers to them.
  await expect(top(page).getByText('上传中')).toHaveCount(0)
  await refused(page, '/mechanism/policy', () => tap(page, '发布'), '发布成功')
  // Published again without filling in anything, so the request shows that all entries outlived
  // the refusal.
  const [sent] = await Promise.all([page.waitForRequest(/mechanism\/policy/), tap(page, '发布')])
  expect(sent.postDataJSON()).toMatchObject({
    title: '契税新规',
    detail: '下月起执行。',
    file: expect.stringContaining('细则'),
    link: 'https://example.com/a',
  })
  await said(page, '发布成功')
})
