/** The functions and records of the app's cloud service. */
import { callService } from './local'

export const cloud = {
  call: <A>(name: string, data: object) => callService<{ result: { data: A } }>(`cloud/${name}`, data),
  add: (collection: string, record: object) => callService<void>(`cloud/add/${collection}`, record),
}

/** Renews and ends the user's login at the cloud service. Nothing in the app needs that login, so failures are
 *  ignored. */
export const cloudAccount = {
  refreshToken: (): void => void callService('account/refresh', {}).catch(() => {}),
  signOut: (): void => void callService('account/signOut', {}).catch(() => {}),
}
