import { demandFacts } from '@/components/customer/summary'
import { factIfGiven } from '@/components/detail/facts'
import { isOwnId } from '@/composables/account/self'
import type { Customer } from '@/model/customer'

/** The facts about a customer in a list to choose from. */
export function candidateFacts(customer: Partial<Customer>, units: { units?: boolean; rentUnit?: boolean }) {
  const { from, user } = customer
  return [
    ...demandFacts(customer, { ...units, keepEmpty: true }),
    factIfGiven('委托来源:', from),
    !isOwnId(user?.id) && factIfGiven('客源维护人:', user?.nickname),
  ]
}
