/** Agencies: registration, members and their invitations, closing down. */
import { randomBytes } from 'node:crypto'
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import type { AgencyForm } from '../../../src/model/agency'
import type { Agency, MemberRole } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { answer, refuse, type Ask } from '../../answers'
import { checkCode } from '../../codes'
import {
  addAgency,
  agencies,
  agencyOf,
  joinAgency,
  memberOf,
  members,
  membershipsOf,
  membersOf,
  personOf,
  showMember,
  type Member,
} from '../../data/agencies'
import { people, userOf, type User } from '../../data/people'
import { agentLikes } from '../../data/relations'
import { findRow } from '../../data/rooms'
import { DAY, same, stamp } from '../../data/seed'
import { each, text } from '../../fields'
import { actingAgency } from '../../identity'
import { done, ok } from '../../lists'

const needAgency = (key: string): Agency => agencyOf(key) ?? refuse(404, '未查询到该机构')
/** The agency, for its administrator alone. */
const administered = (ask: Ask, key: string): Agency => {
  const agency = needAgency(key)
  return memberOf(ask.user(), agency.id)?.role === 'G' ? agency : refuse(403, '只有机构管理员可以操作')
}
const isRole = (role: string): role is MemberRole => Object.hasOwn(roleNames, role)

// Registration

const fields = `mechanism_type category business_license mechanism_name ZZJGDM address lng lat lp_name lp_card_front
  lp_card_reverse bank_name bank_num phone ZZZS PPMC avatar PPJJ operator_name operate_card operator_phone
  operator_card_front operator_card_reverse LXYX porxy_book`.split(/\s+/) as (keyof Agency & keyof AgencyForm)[]
const formOf = (ask: Ask) => ask.fields(each(text, ...fields)) as Partial<Agency>
/** Who changes these must be certified again. */
const weighty = ['mechanism_name', 'business_license', 'ZZJGDM', 'lp_name'] as const

answer(mechanism.mechanismRegister, (ask) => {
  const me = ask.user()
  const form = formOf(ask)
  if (!form.mechanism_name?.trim()) refuse(422, '请输入公司全称')
  if (agencies.some(({ mechanism_name }) => mechanism_name === form.mechanism_name)) refuse(422, '该机构已注册')
  if (ask.arg.code !== undefined) checkCode(ask.text('operator_phone'), 'MECHANISM_REGISTER', ask.text('code'))
  const agency = addAgency(form)
  joinAgency(me, agency, 'G', '管理员')
  return ok(agency.id)
})

answer(mechanism.mechanismInfoEdit, (ask) => {
  const agency = administered(ask, ask.text('uuid'))
  const form = formOf(ask)
  if (ask.text('code')) checkCode(ask.text('operator_phone'), 'MECHANISM_REGISTER', ask.text('code'))
  const again = weighty.some((name) => form[name] !== undefined && form[name] !== agency[name])
  Object.assign(agency, form, again && { is_pay: 0 })
  return { ...done, is_pay: again }
})

answer(mechanism.myMechanism, (ask) => ok(membershipsOf(ask.user()).map((one) => one.mechanism)))

// Closing down

function close(agency: Agency) {
  Object.assign(agency, { status: -2, logoff_time: null })
  for (const member of membersOf(agency)) members.splice(members.indexOf(member), 1)
}
answer(mechanism.mechanismLogoff, (ask) => {
  const agency = administered(ask, ask.text('uuid'))
  checkCode(agency.operator_phone ?? '', 'MECHANISM_LOGOFF', ask.text('code'))
  Object.assign(agency, { status: -1, logoff_time: stamp(Date.now() + 7 * DAY) })
  return done
})
answer(mechanism.mechanismLogoffSure, (ask) => {
  const agency = administered(ask, ask.text('uuid'))
  if (agency.status !== -1) refuse(422, '该机构没有申请注销')
  if (ask.text('type') === 'confirm') close(agency)
  else Object.assign(agency, { status: 1, logoff_time: null })
  return done
})
answer(user.deleteMechanism, (ask) => {
  close(administered(ask, ask.text('mechanism')))
  return done
})

// Members

answer(user.mechanismuser, (ask) => {
  const agency = needAgency(ask.text('mechanism'))
  if (!memberOf(ask.user(), agency.id)) refuse(403, '你不是该机构的成员')
  return { ...ok(membersOf(agency).map(showMember)), role: roleNames }
})

answer(user.roomRoomDetailExt, (ask) => {
  const agency = needAgency(ask.text('mechanism_id'))
  const row = ask.text('flag') === '1' ? undefined : findRow(ask.text('center_id'))
  const keeps = ({ uid, uuid }: Member) => !row || uid === row.keeper || row.economic_man.includes(uuid)
  return ok(
    membersOf(agency)
      .filter(keeps)
      .map((member) => ({
        info: { user: personOf(userOf(member.uid)!), mechanismWithUser: { nickname: member.XM } },
        is_like: agentLikes.has(ask.me, member.uid),
        like_count: 6 + (member.id % 31) + agentLikes.count(member.uid),
      })),
  )
})

/** By the membership or by the person. */
const needMember = (agency: Agency, key: string): Member =>
  membersOf(agency).find(({ id, uuid, uid }) => [id, uuid, uid].some((one) => same(one, key))) ??
  refuse(404, '该成员已不在机构中')

/** An agency keeps at least one administrator. */
function demandAnother(agency: Agency, member: Member) {
  if (member.role === 'G' && membersOf(agency).filter(({ role }) => role === 'G').length < 2)
    refuse(422, '机构至少需要一位管理员')
}
function setRole(agency: Agency, member: Member, role: string) {
  if (!isRole(role)) refuse(422, '请选择成员角色')
  if (role !== 'G') demandAnother(agency, member)
  Object.assign(member, { role, QX: role })
}
answer(mechanism.mechanismPermissionSetting, (ask) => {
  const agency = administered(ask, ask.text('uuid'))
  setRole(agency, needMember(agency, ask.text('user_id')), ask.text('role'))
  return done
})
/** Named by the membership alone, or by the agency and the person. */
answer(user.updataMechanismUser, (ask) => {
  const [me, key] = [ask.user(), ask.text('mechanism')]
  const named = members.find(({ uuid }) => uuid === key)
  const agency = needAgency(String(named?.mechanism_id ?? key))
  const member = named ?? needMember(agency, ask.text('user'))
  if (member.uid !== me.id) administered(ask, agency.uuid)
  else for (const name of ['avatar', 'nickname'] as const) me[name] = ask.text(name) || me[name]
  for (const name of ['XM', 'ZW', 'LXDH', 'YX', 'SFZJ', 'ZGZJ'] as const)
    if (ask.arg[name] !== undefined) member[name] = ask.text(name)
  const role = ask.text('QX') || ask.text('role')
  if (role && role !== member.role) setRole(administered(ask, agency.uuid), member, role)
  return done
})

function leave(agency: Agency, member: Member) {
  demandAnother(agency, member)
  members.splice(members.indexOf(member), 1)
  return done
}
answer(user.deleteMechanismUser, (ask) => {
  const agency = administered(ask, ask.text('mechanism'))
  return leave(agency, needMember(agency, ask.text('user')))
})
answer(user.mechanismUserQuit, (ask) => {
  const me = ask.user()
  const agency = agencyOf(actingAgency(ask)) ?? refuse(422, '当前不是机构身份')
  return leave(agency, needMember(agency, String(me.id)))
})

answer(mechanism.searchMember, (ask) => {
  ask.user()
  const phone = ask.text('phone')
  const found = phone.length === 11 ? people.filter((one) => one.phone === phone) : []
  return { ...done, users: found.map((one) => ({ ...personOf(one), phone })) }
})

// Invitations

interface Invitation {
  agency: number
  role: MemberRole
  phone: string
  /** The payload for the invited person's phone, as JSON text. */
  params: string
  until: number
}
const invitations = new Map<string, Invitation>()

answer(user.mechanism, (ask: Ask) => {
  const me = ask.user()
  const agency = needAgency(ask.text('mechanism'))
  const role = ask.text('role')
  if (!['G', 'F', 'H'].includes(memberOf(me, agency.id)?.role ?? '')) refuse(403, '没有邀请成员的权限')
  if (!isRole(role)) refuse(422, '请选择成员角色')
  const invite = randomBytes(12).toString('base64url')
  const params = ask.text('params', '{}')
  invitations.set(invite, { agency: agency.id, role, phone: ask.text('phone'), params, until: Date.now() + 3 * DAY })
  return ok({ invite })
})
const needInvitation = (code: string): Invitation => {
  const known = invitations.get(code)
  return known && known.until > Date.now() ? known : refuse(422, '邀请已过期')
}
answer(mechanism.mechanismInviteInfo, (ask) => ok({ invite: needInvitation(ask.text('invite')).params }))

const isCertified = (one: User) => !!one.card_name
answer(mechanism.mechanisminvite, (ask) => {
  const me = ask.user()
  const invitation = needInvitation(ask.text('uuid'))
  if (invitation.phone && invitation.phone !== me.phone) refuse(403, '该邀请不是发给你的')
  if (!isCertified(me)) refuse(403, '请先完成实名认证')
  invitations.delete(ask.text('uuid'))
  joinAgency(me, needAgency(String(invitation.agency)), invitation.role)
  return done
})
