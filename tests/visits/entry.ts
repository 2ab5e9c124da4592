import type { Page } from '@playwright/test'
import { questions } from '../../server/data/projects'
import { top } from '../app'
import { agentsRow, chooseCommunity, projectNamed, reviewedRow } from '../entry'
import { press } from '../taps'
import type { Visit } from '../visit'

const [HOUSE, DETAIL] = ['pages/house', 'pages/houseDetail']
const [home, shop] = [agentsRow('住宅', '出售'), agentsRow('商铺', '出租')]
const project = { id: projectNamed('木棉公馆').id }
const question = { id: questions.find(({ replies }) => replies.length > 1)!.id }
const as = 'admin at 安居'

async function valuate(page: Page) {
  await chooseCommunity(page, '湖滨里')
  await top(page).getByLabel('面积').fill('96')
  await press(page, '立即估值')
  await top(page).locator('.chart :is(canvas, svg)').waitFor()
}

export default [
  { path: `${HOUSE}/listing/basicInformation`, query: { house: '住宅', sell: '出售' }, as },
  { path: `${HOUSE}/listing/basicInformation`, query: { id: shop.room.uuid, edit: 1 }, as },
  { path: `${HOUSE}/info/index`, query: { id: home.room.uuid }, as },
  { path: `${HOUSE}/info/index`, query: { id: shop.room.uuid, type: 1 }, as },
  { path: `${HOUSE}/info/enterRoom`, query: { house: '住宅', sell: '出售' }, as },
  { path: `${HOUSE}/listing/replenishInfor`, query: { room_id: home.room.uuid }, as },
  { path: `${HOUSE}/evaluate/evaluate`, query: { id: reviewedRow }, as },
  { path: `${HOUSE}/propertyButler/commentManage/commentManage`, query: { id: home.id }, as },
  { path: `${HOUSE}/listing/room/askAnswer/askAnswer`, query: project, as },
  { path: `${HOUSE}/listing/room/answer/answer`, query: question, as },
  { path: `${HOUSE}/listing/room/allAnswer/allAnswer`, query: question, as },
  { path: `${HOUSE}/propertyButler/roomDrafts/roomDrafts`, as: 'agent at 安居' },
  {
    path: `${HOUSE}/selectCommunity/selectCommunity`,
    steps: (page) => page.getByPlaceholder('请输入楼盘名称').fill('湖'),
  },
  { path: `${HOUSE}/propertyButler/communityCorrection/communityCorrection`, query: { id: home.room.with_room } },
  { path: `${HOUSE}/operation/report`, query: { id: home.room.uuid, type: 1 } },
  { path: `${HOUSE}/operation/report`, query: { ...project, type: 3 } },
  { path: `${HOUSE}/evaluateInfo/evaluateInfo`, query: { id: reviewedRow } },
  { path: `${DETAIL}/more/answer`, query: project },
  { path: `${DETAIL}/more/questions`, query: project },
  { path: `${DETAIL}/newsComment/newsComment`, query: { id: projectNamed('澜悦湾').id } },
  { path: `${DETAIL}/roomDetail/moreComment`, query: { id: home.room.uuid } },
  { path: `${HOUSE}/purchaseTools/houseValuation/houseValuation` },
  { path: `${HOUSE}/purchaseTools/houseValuation/houseValuation`, steps: valuate },
  { path: `${HOUSE}/purchaseTools/houseValuationInfo/houseValuationInfo` },
  { path: `${HOUSE}/purchaseTools/houseValuationRecord/houseValuationRecord` },
] satisfies Visit[]
