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
  ...['wholeroom', 'cooperateRoom', 'publicRoom', 'fortyEightHourRoom', 'seachRoom'].map((name) => ({
    path: `${LISTING}/room/${name}`,
  })),
  {
    path: `${LISTING}/room/myRoom`,
    steps: (page) => top(page).locator('.q-acts').getByText('更多').first().click(),
  },
  { path: `${LISTING}/room/wholeroom`, steps: tap('商办', '区域', '福建省', '厦门市') },
  { path: `${LISTING}/room/cooperateRoom`, steps: tap('终止合作') },
  { path: `${LISTING}/search` },
  { path: `${LISTING}/history/history` },
  ...[0, 1, 2, 3, 4].map((type) => ({ path: `${LISTING}/mainList`, query: { type } })),
  {
    path: `${LISTING}/mainList`,
    query: { type: 2 },
    steps: (page) => top(page).getByRole('button', { name: '成交' }).first().click(),
  },
  { path: `${LISTING}/mainInfo`, query: { uuid: home.uuid, type: 1 } },
  { path: `${LISTING}/mainInfo`, query: { uuid: rental.uuid, type: 1 }, steps: tap('业主详情') },
  { path: `${LISTING}/mainInfo`, query: { uuid: ofKind(agent, '商铺', '出租').uuid, type: 4 }, steps: tap('房源详情') },
  { path: `${LISTING}/mainInfo`, query: { uuid: ofKind(head, '商铺', '出售').uuid, type: 0 }, steps: tap('维护人') },
  {
    path: `${LISTING}/mainInfo`,
    query: { uuid: pooled.room!.uuid, type: 3, outer_id: pooled.id },
    steps: tap('小区详情'),
  },
  { path: `${LISTING}/followup`, query: { uuid: home.uuid } },
  { path: `${LISTING}/followup`, query: { uuid: home.uuid }, steps: tap('写跟进') },
  { path: `${LISTING}/mateList/mateList`, query: { uuid: home.uuid, type: 0 } },
  { path: `${LISTING}/mateList/mateList`, query: { uuid: ofKind(head, '住宅', '出租').uuid, type: 1 } },
  { path: `${LISTING}/mateList/mateList`, query: { id: customerOf(agent), type: 2 } },
  { path: `${LISTING}/mateList/mateList`, query: { id: customerOf(head), type: 3 }, steps: tap('展开需求') },
  { path: `${LISTING}/mateCustomers/mateCustomers` },
  { path: `${LISTING}/dealForm/dealForm` },
  { path: `${LISTING}/room/selectRoom`, query: { uuid: home.uuid } },
  {
    path: `${LISTING}/room/selectRoom`,
    query: { uuid: shelved(agent).filter(({ room }) => room!.SJ)[2]!.room!.uuid },
    steps: tap('合作客源'),
  },
  { path: `${LISTING}/room/dealInstitutionRoom`, query: { uuid: rental.uuid, client_id: customerOf(agent) } },
  ...[home, rental].map(({ uuid }) => ({ path: `${LISTING}/room/dealRoom`, query: { uuid } })),
  { path: 'pages/house/selectMechanismin/selectMechanismin' },
]

export default [
  ...ofAgent.map((visit): Visit => ({ ...visit, as: 'agent at 安居' })),
  { path: `${LISTING}/room/myRoom` },
  { path: `${LISTING}/mainList` },
  { path: `${LISTING}/room/dealInstitutionRoom`, query: { uuid: shelved(reader)[0]!.room!.uuid } },
  { path: 'pages/houseDetail/roomCollection/roomCollection' },
] satisfies Visit[]
