import type { UserInfo } from '../../src/model/user'

export interface User extends UserInfo {
  /** Salted hash of the pay password; absent while none is set. */
  payPassword?: string
}

export const people: User[] = []
