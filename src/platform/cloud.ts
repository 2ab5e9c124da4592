/** The app's cloud, beside the back end: its functions and records, and its own credential of the account. */
import { callService } from './local'

export const cloud = {
  call: <A>(name: string, data: object) => callService<{ result: { data: A } }>(`cloud/${name}`, data),
  add: (collection: string, record: object) => callService<void>(`cloud/add/${collection}`, record),
}

/** The account service keeps a credential of its own; nothing waits for it. */
export const account = {
  refreshToken: (): void => void callService('account/refresh', {}).catch(() => {}),
  signOut: (): void => void callService('account/signOut', {}).catch(() => {}),
}
