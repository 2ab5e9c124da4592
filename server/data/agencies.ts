/** Agencies and their members, from the registration to the closing. */
import type { Policy } from '../../src/api/broker'
import { agencyStatus } from '../../src/model/agency'
import type { Agency, MemberRole } from '../../src/model/user'
import { isHeadRole } from '../../src/tables/roles'
import { sampleAgencies, sampleMembers } from '../samples/agencies'
import { nextAgency, memberRow, type Member } from './agencyTypes'
import type { Someone, User } from './people'
import { find, same, stamp, uuidOf } from './seed'

export const agencies: Agency[] = [...sampleAgencies]
export const members: Member[] = [...sampleMembers]
/** The articles that members write for their agency, the latest first. */
export const policies: Policy[] = []

export const agencyOf = (key: unknown) => find(agencies, key)
export const membersOf = (agency: { id: number }) => members.filter(({ mechanism_id }) => mechanism_id === agency.id)

export const memberOf = (user: Someone, agency: unknown) =>
  members.find(({ uid, mechanism_id }) => uid === user?.id && same(mechanism_id, agencyOf(agency)?.id))

/** Whether a record belongs to the user. A record in an agency belongs to the user only while the user is a member
 *  there. */
export const isOwn = (user: Someone, by: number, agency: number) =>
  user?.id === by && (!agency || !!memberOf(user, agency))

/** Administrators and managers. */
export const isHead = (user: Someone, agency: number) => isHeadRole(memberOf(user, agency)?.role)

export function joinAgency(user: User, agency: Agency, role: MemberRole, position = ''): Member {
  const existing = memberOf(user, agency.id)
  if (existing) return existing
  const member = memberRow(agency.id, user, { role, ZW: position, join_time: stamp() })
  members.push(member)
  return member
}

export function addAgency(form: Partial<Agency>, founder: User): Agency {
  const id = nextAgency()
  const agency = {
    mechanism_name: '',
    mechanism_type: '',
    ...form,
    id,
    uuid: uuidOf('agency', id),
    status: agencyStatus.inReview,
    is_pay: 0,
    with_user: founder.id,
    created_at: stamp(),
  }
  agencies.push(agency as Agency)
  return agency as Agency
}

/** For each agency that is closing down, the status that it gets back if the closing is stopped. */
const statusBefore = new Map<Agency, Agency['status']>()

/** An agency that is closing down can still be open. */
export const isOpen = (agency: Agency): boolean => (statusBefore.get(agency) ?? agency.status) === agencyStatus.open

/** A registration whose first fee isn't paid yet. */
export const isUnpaid = ({ status, reviewed, is_pay }: Agency): boolean =>
  status === agencyStatus.inReview && !reviewed && !is_pay

export function startClosing(agency: Agency, until: string): void {
  statusBefore.set(agency, agency.status)
  Object.assign(agency, { status: agencyStatus.closing, logoff_time: until })
}

export function stopClosing(agency: Agency): void {
  Object.assign(agency, { status: statusBefore.get(agency), logoff_time: null })
  statusBefore.delete(agency)
}

export function markClosed(agency: Agency): void {
  statusBefore.delete(agency)
  Object.assign(agency, { status: agencyStatus.closed, logoff_time: null })
}

export function setOpen(agency: Agency, open: boolean): void {
  const status = open ? agencyStatus.open : agencyStatus.inReview
  if (statusBefore.has(agency)) statusBefore.set(agency, status)
  else if (agency.status !== agencyStatus.closed) agency.status = status
}
