/** The settings of a circle, and the codes that they use. */

/** `pay_type`: when paid memberships end. `commonEnd`: all on the same day of the year. `yearFromJoining`: each one a
 *  year after joining. */
export const membershipTerm = { commonEnd: 1, yearFromJoining: 2 } as const
export type MembershipTerm = (typeof membershipTerm)[keyof typeof membershipTerm]

/** `is_expiration`: the state of the yearly service that the owner pays for the circle. */
export const circleService = { running: 0, expired: 1, expiring: 2 } as const

/** `user_renew`: whether the viewer's membership needs a renewal. */
export const renewalNeed = { expired: 0, expiring: 1, none: 2 } as const

export const joiningMethod = { free: 1, paid: 2, invited: 3, closed: 4 } as const

/** `publish_permission` and `comment_permission`. The heads are the owner, partners and administrators. Guests are
 *  members with the role 嘉宾. */
export const permission = { everybody: 1, heads: 2, headsAndGuests: 3 } as const
type Permission = (typeof permission)[keyof typeof permission]

/** `byMember`: added while writing a post. */
export const labelType = { byOwner: 1, byMember: 2 } as const

export interface CircleConfig {
  joining_method: (typeof joiningMethod)[keyof typeof joiningMethod]
  share_theme: 0 | 1
  search_user: 0 | 1
  publish_permission: Permission
  new_member_delay: 0 | 1
  comment_permission: Permission
  anonymous_question: 0 | 1
  /** -1: no limit. */
  free_question_times: number
  new_member_read_limit: 0 | 1
  web_download: 0 | 1
  copy_forbidden: 0 | 1
  recording: 0 | 1
  watermark: 0 | 1
  joining_rep_is: 0 | 1
  joining_rep_content: string
  is_approve: 0 | 1
  no_new_join: 0 | 1
  /** To renew, members pay the price times one of these factors, from 0.5 to 1. `first_renew`: before the membership
   *  ends. `centre_renew`: within a month after its end. `after_renew`: later. */
  first_renew: number
  centre_renew: number
  after_renew: number
  /** How many posts a week the owner plans for the circle; 0 without a plan. */
  alarm_clock_article_quantity: number
  column_nickname: string
}

/** Whether a circle is public: its settings let people join at once, free of charge. */
export const isOpen = (
  price = 0,
  { is_approve, no_new_join, joining_method = joiningMethod.free }: Partial<CircleConfig> = {},
): boolean => !price && !is_approve && !no_new_join && joining_method < joiningMethod.invited
