/** What the editors hold and hand on. */
import type { Id } from './answer'
import type { NewsTag, OuterChain } from './news'

/** `label` is a place in this list. */
export const remarkLabels = ['无需标注', 'AI生成', '取材网络', '虚构演绎', '往日旧事', '个人观点，仅供参考']

export interface Mention {
  id: Id
  user_id?: Id
  nickname: string
  avatar?: string
  fans_sum?: number | null
}

export interface Vote {
  vote_title: string
  vote: string[]
  /** How long it runs, in milliseconds. */
  vote_time: number
}

/** What stands under a text. */
export interface Extras extends Vote {
  topic: string[]
  at_users: Mention[]
  outer_chain: OuterChain
}

interface Place {
  address_name: string
  address: string
  longitude: Id
  latitude: Id
}

interface Category {
  title: string
  value: Id
}

/** What is chosen before publishing. */
export interface PublishOptions extends Place {
  /** 0 none, 1 原创, 2 二创, 3 转载 */
  is_original: number
  classification: Category[]
  user_tag: Partial<NewsTag>
  label: number
  view_scope: number
  charge_price: number
  /** "YYYY-MM-DD HH:mm", or empty for at once. */
  release_time: string
  anonymous: boolean
  is_download: boolean
}

/** What an editor leaves under the storage key `article` for the options page. */
export interface HandOff extends Extras, PublishOptions {
  /** Names one visit of an editor. */
  writing: string
  title: string
  /** HTML of an article, plain text of the other kinds. */
  content: string
  type: number
  /** The keys of a video's poster and of its file. */
  videoSrc: string
  videoSrcs: string
  videoDuration: number
  /** Tells the file that was chosen for a video. */
  film?: string
  files: string[]
  /** The covers, and the pictures in the body. */
  uploadList: string[]
  ownImage: string[]
  /** The editor was opened on the stored item `source`; `released`: that is no draft. */
  drafts: boolean
  source: string
  released: boolean
  /** Publishing changes the item `modifyId`. */
  modify: boolean
  modifyId: string
  /** The question of an answer. */
  news?: string
  activity?: string
  room: Id | null
  circle: Id
  businessShow: object
}

/** An answer of the sample list. `many_sum`: 1 one large picture, 2 a grid, 3 a video. */
export interface SampleAnswer {
  nickname: string
  avatar: string
  day_date: string
  is_follow: boolean
  title: string
  image: string[]
  many_sum: 1 | 2 | 3
  share_sum: number
  comment_sum: number
  up_sum: number
}

/** In coins. */
export const HIGHEST_PRICE = 200
/** In seconds: only a longer video may have a price, and none is longer than the longest. */
export const SHORTEST_PAID = 60
export const LONGEST_VIDEO = 600

/** `is_release` of what is sent. */
export const release = { draft: 0, publish: 1 } as const

/** What the editors send; each leaves out what its kind lacks. */
export interface NewsDraft {
  title: string
  contnet: string
  news_type: number
  is_release: (typeof release)[keyof typeof release]
  is_original?: number
  cover?: string[]
  file?: string[]
  /** "yyyy-mm-dd hh:MM", or empty for now. */
  release_time?: string
  write_type?: number
  activity?: string
  /** The question's uuid when an answer is published. */
  news?: string
  room?: Id | null
  circle?: number
  outer_chain?: OuterChain
  topic?: string[]
  label?: number
  classification?: Id[]
  user_tag_id?: Id
  at_users?: Id[]
  view_scope?: number
  charge_price?: number
  address_name?: string
  address?: string
  longitude?: Id
  latitude?: Id
  anonymous?: 0 | 1
  vote?: string[]
  vote_title?: string
  vote_time?: number
  is_download?: 0 | 1
  video_time?: number
  /** Names the text: sent once more, it changes what has been made of it. */
  writing?: string
  /** The stored item, a draft or published, that the text goes on with. */
  edits?: string
  /** The item's own `writing` when the text went on with it. A draft that has another one by now was saved elsewhere, and
   *  stays. */
  after?: string
}

/** A passage that the server refuses, and why. */
export interface RefusedText {
  content: string
  reason: string
}

/** A call that settles with a filled `errorMsg` was refused all the same. */
export interface Published {
  uuid: string
  errorInfo?: string
  errorMsg?: RefusedText[]
}
