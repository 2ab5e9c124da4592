import type { Page } from '@playwright/test'
import { clients, viewings } from '../../server/data/customers'
import { people } from '../../server/data/people'
import { findRow } from '../../server/data/rooms'
import { top } from '../app'
import type { Visit } from '../visit'

const agent = people[1]!.id
const own = clients.find(({ name }) => name === '张太太')!
const colleagues = clients.find(({ with_user }) => with_user && with_user !== agent)!
const unclaimed = clients.find(({ with_user }) => !with_user)!
const seen = viewings.filter(({ client }) => client === own.id)

const tap = (name: string) => (page: Page) => top(page).getByText(name, { exact: true }).first().click()

const visits: Visit[] = [
  ...['wholeCustomer', 'myCustomer', 'cooperateCustomer', 'publicCustomer', 'obtainCustomer'].map((path) => ({ path })),
  { path: 'cooperateCustomer', steps: tap('终止合作') },
  ...[5, 6, 7, 8, 9].map((type) => ({ path: 'index', query: { type } })),
  { path: 'seachCustomer', storage: { customerHistory: ['陈女士', '湖滨里'] } },
  { path: 'customerDetails', query: { id: own.id, type: 1 } },
  { path: 'customerDetails', query: { id: own.id, type: 1 }, steps: tap('跟进记录') },
  { path: 'customerDetails', query: { id: own.id, type: 1 }, steps: tap('带看反馈') },
  { path: 'customerDetails', query: { id: colleagues.id, type: 0 }, steps: tap('维护人') },
  { path: 'customerDetails', query: { id: unclaimed.id, type: 3 } },
  { path: 'enterClient' },
  { path: 'enterClient', query: { id: own.id } },
  { path: 'compent/further', query: { id: own.id } },
  { path: 'leadLook', query: { id: own.id } },
  { path: 'lookDetails', query: { id: seen[0]!.id } },
  { path: 'makeLook', query: { id: own.id } },
  { path: 'makeLook', query: { id: own.id, roomId: findRow(seen[0]!.row)!.room!.uuid } },
  { path: 'houseViewSchedule', query: { id: `${seen[0]!.id},${seen[1]!.id}` } },
  {
    path: 'houseViewSchedule',
    query: { id: seen[0]!.id },
    steps: (page) => page.getByRole('button', { name: '取消' }).click(),
  },
  { path: 'checkboxRoom/checkboxRoom' },
  { path: 'selectRoom', steps: tap('合作房源') },
]

export default visits.map((visit): Visit => ({
  ...visit,
  path: `pages/mi/Customer/${visit.path}`,
  as: 'agent at 安居',
}))
