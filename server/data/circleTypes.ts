/** The types of the records about circles. */
import type {
  CircleConfig,
  CircleRole,
  ContentKind,
  membershipStatus,
  PostChoices,
  postType,
} from '../../src/model/circle'

interface Named {
  id: number
  title: string
}
export interface Label extends Named {
  /** 1 the owner's, 2 added while writing. */
  type: 1 | 2
  is_all: 0 | 1
  is_subject: 0 | 1
}
export interface Menu extends Named {
  is_show: 0 | 1
  /** Which posts it shows. */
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
  pay_type: 1 | 2
  config: CircleConfig
  menus: Menu[]
  columns: Named[]
  labels: Label[]
  heat: number
  /** Coins earned, for the ranking. */
  income: number
  created_at: string
  /** The owner renews the circle itself every year. */
  expires: string
  /** The weekly plan of posts counts from here. */
  planned_since?: string
}

export interface Membership {
  id: number
  club: number
  uid: number
  /** The name on the member's card; without one the nickname stands. */
  name: string
  role: CircleRole
  /** `waiting`: for the owner's approval. */
  status: (typeof membershipStatus)[keyof typeof membershipStatus]
  notices: 0 | 1
  introduction: string
  created_at: string
  expires: string
  banned?: boolean
  /** The owner has let the request to join lie. */
  unanswered?: boolean
}

export interface Post {
  id: number
  club: number
  by: number
  type: (typeof postType)[keyof typeof postType]
  /** The name under which its writer sends the text. */
  writing?: string
  content: string
  images: string[]
  attachments: string[]
  labels: number[]
  homework: number
  clock: number
  columns: number[]
  original: ContentKind
  details: Omit<PostChoices, 'is_original' | 'publish_time'>
  essence: boolean
  top: boolean
  heat: number
  likes: number
  asked?: number
  anonymous?: boolean
  /** A question for a fee: it doesn't use up a free one. */
  paid?: boolean
  /** Its fee went back. */
  refunded?: boolean
  /** By the one who was asked. */
  answered?: boolean
  /** Its fee is not paid yet. */
  pending?: boolean
  publish_time: string
  /** Of a scheduled post, the time at which it goes out. */
  created_at: string
}

export interface Remark {
  id: number
  post: number
  by: number
  content: string
  /** The thread that a reply belongs to, and whom it answers. */
  thread: number
  to: number
  pinned?: boolean
  created_at: string
}

export interface Clock {
  id: number
  club: number
  by: number
  title: string
  description: string
  total_days: number
  /** Empty for no end. */
  end_date: string
  /** 1: its entries show inside the challenge only. */
  show_type: 0 | 1
  created_at: string
}
