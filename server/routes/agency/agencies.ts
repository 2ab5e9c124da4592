/** Agencies: their record and closing down. */
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import { agencyStatus } from '../../../src/model/agency'
import type { Agency } from '../../../src/model/user'
import { roleNames } from '../../../src/tables/roles'
import { answer, refuse, type Ask } from '../../answers'
import { checkCode } from '../../codes'
import { memberOf, membersOf, startClosing, stopClosing } from '../../data/agencies'
import type { Member } from '../../data/agencyTypes'
import { agencyFor, membershipsOf, showColleague, showMember } from '../../data/agencyViews'
import { endAgency } from '../../data/endings'
import { notify } from '../../data/events'
import { DAY, stamp } from '../../data/seed'
import { oneOf } from '../../fields'
import { done, ok } from '../../lists'
import { demandPaidOut, headedAgency, needAgency } from './access'

function withoutNumbers(member: Member) {
  const shown = showMember(member, undefined)
  return { ...shown, LXDH: '', user: { ...shown.user, phone: undefined } }
}

/** Only members see each other's phone numbers. */
answer(user.mechanisminfo, (ask) => {
  const agency = needAgency(ask, ask.text('mechanism'))
  const inside = !!memberOf(ask.me, agency.id)
  return {
    ...ok(agencyFor(agency, ask.me)),
    all_user: membersOf(agency).map(inside ? showColleague(ask.me) : withoutNumbers),
    role: roleNames,
    hots: agency.hots ?? 0,
  }
})

answer(mechanism.myMechanism, (ask) => ok(membershipsOf(ask.user()).map((one) => one.mechanism)))

// Closing down

answer(mechanism.mechanismLogoff, (ask) => {
  const agency = headedAgency(ask, ask.text('uuid'))
  demandPaidOut(agency)
  if (agency.status === agencyStatus.closing) refuse(422, '该机构已申请注销，请在机构管理中确认或取消')
  checkCode(ask, agency.operator_phone ?? '', 'MECHANISM_LOGOFF', ask.text('code'))
  startClosing(agency, stamp(Date.now() + 7 * DAY))
  return done
})

function closing(ask: Ask, key: string) {
  const agency = headedAgency(ask, key)
  return agency.status === agencyStatus.closing ? agency : refuse(422, '该机构没有申请注销')
}
/** The agency may have received money since the request to close it, so its balance is checked again. */
function close(agency: Agency, by: { id: number }): void {
  demandPaidOut(agency)
  const others = membersOf(agency).filter(({ uid }) => uid !== by.id)
  endAgency(agency)
  for (const { uid } of others) notify('agencyRemoval', agency, uid)
}
answer(mechanism.mechanismLogoffSure, (ask) => {
  const agency = closing(ask, ask.text('uuid'))
  if (oneOf('confirm', 'cancle')(ask.text('type')) === 'confirm') close(agency, ask.user())
  else stopClosing(agency)
  return done
})
answer(user.deleteMechanism, (ask) => {
  close(closing(ask, ask.text('mechanism')), ask.user())
  return done
})
