/** Who may read and change customers, their viewings, cooperations and contracts, and who sees phone numbers. */
import type { Viewer } from '../samples/cast'
import { isHead, isOwn, memberOf } from './agencies'
import { findClient, invitations } from './customers'
import type { Client, Deal, Invitation, Pair, Watch } from './customerTypes'
import { userOf } from './people'
import { isKeeper, mayChangeRow, mayRead as mayReadRoom } from './roomRights'
import { findRow } from './rooms'

/** The agent who looks after the customer and the heads of the agency may change the customer. */
export const mayChange = (client: Client, me: Viewer) =>
  isOwn(me, client.with_user, client.agency) || isHead(me, client.agency)

const keepsListing = (me: Viewer, { row }: Pair) => {
  const entry = findRow(row)
  return !!entry && isKeeper(me, entry)
}

/** Who sees the customer's phone number and writes follow-ups: users who may change the customer, and agents whose
 *  listing is in an accepted cooperation for this customer. */
export const worksWith = (me: Viewer, client: Client): boolean =>
  mayChange(client, me) ||
  invitations.some(({ accepted }) => accepted.some((pair) => pair.client === client.id && keepsListing(me, pair)))

/** Members of the agency may read all its customers. The phone numbers are only for users that `worksWith` accepts. */
export const mayRead = (client: Client, me: Viewer) => !!memberOf(me, client.agency) || worksWith(me, client)

/** Colleagues read all viewings of the agency's customers. A partner from another agency reads only viewings of
 *  listings that the partner may open. */
export function mayReadViewing({ client: id, row }: Watch, me: Viewer): boolean {
  const [client, room] = [findClient(id), findRow(row)?.room]
  if (!client) return false
  return !!memberOf(me, client.agency) || (worksWith(me, client) && !!room && mayReadRoom(room, me))
}

export const isCustomerOf = ({ client }: Watch, me: Viewer) => !!me && findClient(client)?.phone === me.phone

/** A viewing may be changed by users who may change its customer, and by the agent who arranged it. That agent must
 *  still have the right to read the customer. */
export const mayChangeViewing = (watch: Watch, me: Viewer) => {
  const client = findClient(watch.client)
  return !!client && (mayChange(client, me) || (watch.by === me?.id && mayRead(client, me)))
}

/** Whether the viewer is one of the two partners of a cooperation, or a head of a partner's agency. */
export function isParty(me: Viewer, pair: Pair): boolean {
  const [entry, client] = [findRow(pair.row), findClient(pair.client)]
  return (!!entry && mayChangeRow(me, entry)) || (!!client && mayChange(client, me))
}

/** Whether the viewer may accept an invitation to a cooperation on this listing and customer. The viewer must keep at
 *  least one of the two. The inviter must still keep the other. */
export function mayAccept(me: Viewer, { from }: Invitation, pair: Pair): boolean {
  const client = findClient(pair.client)
  const sidesOf = (one: Viewer) => [keepsListing(one, pair), !!client && isOwn(one, client.with_user, client.agency)]
  const [mine, theirs] = [sidesOf(me), sidesOf(userOf(from))]
  return mine.some(Boolean) && mine.every((own, side) => own || theirs[side])
}

/** Who may read a contract and change its terms: the agent who signed it, the heads of that agent's agency, and users
 *  who may change the listing that was sold. With `acting`, only the rights count that the viewer has in this agency,
 *  or with 0 as a private person. */
export function mayManageDeal({ by, agency, row }: Deal, me: Viewer, acting?: number): boolean {
  const isMeant = (one: number) => acting === undefined || acting === one
  if (isMeant(agency) && (isOwn(me, by, agency) || isHead(me, agency))) return true
  const entry = findRow(row)
  return !!entry && isMeant(entry.agency) && mayChangeRow(me, entry)
}
