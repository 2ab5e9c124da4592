/** Slow connections: users go on before the answer to a request comes, or the answer is lost. */
import type { Page, Route } from '@playwright/test'
import { enterPayPassword, expect, goBack, open, pauseTaps, phones, test, top } from './app'
import { idOf, post } from './circle'
import { agentsRow, projectNamed } from './entry'
import {
  answer,
  button,
  chooseFiles,
  chooseFromAlbum,
  chooseOptions,
  field,
  hold,
  isAt,
  labelled,
  payFromWallet,
  press,
  said,
  settled,
  start,
  tab,
  tap,
  unanswered,
} from './taps'
import { control, videoCalled } from './videoFeed'

test('two reports at the same time are both sent, and close no other page', async ({ page }) => {
  await start(page, 'reader')
  const news = await (await page.request.get('/app/v2/news/recommend/list?page=1')).json()
  const reports = await hold(page, /\/news\/report\/news/)
  for (const { uuid } of news.data.slice(0, 2)) {
    await open(page, `/pages/home/report/theme?uuid=${uuid}`)
    await isAt(page, 'report/theme')
    await press(page, '提交')
    await goBack(page)
    await isAt(page, 'homePage/index')
  }
  await open(page, '/pages/mi/homePage/setUp')
  await isAt(page, 'homePage/setUp')
  await expect.poll(() => reports.count).toBe(2)
  reports.release()
  await settled(page)
  await isAt(page, 'homePage/setUp')
})

test('a collection whose answer is late doesn’t close the article editor', async ({ page }) => {
  await start(page, 'reader')
  const creation = await hold(page, /\/news\/tag\/create/)
  await open(page, '/pages/redact/tags/createTag')
  await isAt(page, 'tags/createTag')
  await top(page).locator('input').first().fill('周末看房')
  await press(page, '提交')
  await expect.poll(() => creation.count).toBeGreaterThan(0)
  await goBack(page)
  await open(page, '/pages/redact/article/articleEdit?id=1')
  await isAt(page, 'article/articleEdit')
  await field(page, '请输入标题（1-30个字）～').fill('写到一半')
  creation.release()
  await settled(page)
  await expect(field(page, '请输入标题（1-30个字）～')).toHaveValue('写到一半')
})

test('closing the recharge sheet before the order is placed prevents the payment app from opening', async ({
  page,
}) => {
  await start(page, 'reader', '/pages/mi/homePage/wallet/wallet')
  await enterPayPassword(page)
  for (const slow of [/\/order\/\w+\/make/, /\/pay\/order/]) {
    await press(page, '充值')
    await tap(page, '₮30', '微信支付')
    const call = await hold(page, slow)
    await press(page, '确认支付')
    await expect.poll(() => call.count).toBe(1)
    await page.goBack()
    call.release()
    await said(page, '取消支付')
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect(page.getByText('取消支付')).toBeHidden()
  }
})

test('a form that is left while it is being sent is restored only after a refusal', async ({ page }) => {
  await start(page, 'agent at 安居', '/pages/mi/Customer/customerDetails?id=81002&type=1')
  const words =
    '客户想看朝南的三房，预算三百万以内，周末有空，希望离地铁近一点，最好带车位，孩子明年上小学，想了解学区，下周再联系。'
  const text = labelled(page, '跟进内容')
  for (const refusal of [{ status: 422, json: { message: '跟进信息有误' } }, undefined]) {
    await press(page, '写跟进')
    await top(page).getByRole('radio', { name: '电话' }).click()
    await text.fill(words)
    const sending = await hold(page, /\/follow\?/, refusal)
    await press(page, '提交')
    await expect.poll(() => sending.count).toBe(1)
    await goBack(page)
    await isAt(page, 'customerDetails')
    await press(page, '写跟进')
    await expect(text).toHaveValue('')
    await goBack(page)
    await isAt(page, 'customerDetails')
    sending.release()
    await settled(page)
    await press(page, '写跟进')
    await expect(text).toHaveValue(refusal ? words : '')
    await goBack(page)
    await isAt(page, 'customerDetails')
  }
})

test('a page or sheet that loads late doesn’t cover a page that was opened meanwhile', async ({ page }) => {
  await start(page, 'admin at 安居')
  const leaveBefore = async (call: RegExp, open: () => Promise<void>, leave: () => Promise<void>, at: string) => {
    const held = await hold(page, call)
    await open()
    await expect.poll(() => held.count).toBe(1)
    await leave()
    held.release()
    await settled(page)
    await isAt(page, at)
  }
  const home = () => tap(page, '首页')
  await tap(page, '我的')
  await leaveBefore(/has\/buy\/service/, () => tap(page, 'dera'), home, 'homePage/index')
  await tap(page, '发 布')
  const settings = () => open(page, '/pages/mi/homePage/setUp').then(() => isAt(page, 'homePage/setUp'))
  await leaveBefore(/has\/buy\/service/, () => tap(page, '发房源'), settings, 'homePage/setUp')
  await expect(page.getByText('请选择房源类型')).toHaveCount(0)
  await goBack(page)
  await isAt(page, 'homePage/index')
  await tap(page, '消息')
  await tab(page, '私信').click()
  const chat = () => top(page).locator('.person-row').first().click()
  await leaveBefore(/check_black/, chat, home, 'homePage/index')
  // After taps on two people the chat with the second one opens.
  await tap(page, '消息')
  await tab(page, '私信').click()
  const another = top(page).locator('.person-row').nth(1)
  const name = await another.getByRole('heading').innerText()
  await leaveBefore(/check_black/, chat, () => another.click(), 'chat/chat')
  await expect(top(page).getByRole('heading', { name })).toBeVisible()
  await goBack(page)
  // A notice for another identity offers to switch to it, but not after the user has left the page.
  await page.route(/user\/notify\/message/, async (route) => {
    const answer = await route.fetch()
    const { data } = await answer.json()
    if (data[0]) data[0].data.path = '/pages/house/listing/room/myRoom?identity=another'
    await route.fulfill({ response: answer, json: { data } })
  })
  await tab(page, '@我').click()
  await tab(page, '通知').click()
  await leaveBefore(/mechanism\/joined/, chat, home, 'homePage/index')
  await expect(page.getByText('这条通知')).toHaveCount(0)
  await open(page, '/pages/IM/conversations/conversations')
  await isAt(page, 'conversations')
  await top(page).getByRole('tab', { name: '通知' }).click()
  await leaveBefore(/readnotice/, chat, () => open(page, '/pages/mi/homePage/setUp'), 'homePage/setUp')
  const { uuid } = await videoCalled(page, '三分钟走完')
  await open(page, `/pages/video/listLook/index/index?id=${uuid}`)
  const reward = () => control(page, '赞赏').click()
  await leaveBefore(/reward\/list/, reward, () => control(page, '评论').click(), 'listLook/index/index')
  // The user leaves while the script of the cashier, and then that of the map, is still loading.
  await open(page, `/pages/video/subnvue/reward?id=${uuid}`)
  await leaveBefore(/CashierSheet-[^/]*\.js/, () => press(page, '确认支付'), settings, 'homePage/setUp')
  await expect(page.getByText('模拟收银台')).toHaveCount(0)
  await open(page, '/pages/mi/certification/publish/qBulid')
  const map = () => button(page, '选择行政地址').click()
  await leaveBefore(/PlaceChooser-[^/]*\.js/, map, settings, 'homePage/setUp')
  await expect(page.getByText('选择位置')).toHaveCount(0)
})

test('a picture is sent even if its chat is closed, and "上传中" disappears', async ({ page }) => {
  await start(page, 'reader')
  const upload = await hold(page, /_platform\/oss/)
  await open(page, '/pages/chat/chat?rid=66817014')
  await isAt(page, 'chat/chat')
  const pictures = top(page).locator('.chat-row img[alt="图片"]')
  await expect(pictures.first()).toBeVisible()
  const before = await pictures.count()
  // If a file can't be stored, the app asks whether to send it again.
  await page.route(/_platform\/oss/, (route) => route.abort(), { times: 1 })
  await press(page, '更多')
  await chooseFromAlbum(button(page, '图片').last(), 'server/samples/files/clip-city.jpg')
  await said(page, '上传失败')
  await answer(page, '重试')
  await said(page, '上传中')
  await goBack(page)
  await isAt(page, 'homePage/index')
  await expect(page.getByText('上传中')).toHaveCount(0)
  upload.release()
  await settled(page)
  await open(page, '/pages/chat/chat?rid=66817014')
  await expect(pictures).toHaveCount(before + 1)
})

test('requests that run during a logout affect neither the next user nor the next session', async ({ page }) => {
  await start(page, 'reader')
  const upload = await hold(page, /_platform\/oss/)
  await open(page, '/pages/chat/chat?rid=66817014')
  await isAt(page, 'chat/chat')
  await press(page, '更多')
  await chooseFromAlbum(button(page, '图片').last(), 'server/samples/files/clip-city.jpg')
  await expect.poll(() => upload.count).toBe(1)
  await goBack(page)
  await isAt(page, 'homePage/index')

  const deletion = await hold(page, /\/user\/cancel/)
  await open(page, '/pages/mi/homePage/Logout')
  await tap(page, '我已阅读并同意', '下一步', '确认放弃', '下一步')
  await page.getByPlaceholder('请输入账号绑定的手机号').fill(phones.reader)
  await tap(page, '确认')
  await expect.poll(() => deletion.count).toBe(1)

  await open(page, '/pages/mi/homePage/setUp')
  await tap(page, '退出登录')
  await answer(page)
  await said(page, '退出登录成功')
  await open(page, '/pages/login/phone')
  await field(page, '请输入手机号').fill(phones.admin)
  await press(page, '获取验证码')
  await field(page, '请输入验证码').fill('123456')
  await top(page).getByRole('checkbox').tap()
  await Promise.all([page.waitForEvent('load'), press(page, '立即登录')])
  await said(page, '已登录账号“明远说房”')
  await isAt(page, 'homePage/index')
  upload.release()
  deletion.release()
  await open(page, '/pages/chat/chat?rid=66817014')
  await expect(top(page).locator('.chat-row').last()).toBeVisible()
  await settled(page)
  await expect(top(page).locator('.chat-row img[alt="图片"]')).toHaveCount(0)
  expect(await page.evaluate(() => localStorage.getItem('quorvi:user'))).toContain('明远说房')
})

test('a forgotten pay password can be replaced after a reload', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/wallet/payForget/payForget')
  await field(page, '请输入手机号').fill('13800000001')
  await press(page, '获取验证码')
  await said(page, '验证码已发送')
  await field(page, '请输入验证码').fill('123456')
  await press(page, '确认')
  await isAt(page, 'payPassword/index')
  await said(page, '请设置Quorvi支付密码，用于钱包验证和Quorvi币支付。')
})

test('a follow whose answer was lost shows as done', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/information/ownHomepage?id=1002')
  await page.route(/\/user\/follow/, async (route) => {
    await route.fetch()
    await route.abort()
  })
  await press(page, '关注')
  await said(page, '关注成功')
  await expect(button(page, '已关注')).toBeVisible()
})

test('the invitation to log in disappears for a user who has left the login page early', async ({ page }) => {
  await page.goto('/')
  await press(page, '立即登录')
  await field(page, '请输入手机号').fill('13800000001')
  await press(page, '获取验证码')
  await field(page, '请输入验证码').fill('123456')
  await top(page).getByRole('checkbox').tap()
  const login = await hold(page, /\/user\/login/)
  await press(page, '立即登录')
  await expect.poll(() => login.count).toBe(1)
  await goBack(page)
  await said(page, '登录即可探索精彩世界')
  login.release()
  await said(page, '登录成功')
  await expect(page.getByText('登录即可探索精彩世界')).toHaveCount(0)
})

test('a login that was begun on an earlier visit closes the form, and replaces no later login', async ({ page }) => {
  const logInAs = async (phone: string) => {
    await page.request.post('/app/v2/PHONE_LOGIN/sms/send', { data: { phone, type: 'PHONE_LOGIN' } })
    await field(page, '请输入手机号').fill(phone)
    await field(page, '请输入验证码').fill('123456')
    await top(page).getByRole('checkbox').tap()
    await press(page, '立即登录')
  }
  const again = async () => {
    await goBack(page)
    await isAt(page, 'homePage/index')
    await open(page, '/pages/login/phone')
    await isAt(page, 'login/phone')
  }
  const own = () => page.evaluate(() => localStorage.getItem('quorvi:user'))
  await page.goto('/')
  await open(page, '/pages/login/phone')
  const first = await hold(page, /\/user\/login/)
  await logInAs(phones.reader)
  await expect.poll(() => first.count).toBe(1)
  await again()
  const second = await hold(page, /\/user\/login/)
  await logInAs(phones.agent)
  await expect.poll(() => second.count).toBe(1)
  await again()
  second.release()
  await isAt(page, 'homePage/index')
  first.release()
  await settled(page)
  expect(await own()).toContain('林晓雯')
  await expect(page.getByText('之前打开的页面已关闭')).toHaveCount(0)
})

test('a question that is left while it is being sent shows on the page below', async ({ page }) => {
  await start(page, 'fresh', `/pages/houseDetail/more/answer?id=${projectNamed('木棉公馆').id}`)
  await press(page, '立即提问')
  await field(page, '对楼盘有什么疑问').fill('请问什么时候交房')
  const creation = await hold(page, /question\/create/)
  await press(page, '发布')
  await expect.poll(() => creation.count).toBe(1)
  await goBack(page)
  await isAt(page, 'more/answer')
  creation.release()
  await expect(top(page).getByText('请问什么时候交房')).toBeVisible()
})

test('a bank card whose answer is late shows on the withdrawal page below', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/wallet/withdraw/index')
  await enterPayPassword(page)
  await open(page, '/pages/mi/homePage/wallet/withdraw/index')
  await isAt(page, 'withdraw/index')
  await press(page, /海峡银行/)
  await isAt(page, 'withdraw/bankInfo')
  await field(page, '请输入银行卡号').fill('6222021234567890')
  const binding = await hold(page, /bind\/bank/)
  await press(page, '确认提交')
  await expect.poll(() => binding.count).toBe(1)
  await page.goBack()
  await isAt(page, 'withdraw/index')
  binding.release()
  await said(page, /6222021234567890/)
})

test('a changed number whose answer is late closes no other page', async ({ page }) => {
  await start(page, 'fresh', '/pages/mi/other/vifphonehone')
  await press(page, '获取验证码')
  await field(page, '请输入短信验证码').fill('1234')
  await press(page, '验证')
  await isAt(page, 'vifPhoneTwo')
  await field(page, '请输入手机号').fill('13900000077')
  await press(page, '获取验证码')
  await field(page, '请输入验证码').fill('1234')
  const change = await hold(page, /updatephone/)
  await press(page, '提交')
  await expect.poll(() => change.count).toBe(1)
  await goBack(page)
  await open(page, '/pages/mi/homePage/userFeedback')
  await isAt(page, 'userFeedback')
  change.release()
  await settled(page)
  await isAt(page, 'userFeedback')
})

test('a like whose answer was lost has the right state after the next tap', async ({ page }) => {
  await start(page, 'agent', `/pages/circle/info?id=${idOf('我们上车了')}`)
  const like = top(page).locator('.post').first().getByLabel('点赞')
  const is = (on: boolean) => expect(like).toHaveAttribute('aria-pressed', String(on))
  for (const seen of [false, true]) {
    await unanswered(page, /article-like/, async () => {
      await like.tap()
      await said(page, /网络/)
    })
    await is(seen)
    if (seen) await page.reload()
    await is(false)
    // The next tap reuses the idempotency key of the call whose answer was lost. So the server changes nothing and only
    // repeats that answer. In the loop's first round it is "liked". In the second round it is "not liked", so the app
    // sends another call to like the post. `stored` waits for the answer "liked".
    const stored = page.waitForResponse(
      async (answer) => /article-like/.test(answer.url()) && (await answer.json()).data,
    )
    await like.tap()
    await is(true)
    await stored
    await page.reload()
    await is(true)
  }
})

test('a like stays when the list reloads before the answer', async ({ page }) => {
  await start(page, 'agent', `/pages/circle/info?id=${idOf('我们上车了')}`)
  const card = top(page).locator('.post').first()
  const like = card.getByLabel('点赞')
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await card.locator('p').first().click()
  await isAt(page, 'circle/details')
  const [list, mark] = [await hold(page, /article-list/), await hold(page, /article-like/)]
  await goBack(page)
  await expect.poll(() => list.count).toBe(1)
  await like.tap()
  const read = page.waitForResponse(/article-list/)
  list.release()
  await (await read).finished()
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  mark.release()
  await expect(like).toHaveAttribute('aria-pressed', 'true')

  // Taking the like back on the post's own page changes the heart in the list, too.
  await card.locator('p').first().click()
  await isAt(page, 'circle/details')
  const again = await hold(page, /article-list/)
  await top(page).locator('.detail-footer').getByLabel('点赞').tap()
  await goBack(page)
  await isAt(page, 'circle/info')
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  again.release()
})

test('of two avatars that are uploaded at the same time the later one wins', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/setUp')
  const choose = async (picture: string) => {
    await open(page, '/pages/mi/homePage/mi')
    await isAt(page, 'homePage/mi')
    await chooseFiles(button(page, '更换头像'), `server/samples/files/${picture}.jpg`)
  }
  const upload = new Promise<Route>((resolve) => void page.route('**/_platform/oss/**', resolve, { times: 1 }))
  await choose('clip-city')
  const first = await upload
  await page.goBack()
  await isAt(page, 'homePage/setUp')
  await choose('clip-home')
  await said(page, '编辑成功')
  const avatar = top(page).locator('.avatar img')
  const later = (await avatar.getAttribute('src'))!
  await first.continue()
  await settled(page)
  await expect(avatar).toHaveAttribute('src', later)
})

test('a question is asked once after a lost answer, and its form is empty after a late payment', async ({ page }) => {
  const circle = idOf('看懂房价')
  await start(page, 'reader', `/pages/circle/info?id=${circle}`)
  await press(page, '去提问')
  await press(page, '向TA提问')
  const words = top(page).locator('textarea')
  const ask = async (question: string) => {
    await words.fill(question)
    await press(page, '写好了')
    await tap(page, '发布')
  }
  await unanswered(page, /questions-create/, async () => {
    await ask('现在能买吗')
    await said(page, /网络/)
  })
  await page.goBack()
  await ask('现在能买吗')
  await isAt(page, 'circle/info')
  await expect(post(page, '现在能买吗')).toHaveCount(1)

  await press(page, '去提问')
  await press(page, '向TA提问')
  await words.fill('现在能买房吗')
  await press(page, '写好了')
  await tap(page, '付费提问', '₮9')
  const payment = await hold(page, /\/notify/)
  await payFromWallet(page)
  await expect.poll(() => payment.count).toBe(1)
  await page.goBack()
  await isAt(page, 'setUp/problem')
  payment.release()
  await said(page, '支付成功')
  await press(page, '向TA提问')
  await expect(words).toHaveValue('')
})

test('a question is asked once if the app reloads during the payment of its fee', async ({ page }) => {
  await start(page, 'reader', `/pages/circle/info?id=${idOf('看懂房价')}`)
  await press(page, '去提问')
  await press(page, '向TA提问')
  await top(page).locator('textarea').fill('装修要准备多少')
  await press(page, '写好了')
  await tap(page, '付费提问', '₮9', '微信支付')
  const opened = page.waitForRequest(/pay\/order/)
  await press(page, '确认支付')
  await answer(page)
  const request = await opened
  const { authorization = '' } = request.headers()
  await page.request.post('/_platform/pay', {
    data: { key: new URL(request.url()).searchParams.get('key') },
    headers: { authorization },
  })
  await page.reload()
  await said(page, '支付成功')
  await isAt(page, 'circle/info')
  await expect(post(page, '装修要准备多少')).toHaveCount(1)
})

test('an edit keeps changes from another phone', async ({ page, anotherPhone }) => {
  const circle = idOf('我们上车了')
  const path = `/pages/circle/info?id=${circle}`
  const words = (phone: Page) => top(phone).locator('textarea')
  const other = await anotherPhone()
  await start(page, 'reader', `/pages/circle/edit/editCon?id=${circle}`)
  await words(page).fill('先写一句')
  await chooseOptions(page, '二创')
  await press(page, '发布')
  for (const phone of [page, await start(other, 'reader', path)]) {
    await post(phone, '先写一句').getByLabel('更多').click()
    await tap(phone, '修改')
    await expect(words(phone)).toHaveValue('先写一句')
  }
  await words(other).fill('换了一句')
  await press(other, '下一步', '发布')
  await expect(post(other, '换了一句')).toHaveCount(1)
  await press(page, '下一步')
  await tap(page, '转载')
  await press(page, '发布')
  await expect(post(page, '换了一句')).toHaveCount(1)
})

test('a user can join a circle again after leaving it, even if the first answer was lost', async ({ page }) => {
  const id = idOf('我们上车了')
  await start(page, 'admin', `/pages/circle/punch?id=${id}`)
  await unanswered(page, /circles\/join/, async () => {
    await press(page, '立即加入')
    await said(page, /网络/)
  })
  await page.reload()
  await isAt(page, 'circle/info')
  await open(page, `/pages/circle/more?id=${id}`)
  await tap(page, '退出圈子')
  await answer(page)
  await isAt(page, 'homePage/index')
  await open(page, `/pages/circle/punch?id=${id}`)
  await press(page, '立即加入')
  await isAt(page, 'circle/info')
  await expect(button(page, '发表')).toBeVisible()
})

test('an author can be hidden and then blacklisted on a slow connection', async ({ page }) => {
  const id = idOf('我们上车了')
  await start(page, 'reader', `/pages/circle/info?id=${id}`)
  await page.route(/circles\/shield/, async (route) => {
    await page.waitForTimeout(1500)
    await route.continue()
  })
  for (const action of ['屏蔽', '拉黑']) {
    await post(page, '喜欢：厨房有窗').getByLabel('更多').click()
    await tap(page, action)
  }
  await said(page, '拉黑成功')
  for (const [list, release] of [
    ['shieldMember', '解除屏蔽'],
    ['blockMember', '解除拉黑'],
  ] as const) {
    await open(page, `/pages/circle/${list}?circleId=${id}`)
    await expect(top(page).locator('.member')).toHaveText(/罗建平/)
    await labelled(page, '管理罗建平').click()
    await tap(page, release)
    await expect(top(page).locator('.member')).toHaveCount(0)
  }
})

test('a tap right after a deletion doesn’t delete the row that has moved up', async ({ page }) => {
  await start(page, 'reader', `/pages/circle/setUp/label?id=${idOf('我们上车了')}`)
  const first = (await labelled(page, '删除首付').boundingBox())!
  const again = () => page.touchscreen.tap(first.x + 5, first.y + 5)
  const deletion = await hold(page, /label-delete/)
  await again()
  await expect.poll(() => deletion.count).toBe(1)
  await pauseTaps(page)
  deletion.release()
  await labelled(page, '删除首付').waitFor({ state: 'detached' })
  await again()
  await settled(page)
  await expect(labelled(page, '删除谈价')).toBeVisible()
})

test('while rows are about to move up after a deletion, a tap opens no menu', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/common/createCore')
  const menus = button(page, /^更多 /)
  const next = (await menus.nth(1).boundingBox())!
  const reading = await hold(page, /my_news/)
  await menus.first().click()
  await tap(page, '删除')
  await answer(page)
  await expect.poll(() => reading.count).toBe(1)
  await page.touchscreen.tap(next.x + 5, next.y + 5)
  await settled(page)
  await expect(
    page
      .getByText('付费设置')
      .or(page.getByText('置顶', { exact: true }))
      .filter({ visible: true }),
  ).toHaveCount(0)
  reading.release()
  await said(page, '删除成功')
})

test('an unfollowed user leaves the list at once, so that no row moves under the next tap', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/focusUser/user')
  const people = top(page).locator('.person-row')
  const second = await people.nth(1).locator('h2').innerText()
  const held = await hold(page, /cancelfollow/)
  await people.first().getByRole('button').click()
  await expect(people.first()).toContainText(second)
  held.release()
  await said(page, '已取消')
  await expect(people.first()).toContainText(second)
})

test('a removed member leaves the list even if the popup was closed before the answer', async ({ page }) => {
  await start(page, 'reader', `/pages/circle/setUp/member?id=${idOf('我们上车了')}`)
  const managed = top(page).getByRole('button', { name: /^管理/ })
  const member = button(page, (await managed.last().getAttribute('aria-label'))!)
  await member.click()
  const removal = await hold(page, /user-remove/)
  await tap(page, '移除该成员')
  await answer(page)
  await expect.poll(() => removal.count).toBe(1)
  await page.goBack()
  await expect(page.getByText('移除该成员')).toHaveCount(0)
  removal.release()
  await expect(member).toHaveCount(0)
})

test('an invitation or a label whose answer is late does nothing on the next page', async ({ page }) => {
  const id = idOf('我们上车了')
  await start(page, 'reader', `/pages/circle/more?id=${id}`)
  const invitation = await hold(page, /invite-link/)
  await tap(page, '邀请嘉宾')
  await isAt(page, 'setUp/guest')
  await press(page, '邀请嘉宾')
  await expect.poll(() => invitation.count).toBe(1)
  await page.goBack()
  await isAt(page, 'circle/more')
  invitation.release()
  await settled(page)
  await expect(page.getByText('模拟分享')).toHaveCount(0)

  await open(page, `/pages/circle/edit/editCon?id=${id}`)
  await isAt(page, 'edit/editCon')
  const label = await hold(page, /article-label-create/)
  await tap(page, '标签', '添加标签')
  await isAt(page, 'edit/addTopic')
  await field(page, '添加标签').fill('看房')
  await tap(page, '添加「看房」标签')
  await expect.poll(() => label.count).toBe(1)
  await page.goBack()
  await isAt(page, 'edit/editCon')
  await tap(page, '添加标签')
  await isAt(page, 'edit/addTopic')
  label.release()
  await settled(page)
  await tap(page, '首付')
  await expect(top(page).locator('.labels')).toHaveText('#首付')
})

test('a page that is opened during a switch to an agency shows its content', async ({ page }) => {
  await start(page, 'admin')
  await open(page, '/pages/mi/homePage/switchInstitution')
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route(/\/mechanism\/[^/]+\/switch/, async (route) => {
    const response = await route.fetch()
    await released
    await route.fulfill({ response })
  })
  const refused = page.waitForResponse((answered) => answered.status() === 412)
  await tap(page, '厦门安居置业有限公司')
  await isAt(page, 'homePage/index')
  await open(page, '/pages/home/eightPage/secondHouse?city=350200')
  await refused
  release()
  await said(page, '湖滨里 南北通透 满五唯一')
})

test('a listing shows its new state even if its list reloads before the answer', async ({ page }) => {
  await start(page, 'agent at 安居', '/pages/house/listing/room/myRoom')
  const card = top(page).locator('article.panel', { hasText: '已上架' }).first()
  // `innerText` would be empty for cards outside the view, which aren't rendered.
  const name = (await card.getByRole('link').textContent())!.trim()
  await button(card, '更多').click()
  const change = await hold(page, /updateStatusByStatus/)
  await button(card, '下架').click()
  await expect.poll(() => change.count).toBe(1)
  await open(page, '/pages/mi/homePage/setUp')
  await isAt(page, 'homePage/setUp')
  const again = page.waitForResponse(/sales\/center\/my/)
  await goBack(page)
  await again
  change.release()
  await said(page, '已成功下架')
  await expect(top(page).locator('article.panel', { hasText: name })).toContainText('已下架')
})

test('a change whose answer is late shows in the list, and in the form when that is opened again', async ({ page }) => {
  const { id } = projectNamed('湖滨里')
  await start(page, 'admin at 安居', `/pages/house/listing/details/completeList?id=${id}`)
  const edit = () => top(page).getByLabel('编辑').last().click()
  async function rename(name: string) {
    await edit()
    await labelled(page, '名称').fill(name)
    await top(page).getByRole('checkbox', { name: '同意条款' }).click()
    const change = await hold(page, /matching\/update/)
    await press(page, '提交')
    await expect.poll(() => change.count).toBe(1)
    const list = page.waitForResponse((answer) => answer.url().endsWith(`/room/project/${id}`))
    await page.goBack()
    await list
    return change
  }
  const first = await rename('海风站')
  first.release()
  await expect(top(page)).toContainText('海风站')

  const second = await rename('海浪站')
  await edit()
  await isAt(page, 'publish/completeSet')
  await settled(page)
  second.release()
  await expect(labelled(page, '名称')).toHaveValue('海浪站')
})

test('a comment whose pinning got no answer stays pinned until it is released, and new comments show on the page below', async ({
  page,
}) => {
  const { uuid } = agentsRow('住宅', '出售').room
  await start(page, 'agent at 安居', `/pages/houseDetail/roomDetail/index?id=${uuid}&JYLX=出售&LRLX=住宅`)
  const comments = top(page).locator('.comment')
  for (const text of ['甲', '乙']) {
    await press(page, '更多点评')
    await isAt(page, 'moreComment')
    await press(page, '我要写点评')
    await top(page).locator('textarea').fill(`${text}：楼下就是公交站`)
    await press(page, '点评')
    await expect(comments.first()).toContainText(text)
    await goBack(page)
    await isAt(page, 'roomDetail/index')
    await expect(comments.first()).toContainText(text)
  }
  const choose = async (entry: string) => {
    await comments.filter({ hasText: '甲' }).click({ button: 'right' })
    await tap(page, entry)
  }
  await unanswered(page, /topcomment/, async () => {
    await choose('置顶')
    await said(page, /网络/)
  })
  await expect(comments.first()).toContainText('甲')
  await choose('取消置顶')
  await expect(comments.first()).toContainText('乙')
})

test('late answers change neither the ranking nor the tab that was chosen meanwhile', async ({ page }) => {
  const lateFrom = async (call: RegExp, send: () => Promise<void>, below: string, look = async () => {}) => {
    const sent = await hold(page, call)
    await send()
    await expect.poll(() => sent.count).toBe(1)
    await goBack(page)
    await isAt(page, below)
    await look()
    const answered = page.waitForResponse(call)
    sent.release()
    await (await answered).finished()
    await settled(page)
  }
  await start(page, 'agent at 安居', '/pages/houseDetail/more/circleWealth')
  await expect(top(page).getByText('看懂房价')).toBeVisible()
  await tap(page, '换一批', '地铁沿线找家')
  await lateFrom(/circles\/join/, () => press(page, '立即加入'), 'more/circleWealth')
  await expect(top(page).getByText('看懂房价')).toBeVisible()

  await open(page, '/pages/mi/Customer/myCustomer')
  await isAt(page, 'myCustomer')
  await top(page).locator('article').first().click()
  await isAt(page, 'customerDetails')
  await press(page, '写跟进')
  await isAt(page, 'further')
  await tap(page, '电话')
  await top(page).locator('textarea').fill('想看江景')
  const records = tab(page, '跟进记录')
  await lateFrom(
    /follow/,
    () => press(page, '提交'),
    'customerDetails',
    () => records.click(),
  )
  await expect(records).toHaveAttribute('aria-selected', 'true')
})

test('lists show the empty view only after the answer', async ({ page }) => {
  await start(page, 'agent', '/pages/house/selectCommunity/selectCommunity')
  const none = top(page).getByText('未查询到楼盘')
  await expect(none).toBeVisible()
  const search = await hold(page, /\/room\/project\?/)
  await field(page, '请输入楼盘名称').fill('湖滨')
  await expect.poll(() => search.count).toBe(1)
  await expect(none).toHaveCount(0)
  search.release()
  await expect(button(page, /^湖滨里/)).toBeVisible()

  const talk = await hold(page, /\/new\/project\/comment|\/question\/list/)
  await open(page, `/pages/houseDetail/index?id=${projectNamed('澜悦湾').id}`)
  for (const name of ['全部评价', '全部问答']) await expect(top(page).getByText(name)).toBeVisible()
  talk.release()
  for (const name of ['5条评价', '4条问答']) await expect(top(page).getByText(name)).toBeVisible()
})

test('the map returns the last chosen place, not an earlier one or a late position of the phone', async ({ page }) => {
  await page.addInitScript(() => {
    const getCurrentPosition = (found: (place: object) => void) =>
      Object.assign(window, { locate: () => found({ coords: { latitude: 24.6, longitude: 118.05 } }) })
    Object.defineProperty(navigator, 'geolocation', { value: { getCurrentPosition } })
  })
  await start(page, 'agent', '/pages/mi/certification/publish/qBulid')
  await button(page, '选择行政地址').click()
  const word = page.getByPlaceholder('搜索地点')
  await word.fill('医院')
  await page.getByText('湖滨三里医院').click()
  const confirm = page.getByRole('button', { name: '确定', exact: true })
  await expect(confirm).toBeEnabled()
  await page.evaluate(() => (window as unknown as { locate(): void }).locate())
  await settled(page)
  await expect(word).toHaveValue('医院')

  const address = await hold(page, /geocode\/regeo/)
  await page.locator('.leaflet-container').tap({ position: { x: 60, y: 50 } })
  await expect(confirm).toBeDisabled()
  address.release()
  await confirm.click()
  await expect(labelled(page, '行政地址')).not.toHaveValue(/^$|观澜/)
})

test('a recommended flat shows no other contact before its agent has loaded', async ({ page }) => {
  const { id, recommend } = projectNamed('澜悦湾')
  await start(page, 'reader')
  const unit = await hold(page, /\/center\/new\/recommend/)
  await open(page, `/pages/houseDetail/index?id=${id}&type=recommend&recommendsId=${recommend![0]!.id}`)
  await expect(top(page).getByText('楼盘攻略')).toBeVisible()
  await expect(button(page, '联系')).toHaveCount(0)
  unit.release()
  await expect(button(page, '联系')).toBeVisible()
})
