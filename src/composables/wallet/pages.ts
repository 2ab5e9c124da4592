/** Opens the pages for withdrawals and the bank account. */
import { userIdentCheck } from '@/api/user'
import { actingAgency } from '@/composables/account/self'
import { actionsOf } from '@/composables/action'
import type { AgencyIdentity } from '@/model/user'
import { currentPage, push, type Target } from '@/platform/pages'
import { isHeadRole } from '@/tables/roles'
import { failureText } from '@/utils/answers'
import { ShowToast } from '@/platform/dialogs'
import { pause } from '@/utils/pause'

const keepsMoney = ({ role }: AgencyIdentity) => isHeadRole(role)

function withRealName(target: Target) {
  const page = currentPage()!
  const open = () =>
    userIdentCheck().then(
      () => page.push(target),
      async (failure) => {
        if (failureText(failure) !== '未查询到实名信息') throw failure
        await pause(1000) // leaves time to read the message
        await page.push('/pages/mi/authentication/list')
      },
    )
  return actionsOf(page)(open, { of: withRealName })
}

export function openWithdrawal() {
  const page = '/pages/mi/homePage/wallet/withdraw/index'
  const agency = actingAgency()
  if (!agency) return withRealName(page)
  return keepsMoney(agency) ? push(page) : ShowToast('权限不足')
}

/** Leads to the page where users change their own bank account. Administrators and managers who act for an agency get
 *  the page with the agency's data, which include its bank account. */
export function openBank() {
  const agency = actingAgency()
  if (!agency || !keepsMoney(agency)) return withRealName('/pages/mi/homePage/wallet/withdraw/bankInfo')
  ShowToast('如需修改信息，请前往机构信息处修改')
  const page = currentPage()!
  const path = '/pages/mi/certification/publish/institutionInfo'
  return pause(2000).then(() => page.push({ path, query: { id: agency.mechanism_uuid } }))
}
