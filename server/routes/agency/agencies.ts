/** Agencies: their record, registration and closing down. */
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import { agencyStatus, type AgencyForm } from '../../../src/model/agency'
import type { Agency } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { answer, refuse, type Ask } from '../../answers'
import { checkCode } from '../../codes'
import {
  addAgency,
  agencies,
  closeAgency,
  joinAgency,
  memberOf,
  membershipsOf,
  membersOf,
  publicAgency,
  showColleague,
  showMember,
  startClosing,
  stopClosing,
  type Member,
} from '../../data/agencies'
import { DAY, stamp } from '../../data/seed'
import { each, oneOf, text } from '../../fields'
import { done, ok } from '../../lists'
import { headed, needAgency } from './access'

function withoutNumbers(member: Member) {
  const shown = showMember(member)
  return { ...shown, LXDH: '', user: { ...shown.user, phone: undefined } }
}

/** Only members see each other's numbers and papers, and those of the registration. */
answer(user.mechanisminfo, (ask) => {
  const agency = needAgency(ask.text('mechanism'))
  const inside = !!memberOf(ask.me, agency.id)
  return {
    ...ok(inside ? agency : publicAgency(agency.id)!),
    all_user: membersOf(agency).map(inside ? showColleague : withoutNumbers),
    role: roleNames,
    hots: agency.hots ?? 0,
  }
})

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
  const agency = addAgency(form, me)
  joinAgency(me, agency, 'G', '管理员')
  return ok(agency.id)
})

answer(mechanism.mechanismInfoEdit, (ask) => {
  const agency = headed(ask, ask.text('uuid'))
  const form = formOf(ask)
  if (ask.text('code')) checkCode(ask.text('operator_phone'), 'MECHANISM_REGISTER', ask.text('code'))
  const again = weighty.some((name) => form[name] !== undefined && form[name] !== agency[name])
  Object.assign(agency, form, again && { is_pay: 0 })
  return { ...done, is_pay: again }
})

answer(mechanism.myMechanism, (ask) => ok(membershipsOf(ask.user()).map((one) => one.mechanism)))

// Closing down

answer(mechanism.mechanismLogoff, (ask) => {
  const agency = headed(ask, ask.text('uuid'))
  if (agency.status === agencyStatus.closing) refuse(422, '该机构已申请注销，请在机构管理中确认或取消')
  checkCode(agency.operator_phone ?? '', 'MECHANISM_LOGOFF', ask.text('code'))
  startClosing(agency, stamp(Date.now() + 7 * DAY))
  return done
})
answer(mechanism.mechanismLogoffSure, (ask) => {
  const agency = headed(ask, ask.text('uuid'))
  if (agency.status !== agencyStatus.closing) refuse(422, '该机构没有申请注销')
  if (oneOf('confirm', 'cancle')(ask.text('type')) === 'confirm') closeAgency(agency)
  else stopClosing(agency)
  return done
})
answer(user.deleteMechanism, (ask) => {
  closeAgency(headed(ask, ask.text('mechanism')))
  return done
})
