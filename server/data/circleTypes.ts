/** The types of the records about circles. */
import type { CircleRole, membershipStatus, PostChoices, postType } from '../../src/model/circle'
import type { CircleConfig, labelType, MembershipTerm } from '../../src/model/circleSettings'

interface Named {
  id: number
  title: string
}
export interface Label extends Named {
  type: (typeof labelType)[keyof typeof labelType]
  is_all: 0 | 1
  is_subject: 0 | 1
}
export interface Menu extends Named {
  is_show: 0 | 1
  kind: 'all' | 'essence' | 'owner' | 'question' | 'homework' | 'clock' | 'file' | 'picture'
}

export interface Club {
  id: number
  number: string
  owner: number
  title: string
  avatar: string
  introduction: string
  highlights: string
  themes: Named[]
  /** Coins a year; 0 is free. */
  price: number
  pay_type: MembershipTerm
  config: CircleConfig
  menus: Menu[]
  columns: Named[]
  labels: Label[]
  heat: number
  /** Coins earned, for the ranking. */
  income: number
  created_at: string
  /** When the circle's year of service ends. */
  expires: string
  /** The weekly plan counts posts from this time on. */
  planned_since?: string
}

export interface Membership {
  id: number
  club: number
  uid: number
  /** The name on the member's card. May be empty. */
  name: string
  role: CircleRole
  /** `waiting`: for the owner's approval. */
  status: (typeof membershipStatus)[keyof typeof membershipStatus]
  notices: 0 | 1
  introduction: string
  created_at: string
  expires: string
  banned?: boolean
  /** The owner didn't answer the request to join in time. */
  unanswered?: boolean
}

export interface Post {
  id: number
  club: number
  by: number
  type: (typeof postType)[keyof typeof postType]
  /** The idempotency key with which the editor sent this text: a retry sends the same key. */
  writing?: string
  content: string
  images: string[]
  attachments: string[]
  labels: number[]
  /** The id of the assignment that the post answers; 0 for none. */
  homework: number
  /** The id of the clock-in challenge that the post belongs to; 0 for none. */
  clock: number
  columns: number[]
  /** One of `contentKind`. */
  original: number
  details: Omit<PostChoices, 'is_original' | 'publish_time'>
  essence: boolean
  top: boolean
  heat: number
  likes: number
  asked?: number
  anonymous?: boolean
  paid?: boolean
  refunded?: boolean
  /** The member who was asked has answered. */
  answered?: boolean
  /** The fee isn't paid yet. */
  pending?: boolean
  publish_time: string
  /** For a scheduled post, the time at which it appears. */
  created_at: string
}

export interface Remark {
  id: number
  post: number
  by: number
  content: string
  /** For a reply, the id of the first comment in its thread. */
  thread: number
  /** For a reply, the user that it answers. */
  to: number
  pinned?: boolean
  created_at: string
}

export interface Challenge {
  id: number
  club: number
  by: number
  title: string
  description: string
  total_days: number
  /** Empty for no end. */
  end_date: string
  /** 1: its posts show only inside the challenge. */
  show_type: 0 | 1
  created_at: string
}
