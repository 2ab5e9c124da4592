/** The agents' workbench for listings, from the pools to the contract. */
import type { Locator, Page } from '@playwright/test'
import { people, type User } from '../server/data/people'
import { rows } from '../server/data/rooms'
import { enterPayPassword, expect, goBack, open, test, top } from './app'
import { showTab } from './chat'
import { signContract } from './contract'
import {
  answer,
  button,
  dialled,
  fill,
  filterBy,
  isAt,
  pick,
  press,
  refused,
  said,
  shows,
  start,
  tab,
  tap,
  unanswered,
} from './taps'

const ROOM = '/pages/house/listing/room'
const APPROVALS = '/pages/mi/homePage/approvalManagement/approvalManagement'
const OWN = '湖滨里 南北通透 满五唯一'
const STATUS = '/room/sales/center/updateStatusByStatus'
/**
 * The second entry of `people`. Its id serves below to find a listing that somebody else keeps.
 */
const [, agent] = people as [User, User]

/**
 * Matches any part of a card's text, so one name can find several cards. A click then fails;
 * narrow the result with `filter` or `first`.
 */
const card = (page: Page, text: string) => top(page).locator('.card').filter({ hasText: text })

/**
 * For actions that show only after 更多 has been opened on the same card.
 */
async function further(row: Locator, name: string) {
  await button(row, '更多').click()
  await button(row, name).click()
}

/**
 * Asks the back end directly, whatever page is open, and looks for the name in the raw answer.
 */
const isOffered = async (page: Page, name: string) =>
  (await (await page.request.get('/app/v2/room/ershoufang', { params: { name } })).text()).includes(name)

test('a listing is taken off the market and offered again, and a refused note keeps its text', async ({ page }) => {
  await start(page, 'agent at 安居', `${ROOM}/myRoom`)
  await tab(page, '买卖').click()
  const row = card(page, OWN)
  // The first attempt is refused and must leave the card at 已上架. Only the next click takes the
  // listing off, and the search must then no longer find it.
  await refused(page, STATUS, () => further(row, '下架'), '已成功下架')
  await expect(row).toContainText('已上架')
  await button(row, '下架').click()
  await expect(row).toContainText('已下架')
  expect(await isOffered(page, OWN)).toBe(false)
  // By keyboard: the app ignores a quick second click at the same place if it hits another button.
  await button(row, '上架').press('Enter')
  await expect(row).toContainText('已上架')
  expect(await isOffered(page, OWN)).toBe(true)

  await button(row, '写跟进').click()
  await isAt(page, 'followup')
  await button(page, '写跟进').click()
  await page.getByPlaceholder('请输入跟进情况').fill('业主同意降五万')
  // The note gets no answer, so the app has to speak of the network, and the form must stay open
  // for another try.
  await unanswered(
    page,
    /\/follow\?/,
    async () => {
      await button(page, '发布').click()
      await said(page, /网络/)
    },
    false,
  )
  // 业主同意降五万 has seven characters, so a counter at 7 shows that the text is still there. The next
  // click sends it without typing it again.
  await expect(page.getByText('(7/1000)字')).toBeVisible()
  await button(page, '发布').click()
  await said(page, '跟进成功')
  await expect(top(page).locator('li').last()).toContainText('业主同意降五万')
})

test('the list keeps its place after an edit, which adds a colleague to the listing', async ({ page }) => {
  await start(page, 'agent at 安居', `${ROOM}/myRoom`)
  // The ninth card lies far enough down that the list must scroll to reach it.
  const row = top(page).locator('article.panel').nth(8)
  await further(row, '编辑')
  const place = await page
    .locator('.page-body')
    .first()
    .evaluate(({ scrollTop }) => scrollTop)
  // Guards the check at the end: had the list not scrolled, finding the row in view after the edit
  // would prove nothing.
  expect(place).toBeGreaterThan(500)
  await press(page, '导入机构人员')
  await top(page).getByRole('checkbox', { name: '庄永辉' }).click()
  await press(page, '完成')
  await shows(page, '导入机构人员', '庄永辉')
  await press(page, '完成')
  // The wait begins before the answer that sets off the request. Begun afterwards, it could miss a
  // quick response and run into the time limit.
  const reloaded = page.waitForResponse(/sales\/center\/my/)
  await answer(page)
  await reloaded
  await isAt(page, 'myRoom')
  // Checked only after the list has been fetched again, as new rows could have moved it back to
  // the top.
  await expect(row).toBeInViewport()
  await button(row, '编辑').click()
  await shows(page, '导入机构人员', '庄永辉')
})

test('an agent narrows the own listings, and each button serves the listing of its card', async ({ page }) => {
  await start(page, 'agent at 安居', `${ROOM}/myRoom`)
  await filterBy(page, '状态', '下架')
  await expect(card(page, OWN)).toHaveCount(0)
  await expect(card(page, '市中心老小区')).toContainText('已下架')
  // Another tab drops the filter 下架: the listing that it had hidden must be visible again.
  await tab(page, '买卖').click()
  await expect(card(page, OWN)).toBeVisible()
  await filterBy(page, '排序', '总价由低到高')
  await expect(top(page).locator('.card').first()).toContainText('327万')
  const prices = await top(page).locator('.q-price').allTextContents()
  // `parseFloat` stops at the unit, so 327万 becomes 327. `toSorted` returns a copy, so the order
  // on the page is compared with a sorted one and not with itself.
  expect(prices.map(parseFloat)).toEqual(prices.map(parseFloat).toSorted((a, b) => a - b))
  await tab(page, '租赁').click()
  await expect(card(page, '次卧合租')).toBeVisible()
  await expect(card(page, OWN)).toHaveCount(0)
  await tab(page, '商办').click()
  // A menu is found by its present choice: it reads 租商铺 until 买商铺 is picked.
  await filterBy(page, '租商铺', '买商铺')
  await expect(card(page, '湖滨商业街 临街店铺')).toBeVisible()
  await expect(card(page, OWN)).toHaveCount(0)
  await tab(page, '全部').click()

  expect(await dialled(page, () => button(card(page, OWN), '打电话').click())).toBe('13950137110')
  await button(card(page, OWN), '私信聊').click()
  await isAt(page, 'chat')
  await shows(page, '温予安', OWN)
  await goBack(page)
  // The form for a new listing must open with the estate and the rooms of this card, not of
  // another.
  await button(card(page, '江头晴园 西南向'), '再来一套').click()
  await isAt(page, 'basicInformation')
  await shows(page, '江头晴园', '4室2厅2卫')
  await goBack(page)
  await further(card(page, OWN), '成交')
  await top(page).getByRole('radio', { name: '谢先生' }).click()
  await press(page, '确认')
  await isAt(page, 'dealInstitutionRoom')
  await shows(page, OWN, '关联客源', '谢先生', '卖方:', '温予安', '买方:', '谢先生')
  // Two steps back, over the choice of the buyer to the list. No deal has been submitted, so the
  // listing can still be used below.
  await goBack(page)
  await goBack(page)

  const shared = card(page, '次卧合租')
  await button(shared, '更多').click()
  // Doesn't open 更多 itself: that is done once above, and both attempts use the same open menu.
  const remove = () => button(shared, '删除').click()
  await refused(page, STATUS, () => remove().then(() => answer(page)), '已删除')
  await remove()
  await answer(page)
  await said(page, '已删除')
  await expect(shared).toHaveCount(0)
  await page.reload()
  // Waits for a card that must be there. On a list still loading, the count of zero below would
  // pass at once.
  await expect(card(page, OWN)).toBeVisible()
  await expect(card(page, '次卧合租')).toHaveCount(0)
  expect(await isOffered(page, '湖滨里 次卧合租 朝南')).toBe(false)

  await card(page, OWN).locator('h2').click()
  await isAt(page, 'mainInfo')
  // The unit price follows from the other two figures: 5,680,000 / 118.6 = 47,892.07.
  await shows(page, OWN, '568万', '47892.07元/平', '面积：118.6㎡', '户型：3室2厅2卫', '楼层：13层 共(18层)')
  // The agent keeps this listing, so the owner's name and number and the door are shown in full.
  // While a claim waits for approval, the name reads ***.
  await shows(page, '业主姓名：温予安', '联系方式：13950137110', '抵押情况：有', '门牌：1301', '委托来源：老客户')
  expect(await dialled(page, () => press(page, '电话'))).toBe('13950137110')
  await press(page, '合作邀请')
  await shows(page, '匹配客源', OWN)

  await open(page, `${ROOM}/fortyEightHourRoom`)
  await isAt(page, 'fortyEightHourRoom')
  await expect(card(page, '联排别墅')).toBeVisible()
  await expect(card(page, OWN)).toHaveCount(0)
  await open(page, '/pages/house/listing/history/history')
  await isAt(page, 'history')
  await top(page).getByText('转角铺面 可做餐饮').click()
  await isAt(page, 'roomDetail/index')
  await shows(page, '转角铺面 可做餐饮', '17500元/月')
})

test('a private owner buys the service, then records the deal', async ({ page }) => {
  await start(page, 'reader', `${ROOM}/myRoom`)
  const row = card(page, '业主直售')
  // For this user 上架 first leads to a payment. The listing counts as offered only once the pay
  // password has been accepted.
  await button(row, '上架').click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await answer(page)
  await enterPayPassword(page)
  await said(page, '支付成功')
  await expect(row).toContainText('已上架')
  expect(await isOffered(page, '业主直售')).toBe(true)

  await further(row, '成交')
  await signContract(page, { 买方: '王先生', 成交总价: '300', 服务佣金: '0' })
  await expect(row).toContainText('已成交')
})

test('a claimed listing hides its owner from the new agent until the agency agrees', async ({ page, anotherPhone }) => {
  await start(page, 'agent at 安居', `${ROOM}/publicRoom`)
  await tab(page, '买卖').click()
  // Fixes the count at the start, so that 1 after the claim means that just one listing has left
  // the pool.
  await expect(top(page).locator('.card')).toHaveCount(2)
  // The name is read from the page, so the test doesn't depend on which listing comes first.
  const name = (await top(page).locator('.card h2').first().textContent())!.trim()
  await card(page, name).locator('h2').click()
  await button(page, '电话').click()
  await said(page, '该房源还不属于你')
  const claim = () => button(page, '获取房源').click()
  // The refused claim must not report 获取成功. The page stays open, so the same button can be used
  // again.
  await refused(page, STATUS, () => claim().then(() => answer(page)), '获取成功')
  await claim()
  await answer(page)
  await isAt(page, 'publicRoom')
  await expect(top(page).locator('.card')).toHaveCount(1)

  await open(page, `${ROOM}/myRoom`)
  await isAt(page, 'myRoom')
  await top(page).getByRole('searchbox').fill(name)
  await page.keyboard.press('Enter')
  // Locators search anew at each use. Once the claim is approved, the card no longer reads 待审核 and
  // this one finds nothing, so the card is looked up by its name alone further down.
  const claimed = card(page, name).filter({ hasText: '待审核' })
  await button(claimed, '更多').click()
  await button(claimed, '编辑').click()
  await said(page, '房源获取申请通过后才能编辑')
  await goBack(page)
  await claimed.locator('h2').click()
  const owner = top(page).locator('[data-anchor=a1]')
  await expect(owner).toContainText('业主姓名：***')

  const head = await start(await anotherPhone(), 'admin at 安居', APPROVALS)
  const request = card(head, name)
  await tap(head, '我收到')
  await button(request, '审批').click()
  await tap(head, '通过')
  // Approval gives the agent the listing but doesn't offer it yet: its state is 待上架.
  await expect(request).toContainText('待上架')
  // The details were loaded before the approval, so they are opened again from the list. `owner`
  // then finds the block on the new page.
  await goBack(page)
  await card(page, name).locator('h2').click()
  await expect(owner).toContainText(/联系方式：1\d{10}/)
  await expect(top(page)).toContainText(/门牌：\d+/)
})

test('two agents cooperate on single customers, up to the contract', async ({ page, anotherPhone }) => {
  // Triples the time limit, as the test takes two phones from the invitation to the contract.
  test.slow()
  await start(page, 'agent at 安居', `${ROOM}/myRoom`)
  await button(card(page, OWN), '配客户').click()
  for (const name of ['陈女士', '纪先生']) {
    await button(page, '搜索').click()
    await isAt(page, 'search')
    // The reload stands for a phone that has closed the tab.
    if (name === '陈女士') await page.reload()
    await top(page)
      .getByPlaceholder(/^请输入需要/)
      .fill(name)
    await page.keyboard.press('Enter')
    await top(page).getByRole('checkbox', { name }).click()
  }
  // The 2 shows that the choice of 陈女士 has survived the second search.
  await button(page, '确认(2)').click()
  await answer(page, '确认')
  await said(page, '自留业绩不能为空')
  // Types key by key, as `fill` would set the text in one go. Of 4, x, 0 and 5 only 4 and 0 may
  // count: the invitations are looked up by 40% below.
  await page.getByPlaceholder('请输入自留的业绩比例').pressSequentially('4x05')
  await answer(page, '确认')
  // The search was made on the page of customers and must not filter this list of listings.
  await expect(card(page, OWN)).toBeVisible()

  const admin = await anotherPhone()
  await start(admin, 'admin at 安居', '/pages/home/homePage/index')
  await showTab(admin, '私信')
  await top(admin).getByText('林晓雯').filter({ visible: true }).first().click()
  // One invitation arrives for each customer, so the customer's name picks the right one; the
  // percentage checks the typed share as well.
  const invitation = (name: string) =>
    top(admin).locator('.invite').filter({ hasText: name }).filter({ hasText: '40%' })
  const accept = async (name: string) => {
    await button(invitation(name), '同意邀请').click()
    await expect(invitation(name)).toContainText('已同意对方合作邀请')
  }
  await accept('纪先生')
  await open(page, `${ROOM}/cooperateRoom`)
  await isAt(page, 'cooperateRoom')
  // An array also fixes the number of cards. Two customers were invited, but only 纪先生 has been
  // accepted so far, so one card is right.
  await expect(card(page, OWN)).toHaveText([/纪先生.*40%/])
  await accept('陈女士')
  await page.reload()
  await expect(card(page, OWN)).toHaveCount(2)
  // Both cards show the same listing, so the customer's name must select the one to end. The other
  // must remain, also after a reload.
  await button(card(page, OWN).filter({ hasText: '纪先生' }), '终止合作').click()
  await button(page, '提交').click()
  await answer(page)
  await expect(card(page, OWN)).toHaveText([/陈女士/])
  await page.reload()
  await expect(card(page, OWN)).toHaveText([/陈女士/])

  await open(page, `${ROOM}/myRoom`)
  await isAt(page, 'myRoom')
  await further(card(page, OWN), '成交')
  await tab(page, '合作客源').click()
  // 纪先生 no longer takes part, so 陈女士 is the one buyer left to choose.
  await expect(top(page).getByRole('radio')).toHaveCount(1)
  await top(page).getByRole('radio', { name: '陈女士' }).click()
  await button(page, '确认').click()
  // Used twice: typed into the contract here, and looked for in the admin's copy at the end.
  const sums = { 成交总价: '368.5', 服务佣金: '50000', 实收佣金: '40000', 服务费: '300', 实收服务费: '200' }
  await signContract(page, sums)
  await expect(card(page, OWN)).toContainText(/已成交.*再来一套/)
  await open(page, `${ROOM}/cooperateRoom`)
  // Another cooperation must show first, as proof that the list has loaded; only then does the
  // missing card mean something.
  await expect(card(page, '自留业绩分成').first()).toBeVisible()
  await expect(card(page, OWN)).toHaveCount(0)

  await open(admin, '/pages/mi/homePage/contractManagement/contractManagement')
  await isAt(admin, 'contractManagement')
  const contract = top(admin).locator('.paged-row').filter({ hasText: OWN }).first()
  await expect(contract).toContainText('368.5')
  await contract.locator('h2').click()
  await isAt(admin, 'contract')
  // `flat` puts labels and values in one row: 成交总价, 368.5, 服务佣金, 50000 and so on. The admin must
  // see what the agent typed.
  await shows(admin, '卖方:', '温予安', '买方:', '陈女士', '客源维护人:', '周明远', ...Object.entries(sums).flat())
})

test('a cooperation that the partner has ended leaves all lists, and its open pages do nothing more', async ({
  page,
  anotherPhone,
}) => {
  const partner = await anotherPhone()
  await start(page, 'agent at 安居', `${ROOM}/cooperateRoom`)
  await start(partner, 'admin at 安居', '/pages/mi/Customer/cooperateCustomer')
  const end = async (phone: Page, name: string) => {
    await button(card(phone, name), '终止合作').click()
    await phone.getByPlaceholder('请输入终止合作的原因').fill('客户已买房')
    await button(phone, '提交').click()
    // `waitForRequest` stands first, so it already listens when the answer sends the request. The
    // other way round, the request could be missed.
    const [sent] = await Promise.all([phone.waitForRequest(/cooperate\/invite\/.*end/), answer(phone)])
    expect(sent.postDataJSON()).toMatchObject({ ZZYY: '客户已买房' })
  }
  await expect(card(page, '洪先生')).toBeVisible()
  // The order matters: the partner ends the cooperation first, while the agent's list still shows
  // it. The agent's attempt then comes too late and gets the message, but the card must go there
  // too.
  for (const phone of [partner, page]) {
    await end(phone, '洪先生')
    if (phone === page) await said(page, '该合作不存在或已结束')
    await expect(card(phone, '洪先生')).toHaveCount(0)
    // Another customer's card must stay, so the list wasn't simply emptied.
    await expect(card(phone, '吴先生')).toBeVisible()
  }

  const name = await card(partner, '杨女士').locator('h2').first().textContent()
  // The card shows only the name, but the address of the next page needs the `uuid`, so the sample
  // data supplies it.
  const { room } = rows.find((row) => row.room?.name === name)!
  await open(partner, `${ROOM}/selectRoom?uuid=${room!.uuid}`)
  await tab(partner, '合作客源').click()
  const buyer = top(partner).getByRole('radio', { name: '杨女士' })
  await buyer.click()
  await button(partner, '确认').click()
  await isAt(partner, 'dealInstitutionRoom')
  // The partner has already chosen this buyer and stands on the deal page when the agent ends the
  // cooperation. On the way back, the choice of buyers must no longer offer it.
  await end(page, '杨女士')
  await expect(card(page, '杨女士')).toHaveCount(0)
  await goBack(partner)
  await isAt(partner, 'selectRoom')
  await expect(buyer).toHaveCount(0)
})

test('a changed address doesn’t give access to a colleague’s listing', async ({ page }) => {
  await start(page, 'agent at 安居', `${ROOM}/wholeroom`)
  // Looks for a listing that another user keeps: the agent's own id and 0 are both excluded.
  const { room } = rows.find((row) => row.agency && row.status === 5 && ![agent.id, 0].includes(row.keeper))!
  await top(page).getByRole('searchbox').fill(room!.name!)
  await page.keyboard.press('Enter')
  await card(page, room!.name!).first().locator('h2').click()
  await isAt(page, 'mainInfo')
  const forged = page.url().replace('type=0', 'type=1')
  // Routes stand behind the `#`, so going straight to the forged address would change only that
  // part and keep the running app. The blank page in between forces a full load.
  await page.goto('about:blank')
  await page.goto(forged)
  // The changed `type` does alter the page, which shows this tab. Even so, the door must stay
  // hidden and the contact must be refused.
  await expect(tab(page, '维护人')).toBeVisible()
  await expect(top(page)).toContainText('门牌：***')
  await button(page, '在线联系').click()
  await said(page, '无法联系该房源维护者')
})

test('a rent filter stays for other rented properties, and is dropped for sales; a region survives a reload', async ({
  page,
}) => {
  await start(page, 'agent at 安居', `${ROOM}/wholeroom`)
  await tab(page, '商办').click()
  // Opens a menu by its present label, picks the first matching entry, and returns the
  // `room_price` of the list request that follows, or null if it has none. The pattern wants
  // `page=1`, since a new filter starts the list from the beginning.
  const choose = async (menu: string, entry: string | RegExp) => {
    await top(page).locator('.titles').getByText(menu).click()
    const [request] = await Promise.all([
      page.waitForRequest(/center\/mechanism.*page=1/),
      top(page).locator('.entry').filter({ hasText: entry }).first().click(),
    ])
    return new URL(request.url()).searchParams.get('room_price')
  }
  // Takes the first entry with a range, whatever its figures, and keeps the value for the
  // comparison below.
  const rent = await choose('租金', /\d-\d/)
  expect(rent).toMatch(/^\d+_\d+$/)
  expect(await choose('租商铺', '租写字楼')).toBe(rent)
  // The menu now reads 租写字楼, from the choice before. A rent makes no sense as a price, so the
  // parameter must be absent or empty.
  expect(await choose('租写字楼', '买商铺')).toBeFalsy()
  // For sales the menu is called 价格 instead of 租金. The unit is left out: 100-150万 is sent as
  // `100_150`.
  expect(await choose('价格', '100-150万')).toBe('100_150')

  await tap(page, '区域', '福建省', '厦门市', '湖里区')
  await page.reload()
  await expect(top(page).locator('.titles')).toContainText('湖里区')
})

test('a link to a cooperation shows its terms, and accepts only after a confirmation', async ({
  page,
  anotherPhone,
}) => {
  await start(page, 'agent at 安居', `${ROOM}/myRoom`)
  // Creates an invitation over the API and returns its link. `ZLYJ` is the percentage that the
  // dialog shows as 对方自留业绩. The calls differ in it (99, 97, 98), so each dialog can be told from
  // the others.
  const offer = async (ZLYJ: string) => {
    // Runs inside the agent's page, where the token is stored. Code there can't see the test's
    // variables, so the name and the percentage are passed as arguments.
    const invite = await page.evaluate(
      async ([name, ZLYJ]) => {
        const { token } = JSON.parse(localStorage.getItem('quorvi:user')!)
        const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
        // Sends a POST if there is a body, otherwise a GET: spreading undefined adds no options.
        const call = async (path: string, sent?: object) =>
          (
            await fetch(`/app/v2${path}`, { headers, ...(sent && { method: 'POST', body: JSON.stringify(sent) }) })
          ).json()
        const { data: homes } = await call('/room/sales/center/my?limit=50')
        const { id } = homes.find((row: { hand_house?: { name: string } }) => row.hand_house?.name === name)
        const { data: customers } = await call('/mechanism/client/5001/list?user=1003&limit=1')
        const offer = { client: [customers[0].id], ZLYJ }
        return (await call(`/mechanism/${id}/cooperate/invite?model=ershoufang`, offer)).data.invite as string
      },
      [OWN, ZLYJ] as const,
    )
    return `/pages/house/listing/mainList?invite=${invite}`
  }

  const admin = await anotherPhone()
  await start(admin, 'admin at 安居', await offer('99'))
  await expect(admin.getByText('林晓雯邀请你合作')).toContainText(`${OWN}\n`)
  await expect(admin.getByText('对方自留业绩：99%')).toBeVisible()
  await admin.getByRole('button', { name: '暂不' }).click()
  // 暂不 must accept nothing, so the agent sees no cooperation yet. The same link must still work
  // when the admin loads it again.
  await open(page, `${ROOM}/cooperateRoom`)
  await isAt(page, 'cooperateRoom')
  await expect(card(page, OWN)).toHaveCount(0)

  await admin.reload()
  await admin.getByRole('button', { name: '同意' }).click()
  await expect(admin).toHaveURL(/mainList\?type=2/)
  await page.reload()
  await expect(card(page, OWN)).toHaveCount(1)

  // Moves the invitation to another page: `/pages/house/listing/mainList?invite=x` becomes
  // `/pages/mi/Customer/index?type=7&invite=x`.
  await open(admin, (await offer('97')).replace(/.*\?/, '/pages/mi/Customer/index?type=7&'))
  await expect(admin.getByText('对方自留业绩：97%')).toBeVisible()
  await admin.getByRole('button', { name: '同意' }).click()
  // The `$` makes sure that the invitation has left the address, so a reload doesn't ask again.
  await expect(admin).toHaveURL(/Customer\/index\?type=7$/)
  await page.reload()
  // One card, not two: the new terms of 97% have taken the place of the 99% accepted before.
  await expect(card(page, OWN)).toHaveText([/97%/])

  // The server accepts the “同意”, but its answer gets lost. The user opens another page and then goes back to the
  // invitation. The app must now show the list `mainList?type=2`, and not call the invitation expired.
  await admin.route(/\/confirm$/, (route) => route.fetch().then(() => route.abort()))
  await open(admin, await offer('98'))
  await admin.getByRole('button', { name: '同意' }).click()
  await said(admin, '网络连接失败，请稍后再试')
  await open(admin, `${ROOM}/cooperateRoom`)
  await isAt(admin, 'cooperateRoom')
  await goBack(admin)
  await expect(admin).toHaveURL(/mainList\?type=2/)
})

test('the older lists of listings serve the listing of each card, up to the deal of a cooperation', async ({
  page,
}) => {
  const LIST = '/pages/house/listing/mainList?type='
  const row = (text: string) => top(page).locator('.heat-panel').filter({ hasText: text })
  await start(page, 'agent at 安居', `${LIST}1`)
  await expect(row(OWN)).toBeVisible()
  expect(await dialled(page, () => button(row(OWN), '打电话').click())).toBe('13950137110')
  await tab(page, '租赁').click()
  await expect(row('次卧合租')).toBeVisible()
  await expect(row(OWN)).toHaveCount(0)

  const SOLD = '次新电梯房 业主诚心卖'
  await open(page, `${LIST}2`)
  // The page puts labels and values next to each other, with or without spaces, so the pattern
  // allows both.
  await expect(row(SOLD)).toContainText(/合作人: *明远说房合作客户: *杨女士自留业绩: *45%/)
  await button(row(SOLD), '成交').click()
  await isAt(page, 'dealForm')
  await fill(page, { 合同编号: 'HT-7', 合同金额: '4400000', 买卖代理费: '6' })
  await pick(page, '成交时间')
  await refused(page, '/mechanism/cooperate/invite', () => press(page, '提交'), '合作成功')
  // Sends the form again without filling it in, so the refused attempt must have kept the entries.
  await press(page, '提交')
  await isAt(page, 'mainList')
  await expect(row('叠拼别墅')).toBeVisible()
  await expect(row(SOLD)).toHaveCount(0)
  await open(page, '/pages/mi/homePage/contractManagement/contractManagement')
  await isAt(page, 'contractManagement')
  // The amount was typed in yuan and is shown in units of 10,000: 4,400,000 becomes 440万元.
  await shows(page, SOLD, '客户:杨女士', '440万元')
})
