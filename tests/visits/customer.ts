/*
 * Builds the visits to an agent's customer pages: lists, details, viewings and schedules. Clients
 * are picked by name or by who looks after them, and viewings by the price of their home, all at
 * load. The entries use short paths, and the export at the end adds the common folder and the role
 * to each, so an entry does not work on its own.
 */
import type { Page } from '@playwright/test'
import { clients, viewings } from '../../server/data/customers'
import { people } from '../../server/data/people'
import { findRow } from '../../server/data/rooms'
import { top } from '../app'
import type { Visit } from '../visit'

/**
 * The second person in `people`; the search for a colleague's client compares against this id, so
 * it has to be the agent the visits run as.
 */
const agent = people[1]!.id
const own = clients.find(({ name }) => name === '张太太')!
/**
 * Needs a keeper who is someone else. The first test matters because a client without a keeper
 * also differs from `agent`, and would otherwise pass.
 */
const colleagues = clients.find(({ with_user }) => with_user && with_user !== agent)!
const unclaimed = clients.find(({ with_user }) => !with_user)!
/** The order of viewings changes with the time of day, so these are found by the prices of their homes. */
const seen = [155, 339].map((price) =>
  viewings.find(({ client, row }) => client === own.id && findRow(row)!.room!.SJ === price)!,
)

/**
 * Clicks the first element whose whole text is the name, so a label repeated on several cards
 * leads to the first card.
 */
const tap = (name: string) => (page: Page) => top(page).getByText(name, { exact: true }).first().click()

/**
 * `seen` keeps the order of its prices: `seen[0]` is the home at 155 and `seen[1]` the one at 339.
 * The two-home schedule joins their ids with a comma and expects the places in the same order,
 * followed by 共2套. The `makeLook` pair shows the effect of `roomId`: 0套 without it, 1套 with it.
 */
const visits: Visit[] = [
  {
    path: 'wholeCustomer',
    shows: [
      '张太太 优质客户 买二手住宅: 150-200万·50-70㎡·1居-2居 租赁住宅: 3000-5000元/月·70-90㎡·2居-3居',
      '最近跟进: 电话沟通二十分钟，更在意通勤时间。 | 已带看 委托来源: 人际开发-老客户',
      '王先生 一般客户',
    ],
  },
  { path: 'myCustomer', shows: ['杨女士', '苏女士 一般客户 租赁商铺: 8000-10000元/月·50-100㎡·临街店铺'] },
  {
    path: 'cooperateCustomer',
    shows: ['775万 5室2厅3卫 188m² 许先生 优质客户 买二手住宅: 500-800万·110-130㎡·3居-4居', '我的业绩分成: 60%'],
  },
  { path: 'publicCustomer', shows: ['邱女士 优质客户', '暂无跟进 | 未带看', '江女士 一般客户'] },
  {
    path: 'obtainCustomer',
    shows: [
      '568万 3室2厅2卫 118.6m² 客源线索1 待联系 线索来源: 咨询 用户名称: 罗建平',
      '客源线索1 已联系 线索来源: 点赞 用户名称: 雨桐搬家日记',
    ],
  },
  { path: 'cooperateCustomer', steps: tap('终止合作') },
  ...[5, 6, 7, 8, 9].map((type) => ({ path: 'index', query: { type } })),
  { path: 'seachCustomer', storage: { customerHistory: ['陈女士', '湖滨里'] } },
  {
    path: 'customerDetails',
    query: { id: own.id, type: 1 },
    shows: [
      '张太太 优质客户 34% 信息完善率',
      `资产情况: 本市有 客源委托: 网络端口-其他网络 客源编码: ${own.id}`,
      '条件: 总价150-200 | 婚房 房源: 50-70㎡ | 1居-2居 位置: 福建省-厦门市-思明区',
    ],
  },
  {
    path: 'customerDetails',
    query: { id: own.id, type: 1 },
    steps: tap('跟进记录'),
    shows: ['录入人-林晓雯', '对学区有要求，先核实划片再推荐。'],
  },
  {
    path: 'customerDetails',
    query: { id: own.id, type: 1 },
    steps: tap('带看反馈'),
    shows: ['湖滨里 南北通透 满五唯一 带看时间:', '带看地址:安居置业湖滨店'],
  },
  {
    path: 'customerDetails',
    query: { id: colleagues.id, type: 0 },
    steps: tap('维护人'),
    shows: ['维护人: 周明远 联系方式: 13800000003 身份: 管理员'],
  },
  { path: 'customerDetails', query: { id: unclaimed.id, type: 3 }, shows: ['蔡女士 一般客户', '条件: 租价2000-3000'] },
  { path: 'enterClient' },
  {
    path: 'enterClient',
    query: { id: own.id },
    shows: [
      '委托来源: 网络端口-其他网络 客源分组: 优质客户 贷款情况: 本市有',
      '心理总价: 150-200万',
      '面积: 50-70㎡ 居室: 1居-2居 装修: 精装 朝向: 南',
      '小区: 白鹭洲畔',
      '张太太 13800001040',
    ],
  },
  { path: 'compent/further', query: { id: own.id } },
  { path: 'leadLook', query: { id: own.id }, shows: ['带看房源（13套）', '沧澜湾 西区 1471万 7室3厅7卫 512m²'] },
  {
    path: 'lookDetails',
    query: { id: seen[0]!.id },
    shows: ['梧桐里 155万 3室2厅1卫 96.3m² 带看时间:', '陪看人: 林晓雯'],
  },
  { path: 'makeLook', query: { id: own.id }, shows: ['张太太 优质客户', '带看房源(0套)'] },
  {
    path: 'makeLook',
    query: { id: own.id, roomId: findRow(seen[0]!.row)!.room!.uuid },
    shows: ['带看房源(1套)', '梧桐里 3室2厅1卫 | 96.3m² | 南 学区房 豪装房 有电梯 155万'],
  },
  {
    path: 'houseViewSchedule',
    query: { id: `${seen[0]!.id},${seen[1]!.id}` },
    shows: [
      '见面地点: 梧桐里,观澜雅苑,安居置业湖滨店 预约经纪人: 林晓雯 约看房源（共2套）',
      '观澜雅苑 339万 2室2厅1卫 89m² 服务经纪人 林晓雯 厦门安居置业有限公司',
      '2个小区2套房源，详情联系林晓雯 13800000002',
    ],
  },
  {
    path: 'houseViewSchedule',
    query: { id: seen[0]!.id },
    steps: (page) => page.getByRole('button', { name: '取消' }).click(),
  },
  { path: 'checkboxRoom/checkboxRoom', shows: ['新房 尾盘 542-754万元 92-128m²'] },
  { path: 'selectRoom', steps: tap('合作房源'), shows: ['已上架 叠拼别墅 三层带地下室 景观房 银湖小镇 500万'] },
]

/**
 * `path` and `as` come after the spread and so win: `index` becomes `pages/mi/Customer/index`, and
 * a role set on an entry above would be lost.
 */
export default visits.map((visit): Visit => ({
  ...visit,
  path: `pages/mi/Customer/${visit.path}`,
  as: 'agent at 安居',
}))
