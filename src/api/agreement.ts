import type { BareList } from '@/model/answer'
import type { Agreement } from '@/model/app'
import type { Query } from './arguments'
import { get } from './endpoint'

/** `type` is the agreement's title, such as "用户协议". */
export const agreement = get.params<{ type: string }, BareList<Agreement>>('/sys/thirdparty?name={type}')

// Part of the interface, called by no page
export const agreementList = get.params<Query, BareList<Agreement>>('/sys/privacyterms')
