/** Whose income, withdrawals and bank account the caller sees. */
import type { Agency } from '../../../src/model/user'
import { isHeadRole } from '../../../src/tables/roles'
import type { Ask } from '../../answers'
import { agencyOf } from '../../data/agencies'
import type { Holder } from '../../data/wallets'
import { actingMember } from '../../identity'

/** The agency for which the caller acts, if the caller is one of its heads and so manages its money. */
export function treasuryOf(ask: Ask): Agency | undefined {
  const member = actingMember(ask)
  return member && isHeadRole(member.role) ? agencyOf(member.mechanism_id) : undefined
}

export const holderOf = (ask: Ask): Holder => treasuryOf(ask)?.uuid ?? ask.user().id
