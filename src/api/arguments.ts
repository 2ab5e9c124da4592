import type { Id } from '@/model/answer'
import type { Bag } from './endpoint'

export type Ids<K extends string> = Record<K, Id>

export type Form<K extends string = never> = Ids<K> & Bag

/** `params` becomes the query. */
export interface Query<Q = Bag> {
  params?: Q
}

export interface ByUuid {
  uuid: string
}

export interface SmsArg {
  phone: string
  type: 'PHONE_LOGIN' | 'MECHANISM_REGISTER' | 'MECHANISM_LOGOFF' | 'FORGET_PASSWORD'
}
