/** The session record. The storage holds the original, the store a copy. */
import type { Session, UserInfo } from '@/model/user'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { openPages } from '@/platform/pages'
import { storage, withTabStorage } from '@/platform/storage'
import { useStore } from '.'

function read<T>(key: string): T | undefined {
  try {
    return storage.get<T>(key) || undefined
  } catch {
    return undefined
  }
}

export const storedSession = () => read<Session>('user')

export const isSameUser = (a: Session, b: Session): boolean => a.userinfo?.id === b.userinfo?.id

/** The user's id and, if the session acts for an agency, the uuid of the membership. */
const identityIn = (session?: Session) =>
  [session?.userinfo?.id, session?.userinfo?.mechanism?.uuid].filter(Boolean).join('/')

/** The identity that this tab's pages belong to. Another tab may have changed the session's identity since. */
let opened = identityIn(storedSession())
export const tabIdentity = (): string => opened
export const tabUserId = (): string => opened.split('/')[0]!

const REASON = 'quorvi:reason'

/** Restarts the app for another user or identity. */
function startAnew(session?: Session): void {
  const isSamePerson = session && tabUserId() === String(session.userinfo.id)
  // Deletes the search histories: they can name customers of an agency that the user may have left.
  if (isSamePerson) useStore().forgetSearches()
  else {
    // A guest's input stays for the user who logs in.
    if (opened) forgetTab()
    useStore().setUser({})
  }
  const change = isSamePerson
    ? '当前身份已切换'
    : session
      ? `已登录账号“${session.userinfo.nickname}”`
      : '账号已退出登录'
  const pages = openPages()
  // If only the home page and login pages are open, the user needs no message about closed pages. If `pages` is empty,
  // the app is just starting. Other pages may have been open before a reload, so the message is shown.
  const isAtHome = pages.length && pages.every(({ route }) => /^pages\/(login\/|home\/homePage\/index$)/.test(route))
  if (opened && !isAtHome) withTabStorage((kept) => kept.setItem(REASON, `${change}，之前打开的页面已关闭。`))
  app.restart({ keepAddress: !opened })
}

/** Whether the pages from before a reload may open again. `owner` is the identity that they belong to. If the session
 *  has expired, the tab keeps this identity, so that the same user can log in again and go on. */
export function mayResume(owner: string): boolean {
  lapsed = storage.has('user') && !storedSession()
  if (lapsed) opened = owner
  return owner === opened
}

/** The session for a new chat connection. If another tab has changed the session's identity, the app restarts. */
export function connectingSession(): Session | undefined {
  const session = storedSession()
  if (!session || !opened || identityIn(session) === opened) return session
  // A tab that the browser has frozen may miss a change in another tab.
  startAnew(session)
  return undefined
}

/** Returns why `startAnew` has restarted the app. The reason is stored until the user has read it: a tab in the
 *  background may restart again before the user sees the message. */
export const restartReason = () => withTabStorage((kept) => kept.getItem(REASON))
export const forgetReason = () => withTabStorage((kept) => kept.removeItem(REASON))

let lapsed = false

/** Restarts the app when another tab has logged in or out, has switched the identity, or has logged in to the IM cloud
 *  as another user. If the session has only expired, this tab's pages stay open. */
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
    const now = storedImIdentity()?.uuid
    if (opened && now && onCloud && now !== onCloud) startAnew(storedSession())
  })
}

let switching: Promise<unknown> | undefined
/** Runs a change of identity that the user makes in this tab, without restarting the app. */
export async function switchingIdentity<T>(work: () => Promise<T>): Promise<T> {
  const run = work().finally(() => {
    // A later change may be running by now.
    if (switching === run) switching = undefined
  })
  switching = run
  return run
}
/** Whether the identity of this tab is no longer `identity`. Waits for a change that is under way. */
export const switchedFrom = async (identity: string): Promise<boolean> => {
  await switching?.catch(() => {})
  return identity !== opened
}

/** Changes the stored session after a request. `before` is the session with which the request was sent. If its user is
 *  no longer logged in, nothing changes. If the user now acts for another agency, or for none, the app restarts, unless
 *  `switchingIdentity` is running. */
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

export interface ImIdentity {
  uuid: string | number
  name: string
  avatar: string
}
export const imIdentityOf = ({ id, nickname, avatar }: UserInfo): ImIdentity => ({ uuid: id, name: nickname, avatar })
export const storedImIdentity = () => read<ImIdentity>('currentUser')

let onCloud = storedImIdentity()?.uuid

export function setImIdentity(identity?: ImIdentity): void {
  onCloud = identity?.uuid
  storage.set('currentUser', identity)
  bus.emit('identityChange')
}

/** Makes this tab's pages belong to the session's identity, or to a guest if there is no session. If there is a
 *  session, but the pages belong to another identity, the app restarts instead, and the result is false. */
export function bindTab(session?: Session): boolean {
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
  setImIdentity()
  bus.emit('sessionChange')
}

/** Ends an expired session. Unlike a logout, this keeps unsent input for the same user's next login. The session is
 *  replaced by an empty text, since other tabs would take its removal for a logout and delete their input. */
export function dropSession(): void {
  lapsed = true
  storage.set('user', '')
  closeConnections()
}

/** The prefix of the browser's storage keys for unsent input and for `tabRecords`. */
export const KEPT_INPUT_PREFIX = 'quorvi:input:'

export function forgetTab(): void {
  stay = {}
  withTabStorage((kept) => {
    for (const key of Object.keys(kept)) if (key !== REASON) kept.removeItem(key)
  })
}
let stay = {}
/** Each logout replaces this object. A form that still has the old object was opened before the logout, and no longer
 *  stores its input. */
export const tabStay = () => stay
