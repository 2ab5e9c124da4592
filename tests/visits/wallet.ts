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
  { path: `${WALLET}/wallet` },
  { path: `${WALLET}/withdraw/index` },
  { path: `${WALLET}/withdraw/bankInfo` },
  ...['SY', 'TX', 'FY', 'CZ', 'XF', 'AQ', 'KJ', 'FP'].map((type) => bills(type)),
  bills('SY', { steps: tap('全部收益') }),
  bills('XF', { steps: tap('去续费') }),
  { path: `${WALLET}/renewDetails/renewDetails`, query: renewal },
  { path: `${WALLET}/compents/invoiceOrder`, steps: tap('全选') },
  { path: `${WALLET}/invoice`, leadsTo: `${WALLET}/compents/invoiceOrder`, steps: tap('全选', '去开票') },
  { path: `${WALLET}/invoiceTitle/invoiceTitle` },
  { path: `${WALLET}/invoiceTitle/titleEdit`, steps: tap('企业单位') },
  { path: `${WALLET}/recordDetails` },
  { path: `${WALLET}/payForget/payForget` },
  { path: 'pages/mi/shop/shop' },
  { path: 'pages/mi/HotsPromotion/HotsPromotion' },
  { path: 'pages/mi/hotsDeatil/hotsDeatil', query: { order: promotion.id } },
  { path: 'pages/mi/myMember/member' },
  ...['cost', 'management', 'coupon', 'immediate', 'revenue', 'revenueMain'].map((name) => ({
    path: `${MORE}/${name}`,
  })),
  { path: `${MORE}/cost`, steps: tap('充值') },
  guarded('withdraw/index', 'admin at 安居'),
  guarded('withdraw/index', 'admin at 安居', '开票信息'),
  guarded('withdraw/index', 'admin at 安居', '邮寄发票'),
  bills('XF', { as: 'admin at 安居' }),
  { path: `${WALLET}/compents/invoiceOrder`, as: 'admin at 安居', steps: tap('全选', '去开票', '专用发票') },
] satisfies Visit[]
