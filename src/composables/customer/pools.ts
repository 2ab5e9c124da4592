/** The lists behind the customer pools. */
import { clientList } from '@/api/broker'
import { actingAgency, isOwnId } from '@/composables/account/self'
import { mapPage } from '@/composables/mapPage'
import { usePool, type PoolFilters, type PoolOptions, type PoolRequest } from '@/composables/pool'
import type { Id, ListAnswer } from '@/model/answer'
import { customerStatus, type Customer, type CustomerCooperation } from '@/model/customer'

export interface CustomerQuery extends Partial<PoolFilters> {
  page: number
}

/** Without an agency the list is empty. */
export const forAgency = <T>(load: (agency: Id) => Promise<ListAnswer<T>>): Promise<ListAnswer<T>> => {
  const agency = actingAgency()
  return agency ? load(agency.mechanism_id) : Promise.resolve({ data: [] })
}

const queryOf = ({ page, limit, tab, search, name, filters }: PoolRequest): CustomerQuery => ({
  page,
  limit,
  room_type: tab || null,
  search: search || name || null,
  ...filters,
})

export const useAgencyPool = <T>(
  load: (query: CustomerQuery, agency: Id) => Promise<ListAnswer<T>>,
  options: PoolOptions<T>,
) => usePool<T>((request) => forAgency((agency) => load(queryOf(request), agency)), { ...options, dropsName: true })

/** With the filter "合作" the server sends cooperations, and the list shows their customers. `key` makes sure that a
 *  customer with several cooperations shows only once. */
export const useCustomerPool = (fixed: { user?: Id; status?: typeof customerStatus.inPool } = {}) =>
  useAgencyPool<Customer>(
    async (query, id) =>
      mapPage(await clientList({ id, params: { ...query, ...fixed } }), (row) =>
        'cooperate_uuid' in row ? (row as unknown as CustomerCooperation).cooperate_user : row,
      ),
    { key: ({ id }) => id, wanted: ({ user }) => !fixed.user || isOwnId(user?.id) },
  )

export const useCooperationPool = () =>
  useAgencyPool<CustomerCooperation>(
    async (query, id) =>
      mapPage(
        await clientList({ id, params: { ...query, cooperate: 1 } }),
        (row) => row as unknown as CustomerCooperation,
      ),
    { key: ({ id }) => id },
  )
