/** The pairs of a listing and a customer in an invitation to cooperate, and how cooperations end. */
import { findClient, invitations } from './customers'
import type { Earner, Invitation, Pair } from './customerTypes'
import { findRow } from './rooms'
import type { Row } from './roomTypes'
import { cooperationStatus } from '../../src/model/customer'

export const pairsOf = ({ rooms, clients }: Pick<Invitation, 'rooms' | 'clients'>): Pair[] =>
  rooms.flatMap((row) => clients.map((client) => ({ row, client })))

export const keepersOf = ({ row, client }: Pair) => [findRow(row)?.keeper, findClient(client)?.with_user]

export interface Partner {
  row: Row
  uid: number
  agency?: number
}
export function partnersIn(pairs: Pair[], me: { id: number }): Partner[] {
  const found = new Map<string, Partner>()
  for (const pair of pairs) {
    const [row, client] = [findRow(pair.row)!, findClient(pair.client)]
    for (const [uid, agency] of [
      [row.keeper, row.agency],
      [client?.with_user, client?.agency],
    ])
      if (uid && uid !== me.id) found.set(`${row.id} ${uid}`, { row, uid, agency })
  }
  return [...found.values()]
}

/** The agent's share of the commission, in percent. */
export function shareOf(uid: number, { from, ZLYJ }: Invitation, pair: Pair): string | undefined {
  if (!keepersOf(pair).includes(uid)) return undefined
  return uid === from ? ZLYJ : String(100 - Number(ZLYJ))
}

export function earnersOf(invitation: Invitation, pair: Pair): Earner[] {
  const [entry, client] = [findRow(pair.row)!, findClient(pair.client)!]
  const lister = { uid: entry.keeper, agency: entry.agency }
  if (lister.uid === client.with_user) return [{ ...lister, percent: 100 }]
  const sides = [lister, { uid: client.with_user, agency: client.agency }]
  return sides.map((side) => ({ ...side, percent: Number(shareOf(side.uid, invitation, pair)) }))
}

type Ended = typeof cooperationStatus.ended | typeof cooperationStatus.completed

export function closePairs(invitation: Invitation, pairs: Pair[], status: Ended): void {
  const stays = (one: Pair) => !pairs.some(({ row, client }) => row === one.row && client === one.client)
  const left = pairsOf(invitation).filter(stays)
  invitation.accepted = invitation.accepted.filter(stays)
  invitation.status = left.length ? Number(invitation.accepted.length > 0) : status
  if (!left.length) return
  invitation.rooms = [...new Set(left.map(({ row }) => row))]
  invitation.clients = [...new Set(left.map(({ client }) => client))]
}

export function closeCooperations({ row, client }: Partial<Pair>, status: Ended): void {
  for (const invitation of invitations) {
    const { rooms, clients } = invitation
    if (invitation.status > cooperationStatus.accepted || !(row ? rooms.includes(row) : clients.includes(client!)))
      continue
    closePairs(invitation, pairsOf({ rooms: row ? [row] : rooms, clients: client ? [client] : clients }), status)
  }
}
