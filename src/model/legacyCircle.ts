import type { Answer, Flag, Id } from './answer'
import type { Person } from './user'

/** 0 owner, 1 partner, 2 guest, 3 member: not the roles of the newer circle record. */
export type LegacyRole = 0 | 1 | 2 | 3

export const legacyRole = { owner: 0, partner: 1, guest: 2, member: 3 } as const
/** By role; a member has no title. */
export const legacyRoleTitles = ['圈主', '合伙人', '嘉宾']

/** The `type` of a post: not the types of the newer post record. */
export const legacyPostType = { question: 0, homeworkTopic: 2, homework: 3, answer: 5 } as const

/** A circle as the endpoints below `/circle` answer it. */
export interface LegacyCircle {
  id: Id
  name: string
  /** A full picture address. */
  cover: string
  introduce?: string
  hots?: number
  pay_number?: number
  /** Outsiders read its posts, too. */
  is_open?: Flag
  user_count?: number
  role?: LegacyRole
  count?: { user: number; essence?: number }
  lineup?: { creater: Person; partner: Person[]; guest: Person[] }
}

/** The rows of a circle's page, with the circle, the viewer's membership and the columns beside them. */
export interface LegacyCirclePage extends Answer<LegacyPost[]> {
  circle: LegacyCircle
  circle_user?: LegacyCard
  column?: LegacyColumn[]
}

export interface LegacyPost {
  id: Id
  /** 0 a question, 2 a homework topic, 3 a homework answer, 5 an answer. */
  type?: number
  content: string
  cover: string[]
  files?: string[]
  topic?: { name: string }[]
  to?: Pick<Person, 'id' | 'nickname'> | null
  /** A homework answer's topic, or an answer's question. */
  parent?: { id: Id; content: string; anonymous: Flag } | null
  commnet?: LegacyComment[]
  /** Also for those who may not read them. */
  comment_count?: number
  like_count?: number
  view_count?: number
  is_like?: Flag
  is_flow?: Flag
  is_join?: Flag
  role?: LegacyRole
  original?: Flag
  /** With the name on the card that he has in the circle, and the one that he has outside. */
  writer?: Person & { type: LegacyRole; account_name?: string }
  circle?: LegacyCircle
  created_at: string
}

/** A post as the share sheets know it, with who may do what to it. */
export interface CircleRelease {
  id: Id
  content: string
  /** 1: marked as essence. */
  statu?: 0 | 1
  circle: { id?: Id; name: string; owner?: { id: Id }; is_open?: Flag }
  writer?: Pick<Person, 'id' | 'nickname'> & { account_name?: string }
}

export interface LegacyComment {
  comment_user: { comment_user_id: Id; comment_user_nickname: string; comment_user_avatar: string }
  comment_content: string
  created_at: string
  from?: string
}

/** What a post, a homework answer or a clock-in entry is published with. */
export interface LegacyPostDraft {
  circle: Id
  content: string
  cover: string[]
  file: string[]
  topic: Id | Id[]
  /** 1, or the asker's user id for an answer. */
  to: Id
  /** 2 a homework topic, 3 a homework answer, 4 a clock-in entry, 5 an answer to a question. */
  type: number
  original: 0 | 1
  parent_id?: Id
  /** The clock-in challenge. */
  with_check?: Id
  anonymous?: 0 | 1
  with_commodity?: 0 | 1
}

/** The settings are codes of the back end; two of them hold JSON text. */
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

/** A member's card in the circle. */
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
