/** The functions and records of the app's cloud service. */
import { callService } from './local'

export const cloud = {
  call: <A>(name: string, data: object) => callService<{ result: { data: A } }>(`cloud/${name}`, data),
  add: (collection: string, record: object) => callService<void>(`cloud/add/${collection}`, record),
}

/** Tells the cloud service that the app has renewed the user's credential, or that the user has logged out. Failures
 *  are ignored, since the app doesn't depend on these calls. */
export const cloudAccount = {
  refreshToken: (): void => void callService('account/refresh', {}).catch(() => {}),
  signOut: (): void => void callService('account/signOut', {}).catch(() => {}),
}
