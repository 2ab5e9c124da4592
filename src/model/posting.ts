/** Which members of a circle may publish posts. */
import { readTime } from '@/utils/dates'
import { circleRole, type CircleConfig, type CircleMember } from './circle'

/** Whether a role has a permission. 1: everybody. 2: the owner, partners and administrators. 3: these and guests. */
export const isPermitted = (member: Pick<CircleMember, 'role'>, permission = 1): boolean =>
  permission === 1 ||
  [circleRole.owner, circleRole.partner, circleRole.admin].some((one) => one === member.role) ||
  (permission === 3 && member.role === circleRole.guest)

const DAY = 86_400_000

/** The reason why a member may not publish now, or nothing. */
export function heldBack(
  member: Pick<CircleMember, 'role' | 'created_at'> = {},
  { publish_permission, new_member_delay }: Partial<CircleConfig> = {},
): string | undefined {
  if (!isPermitted(member, publish_permission)) return '当前圈子仅限指定成员发布'
  const isNew =
    new_member_delay && member.role === circleRole.member && readTime(member.created_at ?? '') > Date.now() - DAY
  return isNew ? '新成员加入一天后可以发布' : undefined
}
