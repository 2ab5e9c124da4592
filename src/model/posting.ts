/** Which members of a circle may publish posts. */
import { readTime } from '@/utils/dates'
import { circleRole, type CircleMember } from './circle'
import { permission, type CircleConfig } from './circleSettings'

export const isPermitted = (member: Pick<CircleMember, 'role'>, allowed: number = permission.everybody): boolean =>
  allowed === permission.everybody ||
  [circleRole.owner, circleRole.partner, circleRole.admin].some((one) => one === member.role) ||
  (allowed === permission.headsAndGuests && member.role === circleRole.guest)

const DAY = 86_400_000

export function reasonNotToPublish(
  member: Pick<CircleMember, 'role' | 'created_at'> = {},
  { publish_permission, new_member_delay }: Partial<CircleConfig> = {},
): string | undefined {
  if (!isPermitted(member, publish_permission)) return '当前圈子仅限指定成员发布'
  const isNew =
    new_member_delay && member.role === circleRole.member && readTime(member.created_at ?? '') > Date.now() - DAY
  return isNew ? '新成员加入一天后可以发布' : undefined
}
