/** Goes through each ending once, and looks at what touches the record that ended. */
import { expect, it } from 'vitest'
import * as broker from '../src/api/broker'
import * as mechanism from '../src/api/mechanism'
import * as news from '../src/api/news'
import * as room from '../src/api/room'
import * as user from '../src/api/user'
import { as } from './as'
import { agencies, memberOf, startClosing } from './data/agencies'
import { membersOf, ownedBy } from './data/circles'
import { clients, deals, findClient, hasDeal, invitations } from './data/customers'
import { isOut, items } from './data/news'
import { sales } from './data/orders'
import { people } from './data/people'
import { findRow, rows } from './data/rooms'
import type { Row } from './data/roomTypes'
import { earnings, moneyOf, totalOf, withdraw } from './data/wallets'

const [guest, reader, agent, head] = [as(0), as(1), as(2, '安居置业'), as(3, '安居置业')]
const agentUser = people[1]!
const agency = agencies[0]!
const text = async (answer: Promise<{ body: unknown }>) => JSON.stringify((await answer).body)

const shelved = (keeper: number) => rows.filter((row) => row.room && row.keeper === keeper && row.status === 5)
const isOffered = async ({ room: one }: Row) =>
  (await text(guest(room.SecondRoomList, { limit: 1000 } as never))).includes(one!.uuid)
const cooperating = (side: object) => {
  const [[kind, id]] = Object.entries(side) as [['rooms' | 'clients', number]]
  return invitations.filter((one) => one.status < 2 && one[kind].includes(id)).length
}

it('ends the cooperations of a deleted listing and of a deleted customer', async () => {
  const pairs = invitations.filter(({ status }) => status === 1).flatMap(({ accepted }) => accepted)
  const row = findRow(pairs[0]!.row)!
  const client = findClient(pairs.find((pair) => pair.row !== row.id)!.client)!
  const left = () => [cooperating({ rooms: row.id }), cooperating({ clients: client.id })]
  expect(left()).not.toContain(0)
  await head(room.deleteRoom, { id: row.room!.id })
  await head(broker.deleteClient, { id: client.id })
  expect([left(), await isOffered(row)]).toEqual([[0, 0], false])
})

it('puts a home back on offer when its contract falls through', async () => {
  const [row, client] = [
    shelved(agentUser.id)[0]!,
    clients.find((one) => one.with_user === agentUser.id && !hasDeal(one))!,
  ]
  const deal = { type: 'CS' as const, ershoufang: String(row.room!.id), KY: client.id, CJZJ: 300, CJRQ: '2024-05-01' }
  expect((await agent(broker.dealRoom, deal)).status).toBe(200)
  expect([row.status, hasDeal(client)]).toEqual([7, true])
  await agent(broker.contractUpdate, { contract_id: deals[0]!.id, status: 3, lose_efficacy: '买方放弃' })
  expect([row.status, hasDeal(client)]).toEqual([6, false])
  await agent(broker.updateStatusByStatus, { id: row.id, room_status: 5 })
  expect(await isOffered(row)).toBe(true)
})

it('leaves what a removed member looked after to the agency', async () => {
  const { uuid } = memberOf(agentUser, agency.id)!
  const [kept, served] = [shelved(agentUser.id), clients.filter(({ with_user }) => with_user === agentUser.id)]
  expect(Math.min(kept.length, served.length)).toBeGreaterThan(0)
  await head(user.deleteMechanismUser, { mechanism: agency.uuid, user: uuid })
  expect(await isOffered(kept[0]!)).toBe(false)
  for (const row of rows)
    if (row.agency === agency.id && row.status < 7) expect(row).not.toMatchObject({ keeper: agentUser.id })
  expect((await agent(room.uploadRoomErshoufang, { room: { JYLX: '出售' }, roomType: '住宅' } as never)).status).toBe(
    403,
  )

  expect((await head(broker.claimClient, { id: served[0]!.id })).status).toBe(200)
  expect((await head(broker.updateStatusByStatus, { id: kept[0]!.id, room_status: 1 })).status).toBe(200)
})

it('takes everything of a closed agency off the market, and pays it out before', async () => {
  const offered = rows.filter((row) => row.agency === agency.id && row.status === 5)
  startClosing(agency, '')
  const close = async () => (await head(mechanism.mechanismLogoffSure, { uuid: agency.uuid, type: 'confirm' })).status
  expect(await close()).toBe(422)
  withdraw({ by: agency.uuid, price: moneyOf(agency.uuid).income - 700, card: '' })
  expect(await close()).toBe(200)
  const { income, pending } = moneyOf(agency.uuid)
  expect(income + pending).toBe(0)

  expect(offered.length).toBeGreaterThan(0)
  for (const row of offered) expect(row.status).toBe(8)
  expect(await text(guest(room.findHouseList, { with_mechanism: agency.id, limit: 1000 }))).toContain('"data":[]')
  expect(clients.some((client) => client.agency === agency.id)).toBe(false)
})

it('takes a deactivated account’s homes, circles and words with it, and leaves others their money', async () => {
  const one = people[0]!
  const own = rows.filter(({ keeper, status }) => keeper === one.id && status === 5)
  const [club, item] = [ownedBy([one.id])[0]!, items.find((other) => other.by === one.id && isOut(other))!]
  const taken = () => totalOf(earnings.filter(({ by }) => by !== one.id))
  const [before, orders] = [taken(), sales.length]
  expect(own.length).toBeGreaterThan(0)

  expect((await reader(user.canCel, { phone: one.phone })).body.message).toBe('账号还有余额，请先结清')
  await reader(user.clearMoney)
  expect((await reader(user.canCel, { phone: one.phone })).status).toBe(200)
  expect((await reader(user.logoffConfirm)).status).toBe(200)

  expect(own.map(({ status }) => status)).toEqual(own.map(() => 8))
  expect(club.owner).not.toBe(one.id)
  expect(membersOf(club).filter(({ role }) => role === 1)).toMatchObject([{ uid: club.owner }])
  expect((await guest(news.particulars, { new: item.uuid })).status).toBe(404)
  expect([taken(), sales.length]).toEqual([before, orders])
})
