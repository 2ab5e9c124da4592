import { isOwnId } from '@/composables/account/self'
import { withAccount } from '@/composables/customer/actions'
import type { Person } from '@/model/user'
import { ShowToast } from '@/platform/dialogs'

/** What a page says when the number is nobody's account, and when it is the user's own. */
export interface Refusals {
  unknown: string
  self: string
}

/** Finds the account behind a phone number and hands it to `open`, or says why there can be no chat. */
export function chatByPhone(phone: string | undefined, says: Refusals, open: (user: Partial<Person>) => unknown): void {
  if (!phone) return ShowToast('暂无可拨打电话')
  withAccount(phone, says.unknown, (user) => (isOwnId(user.id) ? ShowToast(says.self) : open(user)))
}
