import type { Answer, BareList, Id } from '@/model/answer'
import type { Constant, Version } from '@/model/app'
import type { Region } from '@/model/region'
import type { SearchResult, SearchType } from '@/model/search'
import type { Person } from '@/model/user'
import type { Ids, Query } from './arguments'
import { get } from './endpoint'

/** `level` asks for all provinces (1), cities (2) or districts (3). `id` asks for the regions directly below that
 *  region. If both are given, only `id` counts. If neither is given, all regions come as a tree. */
type RegionArg = { level?: 1 | 2 | 3 | null; id?: Id | null; status?: 1 }
type SearchArg = { title: string; type: SearchType; page: number }
/** Without a title the server returns the users mentioned recently, for either `type`. */
type MentionArg = { title?: string; type: 'user' | 'user_recent' }

export const getProvince = get.params<Query<RegionArg>, Answer<Region[]>>('/communal/city')
export const getCommonDataList = get.params<Query<{ type: 'interest' | 'age' }>, Answer<Constant[]>>(
  '/communal/constant',
)
export const homeSearch = get.params<Query<SearchArg>, Answer<SearchResult[]>>('/home/search')
export const getVersion = get.path<Ids<'page'>, BareList<Version>>('/sys/editionlist?page={page}')
export const getSingleVersion = get.path<Ids<'id'>, BareList<Version>>('/sys/edition?id={id}')
/** Answers with a bare number: the code of the app version that an app store is reviewing. */
export const getAppStatus = get.params<void, Id>('/review')

// Part of the interface, called by no page
export const searchInfos = get.params<Query<MentionArg>, Answer<Person[]>>('/home/search')
