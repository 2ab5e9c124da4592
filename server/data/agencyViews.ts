/** Agencies, their members and people as the app sees them. */
import type { Agency, AgencyMember, Membership, Person } from '../../src/model/user'
import { agencyOf, isHead, isOpen, memberOf, members, membersOf } from './agencies'
import { mayChangeMember } from './agencyRights'
import type { Member } from './agencyTypes'
import { userOf, type Someone, type User } from './people'

const identityCards = 'lp_card_front lp_card_reverse operate_card operator_card_front operator_card_reverse'.split(' ')
const notPublic = [...identityCards, ...'lp_name operator_name operator_phone bank_name bank_num porxy_book'.split(' ')]
const without = (agency: Agency, names: string[]) =>
  Object.fromEntries(Object.entries(agency).filter(([name]) => !names.includes(name))) as typeof agency

export function publicAgency(key: unknown): Agency | undefined {
  const agency = agencyOf(key)
  if (!agency) return undefined
  return isOpen(agency) ? without(agency, notPublic) : ({ id: agency.id } as Agency)
}

export function agencyFor(agency: Agency, me: Someone): Agency {
  if (isHead(me, agency.id)) return agency
  return memberOf(me, agency.id) ? without(agency, identityCards) : publicAgency(agency.id)!
}

export function authorFor(user: User, writtenFor?: number): Person {
  const joined = members.filter(({ uid }) => uid === user.id).map(({ mechanism_id }) => agencyOf(mechanism_id)!)
  const agency = joined.find(({ id }) => id === writtenFor) ?? joined.find(isOpen)
  return {
    id: user.id,
    uid: user.id,
    nickname: user.nickname,
    avatar: user.avatar,
    u_number: user.u_number,
    ip_city: user.ip_city,
    mechanism:
      agency && isOpen(agency) ? { uuid: agency.uuid, mechanism_type: agency.mechanism_type, PPMC: agency.PPMC } : [],
  }
}
export const personOf = (user: User): Person => authorFor(user)
export const personById = (id: number) => personOf(userOf(id)!)
/** Like `personById`, with the phone number. Callers decide who may see it. */
export const contactById = (id: number) => ({ ...personById(id), phone: userOf(id)!.phone })

export const businessCard = ({ XM = '', LXDH = '' }: Partial<Member> = {}) => ({ XM, LXDH })

/** Returns a member as `me` may see them. Colleagues see the name, job title and phone number that the agency has
 *  stored. Other people see the nickname and phone number of the member's account, and no job title. */
export function memberFor(member: Member, me: Someone): Member {
  if (memberOf(me, member.mechanism_id)) return member
  const { nickname, phone } = userOf(member.uid)!
  return { ...member, XM: nickname, ZW: '', LXDH: phone }
}

export function showMember(one: Member, me: Someone): AgencyMember {
  const { id, uuid, uid, mechanism_id, role, XM, ZW, LXDH, QX } = memberFor(one, me)
  const member = { id, uuid, role, XM, ZW, LXDH, QX }
  const user = userOf(uid)!
  const agency = agencyOf(mechanism_id)!
  return { ...member, user: { ...personOf(user), phone: user.phone }, mechanism: { id: agency.id, uuid: agency.uuid } }
}

export const showColleague =
  (me: Someone) =>
  (member: Member): AgencyMember => {
    const { YX, SFZJ, ZGZJ } = member
    return { ...showMember(member, me), YX, ZGZJ, ...(mayChangeMember(member, me) && { SFZJ }) }
  }

export const membershipsOf = (user: { id: number }): Membership[] =>
  members
    .filter(({ uid }) => uid === user.id)
    .map(({ uuid, mechanism_id, role, join_time }) => {
      const agency = agencyOf(mechanism_id)!
      const all_user = membersOf(agency).map((one) => showMember(one, user))
      return {
        uuid,
        mechanism_id,
        role,
        join_time,
        all_user,
        mechanism: agencyFor(agency, user),
        user: { id: Number(agency.with_user) },
      }
    })
