import { clientWatchOperate, lookRecordList } from '@/api/room'
import { actionsOf } from '@/composables/action'
import { openForResult } from '@/composables/pickerPage'
import type { Id } from '@/model/answer'
import type { Viewing } from '@/model/customer'
import { currentPage } from '@/platform/pages'
import { confirmAndSend } from './actions'

let deletion: Promise<unknown> = Promise.resolve()

/** Reads a customer's viewings. If a viewing is being deleted, this waits for the server's answer: otherwise the list
 *  could show the deleted viewing again. */
export const readViewings = async (query: { client_id: Id; page: number; limit: number }) =>
  deletion.then(() => lookRecordList(query))

export function deleteViewing({ id }: Viewing): Promise<boolean | undefined> {
  const send = () => clientWatchOperate({ id, type: 'delete' })
  const sent = actionsOf(currentPage())(send, { of: `viewing ${id}`, busy: '', done: '删除成功' })
  deletion = sent
  return sent
}

export const askToDelete = (remove: () => Promise<unknown>) =>
  confirmAndSend({ title: '删除', content: '是否确认删除该带看内容?', confirmColor: 'var(--q-brand)' }, remove, {
    of: remove,
  })

/** Opens a viewing's page. If the user confirms the deletion there, that page closes and calls `remove`, which must
 *  delete the viewing on the server. */
export const openViewing = (viewing: Viewing, remove: (viewing: Viewing) => unknown) =>
  openForResult({ path: '/pages/mi/Customer/lookDetails', query: { id: viewing.id } }, remove)
