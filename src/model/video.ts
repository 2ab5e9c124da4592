/** `VideoFeed` shows records of the type `Video`. The server sends videos as `NewsItem` or `FeedVideo`, and this file
 *  converts both to `Video`. */
import type { Flag } from './answer'
import type { FeedItem } from './feed'
import { charge, newsType, type NewsItem } from './news'

/** Fields that a `NewsItem` and a `FeedVideo` have under the same names. */
export type VideoExtras = Pick<
  NewsItem,
  | 'is_charge'
  | 'view_scope'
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
  /** The key of the video file, in records that don't have it in `detail`. */
  files?: string
}

export interface FeedVideo extends Omit<FeedItem, 'detail'>, VideoExtras {
  uuid: string
  detail?: { content: string; contnet?: string; files?: string }
  visits?: number
  /** Whether the video may be downloaded. */
  isDelete?: Flag
}

export interface Video extends NewsItem {
  /** The stored key of the video file. */
  file: string
}

/** In seconds: the free preview of a paid video. */
export const FREE_OPENING = 10

export const isUnpaid = ({ is_charge }: Video): boolean => Number(is_charge) === charge.unpaid

/** Keeps only the named fields: a feed holds hundreds of videos. */
const only = <T, K extends keyof T>(record: T, names: readonly K[]) =>
  Object.fromEntries(names.map((name) => [name, record[name]])) as Pick<T, K>

const marks = [
  'is_like',
  'is_share',
  'collection_number',
  'comment_number',
  'comment_user',
  'comment_user_des',
] as const
const terms = ['is_charge', 'view_scope', 'charge_price', 'payInfo', 'is_original', 'label'] as const
const links = ['topic', 'news_at', 'user_tag', 'outer_chain', 'address_name', 'latitude', 'longitude'] as const

const common = (item: (NewsItem & VideoExtras) | FeedVideo) => ({
  ...only(item, ['id', 'uuid', 'title', ...marks, ...terms, ...links]),
  news_type: newsType.video,
  cover: item.cover ?? [],
  detail: { contnet: item.detail?.contnet ?? '' },
  file: item.files || item.detail?.files || '',
})

export const fromNews = (item: NewsItem): Video => ({
  ...common(item),
  ...only(item, ['is_subscribe', 'is_flow', 'is_download', 'like_count', 'share_count', 'popularity']),
  ...only(item, ['created_at', 'with_room', 'circle']),
  writer: only(item.writer ?? {}, ['id', 'nickname', 'avatar']),
})

export function fromRecommended(item: FeedVideo): Video {
  const { uid = 0, nickname = '', avatar = '', is_subscribe = 0 } = item.user ?? {}
  return {
    ...common(item),
    writer: { id: uid, nickname, avatar },
    is_subscribe,
    is_flow: item.is_follow,
    is_download: item.isDelete,
    like_count: item.like_number,
    share_count: item.share_number,
    popularity: item.hots,
    created_at: item.createdAt,
  }
}

/** "01:05"; the fraction of a second is dropped. */
export const clockText = (seconds: number): string =>
  [seconds / 60, seconds % 60].map((part) => String(Math.floor(part)).padStart(2, '0')).join(':')
