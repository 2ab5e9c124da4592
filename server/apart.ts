import { refuse } from './answers'
import { apart, blocks } from './data/relations'

/** The refusal mentions a block only to the user who has set it. */
export function demandNoBlock(me: { id: number }, other: { id: number }, refusal: string): void {
  if (apart(me, other)) refuse(403, blocks.has(me, other.id) ? `${refusal}：你已拉黑对方` : refusal)
}
