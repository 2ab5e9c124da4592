import { top } from '../app'
import type { Visit } from '../visit'

const form = {
  name: '陆景和',
  sex: '先生',
  source: 4,
  stars: ['人际开发', '老客户'],
  type: '租赁',
  property: '商铺',
  rent: ['价格区间', '5000-8000元/月'],
  housewear: ['3居', '4室'],
}

const visits: Visit[] = [
  ...['add', 'addtwo', 'perfect', 'followUp', 'compent/edit'].map((path) => ({ path })),
  { path: 'compent/edit', query: { id: 2 } },
  { path: 'edit', storage: { storage_key: { form } } },
  { path: 'edit', steps: (page) => top(page).getByRole('button', { name: '提交' }).click() },
  ...['city', 'quarters', 'sale', 'Allotment'].map((name) => ({ path: `compent/${name}` })),
  { path: 'shoppingCart', query: { id: 3 } },
  { path: 'shoppingCart', steps: (page) => top(page).getByText('添加备注').first().click() },
  { path: 'cooperation/cooperation' },
  { path: 'cooperation/nextStep', steps: (page) => top(page).getByRole('button', { name: '其他' }).click() },
]

export default visits.map((visit): Visit => ({
  ...visit,
  path: `pages/mi/Customer/${visit.path}`,
  as: 'agent at 安居',
}))
