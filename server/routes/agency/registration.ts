/** Registering an agency, changing its registration, and the review that follows the fee. */
import { mechanismInfoEdit, mechanismRegister } from '../../../src/api/mechanism'
import { agencyStatus } from '../../../src/model/agency'
import {
  BAD_CREDIT_CODE,
  isCreditCode,
  missingTexts,
  registrationFields,
  requiredFields,
} from '../../../src/model/registration'
import { agencyRole, type Agency } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { answer, refuse, type Ask } from '../../answers'
import { checkCode } from '../../codes'
import { addAgency, agencies, agencyOf, isHead, isOpen, isUnpaid, joinAgency, setOpen } from '../../data/agencies'
import { notify } from '../../data/events'
import type { User } from '../../data/people'
import { whenPaid } from '../../data/payments'
import { each, list, looksAlike, nameText, number, text } from '../../fields'
import { done, ok } from '../../lists'
import { headedAgency } from './access'
import { endInvitations } from './invitations'

type Form = Partial<Agency>

const trimmed = (value: unknown) => text(value).trim()
const named = (value: unknown) => nameText(value).trim()
const formOf = (ask: Ask): Form =>
  ask.fields({
    ...each(trimmed, ...registrationFields),
    ...each(named, 'mechanism_name', 'PPMC'),
    lng: number,
    lat: number,
  })

/** The older page `pages/mi/registration/info` can register an agency with only its kind and name. The user must add
 *  the missing data before the fee can be paid. */
function shortForm(ask: Ask, form: Form): Form {
  for (const name of ['mechanism_type', 'mechanism_name'] as const) if (!form[name]) refuse(422, missingTexts[name])
  const { contact_information, business = [] } = ask.fields({ contact_information: trimmed, business: list(trimmed) })
  const operator_phone = form.operator_phone || ask.user().phone
  return {
    ...form,
    operator_phone,
    PPMC: form.mechanism_name,
    phone: contact_information,
    main_business: business.join('、'),
  }
}

function complete(form: Form): Form {
  for (const name of requiredFields) {
    if (!form[name]) refuse(422, missingTexts[name])
    if (name === 'ZZJGDM' && !isCreditCode(form[name])) refuse(422, BAD_CREDIT_CODE)
  }
  return form
}

/** The user's unpaid registration with this name or credit code. If the user sends the form again, the server updates
 *  this registration instead of creating a second agency. */
const unpaidOf = (me: User, { mechanism_name, ZZJGDM }: Form) =>
  agencies.find(
    (one) =>
      (one.mechanism_name === mechanism_name || (!!ZZJGDM && one.ZZJGDM === ZZJGDM)) &&
      isHead(me, one.id) &&
      isUnpaid(one),
  )

/** Refuses a name or credit code that another agency has. Refuses an account name (`PPMC`) that another agency has, if
 *  the user is neither administrator nor manager there. Closed agencies don't count. */
function demandFree(me: User, { mechanism_name, PPMC, ZZJGDM }: Form, own?: Agency) {
  const others = agencies.filter((one) => one !== own && one.status !== agencyStatus.closed)
  if (others.some((one) => looksAlike(one.mechanism_name, mechanism_name))) refuse(422, '该机构已注册')
  if (ZZJGDM && others.some((one) => one.ZZJGDM === ZZJGDM)) refuse(422, '该组织机构代码已注册')
  const isTheirs = (one: Agency) => [one.PPMC, one.mechanism_name].some((name) => looksAlike(name, PPMC))
  if (others.some((one) => isTheirs(one) && !isHead(me, one.id))) refuse(422, '该机构账号名称已被使用')
}

/** Must be the last check, since it uses up the code. */
const demandCode = (ask: Ask, { operator_phone = '' }: Form) =>
  checkCode(ask, operator_phone, 'MECHANISM_REGISTER', ask.text('code') || refuse(422, '请输入验证码'))

answer(mechanismRegister, (ask) => {
  const me = ask.user()
  if (!me.certified) refuse(428, '实名认证才可创建机构')
  const sent = formOf(ask)
  const isShort = sent.ZZJGDM === undefined
  const form = isShort ? shortForm(ask, sent) : complete(sent)
  if (form.operator_phone !== me.phone) refuse(422, '运营负责人手机号码须为本账号绑定的号码')
  const unpaid = unpaidOf(me, form)
  demandFree(me, form, unpaid)
  if (!isShort) demandCode(ask, form)
  if (unpaid) return ok(Object.assign(unpaid, form).id)
  const agency = addAgency(form, me)
  joinAgency(me, agency, agencyRole.manager, roleNames[agencyRole.manager])
  return ok(agency.id)
})

const REVIEW_TIME = 5000
const reviews = new Map<Agency, ReturnType<typeof setTimeout>>()

/** Changes of these fields need a new certification. */
const weighty = ['mechanism_name', 'PPMC', 'business_license', 'ZZJGDM', 'lp_name'] as const

answer(mechanismInfoEdit, (ask) => {
  const agency = headedAgency(ask, ask.text('uuid'))
  const { mechanism_type, category } = agency
  const settled = agency.reviewed && { mechanism_type, category }
  const form = complete({ ...agency, ...formOf(ask), ...settled })
  demandFree(ask.user(), form, agency)
  demandCode(ask, form)
  const again = weighty.some((name) => form[name] !== agency[name])
  Object.assign(agency, form)
  if (again) {
    clearTimeout(reviews.get(agency))
    Object.assign(agency, { is_pay: 0, expired_time: undefined })
    setOpen(agency, false)
    endInvitations(agency)
  }
  // In this answer `is_pay` means that the fee is due. In the agency's record it means that the fee is paid.
  return { ...done, is_pay: !agency.is_pay }
})

function pass(agency: Agency, payer: number) {
  if (agency.status === agencyStatus.closed) return
  agency.reviewed = true
  setOpen(agency, true)
  notify('agencyOpening', agency, payer)
}

// Simulates the review. If the agency is open already, the payment has only renewed its term.
whenPaid(['AGENCY_AUTH'], ({ about, by }) => {
  const agency = agencyOf(about)
  if (!agency || isOpen(agency)) return
  clearTimeout(reviews.get(agency))
  reviews.set(agency, setTimeout(pass, REVIEW_TIME, agency, by))
})
