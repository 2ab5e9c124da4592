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
  at('certification/index'),
  at(BOOK, { query }),
  at(BOOK, { query, steps: tap('邀请成员加入', '手机号邀请加入') }),
  at(BOOK, { query, as: 'agent at 安居' }),
  at(BOOK, { query: { ...query, tab: 1 } }),
  at(BOOK, { query: { ...query, tab: 2 } }),
  at(STORE, { query, steps: tap('运营成员') }),
  at(STORE, { query, steps: tap('注销', '确定') }),
  at(STORE, { query: { id: builderAgency.id }, as: 'guest' }),
  at('certification/add'),
  at('certification/lookup'),
  at('certification/personnelSearch', { bare: true, steps: search }),
  at('certification/publish/editMechanismUser'),
  at('certification/publish/institutionInfo', { query: { id: builderAgency.uuid }, as: 'manager at 澜湾' }),
  at('homePage/mechanism/mechanism', { steps: (page) => page.getByLabel('第2张').tap() }),
  at('homePage/mechanism/score'),
  at('homePage/mechanism/info/vipPrice'),

  at(APPROVALS, { steps: tap('我收到') }),
  at(APPROVALS, { as: 'agent at 安居' }),
  at('homePage/contractManagement/contractManagement'),
  at(CONTRACT, { query: contract(1) }),
  at(CONTRACT, { query: contract(2), steps: tap('编辑') }),
  at('homePage/performance/performance'),
  at('homePage/finance/finance'),

  at('common/houseFind'),
  at('properties/index'),
  at('properties/index', { steps: tap('新建楼盘') }),
  at('purchaseTools/floorPolicy'),
  at('purchaseTools/floorPolicy', { steps: tap('城区') }),
  at('purchaseTools/releaseTools'),
] satisfies Visit[]
