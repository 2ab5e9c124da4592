/** The agents' customers with their follow-ups, viewings, leads, cooperations and contracts. */
import { randomUUID } from 'node:crypto'
import {
  contractStatus,
  leadStatus,
  customerStatus,
  cooperationStatus,
  type Demand,
  type LeadAction,
} from '../../src/model/customer'
import { rowOf } from './rooms'
import type { Room } from './roomTypes'
import { DAY, same, stamp } from './seed'
import {
  makeDemand,
  makeNote,
  nextActionId,
  nextClientId,
  nextDealId,
  nextDemandId,
  nextWatchId,
  type StoredLead,
  type Client,
  type Deal,
  type Invitation,
  type Pair,
  type Watch,
} from './customerTypes'
import { sampleLeads, sampleClients, sampleDeals, sampleViewings } from '../samples/customerSamples'

/** Latest first. */
export const clients: Client[] = [...sampleClients]
/** Latest first. */
export const viewings: Watch[] = [...sampleViewings]
/** The latest of each listing first. */
export const leads: StoredLead[] = [...sampleLeads]
export const deals: Deal[] = [...sampleDeals]

export function recordLead(by: { id: number }, room: Room, action: LeadAction): void {
  const existing = leads.find((one) => one.by === by.id && one.room === room.id && one.action === action)
  if (existing || by.id === rowOf(room).keeper) return
  leads.unshift({
    id: nextActionId(),
    by: by.id,
    room: room.id,
    action,
    status: leadStatus.waiting,
    created_at: stamp(),
  })
}

export const invitations: Invitation[] = []

export function invite(
  values: Pick<Invitation, 'side' | 'from' | 'rooms' | 'clients'> & { ZLYJ?: string },
): Invitation {
  const invitation: Invitation = {
    uuid: randomUUID(),
    status: cooperationStatus.invited,
    created_at: stamp(),
    until: Date.now() + 3 * DAY,
    ...values,
    ZLYJ: values.ZLYJ || '100',
    accepted: [],
  }
  invitations.unshift(invitation)
  return invitation
}

export const isAccepted = ({ accepted }: Invitation, pair: Pair) =>
  accepted.some(({ row, client }) => row === pair.row && client === pair.client)

export function accept(invitation: Invitation, pair: Pair, by: number): void {
  if (isAccepted(invitation, pair)) return
  invitation.status = cooperationStatus.accepted
  invitation.accepted.push({ ...pair, by })
}

export const findClient = (id: unknown) => clients.find((client) => same(client.id, id))
export const findWatch = (id: unknown) => viewings.find((watch) => same(watch.id, id))
export const findInvitation = (uuid: string) => invitations.find((one) => one.uuid === uuid)

export const pairsNamed = <P extends Pair>(pairs: P[], client: unknown, row: unknown): P[] =>
  pairs.filter((pair) => (!client || same(pair.client, client)) && (!row || same(pair.row, row)))

export function hasAccepted(user: { id: number }, card: Record<string, unknown>): boolean {
  const { side, accepted = [] } = findInvitation(String(card.invite)) ?? {}
  return pairsNamed(accepted, card.client_id, side === 'client' && card.room_id).some(({ by }) => by === user.id)
}

export const findDeal = (id: unknown) => deals.find((deal) => same(deal.id, id))

/** The fields that the entry form may set. */
export type ClientFields = Pick<Client, 'name' | 'sex' | 'phone' | 'score' | 'from' | 'group' | 'DKQK' | 'demand'>

export function addClient(values: ClientFields, by: { id: number }, agency: number): Client {
  const client: Client = {
    ...values,
    id: nextClientId(),
    demand: values.demand.map(makeDemand),
    with_user: by.id,
    agency,
    notes: [],
    status: customerStatus.kept,
    created_at: stamp(),
    touched_at: stamp(),
  }
  clients.unshift(client)
  return client
}

export function changeClient(client: Client, values: ClientFields): void {
  const idOf = ({ GMLX, FWLX }: Demand) => client.demand.find((old) => old.GMLX === GMLX && old.FWLX === FWLX)?.id
  const demand = values.demand.map((one) => ({ ...one, id: idOf(one) ?? nextDemandId() }))
  Object.assign(client, values, { demand, touched_at: stamp() })
}

export const isVoid = ({ status }: Deal) => status === contractStatus.void
export const hasDeal = ({ id }: Client) => deals.some((deal) => deal.client === id && !isVoid(deal))

export function addNote(client: Client, by: { id: number }, content: string): void {
  client.notes.push(makeNote(by.id, content))
  client.touched_at = stamp()
}

export function addViewing(values: Omit<Watch, 'id' | 'created_at'>): Watch {
  const watch = { ...values, id: nextWatchId(), created_at: stamp() }
  viewings.unshift(watch)
  return watch
}

/** `Omit` would keep nothing but the index signature of `Deal`. */
type Bare<T> = { [K in keyof T as K extends 'id' | 'created_at' ? never : K]: T[K] }

export function addDeal(values: Bare<Deal>): Deal {
  const deal = { ...values, id: nextDealId(), created_at: stamp() } as Deal
  deals.unshift(deal)
  return deal
}
