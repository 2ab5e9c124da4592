/** The record that the editors of articles, videos and short texts work on. */
import { isRichText, newsType, type NewsItem } from '@/model/news'
import {
  release,
  contentKind,
  viewScope,
  type NewsInWriting,
  type NewsDraft,
  type PublishOptions,
  type Vote,
} from '@/model/publish'
import { readTime } from '@/utils/dates'
import { isOn, toNum } from '@/utils/flags'
import { formatImages } from '@/utils/image'
import { withoutWatermark } from '@/utils/watermark'

export const HOUR = 3_600_000
export const DAY = 24 * HOUR

export const noVote = (): Vote => ({ vote_title: '', vote: [], vote_time: DAY })

export const defaultOptions = (): PublishOptions => ({
  is_original: contentKind.unstated,
  classification: [],
  user_tag: {},
  label: 0,
  view_scope: viewScope.everyone,
  charge_price: 0,
  release_time: '',
  anonymous: false,
  is_download: false,
  address_name: '',
  address: '',
  longitude: '',
  latitude: '',
})

export const optionsIn = (post: NewsInWriting) =>
  Object.fromEntries(
    Object.keys(defaultOptions()).map((name) => [name, post[name as keyof NewsInWriting]]),
  ) as unknown as PublishOptions

/** Whether the author can still choose the time of publication: only until the item is public. `released` is also true
 *  for an item that is scheduled for a later `time`. */
export const canSchedule = (released: boolean, time = ''): boolean => !released || readTime(time) > Date.now()

/** A new key for a text, see `NewsInWriting`. */
export const newWriting = (): string => `${Date.now()}-${Math.random().toString(36).slice(2)}`

export const emptyNews = (writing = newWriting()): NewsInWriting => ({
  ...defaultOptions(),
  ...noVote(),
  writing,
  title: '',
  content: '',
  type: newsType.article,
  videoSrc: '',
  videoSrcs: '',
  videoDuration: 0,
  files: [],
  uploadList: [],
  ownImage: [],
  drafts: false,
  source: '',
  released: false,
  modify: false,
  modifyId: '',
  room: null,
  circle: '',
  businessShow: {},
  topic: [],
  at_users: [],
  outer_chain: {},
})

/** Converts a stored poll for the editor. A stored poll has an end time, but the editor needs a duration: the time left
 *  in whole hours, or a day if no time is left. */
function voteOf({ vote_title, vote, vote_time }: NewsItem): Vote {
  if (!vote_title || !vote?.length) return noVote()
  const hours = Math.ceil((toNum(vote_time) - Date.now()) / HOUR)
  return { vote_title, vote, vote_time: hours > 0 ? hours * HOUR : DAY }
}

function optionsOf(item: NewsItem): PublishOptions {
  const { user_tag, release_time } = item
  return {
    is_original: toNum(item.is_original),
    classification: item.classification ?? [],
    user_tag: user_tag?.id ? { id: user_tag.id, name: user_tag.name } : {},
    label: toNum(item.label),
    view_scope: toNum(item.view_scope) || viewScope.everyone,
    charge_price: Math.trunc(toNum(item.charge_price)),
    release_time: release_time && readTime(release_time) > Date.now() ? release_time.slice(0, 16) : '',
    anonymous: isOn(item.anonymous),
    is_download: isOn(item.is_download),
    address_name: item.address_name ?? '',
    address: item.address ?? '',
    longitude: item.longitude ?? '',
    latitude: item.latitude ?? '',
  }
}

/** `question` is the one that the item answers. */
export function newsToEdit(item: NewsItem, question?: NewsItem): NewsInWriting {
  const files = item.detail?.files ?? ''
  const cover = item.cover ?? []
  return {
    ...emptyNews(),
    ...optionsOf(item),
    ...voteOf(item),
    ...(item.news_type === newsType.video
      ? { videoSrc: cover[0] ?? '', videoSrcs: files, videoDuration: toNum(item.video_time) }
      : { files: files.split('|-=-|').filter(Boolean) }),
    title: question?.title ?? item.title ?? '',
    content: formatImages(item.detail?.contnet ?? ''),
    type: item.news_type,
    news: question?.uuid,
    uploadList: cover,
    drafts: true,
    source: item.uuid,
    released: toNum(item.is_release) > 0,
    activity: item.activity || undefined,
    room: item.room?.uuid ?? null,
    circle: item.circle?.id ?? '',
    topic: (item.topic ?? []).map(({ title }) => title),
    at_users: item.news_at ?? [],
    outer_chain: item.outer_chain?.type ? item.outer_chain : {},
  }
}

export const voteOptions = ({ vote_title, vote }: Vote) => (vote_title ? vote.filter((option) => option.trim()) : [])

/** Makes the compiler ask for each new option here: the body must have them all. `user_tag` goes as `user_tag_id`, and
 *  `is_download` only with videos. */
type WithOptions = NewsDraft & Record<Exclude<keyof PublishOptions, 'user_tag' | 'is_download'>, unknown>

/** The body of `homeCreate` and `homeCompile`. */
export function publishBody(post: NewsInWriting, covers = post.uploadList): WithOptions {
  const isVideo = post.type === newsType.video
  // A watermark would show the name of an anonymous author.
  const keys = (list: string[]) => list.filter(Boolean).map((key) => (post.anonymous ? withoutWatermark(key) : key))
  const { title, activity, news, outer_chain, room, release_time, view_scope, topic, label } = post
  const { address_name, address, longitude, latitude, vote_title } = post
  return {
    title,
    contnet: post.content,
    news_type: post.type,
    is_release: release.publish,
    write_type: 3,
    is_original: post.type === newsType.question ? contentKind.unstated : post.is_original,
    cover: keys(isVideo ? [post.videoSrc] : covers),
    file: keys(isVideo ? [post.videoSrcs] : post.files),
    circle: toNum(post.circle),
    user_tag_id: post.user_tag.id ?? '',
    at_users: post.at_users.map(({ id }) => id),
    classification: post.classification.map(({ value }) => value),
    anonymous: post.anonymous ? 1 : 0,
    activity,
    news,
    outer_chain,
    room,
    release_time,
    // For other kinds, the price may be left from when the text was an article.
    charge_price: isVideo || isRichText(post.type) ? post.charge_price : 0,
    view_scope,
    topic,
    label,
    address_name,
    address,
    longitude,
    latitude,
    vote: voteOptions(post),
    vote_title,
    vote_time: Date.now() + post.vote_time,
    ...(isVideo && { is_download: post.is_download ? 1 : 0, video_time: post.videoDuration }),
  }
}
