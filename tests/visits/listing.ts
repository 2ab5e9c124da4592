import type { Page } from '@playwright/test'
import { clients } from '../../server/data/customers'
import { people } from '../../server/data/people'
import { rows } from '../../server/data/rooms'
import { top } from '../app'
import type { Visit } from '../visit'

const LISTING = 'pages/house/listing'
const [reader, agent, head] = people.map(({ id }) => id)

const shelved = (keeper?: number) => rows.filter((row) => row.room && row.keeper === keeper && row.status === 5)
const ofKind = (keeper: number | undefined, LRLX: string, JYLX: string) =>
  shelved(keeper).find(({ room }) => room!.LRLX === LRLX && room!.JYLX === JYLX)!.room!
const [home, rental] = [ofKind(agent, '住宅', '出售'), ofKind(agent, '住宅', '出租')]
const pooled = rows.find(({ room, keeper }) => room && !keeper)!
const customerOf = (keeper?: number) => clients.find(({ with_user }) => with_user === keeper)!.id

const tap =
  (...names: string[]) =>
  async (page: Page) => {
    for (const name of names) await top(page).getByText(name, { exact: true }).first().click()
  }

const ofAgent: Visit[] = [
  {
    path: `${LISTING}/room/wholeroom`,
    shows: [
      '已上架 湖滨里 南北通透 满五唯一 满五年 学区房 地铁房 湖滨里 一期 568万 3室2厅2卫 118.6m²',
      '待审核 单身公寓 家电齐全 地铁房 景观房 精装修 江畔一号 2500元/月 1室0厅1卫 28.5m²',
    ],
  },
  {
    path: `${LISTING}/room/cooperateRoom`,
    shows: [
      '南山小筑 五房三代同住 豪华装修 维护人:庄永辉',
      '许先生 优质客户 维护人:庄永辉 买二手住宅: 500-800万·110-130㎡·3居-4居',
      '自留业绩分成: 60%',
    ],
  },
  {
    path: `${LISTING}/room/publicRoom`,
    shows: ['天青苑', '新房 在售 163-332万元 71-145m²', '银湖集市 5000元/月 87m²'],
  },
  { path: `${LISTING}/room/fortyEightHourRoom`, shows: ['已上架 开间方正 价格可谈', '沧江国际 793万 422m²'] },
  { path: `${LISTING}/room/seachRoom` },
  {
    path: `${LISTING}/room/myRoom`,
    steps: (page) => top(page).locator('.q-acts').getByText('更多').first().click(),
    shows: [
      '写跟进 评论管理 下架 成交 删除 收起 待审核',
      '已成交 江头晴园 西南向 傍晚有光 精装拎包入住 满两年 学区房 地铁房 江头晴园 523万 4室2厅2卫 142m²',
      '已上架 湖滨里 次卧合租 朝南 拎包入住',
    ],
  },
  {
    path: `${LISTING}/room/wholeroom`,
    steps: tap('商办', '区域', '福建省', '厦门市'),
    shows: ['思明区 海沧区 湖里区', '市集档口 适合美容美发'],
  },
  { path: `${LISTING}/room/cooperateRoom`, steps: tap('终止合作') },
  { path: `${LISTING}/search` },
  {
    path: `${LISTING}/history/history`,
    shows: ['转角铺面 可做餐饮 116㎡ 湖滨商业街 商铺 出租 临街 可餐饮 17500元/月 5.03元/㎡/天', '136万元 1.73万/㎡'],
  },
  ...[0, 1, 2, 3, 4].map((type) => ({ path: `${LISTING}/mainList`, query: { type } })),
  {
    path: `${LISTING}/mainList`,
    query: { type: 2 },
    steps: (page) => top(page).getByRole('button', { name: '成交' }).first().click(),
  },
  {
    path: `${LISTING}/mainInfo`,
    query: { uuid: home.uuid, type: 1 },
    shows: [
      `${home.name} 在售 景观房 ${home.SJ}万 总价 58097.01元/平 单价`,
      `小区： 听涛苑 面积： ${home.MJ}㎡ 用途： 住宅 户型： ${home.HX} 朝向： ${home.CX} 楼层： 1层 共(3层)`,
      `业主姓名： ${home.YZXM} 联系方式： ${home.YZSJ} 售房原因： 孩子就学`,
      '单元号： 1单元 门牌： 101',
      '总楼栋数： 5 总户数： 412',
    ],
  },
  {
    path: `${LISTING}/mainInfo`,
    query: { uuid: rental.uuid, type: 1 },
    steps: tap('业主详情'),
    shows: [
      `${rental.ZJ}元/月 租金 3.16元/平/天 单价`,
      `业主姓名： ${rental.YZXM} 联系方式： ${rental.YZSJ}`,
      '租赁方式： 合租 租赁要求： 短租（1-3个月） 租客要求： 无要求 付款方式： 押一付一 业主底价： 1600元/月',
    ],
  },
  {
    path: `${LISTING}/mainInfo`,
    query: { uuid: ofKind(agent, '商铺', '出租').uuid, type: 4 },
    steps: tap('房源详情'),
    shows: [
      '6600元/月 租金 2.50元/平/天 单价',
      '押金： 13200元 缴租频率： 3个月',
      '最短租期： 12个月 最长租期： 60个月',
    ],
  },
  {
    path: `${LISTING}/mainInfo`,
    query: { uuid: ofKind(head, '商铺', '出售').uuid, type: 0 },
    steps: tap('维护人'),
    shows: ['687万 总价 68019.80元/平 单价', '门牌： ***', '现有租赁情况： 有租约，清退后转让', '周明远'],
  },
  {
    path: `${LISTING}/mainInfo`,
    query: { uuid: pooled.room!.uuid, type: 3, outer_id: pooled.id },
    steps: tap('小区详情'),
    shows: ['楼层： 高层', '占地面积： 38550m² 建筑面积： 125150m²', '地上车位数： 73 地下车位数： 582'],
  },
  {
    path: `${LISTING}/followup`,
    query: { uuid: home.uuid },
    shows: ['业主同意周末带看，钥匙放在店里。 录入人-林晓雯'],
  },
  { path: `${LISTING}/followup`, query: { uuid: home.uuid }, steps: tap('写跟进'), shows: [`跟进房源:${home.name}`] },
  {
    path: `${LISTING}/mateList/mateList`,
    query: { uuid: home.uuid, type: 0 },
    shows: [
      '楼盘名称: 听涛苑 房源类型: 住宅 住宅单价: 5.81万/平 住宅面积: 268㎡ 物业地址: 曾厝垵北路18号',
      '许先生 买二手住宅: 500-800·110-130·3居-4居 委托来源: 人际开发-老客户 客源维护人: 庄永辉',
    ],
  },
  {
    path: `${LISTING}/mateList/mateList`,
    query: { uuid: ofKind(head, '住宅', '出租').uuid, type: 1 },
    shows: ['维护人:明远说房 · 厦门安居置业有限公司', '住宅单价: 0.92元/平/天 住宅面积: 116㎡', '潘女士'],
  },
  {
    path: `${LISTING}/mateList/mateList`,
    query: { id: customerOf(agent), type: 2 },
    shows: ['心理价位: 5000-8000元/月 居室偏好: 暂无', '2500元/月 1室0厅1卫 28.5m²'],
  },
  {
    path: `${LISTING}/mateList/mateList`,
    query: { id: customerOf(head), type: 3 },
    steps: tap('展开需求'),
    shows: ['小区偏好: 湖滨里 心理价位: 500-800万', '110-130㎡ | 3居-4居 | 精装 | 商业贷款'],
  },
  { path: `${LISTING}/mateCustomers/mateCustomers` },
  { path: `${LISTING}/dealForm/dealForm` },
  {
    path: `${LISTING}/room/selectRoom`,
    query: { uuid: home.uuid },
    shows: ['1557万 5室3厅4卫 268m²', '叶女士 其他客户 买新房住宅: 200-250万·90-110㎡·3居-4居'],
  },
  {
    path: `${LISTING}/room/selectRoom`,
    query: { uuid: shelved(agent).filter(({ room }) => room!.SJ)[2]!.room!.uuid },
    steps: tap('合作客源'),
    shows: ['775万 5室2厅3卫 188m² 选择关联的合作客源 许先生', '客源维护人: 庄永辉 客源业绩分成: 40%'],
  },
  {
    path: `${LISTING}/room/dealInstitutionRoom`,
    query: { uuid: rental.uuid, client_id: customerOf(agent) },
    shows: [
      '1800元/月 1室0厅1卫 19m² 关联客源 黄先生',
      `卖方: ${rental.YZXM} 维护人: 林晓雯 买方: 黄先生 维护人: 林晓雯`,
    ],
  },
  ...[home, rental].map(({ uuid }) => ({ path: `${LISTING}/room/dealRoom`, query: { uuid } })),
  {
    path: 'pages/house/selectMechanismin/selectMechanismin',
    shows: ['曾婉婷（曾婉婷) 运营合伙人 13950116081 庄永辉（庄永辉) 运营成员'],
  },
]

export default [
  ...ofAgent.map((visit): Visit => ({ ...visit, as: 'agent at 安居' })),
  {
    path: `${LISTING}/room/myRoom`,
    shows: ['待上架 业主直售 地下产权车位 莲荷新舍 28万 13.5m²', '已成交 爸妈的老房子 爱惜者优先'],
  },
  { path: `${LISTING}/mainList` },
  {
    path: `${LISTING}/room/dealInstitutionRoom`,
    query: { uuid: shelved(reader)[0]!.room!.uuid },
    shows: ['302万 2室1厅1卫 63.5m²', '卖方: 陈一舟 买方: 成交总价:'],
  },
  {
    path: 'pages/houseDetail/roomCollection/roomCollection',
    shows: [
      '新房 芗城区 尾盘 水仙里 住宅/建面71-145m²/芗城区 市中心',
      '租赁 湖里区 197 中间楼层 简装租金实在 2室1厅1卫/68㎡/湖里区 和光公寓 有电梯 3100元/月',
    ],
  },
] satisfies Visit[]
