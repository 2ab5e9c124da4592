import type { Locator, Page, Route } from '@playwright/test'
import { ago } from '../server/data/seed'
import { expect, logIn, open, test, top, type Account } from './app'
import { idOf, post } from './circle'
import { answer, ask, backTo, chooseFromAlbum, isAt, labelled, refused, said, start, turn } from './taps'
import { drag } from './videoFeed'

const FILES = 'server/samples/files'
const PAPER = '看房检查表四十项.pdf'
const [OWN, COURSE] = [idOf('我们上车了'), idOf('带看实战课')]

const shown = (page: Page, text: string | RegExp) =>
  top(page).getByText(text, { exact: true }).filter({ visible: true })
const textArea = (page: Page) => top(page).locator('textarea').filter({ visible: true })
const toggle = (page: Page, name: string) => top(page).getByRole('switch', { name })

/** Takes the last match, since a sheet comes after its page in the document. */
async function tap(page: Page, ...texts: string[]) {
  for (const text of texts) await shown(page, text).or(labelled(page, text)).filter({ visible: true }).last().click()
}
const enter = (page: Page, account: Account, path: string) => start(page, account, `/pages/circle/${path}`)
async function choose(page: Page, row: string, option: string) {
  await tap(page, row)
  await turn(page, option)
}
async function flip(page: Page, name: string) {
  await Promise.all([page.waitForResponse(/config-detail/), toggle(page, name).click()])
}
async function attach(page: Page, tool: '图片' | '附件', ...names: string[]) {
  const chooser = page.waitForEvent('filechooser')
  await tap(page, tool)
  if (tool === '图片') await page.getByText('从相册选择').click()
  await (await chooser).setFiles(names.map((name) => `${FILES}/${name}`))
}
async function chooseOptions(page: Page, kind = '二创') {
  await tap(page, kind, '分类', '二手房', '保存')
  await expect(shown(page, '保存')).toBeHidden()
}
async function writeAndPublish(page: Page, text: string) {
  await textArea(page).fill(text)
  await tap(page, '下一步')
  await chooseOptions(page)
  await tap(page, '发布')
}
async function saveText(page: Page, text: string) {
  await textArea(page).or(top(page).getByPlaceholder('输入名称')).fill(text)
  await tap(page, '保存')
  await expect(shown(page, '保存')).toBeHidden()
}

const rows = (page: Page) => top(page).locator('ul.ready li')
async function middleOf(row: Locator): Promise<[number, number]> {
  await row.locator('.handle').hover()
  const { x, y, width, height } = (await row.locator('.handle').boundingBox())!
  return [x + width / 2, y + height / 2]
}
async function dragToTop(page: Page, title: string, by: 'finger' | 'mouse') {
  const [x, first] = await middleOf(rows(page).first())
  const from = await middleOf(rows(page).filter({ hasText: title }))
  if (by === 'finger') return drag(page, from, [x, first - 15], 600)
  await page.mouse.down()
  await page.mouse.move(x, first - 15, { steps: 8 })
  await expect(rows(page).first()).toContainText(title)
  await page.mouse.up()
}

test('a post from the home page appears in its circle and column, and its editor closes', async ({
  page,
  anotherPhone,
}) => {
  await logIn(page, 'agent')
  await page.goto('/#/pages/home/homePage/index')
  await top(page).getByRole('button', { name: '发 布' }).click()
  await page.getByText('发圈文').click()
  await textArea(page).fill('周末看了两套')
  await attach(page, '图片', 'clip-city.jpg', 'clip-home.jpg')
  await said(page, '上传图片成功')
  await expect(top(page).getByRole('button', { name: '附件' })).toBeDisabled()
  await tap(page, '下一步')
  await isAt(page, 'cirHome')
  await backTo(page, 'editCon')
  await expect(textArea(page)).toHaveValue('周末看了两套')
  await tap(page, '下一步', '我们上车了', '下一步')
  await chooseOptions(page, '原创')
  await choose(page, '专栏', '看房笔记')
  // The phone closes the app in the background.
  await page.reload()
  await refused(page, '/circles/article-create', () => tap(page, '发布'), '上传成功')
  await tap(page, '发布')
  await expect(post(page, '周末看了两套').locator('.few img')).toHaveCount(2)
  await backTo(page, 'homePage/index')

  const reader = await enter(await anotherPhone(), 'reader', `specialSet?id=${OWN}`)
  await tap(reader, '看房笔记')
  await expect(top(reader).getByText('周末看了两套')).toBeVisible()
})

test('a post is published even if its only column was deleted while it was being written', async ({
  page,
  anotherPhone,
}) => {
  await enter(page, 'agent', `edit/editCon?id=${OWN}`)
  await textArea(page).fill('样板层值得一看')
  await tap(page, '下一步')
  await chooseOptions(page)
  await choose(page, '专栏', '看房笔记')

  const owner = await enter(await anotherPhone(), 'reader', `setUp/special?id=${OWN}`)
  await tap(owner, '删除')
  await answer(owner)
  await expect(rows(owner)).toHaveCount(0)

  await tap(page, '发布')
  await said(page, /该专栏不存在/)
  await tap(page, '专栏')
  await answer(page)
  await tap(page, '发布')
  await expect(post(page, '样板层值得一看')).toBeVisible()
})

test('an edited post keeps its label, file and options', async ({ page }) => {
  await enter(page, 'agent', `info?id=${OWN}`)
  await tap(page, '发表')
  await attach(page, '附件', PAPER)
  await tap(page, '标签', '添加标签')
  await expect(top(page).getByPlaceholder('添加标签')).toBeFocused()
  await page.keyboard.insertText('验房')
  await tap(page, '添加「验房」标签')
  await isAt(page, 'editCon')
  await writeAndPublish(page, '附上检查表')
  await post(page, '附上检查表').getByLabel('更多').click()
  await expect(page.locator('[data-route="pages/circle/info"]')).toHaveCount(1)
  await tap(page, '修改')
  await expect(textArea(page)).toHaveValue('附上检查表')
  await textArea(page).fill('附上新的检查表')
  await tap(page, '下一步')
  await expect(top(page).getByRole('radio', { name: '二创' })).toBeChecked()
  await expect(shown(page, '二手房')).toBeVisible()
  await choose(page, '标注', '往日旧事')
  await tap(page, '高级设置', '添加位置')
  await page.getByRole('button', { name: '确定', exact: true }).last().tap()
  await isAt(page, 'articleSave')
  await refused(page, '/circles/article-update', () => tap(page, '发布'), '修改成功')
  await tap(page, '发布')
  await post(page, '附上新的检查表').getByText('#验房#').click()
  await isAt(page, 'labelArt/index')
  await tap(page, '附上新的检查表')
  await isAt(page, 'circle/details')
  const [, id] = /id=(\d+)/.exec(page.url())!
  const { lng, lat, ...stored } = (await ask(page, `/circles/article-detail?circles_article_id=${id}`)).data
  expect(stored).toMatchObject({ is_original: 2, remark: '往日旧事', address_name: expect.stringMatching(/./) })
  expect(Number(lng)).toBeGreaterThan(Number(lat))
  await tap(page, PAPER)
  await expect(page.locator('canvas').first()).toBeVisible()
})

test('homework is set and submitted, and a member clocks in', async ({ page, anotherPhone }) => {
  await enter(page, 'reader', `info?id=${OWN}`)
  await top(page).locator('.strip', { hasText: '写作业' }).click()
  await tap(page, '布置作业题目')
  await textArea(page).fill('算一算月供')
  await tap(page, '发布')
  await said(page, '上传成功')
  // The phone closes the app before the editor has closed.
  await page.reload()
  await expect(top(page).locator('textarea, .homework').first()).toBeVisible()
  await expect(top(page).locator('.count')).toBeHidden()
  await open(page, `/pages/circle/setUp/open?id=${OWN}`)
  await expect(top(page).locator('.homework', { hasText: '算一算月供' })).toBeVisible()

  const agent = await enter(await anotherPhone(), 'agent', `info?id=${OWN}`)
  await tap(agent, '发表')
  await isAt(agent, 'editCon')
  await tap(agent, '作业')
  await top(agent).locator('.homework', { hasText: '算一算月供' }).getByText('写作业').click()
  await expect(top(agent).locator('h1')).toHaveText('写作业')
  await writeAndPublish(agent, '每月六千二')
  await isAt(agent, 'circle/info')
  await tap(agent, '发表')
  await isAt(agent, 'editCon')
  await tap(agent, '打卡', '去打卡')
  await expect(shown(agent, '选择打卡挑战')).toBeHidden()
  await writeAndPublish(agent, '今天看了一套')
  await isAt(agent, 'circle/info')
  await tap(agent, '发表')
  await isAt(agent, 'editCon')
  await tap(agent, '打卡')
  await expect(shown(agent, '今日已打卡')).toBeVisible()

  await top(page).getByText('算一算月供').click()
  await top(page).getByText('查看作业').click()
  await expect(post(page, '每月六千二')).toBeVisible()
})

test('the owner’s settings restrict a member, and a refused text is kept', async ({ page, anotherPhone }) => {
  await enter(page, 'reader', `more?id=${OWN}`)
  const notices = toggle(page, '动态和系统通知')
  await expect(notices).toBeChecked()
  await refused(page, '/circles/is-dynamic', () => notices.click(), '修改成功')
  await expect(notices).toBeChecked()
  await notices.click()
  await said(page, '修改成功')
  await expect(notices).not.toBeChecked()
  await tap(page, '圈子管理')
  await expect(toggle(page, '允许分享主题')).toBeChecked()
  await flip(page, '允许分享主题')
  await tap(page, '设置内容保护权限')
  await expect(toggle(page, '开启水印')).toBeVisible()
  await flip(page, '开启水印')
  await backTo(page, 'manageList')
  await tap(page, '设置发布权限')
  await choose(page, '发布主题权限', '圈主和合伙人')
  await said(page, '修改成功')
  await Promise.all([page.waitForResponse(/config-detail/), choose(page, '发布评论权限', '圈主、合伙人、嘉宾')])

  await flip(page, '允许匿名提问')
  await Promise.all([page.waitForResponse(/config-detail/), choose(page, '成员每人每月免费提问次数', '8')])

  const agent = await enter(await anotherPhone(), 'agent', `info?id=${OWN}`)
  await expect(top(agent).locator('.circle-page')).toHaveCSS('background-image', /data:image/)
  await post(agent, '谈价那天').getByLabel('分享').click()
  await tap(agent, '微信')
  await said(agent, '圈主当前设置无法分享内容')
  await tap(agent, '发表')
  await said(agent, '当前圈子仅限指定成员发布')
  await post(agent, '谈价那天').getByLabel('评论').click()
  await said(agent, '当前圈子仅限指定成员评论')
  const readsCircle = () => agent.waitForResponse(/circles\/detail/)
  await Promise.all([readsCircle(), open(agent, `/pages/circle/edit/editCon?id=${OWN}`)])
  await isAt(agent, 'circle/info')
  // The circle of this text is chosen afterwards.
  await open(agent, '/pages/circle/edit/editCon')
  await textArea(agent).fill('我也想说一句')
  await tap(agent, '下一步', '我们上车了')
  await Promise.all([readsCircle(), tap(agent, '下一步')])
  await isAt(agent, 'cirHome')
  await backTo(agent, 'editCon')
  await expect(textArea(agent)).toHaveValue('我也想说一句')
  await open(agent, `/pages/circle/askQuestion?id=1001&circleId=${OWN}`)
  await expect(shown(agent, '本月免费提问剩余8次')).toBeVisible()
  await expect(shown(agent, '匿名')).toHaveCount(0)
  await open(agent, `/pages/circle/setUp/manageList?id=${OWN}`)
  await expect(toggle(agent, '允许分享主题')).toHaveClass(/disabled/)
  await tap(agent, '设置发布权限')
  await expect(shown(agent, '圈主和合伙人')).toBeVisible()
  await expect(top(agent).locator('.setting.tappable')).toHaveCount(0)
})

test('an applicant is accepted, gets the welcome notice and, as an administrator, sorts the menu', async ({
  page,
  anotherPhone,
}) => {
  await enter(page, 'reader', `setUp/manageList?id=${OWN}`)
  await tap(page, '成员加入方式')
  await expect(toggle(page, '成员加入需要审批')).toBeVisible()
  await flip(page, '成员加入需要审批')
  await backTo(page, 'manageList')
  await tap(page, '成员加入自动回复')
  await saveText(page, `欢迎上车！${'有问题随时在圈子里问，圈主每晚八点统一回复。'.repeat(3)}`)
  await isAt(page, 'manageList')

  const admin = await enter(await anotherPhone(), 'admin', `punch?id=${OWN}`)
  await tap(admin, '立即加入')
  await said(admin, /审批通知已发送圈主/)
  await open(page, `/pages/circle/setUp/member?id=${OWN}`)
  await tap(page, '待审批', '管理明远说房')
  await refused(page, '/circles/approve', () => tap(page, '审核通过'), '审核通过')
  await tap(page, '审核通过')
  await expect(shown(page, '这里空空如也')).toBeVisible()
  await backTo(page, 'setUp/member')
  await top(page).getByPlaceholder('搜索成员').fill('明远')
  await tap(page, '管理明远说房', '设置成管理员')
  await expect(top(page).locator('.member')).toHaveText(/明远说房\s*管理员/)

  await open(admin, '/pages/home/homePage/index')
  await admin.locator('nav').getByText('消息').click()
  await top(admin).getByText('通知').filter({ visible: true }).first().click()
  await said(admin, /欢迎上车/)
  await open(admin, `/pages/circle/more?id=${OWN}`)
  await tap(admin, '编辑资料')
  await top(admin).locator('.introduction').click()
  await saveText(admin, '一起上车')
  await expect(shown(admin, '一起上车')).toBeVisible()
  await backTo(admin, 'more')
  await tap(admin, '圈子菜单', '隐藏图片')
  await dragToTop(admin, '问答', 'finger')
  await refused(admin, '/circles/menu-sort', () => tap(admin, '保存并发布'), '保存成功')
  await tap(admin, '保存并发布')
  await isAt(admin, 'more')

  const agent = await enter(await anotherPhone(), 'agent', `info?id=${OWN}`)
  await expect(top(agent).getByRole('tab')).toHaveText(['问答', '全部', '精华', '只看圈主', '作业', '打卡', '文件'])
})

test('a request that was decided in another tab leaves the list', async ({ page, anotherPhone, anotherTab }) => {
  const applicant = await enter(await anotherPhone(), 'admin', `punch?id=${OWN}`)
  await expect(shown(applicant, '立即加入')).toBeVisible()
  await enter(page, 'reader', `setUp/memberJoinType?id=${OWN}`)
  await expect(toggle(page, '成员加入需要审批')).toBeVisible()
  await flip(page, '成员加入需要审批')
  await tap(applicant, '立即加入')
  await said(applicant, '申请已提交')
  await said(applicant, /审批通知已发送圈主/)
  const other = await anotherTab()
  for (const tab of [page, other]) {
    await tab.goto(`/#/pages/circle/circleApprove?circleId=${OWN}`)
    await tap(tab, '管理明远说房')
  }
  await tap(other, '审核通过')
  await expect(shown(other, '这里空空如也')).toBeVisible()
  await tap(page, '驳回请求')
  await said(page, '该申请已处理')
  await expect(shown(page, '这里空空如也')).toBeVisible()
})

test('settings that an owner saves in two tabs don’t undo each other', async ({ page, anotherTab }) => {
  await enter(page, 'reader', `more?id=${OWN}`)
  const other = await anotherTab()
  await other.goto(`/#/pages/circle/more?id=${OWN}`)
  const form = async (tab: Page, path: string) => {
    await open(tab, `/pages/circle/setUp/${path}?id=${OWN}`)
    await expect(top(tab).locator('.setting').first()).toBeVisible()
  }
  for (const [path, ...changes] of [
    ['memberJoinCallback', () => textArea(page).fill('新的欢迎词'), () => toggle(other, '自动通知').click()],
    ['discount', () => choose(page, '提前续费', '5折'), () => choose(other, '过期一个月内', '6折')],
    [
      'label',
      () => tap(page, '首付').then(() => textArea(page).fill('首付款')),
      () => tap(other, '首付').then(() => toggle(other, '允许成员使用').click()),
    ],
  ] as const) {
    await form(page, path)
    await form(other, path)
    for (const [at, tab] of [page, other].entries()) {
      await changes[at]!()
      await Promise.all([tab.waitForResponse(/config$|label-update/), tap(tab, '保存')])
      if (path !== 'label') await isAt(tab, 'more')
    }
  }
  await expect(top(other).locator('.setting').first()).toHaveText(/首付款\s*不允许成员使用/)
  await open(other, `/pages/circle/setUp/discount?id=${OWN}`)
  await expect(top(other).locator('.setting .value')).toHaveText(['5折', '6折', '无折扣'])
  await open(other, `/pages/circle/setUp/memberJoinCallback?id=${OWN}`)
  await expect(textArea(other)).toHaveValue('新的欢迎词')
  await expect(toggle(other, '自动通知')).not.toBeChecked()
})

test('menus that are saved in two tabs are merged, and a hidden tab is no longer selected', async ({
  page,
  anotherTab,
}) => {
  await enter(page, 'reader', `info?id=${OWN}`)
  await top(page).getByRole('tab', { name: '打卡' }).click()
  await open(page, `/pages/circle/more?id=${OWN}`)
  await tap(page, '圈子菜单')
  const other = await anotherTab()
  await other.goto(`/#/pages/circle/cicrcleMenu/cicrcleMenu?createId=${OWN}`)
  await tap(other, '隐藏图片')
  await tap(page, '隐藏打卡', '保存并发布')
  await isAt(page, 'more')
  await tap(other, '保存并发布')
  await said(other, '保存成功')
  await backTo(page, 'circle/info')
  await expect(top(page).getByRole('tab')).toHaveText(['全部', '精华', '只看圈主', '问答', '作业', '文件'])
  await expect(top(page).getByRole('tab', { selected: true })).toHaveText('全部')
})

test('the owner renews the circle’s service, and a member pays the new fee with its discount', async ({
  page,
  anotherPhone,
}) => {
  await enter(page, 'agent', `info?id=${COURSE}`)
  await tap(page, '立即续期', '我已阅读并同意')
  await refused(page, '/circles/admin-renew', () => tap(page, '确认'))
  await expect(shown(page, '续期成功')).toBeHidden()
  await tap(page, '确认')
  await said(page, '续期成功')
  await tap(page, '确认')
  await isAt(page, 'circle/info')
  await expect(shown(page, '立即续期')).toBeHidden()
  await open(page, `/pages/circle/setUp/memberJoinType?id=${COURSE}`)
  await tap(page, '固定期限 (₮ 129/年)')
  await top(page).locator('input').fill('98')
  await tap(page, '完成')
  await said(page, '不能小于99Quorvi币')
  await top(page).locator('input').fill('200')
  await refused(page, '/circles/update', () => tap(page, '完成'), '设置成功')
  await tap(page, '完成')
  await expect(shown(page, '固定期限 (₮ 200/年)')).toBeVisible()
  await tap(page, '续期折扣设置')
  await choose(page, '提前续费', '7折')
  await tap(page, '保存')
  await isAt(page, 'memberJoinType')

  const reader = await enter(await anotherPhone(), 'reader', `info?id=${COURSE}`)
  await tap(reader, '立即续费')
  await expect(top(reader).locator('.pay-sum')).toContainText('₮140')
})

test('a shared invitation makes one user a partner or a guest', async ({ page, anotherPhone }) => {
  await enter(page, 'agent', `more?id=${COURSE}`)
  await tap(page, '邀请合伙人')
  await expect(shown(page, '剩余9次邀请机会')).toBeVisible()
  const dialog = page.getByRole('dialog', { name: '模拟分享' })
  await refused(page, '/circles/invite-link', () => tap(page, '邀请合伙人'))
  await expect(dialog).toHaveCount(0)
  await tap(page, '邀请合伙人')
  const link = (await dialog.locator('.link').textContent())!
  const admin = await anotherPhone()
  await logIn(admin, 'admin')
  // Opening an invitation accepts nothing, whatever kind the link names.
  await admin.goto(link.replace(/type=\d/, 'type=3'))
  await expect(top(admin).getByRole('button', { name: '接受邀请，加入圈子' })).toBeVisible()
  await open(admin, link.split('#')[1]!)
  await refused(admin, '/circle/confirm', () => tap(admin, '接受邀请，成为合伙人'), '加入成功')
  await tap(admin, '接受邀请，成为合伙人')
  await isAt(admin, 'circle/info')
  await top(admin).getByText('去提问').click()
  await expect(top(admin).locator('article', { hasText: '明远说房' })).toContainText('合伙人')
  await page.reload()
  await expect(shown(page, '剩余8次邀请机会')).toBeVisible()
  await backTo(page, 'circle/more')
  await tap(page, '邀请嘉宾')
  await isAt(page, 'setUp/guest')
  await top(page).getByRole('button', { name: '邀请嘉宾' }).click()
  const reader = await enter(await anotherPhone(), 'reader', `info?id=${COURSE}`)
  await open(reader, (await dialog.locator('.link').textContent())!.split('#')[1]!)
  await tap(reader, '接受邀请，成为嘉宾')
  await isAt(reader, 'circle/info')
  await open(page, `/pages/circle/setUp/member?id=${COURSE}`)
  await expect(top(page).locator('.member', { hasText: '明远说房' })).toContainText('合伙人')
  await expect(top(page).locator('.member', { hasText: '一舟同学' })).toContainText('嘉宾')
})

test('a member sees new columns, labels and cards', async ({ page, anotherPhone }) => {
  await enter(page, 'reader', `more?id=${OWN}`)
  await tap(page, '圈子专栏')
  for (const title of ['预算', '装修']) {
    await top(page).getByRole('button', { name: '新建专栏' }).click()
    await saveText(page, title)
  }
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /circles/column-sort' })
  await Promise.all([page.waitForResponse(/column-sort/), dragToTop(page, '预算', 'mouse')])
  await expect(rows(page)).toContainText(['看房笔记', '预算', '装修'])
  await page.setExtraHTTPHeaders({})
  await Promise.all([page.waitForResponse(/column-list/), dragToTop(page, '装修', 'mouse')])
  await rows(page).first().getByText('编辑').click()
  await saveText(page, '装修日记')
  await rows(page).last().getByText('删除').click()
  await page.locator('.platform-modal').getByRole('button', { name: '确定' }).click()
  await expect(rows(page)).toHaveText([/装修日记/, /看房笔记/])
  await backTo(page, 'more')
  await tap(page, '标签管理', '添加标签')
  await toggle(page, '允许成员使用').click()
  await saveText(page, '公告')
  await expect(shown(page, '不允许成员使用')).toBeVisible()
  await backTo(page, 'more')
  await tap(page, '圈子名片')
  await top(page).getByTitle('修改圈子名片').click()
  await saveText(page, '一舟车长')

  const agent = await enter(await anotherPhone(), 'agent', `info?id=${OWN}`)
  await expect(post(agent, '首付表格更新')).toContainText('一舟车长')
  await open(agent, `/pages/circle/specialSet?id=${OWN}`)
  await expect(top(agent).locator('.setting')).toContainText(['装修日记', '看房笔记'])
  await open(agent, `/pages/circle/edit/addTopic?id=${OWN}`)
  await expect(top(agent).locator('.setting')).toHaveText(['首付', '谈价', '入住'])
})

test('a post waits for a failed upload until that is retried', async ({ page }) => {
  await enter(page, 'reader', `info?id=${OWN}`)
  await isAt(page, 'circle/info')
  await open(page, `/pages/circle/edit/editConTwo?id=${OWN}`)
  await textArea(page).fill('照着表格看一套')
  await page.route('**/file/upload', (route) => route.abort(), { times: 1 })
  await attach(page, '附件', PAPER)
  await tap(page, '发布')
  await said(page, /有文件上传失败/)
  await tap(page, '上传失败，重试')
  await page.setExtraHTTPHeaders({ 'x-disturb': `fail /circle/${OWN}/release` })
  await tap(page, '发布')
  await said(page, '发布内容失败,请稍后再试')
  await page.setExtraHTTPHeaders({})
  await tap(page, '发布')
  await expect(post(page, '照着表格看一套')).toContainText(PAPER)
})

test('a circle’s new name shows even if its page was left before the answer', async ({ page }) => {
  await enter(page, 'reader', `more?id=${OWN}`)
  await tap(page, '编辑资料')
  await isAt(page, 'setUp/edit')
  await top(page).locator('button.name').click()
  await textArea(page).fill('晨光读书会')
  const held = new Promise<Route>((hold) => void page.route('**/circles/update', hold, { times: 1 }))
  await tap(page, '保存')
  const call = await held
  await page.goBack()
  await expect(textArea(page)).toBeHidden()
  await page.goBack()
  await isAt(page, 'circle/more')
  await tap(page, '编辑资料')
  await call.continue()
  // The page was opened again before the new name was saved. It waits for the save before it loads the circle.
  await expect(shown(page, '晨光读书会')).toBeVisible({ timeout: 7000 })
})

test('the lists of a circle’s people act on the chosen person', async ({ page }) => {
  await enter(page, 'agent', `more?id=${COURSE}`)
  await tap(page, '圈子成员')
  const member = (name: string) => top(page).locator('.member', { hasText: name })
  for (const [name, entry, done] of [
    ['罗建平', '设置成管理员', '设置成功'],
    ['吴思琪', '取消管理员', '取消成功'],
    ['曾婉婷', '移除该成员', '移除成功'],
  ] as const) {
    await tap(page, `管理${name}`)
    if (name === '罗建平') await refused(page, '/circles/user-set-admin', () => tap(page, entry), done)
    await tap(page, entry)
    if (name === '曾婉婷') await answer(page)
    await said(page, done)
    await expect(shown(page, '移除该成员')).toHaveCount(0)
  }
  await page.reload()
  await expect(member('罗建平')).toContainText('管理员')
  await expect(member('吴思琪')).not.toContainText('管理员')
  await expect(member('晚晴的家')).toBeVisible()
  await expect(member('曾婉婷')).toHaveCount(0)

  await tap(page, '未续期成员')
  await expect(top(page).locator('.member')).toHaveText([/蔡老师聊贷款.*过期时间/, /雨桐搬家日记.*过期时间/])
  await backTo(page, 'setUp/member')
  await tap(page, '待审批', '管理许知夏')
  await refused(page, '/circles/approve-delete', () => tap(page, '驳回请求'), '已驳回')
  await tap(page, '驳回请求')
  await said(page, '已驳回')
  await expect(top(page).locator('.member')).toHaveText([/李牧远/])
  await backTo(page, 'setUp/member')
  await tap(page, '黑名单', '管理彭诗涵', '解除拉黑')
  await expect(shown(page, '这里空空如也')).toBeVisible()
  await backTo(page, 'setUp/member')
  await top(page).getByPlaceholder('搜索成员').fill('彭诗涵')
  await expect(top(page).locator('.member')).toHaveText([/彭诗涵/])
  await top(page).getByPlaceholder('搜索成员').fill('许知夏')
  await expect(top(page).locator('.member')).toHaveCount(0)
})

test('outsiders see a circle’s new themes, highlight and terms, and can’t join once it is closed', async ({
  page,
  anotherPhone,
}) => {
  await enter(page, 'agent', `setUp/edit?id=${COURSE}`)
  await top(page).locator('.themes').first().click()
  await tap(page, '购房指南', '法律', '保存')
  await expect(shown(page, /^经纪人、法律/)).toBeVisible()
  await tap(page, '圈子亮点')
  await chooseFromAlbum(top(page).getByRole('button', { name: '上传图片' }), `${FILES}/clip-home.jpg`)
  await said(page, '上传图片成功')
  await tap(page, '保存提交')
  await said(page, '修改成功')
  const camp = (name: string) => top(page).locator('.person-row:not(.about)', { hasText: name })
  await tap(page, '贺佳宁')
  await textArea(page).fill('十年带看经验')
  await tap(page, '完成')
  await expect(camp('贺佳宁')).toContainText('十年带看经验')
  await expect(camp('谢俊豪')).not.toContainText('十年带看经验')

  await open(page, `/pages/circle/setUp/memberJoinType?id=${COURSE}`)
  await tap(page, '固定期限 (₮ 129/年)', '设置固定时长模式')
  await answer(page)
  await expect(shown(page, '固定时长 (₮ 129/年)')).toBeVisible()
  const admin = await enter(await anotherPhone(), 'admin', `punch?id=${COURSE}`)
  await expect(top(admin).locator('img.highlight')).not.toHaveJSProperty('naturalWidth', 0)
  await expect(top(admin)).toContainText(`至 ${ago(-365).slice(0, 10)}`)
  await flip(page, '禁止新用户加入')
  await tap(admin, '立即加入')
  await said(admin, '当前圈主已设置禁止新用户加入')
})

test('the owner changes the weekly plan, and a member’s card counts the member’s own posts', async ({ page }) => {
  await enter(page, 'agent', `more?id=${COURSE}`)
  await tap(page, '创作闹钟')
  await expect(shown(page, /\/7 条$/)).toBeVisible()
  await tap(page, '调整计划')
  await refused(page, '/circles/config', () => turn(page, '15'), '设置成功')
  await expect(shown(page, /\/7 条$/)).toBeVisible()
  await tap(page, '调整计划')
  await turn(page, '12')
  await expect(shown(page, /\/12 条$/)).toBeVisible()
  await tap(page, '关闭计划')
  await answer(page)
  await expect(shown(page, '立即开启')).toBeVisible()
  await open(page, `/pages/circle/setUp/circle?id=${COURSE}`)
  await expect(top(page).locator('.figures')).toHaveText(/7\s*条\s*发表主题/)
})
