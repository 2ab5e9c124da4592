/** Keeps the stored session in step with the server. */
import { getAppUserInfo, getAuth } from '@/api/ownRecord'
import type { UserInfo } from '@/model/user'
import { settings } from '@/settings'
import { changeSession, storedSession } from '@/store/session'
import { useStore } from '@/store'
import { isVerified } from './self'

/** Counts what this phone has changed itself: a record that was asked for before a change is out of date. */
let ownChanges = 0

/** Continues the session with the credential of another identity; false when it has ended meanwhile. */
export async function switchCredential(asked: Promise<string>): Promise<boolean> {
  const before = storedSession()
  const session = changeSession({ token: await asked }, before)
  if (!session) return false
  ownChanges++
  useStore().setUser(session)
  return true
}

/** Sends a change of the user's record, and shows it once the server has accepted it, unless the session is another
 *  user's by then. */
export async function changeUserInfo(changes: Partial<UserInfo>, send: () => Promise<unknown>): Promise<void> {
  const before = storedSession()
  await send()
  const userinfo = storedSession()?.userinfo
  const session = userinfo && changeSession({ userinfo: { ...userinfo, ...changes } }, before)
  if (!session) return
  ownChanges++
  useStore().setUser(session)
}

/** Refreshes the stored user record; settles with the answer, or with nothing when that failed. Mostly it follows
 *  something that went well, so it keeps quiet; where it checks the session it says what is wrong. */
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

/** The real-name check may have been passed since the record came: a moment ago, or on another phone. */
export async function checkVerified(): Promise<boolean> {
  if (!isVerified()) await updateUserInfo()
  return isVerified()
}

/** Refreshes the agency identity and its credential; fails when there is nothing to refresh. Another back end would take
 *  the request for the wish to be a person again. */
export async function updateUserInfoPerson() {
  const before = storedSession()
  const mechanism = before?.userinfo?.mechanism
  if (!mechanism) throw new Error('no identity to refresh')
  if (!settings.extensions || (Array.isArray(mechanism) && !mechanism.length)) return undefined
  const asked = ownChanges
  const answer = await getAuth()
  // Another identity has been chosen since.
  if (ownChanges !== asked) return undefined
  const session = changeSession({ token: answer.token.token, userinfo: answer.data }, before)
  if (session) useStore().setUser(session)
  return answer
}
