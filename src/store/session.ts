/** The session record: storage holds the truth, the store a copy for showing. */
import type { LoginToken, Session, UserInfo } from '@/model/user'
import { bus } from '@/platform/bus'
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

/** Who the user is on the IM cloud. */
export interface ImIdentity {
  uuid: string | number
  name: string
  avatar: string
}
export const identityOf = ({ id, nickname, avatar }: UserInfo): ImIdentity => ({ uuid: id, name: nickname, avatar })
export const storedIdentity = (): ImIdentity | undefined => storage.get<ImIdentity>('currentUser') || undefined

/** The cloud's connection ends with the identity that it was made for. */
export function setIdentity(identity?: ImIdentity): void {
  storage.set('currentUser', identity)
  bus.emit('identityChange')
}

/** What every login does with its answer. */
export function startSession({ token, data }: { token: LoginToken; data: UserInfo }): void {
  if (!token?.token || !data) throw new Error('登录失败，请稍后再试')
  setIdentity(identityOf(data))
  const session: Session = { ...token, userinfo: data }
  storage.set('user', session)
  useStore().setUser(session)
  bus.emit('sessionChange')
}

/** Forgets the credential, and closes what was opened with it. */
export function dropSession(): void {
  storage.remove('user')
  setIdentity()
  bus.emit('sessionChange')
}

/** How the storage keys of unsent chat messages begin. */
export const UNSENT = 'unsent:'

/** The same for what was typed in forms; that lies in the tab's own storage. */
export const KEPT_INPUT = 'quorvi:input:'

function forgetKeptInput(): void {
  try {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith(KEPT_INPUT)) sessionStorage.removeItem(key)
  } catch {
    // A browser that refuses its storage has kept nothing.
  }
}

export function endSession(): void {
  forgetKeptInput()
  const unsent = storage.keys().filter((key) => key.startsWith(UNSENT))
  for (const key of unsent) storage.remove(key)
  if (unsent.length) import('./unsentFiles').then(({ unsentFiles }) => unsentFiles.clear()).catch(() => {})
  dropSession()
  // The next person on this phone must not see what this one looked for.
  storage.remove('__local_search_history')
  useStore().setUser({})
}
