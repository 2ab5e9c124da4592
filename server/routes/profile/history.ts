/** What a user has viewed, liked, collected and bought. */
import * as commodity from '../../../src/api/commodity'
import * as news from '../../../src/api/news'
import { newsType } from '../../../src/model/news'
import { answer, refuse, type Ask } from '../../answers'
import { isBy, ownOf } from '../../data/ownRights'
import { commentsFor } from '../../data/commentRules'
import { comments, type Comment } from '../../data/comments'
import { elapsed } from '../../data/elapsed'
import type { Mark } from '../../data/reactions'
import { sellAt, sellWhile, type Sale } from '../../data/orders'
import { whenPaid } from '../../data/payments'
import { promote } from '../../data/promotions'
import { fenOf } from '../../../src/utils/money'
import { collections, itemOf, items, likes, purchases, rewards, visits, type Item } from '../../data/news'
import { showCard, speakerOn } from '../../data/newsViews'
import { isPaidFor, mayRead } from '../../data/newsRights'
import { accessWare, rewardWare } from '../../data/newsWares'
import { userOf } from '../../data/people'
import { same } from '../../data/seed'
import { listOf } from '../../json'
import { done, paged } from '../../lists'
import { itemFor } from '../feed/access'

/**
 * Pairs each mark with its item, keeps the order of the marks, and drops those whose item is gone
 * or may no longer be read. Callers can therefore use `item` without a check.
 */
const marked = (ask: Ask, marks: Mark[]): { mark: Mark; item: Item }[] =>
  marks.flatMap((mark) => {
    const item = itemOf(mark.on)
    return mayRead(item, ask.me) ? [{ mark, item }] : []
  })

answer([news.browseFavoritesList.collect, news.homeCollect], (ask) =>
  paged(ask, marked(ask, collections.of(ask.user())), ({ item }) => showCard(item, ask.me)),
)
/** A question and its answers are one entry of the history. */
const entryOf = (item?: Item) => item?.question ?? item?.id
// `visits.of` gives the latest visit first, so the first row of each entry stands for it. Visits
// to answer 12 of question 7, to question 7 and to article 9 give the entries 7, 7, 9, and the
// rows at 0 and 2 stay.
answer([news.browseFavoritesList.of_view, news.userHistory], (ask) => {
  const read = marked(ask, visits.of(ask.user()))
  const entries = read.map(({ item }) => entryOf(item))
  const latest = read.filter((_, at) => entries.indexOf(entries[at]) === at)
  // `id` is that of the visit, not of the item. `newsHistoryDelete` expects these ids back.
  return paged(ask, latest, ({ mark, item }) => ({ id: mark.id, view_at: mark.at, news: showCard(item, ask.me) }))
})
answer(news.browseFavoritesList.of_like, (ask) =>
  paged(ask, marked(ask, likes.of(ask.user())), ({ mark, item }) => ({
    created_at: mark.at,
    news: showCard(item, ask.me),
  })),
)
answer(news.browseFavoritesList.pay, (ask) => {
  const me = ask.user()
  // `at` is text here, so this order is by time only while dates are written with the largest unit
  // first.
  const paid = [...purchases.of(me), ...rewards.of(me)].toSorted((a, b) => b.at.localeCompare(a.at))
  // An item that was both bought and rewarded appears once, at the place of the later payment.
  const once = paid.filter(({ on }, at) => paid.findIndex((one) => one.on === on) === at)
  return paged(ask, marked(ask, once), ({ item }) => showCard(item, me))
})

/** Stands in for an item that the caller has commented on, but may no longer read. */
const closed = (item: Item): Item => ({
  ...item,
  news_type: newsType.article,
  title: '仅粉丝可见',
  body: '',
  cover: [],
  files: [],
  poll: undefined,
  outer_chain: undefined,
})

const entry = (ask: Ask, { id, on, by, text, at, parent }: Comment) => {
  const item = itemOf(on)
  // A reply answers the writer of its parent. A top-level comment, or a reply whose parent is
  // gone, answers the item's author. Id 0 stands for "no parent", so no comment may have it.
  const answered = comments.get(parent ?? 0)?.by ?? item?.by
  return {
    id,
    comment_content: text,
    created_at: elapsed(at),
    news: item && showCard(mayRead(item, ask.me) ? item : closed(item), ask.me),
    writer: speakerOn(item, by, ask.me),
    comment_parent_user: answered === undefined ? undefined : speakerOn(item, answered, ask.me),
  }
}
/**
 * Sorts a copy. `at` is a number for comments, unlike the text in the marks above.
 */
const lastDoneFirst = <T extends { at: number }>(rows: T[]) => rows.toSorted((a, b) => b.at - a.at)

answer([news.browseFavoritesList.of_comment, news.userComment], (ask) => {
  const me = ask.user()
  return paged(ask, lastDoneFirst(ownOf(me, [...comments.values()])), (one) => {
    const row = entry(ask, one)
    // The app shows `news.created_at` beside the commenter's name, so this field gets the time of the comment.
    return { ...row, news: row.news && { ...row.news, created_at: row.created_at } }
  })
})
answer(news.commentTypeList, (ask) => {
  const me = ask.user()
  const own = ownOf(me, items)
  // The user's own comments on their own items are left out, since this list shows what others
  // wrote.
  const received = own.flatMap((item) => commentsFor(item, me)).filter((one) => !isBy(me, one))
  // Replaces the limit of the request with 100.
  return paged({ ...ask, limit: 100 }, lastDoneFirst(received), (one) => entry(ask, one))
})

answer(news.newsHistoryDelete, (ask) => {
  const me = ask.user()
  // The ids come from the request, perhaps as text, hence `same` instead of `===`.
  const chosen = visits.of(me).filter(({ id }) => listOf(ask.arg.ids).some((one) => same(one, id)))
  const entries = chosen.map(({ on }) => entryOf(itemOf(on)))
  // Drops by entry rather than by visit. If answer 12 of question 7 was chosen, the entry is 7,
  // and the visits to 7, to 12 and to its other answers all go. Otherwise an older visit would
  // bring the entry back.
  visits.drop(me, ({ on }) => entries.includes(entryOf(itemOf(on))))
  return done
})
answer(news.newsCollectDelete, (ask) => {
  // Collections hold item ids, while the app may send uuids, so each key is resolved first. An
  // unknown key becomes `undefined` and matches nothing.
  const items = listOf(ask.arg.ids).map((key) => itemOf(key)?.id)
  collections.drop(ask.user(), ({ on }) => items.includes(on))
  return done
})

// Rewards and paid items

answer(news.rewardPost, (ask) => {
  // The result isn't needed: the call is there to refuse guests.
  ask.user()
  return { ...done, data: { commodity: rewardWare(itemFor(ask, ask.text('new'))).id } }
})

answer(commodity.getNewsCommodityOrder, (ask) => {
  const me = ask.user()
  const item = itemFor(ask, ask.text('id'))
  if (isPaidFor(item, me)) refuse(422, '你已购买过该内容', { msg: '你已购买过该内容' })
  return { ...done, data: { id: accessWare(item).id, price: item.price } }
})

/**
 * Makes a payment handler that marks the sale's item for the buyer in the given store.
 * `browseFavoritesList.pay` reads these marks. If the item is gone by then, nothing is marked.
 */
const note = (marks: typeof likes) => (sale: Sale) => {
  const item = itemOf(sale.about)
  if (item) marks.set({ id: sale.by }, item.id, true)
}
whenPaid(['NEWS_REWARD'], note(rewards))
whenPaid(['NEWS_PROMOTE'], ({ about }) => promote(itemOf(about)))
/**
 * Serves as the whole check for rewards and as the first step for promotions. `refuse` throws, so
 * a returned item is one that the buyer may read.
 */
function demandReadable(by: number, about: string): Item {
  const item = itemOf(about)
  return mayRead(item, userOf(by)) ? item : refuse(422, '内容不存在或已删除')
}
sellWhile(['NEWS_REWARD'], demandReadable)
sellWhile(['NEWS_PROMOTE'], (by, about) => {
  // `undefined` stands for a guest: an item can be promoted only if someone who isn't logged in
  // may read it.
  if (!mayRead(demandReadable(by, about), undefined)) refuse(422, '内容公开发布后才可推广')
})
sellAt(['NEWS_BUY', 'VIDEO_BUY'], (by, about) => {
  const item = itemOf(about)
  // The price comes from the stored item, converted to fen, and not from the request. An item that
  // the buyer may not read has no price.
  return mayRead(item, userOf(by)) ? fenOf(item.price) : undefined
})
whenPaid(['NEWS_BUY', 'VIDEO_BUY'], note(purchases))
