/** Circles with their members, columns and labels. */
import dayjs from 'dayjs'
import { membershipStatus, circleRole, type CircleRole } from '../../src/model/circle'
import {
  labelType,
  membershipTerm,
  circleService,
  permission,
  joiningMethod,
  type CircleConfig,
} from '../../src/model/circleSettings'
import { themeTitles } from '../samples/circleTexts'
import type { Label, Menu, Club, Membership } from './circleTypes'
import { userOf, type Viewer, type Someone } from './people'
import { DAY, dropFrom, same, sequence, stamp } from './seed'

const nextClubId = sequence(2_101)
const nextMembershipId = sequence(21_001)
export const nextEntryId = sequence(24_001)

export const themes = themeTitles.map((title, at) => ({ id: nextEntryId(), title, sort: at + 1 }))

const config = (price: number): CircleConfig => ({
  joining_method: price ? joiningMethod.paid : joiningMethod.free,
  share_theme: 1,
  search_user: 1,
  publish_permission: permission.everybody,
  new_member_delay: 0,
  comment_permission: permission.everybody,
  anonymous_question: 1,
  free_question_times: 3,
  new_member_read_limit: 0,
  web_download: 0,
  copy_forbidden: 0,
  recording: 0,
  watermark: 0,
  joining_rep_is: 1,
  joining_rep_content: '欢迎加入！先看看置顶的圈规，再用一句话介绍自己吧。',
  is_approve: 0,
  no_new_join: 0,
  first_renew: 0.8,
  centre_renew: 0.9,
  after_renew: 1,
  alarm_clock_article_quantity: 0,
  column_nickname: '',
})

const menus = (): Menu[] =>
  (
    [
      ['all', '全部'],
      ['essence', '精华'],
      ['owner', '只看圈主'],
      ['question', '问答'],
      ['homework', '作业'],
      ['clock', '打卡'],
      ['file', '文件'],
      ['picture', '图片'],
    ] as const
  ).map(([kind, title]) => ({ id: nextEntryId(), kind, title, is_show: 1 }))

export const newLabel = (title: string, values: Partial<Label> = {}): Label => {
  return { id: nextEntryId(), title, type: labelType.byOwner, is_all: 1, is_subject: 1, ...values }
}

const endOfDay = (time: number) => stamp(dayjs(time).endOf('day').valueOf())
const nextYear = (from = Date.now()) => endOfDay(from + 365 * DAY)

type NewClub = Pick<Club, 'title' | 'avatar' | 'themes' | 'price' | 'pay_type' | 'owner'>
function club(values: NewClub & Partial<Club>): Club {
  const id = nextClubId()
  return {
    id,
    number: String(660_000 + ((id * 13) % 340_000)),
    introduction: '',
    highlights: '',
    config: config(values.price),
    menus: menus(),
    columns: [],
    labels: [],
    heat: 0,
    income: 0,
    created_at: stamp(),
    expires: nextYear(),
    ...values,
  }
}

/** A membership can be renewed from this many days before its end, and also afterwards. The same holds for the circle's
 *  own year of service (`Club.expires`), whose renewal is free. */
export const RENEWAL_DAYS = 30

/** The end date of a membership that begins at `from`. In some circles each one lasts a year. In the others all end on
 *  the circle's anniversary. If that day is at most `RENEWAL_DAYS` away, the following anniversary counts. */
export function termEnd({ pay_type, created_at }: Pick<Club, 'pay_type' | 'created_at'>, from = Date.now()): string {
  if (pay_type === membershipTerm.yearFromJoining) return nextYear(from)
  const begun = dayjs(created_at)
  let years = 0
  // Each anniversary is counted from the day of the circle's creation. Adding a year to the previous anniversary would
  // turn 29 February into 28 February for good, even in leap years.
  while (begun.add(years, 'year').valueOf() <= from + RENEWAL_DAYS * DAY) years++
  return endOfDay(begun.add(years, 'year').valueOf())
}

export const memberships: Membership[] = []
/** A user's record in a circle, also if the user waits for approval or is banned. */
export const membershipIn = (id: number, uid: unknown) =>
  memberships.find((one) => one.club === id && same(one.uid, uid))
/** The memberships of users who have left a circle or were removed. A user who joins again gets the old membership id.
 *  `hiddenMembers` stores this id, so people who have hidden the user's posts still don't see them. */
export const formerMemberships: Membership[] = []
export const lastMembershipIn = (id: number, uid: number) =>
  membershipIn(id, uid) ?? formerMemberships.find((one) => one.club === id && one.uid === uid)
export function addMembership(
  one: Club,
  uid: number,
  role: CircleRole = circleRole.member,
  values: Partial<Membership> = {},
): Membership {
  const existing = membershipIn(one.id, uid)
  if (existing) return Object.assign(existing, { role: Math.min(existing.role, role), ...values })
  const former = lastMembershipIn(one.id, uid)
  dropFrom(formerMemberships, (other) => other === former)
  const member: Membership = {
    id: former?.id ?? nextMembershipId(),
    club: one.id,
    uid,
    name: '',
    role,
    status: membershipStatus.member,
    notices: 1,
    introduction: '',
    created_at: stamp(),
    expires: termEnd(one),
    ...values,
  }
  memberships.push(member)
  return member
}

export const clubs: Club[] = []
export const ownedBy = (owners: number[]) => clubs.filter(({ owner }) => owners.includes(owner))
export const findClub = (id: unknown) => clubs.find((one) => same(one.id, id))

export function createClub(values: NewClub & Partial<Club>): Club {
  const one = club(values)
  clubs.push(one)
  addMembership(one, values.owner, circleRole.owner, { created_at: one.created_at })
  return one
}

export const membersOf = (one: Club) =>
  memberships.filter(({ club: id, status, banned }) => id === one.id && status === membershipStatus.member && !banned)
export const memberOf = (user: Someone, id: number) =>
  user &&
  memberships.find(
    (one) => one.club === id && one.uid === user.id && one.status === membershipStatus.member && !one.banned,
  )
export const isWaiting = (row: Membership) => row.status === membershipStatus.waiting && memberships.includes(row)
export const isMemberOrApplicant = (me: Viewer, one: Club) => {
  const entry = membershipIn(one.id, me?.id)
  return !!entry && !entry.banned
}
export const respondentsOf = (one: Club) =>
  membersOf(one)
    .filter(({ role }) => role <= circleRole.guest)
    .toSorted((a, b) => a.role - b.role)

export const isExpired = (one: Club) => one.expires < stamp()
export const daysUntil = (date: string) => Math.trunc((Date.parse(date) - Date.now()) / DAY)
export const serviceState = (one: Club) =>
  isExpired(one)
    ? circleService.expired
    : daysUntil(one.expires) < RENEWAL_DAYS
      ? circleService.expiring
      : circleService.running
export const hasTerm = ({ role, club: id }: Membership) => role === circleRole.member && !!findClub(id)?.price
export const isRenewable = (member: Membership) => hasTerm(member) && daysUntil(member.expires) < RENEWAL_DAYS
export const isLapsed = (member: Membership) => hasTerm(member) && member.expires < stamp()

/** Only the circle's members see the name on a member's card. */
export const memberName = ({ name, uid, club: id }: Membership, me: Viewer): string =>
  (memberOf(me, id) && name) || userOf(uid)!.nickname

export const daysAsMember = ({ created_at }: Membership) =>
  Math.max(1, Math.ceil((Date.now() - Date.parse(created_at)) / DAY))

/** The labels that the viewer may put on a post. */
export function labelsFor(one: Club, me: Viewer): Label[] {
  const ordinary = (memberOf(me, one.id)?.role ?? circleRole.member) === circleRole.member
  return one.labels.filter(({ is_all }) => is_all || !ordinary).toSorted((a, b) => a.type - b.type)
}
