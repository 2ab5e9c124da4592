/** Invitations to join an agency: a link for whoever gets it, or a message to one phone number. Each works once. */
import { randomBytes } from 'node:crypto'
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import { AGENCY_LIST, type InvitationRecord } from '../../../src/model/agency'
import type { Agency, MemberRole } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { answer, refuse } from '../../answers'
import { demandPeace } from '../../apart'
import { isOpen, joinAgency, memberOf } from '../../data/agencies'
import { mayInvite } from '../../data/agencyRights'
import { hasLeftSince } from '../../data/departures'
import { report } from '../../data/events'
import type { User } from '../../data/people'
import { apart } from '../../data/relations'
import { DAY } from '../../data/seed'
import { done, ok } from '../../lists'
import { findByPhone } from '../../phoneLookups'
import { needAgency, needRole } from './access'

interface Invitation {
  agency: Agency
  role: MemberRole
  by: User
  /** Absent for a link. */
  to?: User
  made: number
  accepted?: User
}
const invitations = new Map<string, Invitation>()

export function endInvitations(of: Agency): void {
  for (const [code, { agency }] of invitations) if (agency === of) invitations.delete(code)
}

function newcomer(agency: Agency, phone: string, me: User): User {
  const found = findByPhone(me, phone) ?? refuse(422, '该手机号还没有注册')
  // The invitation would never be heard of.
  demandPeace(me, found, '无法邀请该用户')
  return memberOf(found, agency.id) ? refuse(422, '对方已是机构成员') : found
}

answer(user.mechanism, (ask) => {
  const me = ask.user()
  const agency = needAgency(ask, ask.text('mechanism'))
  const role = needRole(ask.text('role'))
  if (!mayInvite(me, agency, role)) refuse(403, '没有邀请该成员的权限')
  if (!isOpen(agency)) refuse(422, '机构通过审核后才能邀请成员')
  const to = ask.text('phone') ? newcomer(agency, ask.text('phone'), me) : undefined
  // Of two invitations to one person the later one holds: it may name another role.
  for (const [code, one] of invitations) if (to && one.to === to && one.agency === agency) invitations.delete(code)
  const invite = randomBytes(12).toString('base64url')
  const invitation = { agency, role, by: me, to, made: Date.now() }
  invitations.set(invite, invitation)
  if (to) report('agencyInvitation', invitation, to.id, invite)
  return ok({ invite })
})

/** It ends with its sender's right to invite, or a removed administrator could return by a link of his own, and with a
 *  block between him and the invited. */
function needInvitation(code: string, me?: User): Invitation {
  const known = invitations.get(code)
  const holds =
    known &&
    !known.accepted &&
    known.made > Date.now() - 3 * DAY &&
    !(me && hasLeftSince(me, `agency ${known.agency.id}`, known.made)) &&
    !apart(me, known.by) &&
    isOpen(known.agency) &&
    mayInvite(known.by, known.agency, known.role)
  return holds ? known : refuse(422, '邀请已过期')
}
/** By this very invitation. */
function hasJoined(code: string, me?: User): boolean {
  const known = invitations.get(code)
  return !!me && known?.accepted === me && !!memberOf(me, known.agency.id)
}

/** What the invited person's phone asks with. The sender's own words could name another agency. */
answer(mechanism.mechanismInviteInfo, (ask) => {
  if (hasJoined(ask.text('invite'), ask.me)) refuse(422, '你已加入该机构')
  const { agency, role, by } = needInvitation(ask.text('invite'), ask.me)
  const params = { name: roleNames[role], organization_name: agency.mechanism_name, nickname: by.nickname, id: by.id }
  const record: InvitationRecord = { type: 'organization_add', path: AGENCY_LIST, params }
  return ok({ invite: JSON.stringify(record) })
})

answer(mechanism.mechanisminvite, (ask) => {
  const me = ask.user()
  // Whoever got no answer asks again.
  if (hasJoined(ask.text('uuid'), me)) return done
  const invitation = needInvitation(ask.text('uuid'), me)
  const { agency, role, to = me } = invitation
  if (to !== me) refuse(403, '该邀请不是发给你的')
  if (!me.card_name) refuse(403, '请先完成实名认证')
  if (memberOf(me, agency.id)) refuse(422, '你已是该机构的成员')
  invitation.accepted = me
  joinAgency(me, agency, role)
  report('agencyEntry', invitation, me)
  return done
})
