import type { Page } from '@playwright/test'
import { sales } from '../../server/data/orders'
import { services } from '../../server/data/services'
import { people } from '../../server/data/people'
import '../../server/samples/moneySamples'
import { enterPayPassword, open, top } from '../app'
import type { Visit } from '../visit'

const WALLET = 'pages/mi/homePage/wallet'
const MORE = 'pages/mi/homePage/fouthcontent'
const reader = people[0]!.id

const tap =
  (...texts: string[]) =>
  async (page: Page) => {
    for (const text of texts) await top(page).getByText(text, { exact: true }).first().click()
  }

/** A page behind the pay password. */
const guarded = (path: string, as: Visit['as'], ...taps: string[]): Visit => ({
  path: `${WALLET}/payPassword/index`,
  query: { type: 2 },
  as,
  async steps(page) {
    await enterPayPassword(page)
    await top(page).getByText('收益明细').waitFor()
    if (path !== 'wallet') await open(page, `/${WALLET}/${path}`)
    await page.locator(`[data-route="${WALLET}/${path}"]`).waitFor()
    await tap(...taps)(page)
  },
})
const bills = (type: string, more?: Partial<Visit>): Visit => ({ path: `${WALLET}/billList`, query: { type }, ...more })

const { until, orders } = services.find(({ kind }) => kind === 'PERSON_PUBLISH')!
const renewal = {
  id: orders[0]!.system_order,
  startTime: orders[0]!.created_at,
  endTime: until,
  title: 'PERSON_PUBLISH',
}
const promotion = sales.find(({ by, ware }) => by === reader && ware.kind === 'NEWS_PROMOTE')!

export default [
  guarded('wallet', 'reader', '充值', '₮30'),
  {
    path: `${WALLET}/wallet`,
    shows: [
      '余额 12843.4 提现 提现中 ₮800 待结算 ₮560 冻结款 ₮50 Quorvi币 3315 充值',
      '付费圈子 11152 创作活动 4800 赞赏 2635 付费提问 1888 付费文章 650.4 付费视频 128 费用概览',
      '付费圈子 527 加热推广 220 赞赏作者 100 找房服务 68 付费文章 38',
    ],
  },
  { path: `${WALLET}/withdraw/index`, shows: ['可提现金额 12843.4', '海峡银行 6222021001112345678'] },
  { path: `${WALLET}/withdraw/bankInfo`, shows: ['持卡人姓名: 陈一舟 身份证号: 3502**********1000'] },
  bills('SY', { shows: ['付费提问 状态 - 待结算', '赞赏 状态 - 已冻结', '创作活动 状态 - 已结算', '+ ₮9.9 创作活动'] }),
  bills('TX', { shows: ['状态 800', '提现中 1300', '已提现成功 1600'] }),
  bills('FY', { shows: ['找房服务 状态 - 支付成功', '- ₮68 付费圈子', '赞赏作者 状态 - 支付失败'] }),
  bills('CZ', { shows: ['支付成功 80', '支付失败 550'] }),
  bills('XF', { shows: [`找房服务 68 ${until.slice(0, 10)} 去续费`] }),
  bills('AQ'),
  bills('KJ', { shows: ['8折 未使用 找房服务八折', '7折 已使用 新人入圈七折'] }),
  bills('FP', { shows: ['可开票金额： ￥3068', '陈一舟 【已开票】 现代服务*服务费 ¥80'] }),
  bills('SY', { steps: tap('全部收益') }),
  bills('XF', { steps: tap('去续费') }),
  {
    path: `${WALLET}/renewDetails/renewDetails`,
    query: renewal,
    shows: [`到期时间： ${until.slice(0, 10)}`, '高楼层采光好 学区名额未使用 思明区 莲荷新舍 302万2室1厅1卫 63.5m²'],
  },
  { path: `${WALLET}/compents/invoiceOrder`, steps: tap('全选'), shows: ['找房服务 ¥68'] },
  {
    path: `${WALLET}/invoice`,
    leadsTo: `${WALLET}/compents/invoiceOrder`,
    steps: tap('全选', '去开票'),
  },
  { path: `${WALLET}/invoiceTitle/invoiceTitle`, shows: ['陈一舟 个人'] },
  { path: `${WALLET}/invoiceTitle/titleEdit`, steps: tap('企业单位') },
  { path: `${WALLET}/recordDetails` },
  { path: `${WALLET}/payForget/payForget`, shows: ['**舟'] },
  { path: 'pages/mi/shop/shop', shows: ['金额:₮18 带看实战课Ⓟ', '金额:₮129 小户型改造现场Ⓟ'] },
  {
    path: 'pages/mi/HotsPromotion/HotsPromotion',
    shows: [
      '带着卷尺看房的第三个月Ⓟ 加热推广 ₮38/¥38 835 热度值 ｜ 3425 阅读量 ｜ 28 点赞量 ｜ 11 收藏量',
      '高楼层采光好 学区名额未使用Ⓟ 加热推广 ₮150/¥150 520 热度值 ｜ 80 阅读量 ｜ 50 点赞量 ｜ 30 收藏量',
    ],
  },
  {
    path: 'pages/mi/hotsDeatil/hotsDeatil',
    query: { order: promotion.id },
    shows: [
      '推广人: 一舟同学 推广用户: 同城读者 500+ 预计时长: 24小时 推广方式: 智能推广',
      '服务价格: ₮30 特惠价格: ₮20 优惠折扣: 暂无折扣 实际支付: ₮20 支付方式: 钱包支付',
      '热度值: 794 阅读量: 2956 点赞量: 47 收藏量: 10',
    ],
  },
  { path: 'pages/mi/myMember/member', shows: ['1个月 ￥268 ￥298 3个月 ￥238 ￥258'] },
  { path: `${MORE}/cost` },
  {
    path: `${MORE}/management`,
    shows: ['充值Quorvi币 ₮180 ￥180', '房源加热 同城读者 3000+ ￥150'],
  },
  { path: `${MORE}/coupon` },
  { path: `${MORE}/immediate` },
  { path: `${MORE}/revenue`, shows: ['可提余额 ￥12843.4', '积累收入 ￥20643.4 已提金额 ￥7800'] },
  { path: `${MORE}/revenueMain` },
  { path: `${MORE}/cost`, steps: tap('充值') },
  {
    ...guarded('withdraw/index', 'admin at 安居'),
    shows: ['提现金额： 8607.8元 银行信息 海峡银行湖滨支行 6222021001992048'],
  },
  guarded('withdraw/index', 'admin at 安居', '开票信息'),
  guarded('withdraw/index', 'admin at 安居', '邮寄发票'),
  bills('XF', { as: 'admin at 安居', shows: ['机构认证 300', '找房服务 2398'] }),
  {
    path: `${WALLET}/compents/invoiceOrder`,
    as: 'admin at 安居',
    steps: tap('全选', '去开票', '专用发票'),
    shows: [
      '单位名称: 厦门安居置业有限公司 纳税人识别号: 91350200MA31234567 注册地址: 厦门市思明区湖滨南路218号一层',
      '注册电话: 0592-5810234 开户银行: 海峡银行湖滨支行 银行账号: 6222021001992048',
    ],
  },
] satisfies Visit[]
