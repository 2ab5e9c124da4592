import { expect, it } from 'vitest'
import { clientConfirmCooperate, inviteConfirm } from '../../../src/api/broker'
import { as } from '../../as'
import { clients, invite } from '../../data/customers'
import { people } from '../../data/people'
import { rows } from '../../data/rooms'

const [, agent, head] = people.map(({ id }) => id) as [number, number, number]
const homesOf = (id: number) => rows.filter(({ room, keeper }) => room && keeper === id).map((row) => row.id)
const customersOf = (id: number) => clients.filter(({ with_user }) => with_user === id).map((client) => client.id)

it('lets the keeper of the other side accept, one pair at a time and as often as he likes', async () => {
  const [first, second] = customersOf(agent) as [number, number]
  const invitation = invite({ side: 'room', from: head, rooms: homesOf(head).slice(0, 1), clients: [first, second] })
  const confirm = async (account: number, client_id?: number) =>
    (await as(account)(inviteConfirm, { invite: invitation.uuid, client_id })).status

  // The inviter, a colleague and a stranger; then a customer that was not invited.
  for (const account of [3, 14, 1]) expect(await confirm(account, first)).toBe(403)
  expect(await confirm(2, customersOf(agent)[2])).toBe(422)
  expect([await confirm(2, first), await confirm(2, first)]).toEqual([200, 200])
  expect(invitation.accepted.map(({ client }) => client)).toEqual([first])
  expect(await confirm(2, second)).toBe(200)
  expect(invitation.accepted).toHaveLength(2)
})

it("accepts only the caller's own pairs when none is named", async () => {
  const rooms = [homesOf(agent)[0]!, homesOf(head)[0]!]
  const invitation = invite({ side: 'client', from: head, rooms, clients: customersOf(head).slice(0, 1) })
  await as(3)(clientConfirmCooperate, { uuid: invitation.uuid })
  expect(invitation.accepted).toMatchObject([{ row: rooms[1], by: head }])
  await as(2)(clientConfirmCooperate, { uuid: invitation.uuid, room_id: rooms[0] })
  expect(invitation.accepted[1]).toMatchObject({ row: rooms[0], by: agent })
})
