/*
 * Builds the visits to the pages where homes are entered, described, reviewed and valued, with the
 * questions and comments around them. Rows, a project and a question are looked up at load through
 * shared helpers and the server's data, and their keys become the queries. Pages for staff carry a
 * role, and the others leave it out. One valuation visit fills in the form before its texts are
 * expected.
 */
import type { Page } from '@playwright/test'
import { questions } from '../../server/data/projects'
import { top } from '../app'
import { agentsRow, chooseCommunity, projectNamed, reviewedRow } from '../entry'
import { press } from '../taps'
import type { Visit } from '../visit'

const [HOUSE, DETAIL] = ['pages/house', 'pages/houseDetail']
/**
 * Both the row and its room are used: `home.id` goes to `commentManage`, while most other visits
 * take `room.uuid`, and the correction page takes `room.with_room`. All of them are passed as some
 * form of id, so they are easy to mix up.
 */
const [home, shop] = [agentsRow('住宅', '出售'), agentsRow('商铺', '出租')]
const project = { id: projectNamed('木棉公馆').id }
/**
 * More than one reply is required because the `allAnswer` visit expects answers from two people.
 */
const question = { id: questions.find(({ replies }) => replies.length > 1)!.id }
/**
 * Named `as` so that entries can add the role in shorthand. A visit that lacks it sets no role at
 * all.
 */
const as = 'admin at 安居'

/**
 * The community and the area are filled in before the valuation is requested.
 */
async function valuate(page: Page) {
  await chooseCommunity(page, '湖滨里')
  await top(page).getByLabel('面积').fill('96')
  await press(page, '立即估值')
  // Waits until the chart is visible, whether it is drawn as a canvas or an svg, so that the steps
  // do not end while the result is still on its way.
  await top(page).locator('.chart :is(canvas, svg)').waitFor()
}

/**
 * Unit prices in the expected texts follow from the others: 1557 万元 is 58097.01 a metre for 268 ㎡,
 * and 6600 a month for 88 ㎡ is 75 a metre, or 2.50 a day over 30 days. Changing a price or an area
 * in the data means changing both numbers.
 */
export default [
  { path: `${HOUSE}/listing/basicInformation`, query: { house: '住宅', sell: '出售' }, as },
  {
    path: `${HOUSE}/listing/basicInformation`,
    query: { id: shop.room.uuid, edit: 1 },
    as,
    shows: [
      '标签: 临街',
      '楼盘: 杏林里巷',
      '杏林里巷 转角铺面 近地铁口 杨建国 13800002673 0592-5211746 杨明辉 13800003097 3502030097 1 4 1 1 103 6600 88',
    ],
  },
  {
    path: `${HOUSE}/info/index`,
    query: { id: home.room.uuid },
    as,
    shows: [
      '姓名: 陈淑贞 手机: 13800002841',
      '售房原因: 孩子就学 户口情况: 无户口，可迁出 抵押情况: 无',
      '楼盘: 听涛苑 楼栋: 6 详细地址: 1单元1层101号',
      '售价: 1557 万元 单价: 58097.01 元/平 是否唯一: 不唯一 付款方式: 组合贷款',
    ],
  },
  {
    path: `${HOUSE}/info/index`,
    query: { id: shop.room.uuid, type: 1 },
    as,
    shows: ['租价: 6600 元/月 单价: 2.50 元/平/天', '面积: 88 ㎡ 可否注册公司: 可注册', '13200 3 12 60'],
  },
  { path: `${HOUSE}/info/enterRoom`, query: { house: '住宅', sell: '出售' }, as },
  { path: `${HOUSE}/listing/replenishInfor`, query: { room_id: home.room.uuid }, as },
  {
    path: `${HOUSE}/evaluate/evaluate`,
    query: { id: reviewedRow },
    as,
    shows: ['老人住楼下，年轻人住楼上，谁也不吵谁。满两年免增值税，个税可以当面算清楚。 楼下会客和吃饭'],
  },
  { path: `${HOUSE}/propertyButler/commentManage/commentManage`, query: { id: home.id }, as },
  {
    path: `${HOUSE}/listing/room/askAnswer/askAnswer`,
    query: project,
    as,
    shows: ['木棉公馆 地铁沿线 文化学区 新房 尾盘 542-754万元 92-128m²', '早上等电梯久不久? 答 明远说房'],
  },
  { path: `${HOUSE}/listing/room/answer/answer`, query: question, as, shows: ['地下车位现在能买吗？'] },
  {
    path: `${HOUSE}/listing/room/allAnswer/allAnswer`,
    query: question,
    as,
    shows: ['海风很大在问 答 潘少聪 车位还没有开售', '答 叶承泽 规划的配比是1比0.9'],
  },
  { path: `${HOUSE}/propertyButler/roomDrafts/roomDrafts`, as: 'agent at 安居', shows: ['高层三房 客厅看湖 保存于'] },
  {
    path: `${HOUSE}/selectCommunity/selectCommunity`,
    // Types a single character that stands inside the expected name 枋湖新苑, not at its start, so the
    // search has to match within names.
    steps: (page) => page.getByPlaceholder('请输入楼盘名称').fill('湖'),
    shows: ['枋湖新苑 厦门市·湖里区'],
  },
  { path: `${HOUSE}/propertyButler/communityCorrection/communityCorrection`, query: { id: home.room.with_room } },
  { path: `${HOUSE}/operation/report`, query: { id: home.room.uuid, type: 1 } },
  { path: `${HOUSE}/operation/report`, query: { ...project, type: 3 } },
  {
    path: `${HOUSE}/evaluateInfo/evaluateInfo`,
    query: { id: reviewedRow },
    shows: ['林晓雯 本房源信息由我维护', '核心卖点: 老人住楼下，年轻人住楼上', '小区介绍: 车直接开到自家门口'],
  },
  { path: `${DETAIL}/more/answer`, query: project, shows: ['#木棉公馆#两梯四户，早上等电梯久不久？ 答 明远说房'] },
  { path: `${DETAIL}/more/questions`, query: project },
  {
    path: `${DETAIL}/newsComment/newsComment`,
    query: { id: projectNamed('澜悦湾').id },
    shows: ['小林在路上 5 样板间采光好'],
  },
  {
    path: `${DETAIL}/roomDetail/moreComment`,
    query: { id: home.room.uuid },
    shows: ['不加班的周三 点赞 请问晚上停车好停吗？'],
  },
  { path: `${HOUSE}/purchaseTools/houseValuation/houseValuation` },
  {
    path: `${HOUSE}/purchaseTools/houseValuation/houseValuation`,
    steps: valuate,
    shows: ['本楼盘价格走势 湖滨里'],
  },
  { path: `${HOUSE}/purchaseTools/houseValuationInfo/houseValuationInfo` },
  {
    path: `${HOUSE}/purchaseTools/houseValuationRecord/houseValuationRecord`,
    shows: ['湖滨里 96m² 约', '云筑花园 2室/79m² 约'],
  },
] satisfies Visit[]
