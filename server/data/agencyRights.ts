/** Who may read and change an agency and its members. */
import { invitableRoles, roles } from '../../src/tables/roles'
import { agencyRole, type Agency, type MemberRole } from '../../src/model/user'
import { isOpen, memberOf } from './agencies'
import type { Member } from './agencyTypes'
import type { Someone } from './people'

export const mayRead = (agency: Agency, me: Someone) => isOpen(agency) || !!memberOf(me, agency.id)

/** All roles but `member` may approve colleagues' listings and read everybody's performance. */
export const oversees = (me: Someone, agency: number) =>
  (memberOf(me, agency)?.role ?? agencyRole.member) !== agencyRole.member

export function mayChangeMember(member: Member, me: Someone): boolean {
  const own = memberOf(me, member.mechanism_id)
  return (
    !!own &&
    (own === member ||
      own.role === agencyRole.manager ||
      (own.role === agencyRole.admin && member.role !== agencyRole.admin))
  )
}

const invitable: Record<MemberRole, readonly MemberRole[]> = {
  [agencyRole.admin]: roles,
  [agencyRole.manager]: invitableRoles,
  [agencyRole.partner]: [],
  [agencyRole.member]: [],
}
export const mayInvite = (by: Someone, agency: Agency, role: MemberRole) =>
  invitable[memberOf(by, agency.id)?.role ?? agencyRole.member].includes(role)
