/*
 * Walks through what people do with their own account: profile, identity, login and logout, change
 * of number, deletion, blocks, feedback and settings. Screens are driven by their visible texts,
 * and many results are also read from the user that the app keeps in localStorage. Failures come
 * from a request header, x-disturb, that names the call to fail, or from calls that are held back
 * or left unanswered. The header stays on the page until it's cleared, so a test has to clear it
 * before the retry that should succeed. The login helpers end on the home page and the logout
 * helper with one open page, so they can be chained within a test.
 */
import type { Page, Route } from '@playwright/test'
import { operator } from '../src/operator'
import { enterPayPassword, expect, goBack, logIn, open, test, top, type Account } from './app'
import {
  answer,
  backTo,
  button,
  chooseFiles,
  chooseFromAlbum,
  dialled,
  field,
  isAt,
  refused,
  said,
  shown,
  start,
  tap,
  turn,
  unanswered,
} from './taps'

/**
 * Has no leading slash, since it's compared with the data-route of a page. For an address, the
 * tests put /#/ before it.
 */
const HOME = 'pages/home/homePage/index'
const PICTURE = 'server/samples/files/clip-home.jpg'

/**
 * Gives undefined when nobody is logged in: a missing entry is read as an empty object, which has
 * no userinfo. The tests take this as the proof of a logout.
 */
const stored = (page: Page) => page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user') ?? '{}').userinfo)

async function openMine(page: Page, account: Account) {
  await start(page, account)
  await tap(page, '我的')
}

/**
 * Needs a page on top that has the 设置 button, such as the one behind 我的. It doesn't work from the
 * settings page itself.
 */
async function logOut(page: Page) {
  await top(page).getByLabel('设置').click()
  await tap(page, '退出登录')
  await page.getByRole('button', { name: '确定' }).click()
  await said(page, '退出登录成功')
  // Waits until the pages of the ended session have closed, so that the next step doesn't find
  // their buttons.
  await expect(page.locator('.page')).toHaveCount(1)
}

/**
 * Without a phone, the number field is left alone, for pages that already know the number. The
 * wait for the answer starts together with the tap, so a quick answer isn't missed. The pattern
 * needs at least one letter between “update” and “phone”, so the final call to updatephone doesn't
 * count as sending a code.
 */
async function sendCode(page: Page, code: string, phone?: string) {
  if (phone) await top(page).getByPlaceholder('请输入手机号').fill(phone)
  await Promise.all([page.waitForResponse(/sms\/send|update\w+phone/), tap(page, '获取验证码')])
  await top(page)
    .getByPlaceholder(/验证码/)
    .fill(code)
}

/**
 * Logs in by a code if a phone is given, and otherwise through 微信 with the choice that has no
 * number yet. Which account the second way reaches depends on what was linked earlier in the test.
 */
async function enter(page: Page, phone?: string) {
  await open(page, '/pages/login/phone')
  await top(page).getByRole('checkbox').click()
  if (phone) {
    await sendCode(page, '123456', phone)
    await tap(page, '立即登录')
  } else {
    await top(page).getByRole('button', { name: '微信' }).click()
    await page.getByText('尚未绑定手机号的账号').click()
  }
  await isAt(page, HOME)
}

/**
 * Stops after the last tap and doesn't check the outcome, since one caller expects the deletion to
 * be accepted and another expects a refusal.
 */
async function requestDeletion(page: Page, phone: string) {
  await open(page, '/pages/mi/homePage/Logout')
  await tap(page, '我已阅读并同意', '下一步', '确认放弃', '下一步')
  await page.getByPlaceholder('请输入账号绑定的手机号').fill(phone)
  await tap(page, '确认')
}

test('saving a profile field sends only that field, and a refused text stays in its sheet', async ({ page }) => {
  await openMine(page, 'reader')
  // Kept to show later that the school typed before 取消 was never stored.
  const before = await stored(page)
  await chooseFiles(top(page).getByText('IP属地'), PICTURE)
  await expect.poll(async () => (await stored(page)).background).toContain('/circle/')
  await top(page).getByAltText('头像').click()

  // The locator is looked up anew at each use, so it finds the field of whichever sheet is open.
  // It hides the imported helper of the same name within this test.
  const field = top(page).getByRole('textbox').filter({ visible: true })
  async function write(row: string, text: string, button = '保存') {
    // The sheet before must have closed first. Otherwise the text could land in the old field.
    await expect(field).toHaveCount(0)
    await tap(page, row)
    await field.fill(text)
    await tap(page, button)
  }
  await write('学校', '不想保存的学校', '取消')
  // An empty introduction is allowed and gets stored as an empty string, while a nickname of two
  // blanks is refused below.
  await write('简介', '')
  expect((await stored(page)).school).toBe(before.school)
  await write('学校', '厦门大学')
  await write('昵称', '  ')
  await said(page, '昵称不能为空')
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /user/edit' })
  // The sheet is still open after the refused nickname, so the field is filled without tapping the
  // row again.
  await field.fill('江上一舟')
  await Promise.all([page.waitForResponse(/user\/edit/), tap(page, '保存')])
  await expect(field).toHaveValue('江上一舟')
  await page.setExtraHTTPHeaders({})
  await tap(page, '保存')
  await chooseFiles(shown(page, '更换头像'), PICTURE)
  await expect.poll(async () => (await stored(page)).avatar).toContain('/circle/')
  // Each list holds the picks in the order in which they are turned. The three parts of 生日 become
  // one date in the stored user, 女 becomes 2, and of the two levels of 行业 only the last is stored
  // as the profession.
  const choices = { 性别: ['女'], 生日: ['1991年', '11月', '23日'], 行业: ['教育培训', '高等教育'] }
  for (const [row, names] of Object.entries(choices)) {
    await tap(page, row)
    await Promise.all([page.waitForResponse(/user\/edit/), turn(page, ...names)])
  }
  await tap(page, '兴趣')
  const interests = page.getByRole('checkbox')
  await expect(interests.first()).toBeVisible()
  // The texts are read into a list before the first click. A live locator for ticked boxes would
  // shrink with each one that is cleared, and skip some.
  for (const chosen of await interests.and(page.locator('[aria-checked=true]')).allTextContents())
    await page.getByRole('checkbox', { name: chosen.trim(), exact: true }).click()
  // Four interests are one too few. The fifth, at 7, is enough, so the limit of the message
  // includes five itself.
  for (const at of [1, 2, 4, 5]) await interests.nth(at).click()
  await tap(page, '保存')
  await said(page, '需要选择5个兴趣以上')
  await interests.nth(7).click()
  // Must be read while the sheet is open, because its checkboxes are gone after the save.
  const names = await interests.allInnerTexts()
  await tap(page, '保存')
  await expect(interests).toHaveCount(0)

  // The reload makes the app ask for the user again, so the checks below see what the server
  // stored and not what the page remembered.
  await Promise.all([page.waitForResponse(/user\/info/), page.reload()])
  await expect(shown(page, '江上一舟')).toBeVisible()
  await expect
    .poll(() => stored(page))
    .toMatchObject({
      school: '厦门大学',
      introduction: '',
      background: expect.stringContaining('/circle/'),
      sex: 2,
      birthday: '1991-11-23',
      profession: '高等教育',
      interest: [1, 2, 4, 5, 7].map((at) => names[at]).join('、'),
    })
})

test('only an agency that has paid has a workbench, and ordinary members have no business tools', async ({ page }) => {
  await openMine(page, 'admin')
  await tap(page, '切换')
  await field(page, '搜索机构').fill('澜湾')
  await expect(shown(page, '厦门安居置业有限公司')).toHaveCount(0)
  await tap(page, '厦门澜湾地产开发有限公司')
  await expect(shown(page, '机构服务')).toBeVisible()
  await expect(shown(page, '我的钱包')).toHaveCount(0)
  await tap(page, 'dera')
  await page.getByRole('radio', { name: '钱包支付' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await enterPayPassword(page)
  await said(page, '支付成功')
  // Before the payment this button led to the ways to pay. Now it leads on to 合同管理, which still
  // refuses this account.
  await tap(page, 'dera', '合同管理')
  await said(page, '无权限访问')

  await goBack(page)
  await logOut(page)
  await enter(page, '13800000003')
  // This account starts with an empty list of its own agencies, yet can switch to one below.
  expect((await stored(page)).mechanism).toEqual([])
  await tap(page, '我的', '切换', '厦门澜湾地产开发有限公司')
  await expect(shown(page, '机构服务')).toBeVisible()
  // Nobody pays here: the workbench opens at once, because the payment of the first account counts
  // for the whole agency.
  await tap(page, 'dera')
  await isAt(page, 'pages/mi/common/houseMore')
  await goBack(page)
  // While an agency is active, this one tap leads back to the person. The list of agencies only
  // opens for someone who acts as a person.
  await tap(page, '切换')
  await expect(shown(page, '我的钱包')).toBeVisible()
})

test('a switch applies to all phones once it is stored, and moves back after a refusal', async ({
  page,
  anotherPhone,
}) => {
  const other = await anotherPhone()
  for (const phone of [page, other]) await logIn(phone, 'agent')
  await page.goto('/#/pages/mi/homePage/setUp')
  const youth = (on: Page) => on.getByRole('switch', { name: '青少年模式' })
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /user/isyouthmode' })
  await Promise.all([page.waitForResponse(/isyouthmode/), youth(page).click()])
  // The refused click has to be undone on the screen, or the phone would show a mode that the
  // server doesn't have.
  await expect(youth(page)).not.toBeChecked()

  await page.setExtraHTTPHeaders({})
  // Each switch is clicked once: the youth mode goes on and the watermark goes off. The second
  // phone must therefore show opposite states, which a page that ignores the stored values
  // wouldn't.
  await youth(page).click()
  await Promise.all([page.waitForResponse(/user\/edit/), page.getByRole('switch', { name: '图片添加水印' }).click()])
  await other.goto('/#/pages/mi/homePage/setUp')
  await expect(youth(other)).toBeChecked()
  await expect(other.getByRole('switch', { name: '图片添加水印' })).not.toBeChecked()
})

test('a scanned code logs the website in once, after a question', async ({ page, anotherTab }) => {
  await openMine(page, 'reader')
  const website = await anotherTab()
  await website.goto('/h5/login.html')
  // One picture is used for all three scans, so they carry the same code. The cancelled scan
  // doesn't use it up, the second logs in, and the third finds it expired.
  const code = { name: 'code.png', mimeType: 'image/png', buffer: await website.screenshot() }
  for (const outcome of ['', '扫码成功', '二维码已失效，请刷新后重试']) {
    await button(page, '扫一扫').click()
    await chooseFiles(shown(page, '从相册选择'), code)
    await expect(page.getByRole('dialog', { name: '确认登录网页版？' })).toBeVisible()
    await tap(page, outcome ? '确定' : '取消')
    if (outcome) await said(page, outcome)
  }
})

test('a logout ends the session on the phone even if the server fails', async ({ page }) => {
  await openMine(page, 'reader')
  await open(page, '/pages/mi/homePage/setUp')
  await tap(page, '退出登录')
  await answer(page, '取消')
  // Back to the page with the 设置 button, which the logout helper needs.
  await goBack(page)
  expect(await stored(page)).toBeDefined()
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /user/auth/logout' })
  await logOut(page)
  expect(await stored(page)).toBeUndefined()
})

test('the wallet opens its password page above the home page', async ({ page }) => {
  await start(page, 'fresh')
  await tap(page, '跳过', '我的')
  // The event goes straight to the button, without the checks of a normal click for whether it is
  // visible, still and uncovered.
  await top(page).getByRole('button', { name: '我的钱包' }).dispatchEvent('click')
  await said(page, '请先设置密码')
  // A count of 1 shows that the home page wasn't opened a second time on the way.
  await expect(page.locator(`[data-route="${HOME}"]`)).toHaveCount(1)
})

test('after a change of number that was left early, the new number shows', async ({ page }) => {
  await page.goto(`/#/${HOME}`)
  await enter(page, '13912340003')
  await open(page, '/pages/mi/other/vifphonehone')
  await sendCode(page, '1234')
  await tap(page, '验证')
  await isAt(page, 'vifPhoneTwo')
  await sendCode(page, '1234', '13912340004')
  // The promise is fulfilled with the caught call, which then hangs until it's continued. This
  // allows the page to be left while the change is still on its way.
  const held = new Promise<Route>((hold) => void page.route('**/user/updatephone', hold))
  await tap(page, '提交')
  const call = await held
  await backTo(page, 'vifphonehone')
  await expect(field(page, '请输入短信验证码')).toHaveValue('')
  // Only now does the server get the change, when the page that asked for it has gone. The earlier
  // page must still take over the new number.
  await call.continue()
  await expect(field(page, '请输入手机号')).toHaveValue('13912340004')
})

test('an account keeps its linked logins after a change of number, and can be deleted', async ({ page }) => {
  test.slow()
  await page.goto(`/#/${HOME}`)
  await enter(page, '13912340001')
  // Identifies the account after the later logins, since its phone number changes in between.
  const { u_number } = await stored(page)
  await open(page, '/pages/mi/other/party')
  for (const [at, kind] of ['微信', 'QQ'].entries()) {
    await tap(page, kind)
    await page.getByText('尚未绑定手机号的账号').click()
    // The positions are 0 and 1, so one linked login is expected after 微信 and two after QQ.
    await expect(top(page).getByText('取消绑定')).toHaveCount(at + 1)
  }
  await refused(page, '/user/auth/qq', () => tap(page, '取消绑定'))
  await expect(top(page).getByText('取消绑定')).toHaveCount(2)
  await tap(page, '取消绑定')
  await said(page, '解绑成功')
  // After the reload, the links are those that the server has. They show that the one tap removed
  // QQ and left 微信 linked.
  await page.reload()
  await expect(button(page, /^微信/)).toContainText('取消绑定')
  await expect(button(page, /^QQ/)).toContainText('去绑定')

  await open(page, '/pages/mi/homePage/security')
  await tap(page, '手机号变更')
  await sendCode(page, '4321')
  await tap(page, '验证')
  await said(page, '验证码不正确')
  // No new code is requested here: a wrong entry doesn't use up the one that was sent.
  await field(page, '请输入短信验证码').fill('1234')
  await tap(page, '验证')
  await isAt(page, 'pages/mi/other/vifPhoneTwo')
  await sendCode(page, '1234', '13912340002')
  await refused(page, '/user/updatephone', () => tap(page, '提交'), '更换手机号成功')
  await tap(page, '提交')
  await said(page, '更换手机号成功')
  await expect(page.locator('.page')).toHaveCount(1)

  // The old number is free again and opens another account. The linked 微信 and the new number both
  // lead to the account from the start of the test.
  for (const [phone, same] of [
    ['13912340001', false],
    [undefined, true],
    ['13912340002', true],
  ] as const) {
    await open(page, '/pages/mi/homePage/mineuser')
    await isAt(page, 'pages/mi/homePage/mineuser')
    await logOut(page)
    await enter(page, phone)
    expect((await stored(page)).u_number === u_number).toBe(same)
  }

  await requestDeletion(page, '13912340002')
  // The app goes home by itself once the deletion is accepted, which gets a longer limit than
  // usual.
  await expect(top(page)).toHaveAttribute('data-route', HOME, { timeout: 15_000 })
  expect(await stored(page)).toBeUndefined()
  // Logging in stays possible while the deletion is pending, and shows the days that are left.
  await enter(page, '13912340002')
  await said(page, '该账号将于6天后完成注销')
  await tap(page, '跳过')
  const giveUp = async () => {
    await tap(page, '立即注销')
    await page.getByRole('button', { name: '确定' }).click()
    await said(page, '网络连接失败，请稍后再试')
  }
  await tap(page, '立即注销')
  await answer(page, '取消')
  // The confirmation gets no answer here. The account must still be there with its 6 days, which
  // the next page shows, and the same steps then complete the deletion.
  await unanswered(page, /logoff\/confirm/, giveUp, false)
  await open(page, '/pages/mi/homePage/Logout')
  await said(page, /将于6天后注销/)
  await goBack(page)
  await tap(page, '立即注销')
  await answer(page)
  await expect(shown(page, '登录即可探索精彩世界')).toBeVisible()
  expect(await stored(page)).toBeUndefined()
})

test('a link can’t choose the account to which a phone number is linked', async ({ page }) => {
  // The address itself names a login to be linked. It has to end on the page for a phone login
  // instead of the one for linking.
  await page.goto(`/#/pages/login/bingPhone?data=${encodeURIComponent('{"type":"wechat","openid":"stranger"}')}`)
  await isAt(page, 'login/phone')
})

test('a member of an agency can’t delete the account', async ({ page }) => {
  await openMine(page, 'agent')
  await requestDeletion(page, '13800000002')
  await said(page, /子用户还在机构中/)
  expect(await stored(page)).toBeDefined()
  // After the refusal, “下一步” asks about the balance again, since new money may have arrived.
  await tap(page, '取消', '下一步', '确认放弃')
})

test('a passed real-name check counts even if its page was left before the answer', async ({ page }) => {
  const LIST = '/pages/mi/authentication/list'
  // Waits until the list has learnt that the check isn't passed yet. The check then passes behind
  // its back, so the later tap only works if the app asks again.
  await Promise.all([page.waitForResponse(/check\/certified/), start(page, 'fresh', LIST)])
  const answers = await page.evaluate(async () => {
    const { token } = JSON.parse(localStorage.getItem('quorvi:user')!)
    const to = await fetch('/app/v2/user/to/certified', { headers: { authorization: `Bearer ${token}` } })
    // The returned address may be relative, so it's resolved against the origin of the page before
    // its ticket is read.
    const ticket = new URL((await to.json()).data.url, location.origin).searchParams.get('ticket')
    const body = JSON.stringify({ ticket, card_name: '陈新', card_number: '350203199001010018' })
    const send = async () => (await fetch('/app/v2/user/certified/hosted', { method: 'POST', body })).status
    return [await send(), await send()]
  })
  // The same identity sent again isn't refused, since the first answer may have been lost.
  expect(answers).toEqual([200, 200])
  await tap(page, '实名认证')
  await said(page, '已完成')
})

test('all blocks can be lifted, also those on later pages', async ({ page }) => {
  await openMine(page, 'reader')
  await page.evaluate(async () => {
    const { token } = JSON.parse(localStorage.getItem('quorvi:user')!)
    const headers = { authorization: `Bearer ${token}` }
    // Blocks 12 users, from 1007 to 1018, one call after the other.
    for (let block_uid = 1007; block_uid < 1019; block_uid++)
      await fetch('/app/v2/news/block/user', { method: 'POST', headers, body: JSON.stringify({ block_uid }) })
  })
  await open(page, '/pages/mi/homePage/setups/blackList')
  const lift = top(page).getByRole('button', { name: '解除' })
  await expect(lift).toHaveCount(12)
  // The names are in the order of the buttons, so the entry at 10 belongs to the button at 10.
  // After the reload the other eleven must remain in the same order.
  const names = await top(page).locator('.blocked .q-cut').allTextContents()
  await refused(page, '/news/', () => lift.nth(10).click(), '解除成功')
  await lift.nth(10).click()
  await said(page, '已解除')
  await page.reload()
  await expect(top(page).locator('.blocked .q-cut')).toHaveText(names.toSpliced(10, 1))
})

test('feedback keeps its text after a failure, and is first in the history once it is sent', async ({ page }) => {
  await openMine(page, 'reader')
  await open(page, '/pages/mi/service/center')
  await tap(page, '关于注册', '如何注册和更换手机号？')
  await said(page, /未注册的手机号会自动创建账号/)
  await goBack(page)
  await tap(page, '意见反馈', '提交')
  await said(page, '主体不能为空')
  await tap(page, '请选择主题')
  await turn(page, '圈子问题')
  await page.getByPlaceholder(/添加截图/).fill('打卡页面打不开')
  await field(page, '请输入姓名').fill('王芳')
  await chooseFromAlbum(button(page, '上传截图'), PICTURE)
  // Waits for the uploaded picture, because the feedback sends its stored address.
  await expect(top(page).locator('img[src*="/house/"]')).toBeVisible()

  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /user/feedback' })
  // Here the name holds the failed answer, and hides the imported helper. The page must show the
  // message of this very answer, and keep all entries for the second 提交.
  const [refused] = await Promise.all([page.waitForResponse(/user\/feedback/), tap(page, '提交')])
  expect(refused.request().postDataJSON()).toMatchObject({
    theme: '圈子问题',
    content: '打卡页面打不开',
    content_img: expect.stringContaining('/house/'),
    name: '王芳',
  })
  await said(page, (await refused.json()).message)
  await page.setExtraHTTPHeaders({})
  await tap(page, '提交')
  await isAt(page, 'service/center')
  const number = await dialled(page, () => tap(page, '客服热线(工作日9:30-17:30)', '呼叫'))
  expect(number).toBe(operator.hotlines[0]!.replaceAll('-', ''))
  await tap(page, '历史反馈')
  await expect(top(page).locator('.report').first()).toContainText(/打卡页面打不开.*待受理/)
})

test('each privacy setting is kept on the phone by itself', async ({ page }) => {
  await openMine(page, 'reader')
  await open(page, '/pages/mi/homePage/privacy')
  // Two of the settings have nearly the same name. Only the one clicked may be on after the
  // reload.
  await top(page).getByRole('switch', { name: '向我推荐可能认识的人' }).click()
  await page.reload()
  for (const [name, checked] of [
    ['把我推荐给可能认识的人', false],
    ['向我推荐可能认识的人', true],
    ['草稿保存到云端', false],
  ] as const)
    await expect(top(page).getByRole('switch', { name })).toBeChecked({ checked })
})

test('a followed mini-program and a used one are listed apart', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/fouthcontent/applet')
  const programs = top(page).locator('.applet')
  await button(programs.filter({ hasText: '学区查询' }), '关注').click()
  await said(page, '关注成功')
  await tap(page, '税费速算')
  await answer(page)
  await tap(page, '关注收藏')
  // Expecting a single text also requires a single program in the list, so the one that was only
  // used can't be there.
  await expect(programs).toHaveText(/学区查询/)
  await tap(page, '最近使用')
  await expect(programs).toHaveText(/税费速算/)
})

test('a larger text applies once it is saved, also after a restart', async ({ page }) => {
  await openMine(page, 'reader')
  await open(page, '/pages/mi/homePage/fontSize')
  const size = () => page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--q-scale'))
  await tap(page, '超大')
  // The size is already shown at 1.3 before it's saved. Going back without 保存 has to return it to
  // 1.
  await expect.poll(size).toBe('1.3')
  await goBack(page)
  await expect.poll(size).toBe('1')
  await open(page, '/pages/mi/homePage/fontSize')
  await tap(page, '大', '保存')
  // The restart loads the page again. The wait is set up before the tap, so that the size is read
  // from the new page.
  await Promise.all([page.waitForEvent('load'), tap(page, '确认重启')])
  await expect.poll(size).toBe('1.1')
})

test('a chosen SVG is stored as a sharp PNG', async ({ page }) => {
  await openMine(page, 'reader')
  await open(page, '/pages/mi/homePage/userFeedback')
  const text =
    '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30">' +
    '<foreignObject width="40" height="30"><p xmlns="http://www.w3.org/1999/xhtml">户型</p></foreignObject></svg>'
  const file = { name: '户型.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(text) }
  await chooseFromAlbum(button(page, '上传截图'), file)
  // The drawing is 40 wide and the stored picture 1600, so it's drawn at 40 times its width
  // instead of being enlarged afterwards.
  await expect(top(page).locator('img[src*="/house/"][src$=".png"]')).toHaveJSProperty('naturalWidth', 1600)
})
