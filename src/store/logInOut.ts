/** Login and logout, and the removal of what the previous user has left in the app. */
import type { Id } from '@/model/answer'
import type { LoginToken, Session, UserInfo } from '@/model/user'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { insist } from '@/platform/late'
import { PUSH_ID_KEY } from '@/platform/push'
import { storage } from '@/platform/storage'
import { useStore } from '.'
import { closeConnections, forgetTab, imIdentityOf, bindTab, tabUserId, setImIdentity } from './session'

/** Storage keys that `forgetPerson` keeps, since they belong to the phone. */
const DEVICE = new Set([
  'deviceId',
  PUSH_ID_KEY,
  'contactsPermission',
  'fontScale',
  'height',
  'appSystem',
  'appStatus',
  'isUpdate',
  'advertLook',
  'hideTime',
])
/** The storage key for the id of the user that the stored data belongs to. */
const OWNER = 'owner'

/** The phone's previous user, if it is another one than `id`. A login of `id` deletes that user's data. */
export function previousUser(id?: Id): string | undefined {
  const owner = storage.get<string>(OWNER)
  return owner && owner !== String(id) ? owner : undefined
}

/** Whether the storage key is that of a guest's unsent input. */
const isGuestInput = (key: string) => key.startsWith('input::')

function forgetPerson(isKept = (_key: string) => false): void {
  for (const key of storage.keys()) if (!DEVICE.has(key) && !isKept(key)) storage.remove(key)
  insist(() => import('./unsentFiles'))
    .then(({ unsentFiles }) => unsentFiles.clear())
    .catch(() => {})
  insist(() => import('@/platform/savedFiles'))
    .then(({ dropFiles }) => dropFiles())
    .catch(() => {})
  useStore().forgetSearches()
}

/** The id of the user who has logged out in this tab. */
let loggedOut = ''

/** Every way to log in calls this. */
export function startSession({ token, data }: { token: LoginToken; data: UserInfo }): void {
  if (!token?.token || !data) throw new Error('登录失败，请稍后再试')
  const session: Session = { ...token, userinfo: data }
  if (!loggedOut || loggedOut === String(data.id)) return take(session)
  // Another user was logged in before. Actions of that user may still be running, and must not send requests with the
  // new session. So the app restarts, which ends them. The session is stored only then, at `pagehide`.
  addEventListener('pagehide', () => take(session), { once: true })
  app.restart({ keepAddress: true })
}

function take(session: Session): void {
  const data = session.userinfo
  // What a guest has typed belongs to the user who logs in.
  if (previousUser(data.id)) forgetPerson(isGuestInput)
  storage.set(OWNER, String(data.id))
  storage.set('user', session)
  setImIdentity(imIdentityOf(data))
  if (!bindTab(session)) return
  useStore().setUser(session)
  bus.emit('sessionChange')
}

export function endSession(): void {
  loggedOut = tabUserId() || loggedOut
  forgetTab()
  forgetPerson()
  // Removes the phone's id for push messages, so that the phone gets a new one. If the phone is offline, the server
  // doesn't learn of the logout, and goes on sending this user's messages to the old id.
  storage.remove(PUSH_ID_KEY)
  bindTab()
  closeConnections()
  useStore().setUser({})
}
