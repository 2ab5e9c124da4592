/** The session record. The storage holds the original, the store a copy. */
import type { Session, UserInfo } from '@/model/user'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { openPages } from '@/platform/pages'
import { storage, withTabStorage } from '@/platform/storage'
import { useStore } from '.'

export const storedSession = () => storage.get<Session>('user') || undefined

export const isSameUser = (a: Session, b: Session): boolean => a.userinfo?.id === b.userinfo?.id

/** The user's id and, if the session acts for an agency, the uuid of the membership. */
const identityIn = (session?: Session) =>
  [session?.userinfo?.id, session?.userinfo?.mechanism?.uuid].filter(Boolean).join('/')

/** The identity that this tab's pages belong to. The stored session may already have another one, if the user has
 *  switched the identity or logged in as another user in another tab. */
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
  // The user needs no message about closed pages if only the home page and login pages are open. While the app starts,
  // `pages` is empty. The message is then shown, since other pages may have been open before a reload.
  const isAtHome = pages.length && pages.every(({ route }) => /^pages\/(login\/|home\/homePage\/index$)/.test(route))
  if (opened && !isAtHome) withTabStorage((kept) => kept.setItem(REASON, `${change}，之前打开的页面已关闭。`))
  app.restart({ keepAddress: !opened })
}

/** Whether the pages from before a reload may open again. `owner` is the identity that they belong to. They open even
 *  if the session has expired, so that the user can log in again and go on. If another user logs in, `bindTab` closes
 *  them. */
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

/** Restarts the app when another tab has changed the identity by a login, a logout or a switch, or has logged in to the
 *  IM cloud as another user. If the session has only expired, this tab's pages stay open. */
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
/** Whether this tab has changed from `identity` to another one. If a change is still running, waits for its end. */
export const switchedFrom = async (identity: string): Promise<boolean> => {
  await switching?.catch(() => {})
  return identity !== opened
}

/** Changes the stored session after a request. `before`: the session with which the request was sent. If the user of
 *  `before` is no longer logged in, nothing changes. If the identity changes, the app restarts, unless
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
export const storedImIdentity = () => storage.get<ImIdentity>('currentUser') || undefined

let onCloud = storedImIdentity()?.uuid

export function setImIdentity(identity?: ImIdentity): void {
  onCloud = identity?.uuid
  storage.set('currentUser', identity)
  bus.emit('identityChange')
}

/** Call this after a login, or without `session` after a logout. It records who owns this tab's open pages. If another
 *  user or agency owns them at a login, the app restarts instead, and the result is false. */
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

/** Ends the session, but keeps unsent input for the same user's next login. The stored session is set to '' instead of
 *  being removed: other tabs treat a removal as a logout, and delete their unsent input. */
export function dropSession(): void {
  lapsed = true
  storage.set('user', '')
  closeConnections()
}

/** The prefix of the browser's storage keys for unsent input and for `tabRecords`. */
export const KEPT_INPUT_PREFIX = 'quorvi:input:'

/** How often a logout or another user's login has deleted this tab's unsent input. */
export let inputDeletions = 0

export function forgetTab(): void {
  inputDeletions++
  withTabStorage((kept) => {
    for (const key of Object.keys(kept)) if (key !== REASON) kept.removeItem(key)
  })
}
