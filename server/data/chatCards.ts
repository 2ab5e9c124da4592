/** Chat cards about listings, projects and invitations. The server builds them from the stored records, since the
 *  sender could put false data into a card. */
import * as cards from '../../src/model/chatCards'
import { pairsOf } from './cooperations'
import { mayRead } from './customerRights'
import { findClient, findInvitation } from './customers'
import type { Invitation, Pair } from './customerTypes'
import { userOf, type User } from './people'
import { mayRead as mayReadEstate } from './projectRights'
import { findEstate } from './projects'
import { showEstate } from './projectViews'
import { mayRead as mayReadRoom } from './roomRights'
import { findRoom, findRow } from './rooms'
import { roomCard } from './roomViews'
import { same } from './seed'

export function invitationCard({ uuid, side, from, ZLYJ }: Invitation, { row, client }: Pair) {
  const [entry, customer, inviter] = [findRow(row)!, findClient(client)!, userOf(from)!]
  const { ownListing, partnersListing, ownCustomer, partnersCustomer } = cards.inviteType
  const bringsListing = entry.keeper === from
  const fromListing = bringsListing ? ownListing : partnersListing
  const type = side === 'room' ? fromListing : bringsListing ? partnersCustomer : ownCustomer
  const keepers = { listing: userOf(entry.keeper)?.nickname, customer: userOf(customer.with_user)?.nickname }
  const listing = roomCard(entry.room!, inviter)
  return cards.inviteCard({ invite: uuid, type, from: inviter, ZLYJ, listing, row: entry, customer, keepers })
}

export function propertyCard(me: User, { type, id, price }: Record<string, unknown>) {
  if (type === 'house') {
    const estate = findEstate(id)
    return estate && mayReadEstate(estate, me) && cards.houseCard(showEstate(estate, me), { priced: price !== '' })
  }
  const room = findRoom(id)
  return room && mayReadRoom(room, me) && cards.roomCard(roomCard(room, me))
}

export function ownInvitationCard(me: User, sent: Record<string, unknown>) {
  const invitation = findInvitation(String(sent.invite))
  if (invitation?.from !== me.id) return undefined
  const pair = pairsOf(invitation).find(({ row, client }) => {
    const [room, customer] = [findRow(row)?.room, findClient(client)]
    if (!room || !customer || !mayReadRoom(room, me) || !mayRead(customer, me)) return false
    return same(client, sent.client_id) && [row, room.id].some((id) => same(id, sent.room_id))
  })
  return pair && invitationCard(invitation, pair)
}
