/** The pairs of an invitation, and how they end. */
import { findClient, invitations } from './customers'
import type { Invitation, Pair } from './customerTypes'
import { findRow } from './rooms'

export const pairsOf = ({ rooms, clients }: Pick<Invitation, 'rooms' | 'clients'>): Pair[] =>
  rooms.flatMap((row) => clients.map((client) => ({ row, client })))

export const keepersOf = ({ row, client }: Pair) => [findRow(row)?.keeper, findClient(client)?.with_user]

/** Takes pairs out of an invitation. With its last one the invitation itself has ended (2) or led to a deal (3). */
export function closePairs(invitation: Invitation, pairs: Pair[], status: 2 | 3): void {
  const stays = (one: Pair) => !pairs.some(({ row, client }) => row === one.row && client === one.client)
  const left = pairsOf(invitation).filter(stays)
  invitation.accepted = invitation.accepted.filter(stays)
  invitation.status = left.length ? Number(invitation.accepted.length > 0) : status
  if (!left.length) return
  invitation.rooms = [...new Set(left.map(({ row }) => row))]
  invitation.clients = [...new Set(left.map(({ client }) => client))]
}

/** Nobody works on this listing or with this customer any more: a deal was made (3), or one side is gone (2). */
export function closeCooperations({ row, client }: Partial<Pair>, status: 2 | 3): void {
  for (const invitation of invitations) {
    const { rooms, clients } = invitation
    if (invitation.status > 1 || !(row ? rooms.includes(row) : clients.includes(client!))) continue
    closePairs(invitation, pairsOf({ rooms: row ? [row] : rooms, clients: client ? [client] : clients }), status)
  }
}
