import { getWithdrawInfo, incomeWithdraw } from '@/api/payment'
import { useLoad } from '@/composables/load'
import { useAct } from '@/composables/action'
import type { Id } from '@/model/answer'
import type { InvoiceDelivery } from '@/model/money'
import { onHide, onReturn, usePage } from '@/platform/pages'
import { troubleOf } from '@/utils/answers'
import { openBank } from './pages'

export const SAVE_WITHDRAWAL = 1
export const CONFIRM_WITHDRAWAL = 2

export type SendWithdrawal = (
  form: InvoiceDelivery & { price: Id; flag: typeof SAVE_WITHDRAWAL | typeof CONFIRM_WITHDRAWAL },
) => Promise<boolean | undefined>

/** Loads the balance and the bank account for a withdrawal, and sends the application. */
export function useWithdrawal() {
  const act = useAct()
  const info = useLoad(async () => (await getWithdrawInfo()).data)
  usePage().ops.passwordEntered = () => info.data.value || info.reload()

  async function send(form: Parameters<SendWithdrawal>[0]) {
    try {
      await incomeWithdraw({ ...form, wallet_uuid: info.data.value!.money.wallet_uuid })
    } catch (failure) {
      // After a lost answer the money may already be withdrawn. A retry must then send the same `wallet_uuid`, or it
      // would withdraw the money twice. So this line, which may load a new one, runs only if the server has refused the
      // request.
      if (troubleOf(failure).final) void info.reload()
      throw failure
    }
    await info.reload()
  }
  const apply: SendWithdrawal = (form) =>
    act(() => send(form), {
      busy: '提交中',
      done: form.flag === SAVE_WITHDRAWAL ? '保存成功' : '提现申请成功，等待财务审核',
    })

  // Only a return from the page that `openBank` opens reloads the data. Loading may open the page for the pay password:
  // if the user closes that page, a reload would open it again.
  let atBank = false
  onHide(() => void (atBank = false))
  onReturn(() => atBank && info.reload())
  async function changeBank() {
    await openBank()
    atBank = true
  }

  return { info, apply, changeBank }
}
