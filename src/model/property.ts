/** What listings and projects have in common. */
import type { Flag, Id } from './answer'

export type RoomKind = '住宅' | '商铺' | '写字楼'

/** The keys of stored pictures or videos: a list, or one text joined by "|-=-|". `picturesOf` reads both. */
export type Pictures = string | string[]

/** The listing or project that the bar of a detail page acts on. For a project `uuid` holds the `id`, as text. */
export interface PropertyBar {
  type: 'project' | 'ershoufang' | 'zulin' | 'shangban'
  uuid: string
  id: Id
  name: string
  cover?: string
  is_flow?: Flag
  collection_number?: number
  is_like?: Flag
  like_count?: number
  share_count?: number
  hots?: number
  /** The publisher. */
  user?: { id?: Id }
}

export interface RoomComment {
  id: Id
  comment_user: {
    comment_user_id?: Id
    comment_user_avatar: string
    comment_user_nickname: string
  }
  comment_content: string
  /** Above 0: pinned. */
  comment_order?: number
  is_like?: Flag
  like_count?: number
  created_at?: string
}
