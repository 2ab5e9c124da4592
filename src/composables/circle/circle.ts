/** Loads the records that most pages of a circle need. */
import { circleInfo, circleLabelsList, circleManage, circleUserList } from '@/api/circle'
import { QUIET } from '@/api/client'
import { useLoad, type LoadOptions } from '@/composables/load'
import type { Id } from '@/model/answer'
import { hasRole, isWaiting, circleRole, type Circle, type CircleArticle } from '@/model/circle'
import { renewalNeed } from '@/model/circleSettings'
import { isPermitted, reasonNotToPublish } from '@/model/posting'
import { isMissing } from '@/utils/answers'
import { isOn } from '@/utils/flags'
import { sameId } from '@/utils/sameId'

/** A back end may answer with an empty record if there is no such circle or post. */
export const unlessEmpty = <T extends { id: Id }>({ data }: { data?: T }) => (data?.id ? data : undefined)

export const readCircle = async (circles_id: Id) => unlessEmpty(await circleInfo({ circles_id }))
export const readConfig = async (circles_id: Id) => (await circleManage({ circles_id }, QUIET)).data
export const readMembers = async (circles_id: Id) => (await circleUserList({ circles_id })).data

export const useLabels = (circles_id: Id, failureText = false) =>
  useLoad(() => circles_id && circleLabelsList({ circles_id }).then(({ data }) => data), {
    everyShow: true,
    failureText,
  })

export const useCircle = (id: Id, options?: LoadOptions<Circle>) => useLoad(() => id && readCircle(id), options)

/** Whether the user's term as a member has ended. Taking part then needs a renewal. */
export const isLapsed = (circle?: Circle) =>
  hasRole(circle, circleRole.member) && circle?.user_renew === renewalNeed.expired

export function reasonNotToPost(circle: Circle): string | undefined {
  if (!isOn(circle.is_join) || isWaiting(circle)) return '加入圈子后才能操作'
  if (isOn(circle.is_shut_out)) return '由于圈主的设置，你无法参与互动'
  return isLapsed(circle) ? '圈子已过期，续费后才能参与互动' : undefined
}

/** `edited`: the id of the stored post to change. Changing a post doesn't need the right to publish. */
export const reasonNotToWrite = (circle: Circle, edited?: Id): string | undefined =>
  reasonNotToPost(circle) ?? (edited ? undefined : reasonNotToPublish(circle.circles_user_model, circle.config_model))

/** The member who was asked may answer a question even if only certain members may comment. */
export function reasonNotToComment(circle: Circle, { question_data }: CircleArticle): string | undefined {
  const own = circle.circles_user_model
  const mayComment =
    !own ||
    isPermitted(own, circle.config_model?.comment_permission) ||
    sameId(question_data?.answer_circles_user_model?.uid, own.uid)
  return reasonNotToPost(circle) ?? (mayComment ? undefined : '当前圈子仅限指定成员评论')
}

export const watermarkOf = (circle?: Circle) => (circle?.config_model?.watermark ? circle.title : undefined)

/** The list of a deleted circle counts as empty, not as failed. */
export function emptyWhenMissing(failure: unknown): never[] {
  if (isMissing(failure)) return []
  throw failure
}
