/** News items of all kinds: articles, videos, micro-posts, questions, answers and polls. */
import { itemAddress } from '../../src/model/itemAddress'
import { newsType, type Link } from '../../src/model/news'
import { contentKind, viewScope } from '../../src/model/publish'
import { Marks } from './reactions'
import { find, sequence, uuidOf } from './seed'
import { themes } from '../samples/themes'

export interface Item {
  id: number
  uuid: string
  news_type: number
  by: number
  /** The idempotency keys with which editors have sent this text, the latest first. A retry sends the same key. */
  writings?: string[]
  agency?: number
  title: string
  /** HTML of an article or a poll, plain text of the others. */
  body: string
  cover: string[]
  files: string[]
  /** When it appears, in milliseconds: later than now for a scheduled item. */
  at: number
  draft?: boolean
  /** Set when the item is removed from `items`, since feeds may still hold it. */
  deleted?: boolean
  anonymous?: boolean
  /** The question that an answer belongs to. */
  question?: number
  /** The anonymous asker of a deleted question, who stays anonymous in comments on this answer. */
  asker?: number
  topics: number[]
  mentioned: number[]
  /** The mentioned users who have been notified. */
  told?: number[]
  /** A draft that the text check has turned down. */
  refused?: boolean
  /** A draft that keeps an edit of this published item. */
  editOf?: number
  classification: { title: string; value: number | string }[]
  is_original: number
  label: number
  view_scope: number
  /** In coins. */
  price: number
  poll?: Poll
  outer_chain?: Link
  room?: number | string
  circle?: number
  activity?: string
  place?: { address_name: string; address: string; longitude: number | string; latitude: number | string }
  tag?: number
  is_download: boolean
  video_time: number
  promote?: string
  /** The message that refuses comments by users who don't follow the author. */
  restricted?: string
  /** When the author pinned it. */
  pinned: number
  heat: number
  reads: number
  /** What users did before the back end started. */
  earlier: Record<'like' | 'collect' | 'share', number>
}

interface Poll {
  id: number
  title: string
  options: { title: string; earlier: number }[]
  /** How long users can vote after the item's release, in milliseconds. */
  lasts: number
  /** The choice of each user. */
  ballots: Map<number, number>
}

export interface NewsTopic {
  id: number
  title: string
}

/** A collection of works (合集). */
export interface Tag {
  id: number
  name: string
  uid: number
}

export const likes = new Marks()
export const collections = new Marks()
export const shares = new Marks()
export const visits = new Marks()
export const purchases = new Marks()
export const rewards = new Marks()
export const hiddenItems = new Marks()

const nextItem = sequence(10_001)
const nextPoll = sequence(15_001)
const nextTopic = sequence(16_001)
const nextTag = sequence(17_001)

export const topics: NewsTopic[] = [
  ...themes.map(({ topic }) => topic),
  '换房手记',
  '买房&租房',
  'C#工程师的新家',
  '新年搬家计划',
].map((title) => ({ id: nextTopic(), title }))
const topicsById = new Map(topics.map((topic) => [topic.id, topic]))

export function topicCalled(title: string): NewsTopic {
  const existing = topics.find((one) => one.title === title)
  if (existing) return existing
  const topic = { id: nextTopic(), title }
  topics.push(topic)
  topicsById.set(topic.id, topic)
  return topic
}

export const tags: Tag[] = []

export const newTag = (name: string, uid: number): Tag => {
  const tag = { id: nextTag(), name, uid }
  tags.push(tag)
  return tag
}

export function newItem(values: Partial<Item> & Pick<Item, 'news_type' | 'by'>): Item {
  const id = nextItem()
  return {
    id,
    uuid: uuidOf('news', id),
    title: '',
    body: '',
    cover: [],
    files: [],
    at: Date.now(),
    topics: [],
    mentioned: [],
    classification: [],
    is_original: contentKind.unstated,
    label: 0,
    view_scope: viewScope.everyone,
    price: 0,
    is_download: false,
    video_time: 0,
    pinned: 0,
    heat: 0,
    reads: 0,
    earlier: { like: 0, collect: 0, share: 0 },
    ...values,
  }
}

export const newPoll = (title: string, options: string[], lasts: number): Poll => ({
  id: nextPoll(),
  title,
  options: options.map((option) => ({ title: option, earlier: 0 })),
  lasts,
  ballots: new Map(),
})

/** Latest first; the samples fill it. */
export const items: Item[] = []

export const pollEnd = ({ poll, draft, at }: Item) => (draft ? Date.now() : at) + (poll?.lasts ?? 0)

const found = new Map<string, Item>()
/** Results are cached, since lists look up the question of every answer. */
export function itemOf(key: unknown): Item | undefined {
  const item = found.get(String(key)) ?? find(items, key)
  if (item) found.set(String(key), item)
  return item?.deleted ? undefined : item
}
export const topicOf = (id: number) => topicsById.get(id)
export const tagOf = (key: unknown) => find(tags, key)

export const isPublished = (item: Item) => !item.draft && !item.deleted && item.at <= Date.now()
export const answersTo = (question: Item) => items.filter((item) => item.question === question.id && isPublished(item))

/** Polls count as micro-posts here, and answers as questions. */
const listedAs: Record<number, number> = { [newsType.vote]: newsType.micro, [newsType.answer]: newsType.question }
/** `kind` -1 stands for all kinds. */
export const isOfKind = ({ news_type }: Item, kind: number) =>
  kind < 0 || news_type === kind || listedAs[news_type] === kind

/** The total heat of a user's items. Anonymous ones don't count: a rising total would reveal their writer. */
export const heatOf = ({ id }: { id: number }) =>
  items.reduce((sum, item) => (item.by === id && isPublished(item) && !item.anonymous ? sum + item.heat : sum), 0)

export function pageOfItem({ news_type, uuid }: Item): string {
  const { route, query } = itemAddress(news_type, uuid)
  return `/${route}?${new URLSearchParams(query)}`
}
