/** Short-lived tickets for what the server has allowed or checked, such as an upload or a phone number. */
import { randomBytes } from 'node:crypto'
import { refuse } from './refusal'

export const FIVE_MINUTES = 300_000
const tickets = new Map<string, { kind: string; value: string; until: number }>()

export function issueTicket(kind: string, value: string, time = FIVE_MINUTES): string {
  const ticket = randomBytes(18).toString('base64url')
  tickets.set(ticket, { kind, value, until: Date.now() + time })
  return ticket
}

/** Returns the value for which the ticket was issued. */
export function readTicket(kind: string, ticket: string): string {
  const entry = tickets.get(ticket)
  return entry?.kind === kind && entry.until > Date.now() ? entry.value : refuse(400, '凭证已失效，请返回重试')
}

/** Like `readTicket`, but ends the ticket. */
export function redeemTicket(kind: string, ticket: string): string {
  const value = readTicket(kind, ticket)
  tickets.delete(ticket)
  return value
}
