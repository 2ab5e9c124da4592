/** The records that most pages of a circle stand on. */
import { circleInfo, circleLabelsList, circleManage, circleUserList } from '@/api/circle'
import { QUIET } from '@/api/client'
import { useLoad, type LoadOptions } from '@/composables/load'
import type { Id } from '@/model/answer'
import type { Circle } from '@/model/circle'
import { isMissing } from '@/utils/answers'

export const readCircle = async (circles_id: Id) => (await circleInfo({ circles_id })).data
export const readConfig = async (circles_id: Id) => (await circleManage({ circles_id }, QUIET)).data
export const readMembers = async (circles_id: Id) => (await circleUserList({ circles_id })).data

export const useLabels = (circles_id: Id, failureText?: string) =>
  useLoad(() => circles_id && circleLabelsList({ circles_id }).then(({ data }) => data), {
    everyShow: true,
    failureText,
  })

export const useCircle = (id: Id, options?: LoadOptions<Circle>) => useLoad(() => id && readCircle(id), options)

/** The name that a circle's pages bear as their watermark, when it has one. */
export const watermarkOf = (circle?: Circle) => (circle?.config_model?.watermark ? circle.title : undefined)

/** For lists of a circle: one that is gone has no posts, which is no failure to try again. */
export function emptyWhenMissing(failure: unknown): never[] {
  if (isMissing(failure)) return []
  throw failure
}
