/** The types of the records about customers, and where their ids come from. */
import type { Contract, Customer, Demand, FollowUp, LeadAction, Viewing } from '../../src/model/customer'
import { sequence, stamp } from './seed'

interface Note extends Omit<FollowUp, 'name'> {
  by: number
}

export interface Client extends Omit<Customer, 'user' | 'watch' | 'follow'> {
  id: number
  /** The agent who looks after the customer; 0 in the public pool. */
  with_user: number
  phone: string
  agency: number
  notes: Note[]
  created_at: string
  touched_at: string
}

export interface Watch extends Omit<Viewing, 'room' | 'client' | 'user' | 'room_s'> {
  id: number
  client: number
  by: number
  /** The sales-centre row that was viewed. */
  row: number
  created_at: string
}

export interface StoredLead {
  id: number
  by: number
  room: number
  action: LeadAction
  status: number
  created_at: string
}

export interface Pair {
  row: number
  client: number
}

/** An invitation to cooperate. Each of its listings forms a pair with each of its customers, and each accepted pair is
 *  a cooperation. */
export interface Invitation {
  uuid: string
  side: 'room' | 'client'
  status: number
  from: number
  ZLYJ: string
  /** The ids of the listings' rows in the sales centre. */
  rooms: number[]
  clients: number[]
  accepted: (Pair & { by: number })[]
  created_at: string
  until: number
}

export interface Earner {
  uid: number
  agency: number
  percent: number
}

export interface Deal extends Contract {
  id: number
  by: number
  agency: number
  row?: number
  client?: number
  /** The agents who share the commission of a cooperation. Without a cooperation the field is absent, and the agent
   *  `by` earns everything. */
  earners?: Earner[]
  created_at: string
}

export const nextClientId = sequence(81_001)
export const nextDemandId = sequence(82_001)
const nextNoteId = sequence(83_001)
export const nextWatchId = sequence(84_001)
export const nextActionId = sequence(85_001)
export const nextDealId = sequence(86_001)

export const makeDemand = (values: Partial<Demand>) => ({ id: nextDemandId(), ...values }) as Demand
export const makeNote = (by: number, content: string, created_at = stamp()): Note => ({
  id: nextNoteId(),
  by,
  content,
  created_at,
})
