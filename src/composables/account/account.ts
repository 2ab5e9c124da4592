/** Keeps the stored session in step with the server. */
import { getAppUserInfo, getAuth } from '@/api/ownRecord'
import type { UserInfo } from '@/model/user'
import { settings } from '@/settings'
import { changeSession, storedSession } from '@/store/session'
import { useStore } from '@/store'
import { isVerified } from './self'

/** Counts the changes by `switchCredential` and `changeUserInfo`. If the count grows while the app requests the user's
 *  record, the answer is outdated, and the app ignores it. */
let ownChanges = 0

/** Switches the session to another identity of the user. `asked` resolves to the token for that identity. Returns false
 *  if the session has ended by then. */
export async function switchCredential(asked: Promise<string>): Promise<boolean> {
  const before = storedSession()
  const session = changeSession({ token: await asked }, before)
  if (!session) return false
  ownChanges++
  useStore().setUser(session)
  return true
}

export async function changeUserInfo(changes: Partial<UserInfo>, send: () => Promise<unknown>): Promise<void> {
  const before = storedSession()
  await send()
  const userinfo = storedSession()?.userinfo
  const session = userinfo && changeSession({ userinfo: { ...userinfo, ...changes } }, before)
  if (!session) return
  ownChanges++
  useStore().setUser(session)
}

export async function updateUserInfo({ quiet = true } = {}) {
  const before = storedSession()
  const asked = ownChanges
  try {
    const answer = await getAppUserInfo(undefined, { quiet })
    if (!answer?.data) throw new Error('the answer holds no user')
    const userinfo = { ...answer.data, pop_up_reminder: answer.pop_up_reminder }
    if (ownChanges !== asked) return undefined
    const session = changeSession({ userinfo }, before)
    if (!session) return undefined
    useStore().setUser(session)
    return answer
  } catch (error) {
    console.debug('The user record was not refreshed.', (error as Error | undefined)?.message)
    return undefined
  }
}

/** Returns whether the user has passed the real-name check. If the stored record says no, it is refreshed first: the
 *  user may have passed the check on another phone. */
export async function checkVerified(): Promise<boolean> {
  if (!isVerified()) await updateUserInfo()
  return isVerified()
}

/** Gets a new token and user record for a user who acts for an agency. If the back end doesn't support extensions, this
 *  does nothing, because `getAuth` would then switch the user back to the private account. */
export async function updateUserInfoPerson() {
  const before = storedSession()
  const mechanism = before?.userinfo?.mechanism
  if (!mechanism) throw new Error('no identity to refresh')
  if (!settings.extensions || (Array.isArray(mechanism) && !mechanism.length)) return undefined
  const asked = ownChanges
  const answer = await getAuth()
  if (ownChanges !== asked) return undefined
  const session = changeSession({ token: answer.token.token, userinfo: answer.data }, before)
  if (session) useStore().setUser(session)
  return answer
}
