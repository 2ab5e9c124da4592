/** A phone changes hands: the start and the end of a session, and what goes with whoever was logged in before. */
import type { LoginToken, Session, UserInfo } from '@/model/user'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { PUSH_ID } from '@/platform/push'
import { storage } from '@/platform/storage'
import { useStore } from '.'
import { closeConnections, forgetTab, identityOf, openFor, openedForUser, setIdentity } from './session'

/** What belongs to the phone. All else in its storage is a person's. */
const DEVICE = new Set([
  'deviceId',
  PUSH_ID,
  'contactsPermission',
  'fontScale',
  'height',
  'appSystem',
  'appStatus',
  'isUpdate',
  'advertLook',
  'hideTime',
])
/** Whose words lie in the storage: they outlast a lapsed session, for that person alone. */
const OWNER = 'owner'

function forgetPerson(): void {
  for (const key of storage.keys()) if (!DEVICE.has(key)) storage.remove(key)
  import('./unsentFiles').then(({ unsentFiles }) => unsentFiles.clear()).catch(() => {})
  import('@/platform/savedFiles').then(({ dropFiles }) => dropFiles()).catch(() => {})
  useStore().forgetSearches()
}

/** Whoever has logged out here last. What he has left under way still runs. */
let left = ''

/** What every login does with its answer. */
export function startSession({ token, data }: { token: LoginToken; data: UserInfo }): void {
  if (!token?.token || !data) throw new Error('登录失败，请稍后再试')
  const session: Session = { ...token, userinfo: data }
  if (!left || left === String(data.id)) return take(session)
  // Only a new start ends that, and until then nobody is logged in, in whose name it could go out.
  addEventListener('pagehide', () => take(session), { once: true })
  app.restart({ keepAddress: true })
}

function take(session: Session): void {
  const data = session.userinfo
  const owner = storage.get(OWNER)
  if (owner && owner !== String(data.id)) forgetPerson()
  storage.set(OWNER, String(data.id))
  storage.set('user', session)
  setIdentity(identityOf(data))
  // The session before it has lapsed, and its owner's pages still lie under the login.
  if (!openFor(session)) return
  useStore().setUser(session)
  bus.emit('sessionChange')
}

export function endSession(): void {
  left = openedForUser() || left
  forgetTab()
  forgetPerson()
  // The server hears nothing of a logout without a connection, and would go on calling this phone.
  storage.remove(PUSH_ID)
  openFor()
  closeConnections()
  useStore().setUser({})
}
