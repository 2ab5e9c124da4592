/** Who may read, know and change customers, their viewings, cooperations and contracts. */
import type { Viewer } from '../samples/cast'
import { isHead, isOwn, memberOf } from './agencies'
import { findClient, invitations } from './customers'
import type { Client, Deal, Invitation, Pair, Watch } from './customerTypes'
import { userOf } from './people'
import { isKeeper, keeps, mayRead as mayReadRoom } from './roomRights'
import { findRow } from './rooms'

/** The agent who looks after the customer, and the heads of the agency. */
export const mayChange = (client: Client, me: Viewer) =>
  isOwn(me, client.with_user, client.agency) || isHead(me, client.agency)

const keepsListing = (me: Viewer, { row }: Pair) => {
  const entry = findRow(row)
  return !!entry && isKeeper(me, entry)
}

/** They know the customer's number and write follow-ups; so do the keepers of listings in a cooperation. */
export const worksWith = (me: Viewer, client: Client): boolean =>
  mayChange(client, me) ||
  invitations.some(({ accepted }) => accepted.some((pair) => pair.client === client.id && keepsListing(me, pair)))

/** Colleagues read each other's customers, without their numbers. */
export const mayRead = (client: Client, me: Viewer) => !!memberOf(me, client.agency) || worksWith(me, client)

/** A partner from another agency knows of no viewing of a listing that he may not open. */
export function mayReadViewing({ client: id, row }: Watch, me: Viewer): boolean {
  const [client, room] = [findClient(id), findRow(row)?.room]
  if (!client) return false
  return !!memberOf(me, client.agency) || (worksWith(me, client) && !!room && mayReadRoom(room, me))
}

/** The customer himself, whom the agent has sent the itinerary: the number is what the app knows him by. */
export const isExpected = ({ client }: Watch, me: Viewer) => !!me && findClient(client)?.phone === me.phone

/** Whoever looks after the customer changes a viewing, and who arranged it for as long as the customer is open to him. */
export const mayChangeViewing = (watch: Watch, me: Viewer) => {
  const client = findClient(watch.client)
  return !!client && (mayChange(client, me) || (watch.by === me?.id && mayRead(client, me)))
}

/** The two partners of a cooperation and the heads of their agencies. */
export function isParty(me: Viewer, pair: Pair): boolean {
  const [entry, client] = [findRow(pair.row), findClient(pair.client)]
  return (!!entry && keeps(me, entry)) || (!!client && mayChange(client, me))
}

/** Who keeps the side that isn't the inviter's, while that one still keeps his; the inviter himself when both are his. */
export function mayAccept(me: Viewer, { from }: Invitation, pair: Pair): boolean {
  const client = findClient(pair.client)
  const sidesOf = (one: Viewer) => [keepsListing(one, pair), !!client && isOwn(one, client.with_user, client.agency)]
  const [mine, theirs] = [sidesOf(me), sidesOf(userOf(from))]
  return mine.some(Boolean) && mine.every((own, side) => own || theirs[side])
}

/** Whoever signed a contract, whose listing it has taken off the market, and the heads of the agency: they read it and
 *  change its terms. With `acting` only for that agency, or as a private person (0). */
export function mayManageDeal({ by, agency, row }: Deal, me: Viewer, acting?: number): boolean {
  const isMeant = (one: number) => acting === undefined || acting === one
  if (isMeant(agency) && (isOwn(me, by, agency) || isHead(me, agency))) return true
  const entry = findRow(row)
  return !!entry && isMeant(entry.agency) && keeps(me, entry)
}
