import type { Page } from '@playwright/test'
import { challenges, posts, remarks } from '../../server/data/circlePosts'
import { clubs } from '../../server/data/circles'
import '../../server/samples/circleSamples'
import { top } from '../app'
import type { Visit } from '../visit'

const titled = (name: string) => clubs.find(({ title }) => title === name)!
const own = titled('我们上车了')
const { id } = own
const paid = titled('房贷算清楚')
const marked = titled('看懂房价')
const longIn = (one: { id: number }) =>
  posts.find(({ club, content, attachments }) => club === one.id && content.length > 150 && attachments.length)!
const ofType = (wanted: number) => posts.find(({ club, type }) => club === id && type === wanted)!
const discussed = posts.find((post) => remarks.filter((remark) => remark.post === post.id).length > 25)!
const challenge = challenges.find(({ club }) => club === id)!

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
const search = (word: string, button: string) => async (page: Page) => {
  await top(page).locator('input').fill(word)
  await top(page).getByRole('button', { name: button }).click()
}
const inTab =
  (...texts: string[]) =>
  async (page: Page) => {
    await page.locator('nav').getByText('圈子').click()
    await tap(...texts)(page)
  }
const HOME = 'pages/home/homePage/index'
const preview = { name: '苏晚晴', usertype: 3, time: '昨天 21:16', readNumber: 326, circle_id: paid.id }

export default [
  { path: HOME, steps: inTab() },
  { path: HOME, steps: inTab('我的圈子') },
  { path: HOME, steps: inTab('装修', '全部主题') },
  { path: 'pages/circle/punch', query: { id: paid.id } },
  { path: 'pages/circle/info', query: { id } },
  { path: 'pages/circle/info', query: { id: titled('小户型改造现场').id } },
  { path: 'pages/circle/info', query: { id: marked.id }, steps: tap('精华') },
  { path: 'pages/circle/details', query: { id: longIn(marked).id, type: 'find' } },
  { path: 'pages/circle/details', query: { id: longIn(paid).id } },
  { path: 'pages/circle/details', query: { id: discussed.id } },
  { path: 'pages/circle/details', query: { id: ofType(3).id } },
  { path: 'pages/houseDetail/more/jobs', query: { id: ofType(3).id } },
  { path: 'pages/circle/more', query: { id } },
  { path: 'pages/circle/look', query: { id } },
  { path: 'pages/circle/tryInfo', query: { id } },
  { path: 'pages/circle/functionality/clock', query: { id } },
  { path: 'pages/circle/sharePage', query: { type: 1, uuid: 'code', circleId: paid.id } },
  { path: 'pages/circle/setUp/problem', query: { id } },
  {
    path: 'pages/circle/askQuestion',
    query: { id: marked.owner, circleId: marked.id },
    async steps(page) {
      await top(page).locator('textarea').fill('岛内两房现在适合出手吗？')
      await tap('写好了', '付费提问')(page)
    },
  },
  { path: 'pages/circle/setUp/open', query: { id } },
  { path: 'pages/circle/setUp/cadr', query: { id } },
  { path: 'pages/circle/cardOk', query: { id, cadId: challenge.id } },
  { path: 'pages/home/circle/foundChallenge', query: { circleId: id }, steps: tap('累计打卡') },
  { path: 'pages/home/circle/startClock', query: { id: { ChallengeTitle: challenge.title, circle_id: id } } },
  { path: 'pages/home/circle/goSignUp', query: { circleId: id, id: challenge.id } },
  { path: 'pages/home/circle/foundCircle' },
  { path: 'pages/home/circle/foundCircle', steps: tap('下一步', '收费', '创建') },
  { path: 'pages/houseDetail/more/circleWealth', query: { id: '圈子财富榜' } },
  { path: 'pages/houseDetail/more/charts', query: { id: '打卡排行榜' }, steps: tap('换一批') },
  { path: 'pages/houseDetail/more/checkIn', steps: tap('积累打卡榜') },
  { path: 'pages/circle/specialSet', query: { id } },
  { path: 'pages/circle/selection', query: { id, circleId: ofType(1).id } },
  {
    path: 'pages/circle/info/columnArticle',
    query: { id: own.columns[0]!.id, name: own.columns[0]!.title, circleId: id },
  },
  { path: 'pages/circle/labelArt/index', query: { labelId: marked.labels[0]!.id, circleId: marked.id } },
  { path: 'pages/circle/cirHome', steps: tap(own.title) },
  { path: 'pages/circle/ciecleSearch', query: { id: marked.id }, steps: search('成交', '完成') },
  { path: 'pages/circle/search', steps: search('合同', '搜索') },
  { path: 'pages/circle/allCircle' },
  { path: 'pages/circle/circleSearch' },
  { path: 'pages/circle/interactive', steps: tap('管理', '全部') },
  { path: 'pages/circle/interactive', steps: tap('评论') },
  { path: 'pages/circle/details2', query: { id: longIn(marked).id, type: 'find' } },
  { path: 'pages/circle/details2', query: { id: ofType(2).id } },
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
