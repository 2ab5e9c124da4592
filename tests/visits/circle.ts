/*
 * Builds the visits to the circle pages as readers see them: feeds, posts, challenges, questions,
 * search and the forms for a new circle. Circles are looked up by title and posts by their traits
 * when the module loads, after the sample import has run for its side effects. Those records
 * supply the queries, while most expected texts are written out, so a change in the sample data
 * can call for a change here. The step helpers return functions that take the page, which lets an
 * entry name its taps in one line.
 */
import type { Page } from '@playwright/test'
import { challenges, posts, remarks } from '../../server/data/circlePosts'
import { clubs } from '../../server/data/circles'
import '../../server/samples/circleSamples'
import { top } from '../app'
import type { Visit } from '../visit'

/**
 * The title must match in full. An unknown title gives `undefined` despite the `!`, and the first
 * read of its `id` then throws at load.
 */
const titled = (name: string) => clubs.find(({ title }) => title === name)!
const own = titled('我们上车了')
/**
 * This is the id of `own`; `ofType` and `challenge` search only within that circle.
 */
const { id } = own
const paid = titled('房贷算清楚')
const marked = titled('看懂房价')
/**
 * The post needs more than 150 characters and at least one attachment. The `download` visit relies
 * on the second condition, since it stores `attachments[0]` as its file path.
 */
const longIn = (one: { id: number }) =>
  posts.find(({ club, content, attachments }) => club === one.id && content.length > 150 && attachments.length)!
/**
 * Returns the first post of the wanted type, so the order of `posts` decides which one a visit
 * opens. The `selection` visit passes such a post's id as `circleId` and the circle's own id as
 * `id`.
 */
const ofType = (wanted: number) => posts.find(({ club, type }) => club === id && type === wanted)!
/**
 * Counts the remarks of each post in turn and stops at the first with more than 25. The visit
 * expects 评论(31), so an earlier post that passes 25 would take its place and break that text.
 */
const discussed = posts.find((post) => remarks.filter((remark) => remark.post === post.id).length > 25)!
const challenge = challenges.find(({ club }) => club === id)!

/**
 * Taps the texts one after another, each awaited, because a later one may appear only after the
 * tap before it: 下一步, 收费, 创建. A target can be a text or a label, and `or` may match several
 * elements, which a click would reject, so one is taken. The visibility filter has to stand before
 * `first()`, or a hidden match earlier in the page could be chosen.
 */
const tap =
  (...texts: string[]) =>
  async (page: Page) => {
    for (const text of texts)
      await top(page)
        .getByText(text, { exact: true })
        .or(top(page).getByLabel(text, { exact: true }))
        .filter({ visible: true })
        .first()
        .click()
  }
/**
 * Expects a single `input` on the page, as `fill` throws when its locator matches several. The
 * button name matches as a part of the full name here, unlike the exact texts in `tap`.
 */
const search = (word: string, button: string) => async (page: Page) => {
  await top(page).locator('input').fill(word)
  await top(page).getByRole('button', { name: button }).click()
}
/**
 * Opens the circle tab of the home page and then taps the given texts. Without texts the loop in
 * `tap` has nothing to do, so `inTab()` just opens the tab. The search for 圈子 is limited to `nav`
 * because the word also occurs in the page's content.
 */
const inTab =
  (...texts: string[]) =>
  async (page: Page) => {
    await page.locator('nav').getByText('圈子').click()
    await tap(...texts)(page)
  }
const HOME = 'pages/home/homePage/index'
/**
 * Holds the fields that the `nodetails` visit spreads into its `data`, next to `dataType` and
 * `answerList`. Only `circle_id` comes from the sample data.
 */
const preview = { name: '苏晚晴', usertype: 3, time: '昨天 21:16', readNumber: 326, circle_id: paid.id }

export default [
  { path: HOME, steps: inTab(), shows: ['晚晴的家 小户型改造现场'] },
  { path: HOME, steps: inTab('我的圈子'), shows: ['我们上车了 一舟同学', '带看实战课 林晓雯'] },
  { path: HOME, steps: inTab('装修', '全部主题'), shows: ['新房验收队 成员 24', '六平米阳台'] },
  {
    path: 'pages/circle/punch',
    query: { id: paid.id },
    shows: ['14 主题 1 问答 4 精华 26 成员 圈主：蔡老师聊贷款', '付费须知₮ 168'],
  },
  {
    path: 'pages/circle/info',
    query: { id },
    shows: ['我们上车了 成员 28 主题 11', '专栏：看房笔记 看房打卡', '罗建平 嘉宾 置顶'],
  },
  {
    path: 'pages/circle/info',
    query: { id: titled('小户型改造现场').id },
    shows: ['成员 27 主题 17', '专栏：户型图纸、真实账单 三十天断舍离'],
  },
  {
    path: 'pages/circle/info',
    query: { id: marked.id },
    steps: tap('精华'),
    shows: ['成员 26 主题 16', '李牧远 圈主 置顶'],
  },
  {
    path: 'pages/circle/details',
    query: { id: longIn(marked).id, type: 'find' },
    shows: ['李牧远 圈主', '二手房税费对照表.pdf 看懂房价 成员26人', '评论(1) 明远说房'],
  },
  {
    path: 'pages/circle/details',
    query: { id: longIn(paid).id },
    shows: ['评论(2) 部分内容已隐藏', '房贷算清楚 蔡老师聊贷款创建,已有26成员'],
  },
  { path: 'pages/circle/details', query: { id: discussed.id }, shows: ['租客之家 圈主 置顶', '评论(31) 明远说房'] },
  { path: 'pages/circle/details', query: { id: ofType(3).id }, shows: ['一舟同学 圈主', '作业题目写下你最在意的三条'] },
  { path: 'pages/houseDetail/more/jobs', query: { id: ofType(3).id }, shows: ['共1人提交，已交1份作业 1 罗建平 嘉宾'] },
  { path: 'pages/circle/more', query: { id }, shows: ['我们上车了 圈子号：687456'] },
  { path: 'pages/circle/look', query: { id } },
  { path: 'pages/circle/tryInfo', query: { id } },
  { path: 'pages/circle/functionality/clock', query: { id } },
  {
    path: 'pages/circle/sharePage',
    query: { type: 1, uuid: 'code', circleId: paid.id },
    shows: ['合伙人邀请函 Hi,一舟同学：我创建了圈子『房贷算清楚』', '26 成员数 14 主题数'],
  },
  {
    path: 'pages/circle/setUp/problem',
    query: { id },
    shows: ['4人 一舟同学 圈主 回答了1个提问', '傅欣然 合伙人 回答了0个提问 向TA提问'],
  },
  {
    path: 'pages/circle/askQuestion',
    query: { id: marked.owner, circleId: marked.id },
    // The question is typed before 写好了 is tapped, and 付费提问 follows. In this visit's query `id` is
    // the owner of the circle, and the circle itself goes in `circleId`.
    async steps(page) {
      await top(page).locator('textarea').fill('岛内两房现在适合出手吗？')
      await tap('写好了', '付费提问')(page)
    },
    shows: ['提问 李牧远 本月免费提问剩余3次'],
  },
  { path: 'pages/circle/setUp/open', query: { id }, shows: ['题目写下你最在意的三条和可以放弃的三条。'] },
  {
    path: 'pages/circle/setUp/cadr',
    query: { id },
    shows: ['看房打卡 每看一套写三句话：喜欢、犹豫、价格。 打卡长期有效 2人已打卡'],
  },
  {
    path: 'pages/circle/cardOk',
    query: { id, cadId: challenge.id },
    shows: ['看房打卡 2人参加 2次打卡', '厨房有窗。犹豫：楼下是幼儿园。'],
  },
  { path: 'pages/home/circle/foundChallenge', query: { circleId: id }, steps: tap('累计打卡') },
  { path: 'pages/home/circle/startClock', query: { id: { ChallengeTitle: challenge.title, circle_id: id } } },
  {
    path: 'pages/home/circle/goSignUp',
    query: { circleId: id, id: challenge.id },
    shows: ['看房打卡 60天打卡任务 打卡规则 每看一套写三句话'],
  },
  { path: 'pages/home/circle/foundCircle' },
  { path: 'pages/home/circle/foundCircle', steps: tap('下一步', '收费', '创建') },
  { path: 'pages/houseDetail/more/circleWealth', query: { id: '圈子财富榜' }, shows: ['2 看懂房价 3 合同里的小字'] },
  { path: 'pages/houseDetail/more/charts', query: { id: '打卡排行榜' }, steps: tap('换一批') },
  { path: 'pages/houseDetail/more/checkIn', steps: tap('积累打卡榜') },
  { path: 'pages/circle/specialSet', query: { id }, shows: ['1个专栏 看房笔记'] },
  { path: 'pages/circle/selection', query: { id, circleId: ofType(1).id }, shows: ['看房笔记 2个主题'] },
  {
    path: 'pages/circle/info/columnArticle',
    query: { id: own.columns[0]!.id, name: own.columns[0]!.title, circleId: id },
    shows: ['傅欣然 合伙人', '我们坐在地板上吃了一碗泡面。'],
  },
  {
    path: 'pages/circle/labelArt/index',
    query: { labelId: marked.labels[0]!.id, circleId: marked.id },
    shows: ['#成交#', '挂牌量连续三周下降，成交量没动。'],
  },
  { path: 'pages/circle/cirHome', steps: tap(own.title), shows: ['小户型改造现场 付费 晚晴的家'] },
  {
    path: 'pages/circle/ciecleSearch',
    query: { id: marked.id },
    steps: search('成交', '完成'),
    shows: ['第二周：没有成交。'],
  },
  { path: 'pages/circle/search', steps: search('合同', '搜索'), shows: ['要求所有共有人', '许知夏 合同里的小字'] },
  { path: 'pages/circle/allCircle' },
  { path: 'pages/circle/circleSearch' },
  { path: 'pages/circle/interactive', steps: tap('管理', '全部'), shows: ['租客之家 圈主 置顶'] },
  {
    path: 'pages/circle/interactive',
    steps: tap('评论'),
    shows: ['现在说清楚，比以后猜要好。 两个人买房，房产证怎么写名字？'],
  },
  { path: 'pages/circle/details2', query: { id: longIn(marked).id, type: 'find' } },
  {
    path: 'pages/circle/details2',
    query: { id: ofType(2).id },
    shows: ['叶承泽', '向 一舟同学 提问 两个人买房，房产证怎么写名字？ 一舟同学：出资比例可以'],
  },
  { path: 'pages/circle/details2', query: { id: longIn(paid).id } },
  {
    path: 'pages/circle/nodetails',
    query: {
      data: {
        ...preview,
        dataType: 1,
        answerList: { name: '蔡文博', title: '提前还款划算吗？', data: ['先看利率。', '再看手里的现金。'] },
      },
    },
  },
  { path: 'pages/circle/info2', query: { id } },
  { path: 'pages/circle/setUp/download', storage: { filePath: longIn(marked).attachments[0] } },
  { path: 'pages/circle/setUp/pdfWeb' },
] satisfies Visit[]
