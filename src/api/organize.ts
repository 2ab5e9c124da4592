import type { Answer } from '@/model/answer'
import type { LoginAnswer, Membership } from '@/model/user'
import type { Ids, Query } from './arguments'
import { endpoint, get, post } from './endpoint'

export const getOrganizeList = get.params<Query, Answer<Membership[]>>('/mechanism/joined')
// `mechanism` is the uuid of the membership, not of the agency.
export const changeOrganize = post.body<Ids<'mechanism'>, { token: string }>('/user/auth/mechanism/{mechanism}/switch')
// Without the header the same request refreshes the agency identity.
export const changeOrganize2 = endpoint<void, LoginAnswer>('POST', '/user/auth/switch', {
  headers: { 'x-identity': 'person' },
})
