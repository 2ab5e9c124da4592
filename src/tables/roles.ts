import type { MemberRole } from '@/model/user'

/** In the order in which pages list them. */
export const roles: readonly MemberRole[] = ['G', 'F', 'H', 'C']

export const roleNames: Record<MemberRole, string> = {
  G: '机构管理员',
  F: '运营负责人',
  H: '运营合伙人',
  C: '运营成员',
}
export const shortRoleNames: Record<MemberRole, string> = { ...roleNames, G: '管理员' }

/** Administrators and managers run an agency. */
export const isHeadRole = (role?: MemberRole): boolean => role === 'G' || role === 'F'

/** The roles that administrators and managers may give to the members they invite. */
export const invitableRoles: readonly MemberRole[] = ['H', 'C']
