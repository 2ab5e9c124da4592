/** The agency for which a session acts. The session stores only the id of the membership, so changes to the membership
 *  apply at once. */
import type { UserInfo } from '../src/model/user'
import { agencyOf, members } from './data/agencies'
import type { Member } from './data/agencyTypes'
import { heatOf } from './data/news'
import { fansOf, followed } from './data/relations'
import { refuse } from './refusal'
import type { Session } from './sessions'

type Caller = { session?: Session }

export const actingMember = ({ session }: Caller): Member | undefined =>
  members.find(({ uuid }) => uuid === session?.membership)

/** The id of the agency for which the caller acts; 0 for a private person or a guest. */
export const actingAgency = (caller: Caller): number => actingMember(caller)?.mechanism_id ?? 0

/** Refuses users who act for an agency that they no longer belong to. Otherwise the server would store what they send
 *  as if they had acted as private persons. */
export function demandStillMember({ session }: Caller): void {
  if (session?.membership && !actingMember({ session })) refuse(403, '你已不在该机构，不能以机构身份操作')
}

function identityOf(session: Session): UserInfo['mechanism'] {
  const member = actingMember({ session })
  // A user who no longer belongs to the agency now acts as a private person.
  if (!member) delete session.membership
  const agency = member && agencyOf(member.mechanism_id)
  if (!agency) return []
  const { id, uuid, mechanism_id, role, XM, ZW, ZGZJ } = member
  const {
    uuid: mechanism_uuid,
    avatar: mechanism_avatar,
    mechanism_name,
    mechanism_type,
    category,
    PPMC,
    business_license,
  } = agency
  return {
    id,
    uuid,
    mechanism_id,
    role,
    XM,
    ZW,
    mechanism_uuid,
    mechanism_name,
    mechanism_avatar,
    mechanism_type,
    category,
    PPMC,
    business_license,
    ZGZJ,
  }
}

/** A key for the session's user and agency. The app computes the same key in `identityIn` of `src/store/session.ts`,
 *  and sends it with most requests. If the keys differ, the user or agency has changed since the page was opened, and
 *  the server refuses the request. */
export const identityKey = (session: Session): string =>
  [session.user.id, identityOf(session)?.uuid].filter(Boolean).join('/')

/** The user's record for the user's own client. */
export function ownRecord(session: Session): UserInfo {
  const { payPassword: _, ...record } = session.user
  return {
    ...record,
    has_pay_password: session.user.payPassword ? 1 : 0,
    mechanism: identityOf(session),
    follow_count: followed(record).length,
    fans_count: fansOf(record).length,
    friends_count: heatOf(record),
  }
}
