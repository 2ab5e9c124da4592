/** Who may do what in an agency. */
import { agencyStatus } from '../../../src/model/agency'
import { requiredFields } from '../../../src/model/registration'
import { listingStatus } from '../../../src/model/room'
import type { Agency, MemberRole } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { refuse, type Ask } from '../../answers'
import { agencies, agencyOf, isHead, membersOf } from '../../data/agencies'
import { mayRead, oversees } from '../../data/agencyRights'
import { notify } from '../../data/events'
import { setStatus } from '../../data/rooms'
import type { Row } from '../../data/roomTypes'
import { DAY, stamp } from '../../data/seed'
import { runningService } from '../../data/services'
import { moneyOf } from '../../data/wallets'
import { leastPayout } from '../../../src/tables/money'
import { fenOf } from '../../../src/utils/money'

export function needAgency({ me }: Pick<Ask, 'me'>, key: unknown): Agency {
  const agency = agencyOf(key)
  return agency && mayRead(agency, me) ? agency : refuse(404, '未查询到该机构')
}

export function headedAgency(ask: Ask, key: unknown): Agency {
  const me = ask.user()
  const agency = needAgency(ask, key)
  return isHead(me, agency.id) ? agency : refuse(403, '只有机构管理员和运营负责人可以操作')
}

export function askForReview(row: Row): void {
  for (const { uid } of membersOf({ id: row.agency }))
    if (uid !== row.keeper && oversees({ id: uid }, row.agency)) notify('listingRequest', row, uid)
}

export function reviewAgain(row: Row): void {
  setStatus(row, listingStatus.inReview)
  row.reason = undefined
  askForReview(row)
}

export const needRole = (role: string): MemberRole =>
  Object.hasOwn(roleNames, role) ? (role as MemberRole) : refuse(422, '请选择成员角色')

/** Whether the agency must withdraw its balance before it can close. A balance that is too small for a withdrawal is
 *  paid out when the agency closes. */
const mustWithdraw = ({ uuid }: Agency) => moneyOf(uuid).income >= fenOf(leastPayout.agency)
const WITHDRAW_FIRST = '机构账户还有余额，请先提现'
export const demandPaidOut = (agency: Agency) => void (mustWithdraw(agency) && refuse(422, WITHDRAW_FIRST))

/** Checks whether the user may request the SMS code for closing an agency. The request doesn't name the agency, only
 *  its operator's phone number. So the user must be the administrator or manager of an agency whose operator has this
 *  number. */
export function demandOperator(user: { id: number }, phone: string): void {
  const headed = agencies.filter(({ id, operator_phone }) => operator_phone === phone && isHead(user, id))
  if (!headed.length) refuse(403, '只有机构管理员和运营负责人可以注销机构')
  if (headed.every(mustWithdraw)) refuse(422, WITHDRAW_FIRST)
}

const HOUR = DAY / 24
/** Prevents a double payment when two colleagues have the payment popup open: after one has paid for a service, the
 *  other can't pay for it within the next hour. */
export function demandUnpaid(service: 'AGENCY_AUTH' | 'MECHANISM_PUBLISH', by: number, agency: Agency): void {
  const last = runningService(service, agency.id)?.orders[0]
  if (!last || last.pay_time <= stamp(Date.now() - HOUR)) return
  if (last.by !== by) refuse(422, '同事刚刚支付过，无需重复支付')
  // The same person may pay for `MECHANISM_PUBLISH` again at once, to extend it. Paying for a certification twice
  // within an hour is a mistake, since it lasts a year.
  if (service === 'AGENCY_AUTH') refuse(422, '已支付，无需重复支付')
}

export function demandCertifiable(by: number, key: string): void {
  const agency = agencyOf(key) ?? refuse(404, '未查询到该机构')
  if (agency.status === agencyStatus.closed) refuse(422, '机构已注销，无法操作')
  if (!isHead({ id: by }, agency.id)) refuse(403, '只有机构管理员和运营负责人可以购买机构认证')
  // The older form asks for less than a certification needs.
  if (!agency.reviewed && requiredFields.some((name) => !agency[name]))
    refuse(422, '请先点“创建机构”，以同一机构名称补全资料')
  if (agency.is_pay) demandUnpaid('AGENCY_AUTH', by, agency)
}
