import { isOwnId } from '@/composables/account/self'
import { withAccount } from '@/composables/customer/actions'
import type { Person } from '@/model/user'
import { ShowToast } from '@/platform/dialogs'

/** The messages for a number without an account, and for the user's own number. */
export interface Refusals {
  unknown: string
  self: string
}

/** Finds the account of a phone number and passes it to `open`, or says why there can be no chat. */
export function chatByPhone(phone: string | undefined, says: Refusals, open: (user: Partial<Person>) => unknown): void {
  if (!phone) return ShowToast('暂无可拨打电话')
  withAccount(phone, says.unknown, (user) => (isOwnId(user.id) ? ShowToast(says.self) : open(user)))
}
