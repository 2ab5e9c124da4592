/** Actions of agents on a customer, and two general helpers: `confirmAndSend` and `withAccount`. */
import { claimClient, deleteClient, updateClientRecording } from '@/api/broker'
import { getPhoneUserInfo } from '@/api/lookup'
import { actionsOf } from '@/composables/action'
import { latestTap } from '@/composables/latestTap'
import type { Id } from '@/model/answer'
import type { Person } from '@/model/user'
import { modal, type ModalOptions, ShowToast } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'

export async function confirmAndSend(
  question: ModalOptions,
  send: () => unknown,
  about: { of: unknown; done?: string },
): Promise<boolean | undefined> {
  const act = actionsOf(currentPage())
  if ((await modal(question)).confirm) return act(send, { busy: '', ...about })
  ShowToast('已取消')
  return undefined
}

export const deleteCustomer = (id: Id, reload?: () => void) =>
  confirmAndSend({ title: '删除', content: '是否确认删除该客户?' }, () => deleteClient({ id }).finally(reload), {
    of: id,
    done: '删除成功',
  })

export const claimCustomer = (id: Id, question: ModalOptions, reload?: () => void) =>
  confirmAndSend(question, () => claimClient({ id }).finally(reload), { of: id, done: '认领成功' })

export const NOT_YOURS = '该客源还不属于你'

/** Calls `go` with the account of a phone number. `missing` is the message for a number without an account. */
export function withAccount(phone: string | undefined, missing: string, go: (user: Partial<Person>) => unknown): void {
  // The number is missing if the user may not see it.
  if (!phone) return ShowToast(NOT_YOURS)
  const page = currentPage()
  const find = async () => {
    const stays = latestTap()
    const { data } = await getPhoneUserInfo({ phone })
    if (!stays()) return
    // Without an account, `data` is missing or an empty record.
    if (data?.id) await go(data)
    else ShowToast(missing)
  }
  void actionsOf(page)(find, { of: phone })
}

const logCodes = { followed: 1, opened: 3, edited: 4, created: 5 } as const

export const logAction = (action: keyof typeof logCodes, id: Id): void =>
  void updateClientRecording({ manage_type: logCodes[action], machanism_client_id: id }).catch(() => {})
