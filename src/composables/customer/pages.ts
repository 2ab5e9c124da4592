import { viewMode } from '@/composables/listing/links'
import type { Id } from '@/model/answer'
import type { InviteType } from '@/model/chatCards'
import { openPages, push, usePage } from '@/platform/pages'

/** `type` of a customer's page. It decides what the page shows. */
export const detailType = { all: 0, own: 1, cooperation: 2, public: 3 } as const

export const openCustomer = (id: Id, type?: number) =>
  push({ path: '/pages/mi/Customer/customerDetails', query: type === undefined ? { id } : { id, type } })

/** Without an id: a new customer. */
export const openCustomerForm = (id?: Id) => push({ path: '/pages/mi/Customer/enterClient', query: id ? { id } : {} })

export const openFollowUp = (id: Id) => push({ path: '/pages/mi/Customer/compent/further', query: { id } })

export const openMatching = (query: { id: Id; type: InviteType; title?: string; user?: Id }) =>
  push({ path: '/pages/house/listing/mateList/mateList', query })

export const viewListing = (uuid?: string) =>
  push({ path: '/pages/house/listing/mainInfo', query: { uuid, type: viewMode.readOnly } })

export function useReturnToPool(): (delay?: number) => void {
  const page = usePage()
  const below = openPages()[openPages().indexOf(page) - 1]
  return (delay) => {
    below?.ops.handleChange?.()
    setTimeout(page.back, delay)
  }
}
