/** The entries of feeds, and the codes of their kinds. */
import type { Flag, Id } from './answer'
import type { Circle } from './circle'
import { newsType, type NewsItem, type OuterChain, type Poll, type ShownAnswer } from './news'
import type { Project } from './project'
import type { Listing } from './room'
import type { Person } from './user'

/** The codes of `newsType`, the kind of card that shows a feed entry. The kind of the item is `news_type`, which has
 *  other codes. Exception: in the server's answers for the feed 深度, `newsType` is the kind of the item. `DepthFeed`
 *  converts it. */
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

/** Listings and circle posts have no `uuid`. */
export interface FeedItem {
  id: number
  uuid?: string
  newsType: number
  news_type: number
  title: string
  cover?: string[]
  /** Width divided by height of the first cover, if the server knows it. */
  cover_shape?: number
  detail?: { content: string }
  priveiw?: string
  user?: Person & { is_subscribe: Flag }
  /** The item's id again. The requests to follow the author send it as `news_id`. */
  newsId?: Id
  createdAt: string
  /** `is_like`: the viewer likes the item. `is_follow`: the viewer has collected it. */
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
  is_charge?: number
  view_scope?: number
  institution?: { brandName: string } | null
  vote_info?: Poll
  outer_chain?: OuterChain
  answer?: ShownAnswer | null
  answer_count?: number
  /** Only on circle posts. */
  circlesArticleId?: Id
  uid?: Id
  circle?: Pick<Circle, 'id' | 'title'>
  introduction?: string
  attachments?: string[]
  /** Listings have `handHouse` and its id `roomErshoufangId`, projects have `project` and `roomNewProjectId`. */
  handHouse?: Listing | null
  roomErshoufangId?: number
  withUser?: Id
  project?: (Project & { projectId: Id }) | null
  roomNewProjectId?: number
  /** The viewer has opened the item. */
  is_view?: Flag
}

const cards: Record<number, number> = {
  [newsType.video]: feedType.video,
  [newsType.micro]: feedType.micro,
  [newsType.question]: feedType.question,
  [newsType.answer]: feedType.answer,
  [newsType.vote]: feedType.micro,
}

const isFeedItem = (record: FeedItem | NewsItem): record is FeedItem => 'newsType' in record

/** Gives a `NewsItem` the field names of feeds, which the cards read. */
export function toFeedItem(record: FeedItem | NewsItem): FeedItem {
  if (isFeedItem(record)) {
    const { user } = record
    return user && user.uid === undefined ? { ...record, user: { ...user, uid: user.id } } : record
  }
  const { writer, detail, news_type } = record
  return {
    id: record.id,
    uuid: record.uuid,
    newsType: cards[news_type] ?? feedType.article,
    news_type,
    title: record.title || (record.priveiw ?? ''),
    cover: record.cover,
    detail: { content: detail?.contnet ?? '' },
    priveiw: record.priveiw,
    user: writer && { ...writer, uid: writer.id, is_subscribe: record.is_subscribe },
    createdAt: record.created_at,
    is_like: record.is_like,
    is_follow: record.is_flow,
    is_share: record.is_share ?? false,
    like_number: record.like_count,
    collection_number: record.collection_number,
    share_number: record.share_count,
    comment_number: record.comment_number ?? record.comment_count ?? 0,
    hots: record.popularity ?? 0,
    promote: record.promote,
    promotes: Boolean(record.promote),
    charge_price: record.charge_price,
    is_charge: record.is_charge,
    view_scope: record.view_scope,
    vote_info: record.vote_info,
    outer_chain: record.outer_chain,
    answer: record.answer,
    answer_count: record.answer_count,
    is_view: record.is_view,
  }
}

/** For lists that contain only news items. */
export function toNewsCard(record: FeedItem | NewsItem, time?: string): FeedItem {
  const item = toFeedItem(record)
  return {
    ...item,
    newsType: cards[item.news_type] ?? feedType.article,
    title: item.title || item.priveiw || (item.detail?.content ?? ''),
    createdAt: time ?? ('created_at' in record ? record.created_at : item.createdAt),
  }
}

/** The fields that identify an entry and its author. Each kind of entry has only some of them. */
export type Entry = Partial<
  Pick<FeedItem, 'id' | 'uuid' | 'newsType' | 'circlesArticleId' | 'uid' | 'withUser'> & {
    user: { uid?: Id; id?: Id }
    handHouse: { uuid?: string } | null
  }
>

/** `news_type` in `infoReport` and `infoUninterested`. Elsewhere `news_type` has other codes. */
export const closeKind = { news: 1, circlePost: 2, listing: 3 } as const
/** The choices in `CloseModal`. The reasons for a report are numbered from `firstReason` on. */
export const closeChoice = { dislike: 1, block: 2, report: 3, firstReason: 4 } as const

export interface CloseTarget {
  kind: (typeof closeKind)[keyof typeof closeKind]
  key: Id
  author?: Id
  /** The item's number, for reports on the reader's behaviour. */
  id?: Id
}

export const authorOf = ({ user, withUser, uid }: Entry): Id | undefined =>
  user?.uid || user?.id || withUser || uid || undefined

/** The record that the menu of an entry's × button acts on. Undefined for entries that this menu can't remove, such as
 *  projects. */
export function closeTargetOf(entry: Entry): CloseTarget | undefined {
  const { id, uuid, handHouse, circlesArticleId, newsType: kind } = entry
  const rest = { author: authorOf(entry), id }
  if (uuid) return { kind: closeKind.news, key: uuid, ...rest }
  if (handHouse?.uuid) return { kind: closeKind.listing, key: handHouse.uuid, ...rest }
  // In feeds `circlesArticleId` holds the id of a circle post. Elsewhere `id` does, and the post has no `newsType`.
  const post = circlesArticleId || (kind === undefined ? id : undefined)
  return post ? { kind: closeKind.circlePost, key: post, ...rest } : undefined
}

export function entryKey(entry: Entry): string {
  const target = closeTargetOf(entry)
  return target ? `${target.kind} ${target.key}` : `entry ${entry.id}`
}
