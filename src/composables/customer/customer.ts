import { clientID } from '@/api/user'
import type { Id } from '@/model/answer'
import type { CustomerDetail } from '@/model/customer'

export const NO_CUSTOMER = '客户不存在或已删除'

/** Undefined if the customer has been deleted. */
export async function readCustomer(client: Id) {
  const { data, last_time, manage_user } = await clientID({ client })
  return data?.id ? { customer: { ...data, last_time } as CustomerDetail, maintainer: manage_user } : undefined
}
