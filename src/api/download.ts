import type { Answer, Done } from '@/model/answer'
import type { Download, NewDownload } from '@/model/download'
import type { Ids } from './arguments'
import { create, get, post } from './endpoint'

/** 0 all, 1 pictures, 2 videos, 3 other files. */
type ListArg = Ids<'page'> & { files_type: 0 | 1 | 2 | 3 }

export const list = get.params<ListArg, Answer<Download[]>>('/user/downfiles/list?page={page}&files_type={files_type}')
export const add = create.body<NewDownload, Done>('/user/downfiles/add')
export const del = post.body<Ids<'id'>, Done>('/user/downfiles/del')
export const topUp = post.body<Ids<'id'>, Done>('/user/downfiles/top')
export const topDown = post.body<Ids<'id'>, Done>('/user/downfiles/cancletop')
