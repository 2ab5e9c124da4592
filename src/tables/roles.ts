/*
 * Gives the roles of an agency their display order and labels, and tells which of them lead it and
 * which can be invited. Labels are keyed by the model's role codes.
 */
import { agencyRole, type MemberRole } from '@/model/user'

const { admin, manager, partner, member } = agencyRole

/** In the order in which pages list them. */
export const roles: readonly MemberRole[] = [admin, manager, partner, member]

export const roleNames: Record<MemberRole, string> = {
  [admin]: '机构管理员',
  [manager]: '运营负责人',
  [partner]: '运营合伙人',
  [member]: '运营成员',
}
export const shortRoleNames: Record<MemberRole, string> = { ...roleNames, [admin]: '管理员' }

export const isHeadRole = (role?: MemberRole): boolean => role === admin || role === manager

export const invitableRoles: readonly MemberRole[] = [partner, member]
