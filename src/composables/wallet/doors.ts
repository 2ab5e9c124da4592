/** The ways to a withdrawal and to the bank card, which not everybody may take. */
import { userIdentCheck } from '@/api/user'
import { actingAgency } from '@/composables/account/self'
import { accepted, pending } from '@/composables/pending'
import type { AgencyIdentity } from '@/model/user'
import { currentPage, push, type Target } from '@/platform/pages'
import { isHeadRole } from '@/tables/roles'
import { failureText } from '@/utils/answers'
import { ShowToast } from '@/utils/common'
import { pause } from '@/utils/pause'

const keepsMoney = ({ role }: AgencyIdentity) => isHeadRole(role)

/** Leaves time to read a message; whoever has gone elsewhere meanwhile is left there. */
async function openAfter(ms: number, target: Target): Promise<void> {
  const page = currentPage()
  await pause(ms)
  if (currentPage() === page) await push(target)
}

const withRealName = (target: Target) =>
  pending('real name', () =>
    accepted(() =>
      userIdentCheck().then(
        () => push(target),
        (failure) => {
          if (failureText(failure) !== '未查询到实名信息') throw failure
          return openAfter(1000, '/pages/mi/authentication/list')
        },
      ),
    ),
  )

export function openWithdrawal() {
  const page = '/pages/mi/homePage/wallet/withdraw/index'
  const agency = actingAgency()
  if (!agency) return withRealName(page)
  return keepsMoney(agency) ? push(page) : ShowToast('权限不足')
}

/** An agency's account is changed with its other data. */
export function openBank() {
  const agency = actingAgency()
  if (!agency || !keepsMoney(agency)) return withRealName('/pages/mi/homePage/wallet/withdraw/bankInfo')
  ShowToast('如需修改信息，请前往机构信息处修改')
  return openAfter(2000, {
    path: '/pages/mi/certification/publish/institutionInfo',
    query: { id: agency.mechanism_uuid },
  })
}
