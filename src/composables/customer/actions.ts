/** What agents do with a customer, from a card or from the detail page. */
import { claimClient, deleteClient, updateClientRecording } from '@/api/broker'
import { getPhoneUserInfo } from '@/api/lookup'
import { accepted, pending } from '@/composables/pending'
import type { Id } from '@/model/answer'
import type { Person } from '@/model/user'
import { modal, type ModalOptions } from '@/platform/dialogs'
import { ShowToast } from '@/utils/common'

/** Asks first, then sends once. True when the server has accepted it. */
export async function confirmed(question: ModalOptions, send: () => Promise<unknown>, success?: string) {
  const done = await pending(`confirm ${question.content}`, async () => {
    if ((await modal(question)).confirm) return accepted(send)
    ShowToast('已取消')
    return false
  })
  if (done && success) ShowToast(success)
  return done === true
}

export const deleteCustomer = (id: Id) =>
  confirmed({ title: '删除', content: '是否确认删除该客户?' }, () => deleteClient({ id }), '删除成功')

export const claimCustomer = (id: Id, question: ModalOptions) =>
  confirmed(question, () => claimClient({ id }), '认领成功')

export const NOT_YOURS = '该客源还不属于你'

/** Goes on with the customer's account in the app; says `missing` when the number has none. */
export function withAccount(phone: string | undefined, missing: string, go: (user: Partial<Person>) => unknown): void {
  // The server tells the number only to those who work with the customer.
  if (!phone) return ShowToast(NOT_YOURS)
  void pending('customer account', () =>
    accepted(async () => {
      const { data } = await getPhoneUserInfo({ phone })
      if (data) await go(data)
      else ShowToast(missing)
    }),
  )
}

const logCodes = { followed: 1, opened: 3, edited: 4, created: 5 } as const

/** The action log never holds anything up. */
export const logAction = (action: keyof typeof logCodes, id: Id): void =>
  void updateClientRecording({ manage_type: logCodes[action], machanism_client_id: id }).catch(() => {})
