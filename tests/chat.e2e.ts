/*
 * Plays out chats between phones, mostly a reader and an agent, and checks what each side sees.
 * Many tests first break something: they cut or deafen a connection, lose one answer, hold or
 * abort an upload, or reload the page. Afterwards they expect each message once and in the right
 * order. A test that controls the connection calls `lineOf` before it starts that page with
 * `startQuiet`. Locators are looked up anew at each use, so one made early still works after a
 * reload.
 */
import type { Page, Route } from '@playwright/test'
import { pdfOf } from '../server/pdf'
import { expect, goBack, open, pauseTaps, phones, test, top } from './app'
import { bubble, choose, hold, lineOf, row, say, sentTexts, showTab, startQuiet } from './chat'
import {
  answer,
  backTo,
  beAwayForLong,
  button,
  chooseFiles,
  chooseFromAlbum,
  compose,
  field,
  isAt,
  press,
  refused,
  said,
  tap,
} from './taps'

const PICTURE = 'server/samples/files/clip-home.jpg'
const HOME = 'home/homePage/index'
const CENTRE = 'IM/conversations/conversations'

/**
 * Counts the files that the app keeps for unsent messages. Call it only once the app has created
 * the database: opening a missing one would create it empty, and the transaction would throw for
 * lack of the store `files`.
 */
const keptFiles = (page: Page) =>
  page.evaluate(async () => {
    // Wraps a request of IndexedDB in a promise. It is used twice, first for opening the database
    // and then for the count.
    const done = <T>(asked: IDBRequest<T>) => new Promise<T>((got) => (asked.onsuccess = () => got(asked.result)))
    return done((await done(indexedDB.open('quorvi-unsent'))).transaction('files').objectStore('files').count())
  })

for (const [chat, path, names] of [
  ['the live chat', HOME, ['林晓雯', '一舟同学']],
  ['a hosted chat', CENTRE, ['林晓雯', '一舟同学']],
  ['a group', CENTRE, ['湖滨看房小分队', '湖滨看房小分队']],
] as const)
  test(`a lost connection neither loses nor repeats messages in ${chat}`, async ({ page: reader, anotherPhone }) => {
    // Only the reader's connection is controlled. The agent stays online throughout, so what the
    // agent sees shows what has really reached the server.
    const line = await lineOf(reader)
    const agent = await startQuiet(await anotherPhone(), 'agent', path)
    await startQuiet(reader, 'reader', path)
    // Each side looks for the other's name: the reader taps the first of `names`, the agent the
    // second. In the group both are the name of the group.
    const enter = (page = reader) =>
      top(page)
        .getByRole('heading', { name: names[page === reader ? 0 : 1] })
        .tap()
    for (const page of [reader, agent]) {
      if (path === HOME) await showTab(page, '私信')
      await enter(page)
      // The history has to be there before the line is cut. Otherwise the test would check a chat
      // that never loaded instead of one that lost its connection.
      await expect(top(page).locator('.chat-row').last()).toBeVisible()
    }

    await line.cut()
    await say(reader, '断线 甲1', '断线 甲2', '断线 甲3')
    // More messages than fit on a page of the history.
    const answers = Array.from({ length: 11 }, (_, at) => `断线 乙${at}`)
    await say(agent, ...answers)
    await expect(top(reader).getByLabel('发送中')).toHaveCount(3)
    // Waits until all eleven answers have been sent while the reader's three messages are still
    // stuck. This fixes the order that is expected below: the agent's eleven first, then the
    // reader's three, 14 in all.
    await sentTexts(agent, '断线', 11)
    // The server stores the first message, but its answer gets lost.
    line.swallow(/IsSendSuccess|"result":\{"messageId"/)
    // The line is mended only after `swallow` is set, or the first answer could slip through. The
    // reader then has to send again a message that the server already has, and the check for 14
    // texts would notice a second copy.
    line.mend()
    for (const page of [reader, agent])
      expect(await sentTexts(page, '断线', 14)).toEqual([...answers, '断线 甲1', '断线 甲2', '断线 甲3'])

    await line.cut()
    await say(reader, '离开 1', '离开 2')
    // Leaves the chat with two messages unsent. They have to go out as soon as the line is back,
    // although their chat is closed, so the agent is checked before the reader enters it again.
    await goBack(reader)
    line.mend()
    expect(await sentTexts(agent, '离开', 2)).toEqual(['离开 1', '离开 2'])
    await enter()
    expect(await sentTexts(reader, '离开', 2)).toEqual(['离开 1', '离开 2'])

    await line.cut()
    await say(reader, '重载 1', '重载 2')
    // Hides the imported `field` for the rest of this test. The locator is used on both sides of
    // the reload, and the second time it finds the input of the new page.
    const field = top(reader).getByPlaceholder('发送消息')
    await field.fill('写到一半')
    await reader.reload()
    // After the reload the line is still cut, so the two messages and the half-written text can
    // come only from what the phone itself has kept.
    await expect(top(reader).getByLabel('发送中')).toHaveCount(2)
    await expect(field).toHaveValue('写到一半')
    line.mend()
    for (const page of [reader, agent]) expect(await sentTexts(page, '重载', 2)).toEqual(['重载 1', '重载 2'])
  })

test.describe('with a back end that supports only the interface', () => {
  // Applies to this group alone; the other tests of the file keep their usual program.
  test.use({ program: 'tests/plainBackEnd.ts' })

  test('a dead line loses no message, and only the user sends one again', async ({ page: reader, anotherPhone }) => {
    const line = await lineOf(reader)
    const agent = await startQuiet(await anotherPhone(), 'agent', 'chat/chat?rid=66817007')
    // Installed before the app starts, so that the app's timers belong to this clock. Only then
    // can `runFor` play 17 seconds of waiting and retries at once.
    await reader.clock.install()
    await startQuiet(reader, 'reader', 'chat/chat?rid=66817014')
    await expect(top(reader).locator('.chat-row').last()).toBeVisible()
    const again = button(reader, '重新发送')

    // The message arrives, but its answer is lost. The long texts after it fill the newest page of the history.
    line.deafen('answers')
    await say(reader, '断线 1')
    await sentTexts(agent, '断线', 1)
    // Takes the reader out of the app to a plain picture, so that the chat isn't running while the
    // agent writes.
    await reader.goto('/static/quorvi/empty-box.svg')
    // Each text has 210 characters: three, such as “0长话”, repeated 70 times. The digit makes the
    // ten texts differ.
    await say(agent, ...Array.from({ length: 10 }, (_, at) => `${at}长话`.repeat(70)))
    await sentTexts(agent, '长话', 10)
    await reader.goBack()
    // The server already has “断线 1”, so this retry mustn't store it again. The last check of the
    // test would find four texts instead of three.
    await again.tap()
    await expect(again).toHaveCount(0)

    line.deafen('everything')
    await say(reader, '断线 2', '断线 3')
    // Lets the waiting time of both messages run out. They must then offer the button for a retry.
    await reader.clock.runFor(17_000)
    await expect(again).toHaveCount(2)
    await reader.reload()
    // A message loses its button once it is sent again, so `first()` finds the next one in the
    // second round. The count goes from two to one and then to none.
    for (const left of [1, 0]) {
      await again.first().tap()
      await expect(again).toHaveCount(left)
      await pauseTaps(reader)
    }
    // The order has to survive too: “断线 1” comes first although its retry was much earlier than
    // the other two.
    expect(await sentTexts(agent, '断线', 3)).toEqual(['断线 1', '断线 2', '断线 3'])
  })
})

// The reader opens the chat with the first id and the agent the one with the second, so that each
// faces the other.
for (const [chat, path, ids] of [
  ['the live chat', 'chat/chat?rid=', ['66817014', '66817007']],
  ['a hosted chat', 'IM/chat/privateChat/privateChat?to=', ['1002', '1001']],
] as const)
  test(`${chat} hears again soon after a change of network`, async ({ page: reader, anotherPhone }) => {
    const line = await lineOf(reader)
    await reader.clock.install()
    const agent = await startQuiet(await anotherPhone(), 'agent', path + ids[1])
    await startQuiet(reader, 'reader', path + ids[0])
    await expect(top(reader).locator('.chat-row').last()).toBeVisible()
    line.deafen('everything')
    // Written while the reader's connection is deaf, so the text can't arrive in the usual way.
    // The reader has to notice the dead line and fetch what was missed.
    await say(agent, '听得到吗')
    // Imitates the browser's signal after a change of network; the network of the test stays as it
    // is. The app then has 17 seconds of its own clock to show the message.
    await reader.evaluate(() => dispatchEvent(new Event('online')))
    await reader.clock.runFor(17_000)
    await expect(bubble(reader, '听得到吗')).toBeVisible()
  })

test('an ended session leads from a chat to the login', async ({ page }) => {
  await startQuiet(page, 'reader', HOME)
  await showTab(page, '私信')
  await row(page, '林晓雯').tap()
  await expect(top(page).locator('.chat-row').last()).toBeVisible()
  // The app's own token is borrowed to end the session on the server. The request comes from the
  // test and not from the page, so the app isn't told and has to find out while the chat is open.
  const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string })
  await page.request.post('/app/v2/user/auth/logout', { headers: { authorization: `Bearer ${token}` } })
  await isAt(page, 'login/phone')
})

test('a message that was refused because of a block arrives once after a retry', async ({
  page: reader,
  anotherPhone,
}) => {
  const agent = await startQuiet(await anotherPhone(), 'agent', HOME)
  await startQuiet(reader, 'reader', HOME)
  for (const page of [reader, agent]) await showTab(page, '私信')
  await row(agent, '一舟同学').tap()
  await expect(top(agent).locator('.chat-row').last()).toBeVisible()

  // The reader blocks the agent from the menu of the conversation. From here on the agent's
  // message is refused and gets a button for a retry.
  await hold(row(reader, '林晓雯'))
  await choose(reader, '拉黑')
  await row(reader, '林晓雯').tap()
  await said(reader, '对方用户信息尚未完善，请等他重新登录!')
  await say(agent, '还在吗')
  await expect(button(agent, '重新发送')).toBeVisible()
  // The refusal has to outlast a reload, or the agent would take the message for sent or lose it.
  await agent.reload()
  await expect(button(agent, '重新发送')).toBeVisible()
  // The same chat is now open twice.
  for (const path of ['/pages/mi/homePage/setUp', '/pages/chat/chat?rid=66817007']) {
    await open(agent, path)
    // Turns the address into the path that `isAt` expects, without the leading “/pages/” and the
    // query. “/pages/chat/chat?rid=66817007” becomes “chat/chat”.
    await isAt(agent, path.replace(/^\/pages\/|\?.*/g, ''))
  }

  await reader.reload()
  await showTab(reader, '私信')
  await hold(row(reader, '林晓雯'))
  await choose(reader, '取消拉黑')
  await row(reader, '林晓雯').tap()
  await expect(top(reader).locator('.chat-row').last()).toBeVisible()
  // This taps the button in the upper of the two open copies. The lower one still has its own list
  // and has to learn of the success.
  await button(agent, '重新发送').tap()
  for (const page of [reader, agent]) expect(await sentTexts(page, '还在吗', 1)).toEqual(['还在吗'])
  // Goes back past the settings to the lower copy. It must show the message as sent and only once,
  // without an old button that could send it a second time.
  await backTo(agent, 'homePage/setUp', 'chat/chat')
  await expect(button(agent, '重新发送')).toHaveCount(0)
  expect(await sentTexts(agent, '还在吗', 1)).toEqual(['还在吗'])
  await goBack(reader)
  await expect(row(reader, '林晓雯')).toContainText('还在吗')
  // The message reached the reader in the open chat and so counts as read. A badge here would mean
  // that the list had counted it as new.
  await expect(row(reader, '林晓雯').locator('.van-badge')).toHaveCount(0)
})

test('a chat that was closed before its messages loaded stays unread', async ({ page: reader, anotherPhone }) => {
  const line = await lineOf(reader)
  const agent = await startQuiet(await anotherPhone(), 'agent', HOME)
  await startQuiet(reader, 'reader', HOME)
  for (const page of [reader, agent]) await showTab(page, '私信')
  await row(agent, '一舟同学').tap()
  await say(agent, '还没看到')
  // Asks for the agent's row only if it also shows the new text, so that a badge left from older
  // messages can't pass for this one.
  const unread = row(reader, '林晓雯').filter({ hasText: '还没看到' }).locator('.van-badge')
  await expect(unread).toBeVisible()
  // Set before the tap, so that the chat opens but its messages never come. Opening a chat alone
  // mustn't mark it as read, which is why the same badge is expected again after going back.
  line.swallow(/"serverType":2,/)
  await row(reader, '林晓雯').tap()
  await isAt(reader, 'chat/chat')
  await backTo(reader, HOME)
  await expect(unread).toBeVisible()
})

test('messages on the IM cloud stay unread until they are shown, even after a later one', async ({
  page: reader,
  anotherPhone,
}) => {
  const line = await lineOf(reader)
  const agent = await startQuiet(await anotherPhone(), 'agent', CENTRE)
  await startQuiet(reader, 'reader', CENTRE)
  await top(agent).getByRole('heading', { name: '一舟同学' }).tap()
  await say(agent, '先写的')
  // Loses the matching answer while the reader's chat opens, so the first message isn't shown
  // there. The second is written only once the chat is open and arrives live.
  line.swallow(/"result":\{"content":/)
  await top(reader).getByRole('heading', { name: '林晓雯' }).tap()
  await isAt(reader, 'privateChat')
  await say(agent, '后写的')
  await expect(bubble(reader, '后写的')).toBeVisible()
  await backTo(reader, CENTRE)
  // The row is found by the later text, which the reader has seen. It still needs its badge,
  // because the earlier message hasn't been shown.
  await expect(row(reader, '后写的').locator('.van-badge')).toBeVisible()
  // The agent's side has to agree: seeing the later message mustn't mark the earlier one as read.
  await expect(bubble(agent, '先写的')).toContainText('未读')
})

test('a chat on the IM cloud shows messages that arrived before a new login', async ({
  page: reader,
  anotherPhone,
}) => {
  const chat = 'IM/chat/privateChat/privateChat?to='
  const agent = await startQuiet(await anotherPhone(), 'agent', `${chat}1001`)
  await startQuiet(reader, 'reader', `${chat}1002`)
  await expect(top(reader).locator('.chat-row').last()).toBeVisible()

  // The app learns from `/user/info` that its session has ended. The test delays this request until it calls `tell`.
  let tell = () => {}
  // The function given to a promise runs at once, so `tell` is already the real one when the test
  // calls it. The empty function before it only satisfies the compiler.
  const written = new Promise<void>((done) => (tell = done))
  await reader.route('**/user/info', (route) => written.then(() => route.continue()))
  // Logs out with a bare request, past the app's own logout. The app therefore keeps its token and
  // its open chat as if nothing had happened.
  await reader.evaluate(async () => {
    const { token } = JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string }
    await fetch('/app/v2/user/auth/logout', { method: 'POST', headers: { authorization: `Bearer ${token}` } })
  })
  await say(reader, '过期时写的')
  await say(agent, '过期时来的')
  tell()
  await isAt(reader, 'login/phone')
  await top(reader).getByRole('checkbox').tap()
  await field(reader, '请输入手机号').fill(phones.reader)
  // The wait for the response starts together with the tap. If it started afterwards, a quick
  // answer could be missed and the test would hang.
  await Promise.all([reader.waitForResponse(/sms\/send/), tap(reader, '获取验证码')])
  await field(reader, '请输入验证码').fill('123456')
  await tap(reader, '立即登录')
  await isAt(reader, 'privateChat')
  // The reader wrote first but is expected second. That message can be sent only after the new
  // login, when the agent's has long been stored.
  for (const page of [reader, agent]) expect(await sentTexts(page, '过期时', 2)).toEqual(['过期时来的', '过期时写的'])
})

test('only the invited agent can accept an invitation, and both agents see the result', async ({
  page: agent,
  anotherPhone,
}) => {
  const admin = await startQuiet(await anotherPhone(), 'admin', HOME)
  await startQuiet(agent, 'agent', HOME)
  for (const [page, name] of [
    [agent, '明远说房'],
    [admin, '林晓雯'],
  ] as const) {
    await showTab(page, '私信')
    await row(page, name).tap()
  }
  // The admin sent the invitations and so can't accept them. The app has to say so.
  await button(admin, '同意邀请').last().tap()
  await said(admin, '不可对自己发送的邀请操作')
  const listing = top(agent).locator('.invite .listing').last()
  // The name is read before the tap, since the card is no longer on top afterwards. The page of
  // the listing has to show the same name.
  const name = await listing.getByRole('heading').innerText()
  await listing.click()
  await isAt(agent, 'listing/mainInfo')
  await expect(top(agent)).toContainText(name)
  await backTo(agent, 'chat/chat')
  // First an attempt whose request is refused. No message of acceptance may appear, and the button
  // has to stay for the real attempts below.
  await refused(agent, '/mechanism/', () => button(agent, '同意邀请').last().tap())
  await expect(bubble(agent, '已同意对方合作邀请')).toHaveCount(0)
  // There are two open invitations. Each tap accepts one, so `last()` finds the other in the
  // second round, and both agents see one more result each time.
  for (const count of [1, 2]) {
    await button(agent, '同意邀请').last().tap()
    await expect(bubble(agent, '已同意对方合作邀请')).toHaveCount(count)
    await expect(bubble(admin, '对方已经同意合作')).toHaveCount(count)
  }

  // Changing the hash moves both phones to the message centre inside the running app, without a
  // reload.
  for (const page of [agent, admin]) await page.evaluate((to) => void (location.hash = to), `#/pages/${CENTRE}`)
  // Only the message centre has the entry “通讯录”, so the tap waits for that page and can't hit a
  // heading of the chat that is being left.
  await top(admin).locator('.page-body:has([aria-label=通讯录])').getByRole('heading', { name: '林晓雯' }).tap()
  await top(agent).locator('.page-body:has([aria-label=通讯录])').getByRole('heading', { name: '明远说房' }).tap()
  await refused(agent, '/mechanism/', () => button(agent, '确认').first().tap())
  await expect(bubble(agent, '同意邀请')).toHaveCount(0)
  // The counts add up to two. After the first tap one invitation is open and one accepted; after
  // the second none is open and two are accepted.
  for (const count of [1, 2]) {
    await button(agent, '确认').first().tap()
    await expect(bubble(agent, '发起邀请')).toHaveCount(2 - count)
    await expect(bubble(agent, '同意邀请')).toHaveCount(count)
    await expect(bubble(admin, '林晓雯已同意你的邀请')).toHaveCount(count)
  }
})

test('an open group chat shows the name that another member gives the group', async ({
  page: reader,
  anotherPhone,
}) => {
  const agent = await anotherPhone()
  await startQuiet(reader, 'reader', 'IM/chatuser/chatuser')
  await startQuiet(agent, 'agent', 'IM/chatuser/chatuser')
  for (const page of [reader, agent]) await row(page, '湖滨看房小分队').tap()
  await press(agent, '群成员')
  await tap(agent, '群聊名称')
  await agent.getByPlaceholder('修改').fill('周六看房')
  await tap(agent, '保存')
  // The reader hasn't done anything since opening the group. The new name can therefore reach the
  // screen only through a live update.
  await said(reader, '周六看房')
})

test(
  'opening a chat leaves others unread, and a group keeps its members when a friend is added',
  {
    tag: '@plain',
  },
  async ({ page }) => {
    await startQuiet(page, 'reader', HOME)
    await showTab(page, '私信')
    const unread = top(page).locator('.person-row', { has: page.locator('.van-badge') })
    // Waits for the list, since `count` below doesn't wait. It also demands at least two unread
    // conversations: with just one, the test couldn't tell whether opening a chat leaves the
    // others alone.
    await expect(unread.nth(1)).toBeVisible()
    const count = await unread.count()
    await unread.first().tap()
    await expect(top(page).locator('.chat-row').last()).toBeVisible()
    await backTo(page, HOME)
    await expect(unread).toHaveCount(count - 1)

    await open(page, '/pages/IM/chatuser/chatuser')
    await row(page, '湖滨看房小分队').tap()
    await press(page, '群成员')
    const members = top(page).locator('.member-grid')
    await expect(members).toContainText('林晓雯')
    // Remembers all the names before the change. After the friend is added, each of them is looked
    // for again, so a list that held only the new member would fail.
    const before = await members.innerText()
    await press(page, '添加成员')
    await top(page).getByRole('checkbox', { name: '傅欣然' }).tap()
    await press(page, '立即添加')
    await isAt(page, 'member')
    await expect(members).toContainText('傅欣然')
    for (const name of before.split(/\s+/)) await expect(members).toContainText(name)
  },
)

// The owner's choice is made while the agent is still a member, and saved after the agent has
// left. If the app saved the list of members it had loaded before, the agent would be back in the
// group.
test('a user who leaves a group while somebody is being added isn’t added again', async ({
  page: owner,
  anotherPhone,
}) => {
  const member = await anotherPhone()
  for (const [page, account] of [
    [owner, 'reader'],
    [member, 'agent'],
  ] as const) {
    await startQuiet(page, account, 'IM/chatuser/chatuser')
    await row(page, '湖滨看房小分队').tap()
    await press(page, '群成员')
  }
  await press(owner, '添加成员')
  await top(owner).getByRole('checkbox', { name: '傅欣然' }).tap()
  // A function, because leaving happens twice: once with the request refused, when no success may
  // be reported, and once for real.
  const leave = async () => {
    await press(member, '退出群聊')
    await answer(member)
  }
  await refused(member, '/im/editgroup', leave, '退出成功')
  await leave()
  await isAt(member, 'chatuser')
  // The refused attempt mustn't use up the choice: the same button is pressed again right after it
  // and has to add the friend.
  await refused(owner, '/im/editgroup', () => press(owner, '立即添加'), '添加成功')
  await press(owner, '立即添加')
  await isAt(owner, 'member')
  await expect(top(owner).locator('.member-grid')).toContainText('傅欣然')
  await expect(top(owner).locator('.member-grid')).not.toContainText('林晓雯')

  // A member's picture leads to a private chat with that person. The way back has to end at the
  // members, where the owner then dissolves the group.
  await button(owner, '傅欣然').tap()
  await isAt(owner, 'privateChat')
  await expect(top(owner)).toContainText('傅欣然')
  await backTo(owner, 'groupChat/member')
  await press(owner, '解散群聊')
  await answer(owner)
  await isAt(owner, 'chatuser')
  // The owner's list has to drop the group without a reload.
  await expect(row(owner, '湖滨看房小分队')).toHaveCount(0)
})

test('a message on the IM cloud can be read, recalled and written again', async ({ page: reader, anotherPhone }) => {
  const agent = await startQuiet(await anotherPhone(), 'agent', CENTRE)
  await startQuiet(reader, 'reader', 'IM/chat/privateChat/privateChat?to=1002')
  await say(reader, '写错了')
  // Checked before the agent opens the chat, so that the change to “已读” below is known to come
  // from opening it.
  await expect(bubble(reader, '写错了')).toContainText('未读')
  // The row is found by the sender and the text together, so the tap also waits until the message
  // has reached the agent's list.
  await row(agent, '一舟同学:写错了').getByRole('heading').tap()
  await expect(bubble(reader, '写错了')).toContainText('已读')

  await hold(bubble(reader, '写错了').locator('.text-bubble'))
  await choose(reader, '撤回')
  await expect(top(agent).getByText('一舟同学撤回了一条消息')).toBeVisible()
  await expect(bubble(agent, '写错了')).toHaveCount(0)
  // Brings the recalled text back into the input, from where it is sent as a new message. The
  // agent must end up with one copy, as the recalled one is gone.
  await button(reader, '重新编辑').tap()
  await button(reader, '发送').tap()
  expect(await sentTexts(agent, '写错了', 1)).toEqual(['写错了'])

  await say(reader, '勾选 甲', '勾选 乙')
  await sentTexts(reader, '勾选', 2)
  // The selection starts from “乙”, but only “甲” gets ticked. Only “甲” may disappear, so the
  // message that was held isn't selected by itself.
  await hold(bubble(reader, '勾选 乙').locator('.text-bubble'))
  await choose(reader, '多选')
  await top(reader).locator('.message', { hasText: '勾选 甲' }).getByRole('checkbox').tap()
  await choose(reader, '删除')
  await choose(reader, '确定')
  await expect(bubble(reader, '勾选 甲')).toHaveCount(0)
  await expect(bubble(reader, '勾选 乙')).toBeVisible()
})

test('a message on the IM cloud that is deleted while offline is never delivered', async ({
  page: reader,
  anotherPhone,
}) => {
  const line = await lineOf(reader)
  await startQuiet(reader, 'reader', 'IM/chat/privateChat/privateChat?to=1002')
  const agent = await startQuiet(await anotherPhone(), 'agent', 'IM/chat/privateChat/privateChat?to=1001')
  await say(reader, '断线 前')
  // The first text has to arrive before the line is cut, or it would wait with the others and the
  // test would lose its fixed point.
  await sentTexts(agent, '断线', 1)
  await line.cut()
  await say(reader, '断线 后悔', '断线 后')
  // Deletes a message that is still waiting to be sent. Removing it from the screen isn't enough:
  // it must also leave the queue, or it would go out when the line is mended.
  await hold(bubble(reader, '断线 后悔').locator('.text-bubble'))
  await choose(reader, '删除')
  await choose(reader, '确定')
  line.mend()
  // The text after the deleted one still has to arrive. Two texts are left on both phones, the
  // first and the third.
  for (const page of [reader, agent]) expect(await sentTexts(page, '断线', 2)).toEqual(['断线 前', '断线 后'])
})

test('a picture on the IM cloud arrives once, even if a reload or a failure interrupts its upload', async ({
  page: reader,
  anotherPhone,
}) => {
  const agent = await startQuiet(await anotherPhone(), 'agent', 'IM/chat/privateChat/privateChat?to=1001')
  await startQuiet(reader, 'reader', 'IM/chat/privateChat/privateChat?to=1002')
  // Finds the pictures of a chat by their alternative text. It looks on the reader's phone unless
  // told otherwise.
  const pictures = (page = reader) => top(page).locator('.chat-row img[alt="图片"]')
  for (const page of [reader, agent])
    await expect(top(page).locator('.chat-list')).toHaveAttribute('data-state', 'shown')
  // Earlier pictures of the history count as well, so the checks below compare with this number.
  // It is taken only once both lists are shown, because `count` doesn't wait.
  const before = await pictures(agent).count()

  let letThrough = () => {}
  const held = new Promise<void>((resolve) => (letThrough = resolve))
  // Holds each request for the upload until `letThrough` is called. The reload below drops the
  // first request, and continuing a dropped one fails, which the empty `catch` ignores.
  await reader.route('**/sts.php', (route) => held.then(() => route.continue()).catch(() => {}))
  await button(reader, '更多').last().tap()
  await chooseFromAlbum(button(reader, '图片').last(), PICTURE)
  await expect(top(reader).getByLabel('发送中')).toBeVisible()
  // The picture has to be in the phone's own store before the reload, since nothing has been
  // uploaded yet. The store is written in the background, hence the polling.
  await expect.poll(() => keptFiles(reader)).toBe(1)

  // A waiting upload doesn't delay messages in other chats.
  await open(reader, '/pages/IM/chat/privateChat/privateChat?to=1003')
  await expect(top(reader).getByText('明远说房')).toBeVisible()
  await say(reader, '不用等')
  await sentTexts(reader, '不用等', 1)
  await goBack(reader)

  await reader.reload()
  await expect(top(reader).getByLabel('发送中')).toBeVisible()
  // A width of 0 means that an image hasn't loaded. The upload is still held, so the picture can
  // be drawn only from the kept file.
  await expect(pictures().last()).not.toHaveJSProperty('naturalWidth', 0)
  letThrough()
  await expect(top(reader).getByLabel('发送中')).toHaveCount(0)
  await expect(pictures(agent)).toHaveCount(before + 1)
  await expect(pictures(agent).last()).not.toHaveJSProperty('naturalWidth', 0)
  // Once the message is sent, its file has to leave the store, or the store would grow with each
  // picture.
  await expect.poll(() => keptFiles(reader)).toBe(0)

  // A message keeps its file after a failed upload.
  await reader.unroute('**/sts.php')
  // Fails one request only, so the tap on “重新发送” gets through without any change to the route.
  await reader.route('**/sts.php', (route) => route.abort(), { times: 1 })
  await button(reader, '更多').last().tap()
  await chooseFromAlbum(button(reader, '图片').last(), PICTURE)
  await button(reader, '重新发送').tap()
  await expect(pictures(agent)).toHaveCount(before + 2)

  // The message is sent again even if its chat isn't open.
  await reader.route('**/sts.php', () => {}, { times: 1 })
  await button(reader, '更多').last().tap()
  await chooseFromAlbum(button(reader, '图片').last(), PICTURE)
  // The route before this never answers its one request, so the upload hangs and the file stays.
  // The reload starts a new request, which isn't caught any more, and the agent gets the picture
  // while the reader is on the home page.
  await expect.poll(() => keptFiles(reader)).toBe(1)
  await goBack(reader)
  await isAt(reader, HOME)
  await reader.reload()
  await expect(pictures(agent)).toHaveCount(before + 3)
})

test('a document arrives once, even if a reload interrupts its upload', async ({ page: reader, anotherPhone }) => {
  const agent = await startQuiet(await anotherPhone(), 'agent', 'chat/chat?rid=66817007')
  await startQuiet(reader, 'reader', 'chat/chat?rid=66817014')
  const sent = (page: Page) => bubble(page, '看房须知.pdf')
  const uploads: Route[] = []
  // Collects the uploads without answering them. Each stays pending until the test continues or
  // aborts it, and the length of the list tells how often the app has tried.
  await reader.route('**/file/upload', (route) => void uploads.push(route))
  await button(reader, '更多').tap()
  // Just the opening characters of a PDF. That is enough here, because the file is only sent and
  // never opened.
  const buffer = Buffer.from('%PDF-1.4')
  await chooseFiles(button(reader, '文件').last(), { name: '看房须知.pdf', mimeType: 'application/pdf', buffer })
  await expect.poll(() => uploads.length).toBe(1)
  await expect.poll(() => keptFiles(reader)).toBe(1)

  await reader.reload()
  // The reload has ended the first upload, so the app has to start a second one by itself from the
  // kept file.
  await expect.poll(() => uploads.length).toBe(2)
  // The upload also goes on while the chat isn't open.
  await goBack(reader)
  await isAt(reader, HOME)
  await reader.reload()
  await expect.poll(() => uploads.length).toBe(3)
  // Only the third upload is let through, as the first two belong to pages that are gone. The
  // agent must get one message, not three.
  await uploads[2]!.continue()
  await expect(sent(agent)).toHaveCount(1)
  await open(reader, '/pages/chat/chat?rid=66817014')
  await expect(sent(reader)).toHaveCount(1)
  await expect(reader.getByText('上传中')).toHaveCount(0)
  // Opening the chat again mustn't start a fourth upload of a document that has already been sent.
  expect(uploads).toHaveLength(3)

  // If the user closes the dialog "上传失败" without a choice, the app shows it again after a reload.
  const failed = reader.getByText('上传失败')
  await button(reader, '更多').tap()
  await chooseFiles(button(reader, '文件').last(), { name: '看房须知.pdf', mimeType: 'application/pdf', buffer })
  await expect.poll(() => uploads.length).toBe(4)
  await uploads[3]!.abort()
  await expect(failed).toBeVisible()
  // The phone's back closes the dialog without choosing anything. The message is then neither sent
  // nor given up, so the app has to ask again.
  await reader.goBack()
  await expect(failed).toHaveCount(0)
  await reader.reload()
  // The retry is the fifth upload. Together with the document from before, the agent then has two.
  await answer(reader, '重试')
  await expect.poll(() => uploads.length).toBe(5)
  await uploads[4]!.continue()
  await expect(sent(agent)).toHaveCount(2)

  // From here on uploads run freely. A picture has to arrive in the same chat as well, and really
  // load on the agent's phone.
  await reader.unroute('**/file/upload')
  const pictures = top(agent).locator('.chat-row img[alt="图片"]')
  const before = await pictures.count()
  await button(reader, '更多').tap()
  await chooseFromAlbum(button(reader, '图片').last(), PICTURE)
  await expect(pictures).toHaveCount(before + 1)
  await expect(pictures.last()).not.toHaveJSProperty('naturalWidth', 0)
})

test('a PDF shows its Chinese text, even if it doesn’t contain the font', async ({ page }) => {
  await startQuiet(page, 'reader', 'chat/chat?rid=66817014')
  await button(page, '更多').tap()
  const buffer = Buffer.from(pdfOf([{ text: '租赁合同', size: 40 }]))
  await chooseFiles(button(page, '文件').last(), { name: '合同.pdf', mimeType: 'application/pdf', buffer })
  await bubble(page, '合同.pdf').getByText('合同.pdf').click()
  // Looks for a dark pixel. The data has four values for each pixel, and every fourth one from 0
  // is its red part. The value three places further is the opacity: an empty canvas is all zeros
  // and would count as black without that check.
  const hasInk = (canvas: HTMLCanvasElement) => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
    return data.some((value, at) => at % 4 === 0 && value < 100 && data[at + 3]! > 0)
  }
  // Drawing the page takes time, so the canvas is examined again and again until the text is
  // there.
  await expect.poll(() => page.locator('canvas').first().evaluate(hasInk)).toBe(true)
})

test('the phone’s back closes an open panel of a chat first, and then the chat', async ({ page }) => {
  await startQuiet(page, 'reader', 'home/homePage/index')
  // Opened on top of the home page, so that the second step back has somewhere to go.
  await open(page, '/pages/chat/chat?rid=66817014')
  const emoji = button(page, '表情')
  await emoji.click()
  await tap(page, '😂', '🔑')
  await expect(field(page, '发送消息')).toHaveValue('😂🔑')
  // Choosing an emoji leaves the panel open. The first step back must therefore close only the
  // panel, and the chat stays until the second.
  await expect(emoji).toHaveAttribute('aria-expanded', 'true')
  await page.goBack()
  await expect(emoji).toHaveAttribute('aria-expanded', 'false')
  await page.goBack()
  await isAt(page, 'homePage/index')
})

test('a chat that is open twice has one unsent text', async ({ page }) => {
  const chat = '/pages/chat/chat?rid=66817014'
  await startQuiet(page, 'reader', chat.replace('/pages/', ''))
  // Opens the settings above the chat and then the same chat again above those, so that two copies
  // of it exist at once.
  for (const path of ['/pages/mi/homePage/setUp', chat]) {
    await open(page, path)
    await isAt(page, path.replace(/^\/pages\/|\?.*/g, ''))
  }
  await field(page, '发送消息').fill('写了一半')
  await backTo(page, 'homePage/setUp', 'chat/chat')
  // This is the lower copy, into which nothing was typed. It has to show the text from the upper
  // one.
  await expect(field(page, '发送消息')).toHaveValue('写了一半')
})

test('the times of an open chat follow the day', async ({ page }) => {
  const DAY = 86_400_000
  await startQuiet(page, 'reader', 'chat/chat?rid=66817014')
  const times = (of: RegExp) => top(page).getByRole('log').getByRole('paragraph').filter({ hasText: of })
  // Matches a bare time such as “09:30”, the form that a message of today has.
  const today = times(/^\d\d:\d\d$/)
  await say(page, '晚安')
  await expect(today.last()).toBeVisible()
  // With an unsent text the app doesn't restart after the night.
  await field(page, '发送消息').fill('写了一半')
  // Shifts the date of the page but sets off none of its timers. The app has to notice the new day
  // when it comes back from being away.
  await page.clock.setSystemTime(Date.now() + DAY)
  await beAwayForLong(page)
  await expect(today).toHaveCount(0)
  // A day later still, and this time without being away: sending a message has to bring the older
  // times up to date. “早” is then the only one of today, and “晚安” is two days old, so no time may
  // begin with “昨天”.
  await page.clock.setSystemTime(Date.now() + 2 * DAY)
  await say(page, '早')
  await expect(today).toHaveCount(1)
  await expect(times(/^昨天/)).toHaveCount(0)
})

test('a logout warns of messages that haven’t been sent', async ({ page }) => {
  const line = await lineOf(page)
  await startQuiet(page, 'reader', 'chat/chat?rid=66817014')
  await expect(top(page).locator('.chat-row').last()).toBeVisible()
  // The line stays cut to the end of the test, so the message is surely still unsent when the
  // logout is pressed.
  await line.cut()
  await say(page, '在隧道里')
  await open(page, '/pages/mi/homePage/setUp')
  await isAt(page, 'setUp')
  await press(page, '退出登录')
  // The warning has to appear on another page than the chat, so the logout must know of unsent
  // messages in chats that aren't on top.
  await expect(page.getByText('聊天中还有没发出的消息，退出后会被清除。')).toBeVisible()
})

test('a text is sent with the word that the keyboard is still composing', async ({ page }) => {
  await startQuiet(page, 'reader', HOME)
  await isAt(page, HOME)
  // Both kinds of chat have to pass the same steps.
  for (const [chat, peer] of [
    ['chat/chat', 'rid=66817014'],
    ['IM/chat/privateChat/privateChat', 'to=1002'],
  ]) {
    await open(page, `/pages/${chat}?${peer}`)
    await isAt(page, chat!)
    await field(page, '发送消息').pressSequentially('看房 ')
    // Leaves the word in composition, as a phone's keyboard does until the word is confirmed. The
    // tap on “发送” comes in the middle of it.
    await compose(page, 'tomorrow')
    await button(page, '发送').tap()
    expect(await sentTexts(page, '看房 ', 1)).toEqual(['看房 tomorrow'])
    // The input has to be empty afterwards: the end of the composition mustn't put the last word
    // back.
    await expect(field(page, '发送消息')).toHaveValue('')
  }
})

test('older messages load above the visible ones without moving them', async ({ page }) => {
  await startQuiet(page, 'reader', HOME)
  await showTab(page, '私信')
  await row(page, '林晓雯').tap()
  await say(page, ...Array.from({ length: 25 }, (_, at) => `旧话 ${at}`))
  await sentTexts(page, '旧话', 25)
  await page.reload()
  // Waits until the newest messages are in the list, so that the rows counted below are the ones
  // before any older page has loaded.
  await expect(bubble(page, '旧话 10')).toBeAttached()

  // The time above the oldest loaded message. The app hides it once older messages have loaded, since a message shows
  // its time only if it was sent more than a minute after the message before it.
  const time = await top(page).getByRole('log').getByRole('paragraph').first().elementHandle()
  const places = await top(page)
    .locator('.chat-list')
    .evaluate(async (area) => {
      // This collection is live: its length grows by itself as older messages are added. `count`
      // and `read` keep the state from before, the number of rows and the oldest visible one.
      const rows = area.getElementsByClassName('chat-row')
      const frame = () => new Promise(requestAnimationFrame)
      await frame().then(frame)
      const [read, count] = [rows[0]!, rows.length]
      // The list scrolls from its end, so positions further up are negative. The browser stops at
      // the limit, which here is the oldest loaded message.
      area.scrollTop = -area.scrollHeight
      const seen = new Set<number>()
      // Notes the place of the same row once in each frame. After more than five rows have been
      // added it looks at five more frames, so that a late jump is caught too.
      for (let left = 5; left; await frame()) {
        seen.add(Math.round(read.getBoundingClientRect().top))
        if (rows.length > count + 5) left--
      }
      return [...seen]
    })
  // One single place, rounded to whole pixels, means that the row never moved in any of the
  // frames.
  expect(places).toHaveLength(1)
  // Gives false if the app has replaced the element instead of hiding it, so the check demands the
  // same element with the class.
  expect(await time!.evaluate((line) => line.isConnected && line.className)).toBe('q-unseen')
  await expect(page.getByRole('status').getByText('已显示更早的10条消息')).toBeAttached()
})

test.describe('on an iPhone', () => {
  test.use({ userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X)' })

  test('only the return key sends, and it sends the whole text', async ({ page }) => {
    await startQuiet(page, 'reader', HOME)
    await showTab(page, '私信')
    await row(page, '林晓雯').tap()
    const field = top(page).getByPlaceholder('发送消息')
    // A text that consists only of a tag counts as empty. It is refused but stays in the input, so
    // the user loses nothing.
    await field.fill('<只有标签>')
    await field.press('Enter')
    await said(page, '不能发送空消息')
    await expect(field).toHaveValue('<只有标签>')

    // The app doesn't send so long a message: the server would close the connection, and again at each retry.
    const contract = '约'.repeat(90_000)
    await field.fill(contract)
    await field.press('Enter')
    await said(page, '消息过长，请分几次发送')
    await expect(field).toHaveValue(contract)

    await field.fill('粘贴的\n两行')
    // While a word is being composed, the return key belongs to the keyboard. The message mustn't
    // be sent and the text mustn't change.
    await field.dispatchEvent('keydown', { key: 'Enter', isComposing: true })
    await expect(field).toHaveValue('粘贴的\n两行')
    // Moves the cursor away from the end. The return key then has to send the whole text with its
    // line break, and not split it at the cursor.
    await field.press('ArrowLeft')
    await field.press('Enter')
    expect(await sentTexts(page, '粘贴的', 1)).toEqual(['粘贴的\n两行'])
  })
})

test('a conversation’s menu acts on that conversation alone', async ({ page }) => {
  await startQuiet(page, 'reader', HOME)
  await showTab(page, '私信')
  const names = top(page).locator('.person-row h2')
  const pinned = top(page).locator('.person-row', { hasText: '置顶' })
  // Opens the menu of one conversation by holding its row, then picks an entry.
  async function choosing(name: string, entry: string) {
    await pauseTaps(page)
    await hold(row(page, name))
    await choose(page, entry)
  }
  await expect(names).toHaveText(['林晓雯', '晚晴的家', '蔡老师聊贷款', '雨桐搬家日记', '租客之家'])
  await choosing('蔡老师聊贷款', '举报')
  await isAt(page, 'report/index')
  // The report has to carry the id of the person whose row was held, and not of the first in the
  // list.
  await expect(page).toHaveURL(/userId=1013$/)
  await backTo(page, HOME)
  await choosing('租客之家', '置顶')
  // The newly pinned conversation goes above the one that was already pinned. The others keep
  // their order.
  await expect(names).toHaveText(['租客之家', '林晓雯', '晚晴的家', '蔡老师聊贷款', '雨桐搬家日记'])
  await choosing('林晓雯', '取消置顶')
  // The other conversation is no longer pinned, so one is left.
  await expect(pinned).toHaveCount(1)
  await choosing('蔡老师聊贷款', '删除')
  await expect(names).toHaveText(['租客之家', '林晓雯', '晚晴的家', '雨桐搬家日记'])
  const unread = top(page).locator('.person-row .van-badge')
  // Two are unread before the button is pressed. Without this check, a count of none afterwards
  // would prove nothing.
  await expect(unread).toHaveCount(2)
  await press(page, '标记已读')
  await answer(page)
  await expect(unread).toHaveCount(0)
  // Order, pin, deletion and read state all have to outlast a reload.
  await page.reload()
  await showTab(page, '私信')
  await expect(names).toHaveText(['租客之家', '林晓雯', '晚晴的家', '雨桐搬家日记'])
  await expect(pinned).toContainText('租客之家')
  await expect(unread).toHaveCount(0)
})

test('the card of a chat’s person follows, mutes and shows that person, and a deleted message stays deleted', async ({
  page,
}) => {
  await startQuiet(page, 'reader', HOME)
  await showTab(page, '私信')
  await row(page, '晚晴的家').tap()
  const card = page.locator('.peer-card')
  const relation = top(page).locator('.relation')
  // The text of the relation depends on the sample data, so it is remembered and only its change
  // is checked. The tap below likewise accepts both “关注” and “取消关注”.
  const before = await relation.innerText()
  await press(page, '对方资料')
  await card.getByText(/^(取消)?关注$/).tap()
  await expect(relation).not.toHaveText(before)
  await card.getByText('屏蔽', { exact: true }).tap()
  await expect(card.getByText('取消屏蔽')).toBeVisible()
  await card.getByRole('heading', { name: '晚晴的家' }).tap()
  await isAt(page, 'ownHomepage')
  await expect(top(page)).toContainText('晚晴的家')
  await backTo(page, 'chat/chat')

  await say(page, '先写的', '写错的', '后写的')
  // All three texts contain “写”. They have to be sent before one is deleted, so that the test
  // deletes a message the server knows.
  await sentTexts(page, '写', 3)
  await hold(bubble(page, '写错的').locator('.text-bubble'))
  await page.getByRole('menuitem', { name: '删除' }).tap()
  await expect(bubble(page, '写错的')).toHaveCount(0)
  await hold(bubble(page, '先写的').locator('.text-bubble'))
  await page.getByRole('menuitem', { name: '复制' }).tap()
  await expect.poll(() => page.evaluate(() => localStorage.getItem('quorvi:clipboard'))).toContain('先写的')
  await page.reload()
  expect(await sentTexts(page, '写的', 2)).toEqual(['先写的', '后写的'])
  await expect(relation).not.toHaveText(before)
  await backTo(page, HOME)
  await showTab(page, '私信')
  await expect(row(page, '后写的')).toContainText('晚晴的家')
  // Exactly one row may carry the mark, and the next line checks that it is the right one.
  await expect(page.getByLabel('已屏蔽')).toHaveCount(1)
  await expect(row(page, '晚晴的家').getByLabel('已屏蔽')).toBeVisible()
})

test('notices and mentions open their pages, and their menu acts on one of them', async ({ page }) => {
  await startQuiet(page, 'reader', HOME)
  const rows = top(page).locator('.person-row')
  const dots = rows.locator('.van-badge')
  // Works on the row that is held, whichever tab is open, since `row` looks it up at the time of
  // the call.
  const choosing = async (name: string, entry: string) => {
    await pauseTaps(page)
    await hold(row(page, name))
    await page.getByRole('menuitem', { name: entry }).tap()
  }
  await showTab(page, '通知')
  for (const [name, path, text] of [
    ['2.8.0版本更新', 'versions/versions', '2.8.0'],
    ['交易安全提醒', 'informationDetails/index', '合同'],
  ] as const) {
    await row(page, name).tap()
    await isAt(page, path)
    await expect(top(page)).toContainText(text)
    await backTo(page, HOME)
  }
  for (const [entry, done] of [
    ['置顶', '已置顶'],
    ['删除', '已删除'],
  ] as const)
    await refused(page, '/user/message', () => choosing('搬到海边', entry), done)
  // After the refused attempts the notice is neither first nor gone, and its dot is still there:
  // it becomes one of the two counted here and loses its dot two lines further on.
  await expect(dots).toHaveCount(2)
  await expect(rows.first()).not.toContainText('搬到海边')
  await choosing('搬到海边', '标记已读')
  await expect(dots).toHaveCount(1)
  await choosing('2.8.0版本更新', '置顶')
  await said(page, '已置顶')
  await choosing('交易安全提醒', '删除')
  await said(page, '已删除')
  await expect(row(page, '交易安全提醒')).toHaveCount(0)
  await expect(row(page, '本周热门文章')).toBeVisible()
  await page.reload()
  await showTab(page, '通知')
  await expect(rows.first()).toContainText('2.8.0版本更新')
  // One dot is left after the reload, and it belongs to the notice that was never touched.
  await expect(dots).toHaveCount(1)
  await expect(row(page, '本周热门文章').locator('.van-badge')).toBeVisible()
  await expect(row(page, '交易安全提醒')).toHaveCount(0)

  await showTab(page, '@我')
  await row(page, '芒果树下').tap()
  await isAt(page, 'ownHomepage')
  await expect(top(page)).toContainText('芒果树下')
  await backTo(page, HOME)
  const readAll = async () => {
    await press(page, '标记已读')
    await answer(page)
  }
  await refused(page, '/user/message/read_all', readAll)
  // The refused request mustn't clear the dots on the screen. All three stay until the second
  // attempt gets through.
  await expect(dots).toHaveCount(3)
  await readAll()
  await expect(dots).toHaveCount(0)

  // Used for two tabs in turn: it finds the first article of the tab that is open at the time.
  const first = top(page).locator('.inbox-frame article').first()
  await showTab(page, '动态')
  await expect(first).toContainText('存量房贷利率调整后')
  await expect(top(page).getByRole('tab', { name: '@我' }).getByLabel('有未读')).toHaveCount(0)
  await expect(top(page).getByRole('tab', { name: '通知' }).getByLabel('有未读')).toHaveCount(1)
  await showTab(page, '推送')
  await expect(first).toContainText('多地推行“带押过户”')
})

test('an accepted friend can join a new group, which has only the chosen friends', async ({
  page: reader,
  anotherPhone,
}) => {
  const agent = await startQuiet(await anotherPhone(), 'agent', 'IM/list/addUser')
  await field(agent, '请输入账号/手机号码').fill(phones.reader)
  await press(agent, '搜索')
  await expect(row(agent, '一舟同学')).toContainText(phones.reader)
  // A refused request mustn't report success. The button has to work again for the second press.
  await refused(agent, '/im/addfriends', () => press(agent, '添加'), '成功发送，等待好友同意')
  await press(agent, '添加')
  await said(agent, '成功发送，等待好友同意')

  await startQuiet(reader, 'reader', 'IM/chatuser/chatuser')
  await field(reader, '请输入群聊名称').fill('湖滨')
  await expect(row(reader, '湖滨看房小分队')).toBeVisible()
  await open(reader, '/pages/IM/list/newUser')
  // Accepts the request in the agent's row only. The other request on the page must still offer
  // its button afterwards.
  const accept = () => button(row(reader, '林晓雯'), '添加').tap()
  await refused(reader, '/im/acceptfriends', accept, '添加成功')
  await accept()
  await said(reader, '添加成功')
  await expect(row(reader, '林晓雯')).toContainText('已添加')
  await expect(button(row(reader, '雨桐搬家日记'), '添加')).toBeVisible()
  await backTo(reader, 'chatuser')
  await press(reader, '新建')
  for (const name of ['林晓雯', '傅欣然']) await top(reader).getByRole('checkbox', { name }).tap()
  await refused(reader, '/im/launchgroupchat', () => press(reader, '立即创建'), '创建成功')
  await press(reader, '立即创建')
  await isAt(reader, 'chatuser')
  await expect(row(reader, '湖滨看房小分队')).toBeVisible()
  // The search from above, “湖滨”, still filters the list, so the new group “群聊” is hidden. It shows
  // up once the search is changed to “群”.
  await expect(row(reader, '群聊')).toHaveCount(0)
  await field(reader, '请输入群聊名称').fill('群')
  await row(reader, '群聊').tap()
  await press(reader, '群成员')
  // Three members: the two chosen friends and the reader, who made the group.
  await expect(top(reader).locator('.member-grid img')).toHaveCount(3)
  for (const name of ['林晓雯', '傅欣然', '一舟同学'])
    await expect(top(reader).locator('.member-grid')).toContainText(name)

  // The older message centre has a menu, too.
  await open(reader, `/pages/${CENTRE}`)
  for (const [name, entry] of [
    ['晚晴的家', '置顶聊天'],
    ['林晓雯', '删除聊天'],
  ] as const) {
    await button(row(reader, name), '更多操作').tap()
    await tap(reader, entry)
  }
  // The pinned conversation comes first, and the deleted one is gone.
  await expect(top(reader).locator('.person-row h2')).toHaveText(['晚晴的家', '湖滨看房小分队'])
})
