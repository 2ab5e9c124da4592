/** The listings that the test accounts have opened and collected, and their cooperations. */
import { listingStatus, visitPlace } from '../../src/model/room'
import { keepersOf, pairsOf } from '../data/cooperations'
import { accept, clients, hasDeal, invite } from '../data/customers'
import type { Client, Invitation } from '../data/customerTypes'
import { people, type User } from '../data/people'
import { estateCollections } from '../data/projects'
import { recordVisit, roomCollections, rows } from '../data/rooms'
import type { Row } from '../data/roomTypes'
import { ago, agoWithin, pick } from '../data/seed'
import { brokerAgency } from './cast'
import { showcase } from './roomSamples'

/**
 * Gives three test accounts their visits, gives the reader collected listings and projects, and
 * then plays through five cooperations from invitation to acceptance. Everything but the collected
 * projects starts from `shelved`, the agency's listings on the shelf. The lists of homes and
 * buyers are worked out before the first invitation is made, so the cooperations below don't
 * change who is eligible for them.
 */
const [reader, agent, head] = people as [User, User, User]
const shelved = rows.filter(
  ({ room, agency, status }) => room && agency === brokerAgency.id && status === listingStatus.onShelf,
)

for (const [who, user] of [reader, agent, head].entries())
  for (let at = 13; at >= 0; at--) {
    const { room } = pick(shelved, 3 + who + at * 4)
    // The reader's visits are all to the public page. The other two accounts have 4 of their 14
    // there, at 2, 5, 8 and 11. Counting down stores the oldest visit first, 7.9 days ago.
    recordVisit(
      user,
      room!,
      user === reader || at % 3 === 2 ? visitPlace.publicPage : visitPlace.workbench,
      ago(0.1 + at * 0.6),
    )
  }

// `place` counts all shelved rows, but `at` only the chosen ones: rows 9, 23 and 37 are collected
// 1, 3 and 5 days ago.
for (const [at, { room }] of shelved.filter((_, place) => place % 14 === 9).entries())
  roomCollections.set(reader, room!.id, true, ago(1 + at * 2))
for (const [at, { project }] of rows
  .filter(({ project }) => project)
  .slice(-2)
  .entries())
  estateCollections.set(reader, project!.id, true, ago(2 + at * 4))

const homesOf = (keeps: (keeper: number) => boolean) =>
  shelved.filter(({ room, keeper }) => room!.SJ && room!.HX && keeps(keeper))
/**
 * Used for the keepers of homes as well as the advisers of customers. An id of 0 is no colleague
 * either.
 */
const isColleague = (id: number) => ![0, agent.id, head.id].includes(id)
const buys = ({ demand }: Client) => !!demand[0]?.XLZJ_ZONG

const own = homesOf((keeper) => keeper === agent.id).filter(({ room }) => room !== showcase)
const others = homesOf(isColleague)
const ownBuyers = clients.filter((one) => one.with_user === agent.id && buys(one) && !hasDeal(one))
const otherBuyers = clients.filter((one) => isColleague(one.with_user) && buys(one) && !hasDeal(one))
const [first, second] = [pick(otherBuyers, 0), pick(otherBuyers, 1)]
/** A colleague's customer who already has a deal. `house/listing/room/selectRoom.vue`, where an agent chooses the
 *  customer of a new deal, lists such customers as disabled. */
const served = clients.find((one) => isColleague(one.with_user) && one.with_user !== first.with_user && hasDeal(one))!

/**
 * `second` takes part twice: their own adviser starts the first cooperation, and the agent the
 * fourth. In the last one, `first` and `served` have different advisers.
 */
const cooperations: [startedFrom: Invitation['side'], inviter: number, Row[], Client[], inviterPercent: string][] = [
  ['client', second.with_user, [pick(own, 3)], [second], '40'],
  ['client', agent.id, [pick(others, 2), pick(others, 5)], [pick(ownBuyers, 1)], '50'],
  ['room', agent.id, [homesOf((keeper) => keeper === head.id).at(-1)!], [pick(ownBuyers, 0)], '45'],
  ['room', agent.id, [pick(own, 1)], [second], '60'],
  ['room', agent.id, [pick(own, 2)], [first, served], '55'],
]
cooperations.forEach(([side, from, homes, customers, ZLYJ], at) => {
  const ids = (records: { id: number }[]) => records.map(({ id }) => id)
  const invitation = invite({ side, from, rooms: ids(homes), clients: ids(customers), ZLYJ })
  // The ages asked for are 4.3, 3.5, 2.7, 1.9 and 1.1 days, so later entries are newer. The date
  // is set before any pair is accepted.
  invitation.created_at = agoWithin(homes[0]!, 4.3 - at * 0.8)
  // An invitation can cover several homes or customers, and each pair is accepted separately, by
  // the one of its keepers who didn't send the invitation.
  for (const pair of pairsOf(invitation))
    accept(
      invitation,
      pair,
      keepersOf(pair).find((id) => id !== from)!,
    )
})
