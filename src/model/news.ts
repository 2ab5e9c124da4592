import type { Answer, Flag, Id } from './answer'
import type { Circle } from './circle'
import type { Listing, Project } from './room'
import type { Person } from './user'

/** `news_type`: what a news item is, everywhere but in the cards of feeds and own lists. */
export const newsType = { article: 0, video: 1, micro: 2, question: 3, answer: 4, vote: 5 } as const

/** Only articles are HTML; the bodies of all other kinds are plain text. */
export const isRichText = (type?: number): boolean => type === newsType.article || type === newsType.vote

/** In coins. */
export const HIGHEST_PRICE = 200
/** In seconds: only a longer video may have a price, and none is longer than the longest. */
export const SHORTEST_PAID = 60
export const LONGEST_VIDEO = 600

/** `newsType`: which card shows a feed entry. Not the codes of `news_type`. */
export const feedType = {
  article: 0,
  circle: 1,
  micro: 2,
  question: 3,
  answer: 4,
  room: 5,
  video: 6,
  notifiedVideo: 7,
} as const

/** `is_charge`: `unpaid` is paid content that the viewer has not bought. */
export const charge = { free: 0, paid: 1, unpaid: 3 } as const

/** `is_release` of what is sent. */
export const release = { draft: 0, publish: 1 } as const
/** `is_release` in the author's own lists: `scheduled` still waits for its time. */
export const workState = { scheduled: 1, published: 2 } as const

/** `action` of `actionNews`. */
export const behaviour = {
  like: 1,
  collect: 2,
  dislike: 4,
  unlike: 6,
  uncollect: 7,
  share: 11,
  comment: 12,
} as const

/** `action` of `actionHots`. Not the codes of `actionNews`. */
export const heat = { open: 1, comment: 2, chat: 4, follow: 7, unfollow: 10 } as const

type Values<T> = T[keyof T]
export type Behaviour = Values<typeof behaviour>
export type Heat = Values<typeof heat>

/** A poll as the vote panel shows it. */
export interface Poll {
  id: Id
  title: string
  option: { title: string; count: number }[]
  /** The position of the viewer's choice, -1 for none. */
  is_vote: number
  /** The deadline. */
  e_time: string
}

/** What an item links to; without a `type` there is nothing to show. */
export interface OuterChain {
  type?: 'room' | 'circle' | 'video' | 'taobao' | 'jd'
  /** What the link named. */
  id?: Id
  roomInfo?: Pick<Listing, 'uuid' | 'cover' | 'name' | 'JYLX' | 'ZJ' | 'SJ'> & Partial<Pick<Listing, 'LRLX'>>
  circleInfo?: Pick<Circle, 'id' | 'avatar' | 'title' | 'number_people'>
  videoInfo?: { uuid: string; cover: string[]; title: string }
  url?: string
}

export interface Topic {
  id: Id
  title: string
  /** How many discussions use it. */
  usage_frequency?: number
}

/** An author's collection of items. */
export interface NewsTag {
  id: Id
  name: string
  uid?: Id
}

/** A news item of the REST endpoints. */
export interface NewsItem {
  id: number
  uuid: string
  news_type: number
  title: string
  /** `files` joins the stored keys in one text. */
  detail: { contnet: string; files?: string }
  /** The plain text of micro-posts. */
  priveiw?: string
  cover: string[]
  writer: Person
  anonymous?: Flag
  /** Whether the viewer has liked, collected and shared it, and follows the author. */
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
  /** The older form of a poll: option texts, the count of each, and what the viewer chose. */
  vote?: string[]
  vote_title?: string
  vote_time?: number
  votes?: Record<string, number>
  my_vote?: string[]
  room?: Partial<Listing> | null
  /** The listing that a video is about. */
  with_room?: { id: Id; name?: string } | null
  circle?: { id: Id; name?: string; title?: string } | null
  topic?: Topic[]
  label?: number
  classification?: { title: string; value: Id }[]
  outer_chain?: OuterChain
  /** 1 everyone, 3 followers only. */
  view_scope?: number
  /** 0 none, 1 原创, 2 二创, 3 转载 */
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
  /** For the author: when it is to appear, and the activity that it was written for. */
  release_time?: string
  activity?: string
  /** The author's name, in the list of an activity. */
  username?: string
  promote?: string
  promotes?: Flag
  comment_user?: Flag
  comment_user_des?: string
  created_at: string
}

/** Who has paid for an item. */
export interface Payers {
  sum: number
  list: { user_model: Pick<Person, 'avatar'> }[]
}

/** An entry of the feeds and of the author's own lists. Listings and circle posts have no `uuid`. */
export interface FeedItem {
  id: number
  uuid?: string
  newsType: number
  news_type: number
  title: string
  cover?: string[]
  /** Width / height of the first cover; only some back ends tell it. */
  cover_shape?: number
  detail?: { content: string }
  priveiw?: string
  user?: Person & { is_subscribe: Flag }
  /** Goes out as `news_id` when the author is followed. */
  newsId?: Id
  createdAt: string
  /** `is_follow`: the viewer has collected it. */
  is_like: Flag
  is_follow: Flag
  is_share: Flag
  like_number: number
  collection_number: number
  share_number: number
  comment_number: number
  hots: number
  promote?: string
  promotes?: Flag
  charge_price?: number
  institution?: { brandName: string } | null
  vote_info?: Poll
  outer_chain?: OuterChain
  answer?: {
    content: string
    cover: string[]
    create_at: string
    anonymous: Flag
    discusses_answer_count: number
  } | null
  answer_count?: number
  /** Circle posts. */
  circlesArticleId?: Id
  uid?: Id
  circle?: Pick<Circle, 'id' | 'title'>
  introduction?: string
  attachments?: string[]
  /** Listings and new homes; the id of the one that is not shown is 0. */
  handHouse?: Listing | null
  roomErshoufangId?: number
  withUser?: Id
  project?: (Project & { projectId: Id }) | null
  roomNewProjectId?: number
  /** The record this item was made from, for those who need the original. */
  raw?: NewsItem
}

/** One of the author's items, as the creator centre lists it. */
export interface OwnWork extends FeedItem {
  uuid: string
  /** Greater than 0 while pinned. */
  time_sort: number
  show_number?: number
  pv_number?: number
  promote_number?: number
  video_time?: number
  is_release?: number
  /** The text check has turned it down. */
  is_refused?: Flag
  user_tag_relation_model?: { id: Id } | null
}

/** What both forms of a video call by the same names. */
export type VideoExtras = Pick<
  NewsItem,
  | 'is_charge'
  | 'charge_price'
  | 'payInfo'
  | 'is_original'
  | 'label'
  | 'topic'
  | 'news_at'
  | 'user_tag'
  | 'outer_chain'
  | 'address_name'
  | 'latitude'
  | 'longitude'
  | 'comment_user'
  | 'comment_user_des'
> & {
  /** The stored key, where it does not lie in `detail`. */
  files?: string
}

/** A feed item with the details of a video, for the video pages. */
export interface FeedVideo extends Omit<FeedItem, 'detail'>, VideoExtras {
  uuid: string
  detail?: { content: string; contnet?: string; files?: string }
  visits?: number
  /** Whether it may be downloaded. */
  isDelete?: Flag
}

/** Questions and answers come with their thread, all other items as they are. */
export type NewsDetail = (NewsItem & { data?: undefined }) | NewsThread

export interface NewsThread {
  data: NewsItem
  questions?: NewsItem
  other_answer?: NewsItem[]
}

/** What the editors send; each leaves out what its kind lacks. */
export interface NewsDraft {
  title: string
  contnet: string
  news_type: number
  is_release: Values<typeof release>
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

interface Reply {
  id: number
  comment_content: string
  is_like: Flag
  like_count: number
  created_at: string
}

/** A reply under a reply, with the people's fields beside the text. */
export interface ReplyPreview extends Reply {
  comment_user_id: Id
  comment_user_nickname: string
  comment_user_avatar: string
  comment_parent?: Id
  parent_user_id?: Id
  parent_user_nickname?: string
}

export interface NewsComment extends Reply {
  comment_user: {
    comment_user_id: Id
    comment_user_nickname: string
    comment_user_avatar: string
    /** Place names joined by "-". */
    address?: string
  }
  /** Greater than 0 while pinned. */
  comment_order?: number
  parent_id?: Id
  children?: NewsComment[]
  priview?: ReplyPreview[]
}

/** One of the user's own comments, or one that others wrote on the user's items. */
export interface CommentEntry {
  id: number
  comment_content: string
  created_at?: string
  news?: NewsItem
  writer?: Person
  comment_parent_user?: Person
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

/** What the report form sends; `report_file` are stored keys. */
export interface Report {
  report_reason1: string
  report_reason2: string
  report_desc: string
  report_file?: string[]
  report_user: string
  report_card?: string
  report_phone: string
}

export interface ReportEntry extends Pick<Report, 'report_reason1' | 'report_reason2'> {
  id: number
  report_desc?: string
  created_at: string
  news?: NewsItem
  /** Of the user that it is about. */
  nickname?: string
}

/** A creation activity. */
export interface Activity {
  uuid: string
  title: string
}

/** Some of those who rewarded or bought an item; `count` is their total. */
export type Supporters = Answer<{
  data: { uid?: Id; avatar: string; nickname?: string }[]
  count: number
  /** Whether the entries lead to homepages. */
  is_link: Flag
}>
