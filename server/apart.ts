import { refuse } from './answers'
import { apart, blocks } from './data/relations'

/** Refuses an action if either of two people has blocked the other. The refusal mentions the block only to a user who
 *  has blocked the other person, and can therefore lift the block. */
export function demandNoBlock(me: { id: number }, other: { id: number }, refusal: string): void {
  if (apart(me, other)) refuse(403, blocks.has(me, other.id) ? `${refusal}：你已拉黑对方` : refusal)
}
