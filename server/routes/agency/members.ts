/** The members of an agency: lists of them, changes to their records and roles, and leaving. */
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import type { Agency, MemberRole } from '../../../src/model/user'
import { isHeadRole, roleNames } from '../../../src/tables/roles'
import { answer, refuse } from '../../answers'
import { agencyOf, isUnpaid, memberOf, members, membersOf } from '../../data/agencies'
import { mayChangeMember } from '../../data/agencyRights'
import type { Member } from '../../data/agencyTypes'
import { memberFor, personOf, showColleague } from '../../data/agencyViews'
import { endAgency, endMembership } from '../../data/endings'
import { notify } from '../../data/events'
import { addressOf, userOf } from '../../data/people'
import { agentLikes } from '../../data/relations'
import { mayRead as mayReadRoom } from '../../data/roomRights'
import { findRow } from '../../data/rooms'
import { ago, same } from '../../data/seed'
import { each, nameText, nicknameText, text } from '../../fields'
import { actingMember } from '../../identity'
import { done, ok } from '../../lists'
import { findByPhone } from '../../phoneLookups'
import { headedAgency, needAgency, needRole } from './access'

answer([user.mechanismuser, user.mechanismUserList], (ask) => {
  const agency = needAgency(ask, ask.text('mechanism'))
  if (!memberOf(ask.user(), agency.id)) refuse(403, '你不是该机构的成员')
  return { ...ok(membersOf(agency).map(showColleague(ask.me))), role: roleNames }
})

/** Invented likes for members who joined more than 30 days ago. */
const earlierLikes = ({ id, join_time }: Member) => (join_time < ago(30) ? 6 + ((id * 17) % 53) : 0)

answer(user.roomRoomDetailExt, (ask) => {
  const agency = needAgency(ask, ask.text('mechanism_id'))
  const row = ask.text('flag') === '1' ? undefined : findRow(ask.text('center_id'))
  if (row?.room && !mayReadRoom(row.room, ask.me)) return ok([])
  const keeps = ({ uid, uuid }: Member) => !row || uid === row.keeper || row.economic_man.includes(uuid)
  return ok(
    membersOf(agency)
      .filter(keeps)
      .map((member) => ({
        info: { user: personOf(userOf(member.uid)!), mechanismWithUser: { nickname: memberFor(member, ask.me).XM } },
        is_like: agentLikes.has(ask.me, member.uid),
        like_count: earlierLikes(member) + agentLikes.count(member.uid),
      })),
  )
})

const hasLeft = () => refuse(404, '该成员已不在机构中')
const needMember = (agency: Agency, key: string): Member =>
  membersOf(agency).find(({ id, uuid, uid }) => [id, uuid, uid].some((one) => same(one, key))) ?? hasLeft()

function demandAnotherHead(member: Member) {
  if (!membersOf({ id: member.mechanism_id }).some((other) => other !== member && isHeadRole(other.role)))
    refuse(422, '机构至少需要一位管理员或运营负责人')
}

function setRole(member: Member, role: MemberRole) {
  if (!isHeadRole(role)) demandAnotherHead(member)
  Object.assign(member, { role, QX: role })
}

answer(mechanism.mechanismPermissionSetting, (ask) => {
  setRole(needMember(headedAgency(ask, ask.text('uuid')), ask.text('user_id')), needRole(ask.text('role')))
  return done
})

/** The call names either the membership, or the agency and the user. */
answer(user.updataMechanismUser, (ask) => {
  const [me, key, person] = [ask.user(), ask.text('mechanism'), ask.text('user')]
  const member =
    members.find(({ uuid }) => uuid === key) ?? (person ? needMember(needAgency(ask, key), person) : hasLeft())
  if (!mayChangeMember(member, me)) refuse(403, '权限不足')
  const { QX, ...entry } = ask.fields({
    ...each(text, 'QX', 'LXDH', 'YX', 'SFZJ', 'ZGZJ'),
    ...each(nameText, 'XM', 'ZW'),
  })
  const { avatar, nickname } = member.uid === me.id ? ask.fields({ avatar: text, nickname: nicknameText }) : {}
  // Must come after all other checks: `setRole` stores the role at once.
  if (QX && QX !== member.role) {
    headedAgency(ask, member.mechanism_id)
    setRole(member, needRole(QX))
  }
  Object.assign(member, entry)
  Object.assign(me, avatar && { avatar: addressOf(avatar) }, nickname && { nickname })
  return done
})

/** An agency that hasn't paid for its registration has only one member. When this member leaves, the agency closes, so
 *  that its name can be used again. */
function leave(member: Member) {
  const agency = agencyOf(member.mechanism_id)!
  if (isUnpaid(agency)) endAgency(agency)
  else {
    demandAnotherHead(member)
    endMembership(member)
  }
  return done
}
answer(user.deleteMechanismUser, (ask) => {
  const agency = headedAgency(ask, ask.text('mechanism'))
  const member = needMember(agency, ask.text('user'))
  leave(member)
  if (member.uid !== ask.user().id) notify('agencyRemoval', agency, member.uid)
  return done
})
answer(user.mechanismUserQuit, (ask) => {
  ask.user()
  return leave(actingMember(ask) ?? refuse(422, '当前不是机构身份'))
})

answer(mechanism.searchMember, (ask) => {
  const phone = ask.text('phone')
  const found = findByPhone(ask.user(), phone)
  return { ...done, users: found ? [{ ...personOf(found), phone }] : [] }
})
