/** Publishing, drafts, collections, and the author's own lists. */
import * as news from '../../../src/api/news'
import type { RefusedText } from '../../../src/model/news'
import { answer, refuse, type Ask } from '../../answers'
import { constants, refusedWords } from '../../data/choices'
import { tell } from '../../data/messages'
import { coinsOf, fenOf } from '../../data/money'
import {
  isOut,
  items,
  newItem,
  newPoll,
  newTag,
  tagOf,
  tags,
  topicCalled,
  itemOf,
  type Item,
  type Tag,
} from '../../data/news'
import { isMine, isUnsigned, isWanted, plain, showCard } from '../../data/newsViews'
import { stamp } from '../../data/seed'
import { listOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { ownItem } from '../feed/news'

const texts = (value: unknown) => listOf(value).filter(Boolean).map(String)

const flagged = (ask: Ask): RefusedText[] => {
  const text = ask.text('title') + plain(ask.text('contnet'))
  return Object.entries(refusedWords).flatMap(([content, reason]) =>
    text.includes(content) ? [{ content, reason }] : [],
  )
}

/** What the editors send, as the stored item keeps it; a member that is not sent stays as it is. */
function read(ask: Ask, old?: Item): Partial<Item> {
  const { arg } = ask
  const sent = <T>(name: string, value: () => T, otherwise: T): T => (arg[name] === undefined ? otherwise : value())
  const time = Date.parse(ask.text('release_time').replace(' ', 'T'))
  const options = texts(arg.vote)
  const voteUntil = ask.number('vote_time')
  const samePoll = old?.poll && options.join() === old.poll.options.map(({ title }) => title).join()
  return {
    title: ask.text('title', old?.title),
    body: ask.text('contnet', old?.body),
    cover: sent('cover', () => texts(arg.cover), old?.cover ?? []),
    files: sent('file', () => texts(arg.file), old?.files ?? []),
    topics: sent('topic', () => texts(arg.topic).map((title) => topicCalled(title).id), old?.topics ?? []),
    mentioned: sent('at_users', () => texts(arg.at_users).map(Number), old?.mentioned ?? []),
    classification: sent(
      'classification',
      () => constants.interest!.filter(({ value }) => texts(arg.classification).includes(value)),
      old?.classification ?? [],
    ),
    outer_chain: sent('outer_chain', () => arg.outer_chain as Item['outer_chain'], old?.outer_chain),
    is_original: ask.number('is_original', old?.is_original),
    label: ask.number('label', old?.label),
    view_scope: ask.number('view_scope', old?.view_scope ?? 1),
    price: coinsOf(fenOf(Math.max(0, Math.min(200, ask.number('charge_price', old?.price))))),
    anonymous: sent('anonymous', () => ask.number('anonymous') === 1, old?.anonymous ?? false),
    room: sent('room', () => ask.text('room') || undefined, old?.room),
    circle: ask.number('circle', old?.circle) || undefined,
    activity: ask.text('activity', old?.activity),
    tag: sent('user_tag_id', () => ownTag(ask, 'user_tag_id')?.id, old?.tag),
    is_download: sent('is_download', () => ask.number('is_download') === 1, old?.is_download ?? false),
    video_time: ask.number('video_time', old?.video_time),
    question: itemOf(ask.text('news'))?.id ?? old?.question,
    at: time > Date.now() ? time : old && !old.draft ? old.at : Date.now(),
    draft: ask.number('is_release', 1) === 0,
    place: ask.text('address_name')
      ? {
          address_name: ask.text('address_name'),
          address: ask.text('address'),
          longitude: ask.text('longitude'),
          latitude: ask.text('latitude'),
        }
      : sent('address_name', () => undefined, old?.place),
    poll: options.length && !samePoll ? newPoll(ask.text('vote_title'), options, voteUntil) : old?.poll,
  }
}

/** Puts an item to its place in time. */
function place(item: Item): void {
  if (items.includes(item)) items.splice(items.indexOf(item), 1)
  const older = items.findIndex(({ at }) => at <= item.at)
  items.splice(older < 0 ? items.length : older, 0, item)
}

answer(news.homeCreate, (ask) => {
  const me = ask.user()
  const news_type = ask.number('news_type')
  if (!ask.text('title').trim() && !plain(ask.text('contnet')) && !texts(ask.arg.cover).length)
    refuse(422, '请输入内容')
  const item = newItem({ ...read(ask), news_type, by: me.id })
  if (news_type === 4) item.title = itemOf(item.question)?.title ?? refuse(422, '问题不存在或已删除')
  const errorMsg = flagged(ask)
  // A refused text is kept as a draft, which the next attempt edits.
  if (errorMsg.length) item.draft = true
  place(item)
  if (isOut(item)) for (const id of item.mentioned) tell(id, me, '提到', item)
  return { ...done, uuid: item.uuid, errorInfo: errorMsg.length ? '内容未通过审核' : '', errorMsg }
})

answer(news.homeCompile, (ask) => {
  const item = ownItem(ask, ask.text('new'))
  const errors = flagged(ask)
  if (errors.length) refuse(422, '内容包含敏感内容', { data: errors })
  Object.assign(item, read(ask, item))
  place(item)
  return { ...done, uuid: item.uuid }
})

function remove(ask: Ask, key: string) {
  items.splice(items.indexOf(ownItem(ask, key)), 1)
  return done
}
answer(news.delectNews, (ask) => remove(ask, ask.text('type')))
answer(news.delectNewsList, (ask) => remove(ask, ask.text('news_id')))

answer(news.draftsList, (ask) => {
  const me = ask.user()
  const drafts = items.filter((item) => item.draft && isMine(item, me))
  return paged(ask, drafts, (item) => showCard(item, me))
})

answer(news.checkCanPay, (ask) => ok(!!ask.user().certified))
answer(news.createrPay, (ask) => {
  const price = ask.number('charge_price')
  if (price < 0 || price > 200) refuse(422, '价格应在0到200之间')
  ownItem(ask, ask.text('news_lists_id')).price = coinsOf(fenOf(price))
  return done
})
answer(news.newsDoTop, (ask) => {
  ownItem(ask, ask.text('news_id')).pinned = ask.number('action') === 1 ? Date.now() : 0
  return done
})

// Collections

const ownTag = (ask: Ask, name: string): Tag | undefined => {
  const key = ask.text(name)
  if (!key) return undefined
  const tag = tagOf(key)
  return tag?.uid === ask.user().id ? tag : refuse(404, '合集不存在')
}
const named = (ask: Ask) => ask.text('name').trim() || refuse(422, '请输入合集名称')

answer(news.newsTagAll, (ask) => ok(tags.filter(({ uid }) => uid === ask.user().id)))
answer(news.newsTagCreate, (ask) => ({ ...done, data: newTag(named(ask), ask.user().id) }))
answer(news.newsTagEdit, (ask) => {
  const tag = ownTag(ask, 'id') ?? refuse(404, '合集不存在')
  tag.name = named(ask)
  return done
})
answer(news.newsTagLineCreate, (ask) => {
  ownItem(ask, ask.text('related_id')).tag = ownTag(ask, 'user_tag_id')?.id
  return done
})
answer(news.newsTagLineDelete, (ask) => {
  ownItem(ask, ask.text('id')).tag = undefined
  return done
})
answer(news.newsTagDelete, (ask) => {
  const tag = ownTag(ask, 'id') ?? refuse(404, '合集不存在')
  tags.splice(tags.indexOf(tag), 1)
  for (const item of items) if (item.tag === tag.id) item.tag = undefined
  return done
})

// Lists by author

/** The cards of own lists: 5 stands for an article-like item, 6 for a video. */
const ownKinds: Record<number, number> = { 1: 6, 5: 5 }
const rows = (ask: Ask, chosen: Item[], { dated = true } = {}) => ({
  ...done,
  data: {
    data: paged(ask, chosen, (item) => ({
      ...showCard(item, ask.me),
      newsType: ownKinds[item.news_type] ?? item.news_type,
      // 2 is published, 1 still waits for its time.
      is_release: isOut(item) ? 2 : 1,
      // Rows of works show a date, the cards of a homepage how long ago it was.
      ...(dated && { createdAt: stamp(item.at) }),
    })).data,
  },
})

answer(news.tagNewsList, (ask) =>
  rows(
    ask,
    items.filter((item) => item.tag === ask.number('collection_id') && isOut(item) && !isUnsigned(item, ask.me)),
  ),
)

/** An author sees all of his items, pinned ones first; others don't see the anonymous ones. */
export function worksOf(ask: Ask, uid: number, news_type: number): Item[] {
  const kinds = news_type === 3 ? [3, 4] : news_type === 2 ? [2, 5] : [news_type]
  return items
    .filter(
      (item) =>
        item.by === uid &&
        isOut(item) &&
        (news_type < 0 || kinds.includes(item.news_type)) &&
        (isMine(item, ask.me) || (!item.anonymous && isWanted(item, ask.me))),
    )
    .toSorted((a, b) => b.pinned - a.pinned)
}
answer(news.createCenter, (ask) => {
  const uid = ask.number('uid', ask.me?.id)
  return rows(ask, worksOf(ask, uid, ask.number('news_type', -1)), { dated: uid === ask.me?.id })
})

answer(news.scheduledNews, (ask) => {
  const me = ask.user()
  return rows(
    ask,
    items.filter((item) => isMine(item, me) && !item.draft && !isOut(item)),
  )
})
