/** Keeps the stored session in step with the server. */
import { getAppUserInfo, getAuth } from '@/api/user'
import { changeSession, storedSession } from '@/store/session'
import { useStore } from '@/store'

/** Refreshes the stored user record; settles with the answer, or with nothing when that failed. */
export async function updateUserInfo() {
  const before = storedSession()
  try {
    const answer = await getAppUserInfo()
    if (!answer?.data) throw new Error('the answer holds no user')
    const userinfo = { ...answer.data, pop_up_reminder: answer.pop_up_reminder }
    const session = changeSession({ userinfo }, before)
    if (!session) return undefined
    useStore().setUser(session)
    return answer
  } catch (error) {
    console.debug('The user record was not refreshed.', (error as Error | undefined)?.message)
    return undefined
  }
}

/** Refreshes the agency identity and its credential; fails when there is nothing to refresh. */
export async function updateUserInfoPerson() {
  const before = storedSession()
  const mechanism = before?.userinfo?.mechanism
  if (!mechanism) throw new Error('no identity to refresh')
  if (Array.isArray(mechanism) && !mechanism.length) return undefined
  const answer = await getAuth()
  const session = changeSession({ token: answer.token.token, userinfo: answer.data }, before)
  if (session) useStore().setUser(session)
  return answer
}
