/** Invitations to join an agency: a link, or a notice to one user of the app. Each works once. */
import { randomBytes } from 'node:crypto'
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import { AGENCY_LIST, type InvitationRecord } from '../../../src/model/agency'
import type { Agency, MemberRole } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { answer, refuse } from '../../answers'
import { demandNoBlock } from '../../apart'
import { isOpen, isUnpaid, joinAgency, memberOf } from '../../data/agencies'
import { mayInvite } from '../../data/agencyRights'
import { hasLeftSince } from '../../data/departures'
import { notify } from '../../data/events'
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

function findInvitee(agency: Agency, phone: string, me: User): User {
  const found = findByPhone(me, phone) ?? refuse(422, '该手机号还没有注册')
  // A block would suppress the notice of the invitation.
  demandNoBlock(me, found, '无法邀请该用户')
  return memberOf(found, agency.id) ? refuse(422, '对方已是机构成员') : found
}

answer(user.mechanism, (ask) => {
  const me = ask.user()
  const agency = needAgency(ask, ask.text('mechanism'))
  const role = needRole(ask.text('role'))
  if (!mayInvite(me, agency, role)) refuse(403, '没有邀请该成员的权限')
  if (!isOpen(agency)) refuse(422, `机构${isUnpaid(agency) ? '支付费用' : '通过审核'}后才能邀请成员`)
  const to = ask.text('phone') ? findInvitee(agency, ask.text('phone'), me) : undefined
  // A new invitation replaces the agency's earlier invitation to the same user, which may name another role.
  for (const [code, one] of invitations) if (to && one.to === to && one.agency === agency) invitations.delete(code)
  const invite = randomBytes(12).toString('base64url')
  const invitation = { agency, role, by: me, to, made: Date.now() }
  invitations.set(invite, invitation)
  if (to) notify('agencyInvitation', invitation, to.id, invite)
  return ok({ invite })
})

function needInvitation(code: string, me?: User): Invitation {
  const invitation = invitations.get(code)
  const holds =
    invitation &&
    !invitation.accepted &&
    invitation.made > Date.now() - 3 * DAY &&
    !(me && hasLeftSince(me, `agency ${invitation.agency.id}`, invitation.made)) &&
    !apart(me, invitation.by) &&
    isOpen(invitation.agency) &&
    mayInvite(invitation.by, invitation.agency, invitation.role)
  return holds ? invitation : refuse(422, '邀请已过期')
}
function hasJoined(code: string, me?: User): boolean {
  const invitation = invitations.get(code)
  return !!me && invitation?.accepted === me && !!memberOf(me, invitation.agency.id)
}

/** Describes the invitation from the server's own records. It ignores the `params` that the inviter's app sends to
 *  `user.mechanism`: a manipulated app could name another agency there. */
answer(mechanism.mechanismInviteInfo, (ask) => {
  if (hasJoined(ask.text('invite'), ask.me)) refuse(422, '你已加入该机构')
  const { agency, role, by } = needInvitation(ask.text('invite'), ask.me)
  const params = { name: roleNames[role], organization_name: agency.mechanism_name, nickname: by.nickname, id: by.id }
  const record: InvitationRecord = { type: 'organization_add', path: AGENCY_LIST, params }
  return ok({ invite: JSON.stringify(record) })
})

answer(mechanism.mechanisminvite, (ask) => {
  const me = ask.user()
  // Idempotent: a retry after a lost answer succeeds.
  if (hasJoined(ask.text('uuid'), me)) return done
  const invitation = needInvitation(ask.text('uuid'), me)
  const { agency, role, to = me } = invitation
  if (to !== me) refuse(403, '该邀请不是发给你的')
  if (!me.card_name) refuse(403, '请先完成实名认证')
  if (memberOf(me, agency.id)) refuse(422, '你已是该机构的成员')
  invitation.accepted = me
  joinAgency(me, agency, role)
  notify('agencyEntry', invitation, me)
  return done
})
