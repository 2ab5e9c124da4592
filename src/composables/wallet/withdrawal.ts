import { ref } from 'vue'
import { QUIET } from '@/api/client'
import { getWithdrawInfo, incomeWithdraw, type WithdrawArg } from '@/api/payment'
import { useLoad } from '@/composables/load'
import { useAct } from '@/composables/action'
import { useKeptInput } from '@/composables/keptInput'
import type { Id } from '@/model/answer'
import type { InvoiceDelivery } from '@/model/money'
import { modal, toast } from '@/platform/dialogs'
import { onHide, onReturn, usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { tabIdentity } from '@/store/session'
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
  const { back, ops } = usePage()

  const key = `unansweredWithdrawal:${tabIdentity()}`
  /** A withdrawal that the server hasn't answered. It's stored, and the form shows it again after a reload and at the
   *  next visit, unless the server has carried it out. The variable is needed, too: another tab may delete the stored
   *  request, and this form would then offer the same amount for the next withdrawal. */
  let unanswered: WithdrawArg | undefined
  function keepUnanswered(request?: WithdrawArg) {
    unanswered = request
    storage.set(key, request)
  }

  /** What a person has typed. An agency can't change its amount. */
  const amount = ref('')
  useKeptInput('withdrawal', amount, { sent: () => amount.value === unanswered?.price })
  function beginNext() {
    keepUnanswered()
    amount.value = ''
  }

  async function load() {
    const { data } = await getWithdrawInfo()
    unanswered ??= storage.get<WithdrawArg>(key) || undefined
    if (!unanswered) return data
    const { wallet_uuid, price, flag: _, ...save_invoice } = unanswered
    if (wallet_uuid === data.money.wallet_uuid)
      return { ...data, money: { ...data.money, save_wallet_price: Number(price), save_invoice } }
    // The server gives each withdrawal a new number, so it has probably carried out the unanswered one.
    beginNext()
    const content = `上次的提现（${price}元）可能已申请成功，请先查看提现记录`
    void modal({ title: '温馨提示', content, showCancel: false })
    return data
  }
  const info = useLoad(load, { edited: true })
  ops.passwordEntered = () => info.data.value || info.reload()

  async function send(form: Parameters<SendWithdrawal>[0]) {
    const request = { ...form, wallet_uuid: info.data.value!.money.wallet_uuid }
    // The request is stored before it's sent, since the app may be closed before the answer.
    if (unanswered || form.flag === CONFIRM_WITHDRAWAL) keepUnanswered(request)
    try {
      await incomeWithdraw(request)
    } catch (failure) {
      const { final, text } = troubleOf(failure)
      if (final) await takeRefusal(request, text)
      throw failure
    }
    beginNext()
    await info.reload()
  }
  /** The server also refuses a withdrawal that it has already carried out: the user may have tapped again after a lost
   *  answer, and browsers repeat some requests by themselves. The next withdrawal then has a new number. In this case the
   *  page closes, since a further tap on it would withdraw money again. */
  async function takeRefusal({ wallet_uuid }: WithdrawArg, reason = '') {
    const next = await getWithdrawInfo(undefined, QUIET).catch(() => undefined)
    if (!next) return
    keepUnanswered()
    if (next.data.money.wallet_uuid === wallet_uuid) return void (info.data.value = next.data)
    await back()
    void toast({ title: reason, icon: 'none', duration: 3000 })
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

  return { info, amount, apply, changeBank }
}
