/** The session record: storage holds the truth, the store a copy for showing. */
import type { LoginToken, Session, UserInfo } from '@/model/user'
import { storage } from '@/platform/storage'
import { useStore } from '.'

/** Absent for a guest, also when storage can't be read. */
export function storedSession(): Session | undefined {
  try {
    return storage.get<Session>('user') || undefined
  } catch {
    return undefined
  }
}

export const isSameUser = (a: Session, b: Session): boolean => a.userinfo?.id === b.userinfo?.id

/** Changes the stored session. Nothing happens when it has ended, or become another user's, since `before` was read. */
export function changeSession(change: Partial<Session>, before?: Session): Session | undefined {
  const session = storedSession()
  if (!session || (before && !isSameUser(session, before))) return undefined
  const changed = { ...session, ...change }
  storage.set('user', changed)
  return changed
}

/** What every login does with its answer. */
export function startSession({ token, data }: { token: LoginToken; data: UserInfo }): void {
  if (!token?.token || !data) throw new Error('登录失败，请稍后再试')
  storage.set('currentUser', { uuid: data.id, name: data.nickname, avatar: data.avatar })
  const session: Session = { ...token, userinfo: data }
  storage.set('user', session)
  useStore().setUser(session)
}

export function endSession(): void {
  storage.remove('currentUser')
  storage.remove('user')
  // The next person on this phone must not see what this one looked for.
  storage.remove('__local_search_history')
  useStore().setUser({})
}
