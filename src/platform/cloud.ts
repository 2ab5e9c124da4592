/** The functions and records of the app's cloud service, which is separate from the back end. */
import { callService } from './local'

export const cloud = {
  call: <A>(name: string, data: object) => callService<{ result: { data: A } }>(`cloud/${name}`, data),
  add: (collection: string, record: object) => callService<void>(`cloud/add/${collection}`, record),
}

/** The cloud's account service has a credential of its own. Its failures are ignored: nothing depends on it. */
export const cloudAccount = {
  refreshToken: (): void => void callService('account/refresh', {}).catch(() => {}),
  signOut: (): void => void callService('account/signOut', {}).catch(() => {}),
}
