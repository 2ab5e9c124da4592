import type { Page } from '@playwright/test'
import { isPublished, items } from '../server/data/news'
import { people } from '../server/data/people'
import '../server/samples/newsSamples'
import { feedType } from '../src/model/feed'
import { newsType } from '../src/model/news'
import { expect, open, test, top } from './app'
import { choose } from './chat'
import {
  answer,
  ask,
  button,
  chooseFiles,
  chooseFromAlbum,
  chooseOptions,
  compose,
  field,
  isAt,
  press,
  said,
  start,
  translate,
  turn,
  unanswered,
} from './taps'

const agent = people[1]!.id
const MENU = '/pages/redact/send'
const FILES = 'server/samples/files'
const pictures = ['clip-city.jpg', 'clip-home.jpg', 'clip-estate.jpg'].map((name) => `${FILES}/${name}`)
const PAPER = '看房检查表四十项.pdf'
const LONG = '看房先看通勤再看房。'.repeat(100)

const body = (page: Page) => top(page).getByRole('textbox', { name: '正文' })

/** Pastes copied HTML into the article. */
const paste = (page: Page, html: string) =>
  body(page).evaluate((editor, copied) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', copied)
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, html)

/** Clicks a button that just appeared under the finger: the app would ignore a tap there as half of a double tap. */
const pressAtOnce = (page: Page, name: string) => button(page, name).dispatchEvent('click')

const attach = (page: Page, tool: string, files: string | string[]) =>
  (tool === '附件' ? chooseFiles : chooseFromAlbum)(button(page, tool), files)

async function publish(page: Page) {
  await pressAtOnce(page, '发布')
  await isAt(page, 'success')
  const uuid = new URLSearchParams(page.url().split('?')[1]).get('uuid')!
  await press(page, '完成')
  await isAt(page, 'homePage/index')
  return uuid
}

async function finish(page: Page, ending: string) {
  if (ending === 'published') return publish(page)
  await press(page, '存草稿')
  await isAt(page, 'homePage/index')
  return undefined
}

async function addVote(page: Page) {
  await press(page, '更多', '投票')
  await field(page, '输入投票标题').fill('选哪一套')
  await press(page, '添加选项')
  for (const [place, option] of ['湖滨里', '都不选', '五缘湾'].entries())
    await field(page, '输入选项').nth(place).fill(option)
  await button(page, '删除选项').nth(1).click()
  await press(page, /投票时长/)
  await turn(page, '3天')
  await press(page, '提交')
}

const draftCount = async (page: Page, count: number) => {
  await open(page, MENU)
  await expect(button(page, `草稿箱(${count})`)).toBeVisible()
}

test(
  'readers see an article as it was written, and an edit changes the same item',
  { tag: '@plain' },
  async ({ page, anotherPhone }) => {
    test.slow()
    await start(page, 'reader', MENU)
    await press(page, '文章')
    await field(page, '请输入标题').tap()
    await compose(page, 'kanfang', '看房三条底线')
    await body(page).tap()
    await press(page, '格式', '标题')
    await compose(page, 'tongqin', '通勤')
    await page.keyboard.press('Enter')
    for (const [tools, text] of [
      [['加粗'], '\u3000\u3000四十分钟  以内'],
      [['加粗', '颜色', '#ff0000', '大字', '行距', '居中'], '红字\n'],
      [['行距', '左对齐', '无序列表'], '采光\n'],
      [['有序列表'], '噪音\n\n'],
      [['分割线'], '图前图后'],
    ] as const) {
      await press(page, ...tools)
      await page.keyboard.type(text)
    }
    for (const _ of '图后') await page.keyboard.press('ArrowLeft')
    await attach(page, '图片', pictures[0]!)
    await expect(body(page).locator('img')).toHaveCount(1)
    await page.keyboard.type('紧随')
    await press(page, '更多')
    for (let times = 0; times < 2; times++) await attach(page, '附件', `${FILES}/${PAPER}`)
    await said(page, '已上传重复文件')
    await press(page, '话题', /#换房手记#/, '提到')
    await button(page, /粉丝/).first().tap()
    await body(page).locator('h2').tap()
    await page.keyboard.press('End')
    await compose(page, 'di')
    await chooseOptions(page, '原创')
    await press(page, /合集/)
    await turn(page, '我的看房笔记')
    await press(page, '预览')
    await pressAtOnce(page, '去发布')
    const uuid = await publish(page)

    const agent = await start(await anotherPhone(), 'agent', '/pages/home/homePage/index')
    await top(agent).getByText('看房三条底线').tap()
    const read = top(agent).locator('.safe-html')
    await expect(read.locator('h2')).toHaveText('通勤di')
    await expect(read.locator('ul li, hr, ol li, strong')).toHaveText(['四十分钟 以内', '采光', '噪音', ''])
    await expect(read.getByText('红字')).toHaveCSS('color', 'rgb(255, 0, 0)')
    const html = await read.innerHTML()
    expect(html).toMatch(/line-height: 2.5.*\u3000\u3000.*图前.*<img.*紧随.*图后/)
    await top(agent).getByText(PAPER).tap()
    await expect(agent.locator('canvas').first()).toBeVisible()

    await open(page, `/pages/home/informationDetails/index?uuid=${uuid}`)
    await top(page).getByText('合集·我的看房笔记').tap()
    await press(page, '编辑')
    await page.locator('.platform-modal input').fill('看房手账')
    await answer(page, '确定')
    await expect(top(page).getByText('看房手账')).toBeVisible()
    await page.reload()
    await expect(top(page).getByText('看房手账')).toBeVisible()
    await button(page, /^更多 /)
      .first()
      .tap()
    await press(page, '修改')
    await field(page, '请输入标题').fill('看房四条底线')
    await press(page, '下一步')
    expect(await publish(page)).toBe(uuid)
    await agent.reload()
    await expect(top(agent).locator('article h1')).toHaveText('看房四条底线')
    // Pictures get the class when they have loaded.
    const sorted = (markup: string) =>
      markup.replace(' class="done"', '').replace(/(?<=style=")[^"]+/g, (style) => style.split('; ').toSorted().join())
    expect(sorted(await read.innerHTML())).toBe(sorted(html))
    await top(agent).getByText('合集·看房手账').tap()
    await expect(top(agent).getByText('看房四条底线')).toBeVisible()
    await expect(button(agent, /编辑|更多/)).toHaveCount(0)
  },
)

test('a micro-post keeps its pictures, vote and link, also when it is published from the preview', async ({
  page,
  anotherPhone,
}) => {
  await start(page, 'reader', MENU)
  await press(page, '微文')
  await field(page, '分享').fill('总价a<b\n面积c>d')
  await page.route('**/_platform/oss/*', (route) => route.abort(), { times: 1 })
  await attach(page, '图片', pictures)
  await said(page, /^上传图片失败/)
  await button(page, '删除图片').nth(1).tap()
  await press(page, '下一步')
  await said(page, '有文件上传失败，请重试或删除')
  await press(page, '上传失败')
  await addVote(page)
  await press(page, '链接')
  await field(page, '请输入链接').fill('好物 https://item.jd.com/1.html 快看')
  await press(page, '确定')
  const kept = await top(page)
    .locator('.tile img')
    .evaluateAll((all) => all.map((one) => one.getAttribute('src')))
  await press(page, '预览')
  const uuid = await publish(page)

  const agent = await start(await anotherPhone(), 'agent', `/pages/home/informationDetails/index?uuid=${uuid}`)
  await expect(top(agent).locator('article .text').first()).toHaveText('总价a<b 面积c>d')
  const shown = top(agent).locator('.pictures img')
  expect([kept.length, await shown.evaluateAll((all) => all.map((one) => one.getAttribute('src')))]).toEqual([2, kept])
  await expect(top(agent).getByText('京东链接')).toBeVisible()
  await expect(top(agent).getByText(/2天 23小时/)).toBeVisible()
  await Promise.all([agent.waitForResponse('**/news/vote'), top(agent).getByText('五缘湾', { exact: true }).tap()])
  await agent.reload()
  await expect(top(agent).getByText('1人参与')).toBeVisible()
})

test('an anonymous question gets an answer', async ({ page, anotherPhone }) => {
  await start(page, 'reader', MENU)
  await press(page, '讨论')
  await field(page, '请输入问题').fill('顶楼到底能不能买')
  await chooseOptions(page)
  await press(page, '高级设置')
  await top(page).getByRole('switch', { name: '匿名提问' }).tap()
  await expect(top(page).getByText('一舟同学')).toHaveCount(0)
  await press(page, '预览')
  await expect(top(page).getByText('匿名用户')).toBeVisible()
  await expect(top(page).getByText('一舟同学')).toHaveCount(0)
  await press(page, '去发布')
  const uuid = await publish(page)
  await expect(top(page).getByRole('tab', { name: '问道' })).toHaveAttribute('aria-selected', 'true')

  const agent = await start(await anotherPhone(), 'agent', `/pages/topic/topic?uuid=${uuid}`)
  await expect(top(agent).getByText('匿名用户').first()).toBeVisible()
  await press(agent, '参与讨论')
  await field(agent, '请输入回答').fill('先看防水')
  await chooseOptions(agent, '原创')
  await pressAtOnce(agent, '发布')
  await isAt(agent, 'success')
  await agent.goBack()
  await isAt(agent, 'homePage/index')
  await open(page, `/pages/topic/topic?uuid=${uuid}`)
  await expect(top(page).getByText('先看防水')).toBeVisible()
})

test('drafts reopen completely, and leave the list when they are published or deleted', async ({ page }) => {
  test.slow()
  const save = async (count: number) => {
    await press(page, '存草稿')
    await isAt(page, 'homePage/index')
    await draftCount(page, count)
  }
  await start(page, 'agent', MENU)
  await press(page, '文章')
  await field(page, '请输入标题').fill('文章草稿')
  await body(page).fill(LONG)
  await chooseOptions(page, '二创')
  await save(1)
  await press(page, '微文')
  await field(page, '分享').fill('微文草稿')
  await addVote(page)
  await press(page, '下一步')
  await save(2)
  await press(page, '讨论')
  await field(page, '请输入问题').fill('问题草稿')
  await press(page, '下一步')
  await save(3)
  await attach(page, '视频', `${FILES}/clip-city.mp4`)
  await field(page, '添加标题').fill('视频草稿')
  await top(page).getByRole('radio', { name: '转载' }).tap()
  await press(page, '添加详情(选填)')
  await field(page, '请输入内容').fill('海边')
  await press(page, '话题', /#换房手记#/, '确定')
  await save(4)

  await press(page, '草稿箱(4)')
  await expect(top(page).locator('.draft .q-tag')).toHaveText(['视频', '微文', '文章'])
  const reopen = (text: string) => top(page).getByText(text).tap()
  const close = () => top(page).locator('.title-bar button').first().dispatchEvent('click')
  await reopen('微文草稿')
  await top(page).getByText('选哪一套').tap()
  await expect(button(page, /投票时长/)).toContainText('3天')
  await top(page).getByRole('dialog').getByRole('button', { name: '关闭' }).tap()
  await close()
  await reopen('问题草稿')
  await expect(field(page, '请输入问题')).toHaveValue('问题草稿')
  await close()
  await reopen('文章草稿')
  await expect(body(page)).toHaveText(LONG)
  await press(page, '下一步')
  await expect(top(page).getByRole('radio', { name: '二创' })).toBeChecked()
  await expect(button(page, /分类/)).toContainText('买房攻略')
  await close()
  await isAt(page, 'articleEdit')
  await close()
  await reopen('视频草稿')
  await expect(top(page).getByText('海边 #换房手记#')).toBeVisible()
  await save(4)
  await press(page, '草稿箱(4)')
  await reopen('视频草稿')
  await publish(page)
  await expect(top(page).getByRole('tab', { name: '视频' })).toHaveAttribute('aria-selected', 'true')
  await draftCount(page, 3)
  await press(page, '草稿箱(3)')
  await expect(top(page).getByText('文章草稿')).toBeVisible()
  await pressAtOnce(page, '管理')
  await top(page).getByText('微文草稿').tap()
  await page.route('**/news/*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await press(page, '删除')
  await said(page, '删除失败请重试')
  await top(page).getByText('微文草稿').tap()
  await press(page, '删除')
  await expect(top(page).locator('.draft')).toHaveText([/问题草稿/, /文章草稿/])
  await press(page, '全选', '删除')
  await expect(top(page).getByText('还没有内容哦~')).toBeVisible()
})

test('a post has the options that its author chose, and waits for its time', async ({ page }) => {
  await start(page, 'reader', MENU)
  await press(page, '微文')
  await field(page, '分享').fill('海边走走')
  await press(page, '更多', '提到')
  await field(page, '搜索').fill('晓雯')
  await press(page, /^林晓雯/, '话题')
  await field(page, '输入关键字搜索').fill('海边')
  await press(page, /^#海边#/, '话题')
  await field(page, '输入关键字搜索').fill('夜景')
  await press(page, /^#夜景#/, '删除#夜景#')
  await chooseOptions(page, '转载')
  await press(page, /标注/)
  await turn(page, '虚构演绎')
  await press(page, '高级设置')
  await top(page).getByRole('radio', { name: '粉丝' }).tap()
  await press(page, /添加位置/)
  await choose(page, '确定')
  await press(page, /定时发布/)
  await turn(page)
  await pressAtOnce(page, '发布')
  await isAt(page, 'success')
  const uuid = new URLSearchParams(page.url().split('?')[1]).get('uuid')!
  const post = await ask(page, `/news/${uuid}`)
  expect(post).toMatchObject({
    news_at: [{ id: agent, nickname: '林晓雯' }],
    topic: [{ title: '海边' }],
    classification: [{ title: '买房攻略' }],
    is_original: 3,
    label: 3,
    view_scope: 3,
    address_name: expect.stringMatching(/./),
  })
  expect(Date.parse(post.release_time)).toBeGreaterThan(Date.now() + 3_600_000)
  expect((await ask(page, '/user/atlist')).list[0].nickname).toBe('林晓雯')
  await open(page, '/pages/mi/common/createCore')
  for (const [state, count] of [
    ['已发布', 0],
    ['定时发', 1],
  ] as const) {
    await top(page).getByRole('tab', { name: state }).click()
    await expect(top(page).locator('.work').first()).toBeVisible()
    await expect(top(page).getByText('海边走走')).toHaveCount(count)
  }
})

test('an inspiration opens its own topic or text', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/afflatus/index')
  for (const [heading, at] of Object.entries({ 话题讨论: 'topicNews', 创作灵感: 'informationDetails/index' })) {
    const idea = top(page).locator('section', { hasText: heading }).locator('.line-row').nth(2)
    const text = (await idea.locator('.text').textContent())!.slice(0, 12)
    await idea.click()
    await isAt(page, at)
    await expect(top(page)).toContainText(text)
    await expect(top(page).locator('.work, article').first()).toBeVisible()
    await page.goBack()
  }
})

test('a refused article is corrected and published as one paid item, without a draft', async ({
  page,
  anotherPhone,
}) => {
  await start(page, 'agent', MENU)
  await press(page, '文章')
  await field(page, '请输入标题').fill('这套房保证升值')
  await body(page).fill(LONG.slice(1))
  await press(page, '下一步')
  await answer(page, '编辑文章')
  await body(page).fill(LONG)
  let tell = () => {}
  const asked = new Promise<void>((resolve) => (tell = resolve))
  await page.route('**/user/check/pay?*', (route) => asked.then(() => route.continue()))
  await chooseOptions(page, '原创')
  await press(page, '高级设置')
  await expect(top(page).getByText(/^付费金额/)).toBeVisible()
  await expect(page.getByText('您暂未开通收费功能')).toHaveCount(0)
  tell()
  await top(page).getByRole('radio', { name: '付费', exact: true }).tap()
  await turn(page, '5')
  await press(page, '发布')
  const refused = page.getByText('1.“保证升值”属于虚假宣传')
  await expect(refused).toBeVisible()
  await answer(page, '取消')
  await open(page, '/pages/redact/draft')
  await top(page).getByRole('link', { name: '这套房保证升值' }).tap()
  await expect(body(page)).toHaveText(LONG)
  await press(page, '下一步', '发布')
  await expect(refused).toBeVisible()
  await answer(page, '取消')
  await draftCount(page, 1)
  await open(page, '/pages/redact/draft')
  await top(page).getByRole('link', { name: '这套房保证升值' }).tap()
  await field(page, '请输入标题').fill('这套房值得看')
  await press(page, '下一步')
  await said(page, '5 ₮')
  const uuid = await publish(page)
  await draftCount(page, 0)

  const reader = await start(await anotherPhone(), 'reader', '/pages/home/homePage/index')
  await expect(top(reader).getByText('这套房值得看')).toHaveCount(1)
  await open(reader, `/pages/home/informationDetails/index?uuid=${uuid}`)
  await expect(top(reader).locator('.safe-html')).toHaveText(LONG.slice(0, 200))
})

for (const ending of ['published', 'saved'])
  test(`a refused post that is ${ending} from the list of works doesn’t affect the next one`, async ({ page }) => {
    await start(page, 'reader', MENU)
    const write = async (text: string) => {
      await press(page, '微文')
      await expect(field(page, '分享')).toHaveValue('')
      await field(page, '分享').fill(text)
      await chooseOptions(page, '二创')
    }
    await write(`这里保证升值。${LONG.slice(0, 60)}`)
    await press(page, '发布')
    await answer(page, '取消')
    await page.goBack()
    await isAt(page, 'releaseWechat')
    await page.goBack()
    await isAt(page, 'redact/send')
    await open(page, '/pages/mi/common/createCore')
    await top(page).getByText('未通过', { exact: true }).last().waitFor()
    await button(page, /^更多 /)
      .first()
      .tap()
    await press(page, '修改')
    await field(page, '分享').fill('这里值得看')
    await press(page, '下一步')
    const first = await finish(page, ending)
    await open(page, MENU)
    await write('另一件事')
    expect(await publish(page)).not.toBe(first)
  })

test('an article that was only pasted comes back, with its picture from another article', async ({ page, baseURL }) => {
  await start(page, 'agent', MENU)
  await press(page, '文章')
  await paste(page, `<p>${LONG}<img src="${baseURL}/oss/seed/f3.svg"></p>`)
  await press(page, '关闭')
  await isAt(page, 'redact/send')
  await press(page, '文章')
  await expect(body(page)).toHaveText(LONG)
  await expect(body(page).locator('img')).toHaveCount(1)
})

test('a reload keeps unpublished text, and doesn’t restore published text', async ({ page }) => {
  await start(page, 'agent', MENU)
  await press(page, '文章')
  await field(page, '请输入标题').fill('写到一半')
  await body(page).fill(LONG)
  await page.reload()
  await expect(field(page, '请输入标题')).toHaveValue('写到一半')
  await expect(body(page)).toHaveText(LONG)
  await chooseOptions(page, '转载')
  await press(page, '预览')
  await isAt(page, 'glanceOvertwo')
  await page.reload()
  await expect(top(page).getByRole('heading', { name: '写到一半' })).toBeVisible()
  await pressAtOnce(page, '去发布')
  await isAt(page, 'articleSave')
  await page.reload()
  await publish(page)
  await open(page, MENU)
  await press(page, '文章')
  await expect(field(page, '请输入标题')).toHaveValue('')
})

for (const ending of ['published', 'saved'])
  test(`a half-written article is kept while a draft that was opened above it is ${ending}`, async ({ page }) => {
    await start(page, 'reader', MENU)
    await press(page, '文章')
    await field(page, '请输入标题').fill('写到一半')
    await press(page, '草稿箱')
    await top(page).getByText('看了二十一套房之后').tap()
    await body(page).fill(LONG)
    await chooseOptions(page, '转载')
    await finish(page, ending)
    await open(page, MENU)
    await press(page, '文章')
    await expect(field(page, '请输入标题')).toHaveValue('写到一半')
  })

test('changes to a draft whose publishing got no answer are offered when the work is opened', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/draft')
  await top(page).getByText('看了二十一套房之后').tap()
  await body(page).fill(LONG)
  await chooseOptions(page, '转载')
  await unanswered(page, /\/news\/create$/, async () => {
    await press(page, '发布')
    await said(page, /网络连接失败/)
  })
  await page.goBack()
  await isAt(page, 'articleEdit')
  await body(page).press('End')
  await body(page).pressSequentially('后来又去看了第二十二套房')
  await page.goBack()
  await isAt(page, 'redact/draft')
  await open(page, '/pages/mi/common/createCore')
  await button(page, /^更多 /)
    .first()
    .tap()
  await press(page, '修改', '恢复')
  await expect(body(page)).toContainText('第二十二套房')
  await press(page, '下一步')
  await publish(page)
  await open(page, '/pages/mi/common/createCore')
  await expect(top(page).getByText('看了二十一套房之后')).toHaveCount(1)
})

test('a published correction ends the offer of an earlier one', async ({ page }) => {
  const { uuid } = items.find((item) => item.by === agent && item.news_type === newsType.micro && isPublished(item))!
  const editor = `/pages/redact/article/releaseWechat?type=wechat&uuid=${uuid}&type2=modify`
  const text = field(page, '分享，让思想更有价值')
  const reopen = async () => {
    await press(page, '关闭')
    await isAt(page, 'homePage/index')
    await open(page, editor)
    await expect(button(page, '恢复')).toBeVisible()
  }
  await start(page, 'agent')
  await open(page, editor)
  await text.fill('先这样写')
  await reopen()
  await text.fill('还是这样写')
  await press(page, '恢复')
  await expect(text).toHaveValue('先这样写')
  await reopen()
  // The user typed a second text while the app offered to restore the first. Once the user gives up the first, the app
  // offers the second.
  await press(page, '放弃')
  await reopen()
  await press(page, '恢复')
  await expect(text).toHaveValue('还是这样写')
  await press(page, '预览')
  expect(await publish(page)).toBe(uuid)
  await open(page, editor)
  await expect(text).toHaveValue('还是这样写')
  await expect(button(page, '恢复')).toHaveCount(0)
})

test('an uploaded video with a short title isn’t lost by going back', async ({ page }) => {
  await start(page, 'agent', MENU)
  await attach(page, '视频', `${FILES}/clip-city.mp4`)
  await field(page, '添加标题').fill('傍晚的海边')
  await page.goBack()
  await isAt(page, 'redact/send')
  await page.route('**/_platform/oss/*', (route) => route.abort())
  await attach(page, '视频', `${FILES}/clip-city.mp4`)
  await expect(field(page, '添加标题')).toHaveValue('傍晚的海边')
})

test('the text for a video is kept for the next video, or continued with the same one', async ({ page }) => {
  await start(page, 'agent', MENU)
  await attach(page, '视频', `${FILES}/clip-city.mp4`)
  const title = field(page, '添加标题')
  await title.fill('傍晚的海边走一圈')
  await press(page, '添加详情(选填)')
  await field(page, '请输入内容').fill('从环岛路走到曾厝垵，再走回来，一路都是海风和晚霞，房子也很好看。')
  await press(page, '确定')
  await page.goBack()
  await isAt(page, 'redact/send')
  await attach(page, '视频', `${FILES}/clip-home.mp4`)
  await expect(title).toHaveValue('傍晚的海边走一圈')
  const cover = top(page).getByAltText('封面')
  const frame = await cover.getAttribute('src')
  await chooseFromAlbum(button(page, '更改封面'), pictures[0]!)
  await expect(cover).not.toHaveAttribute('src', frame!)
  const chosen = await cover.getAttribute('src')
  await top(page).getByRole('radio', { name: '转载' }).tap()
  await press(page, '高级设置')
  await top(page).getByRole('switch', { name: '是否可以被下载' }).tap()
  const video = await ask(page, `/news/${await publish(page)}`)
  expect(chosen).toContain(video.cover[0].split('?')[0])
  expect(video.is_download).toBeTruthy()
  await open(page, MENU)
  await attach(page, '视频', `${FILES}/clip-city.mp4`)
  await expect(title).toHaveValue('')
  await title.fill('没有回音的海边一圈')
  await top(page).getByRole('radio', { name: '转载' }).tap()
  await unanswered(page, /\/news\/create$/, async () => {
    await press(page, '发布')
    await said(page, /网络连接失败/)
  })
  await page.goBack()
  await isAt(page, 'redact/send')
  await attach(page, '视频', `${FILES}/clip-city.mp4`)
  await title.fill('有回音的海边一圈')
  await publish(page)
  await open(page, '/pages/mi/common/createCore')
  await expect(top(page).getByText('有回音的海边一圈')).toBeVisible()
  await expect(top(page).getByText('没有回音的海边一圈')).toHaveCount(0)
})

test('a micro-post that is too long becomes an article, with its picture and its activity', async ({ page }) => {
  await start(page, 'agent', MENU)
  await press(page, '灵感', '旧房变新家', '参与活动', '微文')
  await attach(page, '图片', pictures[0]!)
  await said(page, '上传图片成功')
  await field(page, '分享').fill(`<b>一</b>\n${LONG}`.slice(0, 1000))
  await answer(page, '生成文章')
  await expect(body(page).locator('p').first()).toHaveText('<b>一</b>')
  await expect(top(page).getByText('#旧房变新家#')).toBeVisible()
  const title = field(page, '请输入标题')
  await title.fill('四十五天把旧房变成新家')
  await page.goBack()
  await isAt(page, 'releaseWechat')
  await field(page, '分享').press('x')
  await press(page, '下一步')
  await answer(page, '生成文章')
  await expect(title).toHaveValue('四十五天把旧房变成新家')
  // The micro-post has one letter more now.
  await answer(page, '继续写')
  await body(page).locator('p').first().tap()
  await paste(page, '<p onclick="x()">贴<img src="data:image/png;base64,AAAA"><img src="blob:x"></p>')
  await expect(body(page)).toContainText('贴')
  await expect(body(page).locator('[onclick]')).toHaveCount(0)
  await expect(body(page).locator('img')).toHaveCount(1)
  await title.fill('我的四十五天')
  await chooseOptions(page, '转载')
  await publish(page)
  await draftCount(page, 0)
  await press(page, '灵感', '旧房变新家')
  await expect(top(page).getByText('我的四十五天')).toBeVisible()
  await open(page, MENU)
  await press(page, '微文')
  await expect(field(page, '分享')).toHaveValue('')
})

test('a text that is too long for a micro-post stays whole, and is found again as an article', async ({ page }) => {
  await start(page, 'reader', MENU)
  await press(page, '微文')
  await field(page, '分享').fill(`${LONG}完`)
  await answer(page, '继续编辑')
  await press(page, '下一步')
  await answer(page, '生成文章')
  await expect(body(page)).toContainText('完')
  await field(page, '请输入标题').fill('通勤')
  await page.goBack()
  await isAt(page, 'releaseWechat')
  await field(page, '分享').fill(`${LONG}完，再看学校`)
  await press(page, '下一步')
  await answer(page, '生成文章')
  await answer(page, '重新生成')
  await expect(body(page)).toContainText('再看学校')
  await field(page, '请输入标题').fill('先看通勤')
  await page.reload()
  for (const below of ['releaseWechat', 'redact/send']) {
    await page.goBack()
    await isAt(page, below)
  }
  await press(page, '文章')
  await expect(field(page, '请输入标题')).toHaveValue('先看通勤')
  await expect(body(page)).toContainText('再看学校')
  await chooseOptions(page, '转载')
  await press(page, '高级设置')
  const forFans = top(page).getByRole('radio', { name: '粉丝' })
  await forFans.tap()
  await unanswered(page, /\/news\/create$/, async () => {
    await press(page, '发布')
    await said(page, /网络连接失败/)
  })
  await open(page, '/pages/home/homePage/index')
  await isAt(page, 'homePage/index')
  await open(page, MENU)
  await press(page, '微文', '下一步')
  await answer(page, '生成文章')
  await expect(field(page, '请输入标题')).toHaveValue('先看通勤')
  await press(page, '下一步')
  await expect(forFans).toBeChecked()
  await publish(page)
  await open(page, '/pages/mi/common/createCore')
  await expect(top(page).getByText('先看通勤')).toHaveCount(1)
})

test('a work that changes its kind because of its length stays one work', async ({ page }) => {
  const edit = async () => {
    await open(page, '/pages/mi/common/createCore')
    await expect(top(page).getByText('看房三条底线')).toHaveCount(1)
    await button(page, /^更多 /)
      .first()
      .tap()
    await press(page, '修改')
  }
  await start(page, 'reader', '/pages/redact/article/articleEdit?id=1')
  await field(page, '请输入标题').fill('看房三条底线')
  await body(page).fill(LONG)
  await chooseOptions(page, '转载')
  const uuid = await publish(page)
  await edit()
  await body(page).fill('看房先看通勤再看房。')
  await press(page, '下一步')
  await answer(page, '生成微文')
  await expect(field(page, '分享')).toHaveValue('看房先看通勤再看房。')
  await press(page, '下一步')
  expect(await publish(page)).toBe(uuid)
  await edit()
  await field(page, '分享').fill(LONG.slice(0, 1000))
  await answer(page, '生成文章')
  await expect(body(page)).toContainText('通勤')
  await press(page, '下一步')
  expect(await publish(page)).toBe(uuid)
  await edit()
  await expect(body(page)).toContainText('通勤')
})

test('a draft saved from a published post changes the post only when it is published', async ({ page }) => {
  await start(page, 'agent', MENU)
  await press(page, '灵感', '旧房变新家', '参与活动', '微文')
  await field(page, '分享').fill('拆墙第一天')
  await page.goBack()
  // The app ignores a link that is opened before the back gesture has closed the editor.
  await expect(field(page, '分享')).toHaveCount(0)
  // The editor for another activity shows the same unsent text. Only a change by the user would move the text to that
  // activity, and the test changes nothing.
  await open(page, MENU)
  await press(page, '灵感', '写给十年后的小区', '参与活动', '微文')
  await expect(field(page, '分享')).toHaveValue('拆墙第一天')
  await page.goBack()
  await expect(field(page, '分享')).toHaveCount(0)
  // Opens a new menu: the buttons of the current menu still belong to the activity 写给十年后的小区.
  await open(page, MENU)
  await expect(top(page).getByText('写给十年后的小区')).toHaveCount(0)
  await press(page, '微文')
  await expect(field(page, '分享')).toHaveValue('拆墙第一天')
  await expect(top(page).getByText('写给十年后的小区')).toHaveCount(0)
  await chooseOptions(page, '原创')
  const uuid = await publish(page)
  await open(page, `/pages/redact/article/releaseWechat?type=wechat&uuid=${uuid}`)
  await field(page, '分享').fill('拆墙第二天')
  await press(page, '下一步', '存草稿')
  await isAt(page, 'homePage/index')
  await draftCount(page, 1)
  await press(page, '灵感', '旧房变新家')
  await expect(top(page).getByText(/拆墙第/)).toHaveText('拆墙第一天')
  await open(page, '/pages/redact/draft')
  await top(page).getByText('拆墙第二天').tap()
  await expect(field(page, '分享')).toHaveValue('拆墙第二天')
  await press(page, '下一步')
  expect(await publish(page)).toBe(uuid)
  await draftCount(page, 0)
  await press(page, '灵感', '旧房变新家')
  await expect(top(page).getByText(/拆墙第/)).toHaveText('拆墙第二天')
  await top(page).getByText('拆墙第二天').tap()
  await expect(top(page).locator('article .text')).toHaveText('拆墙第二天')
})

test('an answer shows the real title of its question, whatever the link contains', async ({ page }) => {
  const { uuid, title } = items.find(
    (item) => item.news_type === newsType.question && isPublished(item) && !item.anonymous,
  )!
  const forged = '明天去哪里玩？'
  const data = encodeURIComponent(JSON.stringify({ data: { uuid, title: forged } }))
  await start(page, 'reader', `/pages/redact/article/releaseWechat?type=QA&uuidQ=${uuid}&title=${forged}`)
  for (const next of [`/pages/topic/discuss?data=${data}`, undefined]) {
    await expect(top(page).getByRole('heading', { name: title })).toBeVisible()
    await expect(top(page).getByText(forged)).toHaveCount(0)
    if (next) await open(page, next)
  }
})

test('an edit keeps changes that the author has made on another phone', async ({ page }) => {
  const { id, uuid } = items.find((item) => item.by === 1001 && item.news_type === newsType.micro && isPublished(item))!
  const call = (path: string, body?: object) =>
    page.evaluate(
      async ([to, sent]) => {
        const { token } = JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string }
        const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
        return (await fetch(to, { headers, method: sent ? 'POST' : 'GET', body: sent && JSON.stringify(sent) })).json()
      },
      [`/app/v2${path}`, body] as const,
    )
  await start(page, 'reader', `/pages/redact/article/releaseWechat?type=wechat&uuid=${uuid}`)
  await field(page, '分享').fill('只改了字')
  await chooseOptions(page, '二创')
  await call('/communal/news/paid', { news_lists_id: id, charge_price: 5 })
  await publish(page)
  expect(await call(`/news/${uuid}`)).toMatchObject({ charge_price: 5, detail: { contnet: '只改了字' } })
})

test('of two simultaneous edits of a text the later one wins', async ({ page }) => {
  const { uuid } = items.find((item) => item.by === 1001 && item.news_type === newsType.micro && isPublished(item))!
  await start(page, 'reader', '/pages/home/homePage/index')
  const edit = async (text: string) => {
    await open(page, `/pages/redact/article/releaseWechat?type=wechat&uuid=${uuid}`)
    await field(page, '分享').fill(text)
    await chooseOptions(page, '二创')
    await press(page, '发布')
  }
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  const first = page.waitForRequest(/\/edit$/)
  await page.route(/\/edit$/, (route) => released.then(() => route.continue()), { times: 1 })
  await edit('第一次改')
  await first
  await open(page, '/pages/home/homePage/index')
  await isAt(page, 'homePage/index')
  await edit('第二次改')
  release()
  await isAt(page, 'article/success')
  await open(page, `/pages/home/informationDetails/index?uuid=${uuid}`)
  await expect(top(page).locator('article .text')).toHaveText('第二次改')
})

test('changes to a draft are restored after another phone has saved it, and overwrite nothing without a question', async ({
  page,
  anotherPhone,
}) => {
  const draft = '看了二十一套房之后'
  const openDraft = async (on: Page) => {
    await top(on).getByText(draft).tap()
    await expect(body(on)).toContainText('写到一半')
    await body(on).tap()
    await on.keyboard.press('Control+End')
  }
  await start(page, 'reader', '/pages/redact/draft')
  await openDraft(page)
  await page.keyboard.insertText(`这里加的。${LONG}`)
  const other = await start(await anotherPhone(), 'reader', '/pages/redact/draft')
  await openDraft(other)
  await other.keyboard.insertText(`那边加的。${LONG}`)
  await press(other, '下一步')
  await finish(other, 'saved')
  await page.reload()
  await answer(page, '继续写')
  await expect(body(page)).toContainText('这里加的')
  await press(page, '下一步')
  await finish(page, 'saved')
  await open(page, '/pages/redact/draft')
  await expect(top(page).getByText(draft)).toHaveCount(2)
})

test('changes to a draft are kept after another phone has deleted it', async ({ page, anotherPhone }) => {
  await start(page, 'reader', '/pages/redact/draft')
  await top(page).getByText('看了二十一套房之后').tap()
  await body(page).tap()
  await page.keyboard.insertText(`这里加的。${LONG}`)
  const other = await start(await anotherPhone(), 'reader', '/pages/redact/draft')
  await expect(top(other).locator('.draft').first()).toBeVisible()
  await press(other, '管理', '全选', '删除')
  await expect(top(other).locator('.draft')).toHaveCount(0)
  await page.reload()
  await expect(body(page)).toContainText('这里加的')
  await press(page, '下一步')
  await finish(page, 'saved')
  await draftCount(page, 1)
})

test('an article keeps what is typed on a translated page', async ({ page }) => {
  await start(page, 'reader', MENU)
  await press(page, '文章')
  await body(page).tap()
  await translate(page)
  for (const word of ['看房', '笔记']) await page.keyboard.insertText(word)
  await expect(body(page)).toHaveText('看房笔记')
})

test('the price of a paid video stays chosen after a look at the collections', async ({ page }) => {
  let charge_price = 0
  await page.route(/my_news/, async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    for (const work of answer.data.data)
      Object.assign(work, { newsType: feedType.video, news_type: newsType.video, video_time: 90, charge_price })
    await route.fulfill({ response, json: answer })
  })
  await page.route('**/communal/news/paid', (route) => {
    charge_price = route.request().postDataJSON().charge_price
    return route.fulfill({ json: { message: 'success' } })
  })
  await start(page, 'reader', '/pages/mi/common/createCore')
  const open = (entry: string) => press(page, /^更多 /, entry)
  await open('付费设置')
  await page.getByRole('option', { name: '8', exact: true }).dispatchEvent('click')
  await button(page.locator('.van-picker'), '确认').click()
  await said(page, '设置成功')
  await open('加入合集')
  await button(page.locator('.van-picker'), '取消').click()
  await open('付费设置')
  await expect(page.getByRole('option', { selected: true })).toHaveText('8')
})
