/** Who may do what in an agency. */
import { agencyStatus } from '../../../src/model/agency'
import type { Agency, MemberRole } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { refuse, type Ask } from '../../answers'
import { agencies, agencyOf, isHead } from '../../data/agencies'
import { mayRead } from '../../data/agencyRights'

export function needAgency({ me }: Pick<Ask, 'me'>, key: unknown): Agency {
  const agency = agencyOf(key)
  return agency && mayRead(agency, me) ? agency : refuse(404, '未查询到该机构')
}

/** The agency, for its heads alone. */
export function headed(ask: Ask, key: unknown): Agency {
  const me = ask.user()
  const agency = needAgency(ask, key)
  return isHead(me, agency.id) ? agency : refuse(403, '只有机构管理员和运营负责人可以操作')
}

export const needRole = (role: string): MemberRole =>
  Object.hasOwn(roleNames, role) ? (role as MemberRole) : refuse(422, '请选择成员角色')

/** The code that closes an agency goes to its operator, at the wish of one of its heads. */
export function demandOperator(user: { id: number }, phone: string): void {
  if (!agencies.some(({ id, operator_phone }) => operator_phone === phone && isHead(user, id)))
    refuse(403, '只有机构管理员和运营负责人可以注销机构')
}

export function demandCertifiable(by: number, key: string): void {
  const agency = agencyOf(key) ?? refuse(404, '未查询到该机构')
  if (agency.status === agencyStatus.closed) refuse(422, '机构已注销，无法操作')
  if (!isHead({ id: by }, agency.id)) refuse(403, '只有机构管理员和运营负责人可以购买机构认证')
}
