/** No text, video or draft is lost or published twice, even if its author leaves the page or loses the connection while
 *  it is being sent. */
import type { Page, Route } from '@playwright/test'
import { expect, goBack, open, test, top } from './app'
import { idOf, post } from './circle'
import { projectNamed } from './entry'
import {
  button,
  chooseFiles,
  chooseFromAlbum,
  chooseOptions,
  field,
  hold,
  isAt,
  labelled,
  press,
  said,
  settled,
  start,
  tap,
  unanswered,
} from './taps'

async function ownWorks(page: Page, text: string | RegExp) {
  await open(page, '/pages/mi/common/createCore')
  return top(page).getByText(text)
}

async function openDrafts(page: Page) {
  await open(page, '/pages/redact/draft')
  await isAt(page, 'redact/draft')
}

/** Publishes a micro-post, and goes back to the editor before the answer comes. */
async function leaveWhilePublished(page: Page, text: string, refusal?: Parameters<typeof hold>[2]) {
  await field(page, '分享，让思想更有价值').fill(text)
  await chooseOptions(page, '二创')
  const creation = await hold(page, /\/news\/create/, refusal)
  await press(page, '发布')
  await expect.poll(() => creation.count).toBe(1)
  await page.goBack()
  await isAt(page, 'releaseWechat')
  return creation
}

test('a post whose answer is late doesn’t affect the next text', async ({ page }) => {
  await start(page, 'reader')
  await open(page, '/pages/redact/article/releaseWechat?type=wechat')
  await isAt(page, 'releaseWechat')
  await field(page, '分享，让思想更有价值').fill('第一条')
  await chooseOptions(page, '二创')
  const creation = await hold(page, /\/news\/create/)
  await press(page, '发布')
  await said(page, '正在发布中...')
  for (const below of ['releaseWechat', 'homePage/index']) {
    await page.waitForTimeout(250)
    await page.goBack()
    await isAt(page, below)
  }
  await open(page, '/pages/redact/article/releaseWechat?type=wechat')
  await isAt(page, 'releaseWechat')
  await field(page, '分享，让思想更有价值').fill('第二条')
  creation.release()
  await settled(page)
  await expect(field(page, '分享，让思想更有价值')).toHaveValue('第二条')
})

test('after a visit to another page the editor continues, if its video or text has been stored meanwhile', async ({
  page,
}) => {
  await start(page, 'reader')
  const lookElsewhere = async (call: RegExp, send: () => Promise<unknown>, next: string) => {
    const sending = await hold(page, call)
    await send()
    await expect.poll(() => sending.count).toBeGreaterThan(0)
    await open(page, '/pages/mi/homePage/setUp')
    await isAt(page, 'homePage/setUp')
    sending.release()
    await settled(page)
    await isAt(page, 'homePage/setUp')
    await goBack(page)
    await isAt(page, next)
  }
  await open(page, '/pages/redact/send')
  const chooseFilm = () => chooseFromAlbum(button(page, '视频'), 'server/samples/files/clip-home.mp4')
  await lookElsewhere(/_platform\/oss/, chooseFilm, 'articleVideo')

  await open(page, '/pages/redact/article/releaseWechat?type=wechat')
  await isAt(page, 'releaseWechat')
  await field(page, '分享，让思想更有价值').fill('发布时有人来消息')
  await chooseOptions(page, '二创')
  await lookElsewhere(/\/news\/create/, () => press(page, '发布'), 'article/success')
})

test('a published post can’t be sent again while the next page is loading', async ({ page }) => {
  await start(page, 'reader', '/pages/circle/cirHome')
  await top(page).getByRole('radio').first().tap()
  await press(page, '下一步')
  await isAt(page, 'edit/editCon')
  await top(page).locator('textarea').fill('只发一次')
  await chooseOptions(page, '二创')
  const code = await hold(page, /\/assets\/info/)
  const creations = await hold(page, /article-create/)
  creations.release()
  const publish = (await button(page, '发布').boundingBox())!
  await press(page, '发布')
  await expect.poll(() => code.count).toBeGreaterThan(0)
  await page.touchscreen.tap(publish.x + publish.width / 2, publish.y + publish.height / 2)
  await page.keyboard.press('Enter')
  code.release()
  await isAt(page, 'circle/info')
  expect(creations.count).toBe(1)
})

test('a correction whose answer is late isn’t restored as unsent', async ({ page }) => {
  await start(page, 'reader')
  const form = `/pages/house/operation/report?id=${projectNamed('澜悦湾').id}&type=3`
  const words = top(page).locator('textarea')
  await open(page, form)
  await tap(page, '开盘时间错误')
  await words.fill('开盘时间写的是九月，售楼处说要等到明年春天，请核实以后更正，谢谢。')
  const sending = await hold(page, /new\/project\/\d+\/report/)
  await press(page, '提交')
  await expect.poll(() => sending.count).toBe(1)
  await goBack(page)
  await isAt(page, 'homePage/index')
  sending.release()
  await settled(page)
  await open(page, form)
  await expect(words).toHaveValue('')
})

test('choosing another kind instead of the real-name check publishes the post', async ({ page }) => {
  await start(page, 'young', '/pages/redact/article/releaseWechat?type=wechat')
  await field(page, '分享，让思想更有价值').fill('楼下的银杏黄了，落了一地')
  await chooseOptions(page, '原创')
  const creation = await hold(page, /\/news\/create/)
  await press(page, '发布')
  await top(page).getByRole('radio', { name: '二创' }).tap()
  await press(page, '发布')
  await expect.poll(() => creation.count).toBe(1)
  await settled(page)
  await isAt(page, 'articleSave')
  creation.release()
  await isAt(page, 'article/success')
})

test('going back to a text while it is being published publishes it once', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/article/releaseWechat?type=wechat')
  const creation = await leaveWhilePublished(page, '只发一次')
  await field(page, '分享，让思想更有价值').fill('只发一次，改过')
  await press(page, '下一步', '发布')
  creation.release()
  await isAt(page, 'article/success')
  await expect(await ownWorks(page, '只发一次')).toHaveText(['只发一次，改过'])
})

test('a text that is refused after its author has left is restored', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/send')
  await press(page, '微文')
  const text = field(page, '分享，让思想更有价值')
  const refusal = { status: 500, json: { message: '服务器繁忙' } }
  const creation = await leaveWhilePublished(page, '发出去就走了，'.repeat(10), refusal)
  await page.goBack()
  await isAt(page, 'redact/send')
  creation.release()
  await said(page, '服务器繁忙')
  await press(page, '微文')
  await expect(text).toHaveValue('发出去就走了，'.repeat(10))
})

test('a text that is saved as a draft while it is being published stays one item', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/send')
  await press(page, '微文')
  const creation = await leaveWhilePublished(page, '发了又存')
  await press(page, '下一步', '存草稿')
  creation.release()
  await isAt(page, 'homePage/index')
  await openDrafts(page)
  await top(page).getByRole('link', { name: '发了又存' }).tap()
  await expect(field(page, '分享，让思想更有价值')).toHaveValue('发了又存')
  await press(page, '下一步', '发布')
  await isAt(page, 'article/success')
  await expect(await ownWorks(page, '发了又存')).toHaveCount(1)
})

test('a draft whose publishing got no answer stays one item after it is saved again', async ({ page }) => {
  const inVain = async (step: string) => {
    await press(page, step)
    await said(page, /网络连接失败/)
  }
  async function publishTwice(placeholder: string, title: string, ...options: string[]) {
    const openDraft = async () => {
      await isAt(page, 'homePage/index')
      await openDrafts(page)
      await top(page).getByRole('link', { name: title }).tap()
      await expect(field(page, placeholder)).toHaveValue(title)
      await press(page, ...options)
    }
    await press(page, '存草稿')
    await openDraft()
    await unanswered(page, /\/news\/create$/, () => inVain('发布'))
    await press(page, '存草稿')
    await openDraft()
    await press(page, '发布')
    await isAt(page, 'article/success')
    await expect(await ownWorks(page, title)).toHaveCount(1)
  }
  await start(page, 'reader', '/pages/redact/article/releaseWechat?type=wechat')
  await field(page, '分享').fill('存了又发')
  await chooseOptions(page, '二创')
  await publishTwice('分享', '存了又发', '下一步')

  await open(page, '/pages/redact/send')
  await chooseFromAlbum(button(page, '视频'), 'server/samples/files/clip-city.mp4')
  await field(page, '添加标题').fill('拍了又发')
  await top(page).getByRole('radio', { name: '二创' }).tap()
  await publishTwice('添加标题', '拍了又发')
})

test('a text whose answer was lost isn’t restored in the next text, whether saved or published', async ({ page }) => {
  const drafts = async () => {
    await openDrafts(page)
    await expect(top(page).locator('.draft').first()).toBeVisible()
    return top(page).getByText('只存一次')
  }
  await start(page, 'reader', '/pages/redact/article/releaseWechat?type=wechat')
  const text = field(page, '分享，让思想更有价值')
  const write = async (words: string) => {
    await open(page, '/pages/redact/article/releaseWechat?type=wechat')
    await isAt(page, 'releaseWechat')
    await text.fill(words)
  }
  await text.fill('只存一次')
  await chooseOptions(page, '二创')
  const lose = (step: string, arrives?: boolean) =>
    unanswered(
      page,
      /\/news\/create$/,
      async () => {
        await expect(page.getByText('网络连接失败').filter({ visible: true })).toHaveCount(0)
        await press(page, step)
        await said(page, /网络连接失败/)
      },
      arrives,
    )
  await lose('存草稿')
  await page.goBack()
  await isAt(page, 'releaseWechat')
  await text.fill('只存一次，改过')
  await press(page, '下一步', '存草稿')
  await isAt(page, 'homePage/index')
  await expect(await drafts()).toHaveText(['只存一次，改过'])
  await tap(page, '只存一次，改过')
  await expect(text).toHaveValue('只存一次，改过')
  await press(page, '下一步')
  await lose('存草稿')
  await press(page, '发布')
  await isAt(page, 'article/success')
  await expect(await drafts()).toHaveCount(0)

  // After a lost answer, publishing the edited text changes the same item, even from another page.
  await write('只发一次')
  await press(page, '预览')
  await lose('发布')
  await page.goBack()
  await isAt(page, 'releaseWechat')
  await text.fill('只发一次，改过再发')
  await chooseOptions(page, '二创')
  await lose('存草稿', false)
  await press(page, '发布')
  await isAt(page, 'article/success')
  await expect(await ownWorks(page, '只发一次')).toHaveText(['只发一次，改过再发'])

  // A completely different text becomes another item.
  await write('发了没有回音')
  await chooseOptions(page, '二创')
  await lose('发布')
  await page.goBack()
  await isAt(page, 'releaseWechat')
  await text.fill('说的是另一件事')
  await press(page, '下一步', '发布')
  await isAt(page, 'article/success')
  await expect(await ownWorks(page, /发了没有回音|说的是另一件事/)).toHaveCount(2)

  // If the text is saved as a draft after a lost answer, publishing that draft makes no second item.
  await write('两次没有回音')
  await chooseOptions(page, '二创')
  await lose('发布')
  await lose('存草稿')
  await press(page, '存草稿')
  await isAt(page, 'homePage/index')
  await drafts()
  await tap(page, '两次没有回音')
  await expect(text).toHaveValue('两次没有回音')
  await press(page, '下一步', '发布')
  await isAt(page, 'article/success')
  await expect(await ownWorks(page, '两次没有回音')).toHaveCount(1)
})

test('a cover that is uploaded after going back to the text is used, unless another one is chosen', async ({
  page,
}) => {
  await start(page, 'reader', '/pages/redact/article/articleEdit?id=1')
  await field(page, '请输入标题').fill('封面还在路上')
  await top(page).getByRole('textbox', { name: '正文' }).fill('看房先看通勤再看房。'.repeat(100))
  await press(page, '下一步')
  await top(page).getByRole('radio', { name: '单图' }).tap()
  const choose = (picture: string) => chooseFromAlbum(button(page, '添加封面'), `server/samples/files/${picture}.jpg`)
  const cover = top(page).getByRole('button', { name: '封面', exact: true })
  async function chooseAndLeave() {
    const upload = new Promise<Route>((resolve) => void page.route('**/_platform/oss/**', resolve, { times: 1 }))
    await choose('clip-city')
    const route = await upload
    await page.goBack()
    await press(page, '下一步')
    await isAt(page, 'articleSave')
    return route
  }
  await (await chooseAndLeave()).continue()
  await expect(cover).toBeVisible()
  await press(page, '删除图片')
  const first = await chooseAndLeave()
  await choose('clip-home')
  const later = (await cover.locator('img').getAttribute('src'))!
  await first.continue()
  await settled(page)
  await expect(cover.locator('img')).toHaveAttribute('src', later)
  const sent = page.waitForRequest(/\/news\/create$/)
  await press(page, '存草稿')
  expect(later).toContain((await sent).postDataJSON().cover[0])
})

test('a circle post can be extended while it is being published, also after a reload', async ({ page }) => {
  await start(page, 'reader', `/pages/circle/edit/editCon?id=${idOf('我们上车了')}`)
  const words = top(page).locator('textarea')
  await words.fill('圈里也只发一次')
  await press(page, '下一步')
  await tap(page, '二创', '分类', '二手房', '保存')
  const posting = await hold(page, /article-create/)
  await press(page, '发布')
  await expect.poll(() => posting.count).toBe(1)
  await page.goBack()
  await isAt(page, 'edit/editCon')
  posting.release()
  await settled(page)
  await words.fill('圈里改过')
  await page.reload()
  await expect(words).toHaveValue('圈里改过')
  await press(page, '下一步')
  await expect(top(page).getByRole('radio', { name: '二创' })).toBeChecked()
  await press(page, '发布')
  await expect(post(page, '圈里改过')).toHaveCount(1)
  await expect(post(page, '圈里也只发一次')).toHaveCount(0)
})

test('a post whose circle is changed while it is being published appears in both circles', async ({ page }) => {
  await start(page, 'reader', '/pages/circle/edit/editCon')
  await top(page).locator('textarea').fill('两个圈子都看看')
  await press(page, '下一步')
  await tap(page, '我们上车了')
  await press(page, '下一步')
  await tap(page, '二创', '分类', '二手房', '保存')
  const posting = await hold(page, /article-create/)
  await press(page, '发布')
  await expect.poll(() => posting.count).toBe(1)
  await page.goBack()
  await isAt(page, 'cirHome')
  await tap(page, '租客互助站')
  await press(page, '下一步', '发布')
  posting.release()
  await isAt(page, 'circle/info')
  await expect(post(page, '两个圈子都看看')).toHaveCount(1)
  await open(page, `/pages/circle/info?id=${idOf('我们上车了')}`)
  await expect(top(page).getByRole('heading', { name: '我们上车了' })).toBeVisible()
  await expect(post(page, '两个圈子都看看')).toHaveCount(1)
})

test('a circle post whose answer was lost stays one post after a change, but another text becomes another post', async ({
  page,
}) => {
  const circle = idOf('我们上车了')
  await start(page, 'reader', `/pages/circle/info?id=${circle}`)
  const words = top(page).locator('textarea')
  for (const [sent, next, left] of [
    ['圈文初稿', '圈文终稿', 0],
    ['没有回音的圈文', '说的是另一件事', 1],
  ] as const) {
    await open(page, `/pages/circle/edit/editCon?id=${circle}`)
    await isAt(page, 'edit/editCon')
    await words.fill(sent)
    await chooseOptions(page, '二创')
    await unanswered(page, /article-create/, async () => {
      await press(page, '发布')
      await said(page, /发布内容失败/)
    })
    await page.goBack()
    await isAt(page, 'edit/editCon')
    await words.fill(next)
    await press(page, '下一步', '发布')
    await expect(post(page, next)).toHaveCount(1)
    await expect(post(page, sent)).toHaveCount(left)
  }
})

test('of two simultaneous edits the later one wins', async ({ page }) => {
  const circle = idOf('我们上车了')
  await start(page, 'reader', `/pages/circle/edit/editCon?id=${circle}`)
  const words = top(page).locator('textarea')
  await words.fill('初稿')
  await chooseOptions(page, '二创')
  await press(page, '发布')
  const edits = await hold(page, /article-update/)
  for (const [before, text] of [
    ['初稿', '第一次改'],
    ['第一次改', '第二次改'],
  ] as const) {
    await post(page, '初稿').getByLabel('更多').click()
    await tap(page, '修改')
    // Continues with the text that is still being sent.
    await expect(words).toHaveValue(before)
    await words.fill(text)
    await press(page, '下一步', '发布')
    await expect.poll(() => edits.count).toBe(1)
    if (text === '第二次改') break
    for (const below of ['edit/editCon', 'circle/info']) {
      await page.goBack()
      await isAt(page, below)
    }
  }
  edits.release()
  await expect(post(page, '第二次改')).toHaveCount(1)
})

test('a text is published even if its author leaves and the app is closed', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/article/releaseWechat?type=wechat')
  const creation = await leaveWhilePublished(page, '刚发出就走了')
  await page.goBack()
  await isAt(page, 'homePage/index')
  await page.reload()
  creation.release()
  await settled(page)
  await page.goto('/#/pages/mi/common/createCore')
  await expect(top(page).getByText('刚发出就走了')).toHaveCount(1)
})

test('a text is published once, and its page continues, even if the browser has opened another site', async ({
  page,
}) => {
  await start(page, 'reader', '/pages/redact/article/releaseWechat?type=wechat')
  await field(page, '分享，让思想更有价值').fill('发出后去了别的网站')
  await chooseOptions(page, '二创')
  const unsettled = page.waitForRequest(/\/news\/create/)
  await page.route(/\/news\/create/, (route) => void route.fetch(), { times: 1 })
  await press(page, '发布')
  await unsettled
  // Browsers fire this event when they keep a page for the back button.
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true })))
  await isAt(page, 'article/success')
  await page.goto('/#/pages/mi/common/createCore')
  await expect(top(page).getByText('发出后去了别的网站')).toHaveCount(1)
})

test('a text that is too long to be sent in the background is restored after a reload', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/article/articleEdit')
  await field(page, '请输入标题').fill('一篇很长的文章')
  await top(page).locator('[contenteditable]').fill('长'.repeat(30_000))
  await chooseOptions(page, '二创')
  const creation = await hold(page, /\/news\/create/)
  await press(page, '发布')
  await expect.poll(() => creation.count).toBe(1)
  await page.goBack()
  await isAt(page, 'articleEdit')
  await page.goBack()
  await isAt(page, 'homePage/index')
  await page.reload()
  creation.release()
  await settled(page)
  await open(page, '/pages/redact/article/articleEdit')
  await expect(field(page, '请输入标题')).toHaveValue('一篇很长的文章')
})

test('a draft that is opened again while it is being published stays one item', async ({ page }) => {
  const text = field(page, '分享，让思想更有价值')
  await start(page, 'reader', '/pages/redact/article/releaseWechat?type=wechat')
  await text.fill('草稿原文')
  await chooseOptions(page, '二创')
  await press(page, '存草稿')
  await isAt(page, 'homePage/index')
  await open(page, '/pages/redact/draft')
  const creation = await hold(page, /\/news\/create/)
  for (const [before, now] of [
    ['草稿原文', '草稿改过'],
    ['草稿改过', '草稿又改过'],
  ] as const) {
    await isAt(page, 'redact/draft')
    await top(page).getByRole('link', { name: '草稿原文' }).tap()
    await expect(text).toHaveValue(before)
    await text.fill(now)
    await press(page, '下一步', '发布')
    await expect.poll(() => creation.count).toBe(1)
    for (const below of ['releaseWechat', 'redact/draft']) {
      await page.goBack()
      await isAt(page, below)
    }
  }
  creation.release()
  await settled(page)
  await expect(await ownWorks(page, /草稿.*改过/)).toHaveText(['草稿又改过'])
})

test('files that are still uploading when the author goes back are kept with the text', async ({ page }) => {
  await start(page, 'reader', '/pages/redact/send')
  const files = 'server/samples/files'
  const reopened = async (kind: string, send: () => Promise<unknown>) => {
    const upload = await hold(page, /\/_platform\/oss\/|\/file\/upload$/)
    await send()
    await expect.poll(() => upload.count).toBe(1)
    await button(page, '关闭').click()
    upload.release()
    await isAt(page, 'redact/send')
    await settled(page)
    await isAt(page, 'redact/send')
    await press(page, kind)
  }
  const text = '看房先看通勤再看房。'
  await press(page, '微文')
  await field(page, '分享').fill(text)
  await reopened('微文', () => chooseFromAlbum(button(page, '图片'), `${files}/clip-city.jpg`))
  await expect(field(page, '分享')).toHaveValue(text)
  await expect(top(page).locator('.tile img')).toHaveCount(1)

  // The user can also go back while the options page waits for the files.
  await open(page, '/pages/redact/send')
  await press(page, '文章')
  const body = top(page).getByRole('textbox', { name: '正文' })
  await body.fill(text)
  await press(page, '更多')
  await reopened('文章', async () => {
    await chooseFiles(button(page, '附件'), `${files}/看房检查表四十项.pdf`)
    await press(page, '下一步')
  })
  await expect(body).toHaveText(text)
  await expect(top(page).getByText('看房检查表四十项.pdf')).toBeVisible()
})

test('a failed upload keeps the page open although the author has chosen to go back', async ({ page }) => {
  await start(page, 'reader', '/pages/mi/homePage/userFeedback')
  await labelled(page, '内容描述').fill('地图打不开')
  const upload = new Promise<Route>((resolve) => void page.route('**/_platform/oss/**', resolve, { times: 1 }))
  await chooseFromAlbum(button(page, '上传截图'), 'server/samples/files/clip-city.jpg')
  const sent = await upload
  await goBack(page)
  await sent.abort()
  await said(page, '上传失败')
  await isAt(page, 'userFeedback')
  await press(page, '提交')
  await said(page, '有文件上传失败，请重试或删除')
})
