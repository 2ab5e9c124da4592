/** The two operations of `user.ts` that the app calls when it starts. They have their own file, so that the first
 *  screen's script doesn't contain the rest of `user.ts`. */
import type { Answer } from '@/model/answer'
import type { LoginAnswer, UserInfo } from '@/model/user'
import type { Query } from './arguments'
import { endpoint, get } from './endpoint'

export const getAppUserInfo = get.params<Query, Answer<UserInfo> & { pop_up_reminder?: unknown }>('/user/info')
/** Renews the session. Call it only if `settings.extensions` is on, since only then does the app send `x-identity`.
 *  Without this header, the server switches a user who acts for an agency to the private account. */
export const getAuth = endpoint<void, LoginAnswer>('POST', '/user/auth/switch', {
  headers: { 'x-identity': 'current' },
})
