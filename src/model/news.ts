/** News items and what belongs to them. Some operations send items as `FeedItem` instead, with other field names: see
 *  `toFeedItem`. */
import type { Answer, Flag, Id } from './answer'
import type { Circle } from './circle'
import type { Listing } from './room'
import type { Person } from './user'

/** `news_type`: the kind of a news item. Feed entries also have a `newsType` with other codes: see `feedType`. */
export const newsType = { article: 0, video: 1, micro: 2, question: 3, answer: 4, vote: 5 } as const

/** Whether the body is HTML, and not plain text. */
export const isRichText = (type?: number): boolean => type === newsType.article || type === newsType.vote

/** The values of `is_charge`. `paid`: the item has a price, and the viewer may read it in full. `unpaid`: the viewer
 *  hasn't bought the item yet. */
export const charge = { free: 0, paid: 1, unpaid: 3 } as const

/** A poll as the vote panel shows it. */
export interface Poll {
  id: Id
  title: string
  option: { title: string; count: number }[]
  /** The position of the option that the viewer has chosen; -1 without a vote. */
  is_vote: number
  /** The deadline. */
  e_time: string
}

/** What an item links to: a record of the app, or the `url` of a web shop. Without a `type` there is no link. */
export interface OuterChain {
  type?: 'room' | 'circle' | 'video' | 'taobao' | 'jd'
  id?: Id
  roomInfo?: Pick<Listing, 'uuid' | 'cover' | 'name' | 'JYLX' | 'ZJ' | 'SJ'> & Partial<Pick<Listing, 'LRLX'>>
  circleInfo?: Pick<Circle, 'id' | 'avatar' | 'title' | 'number_people'>
  videoInfo?: { uuid: string; cover: string[]; title: string }
  url?: string
}

/** The link itself, without the data for its card. */
export type Link = Pick<OuterChain, 'type' | 'id' | 'url'>

export interface Topic {
  id: Id
  title: string
  /** The number of discussions with this topic. */
  usage_frequency?: number
}

/** An author's collection of items. */
export interface NewsTag {
  id: Id
  name: string
  uid?: Id
}

/** The answer that a list shows below its question. */
export interface ShownAnswer {
  content: string
  cover: string[]
  create_at: string
  anonymous: Flag
  /** The writer's name. Not every back end sends it. */
  nickname?: string
  discusses_answer_count: number
}

export interface NewsItem {
  id: number
  uuid: string
  news_type: number
  title: string
  /** `files` holds the stored keys, joined in one text. */
  detail: { contnet: string; files?: string }
  /** The beginning of the text, without HTML. */
  priveiw?: string
  cover: string[]
  writer: Person
  anonymous?: Flag
  /** What the viewer has done. `is_like`: liked the item. `is_flow`: collected it. `is_share`: shared it.
   *  `is_subscribe`: followed its author. */
  is_like: Flag
  is_flow: Flag
  is_share?: Flag
  is_subscribe: Flag
  is_view?: Flag
  like_count: number
  collection_number: number
  share_count: number
  comment_count?: number
  comment_number?: number
  popularity?: number
  visits?: number
  vote_info?: Poll
  /** A poll in its older form. `vote`: the options. `votes`: the number of votes for each option, by the option's
   *  text. `my_vote`: the viewer's choice. */
  vote?: string[]
  vote_title?: string
  vote_time?: number
  votes?: Record<string, number>
  my_vote?: string[]
  answer?: ShownAnswer | null
  answer_count?: number
  room?: Partial<Listing> | null
  /** The listing that the item is about. */
  with_room?: { id: Id; name?: string } | null
  circle?: { id: Id; name?: string; title?: string } | null
  topic?: Topic[]
  label?: number
  classification?: { title: string; value: Id }[]
  outer_chain?: OuterChain
  /** One of `viewScope`. */
  view_scope?: number
  /** One of `contentKind`. */
  is_original?: number
  news_at?: Pick<Person, 'id' | 'nickname'>[]
  user_tag?: NewsTag & { tag_count?: number; nextNews?: Pick<NewsItem, 'uuid' | 'title' | 'cover'> | null }
  address_name?: string
  address?: string
  latitude?: Id
  longitude?: Id
  /** One of `charge`. */
  is_charge?: number
  /** In coins. */
  charge_price?: number
  payInfo?: Payers | null
  is_download?: Flag
  video_time?: number
  is_release?: number
  /** Sent to the author only. `release_time`: when a scheduled item will be published. `activity`: the activity for
   *  which it was written. */
  release_time?: string
  activity?: string
  /** The published item that this draft will replace. */
  edits?: string
  /** Sent to the author only: the key of the text that was stored last, see `NewsInWriting`. */
  writing?: string
  /** The author's name, sent in the list of an activity. */
  username?: string
  promote?: string
  comment_user?: Flag
  comment_user_des?: string
  /** The author has blocked the viewer, who therefore can't comment or answer. */
  is_shut_out?: Flag
  created_at: string
}

export interface Payers {
  sum: number
  list: { user_model: Pick<Person, 'avatar'> }[]
}

/** The server sends a question or an answer as a thread: the item itself (`data`), the question of an answer
 *  (`questions`), and all answers to the question (`other_answer`). It sends any other item without a thread. */
export type NewsDetail = (NewsItem & { data?: undefined }) | NewsThread

export interface NewsThread {
  data: NewsItem
  questions?: NewsItem
  other_answer?: NewsItem[]
}

export interface HistoryEntry {
  id: number
  view_at: string
  news: NewsItem
}

export interface LikedEntry {
  created_at: string
  news: NewsItem
}

/** The users who rewarded or bought an item: `count` is the number of them all, `data` may hold only some. */
export type Supporters = Answer<{
  data: { uid?: Id; avatar: string; nickname?: string }[]
  count: number
  /** Whether the entries lead to homepages. */
  is_link: Flag
}>
