import type { Answer } from '@/model/answer'
import type { LoginAnswer, Membership } from '@/model/user'
import type { Ids, Query } from './arguments'
import { get, post } from './endpoint'

export const getOrganizeList = get.params<Query, Answer<Membership[]>>('/mechanism/joined')
// `mechanism` is the uuid of the membership.
export const changeOrganize = post.body<Ids<'mechanism'>, { token: string }>('/user/auth/mechanism/{mechanism}/switch')
/** Switches back to the private person. */
export const changeOrganize2 = post.path<void, LoginAnswer>('/user/auth/switch')
