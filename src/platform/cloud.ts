/** The functions and records of the app's cloud service. */
import { callService } from './local'

export const cloud = {
  call: <A>(name: string, data: object) => callService<{ result: { data: A } }>(`cloud/${name}`, data),
  add: (collection: string, record: object) => callService<void>(`cloud/add/${collection}`, record),
}

/** Tells the cloud service when the app renews or ends the user's login. The app itself works without these calls, so
 *  failures are ignored. */
export const cloudAccount = {
  refreshToken: (): void => void callService('account/refresh', {}).catch(() => {}),
  signOut: (): void => void callService('account/signOut', {}).catch(() => {}),
}
