/** Which members a circle lets write. */
import { readTime } from '@/utils/dates'
import type { CircleConfig, CircleMember } from './circle'

/** The permissions 1 to 3: everybody, owner and partners, guests too. */
export const isPermitted = ({ role = 5 }: Pick<CircleMember, 'role'>, permission = 1): boolean =>
  permission === 1 || [1, 2, 4].includes(role) || (permission === 3 && role === 3)

const DAY = 86_400_000

/** Why a member publishes no posts, in the circle's settings as they are now. */
export function heldBack(
  member: Pick<CircleMember, 'role' | 'created_at'> = {},
  { publish_permission, new_member_delay }: Partial<CircleConfig> = {},
): string | undefined {
  if (!isPermitted(member, publish_permission)) return '当前圈子仅限指定成员发布'
  const isNew = new_member_delay && member.role === 5 && readTime(member.created_at ?? '') > Date.now() - DAY
  return isNew ? '新成员加入一天后可以发布' : undefined
}
