/** Feeds, single items, and what readers do with them. */
import * as lookup from '../../../src/api/lookup'
import * as news from '../../../src/api/news'
import { answer, refuse, type Ask } from '../../answers'
import { addComment, commentLikes, comments, removeComment, type Comment } from '../../data/comments'
import { bannedWords, closedTo, commentsFor } from '../../data/commentRules'
import { hotWords } from '../../data/choices'
import { elapsed } from '../../data/elapsed'
import { latest, recommendedPage, talkPage, unwanted } from '../../data/feeds'
import { collections, itemOf, items, likes, shares, uninteresting, visits, type Item } from '../../data/news'
import { tell } from '../../data/messages'
import { pinnedItems } from '../../samples/newsSamples'
import '../../samples/videoSamples'
import {
  answersFor,
  buyersOf,
  crowd,
  isMine,
  isPaidFor,
  isWanted,
  mayRead,
  showCard,
  showFeedCard,
  showPoll,
  showWhole,
  speakerOn,
  supportersOf,
} from '../../data/newsViews'
import { personOf } from '../../data/agencies'
import { userOf, type User } from '../../data/people'
import { blocks } from '../../data/relations'
import { findRoom } from '../../data/rooms'
import { same } from '../../data/seed'
import { report } from '../report/reports'
import { done, ok, paged } from '../../lists'

/** The item that the call is about, if the reader may see it. */
export function itemFor(ask: Ask, key: unknown): Item {
  const item = itemOf(key)
  if (!mayRead(item, ask.me)) refuse(404, '内容不存在或已删除')
  return item
}
export const ownItem = (ask: Ask, key: unknown): Item => {
  const item = itemFor(ask, key)
  return isMine(item, ask.user()) ? item : refuse(403, '只有作者可以这样做')
}

// Feeds

// Videos play straight from their lists, so those hold them whole.
answer(news.homeVideoList, (ask) => ok({ data: { recommend: latest(ask, 1).map((item) => showWhole(item, ask.me)) } }))
// The strips of videos are lists between the items.
answer(news.homeRecommendNewsList, (ask) => ok({ data: { recommend: recommendedPage(ask) as never } }))
answer(news.homeHotsList, (ask) => ok({ data: latest(ask, 2, 5).map((item) => showFeedCard(item, ask.me)) }))
// This feed names the cards by the codes of `news_type`.
answer(news.homesDepthList, (ask) =>
  ok({ data: latest(ask, 0, 5).map((item) => ({ ...showCard(item, ask.me), newsType: item.news_type })) }),
)
answer(news.homeQuestionList, (ask) => ok({ data: talkPage(ask) }))

answer(news.recommendTopList, (ask) => ok(pinnedItems.map((item) => showCard(item, ask.me))))

const kinds = new Map<string, number[]>(
  Object.entries({
    video: [1],
    qa: [3],
    recommend: [0, 2, 5],
    settle_down: [0, 1, 2, 3],
    hots: [0, 2],
  }),
)
answer(news.homePage, (ask) => {
  const type = ask.text('type')
  const rows = items.filter((item) => kinds.get(type)?.includes(item.news_type) && isWanted(item, ask.me))
  if (type === 'hots') rows.sort((a, b) => b.heat - a.heat)
  const show = type === 'video' ? showWhole : showCard
  return { ...paged(ask, rows, (item) => show(item, ask.me)), search: hotWords }
})

answer(news.homeRecommend, (ask) => {
  const beside = itemOf(ask.text('news'))
  const near = items.filter(
    (item) => item !== beside && item.news_type === 0 && item.topics[0] === beside?.topics[0] && isWanted(item, ask.me),
  )
  return near.slice(0, ask.number('take', 3)).map((item) => showCard(item, ask.me))
})

// One item

/** An item that is opened enters the reader's history. */
function visited(ask: Ask, key: string): Item {
  const item = itemFor(ask, key)
  if (ask.me && !item.draft) visits.set(ask.me, item.id, true)
  return item
}

answer(news.particulars, (ask) => {
  const item = visited(ask, ask.text('new'))
  const { me } = ask
  const whole = showWhole(item, me)
  if (item.news_type !== 3 && item.news_type !== 4) return whole
  const question = item.news_type === 4 ? itemOf(item.question) : item
  return {
    data: whole,
    ...(question && question !== item && { questions: showWhole(question, me) }),
    other_answer: question ? answersFor(question, me).map((one) => showWhole(one, me)) : [],
  }
})
answer(news.particulars3, (ask: Ask) => ok({ data: showWhole(visited(ask, ask.text('news_id')), ask.me) }))

const faces = (ask: Ask, people: User[]) => {
  const all = ask.text('limit') === 'all'
  const shown = all ? people : people.slice(0, ask.number('limit', 8))
  return ok({
    data: shown.map(({ id, avatar, nickname }) => ({ uid: id, avatar, nickname })),
    count: people.length,
    is_link: 1 as const,
  })
}
answer(news.userAppreciate, (ask) => faces(ask, supportersOf(itemFor(ask, ask.text('uuid')))))
answer(news.userPayment, (ask) => faces(ask, buyersOf(itemFor(ask, ask.text('uuid')))))

const people = (ask: Ask, marks: typeof likes, what: 'like' | 'share') => {
  const item = itemFor(ask, ask.text('uuid'))
  return paged(ask, crowd(item, marks, item.earlier[what]), (user) => ({ user: personOf(user) }))
}
answer(news.newsLikeList, (ask) => people(ask, likes, 'like'))
answer(news.newsShareList, (ask) => people(ask, shares, 'share'))

// Actions

function speak(ask: Ask, item: Item, parent?: Comment): void {
  const me = ask.user()
  const text = ask.text('message').trim()
  if (!text) refuse(422, '请输入评论内容')
  if (!isPaidFor(item, me)) refuse(403, '购买后才能评论')
  const closed = closedTo(item, me)
  if (closed) refuse(403, closed)
  if (bannedWords(item).some((word) => text.includes(word))) refuse(422, '评论包含作者屏蔽的词语')
  addComment({ on: item.id, by: me.id, text, parent: parent?.id })
  if (parent) tell(parent.by, me, '回复', { item, content: text })
  else tell(item.by, me, '评论', { item, content: text })
}

const commentFor = (ask: Ask, key: string): Comment =>
  comments.get(ask.number(key)) ?? refuse(404, '评论不存在或已删除')

function erase(ask: Ask, comment: Comment): void {
  const me = ask.user()
  if (comment.by !== me.id && itemOf(comment.on)?.by !== me.id) refuse(403, '只能删除自己的评论')
  removeComment(comment)
}

const actions: Record<string, (ask: Ask, item: Item, me: User) => void> = {
  like: (_, item, me) => likes.set(me, item.id, true),
  unlike: (_, item, me) => likes.set(me, item.id, false),
  dislike: (_, item, me) => likes.set(me, item.id, false),
  collect: (_, item, me) => collections.set(me, item.id, true),
  uncollect: (_, item, me) => collections.set(me, item.id, false),
  share: (_, item, me) => shares.set(me, item.id, true),
  comment: (ask, item) => speak(ask, item),
  reply: (ask, item) => speak(ask, item, commentFor(ask, 'comment_id')),
  uncomment: (ask) => erase(ask, commentFor(ask, 'comment_id')),
  topcomment: (ask, item) => void (ownItem(ask, item.uuid) && (commentFor(ask, 'comment_id').pinned = Date.now())),
  untopcomment: (ask, item) => void (ownItem(ask, item.uuid) && (commentFor(ask, 'comment_id').pinned = 0)),
  vote(ask, item, me) {
    const choice = item.poll?.options.findIndex(({ title }) => title === ask.text('vote')) ?? -1
    choose(item, me, choice)
  },
}

function choose(item: Item | undefined, me: User, choice: number): void {
  const poll = item?.poll
  if (!poll?.options[choice]) refuse(422, '投票选项不存在')
  if (poll.until < Date.now()) refuse(422, '投票已截止')
  poll.ballots.set(me.id, choice)
}

answer(news.homeLike, (ask) => {
  const me = ask.user()
  const type = ask.text('type')
  const act = Object.hasOwn(actions, type) ? actions[type]! : refuse(404, '不支持的操作')
  act(ask, itemFor(ask, ask.text('new')), me)
  return done
})

answer(news.newVote, (ask) => {
  const me = ask.user()
  const item = items.find(({ poll }) => same(poll?.id, ask.arg.vote_id))
  choose(item, me, ask.number('option_id', -1))
  const { is_vote, option } = showPoll(item!, me)!
  return ok({ is_vote, option })
})

// Comments

const reply = (comment: Comment, ask: Ask) => ({
  id: comment.id,
  comment_content: comment.text,
  is_like: commentLikes.has(ask.me, comment.id) ? (1 as const) : (0 as const),
  like_count: comment.earlier + commentLikes.count(comment.id),
  created_at: elapsed(comment.at),
})
const face = ({ by, on }: Comment, ask: Ask) => {
  const { id, nickname, avatar } = speakerOn(itemOf(on), by, ask.me)
  return { comment_user_id: id, comment_user_nickname: nickname, comment_user_avatar: avatar }
}
const repliesAmong = (visible: Comment[], id: number) => visible.filter(({ parent }) => parent === id)
/** Everything said under a comment, oldest first. */
const below = (visible: Comment[], { id }: Comment): Comment[] =>
  repliesAmong(visible, id).flatMap((one) => [one, ...below(visible, one)])

const preview = (comment: Comment, ask: Ask) => {
  const answered = comments.get(comment.parent!)
  const user = answered && face(answered, ask)
  return {
    ...reply(comment, ask),
    ...face(comment, ask),
    comment_parent: comment.parent,
    parent_user_id: user?.comment_user_id,
    parent_user_nickname: user?.comment_user_nickname,
  }
}
const showComment = (comment: Comment, visible: Comment[], ask: Ask) => ({
  ...reply(comment, ask),
  comment_user: { ...face(comment, ask), address: userOf(comment.by)!.ip_city },
  comment_order: comment.pinned ? 1 : 0,
  parent_id: comment.parent,
  priview: below(visible, comment).map((one) => preview(one, ask)),
})

answer(news.homeComment, (ask: Ask) => {
  const item = itemFor(ask, ask.text('new'))
  const parent = ask.number('parent_id')
  const visible = commentsFor(item, ask.me).filter(
    ({ by }) => !blocks.has(ask.me, Number(speakerOn(item, by, ask.me).id)),
  )
  if (parent) return ok(repliesAmong(visible, parent).map((one) => showComment(one, visible, ask)))
  const heads = visible.filter((one) => !one.parent)
  heads.sort((a, b) => (b.pinned ?? 0) - (a.pinned ?? 0) || b.at - a.at)
  return ok(
    heads.map((one) => ({
      ...showComment(one, visible, ask),
      children: repliesAmong(visible, one.id).map((child) => showComment(child, visible, ask)),
    })),
  )
})

answer(news.likeComment, (ask) => {
  commentLikes.set(ask.user(), commentFor(ask, 'comment').id, ask.text('type') === 'like')
  return done
})
answer(news.delectComment, (ask) => {
  erase(ask, commentFor(ask, 'comment'))
  return done
})

// What a reader doesn't want to see

function hide(ask: Ask) {
  const me = ask.user()
  const key = ask.text('news_id') || ask.text('new')
  const item = itemOf(key)
  const other = findRoom(key)?.id ?? Number(key)
  if (item) uninteresting.set(me, item.id, true)
  else if (other) unwanted.set(me, other, true)
  else refuse(422, '请选择内容')
  return done
}
answer(lookup.infoUninterested, hide)
answer(news.uninterested, hide)
answer(lookup.infoReport, (ask) => {
  report(ask, { item: itemOf(ask.text('news_id')), reason: ask.text('report_desc') })
  return hide(ask)
})

// What the feed learns from

const heats: Record<number, number> = { 1: 1, 2: 3, 4: 2, 7: 5, 10: -5 }
answer(news.actionHots, (ask) => {
  const item = itemOf(ask.text('news_id'))
  if (item) item.heat += heats[ask.number('action')] ?? 0
  return done
})
answer(news.actionNews, () => done)
answer(news.actionRead, (ask) => {
  const item = itemOf(ask.text('news_id'))
  if (item) item.reads++
  return done
})
