/** Single items, and what readers do with them. */
import * as news from '../../../src/api/news'
import { newsType } from '../../../src/model/news'
import { answer, refuse, type Ask } from '../../answers'
import { collections, itemOf, items, likes, pollEnd, shares, visits, type Item } from '../../data/news'
import '../../samples/videoSamples'
import { answersFor, buyersOf, usersBehind, showPoll, showItem, speakerOn, supportersOf } from '../../data/newsViews'
import { hasBlocked, isUnsigned, mayRead } from '../../data/newsRights'
import type { User } from '../../data/people'
import { same } from '../../data/seed'
import { done, ok, paged } from '../../lists'
import { itemFor, ownItem } from './access'
import { writeComment, commentFor, deleteComment } from './comments'

function visited(ask: Ask, key: string): Item {
  const item = itemFor(ask, key)
  if (ask.me && !item.draft) visits.set(ask.me, item.id, true)
  return item
}

answer([news.particulars, news.particulars2], (ask) => {
  const item = visited(ask, ask.text('new'))
  const { me } = ask
  const whole = showItem(item, me)
  if (item.news_type !== newsType.question && item.news_type !== newsType.answer) return whole
  const question = item.news_type === newsType.answer ? itemOf(item.question) : item
  const isQuestionShown = question !== item && mayRead(question, me) && !hasBlocked(me, question.by, question)
  return {
    data: whole,
    ...(isQuestionShown && { questions: showItem(question, me) }),
    other_answer: question ? answersFor(question, me).map((one) => showItem(one, me)) : [],
  }
})
answer(news.particulars3, (ask: Ask) => ok({ data: showItem(visited(ask, ask.text('news_id')), ask.me) }))

const faces = (ask: Ask, peopleOf: (item: Item) => User[]) => {
  const item = itemFor(ask, ask.text('uuid'))
  const people = peopleOf(item).map(({ id }) => speakerOn(item, id, ask.me))
  const all = ask.text('limit') === 'all'
  const shown = all ? people : people.slice(0, ask.limitOr(8))
  return ok({
    data: shown.map(({ id, avatar, nickname }) => ({ uid: id, avatar, nickname })),
    count: people.length,
    is_link: 1 as const,
  })
}
answer(news.userAppreciate, (ask) => faces(ask, supportersOf))
answer(news.userPayment, (ask) => faces(ask, buyersOf))

const people = (ask: Ask, marks: typeof likes, what: 'like' | 'share') => {
  const item = itemFor(ask, ask.text('uuid'))
  // If an item is anonymous, only its author sees who liked or shared it.
  const shown = isUnsigned(item, ask.me) ? [] : usersBehind(item, marks, item.earlier[what])
  return paged(ask, shown, ({ id }) => ({ user: speakerOn(item, id, ask.me) }))
}
answer(news.newsLikeList, (ask) => people(ask, likes, 'like'))
answer(news.newsShareList, (ask) => people(ask, shares, 'share'))

// Actions

const actions: Record<string, (ask: Ask, item: Item, me: User) => void> = {
  like: (_, item, me) => likes.set(me, item.id, true),
  unlike: (_, item, me) => likes.set(me, item.id, false),
  dislike: (_, item, me) => likes.set(me, item.id, false),
  collect: (_, item, me) => collections.set(me, item.id, true),
  uncollect: (_, item, me) => collections.set(me, item.id, false),
  share: (_, item, me) => shares.set(me, item.id, true),
  comment: (ask, item) => writeComment(ask, item),
  reply: (ask, item) => writeComment(ask, item, commentFor(ask, 'comment_id', item)),
  uncomment: (ask, item) => deleteComment(ask, commentFor(ask, 'comment_id', item)),
  topcomment: (ask, item) => pin(ask, item, Date.now()),
  untopcomment: (ask, item) => pin(ask, item, 0),
  vote(ask, item, me) {
    const choice = item.poll?.options.findIndex(({ title }) => title === ask.text('vote')) ?? -1
    choose(item, me, choice)
  },
}

function pin(ask: Ask, item: Item, at: number): void {
  ownItem(ask, item.uuid)
  commentFor(ask, 'comment_id', item).pinned = at
}

function choose(item: Item, me: User, choice: number): void {
  const { poll } = item
  if (!poll?.options[choice]) refuse(422, '投票选项不存在')
  if (pollEnd(item) < Date.now()) refuse(422, '投票已截止')
  poll.ballots.set(me.id, choice)
}

answer([news.homeLike, news.homeCollectActive, news.homeShare, news.replyComment, news.writeComment], (ask) => {
  const me = ask.user()
  const type = ask.text('type')
  const act = Object.hasOwn(actions, type) ? actions[type]! : refuse(404, '不支持的操作')
  act(ask, itemFor(ask, ask.text('new')), me)
  return done
})

answer(news.newVote, (ask) => {
  const me = ask.user()
  const item = itemFor(ask, items.find(({ poll }) => same(poll?.id, ask.arg.vote_id))?.id)
  choose(item, me, ask.number('option_id', -1))
  const { is_vote, option } = showPoll(item, me)!
  return ok({ is_vote, option })
})
