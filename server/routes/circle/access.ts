/** Finds the circle or post that a call names, and refuses callers who may not act on it. */
import { refuse, type Ask } from '../../answers'
import { lapseRequests } from '../../data/admission'
import { findPost } from '../../data/circlePosts'
import { isTooOldFor, isShutOut, isVisible } from '../../data/circleRights'
import { findClub, isLapsed, memberOf } from '../../data/circles'
import type { Club, Membership, Post } from '../../data/circleTypes'
import { checked, list, number, record, text } from '../../fields'
import { listOf } from '../../json'
import { circleRole } from '../../../src/model/circle'
import { lengthOf } from '../../../src/utils/written'
import '../../samples/circleSamples'

export function needClub(ask: Ask): Club {
  lapseRequests()
  return findClub(ask.text('circles_id') || ask.text('circle_id')) ?? refuse(404, '圈子不存在')
}
export function needPost({ me }: Pick<Ask, 'me'>, id: unknown): Post {
  const post = findPost(id)
  if (post && isVisible(post, me)) return post
  return refuse(404, post && isTooOldFor(post, me) ? '新成员只能查看60日内发布的圈文' : '该内容已删除')
}

export function needMember(ask: Ask, one: Club, roles?: Membership['role'][], message = '没有操作权限'): Membership {
  const own = memberOf(ask.user(), one.id) ?? refuse(403, '加入圈子后才能操作')
  return !roles || roles.includes(own.role) ? own : refuse(403, message)
}
export function needActiveMember(ask: Ask, one: Club): Membership {
  const own = needMember(ask, one)
  if (isShutOut(one, own.uid)) refuse(403, '由于圈主的设置，你无法参与互动')
  return isLapsed(own) ? refuse(403, '圈子已过期，续费后才能参与互动') : own
}
export const needOwner = (ask: Ask, one: Club) => needMember(ask, one, [circleRole.owner], '只有圈主可以操作')
export const needOwnerOrAdmin = (ask: Ask, one: Club) =>
  needMember(ask, one, [circleRole.owner, circleRole.admin], '只有圈主和管理员可以操作')
export const needManager = (ask: Ask, one: Club) =>
  needMember(ask, one, [circleRole.owner, circleRole.partner, circleRole.admin], '只有圈主和管理员可以操作')

export function needClubAs(ask: Ask, allowed: typeof needOwner): Club {
  const one = needClub(ask)
  allowed(ask, one)
  return one
}

/** For lists that the pages load as a whole. */
export const wholeList = (ask: Ask, otherwise = 1000): Ask => ({ ...ask, limit: ask.limitOr(otherwise) })

const LONGEST = 10_000
export const demandLength = (content: string) =>
  void (lengthOf(content) > LONGEST && refuse(422, `内容不能超过${LONGEST}个字`))

export const texts = (value: unknown) => listOf(value).map(text)

/** At most 100 keys or ids, such as a post's pictures. */
export const fewKeys = checked(list(text), ({ length }) => length <= 100)

export const newOrder = list(record({ id: number, sort: number }))
