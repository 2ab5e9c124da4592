import type { Page } from '@playwright/test'
import { deals } from '../../server/data/customers'
import { people } from '../../server/data/people'
import '../../server/samples/agencySamples'
import { brokerAgency, builderAgency } from '../../server/samples/cast'
import { top } from '../app'
import type { Visit } from '../visit'

const tap =
  (...texts: string[]) =>
  async (page: Page) => {
    for (const text of texts) await page.getByText(text, { exact: true }).filter({ visible: true }).last().tap()
    await page.waitForFunction(() =>
      document.getAnimations().every(({ effect }) => effect?.getComputedTiming().endTime === Infinity),
    )
  }
const at = (path: string, more: Partial<Visit> = {}): Visit => ({
  path: `pages/mi/${path}`,
  as: 'admin at 安居',
  ...more,
})
const query = { id: brokerAgency.uuid }
const BOOK = 'homePage/mechanism/info/info'
const STORE = 'certification/publish/serviceStore'
const CONTRACT = 'homePage/contractManagement/contract'
const APPROVALS = 'homePage/approvalManagement/approvalManagement'
const contract = (trade: number) => ({
  id: deals.find(({ by, status, type_flag }) => by === people[2]!.id && status === 1 && type_flag === trade)!.id,
})

async function search(page: Page) {
  await top(page).getByRole('searchbox').fill(people[0]!.phone)
  await tap('搜索')(page)
  await top(page).getByText('添加').waitFor()
}

export default [
  at('certification/index', { shows: ['厦门安居置业有限公司 物业经纪 权限 管理员 加入时间', '成员数量 6人'] }),
  at(BOOK, {
    query,
    shows: ['周明远(明远说房) 机构管理员 13800000003', '谢俊豪(谢俊豪) 运营负责人 13950122266 设置权限 移出机构'],
  }),
  at(BOOK, { query, steps: tap('邀请成员加入', '手机号邀请加入') }),
  at(BOOK, { query, as: 'agent at 安居' }),
  at(BOOK, { query: { ...query, tab: 1 } }),
  at(BOOK, { query: { ...query, tab: 2 }, shows: ['周明远 厦门安居置业有限公司 已认证 专业版'] }),
  at(STORE, {
    query,
    steps: tap('运营成员'),
    shows: ['庄永辉 | 经纪人 | 运营成员 13950142058 | member6005@example.com 身份证件 资格证件'],
  }),
  at(STORE, { query, steps: tap('注销', '确定') }),
  at(STORE, {
    query: { id: builderAgency.id },
    as: 'guest',
    shows: ['厦门澜湾地产开发有限公司 地产开发 企业机构 地产开发 | 3人', '潘少聪 | 机构管理员'],
  }),
  at('certification/add', { shows: ['共6人', '机构管理员 共1人 周明远 13800000003'] }),
  at('certification/lookup'),
  at('certification/personnelSearch', { bare: true, steps: search }),
  at('certification/publish/editMechanismUser'),
  at('certification/publish/institutionInfo', {
    query: { id: builderAgency.uuid },
    as: 'manager at 澜湾',
    shows: [
      '组织机构代码： 91350200MA31387653 公司地址： 厦门市集美区杏林湾路368号 公司法人姓名： 潘少聪',
      '银行账号： 6222021001992670 联系电话： 0592-5813656',
      '机构类型： 地产开发 行业类型： 房地产开发',
      '运营负责人手机号码： 13950144532 机构联系邮箱： service3@example.com',
    ],
  }),
  at('homePage/mechanism/mechanism', { steps: (page) => page.getByLabel('第2张').tap() }),
  at('homePage/mechanism/score'),
  at('homePage/mechanism/info/vipPrice'),

  at(APPROVALS, {
    steps: tap('我收到'),
    shows: [
      '待审核 房源上架 审批 简装办公室 有车位 写字楼 | 173m² | 简装装修 维护人:明远说房',
      '待审核 房源获取 审批 南北通透 带车位 2室2厅1卫 | 89m² | 东南 领取人:林晓雯',
      '367万 待审核 房源上架',
    ],
  }),
  at(APPROVALS, {
    as: 'agent at 安居',
    shows: ['待审核 望山小筑 新楼盘 21000元/m²', '西 地铁房 豪装房 市中心 2800元/月'],
  }),
  at('homePage/contractManagement/contractManagement', {
    shows: [
      '已失效 两房总价低 业主诚心卖 业主:张国华 客户:林先生',
      '近地铁 长租优先 业主:柯天赐 客户:郑女士',
      '成交租金: 6200元/月',
    ],
  }),
  at(CONTRACT, {
    query: contract(1),
    shows: [
      '签约人员:周明远·厦门安居置业有限公司 成交总价: 489万元 交易类型: 买卖',
      '卖方: 曾素芳 房源维护人: 周明远 买方: 张太太 客源维护人: 林晓雯',
      '成交总价: 489 万元 交易面积: 96.3 m² 成交单价: 50778.82 元/m²',
      '服务佣金: 73350 元 实收佣金: 36675 元 服务费: 14670 元',
    ],
  }),
  at(CONTRACT, {
    query: contract(2),
    steps: tap('编辑'),
    shows: ['成交租金: 3500元/月 交易类型: 租赁', '3500 116 3500 1750 700 700'],
  }),
  at('homePage/performance/performance', {
    shows: [
      '林晓雯(林晓雯) 职务：经纪人 应收总业绩：345700 实收总业绩：318875',
      '曾婉婷(曾婉婷) 职务：经理 应收总业绩：41750 实收总业绩：22025',
    ],
  }),
  at('homePage/finance/finance'),

  at('common/houseFind'),
  at('properties/index', {
    shows: ['已上架 二期(松岭雅居) 区域:思明区 地址:体育路41号 类型:住宅'],
  }),
  at('properties/index', {
    steps: tap('新建楼盘'),
    shows: ['未提交 云栖里(云栖雅苑) 区域:思明区 地址:莲前西路316号 类型:住宅 基础信息 楼栋信息 提交'],
  }),
  at('purchaseTools/floorPolicy'),
  at('purchaseTools/floorPolicy', { steps: tap('城区') }),
  at('purchaseTools/releaseTools'),
] satisfies Visit[]
