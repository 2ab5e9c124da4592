import { refuse } from './answers'
import { apart, blocks } from './data/relations'

/** Refuses what a block between two people rules out. Whoever has forgotten his own reads of it, or he would never get
 *  on. */
export function demandPeace(me: { id: number }, other: { id: number }, refusal: string): void {
  if (apart(me, other)) refuse(403, blocks.has(me, other.id) ? `${refusal}：你已拉黑对方` : refusal)
}
