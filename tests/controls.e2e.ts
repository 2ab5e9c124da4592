/** Who gets which tools in the tab 我的 and in the workbench, and where they lead. Tools that need an account lead
 *  guests to the login. */
import type { Page } from '@playwright/test'
import { expect, goBack, test, top } from './app'
import { backTo, button, isAt, press, said, start, tab } from './taps'

const HOME = 'home/homePage/index'
const WORKBENCH = 'common/houseMore'
const LOGIN = 'login/phone'

/** The page that a tool opens, by the end of its path. */
const pageOf: Record<string, string> = {
  浏览收藏: 'collection/index',
  创作中心: 'createCore',
  dera: WORKBENCH,
  我的钱包: 'payPassword/index',
  我的下载: 'myDownload2',
  我的推广: 'HotsPromotion',
  vud: 'shop',
  小程序: 'applet',
  广告管理: 'advert',
  客服中心: 'service/center',
  机构管理: 'certification/index',
  机构信息: 'institutionInfo',
  人员管理: 'mechanism/info/info',
  审批管理: 'approvalManagement',
  合同管理: 'contractManagement',
  业绩管理: 'performance',
  财务管理: 'finance',
  全部房源: 'wholeroom',
  我的房源: 'myRoom',
  合作房源: 'cooperateRoom',
  房源公共池: 'publicRoom',
  '48H新上': 'fortyEightHourRoom',
  浏览历史: 'listing/history/history',
  楼盘字典: 'properties/index',
  收藏关注: 'roomCollection',
  全部客源: 'wholeCustomer',
  我的客源: 'myCustomer',
  合作客源: 'cooperateCustomer',
  客源公共池: 'publicCustomer',
  客户获取: 'obtainCustomer',
  贷款计算: 'webview',
  房屋估值: 'houseValuation',
  房屋估价: 'houseValuation',
  楼市指数: 'floorPolicy',
}

/**
 * Splits at single spaces, so a name that itself contains a space, such as 发 布, can't stand in
 * these lists.
 */
const words = (text: string) => text.split(' ')
const business = words('合同管理 业绩管理 财务管理 审批管理')
/**
 * The order matters here and in the lists below: `toHaveText` with an array compares the number of
 * buttons and their sequence, so a tool that is added, missing or moved fails the test.
 */
const agencyWorkbench = [
  ...words('全部房源 我的房源 合作房源 房源公共池 48H新上 地图找房 浏览历史 楼盘字典'),
  ...words('全部客源 我的客源 合作客源 客源公共池 客户获取'),
  ...business,
  ...words('贷款计算 房屋估值 楼市指数'),
]
const agencyTools = [
  ...words('创作中心 我的圈子 dera 广告管理 浏览收藏 审批管理 人员管理 机构信息'),
  ...words('我的钱包 我的下载 我的推广 vud 小程序 分享APP 客服中心 机构管理'),
]
const personWorkbench = words('我的房源 收藏关注 地图找房 浏览历史 合同管理 贷款计算 房屋估价 楼市指数')
const personTools = words(
  '浏览收藏 创作中心 我的圈子 dera 我的钱包 我的下载 我的推广 vud 分享APP 小程序 广告合作 客服中心',
)

/** Only eight tools are visible without a swipe. */
const person = { tools: personTools, inSight: 8, workbench: personWorkbench, refused: [] }
/**
 * `Infinity` as the end of `slice` keeps the whole list, so each of these tools that has an entry
 * in `pageOf` is opened.
 */
const member = { tools: agencyTools, inSight: Infinity, workbench: agencyWorkbench, refused: [] }
const roles = [
  ['reader', person],
  ['agent at 安居', { ...member, tools: agencyTools.filter((name) => name !== '我的钱包'), refused: business }],
  ['admin at 安居', member],
] as const

const offered = (page: Page) => top(page).locator('.tool-grid button')

async function thereAndBack(page: Page, name: string | RegExp, to: string, menu: string) {
  await press(page, name)
  await isAt(page, to)
  // The loading state must be gone before the next line looks for a failure. While a page still
  // loads there is no failed state yet, and a count of 0 would pass too early.
  await expect(top(page).locator('[data-state="loading"]:visible')).toHaveCount(0)
  await expect(top(page).locator('[data-state="failed"]:visible'), `${name}`).toHaveCount(0)
  await goBack(page)
  await isAt(page, menu)
}

for (const [account, { tools, inSight, workbench, refused }] of roles)
  test(`the tools of the ${account} open their pages`, async ({ page }) => {
    test.slow()
    await start(page, account)
    await press(page, '我的')
    await expect(offered(page)).toHaveText(tools)
    // Names without an entry in `pageOf`, such as 我的圈子 or 分享APP, are only checked for being
    // offered. For the reader the slice ends with vud, so seven of the eight tools are opened.
    // `refused` plays no part in this loop: the agent opens 审批管理 from here, though the workbench
    // refuses it below.
    for (const name of tools.slice(0, inSight)) if (pageOf[name]) await thereAndBack(page, name, pageOf[name], HOME)

    await press(page, 'dera')
    await expect(offered(page)).toHaveText(workbench)
    for (const name of workbench) {
      // A refused tool shows its message and leaves the workbench on top, so there is nothing to
      // go back from before the next name.
      if (refused.some((one) => one === name)) {
        await press(page, name)
        await said(page, '无权限访问')
        await isAt(page, WORKBENCH)
      } else if (pageOf[name]) await thereAndBack(page, name, pageOf[name], WORKBENCH)
    }
  })

test('the header and the settings lead to their pages', async ({ page }) => {
  await start(page, 'reader')
  await press(page, '我的')
  // Pairs in an array, because a key of an object can't be a regular expression. `/关注$/` accepts
  // any text before the label, such as a count.
  for (const [name, to] of [
    [/关注$/, 'focusUser/user'],
    [/粉丝$/, 'focusUser/fans'],
    ['认证', 'authentication/list'],
    ['切换', 'switchInstitution'],
    ['头像', 'homePage/mi'],
  ] as const)
    await thereAndBack(page, name, to, HOME)
  await press(page, '我的圈子')
  await expect(tab(page, '我的圈子')).toHaveAttribute('aria-selected', 'true')
  await press(page, '我的', '设置')
  for (const [name, to] of Object.entries({
    编辑资料: 'homePage/mi',
    账号和安全: 'security',
    隐私设置: 'privacy',
    字体大小: 'fontSize',
    推送消息设置: 'pushMessage',
    用户反馈: 'userFeedback',
    版本记录: 'versions',
    关于Quorvi: 'aboutDis',
  }))
    await thereAndBack(page, name, to, 'setUp')
  await press(page, '版本记录', /^2\.7\.2 版本/)
  await said(page, '优化了列表滚动的流畅度')
  await backTo(page, 'versions', 'setUp')
  await press(page, '账号和安全')
  // Made into a pattern, each label may be just a part of the button's name.
  for (const [name, to] of Object.entries({ 手机号变更: 'vifphonehone', 关联账号管理: 'party', 注销账号: 'Logout' }))
    await thereAndBack(page, new RegExp(name), to, 'security')
})

test('an administrator gets the agency’s tools only while acting for the agency', async ({ page }) => {
  // The same role without "at 安居" gets the lists of a private person, both in the tab and in the
  // workbench.
  await start(page, 'admin')
  await press(page, '我的')
  await expect(offered(page)).toHaveText(personTools)
  await press(page, 'dera')
  await expect(offered(page)).toHaveText(personWorkbench)
})

test('tools that need an account lead a guest to the login, and then back to the menu', async ({ page }) => {
  await page.goto(`/#/pages/${HOME}`)
  for (const name of ['消息', '我的']) await thereAndBack(page, name, LOGIN, HOME)
  for (const name of ['发资讯', '发圈文']) {
    // Pressed anew in each pass, since the trip to the login ends at the home page. 菜单 below is
    // pressed just once, so its tools must still be within reach after each return.
    await press(page, '发 布')
    await thereAndBack(page, name, LOGIN, HOME)
  }
  await press(page, '菜单')
  for (const name of words('扫一扫 浏览收藏 我的下载 vud 我的钱包 消息中心'))
    await thereAndBack(page, name, LOGIN, HOME)
  // The guest also pressed 我的 above, and that must not have left another tab marked as the current
  // one.
  await expect(button(page, '首页')).toHaveAttribute('aria-current', 'page')
})
