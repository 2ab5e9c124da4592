/** Unanswered invitations to cooperate, from the agency's head to the agent. The sample conversations show them as
 *  cards. */
import { clients, invite } from '../data/customers'
import { invitationCard } from '../data/chatCards'
import type { Invitation } from '../data/customerTypes'
import { people, type User } from '../data/people'
import { onShelf, rooms, rowOf } from '../data/rooms'
import { pick } from '../data/seed'

const [, agent, head] = people as [User, User, User]
let made = 0

/** The head offers a listing or a customer. */
export function sampleInvitation(side: Invitation['side']) {
  const [keeper, adviser] = side === 'room' ? [head, agent] : [agent, head]
  const homes = rooms.filter((one) => one.SJ && one.HX && onShelf(one) && rowOf(one).keeper === keeper.id)
  const buyers = clients.filter(({ with_user, demand }) => with_user === adviser.id && demand[0]?.XLZJ_ZONG)
  const [room, customer] = [pick(homes, made), pick(buyers, made++)]
  const pair = { row: rowOf(room).id, client: customer.id }
  const invitation = invite({ side, from: head.id, rooms: [pair.row], clients: [pair.client], ZLYJ: '60' })
  return invitationCard(invitation, pair)
}
