import { clients } from '../server/data/customers'
import { people } from '../server/data/people'
import { estates } from '../server/data/projects'
import { rows } from '../server/data/rooms'
import { brokerAgency } from '../server/samples/cast'
import { pinnedItems } from '../server/samples/newsSamples'
import { expect, goBack, open, pauseTaps, test, top } from './app'
import { idOf } from './circle'
import { box, fillTiles } from './registration'
import {
  beAwayForLong,
  button,
  chooseFromAlbum,
  field,
  formRow,
  hold,
  isAt,
  labelled,
  pick,
  press,
  said,
  start,
  tap,
} from './taps'

const COOPERATIONS = '/pages/house/listing/mainList?type=2'

test('what was typed for one cooperation’s deal comes back in its form, and in no other', async ({ page }) => {
  const contract = formRow(page, '合同编号').locator('input')
  async function openDeal(at: number) {
    await open(page, COOPERATIONS)
    await button(page, '成交').nth(at).click()
    await isAt(page, 'dealForm')
  }
  await start(page, 'agent at 安居')
  await expect(top(page)).toBeVisible()
  await openDeal(0)
  await contract.fill('HT-1')
  await page.reload()
  await expect(contract).toHaveValue('HT-1')
  await openDeal(1)
  await expect(contract).toHaveValue('')
  await open(page, '/pages/home/homePage/index')
  await isAt(page, 'homePage/index')
  await openDeal(0)
  await expect(contract).toHaveValue('HT-1')
})

test('a registration outlasts a reload, without its identity and bank numbers', async ({ page }) => {
  const field = (label: string) => formRow(page, label).locator('input')
  await start(page, 'reader', '/pages/mi/registration/register')
  await field('开户银行').fill('海峡银行')
  await field('银行账号').fill('6222021001112340001')
  await field('运营负责人身份证号').fill('350203199001010018')
  await page.reload()
  await expect(field('开户银行')).toHaveValue('海峡银行')
  expect(await page.evaluate(() => JSON.stringify([sessionStorage, localStorage]))).not.toMatch(/6222021001|3502031990/)
})

test('a form’s uploaded documents are there the next time', async ({ page }) => {
  const form = '/pages/mi/registration/register'
  await start(page, 'reader')
  await open(page, form)
  await expect(button(page, '上传委托书')).toBeVisible()
  await fillTiles(page)
  await goBack(page)
  await isAt(page, 'homePage/index')
  await open(page, form)
  await expect(box(page, '公司全称')).not.toHaveValue('')
  await expect(button(page, '撤销')).toBeVisible()
  await press(page, '撤销')
  await expect(box(page, '公司全称')).toHaveValue('')
})

test('going back waits for a picture that is on its way, and the second time leaves without it', async ({ page }) => {
  const form = '/pages/mi/homePage/userFeedback'
  const text = labelled(page, '内容描述')
  await page.route('**/_platform/oss/*', () => {})
  await start(page, 'reader')
  await open(page, form)
  await text.fill('地图打不开')
  await chooseFromAlbum(button(page, '上传截图'), 'server/samples/files/clip-city.jpg')
  await goBack(page)
  await said(page, '正在上传中...')
  await goBack(page)
  await isAt(page, 'homePage/index')
  await open(page, form)
  await expect(text).toHaveValue('地图打不开')
})

test('closing the article editor waits for a photo that is on its way, and keeps it', async ({ page }) => {
  const editor = '/pages/redact/article/articleEdit?id=1'
  const text = top(page).getByRole('textbox', { name: '正文' })
  const upload = await hold(page, /_platform\/oss/)
  await start(page, 'reader')
  await open(page, editor)
  await text.fill('今天看了三套房')
  await chooseFromAlbum(button(page, '图片'), 'server/samples/files/clip-city.jpg')
  await press(page, '关闭')
  await said(page, '正在上传中...')
  upload.release()
  await isAt(page, 'homePage/index')
  await open(page, editor)
  await expect(text.locator('img')).toHaveCount(1)
})

test('the input of an earlier visit can still be taken back after the first letter, and brought back', async ({
  page,
}) => {
  const form = '/pages/mi/homePage/userFeedback'
  const text = labelled(page, '内容描述')
  await start(page, 'reader')
  await open(page, form)
  await text.fill('地图打不开')
  await goBack(page)
  await isAt(page, 'homePage/index')
  await open(page, form)
  await text.fill('地图打不开，每天都这样')
  await press(page, '撤销')
  await expect(text).toHaveValue('')
  await pauseTaps(page)
  await press(page, '恢复')
  await expect(text).toHaveValue('地图打不开，每天都这样')
  await pauseTaps(page)
  await press(page, '撤销')
  await text.fill('换')
  await pauseTaps(page)
  await press(page, '恢复')
  await expect(text).toHaveValue('地图打不开，每天都这样')
  await pauseTaps(page)
  await press(page, '撤销')
  await expect(text).toHaveValue('换')
  await text.fill('换一件事')
  await goBack(page)
  await isAt(page, 'homePage/index')
  await open(page, form)
  await expect(text).toHaveValue('换一件事')
})

test('a half-written challenge is there the next time, whatever has closed it', async ({ page }) => {
  const form = '/pages/home/circle/foundChallenge?circleId=1'
  const rules = top(page).getByPlaceholder('参与本次打卡挑战有哪些规则或奖励？')
  await start(page, 'reader')
  await open(page, form)
  await rules.fill('每天写下一个小区的优点和缺点，附上一张照片。'.repeat(2))
  await press(page, '关闭')
  await isAt(page, 'homePage/index')
  await open(page, form)
  await expect(rules).toHaveValue(/优点/)
  // A page above the form can also lead to the home page.
  await rules.fill('换了一条规则')
  await open(page, '/pages/redact/draft')
  await isAt(page, 'redact/draft')
  await open(page, '/pages/home/homePage/index')
  await isAt(page, 'homePage/index')
  await open(page, form)
  await expect(rules).toHaveValue('换了一条规则')
})

test('a contract’s changes outlast a reload, and nothing else of it is stored', async ({ page }) => {
  await start(page, 'admin at 安居', '/pages/mi/homePage/contractManagement/contractManagement')
  await tap(page, '湖景高层 全明户型', '编辑')
  await page.getByLabel('成交总价').fill('368.5')
  await page.reload()
  await expect(page.getByLabel('成交总价')).toHaveValue('368.5')
  expect(await page.evaluate(() => JSON.stringify([sessionStorage, localStorage]))).not.toContain('roomInfo')
  const sent = page.waitForRequest(/contract\/update/)
  // After saving, the form loads its record again. What the user types meanwhile must stay.
  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  let reads = 0
  await page.route('**/contract/detail*', async (route) => {
    if (++reads === 2) await held
    await route.continue()
  })
  await tap(page, '提交', '确定')
  expect(Number((await sent).postDataJSON().CJZJ)).toBe(368.5)
  await press(page, '编辑')
  await page.getByLabel('成交总价').fill('369')
  const read = page.waitForResponse('**/contract/detail*')
  release()
  await read
  await page.reload()
  await expect(page.getByLabel('成交总价')).toHaveValue('369')
  await tap(page, '提交', '确定')
  await expect(button(page, '编辑')).toBeVisible()
  await page.reload()
  await expect(button(page, '编辑')).toBeVisible()
})

test('going back leaves a contract as it was, and the next visit offers the change', async ({ page }) => {
  await start(page, 'admin at 安居', '/pages/mi/homePage/contractManagement/contractManagement')
  const price = page.getByLabel('成交总价')
  await tap(page, '湖景高层 全明户型', '编辑')
  const old = await price.inputValue()
  await price.fill('368.5')
  await goBack(page)
  await isAt(page, 'contractManagement')
  await tap(page, '湖景高层 全明户型')
  await expect(button(page, '恢复')).toBeVisible()
  await press(page, '编辑')
  await expect(price).toHaveValue(old)
  await price.fill(old + '1')
  // “提交” appears where “编辑” was.
  await pauseTaps(page)
  await tap(page, '提交', '取消')
  await expect(button(page, '恢复')).toBeVisible()
  await press(page, '恢复')
  await expect(price).toHaveValue('368.5')
  await tap(page, '提交', '确定')
  await expect(button(page, '编辑')).toBeVisible()
  const reopen = async () => {
    await goBack(page)
    await tap(page, '湖景高层 全明户型')
    await expect(button(page, '编辑')).toBeVisible()
  }
  // The change is saved, so the next visit doesn't offer “恢复”. This also holds if the tab was closed in between,
  // which the reload simulates.
  await page.reload()
  await reopen()
  await expect(button(page, '恢复')).toHaveCount(0)
  await press(page, '编辑')
  await price.fill('1')
  await reopen()
  // The app also keeps an older change that was neither restored nor given up. It offers the latest change first.
  await press(page, '编辑')
  await price.fill('2')
  await reopen()
  await press(page, '放弃')
  await expect(button(page, '恢复')).toBeVisible()
  await reopen()
  await press(page, '恢复')
  await expect(price).toHaveValue('1')
  await reopen()
  await press(page, '放弃')
  await expect(button(page, '恢复')).toBeVisible()
  await page.reload()
  await reopen()
  await expect(button(page, '恢复')).toHaveCount(0)
})

test('a contract that is left while it is being saved ends the offer of an earlier change', async ({ page }) => {
  await start(page, 'admin at 安居', '/pages/mi/homePage/contractManagement/contractManagement')
  const edit = async (price: string) => {
    await tap(page, '湖景高层 全明户型', '编辑')
    await page.getByLabel('成交总价').fill(price)
  }
  await edit('301')
  await goBack(page)
  await isAt(page, 'contractManagement')
  await edit('302')
  const change = await hold(page, /contract\/update/)
  // “提交” appears where “编辑” was.
  await pauseTaps(page)
  await tap(page, '提交', '确定')
  await expect.poll(() => change.count).toBe(1)
  await goBack(page)
  await isAt(page, 'contractManagement')
  change.release()
  await expect(top(page)).toContainText('302')
  await tap(page, '湖景高层 全明户型')
  await expect(button(page, '编辑')).toBeVisible()
  await expect(button(page, '恢复')).toHaveCount(0)
})

test('the terms of a deal stay when another customer is chosen for it', async ({ page }) => {
  const agent = people[1]!.id
  const { room } = rows.find((row) => row.room && row.keeper === agent && row.status === 5)!
  const customer = clients.find(({ with_user }) => with_user === agent)!
  const deal = `/pages/house/listing/room/dealInstitutionRoom?uuid=${room!.uuid}`
  const price = formRow(page, '服务佣金').locator('input')
  await start(page, 'agent at 安居')
  await open(page, deal)
  await price.fill('30000')
  await goBack(page)
  await isAt(page, 'homePage/index')
  await open(page, `${deal}&client_id=${customer.id}`)
  await expect(price).toHaveValue('30000')
})

test('a new building outlasts a reload and going back, with its special floors', async ({ page }) => {
  const field = (label: string) => formRow(page, label).locator('input')
  const address = `/pages/mi/certification/publish/buildingType?id=${estates[0]!.id}`
  await start(page, 'admin', '/pages/mi/properties/index')
  await open(page, address)
  await field('楼栋名称').fill('5号楼')
  await press(page, '添加特殊楼层')
  await field('楼层数').fill('3')
  await page.reload()
  await expect(field('楼栋名称')).toHaveValue('5号楼')
  await press(page, '添加特殊楼层')
  await expect(field('楼层数').first()).toHaveValue('3')
  await expect(field('楼层数').last()).toHaveValue('')
  await goBack(page)
  await isAt(page, 'properties/index')
  await open(page, address)
  await expect(field('楼栋名称')).toHaveValue('5号楼')
})

test('one side of an owner’s identity card outlasts a reload', async ({ page }) => {
  await start(page, 'admin at 安居', '/pages/house/listing/basicInformation')
  await chooseFromAlbum(button(page, '上传国徽页'), 'server/samples/files/clip-home.jpg')
  await expect(button(page, '身份证反面照')).toBeVisible()
  await page.reload()
  await expect(button(page, '身份证反面照')).toBeVisible()
  await expect(button(page, '上传人像页')).toBeVisible()
})

test('the short form of a listing shows after a reload what it still holds', async ({ page }) => {
  const shown = async (label: string, text: string) => expect(formRow(page, label)).toContainText(text)
  await start(page, 'admin at 安居', '/pages/house/info/enterRoom?house=住宅&sell=出售')
  await pick(page, '楼盘', '湖滨里')
  await formRow(page, '户型').locator('.picker-row').click()
  await tap(page, 'B户型', '确定')
  await chooseFromAlbum(button(page, '人像页'), 'server/samples/files/clip-home.jpg')
  await said(page, '上传成功')
  await page.reload()
  await shown('楼盘', '湖滨里')
  await shown('户型', 'B户型')
  await expect(button(page, '更换人像页')).toBeVisible()
  await pick(page, '楼盘', '南山小筑')
  await shown('户型', '请选择户型')
})

test('a form that is reloaded before its answer has come is still filled, and makes no second record', async ({
  page,
}) => {
  const text = '五月能交房吗'
  const question = top(page).getByRole('textbox')
  await start(page, 'reader', `/pages/houseDetail/more/questions?id=${estates[0]!.id}`)
  await question.fill(text)
  const arrived = new Promise<void>((resolve) => {
    void page.route(/question\/create/, (route) => route.fetch().then(() => resolve()), { times: 1 })
  })
  await press(page, '发布')
  await arrived
  await page.reload()
  await expect(question).toHaveValue(text)
  await press(page, '发布')
  await said(page, '发布成功')
  const list = await page.request.get(`/app/v2/room/room/question/list?sale_center_id=${estates[0]!.id}`)
  expect((await list.text()).split(text)).toHaveLength(2)
})

test('a comment doesn’t lie over the page that the address bar opens, and is kept', async ({ page }) => {
  await start(page, 'reader', `/pages/home/informationDetails/index?uuid=${pinnedItems[0]!.uuid}`)
  await tap(page, '来聊聊天吧')
  const comment = page.locator('.enter textarea')
  await comment.fill('楼下有菜场吗')
  await open(page, '/pages/mi/shop/shop')
  await isAt(page, 'shop/shop')
  await expect(comment).toBeHidden()
  await page.goBack()
  await tap(page, '来聊聊天吧')
  await expect(comment).toHaveValue('楼下有菜场吗')

  // Typing while the input closes doesn't begin another comment.
  await page.getByRole('button', { name: '发送' }).click()
  while (await comment.isVisible()) await page.keyboard.type('的')
  await tap(page, '来聊聊天吧')
  await expect(comment).toHaveValue('')
})

test('a half-written comment outlasts a long absence, and then its tab', async ({ page, anotherTab }) => {
  const text = '楼下有菜场吗？孩子上学走路要多久？'
  const news = `/pages/home/informationDetails/index?uuid=${pinnedItems[0]!.uuid}`
  await start(page, 'reader', news)
  await tap(page, '来聊聊天吧')
  await page.locator('.enter textarea').fill(text)
  await beAwayForLong(page)
  await page.waitForTimeout(500)
  await expect(page.locator('.enter textarea')).toHaveValue(text)
  await page.goto('about:blank')
  const next = await anotherTab()
  await next.goto(`/#${news}`)
  await tap(next, '来聊聊天吧')
  await expect(next.locator('.enter textarea')).toHaveValue(text)
})

test('a tap beside a sheet keeps its text for the same record, and “取消” gives the stored text back', async ({
  page,
}) => {
  const title = top(page).getByRole('textbox').filter({ visible: true })
  const edit = button(page, '编辑').first()
  const close = async (how: () => Promise<unknown>) => {
    await how()
    await expect(title).toHaveCount(0)
  }
  const tapBeside = () => page.mouse.click(180, 40)
  await start(page, 'reader', `/pages/circle/setUp/special?id=${idOf('我们上车了')}`)
  await press(page, '新建专栏')
  await title.fill('周末看房')
  await close(tapBeside)
  await edit.click()
  await expect(title).toHaveValue('看房笔记')
  await title.fill('看房日记')
  await close(tapBeside)
  // As after the end of the tab.
  await page.evaluate(() => sessionStorage.clear())
  await page.reload()
  await press(page, '新建专栏')
  await expect(title).toHaveValue('周末看房')
  await tap(page, '保存')
  await expect(title).toHaveCount(0)
  await press(page, '新建专栏')
  await expect(title).toHaveValue('')
  await close(tapBeside)
  await edit.click()
  await expect(title).toHaveValue('看房日记')
  await close(() => tap(page, '取消'))
  await edit.click()
  await expect(title).toHaveValue('看房笔记')
})

test('a letter each in the title and the text of a question asks nothing', async ({ page }) => {
  await start(page, 'reader')
  await open(page, '/pages/redact/article/releaseWechat?type=Q')
  for (const part of ['请输入问题', '添加描述']) await field(page, part).fill('买')
  await expect(top(page).getByText('#买#')).toBeVisible()
  await press(page, '关闭')
  await isAt(page, 'homePage/index')
})

test('what was typed in a sheet outlasts a reload, and stays with its member or text', async ({ page }) => {
  const position = page.getByLabel('职务')
  const edit = (name: string) => top(page).locator('.member-row', { hasText: name }).click()
  await start(page, 'admin at 安居', `/pages/mi/homePage/mechanism/info/info?id=${brokerAgency.uuid}`)
  await edit('林晓雯')
  await position.fill('片区经理')
  await page.reload()
  await edit('贺佳宁')
  await expect(position).not.toHaveValue('片区经理')
  await button(page, '关闭').click()
  await edit('林晓雯')
  await expect(position).toHaveValue('片区经理')

  const question = field(page, '输入投票标题')
  await open(page, '/pages/redact/article/releaseWechat?type=wechat')
  await press(page, '更多', '投票')
  await question.fill('选哪一套')
  await page.reload()
  await press(page, '更多', '投票')
  await expect(question).toHaveValue('选哪一套')
  await open(page, '/pages/redact/article/releaseWechat?type=Q')
  await press(page, '投票')
  await expect(question).toHaveValue('')
})
