/** The two operations of `user.ts` that every start needs: the others stay out of the first screen's script. */
import type { Answer } from '@/model/answer'
import type { LoginAnswer, UserInfo } from '@/model/user'
import type { Query } from './arguments'
import { get, post } from './endpoint'

export const getAppUserInfo = get.params<Query, Answer<UserInfo> & { pop_up_reminder?: unknown }>('/user/info')
export const getAuth = post.path<void, LoginAnswer>('/user/auth/switch')
