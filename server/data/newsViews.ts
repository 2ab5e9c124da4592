/** News items as the app gets them: as a card, or whole. */
import dayjs from 'dayjs'
import type { Work } from '../../src/model/creator'
import { feedType } from '../../src/model/feed'
import { isRichText, newsType, type NewsItem, type Poll } from '../../src/model/news'
import { openingOf } from '../../src/model/outsiders'
import type { Person } from '../../src/model/user'
import type { FeedVideo } from '../../src/model/video'
import { textAsHtml } from '../../src/utils/escapeHtml'
import { cut } from '../../src/utils/written'
import { videoOpening } from '../videoOpenings'
import { authorFor, personOf } from './agencyViews'
import { findClub } from './circles'
import { commentRefusal, commentsFor } from './commentRules'
import { elapsed } from './elapsed'
import { linkCard } from './linkCards'
import {
  itemsTagged,
  isListedFor,
  isMine,
  isUnnamed,
  isPaidFor,
  isShutOut,
  isUnsigned,
  titleOf,
  topicsOf,
} from './newsRights'
import {
  answersTo,
  collections,
  itemOf,
  likes,
  pollEnd,
  purchases,
  rewards,
  shares,
  tagOf,
  visits,
  type Item,
} from './news'
import { isPromoted } from './promotions'
import { people, userOf, type User, type Viewer } from './people'
import { sampleShape } from './pictures'
import { follows } from './relations'
import { findRoom, onShelf } from './rooms'
import { JOINT } from './roomTypes'
import { chance, stamp } from './seed'

/** A card contains some values under several names, since the pages read different names. */
export type Card = NewsItem & Work & FeedVideo

const flag = (value: unknown) => (value ? 1 : 0)

const entities: Record<string, string> = { nbsp: ' ', lt: '<', gt: '>', quot: '"', '#39': "'", '#61': '=', amp: '&' }

export const plainBody = ({ news_type, body }: Pick<Item, 'news_type' | 'body'>) =>
  isRichText(news_type)
    ? body
        .replace(/<\/(p|h\d|li|tr)>/g, '\n')
        // The `$` keeps this fast for texts with many "<" but no ">": otherwise each "<" would start a search through
        // the rest.
        .replace(/<\/?[a-z!][^>]*(>|$)/gi, '')
        .replace(/&(nbsp|lt|gt|quot|#39|#61|amp);/g, (_, name: string) => entities[name]!)
        .replace(/\n{2,}/g, '\n')
        .trim()
    : body.trim()

const tally = (item: Item, what: 'like' | 'collect' | 'share', marks: typeof likes) =>
  item.earlier[what] + marks.count(item.id)

export const answersFor = (question: Item, me: Viewer) => answersTo(question).filter((one) => isListedFor(one, me))

export const anonymousPerson: Person = { id: 0, uid: 0, nickname: '匿名用户', avatar: '' }

/** Shows an anonymous user without the name, even to that same user, who might otherwise think that all readers see it.
 *  Only that user gets the user id, by which the app recognises the user's own items and comments. */
const unnamed = ({ id, ip_city }: User, me: Viewer): Person => ({
  ...anonymousPerson,
  ip_city,
  ...(id === me?.id && { id, uid: id }),
})
function writerOf(item: Item, me: Viewer): Person {
  const user = userOf(item.by)!
  return item.anonymous ? unnamed(user, me) : authorFor(user, item.agency)
}
/** The name and picture of the user `by` for a comment, a like or another action on the item. If `isUnnamed`, the user
 *  appears as anonymous. */
export function speakerOn(item: Item | undefined, by: number, me: Viewer): Person {
  if (item && isUnnamed(item, by)) return unnamed(userOf(by)!, me)
  return item?.by === by ? writerOf(item, me) : by ? personOf(userOf(by)!) : anonymousPerson
}

export const showPoll = (item: Item, me: Viewer): Poll | undefined => {
  const { poll } = item
  if (!poll) return undefined
  const votes = [...poll.ballots.values()]
  return {
    id: poll.id,
    title: poll.title,
    option: poll.options.map(({ title, earlier }, at) => ({
      title,
      count: earlier + votes.filter((choice) => choice === at).length,
    })),
    is_vote: poll.ballots.get(me?.id ?? 0) ?? -1,
    e_time: stamp(pollEnd(item)),
  }
}

/** The older form of a poll, which the editors read. */
function flatPoll(item: Item, me: Viewer) {
  const poll = showPoll(item, me)
  if (!poll) return {}
  return {
    vote: poll.option.map(({ title }) => title),
    vote_title: poll.title,
    vote_time: pollEnd(item),
    votes: Object.fromEntries(poll.option.map(({ title, count }) => [title, count])),
    my_vote: poll.option.filter((_, at) => at === poll.is_vote).map(({ title }) => title),
  }
}

/** The answer that the card of a question or an answer shows. */
function threadOf(item: Item, me: Viewer): Pick<Work, 'answer' | 'answer_count'> {
  if (item.news_type !== newsType.question && item.news_type !== newsType.answer) return {}
  const question = item.news_type === newsType.question ? item : itemOf(item.question)
  const answers = question ? answersFor(question, me) : []
  const shown = item.news_type === newsType.answer ? item : answers.toSorted((a, b) => b.heat - a.heat)[0]
  return {
    answer: shown
      ? {
          content: bodyOf(shown, me),
          cover: coverOf(shown, me),
          create_at: elapsed(shown.at),
          anonymous: flag(shown.anonymous),
          nickname: writerOf(shown, me).nickname,
          discusses_answer_count: commentsFor(shown, me).length,
        }
      : null,
    answer_count: answers.length,
  }
}

export const filesOf = (item: Item, me: Viewer) => {
  if (isPaidFor(item, me)) return item.files
  return item.news_type === newsType.video ? item.files.flatMap((key) => videoOpening(key, item.video_time)) : []
}

/** Articles, polls and videos have a real cover, which readers see without paying. For other items, `cover` holds the
 *  pictures of the content: readers who haven't paid get only the first one. */
export function coverOf(item: Item, me: Viewer): string[] {
  const hasCover = isRichText(item.news_type) || item.news_type === newsType.video
  return hasCover || isPaidFor(item, me) ? item.cover : item.cover.slice(0, 1)
}

const feedKinds: Record<number, number> = {
  [newsType.article]: feedType.article,
  [newsType.video]: feedType.video,
  [newsType.micro]: feedType.micro,
  [newsType.question]: feedType.question,
  [newsType.answer]: feedType.answer,
  [newsType.vote]: feedType.micro,
}

export function showCard(item: Item, me: Viewer): Card {
  const writer = writerOf(item, me)
  const is_subscribe = flag(follows.has(me, item.by) && writer.id)
  const text = cut(plainBody({ ...item, body: bodyOf(item, me) }), item.news_type ? 500 : 100)
  const like = tally(item, 'like', likes)
  const share = tally(item, 'share', shares)
  const comments = commentsFor(item, me).length
  const collected = flag(collections.has(me, item.id))
  const brand = writer.mechanism?.PPMC
  const promote = item.promote ?? (isPromoted(item) ? `promote-${item.id}` : undefined)
  return {
    id: item.id,
    uuid: item.uuid,
    newsId: item.id,
    news_type: item.news_type,
    newsType: feedKinds[item.news_type]!,
    title: titleOf(item, me),
    priveiw: text,
    detail: {
      contnet: text,
      content: text,
      files: item.news_type === newsType.video ? filesOf(item, me).join(JOINT) : '',
    },
    cover: coverOf(item, me),
    cover_shape: sampleShape(item.cover[0]),
    writer,
    user: { ...writer, is_subscribe },
    institution: brand ? { brandName: brand } : null,
    anonymous: flag(item.anonymous),
    created_at: elapsed(item.at),
    createdAt: elapsed(item.at),
    is_like: flag(likes.has(me, item.id)),
    is_flow: collected,
    is_follow: collected,
    is_share: flag(shares.has(me, item.id)),
    is_subscribe,
    is_view: flag(visits.has(me, item.id)),
    like_count: like,
    like_number: like,
    collection_number: tally(item, 'collect', collections),
    share_count: share,
    share_number: share,
    comment_count: comments,
    comment_number: comments,
    popularity: item.heat,
    hots: item.heat,
    visits: item.reads,
    charge_price: item.price,
    is_charge: isPaidFor(item, me) ? flag(item.price) : 3,
    view_scope: item.view_scope,
    promote,
    promotes: flag(promote),
    vote_info: showPoll(item, me),
    ...flatPoll(item, me),
    outer_chain: item.outer_chain && linkCard(item.outer_chain, me),
    video_time: item.video_time,
    is_download: flag(item.is_download),
    isDelete: flag(item.is_download),
    is_original: item.is_original,
    label: item.label,
    ...threadOf(item, me),
    is_release: flag(!item.draft),
    time_sort: item.pinned,
    show_number: item.reads * 4,
    pv_number: item.reads,
    promote_number: flag(promote),
    user_tag_relation_model: item.tag && !isUnsigned(item, me) ? { id: item.tag } : null,
  }
}

/** Feed cards show the title. An item without one has its text there. */
export const showFeedCard = (item: Item, me: Viewer): Card => {
  const card = showCard(item, me)
  return { ...card, title: card.title || card.priveiw! }
}

function opening(item: Item): string {
  const text = openingOf(plainBody(item))
  return isRichText(item.news_type) ? textAsHtml(text) : text
}

/** A video's text is only its description, and free. */
export const bodyOf = (item: Item, me: Viewer) =>
  isPaidFor(item, me) || item.news_type === newsType.video ? item.body : opening(item)

const markedBy = (item: Item, marks: typeof likes) => marks.to(item.id).flatMap(({ by }) => userOf(by) ?? [])

/** The users to show as those who have liked or shared the item. `earlier` is the number of likes or shares that a
 *  sample item has from the start. Nobody has really given these, so the function picks users for them. */
export function usersBehind(item: Item, marks: typeof likes, earlier: number): User[] {
  const since = markedBy(item, marks)
  const start = chance(item.id, 31, people.length)
  const before = [...people.slice(start), ...people.slice(0, start)].filter(
    (user) => user.introduction && user.id !== item.by && !since.includes(user),
  )
  return [...since, ...before.slice(0, earlier)]
}
export const buyersOf = (item: Item) => (item.price ? markedBy(item, purchases) : [])
export const supportersOf = (item: Item) => markedBy(item, rewards)

function collectionOf(item: Item, me: Viewer): Pick<NewsItem, 'user_tag'> {
  const tag = tagOf(item.tag)
  if (!tag || isUnsigned(item, me)) return {}
  const series = itemsTagged(tag.id, me)
  const next = series[series.indexOf(item) + 1]
  const nextNews = next ? { uuid: next.uuid, title: titleOf(next, me), cover: coverOf(next, me) } : null
  return { user_tag: { ...tag, tag_count: series.length, nextNews } }
}

function linksOf(item: Item): Pick<Card, 'circle' | 'with_room'> {
  const title = findClub(item.circle)?.title ?? ''
  const room = findRoom(item.room)
  const circle = item.circle ? { id: item.circle, title, name: title } : undefined
  return { circle, with_room: room && onShelf(room) ? { id: room.id, name: room.name } : null }
}

type ForEditing = Pick<NewsItem, 'release_time' | 'activity' | 'edits' | 'room' | 'writing'>
const forEditing = ({ at, activity, room, editOf, writings }: Item): ForEditing => ({
  writing: writings?.[0] ?? '',
  release_time: at > Date.now() ? dayjs(at).format('YYYY-MM-DD HH:mm') : '',
  activity,
  edits: itemOf(editOf)?.uuid,
  room: room ? { uuid: String(room) } : null,
})

export function showItem(item: Item, me: Viewer): Card {
  const buyers = buyersOf(item)
  const closed = commentRefusal(item, me)
  return {
    ...showCard(item, me),
    title: titleOf(item, me),
    created_at: dayjs(item.at).format('YYYY-MM-DD HH:mm'),
    detail: {
      contnet: bodyOf(item, me),
      content: '',
      files: filesOf(item, me).join(JOINT),
    },
    news_at: item.mentioned.flatMap((id) => userOf(id) ?? []).map(({ id, nickname }) => ({ id, nickname })),
    topic: topicsOf(item, me),
    classification: item.classification,
    ...item.place,
    ...collectionOf(item, me),
    ...(isMine(item, me) && forEditing(item)),
    ...linksOf(item),
    payInfo: buyers.length
      ? {
          sum: buyers.length,
          list: buyers.slice(0, 8).map(({ id }) => ({ user_model: { avatar: speakerOn(item, id, me).avatar } })),
        }
      : null,
    comment_user: flag(!closed),
    comment_user_des: closed ?? '',
    is_shut_out: flag(me && isShutOut(item, me.id)),
  }
}
