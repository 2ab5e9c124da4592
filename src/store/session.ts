/** The session record: storage holds the truth, the store a copy for showing. */
import type { Session, UserInfo } from '@/model/user'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { storage, withTabStorage } from '@/platform/storage'
import { useStore } from '.'

/** Nothing also when storage can't be read. */
function read<T>(key: string): T | undefined {
  try {
    return storage.get<T>(key) || undefined
  } catch {
    return undefined
  }
}

/** Absent for a guest. */
export const storedSession = () => read<Session>('user')

export const isSameUser = (a: Session, b: Session): boolean => a.userinfo?.id === b.userinfo?.id

/** The user, and the membership if the session acts for an agency; empty for a guest. */
const identityIn = (session?: Session) =>
  [session?.userinfo?.id, session?.userinfo?.mechanism?.uuid].filter(Boolean).join('/')

/** Whom this tab's pages were opened for. Every call names it, and the server refuses it once the session works for
 *  somebody else: the tabs share the session, and another one may have changed it. */
let opened = identityIn(storedSession())
export const openedFor = (): string => opened
export const openedForUser = (): string => opened.split('/')[0]!

const REASON = 'quorvi:reason'

/** Closes what this tab has open for somebody for whom the session no longer works. Pages, connections and calls under
 *  way all end with a new start of the app, which tells the reason. */
function startAnew(session?: Session): void {
  const isSamePerson = session && openedForUser() === String(session.userinfo.id)
  // What a person typed for one of their agencies waits for their return to it. Whom they searched for there doesn't: they
  // may have been removed.
  if (isSamePerson) useStore().forgetSearches()
  else {
    // A guest's pages are anybody's.
    if (opened) forgetTab()
    useStore().setUser({})
  }
  const change = isSamePerson
    ? '当前身份已切换'
    : session
      ? `已登录账号“${session.userinfo.nickname}”`
      : '账号已退出登录'
  if (opened) withTabStorage((kept) => kept.setItem(REASON, `${change}，之前打开的页面已关闭。`))
  app.restart({ keepAddress: !opened })
}

/** After a reload: whoever logs in again goes on with the pages that he had open when his session lapsed. */
export function takeUp(owner: string): boolean {
  lapsed = storage.has('user') && !storedSession()
  if (lapsed) opened = owner
  return owner === opened
}

/** For connections, which don't name whom they were opened for: nothing once the session works for somebody else. */
export function connectingSession(): Session | undefined {
  const session = storedSession()
  if (!session || !opened || identityIn(session) === opened) return session
  // No word of the change has come: the phone had frozen this tab.
  startAnew(session)
  return undefined
}

/** Why the app has started anew. It stays until somebody has read it: a tab behind others may start anew twice. */
export const restartReason = () => withTabStorage((kept) => kept.getItem(REASON))
export const forgetReason = () => withTabStorage((kept) => kept.removeItem(REASON))

/** Time has ended this tab's session. Whoever logs in again, here or in another tab, goes on. */
let lapsed = false

/** Hears what other tabs do to the session, and who signs in to the IM cloud there. */
export function followSession(): void {
  storage.onForeignChange('user', () => {
    const session = storedSession()
    if (!session && storage.has('user')) {
      lapsed = true
      if (opened && !document.hidden) bus.emit('sessionLapsed')
    } else if (identityIn(session) !== opened) startAnew(session)
    else if (lapsed) {
      lapsed = false
      bus.emit('sessionChange')
    }
  })
  storage.onForeignChange('currentUser', () => {
    const now = storedIdentity()?.uuid
    if (opened && now && onCloud && now !== onCloud) startAnew(storedSession())
  })
}

let switching: Promise<unknown> | undefined
/** Runs a change of identity that this tab makes itself, and after which its pages go on. */
export async function switchingIdentity<T>(work: () => Promise<T>): Promise<T> {
  const run = work().finally(() => {
    // Another choice may have been made meanwhile.
    if (switching === run) switching = undefined
  })
  switching = run
  return run
}
/** Whether this tab itself has changed its identity since, or is just doing so: settles once that is done. */
export const switchedFrom = async (identity: string): Promise<boolean> => {
  await switching?.catch(() => {})
  return identity !== opened
}

/** Changes the stored session. Nothing happens when it has ended, or become another user's, since `before` was read:
 *  before the call whose answer the change is. */
export function changeSession(change: Partial<Session>, before: Session | undefined): Session | undefined {
  const session = storedSession()
  if (!session || !before || !isSameUser(session, before)) return undefined
  const changed = { ...session, ...change }
  storage.set('user', changed)
  const identity = identityIn(changed)
  if (switching) opened = identity
  else if (opened && identity !== opened) startAnew(changed)
  return changed
}

/** Who the user is on the IM cloud. */
export interface ImIdentity {
  uuid: string | number
  name: string
  avatar: string
}
export const identityOf = ({ id, nickname, avatar }: UserInfo): ImIdentity => ({ uuid: id, name: nickname, avatar })
export const storedIdentity = () => read<ImIdentity>('currentUser')

let onCloud = storedIdentity()?.uuid

/** The cloud's connection ends with the identity that it was made for. */
export function setIdentity(identity?: ImIdentity): void {
  onCloud = identity?.uuid
  storage.set('currentUser', identity)
  bus.emit('identityChange')
}

/** Binds this tab's pages to a session, or to a guest. False when they were opened in one that has lapsed, of somebody
 *  else: the app then starts anew. */
export function openFor(session?: Session): boolean {
  const identity = identityIn(session)
  if (session && opened && opened !== identity) {
    startAnew(session)
    return false
  }
  opened = identity
  lapsed = false
  return true
}

export function closeConnections(): void {
  setIdentity()
  bus.emit('sessionChange')
}

/** After a credential has lapsed. Other tabs tell it by the empty text from a logout. */
export function dropSession(): void {
  lapsed = true
  storage.set('user', '')
  closeConnections()
}

/** How the storage keys of what was typed in forms begin. It lies in the tab's own storage, or in the phone's. */
export const KEPT_INPUT = 'quorvi:input:'

/** What this tab keeps is about what its user did. */
export function forgetTab(): void {
  stay = {}
  withTabStorage((kept) => {
    for (const key of Object.keys(kept)) if (key !== REASON) kept.removeItem(key)
  })
}
let stay = {}
/** The same until that. A guest who logs in stays. */
export const tabStay = () => stay
