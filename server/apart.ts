import { refuse } from './answers'
import { apart, blocks } from './data/relations'

/** Refuses an action if either of two people has blocked the other. A user who has blocked the other person is told so,
 *  and can lift the block. */
export function demandNoBlock(me: { id: number }, other: { id: number }, refusal: string): void {
  if (apart(me, other)) refuse(403, blocks.has(me, other.id) ? `${refusal}：你已拉黑对方` : refusal)
}
