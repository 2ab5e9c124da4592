/** The feeds of the home page and of the messages tab. */
import { postType } from '../../src/model/circle'
import { feedType, type FeedItem } from '../../src/model/feed'
import { newsType } from '../../src/model/news'
import { lightRow } from '../../src/utils/lightRow'
import type { Ask } from '../answers'
import { pageRows } from '../lists'
import { personById } from './agencyViews'
import { isShownOutside, posts } from './circlePosts'
import { findClub } from './circles'
import type { Post } from './circleTypes'
import { showPost } from './circleViews'
import { elapsed } from './elapsed'
import { Marks } from './reactions'
import { items, type Item } from './news'
import '../samples/circleSamples'
import { recommendedSlots } from '../samples/newsSamples'
import { showFeedCard, type Card } from './newsViews'
import { isWanted } from './newsRights'
import type { User, Viewer } from './people'
import { estates } from './projects'
import type { Estate } from './projectTypes'
import { isPromoted } from './promotions'
import { estateCard } from './projectViews'
import { apart, follows } from './relations'
import { isOnSale, onShelf, rooms, rowOf } from './rooms'
import type { Room } from './roomTypes'
import { roomCard } from './roomViews'

/** What readers have hidden in the feeds, apart from news items. */
export const hiddenRecords = new Marks()

/** A listing, project or circle post in a feed. */
interface Other {
  record: object
  wanted(me: Viewer): boolean
  show(me: Viewer): FeedItem
}
type Entry = Item | Item[] | Other

const counters = { like_number: 0, collection_number: 0, share_number: 0, comment_number: 0 }
const record = (id: number, created_at: string, hots: unknown): FeedItem => ({
  id,
  newsType: feedType.room,
  news_type: newsType.article,
  title: '',
  createdAt: elapsed(new Date(created_at).getTime()),
  is_like: 0,
  is_follow: 0,
  is_share: 0,
  ...counters,
  hots: Number(hots ?? 0),
  handHouse: null,
  roomErshoufangId: 0,
  project: null,
  roomNewProjectId: 0,
})

const homeEntry = (room: Room): Other => ({
  record: room,
  wanted: (me) => onShelf(room) && !hiddenRecords.has(me, room.id) && !apart(me, { id: rowOf(room).keeper }),
  show(me) {
    const handHouse = roomCard(room, me)
    return {
      ...record(room.id, room.created_at, handHouse.hots),
      handHouse,
      roomErshoufangId: room.id,
      withUser: rowOf(room).keeper,
    }
  },
})
const homes = rooms.filter(onShelf).map(homeEntry)

const projectEntry = (project: Estate): Other => ({
  record: project,
  wanted: (me) => isOnSale(project) && !hiddenRecords.has(me, project.id),
  show: () => ({
    ...record(project.id, project.created_at, project.hots),
    project: { ...estateCard(project), projectId: project.id },
    roomNewProjectId: project.id,
  }),
})
const projects = estates.filter(({ fresh }) => fresh).map(projectEntry)

const postEntry = (post: Post): Other => ({
  record: post,
  wanted: (me) => posts.includes(post) && isShownOutside(post, me) && !hiddenRecords.has(me, post.id),
  show(me) {
    const { content, images, attachments, uid } = showPost(post, me)
    return {
      ...record(post.id, post.created_at, post.heat),
      newsType: feedType.circle,
      title: content,
      introduction: content,
      cover: images,
      attachments,
      circlesArticleId: post.id,
      uid,
      user: post.anonymous ? undefined : { ...personById(post.by), is_subscribe: follows.has(me, post.by) },
      circle: { id: post.club, title: findClub(post.club)!.title },
    }
  },
})
const opening = '老小区加装电梯'
const circlePosts = posts
  .filter(({ type, clock, homework, content }) => type === postType.post && !clock && !homework && content.length > 30)
  .toSorted((a, b) => Number(b.content.startsWith(opening)) - Number(a.content.startsWith(opening)))
  .map(postEntry)

const others: Record<'room' | 'project' | 'circle', Other[]> = { room: homes, project: projects, circle: circlePosts }

/** Puts listings, projects and circle posts in place of the slots that name these kinds. */
function fill(slots: typeof recommendedSlots): Entry[] {
  const used = { room: 0, project: 0, circle: 0 }
  return slots.flatMap((slot): Entry[] => {
    if (typeof slot !== 'string') return [slot]
    const other = others[slot][used[slot]++]
    return other ? [other] : []
  })
}
const arranged = fill(recommendedSlots)
const initialItems = new Set(items)

const isItem = (entry: Entry): entry is Item => 'news_type' in entry
const isWantedEntry = (entry: Entry, me: Viewer) =>
  Array.isArray(entry) || ('wanted' in entry ? entry.wanted(me) : isWanted(entry, me))

function show(entry: Entry, me: Viewer): FeedItem | Card[] {
  if (Array.isArray(entry)) return entry.filter((item) => isWanted(item, me)).map((item) => showFeedCard(item, me))
  return 'wanted' in entry ? entry.show(me) : showFeedCard(entry, me)
}

const pageOf = (entries: Entry[], ask: Ask) =>
  pageRows(
    entries.filter((entry) => isWantedEntry(entry, ask.me)),
    ask,
  ).map((entry) => lightRow(show(entry, ask.me)))

const promotedEntries = (): Entry[] => [
  ...items.filter(isPromoted),
  ...rooms.filter(isPromoted).map(homeEntry),
  ...estates.filter(isPromoted).map(projectEntry),
  ...posts.filter(isPromoted).map(postEntry),
]

/** Moves news items that match the reader's interests forward. Items change places only with items of the same kind, so
 *  the feed keeps its mix of articles, videos and other kinds. */
function suited({ interest = '' }: User): Entry[] {
  const interests = interest.split('、')
  const isOther = ({ classification }: Item) => !classification.some(({ title }) => interests.includes(title))
  const sorted = arranged.filter(isItem).toSorted((a, b) => Number(isOther(a)) - Number(isOther(b)))
  const queues = Object.values(newsType).map((kind) => sorted.filter(({ news_type }) => news_type === kind))
  return arranged.map((entry) => (isItem(entry) ? queues[entry.news_type]!.shift()! : entry))
}

export function recommendedPage(ask: Ask) {
  const others = [
    ...items.filter((item) => !initialItems.has(item)),
    ...(ask.me?.interest ? suited(ask.me) : arranged),
  ].filter((entry) => isWantedEntry(entry, ask.me) && !isPromoted('record' in entry ? entry.record : entry))
  // An answer's card also shows its question, which then needs no card of its own.
  const answered = new Set(others.map((entry) => isItem(entry) && entry.question))
  return pageOf([...promotedEntries(), ...others.filter((entry) => !isItem(entry) || !answered.has(entry.id))], ask)
}

/** Spreads the entries so that neighbours are rarely about the same question. */
function inTurn(talks: Item[]): Item[] {
  const placed = new Map<number, number>()
  const roundOf = ({ id, question = id }: Item) => {
    const round = placed.get(question) ?? 0
    placed.set(question, round + 1)
    return round
  }
  const inRounds = talks.map((item) => ({ item, round: roundOf(item) }))
  return inRounds.toSorted((a, b) => a.round - b.round).map(({ item }) => item)
}

export function questionsPage(ask: Ask): FeedItem[] {
  const talks = inTurn(
    items.filter(({ news_type }) => news_type === newsType.question || news_type === newsType.answer),
  )
  const between = homes.flatMap((room, at) => (projects[at] ? [room, projects[at]] : [room]))
  const mixed = talks.flatMap((item, at): Entry[] =>
    at % 3 === 2 ? [item, ...between.slice((at - 2) / 3, (at + 1) / 3)] : [item],
  )
  return pageOf(mixed, ask) as FeedItem[]
}

/** Mixes the items with circle posts, homes and projects. */
export function mixedPage(ask: Ask, rows: Item[]): FeedItem[] {
  const kinds = ['circle', 'room', 'project'] as const
  const slots = rows.flatMap((item, at) => (at % 3 === 2 ? [item, kinds[((at - 2) / 3) % 3]!] : [item]))
  return pageOf(fill(slots), ask) as FeedItem[]
}

export const latestItems = (ask: Ask, ...kinds: number[]): Item[] =>
  pageRows(
    items.filter((item) => kinds.includes(item.news_type) && isWanted(item, ask.me)),
    ask,
  )
