/** Reads and requests the app's permissions for the camera, the location and so on. The browser manages them, except
 *  for the simulated address book. */
import { app } from './app'
import { currentPage, hidePage, showPage } from './pages'
import { present } from './present'
import { storage } from './storage'

export type Permission = 'camera' | 'microphone' | 'location' | 'notification' | 'contacts'
export type Grant = 'authorized' | 'denied' | 'undetermined'

const names = {
  camera: 'camera',
  microphone: 'microphone',
  location: 'geolocation',
  notification: 'notifications',
} as const
const grants: Record<PermissionState, Grant> = { granted: 'authorized', denied: 'denied', prompt: 'undetermined' }

const browserGrant = async (permission: keyof typeof names): Promise<Grant> => {
  const asked = navigator.permissions?.query({ name: names[permission] as PermissionName })
  const status = await asked?.catch(() => undefined) // not every browser knows every name
  return status ? grants[status.state] : 'undetermined'
}

const CONTACTS = 'contactsPermission'
export const contactsGrant = (): Grant => storage.get<Grant>(CONTACTS) || 'undetermined'
export const allowContacts = (allowed: boolean): void => storage.set(CONTACTS, allowed ? 'authorized' : 'denied')

export async function permissions(): Promise<Record<Permission, Grant>> {
  const [camera, microphone, location, notification] = await Promise.all([
    browserGrant('camera'),
    browserGrant('microphone'),
    browserGrant('location'),
    browserGrant('notification'),
  ])
  return { camera, microphone, location, notification, contacts: contactsGrant() }
}

const release = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop())

export const askPermission = (permission: keyof typeof names): Promise<unknown> =>
  app.covered(async () => {
    if (permission === 'notification') return globalThis.Notification?.requestPermission()
    if (permission === 'location')
      return new Promise((settle) => navigator.geolocation.getCurrentPosition(settle, settle, { timeout: 10000 }))
    return navigator.mediaDevices
      ?.getUserMedia(permission === 'camera' ? { video: true } : { audio: true })
      .then(release, () => {}) // the list shows the result
  })

/** Opens a list of permissions in place of the phone's own settings. The page's `hide` hooks run when the list opens,
 *  and its `show` hooks when the list closes, as if the user had left the app and returned. */
export function openPermissionSettings(): void {
  const page = currentPage()
  hidePage(page)
  void present(() => import('./PermissionScreen.vue'))
    .catch(() => {})
    .then(() => page === currentPage() && showPage(page))
}
