import type { Answer, Done, NestedPage } from '@/model/answer'
import { appletKind, type MiniProgram } from '@/model/applet'
import type { Ids } from './arguments'
import { get, post } from './endpoint'

type Kind = { type: (typeof appletKind)[keyof typeof appletKind] }

export const appletList = get.params<Ids<'page'>, Answer<MiniProgram[]>>('/user/applet/list?page={page}')
export const appletUser = get.params<Ids<'page'> & Kind, NestedPage<MiniProgram>>(
  '/user/appletuser/list?page={page}&type={type}',
)
export const appletAdd = post.body<Ids<'applet_id'> & Kind, Done>('/user/appletuser/add')
