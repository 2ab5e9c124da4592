/** Who may read and change customers, their viewings, cooperations and contracts, and who sees phone numbers. */
import { isHead, isOwn, memberOf } from './agencies'
import { findClient, invitations } from './customers'
import type { Client, Deal, Invitation, Pair, Watch } from './customerTypes'
import { userOf, type Viewer } from './people'
import { isKeeper, mayChangeRow, mayRead as mayReadRoom } from './roomRights'
import { findRow } from './rooms'

export const mayChange = (client: Client, me: Viewer) =>
  isOwn(me, client.with_user, client.agency) || isHead(me, client.agency)

const keepsListing = (me: Viewer, { row }: Pair) => {
  const entry = findRow(row)
  return !!entry && isKeeper(me, entry)
}

/** Whether the user is the customer's agent, a head of the agency, or a partner in a cooperation: the keeper of a
 *  listing that is offered to this customer. Only these users see the customer's phone number and may write
 *  follow-ups. */
export const worksWith = (me: Viewer, client: Client): boolean =>
  mayChange(client, me) ||
  invitations.some(({ accepted }) => accepted.some((pair) => pair.client === client.id && keepsListing(me, pair)))

export const mayRead = (client: Client, me: Viewer) => !!memberOf(me, client.agency) || worksWith(me, client)

export function mayReadViewing({ client: id, row }: Watch, me: Viewer): boolean {
  const [client, room] = [findClient(id), findRow(row)?.room]
  if (!client) return false
  return !!memberOf(me, client.agency) || (worksWith(me, client) && !!room && mayReadRoom(room, me))
}

export const isCustomerOf = ({ client }: Watch, me: Viewer) => !!me && findClient(client)?.phone === me.phone

export const mayChangeViewing = (watch: Watch, me: Viewer) => {
  const client = findClient(watch.client)
  return !!client && (mayChange(client, me) || (watch.by === me?.id && mayRead(client, me)))
}

export function isParty(me: Viewer, pair: Pair): boolean {
  const [entry, client] = [findRow(pair.row), findClient(pair.client)]
  return (!!entry && mayChangeRow(me, entry)) || (!!client && mayChange(client, me))
}

/** Whether the user may accept an invitation to cooperate on a listing and a customer. The user must look after one of
 *  them, and the inviter must still look after the other, unless the user looks after both. */
export function mayAccept(me: Viewer, { from }: Invitation, pair: Pair): boolean {
  const client = findClient(pair.client)
  const sidesOf = (one: Viewer) => [keepsListing(one, pair), !!client && isOwn(one, client.with_user, client.agency)]
  const [mine, theirs] = [sidesOf(me), sidesOf(userOf(from))]
  return mine.some(Boolean) && mine.every((own, side) => own || theirs[side])
}

/** `acting` limits the check to the user's rights under one identity: an agency's id, or 0 for the private account.
 *  Without it, the rights under all identities count. */
export function mayManageDeal({ by, agency, row }: Deal, me: Viewer, acting?: number): boolean {
  const isMeant = (one: number) => acting === undefined || acting === one
  if (isMeant(agency) && (isOwn(me, by, agency) || isHead(me, agency))) return true
  const entry = findRow(row)
  return !!entry && isMeant(entry.agency) && mayChangeRow(me, entry)
}
