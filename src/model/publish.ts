/** The records of the editors. */
import type { Id } from './answer'
import type { NewsTag, OuterChain } from './news'

/** The remarks that an author can add to an item. The item's `label` is a position in this list. */
export const remarkLabels = ['无需标注', 'AI生成', '取材网络', '虚构演绎', '往日旧事', '个人观点，仅供参考']

/** `is_original` of an item and of a circle's post: not stated, 原创, 二创 or 转载. */
export const contentKind = { unstated: 0, original: 1, adapted: 2, reprinted: 3 } as const

/** `view_scope`: who may read an item. */
export const viewScope = { everyone: 1, followers: 3 } as const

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
  /** How long the poll runs, in milliseconds. */
  vote_time: number
}

/** What an author can attach to a text. */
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

export interface PublishOptions extends Place {
  /** One of `contentKind`. */
  is_original: number
  classification: Category[]
  user_tag: Partial<NewsTag>
  label: number
  view_scope: number
  charge_price: number
  /** "YYYY-MM-DD HH:mm". Empty to publish at once. */
  release_time: string
  anonymous: boolean
  is_download: boolean
}

export interface NewsInWriting extends Extras, PublishOptions {
  /** The text's random key, by which the server recognises the text when it is sent again. */
  writing: string
  title: string
  /** HTML of an article or a poll, plain text of the other kinds. */
  content: string
  type: number
  /** `videoSrc`: the key of a video's poster. `videoSrcs`: the key of the video file. */
  videoSrc: string
  videoSrcs: string
  videoDuration: number
  /** The name, size and date of the file that was chosen for a video. */
  fileId?: string
  files: string[]
  /** `uploadList`: for a micro-post, a question or an answer, the keys of all its pictures. For any other kind, the
   *  keys of the covers that the stored item has. `ownImage`: the keys of all pictures that the writer has added to the
   *  text. */
  uploadList: string[]
  ownImage: string[]
  /** `drafts`: whether the editor was opened with a stored item, such as a draft. `source`: the uuid of the stored
   *  item, or empty. `released`: whether the stored item is published or scheduled. */
  drafts: boolean
  source: string
  released: boolean
  /** `modify`: publishing changes the item `modifyId`. */
  modify: boolean
  modifyId: string
  /** The uuid of the question that an answer belongs to. */
  news?: string
  activity?: string
  room: Id | null
  circle: Id
  businessShow: object
}

/** An invented answer to a question. `many_sum`: what it contains. 1: one large picture. 2: a grid of pictures.
 *  3: a video. */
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

/** The highest price of an item, in coins. */
export const HIGHEST_PRICE = 200
/** In seconds. Only longer videos can have a price. */
export const SHORTEST_PAID = 60
export const LONGEST_VIDEO = 600
export const LONGEST_NEWS_TITLE = 30
/** The greatest length of a micro-post or of a question's description, in characters. It is also the least length of an
 *  article that has neither pictures nor files. */
export const LONGEST_MICRO_POST = 1000
export const LONGEST_POLL_TITLE = 100
/** `longest`: the greatest length of an option. */
export const pollOptions = { fewest: 2, most: 50, longest: 10 } as const

/** `is_release` of what is sent. */
export const release = { draft: 0, publish: 1 } as const

/** What the editors send. */
export interface NewsDraft {
  title: string
  contnet: string
  news_type: number
  is_release: (typeof release)[keyof typeof release]
  is_original?: number
  cover?: string[]
  file?: string[]
  /** "yyyy-mm-dd hh:MM". Empty to publish at once. */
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
  /** The text's key, see `NewsInWriting`. */
  writing?: string
  /** The stored draft or published item that is being edited. */
  edits?: string
  /** The `writing` that the stored item had when the editor opened. By it the server notices whether the item was
   *  changed elsewhere since. */
  after?: string
}

export interface RefusedText {
  content: string
  reason: string
}

/** The answer to publishing. A filled `errorMsg` means a refusal, even though the call succeeds. */
export interface Published {
  uuid: string
  errorInfo?: string
  errorMsg?: RefusedText[]
}
