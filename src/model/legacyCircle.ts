import type { Answer, Flag, Id } from './answer'
import type { Person } from './user'

/** These codes differ from those of `CircleRole`. */
export type LegacyRole = 0 | 1 | 2 | 3

export const legacyRole = { owner: 0, partner: 1, guest: 2, member: 3 } as const
/** Titles by role. An ordinary member has none. */
export const legacyRoleTitles = ['圈主', '合伙人', '嘉宾']

/** These codes differ from those of `postType`. */
export const legacyPostType = { question: 0, homeworkTopic: 2, homework: 3, answer: 5 } as const

/** A circle as operations below `/circle/` send it. Those below `/circles/` send a `Circle`. */
export interface LegacyCircle {
  id: Id
  name: string
  /** A full picture address. */
  cover: string
  introduce?: string
  hots?: number
  pay_number?: number
  /** Whether non-members may read the circle's posts. */
  is_open?: Flag
  user_count?: number
  role?: LegacyRole
  count?: { user: number; essence?: number }
  lineup?: { creater: Person; partner: Person[]; guest: Person[] }
}

/** `circle_user` is the viewer's membership. */
export interface LegacyCirclePage extends Answer<LegacyPost[]> {
  circle: LegacyCircle
  circle_user?: LegacyCard
  column?: LegacyColumn[]
}

export interface LegacyPost {
  id: Id
  /** One of `legacyPostType`. */
  type?: number
  content: string
  cover: string[]
  files?: string[]
  topic?: { name: string }[]
  to?: Pick<Person, 'id' | 'nickname'> | null
  /** The assignment or the question that the post answers. */
  parent?: { id: Id; content: string; anonymous: Flag } | null
  commnet?: LegacyComment[]
  /** Sent even to viewers who may not read the comments. */
  comment_count?: number
  like_count?: number
  view_count?: number
  is_like?: Flag
  is_flow?: Flag
  is_join?: Flag
  role?: LegacyRole
  original?: Flag
  /** The author, with the nickname used in the circle. `account_name`: the nickname used elsewhere. */
  writer?: Person & { type: LegacyRole; account_name?: string }
  circle?: LegacyCircle
  created_at: string
}

/** What the share sheets need of a post. */
export interface CircleRelease {
  id: Id
  content: string
  /** 1: marked as excellent (精华). */
  statu?: 0 | 1
  circle: { id?: Id; name: string; owner?: { id: Id }; lineup?: { creater: { id: Id } }; is_open?: Flag }
  writer?: Pick<Person, 'id' | 'nickname'> & { account_name?: string }
}

export interface LegacyComment {
  comment_user: { comment_user_id: Id; comment_user_nickname: string; comment_user_avatar: string }
  comment_content: string
  created_at: string
  from?: string
}

export interface LegacyPostDraft {
  circle: Id
  content: string
  cover: string[]
  file: string[]
  topic: Id | Id[]
  /** With `type` 5 the user id of the asker, otherwise 1. */
  to: Id
  /** One of `legacyPostType`, or 4 for a clock-in entry. */
  type: number
  original: 0 | 1
  parent_id?: Id
  /** The clock-in challenge. */
  with_check?: Id
  anonymous?: 0 | 1
  with_commodity?: 0 | 1
}

export interface LegacySettings {
  name: string
  cover: string
  /** The watermark is on. */
  KQSY: Flag | '1'
  /** Sharing is allowed unless "0". */
  YXFXZT: string
  /** JSON text of `theme`, `is_theme`, `comment`, `is_anonymous` and `month_order`. */
  SZFBQZ: string
  /** JSON text of `is_read` and `is_download`. */
  SZNRBHQX: string
  FBZTQX: Id
  /** Empty until the circle has settings. */
  FBPLQX: Id | null
  /** Copying is forbidden when 1. */
  JJFZQZNR: Id
  JJXZ: Id | null
}

/** A member's profile within the circle. */
export interface LegacyCard {
  nickname: string
  with_user: Id
}

export interface LegacyColumn {
  id: Id
  column_name: string
}

export interface LegacyClock {
  id: Id
  title: string
  days?: number
  rules?: string
}
