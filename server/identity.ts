/** As whom a session acts. It keeps only the membership, so the identity follows every change and ends with it. */
import type { UserInfo } from '../src/model/user'
import { agencyOf, members } from './data/agencies'
import type { Member } from './data/agencyTypes'
import { heatOf } from './data/news'
import { fansOf, followed } from './data/relations'
import { refuse } from './refusal'
import type { Session } from './sessions'

type Caller = { session?: Session }

/** The caller's place in the agency that he acts for; nothing for a person or a guest. */
export const actingMember = ({ session }: Caller): Member | undefined =>
  members.find(({ uuid }) => uuid === session?.membership)

/** The id of the agency that the caller acts for; 0 for a person or a guest. */
export const actingAgency = (caller: Caller): number => actingMember(caller)?.mechanism_id ?? 0

/** Who was removed from the agency while at work for it must not store the work as his own. */
export function demandIdentity({ session }: Caller): void {
  if (session?.membership && !actingMember({ session })) refuse(403, '你已不在该机构，不能以机构身份操作')
}

function identityOf(session: Session): UserInfo['mechanism'] {
  const member = actingMember({ session })
  // From here on the client knows that it acts for a person.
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

/** The user, and the membership if he acts for an agency: as a client names whom its pages were opened for. */
export const workingFor = (session: Session): string =>
  [session.user.id, identityOf(session)?.uuid].filter(Boolean).join('/')

/** What a client may know of its own user. */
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
