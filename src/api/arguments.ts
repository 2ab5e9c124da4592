import type { Id } from '@/model/answer'
import type { Bag } from './endpoint'

/** The ids that fill a path: `Ids<'circle' | 'user'>` for "/circle/{circle}/user/{user}". */
export type Ids<K extends string> = Record<K, Id>

/** The argument of an operation that sends a form: the ids that fill the path, and any fields that the form has. */
export type Form<K extends string = never> = Ids<K> & Bag

/** The argument of a call with a query: `params` becomes the query, and the other members fill the path. */
export interface Query<Q = Bag> {
  params?: Q
}

export interface ByUuid {
  uuid: string
}

export interface SmsArg {
  phone: string
  /** What the code is for. */
  type: 'PHONE_LOGIN' | 'MECHANISM_REGISTER' | 'MECHANISM_LOGOFF' | 'FORGET_PASSWORD'
}
