/** The records that most pages of a circle stand on. */
import { circleInfo, circleLabelsList, circleManage, circleUserList } from '@/api/circle'
import { QUIET } from '@/api/client'
import { useLoad, type LoadOptions } from '@/composables/load'
import type { Id } from '@/model/answer'
import { hasRole, isWaiting, role, type Circle } from '@/model/circle'
import { isMissing } from '@/utils/answers'
import { isOn } from '@/utils/flags'

export const readCircle = async (circles_id: Id) => (await circleInfo({ circles_id })).data
export const readConfig = async (circles_id: Id) => (await circleManage({ circles_id }, QUIET)).data
export const readMembers = async (circles_id: Id) => (await circleUserList({ circles_id })).data

export const useLabels = (circles_id: Id, failureText?: string) =>
  useLoad(() => circles_id && circleLabelsList({ circles_id }).then(({ data }) => data), {
    everyShow: true,
    failureText,
  })

export const useCircle = (id: Id, options?: LoadOptions<Circle>) => useLoad(() => id && readCircle(id), options)

/** A member whose term has ended reads on, but takes no part until he renews. */
export const isLapsed = (circle?: Circle) => hasRole(circle, role.member) && circle?.user_renew === 0

/** Why the circle takes nothing from the viewer, to be said before he writes it. */
export function barredFrom(circle: Circle): string | undefined {
  if (!isOn(circle.is_join) || isWaiting(circle)) return '加入圈子后才能操作'
  if (isOn(circle.is_shut_out)) return '圈主不允许你参与互动'
  return isLapsed(circle) ? '圈子已过期，续费后才能参与互动' : undefined
}

/** The name that a circle's pages bear as their watermark, when it has one. */
export const watermarkOf = (circle?: Circle) => (circle?.config_model?.watermark ? circle.title : undefined)

/** For lists of a circle: one that is gone has no posts, which is no failure to try again. */
export function emptyWhenMissing(failure: unknown): never[] {
  if (isMissing(failure)) return []
  throw failure
}
