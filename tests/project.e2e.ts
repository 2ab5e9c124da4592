import type { Page } from '@playwright/test'
import { people } from '../server/data/people'
import type { HouseType } from '../src/model/project'
import { expect, goBack, open, test, top } from './app'
import { bubble, choose, startQuiet } from './chat'
import { projectNamed } from './entry'
import {
  backTo,
  button,
  chooseFromAlbum,
  dialled,
  fill,
  followCopiedLink,
  formRow,
  isAt,
  labelled,
  pick,
  press,
  refused,
  said,
  tap,
  unanswered,
} from './taps'

const [project, community] = [projectNamed('澜悦湾'), projectNamed('湖滨里')]
const { ZXKPSJ: opening, YSZH: permit } = project.sell![0]!
const PROJECT = `houseDetail/index?id=${project.id}`
const ENTRY = 'mi/certification/publish'

const shows = (page: Page, text: string | RegExp) => expect(top(page).getByText(text).first()).toBeVisible()
const agree = (page: Page) => top(page).getByRole('checkbox', { name: '同意条款' }).click()

async function upload(page: Page, label: string) {
  const stored = page.waitForResponse((answer) => answer.request().method() !== 'GET')
  await chooseFromAlbum(formRow(page, label).last().getByRole('button').last(), 'public/static/quorvi/demo10.jpg')
  await stored
}

async function locate(page: Page, pin: string) {
  await button(page, pin).click()
  await choose(page, '确定')
  await expect(page.getByPlaceholder('搜索地点')).toHaveCount(0)
}

async function addHouseType(page: Page, area: string) {
  await button(page, '添加主力户型').click()
  await fill(page, { 面积: area })
  await pick(page, '户型', '3室', '2厅')
  await button(page, '添加').click()
  await said(page, '请上传户型图')
  await upload(page, '户型图')
  await said(page, '上传图片成功')
  await button(page, '添加').click()
}

test('a reader signs up for an activity once, and another user likes the reader’s review', async ({
  page,
  anotherPhone,
}) => {
  await startQuiet(page, 'reader', PROJECT)
  await button(page, '立即报名').click()
  await choose(page, '确定')
  await shows(page, '当前19人报名')
  await page.reload()
  await button(page, '立即报名').click()
  await choose(page, '确定')
  await said(page, '你已经报过名了')
  await shows(page, '当前19人报名')

  await button(page, '我要评价').click()
  await top(page).getByPlaceholder('友善是交流的起点').fill('样板间采光很好')
  await page.setExtraHTTPHeaders({ 'x-disturb': 'fail /room/room/new/comment' })
  await Promise.all([page.waitForResponse(/new\/comment/), button(page, '评价').click()])
  await page.setExtraHTTPHeaders({})
  await button(page, '评价').click()
  await shows(page, '6条评价')
  await shows(page, '4条问答')
  await button(page, '我要提问').click()
  await top(page).getByRole('textbox').fill('样板间几点开放')
  await press(page, '发布')
  await shows(page, '5条问答')

  const agent = await startQuiet(await anotherPhone(), 'agent', PROJECT)
  const review = top(agent).locator('.comment').first()
  await expect(review).toContainText('样板间采光很好')
  await review.getByRole('button', { name: '点赞' }).click()
  await said(agent, '已点赞')
  await expect(review.getByRole('button', { name: '点赞' })).toHaveText('1')

  const likeConsultant = button(agent, '赞顾问').first()
  await press(agent, /查看更多顾问/)
  await isAt(agent, 'goldBroker')
  await refused(agent, '/room/new/project/consultant', () => likeConsultant.click())
  await expect(likeConsultant).toHaveAttribute('aria-pressed', 'false')
  await likeConsultant.click()
  await expect(likeConsultant).toHaveAttribute('aria-pressed', 'true')
  await backTo(agent, 'houseDetail/index')
  await expect(likeConsultant).toHaveAttribute('aria-pressed', 'true')
})

test('a question and the project’s card reach the contact, or the agent who recommends a flat', async ({ page }) => {
  await startQuiet(page, 'reader', PROJECT)
  await button(page, '开盘通知').click()
  await expect(bubble(page, '开盘前请通知我')).toBeVisible()
  await expect(bubble(page, '56800元/㎡').last()).toBeVisible()
  await goBack(page)
  await button(page, '开盘通知').click()
  await expect(page.getByRole('status').getByText('之前已发送，没有重复发送')).toBeAttached()
  await goBack(page)
  await top(page).getByText('1号楼-1单元-601').click()
  await shows(page, '预售单价：')
  await button(page, '联系').click()
  await expect(bubble(page, '56800元/㎡').last()).toBeVisible()
  await expect(bubble(page, '开盘前请通知我')).toHaveCount(0)
})

test('a project’s page shows its own facts and leads to its own pages, also by a shared link', async ({ page }) => {
  await startQuiet(page, 'reader', PROJECT)
  for (const fact of [/56800\s*元\/㎡/, /386-625\s*万元/, '68-110', opening!, '五缘湾站(地铁站)'])
    await shows(page, fact)
  await top(page).getByRole('tab', { name: '医疗' }).click()
  await shows(page, '五缘湾中路医院')
  await expect(top(page).getByText('五缘湾站(地铁站)')).toHaveCount(0)
  for (const [link, at, text] of [
    ['查看更多', 'similarHouse', /625\s*万\/套/],
    ['查看详情', 'houseInformation', String(permit)],
    [/条评价$/, 'newsComment', '价格比周边略高，得房率要自己再算一遍。'],
    [/条问答$/, 'more/answer', '还没有。划片以交付当年教育部门的公告为准'],
    ['纠错', 'operation/report', '开盘时间错误'],
    [/^推广/, 'promotionPage', '澜悦湾'],
  ] as const) {
    await press(page, link)
    await isAt(page, at)
    await shows(page, text)
    await backTo(page, 'houseDetail/index')
  }
  for (const [link, question] of Object.entries({
    咨询: '目前有什么活动',
    咨询更多详情: '配套有什么特点',
    咨询医疗设施情况: '具体配套情况',
  })) {
    await button(page, link).click()
    await expect(bubble(page, question)).toBeVisible()
    await goBack(page)
  }
  const consultant = top(page).locator('.consultant').nth(1)
  const { nickname, phone } = people.find(({ id }) => id === project.advisers[1]!.user)!
  expect(await dialled(page, () => button(consultant, '致电顾问').click())).toBe(phone)
  await button(consultant, '私信顾问').click()
  await isAt(page, 'chat/chat')
  await expect(top(page).locator('header')).toContainText(nickname)
  await goBack(page)
  await top(page).getByText('2号楼-2单元-901').click()
  for (const fact of ['2号楼-2单元-901', '56777.78元/㎡', '511万']) await shows(page, fact)
  await page.goBack()
  await press(page, /^分享/)
  await followCopiedLink(page)
  await expect(top(page).locator('h1')).toHaveText('澜悦湾')
})

test('a collected project is among the reader’s collections, and can be compared', async ({ page }) => {
  await startQuiet(page, 'reader', `houseDetail/index?id=${projectNamed('青禾里').id}`)
  await press(page, /^收藏/)
  await said(page, '操作成功')
  await open(page, '/pages/houseDetail/roomCollection/roomCollection')
  await isAt(page, 'roomCollection')
  await top(page).getByText('青禾里').click()
  await expect(top(page).locator('footer [aria-pressed="true"]')).toHaveAccessibleName(/^收藏/)
  await open(page, `/pages/${PROJECT}`)
  await expect(top(page).locator('h1')).toHaveText('澜悦湾')
  await press(page, '对比')
  await top(page).locator('.contrast').getByText('青禾里').click()
  await expect(top(page).getByRole('row', { name: '均价' }).locator('td')).toHaveText(['56800元/m²', '27600元/m²'])
})

test('a manager adds a house type to a building once, also after a reload and a failure, and readers can’t edit it', async ({
  page,
  anotherPhone,
}) => {
  const home = `houseDetail/secondHouse/index?id=${community.id}`
  await startQuiet(page, 'admin', home)
  await top(page).getByText('1号楼').click()
  await addHouseType(page, '77')
  await fill(page, { 建成年代: '2009' })
  await page.reload()
  await expect(formRow(page, '建成年代').locator('input')).toHaveValue('2009')
  await shows(page, '3室2厅1卫')
  expect(await page.evaluate(() => JSON.stringify([sessionStorage, localStorage]))).not.toContain('1号楼')
  await button(page, '确认').click()
  await said(page, '请同意客服隐私')
  await agree(page)
  const enterInVain = async () => {
    await button(page, '确认').click()
    await said(page, '录入失败，请稍后再试')
  }
  await unanswered(page, /building\/\d+$/, enterInVain, false)
  // The saved building includes a house type that a colleague has added meanwhile.
  const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string })
  await page.request.post(`/app/v2/room/project/${community.id}/house_type/${community.building[0]!.id}`, {
    headers: { authorization: `Bearer ${token}` },
    data: { house: [{ HX: '1室1厅1卫', MJ: '55' }] },
  })
  const saving = page.waitForRequest(/building\/\d+$/)
  await button(page, '确认').click()
  const { house } = (await saving).postDataJSON() as { house: HouseType[] }
  expect(house.slice(-2).map(({ MJ }) => MJ)).toEqual(['77', '55'])
  await said(page, '编辑成功！')

  const reader = await startQuiet(await anotherPhone(), 'reader', home)
  await expect(top(reader).getByText('77㎡', { exact: true })).toHaveCount(1)
  await top(reader).getByText('1号楼').click()
  await shows(reader, '3室2厅1卫')
  await expect(top(reader).locator('input, .page-footer')).toHaveCount(0)
})

test('an agent enters a project, edits it, and adds a building and a facility', async ({ page }) => {
  test.slow()
  await startQuiet(page, 'agent', `${ENTRY}/createSale`)
  await button(page, '保存').click()
  await said(page, '楼盘类型不能为空')
  await formRow(page, '楼盘类型').last().getByText('住宅').click()
  await fill(page, {
    楼盘名称: '湖滨里',
    总楼栋数: '3',
    总户数: '200',
    开发企业: '海风置业',
    占地面积: '10000',
    建筑面积: '15000',
  })
  await fill(page, { 绿化率: '35', 地上车位数: '0', 地下车位数: '100', 物业公司: '旧物业', 物业服务费: '2.5' })
  await page.route('**/config/district*', (route) => route.abort(), { times: 1 })
  await Promise.all([page.waitForEvent('requestfailed'), pick(page, '所属城区', '福建省', '厦门市', '思明区')])
  await formRow(page, '所属商圈').last().locator('.picker-row').click()
  await said(page, '商圈加载中')
  await expect(() => pick(page, '所属商圈', '莲前')).toPass()
  await locate(page, '选择行政地址')
  for (const label of ['用电类型', '用水类型']) await pick(page, label)
  await formRow(page, '是否有燃气').last().getByRole('radio', { name: '有' }).click()
  for (const kind of ['大门', '外立面', '楼栋', '配套']) await upload(page, `小区${kind}照片`)
  await expect(top(page).locator('[aria-current=step]')).toContainText('小区实景')
  await agree(page)
  await expect(async () => {
    await button(page, '保存').click()
    await said(page, '该楼盘已存在')
  }).toPass()
  await fill(page, { 楼盘名称: '海风苑' })
  await page.reload()
  await fill(page, { 楼盘别名: '东区' })
  await agree(page)
  await button(page, '保存').click()
  await isAt(page, 'properties/index')
  const entry = top(page).locator('article', { hasText: '海风苑' })
  await expect(entry).toContainText('未提交')
  const { id } = JSON.parse(new URLSearchParams(page.url().split('?')[1]).get('data')!)

  await open(page, `/pages/${ENTRY}/createSale?id=${id}&title=楼盘编辑`)
  await fill(page, { 物业公司: '新物业', 总户数: '400' })
  await agree(page)
  await button(page, '确认').click()
  await said(page, '录入成功')
  await isAt(page, 'properties/index')
  await expect(entry).toContainText('审核中')
  await open(page, `/pages/houseDetail/secondHouse/index?id=${id}`)
  for (const fact of ['400个', '东区']) await shows(page, fact)
  await button(page, '楼盘详情').click()
  for (const [label, value] of Object.entries({
    物业公司: '新物业',
    容积率: '1.50',
    车位配比: '1:0.25',
    是否有燃气: '有',
  }))
    await expect(formRow(page, label).last().locator('.body')).toHaveText(value)

  await open(page, `/pages/house/listing/details/buildingList?id=${id}`)
  await button(page, '新增').click()
  await button(page, '添加特殊楼层').click()
  await fill(page, {
    楼栋名称: '5号楼',
    行政地址: '海风路5号',
    单元号: '2',
    楼层地上: '18',
    楼层地下: '0',
    室数: '4',
    楼层数: '1',
    室号: '2',
  })
  await addHouseType(page, '89')
  await formRow(page, '是否有电梯').last().getByRole('radio', { name: '无' }).click()
  for (const label of ['产权年限', '统计用途']) await pick(page, label)
  await agree(page)
  await button(page, '确认').click()
  await button(page, '现在完善').click()
  await fill(page, { 名称: '海风站' })
  await pick(page, '类型', '交通')
  await locate(page, '选择位置')
  await agree(page)
  await button(page, '提交').click()
  await button(page, '立即查看').click()
  await shows(page, '5号楼')

  await open(page, `/pages/house/listing/projectInfo?id=${id}`)
  for (const text of ['3室2厅1卫', '海风站', '直线0.00km', '2单元,18层,4户']) await shows(page, text)
})

test('a manager changes one building and one facility, and the others stay as they are', async ({ page }) => {
  const { id, building, matching } = community
  const stored = async () =>
    (await (await page.request.get(`/app/v2/room/project/${id}`)).json()).data as typeof community
  const save = async (name: string, message: string, part = '') => {
    await agree(page)
    await refused(page, `/room/project/${id}${part}`, () => button(page, name).click(), message)
    await button(page, name).click()
    await said(page, message)
  }
  await startQuiet(page, 'admin', `house/listing/details/buildingList?id=${id}`)
  await button(page, '编辑').nth(2).click()
  await expect(labelled(page, '楼栋名称')).toHaveValue('3号楼')
  await fill(page, { 建成年代: '2015' })
  await save('确认', '编辑成功！', '/building')
  const edited = building.map(({ JCND, DTS }, at) => [at === 2 ? '2015' : JCND, String(DTS)])
  expect((await stored()).building.map(({ JCND, DTS }) => [JCND, String(DTS)])).toEqual(edited)

  await open(page, `/pages/house/listing/details/completeList?id=${id}`)
  await isAt(page, 'completeList')
  await button(page, '编辑').nth(4).click()
  await expect(labelled(page, '名称')).toHaveValue(matching[4]!.name)
  await fill(page, { 名称: '湖滨诊所' })
  await save('提交', '提交成功', '/matching')
  await isAt(page, 'completeList')
  const names = matching.map(({ name }, at) => (at === 4 ? '湖滨诊所' : name))
  await expect(top(page).locator('.part p:first-child')).toHaveText(names.map((name) => `名称:${name}`))

  await open(page, `/pages/${ENTRY}/infors?id=${id}`)
  await fill(page, { 物业公司: '新物业' })
  await save('提交', '编辑成功！', '/info')
  await open(page, `/pages/${ENTRY}/editSale?id=${id}`)
  await fill(page, { 楼盘别名: '二期' })
  await save('提交', '编辑成功！')
  const { LPBC, LPMC, ZHS, info } = await stored()
  expect([LPBC, LPMC, ZHS, info!.WYGS, info!.KFQY]).toEqual(['二期', '湖滨里', community.ZHS, '新物业', '鹭澜置业'])
})

test('a project keeps the facilities that two colleagues have added', async ({ page, anotherPhone }) => {
  const { id } = projectNamed('观澜雅苑')
  const form = `${ENTRY}/createSale?id=${id}&title=楼盘编辑`
  async function add(colleague: Page, facility: string) {
    await formRow(colleague, '小区设施').locator('.picker-row').click()
    await tap(colleague, facility, '确定')
    await expect(formRow(colleague, '小区设施')).toContainText(facility)
  }
  async function save(colleague: Page) {
    await agree(colleague)
    await button(colleague, '保存').click()
    await isAt(colleague, 'properties/index')
  }
  await startQuiet(page, 'admin', form)
  await add(page, '游泳池')
  const colleague = await startQuiet(await anotherPhone(), 'agent', form)
  await add(colleague, '健身房')
  await save(colleague)
  // After the reload, the unsaved changes are merged into the project's current record.
  await page.reload()
  await expect(formRow(page, '小区设施')).toContainText('游泳池')
  await save(page)
  await open(page, `/pages/${ENTRY}/createSale?id=${id}&title=楼盘详情`)
  for (const facility of ['游泳池', '健身房', '会所']) await expect(formRow(page, '小区设施')).toContainText(facility)
})

test('a project that fails to load shows no form', async ({ page }) => {
  await page.setExtraHTTPHeaders({ 'x-disturb': `fail /room/project/${community.id}` })
  await startQuiet(page, 'admin', `${ENTRY}/infors?id=${community.id}`)
  await said(page, '信息获取失败！')
  await expect(button(page, '提交')).toHaveCount(0)
  await page.setExtraHTTPHeaders({})
  await button(page, '重新加载').click()
  await expect(formRow(page, '物业公司').last().locator('input')).toHaveValue(String(community.info!.WYGS))
})
