/** A circle's posts, questions, homework and clock-in challenges. */
import * as circle from '../../../src/api/circle'
import * as payment from '../../../src/api/payment'
import { answer, refuse, type Ask } from '../../answers'
import { demandNoBlock } from '../../apart'
import { ownOf } from '../../data/ownRights'
import { personById } from '../../data/agencyViews'
import {
  addPost,
  answeredOnce,
  challenges,
  findPost,
  isShownOutside,
  likesOf,
  listedIn,
  postCollections,
  postLikes,
  posts,
  postVisits,
} from '../../data/circlePosts'
import { findClub, nextEntryId, respondentsOf } from '../../data/circles'
import { notify } from '../../data/events'
import { isMine, isPublic, mayDelete, mayRead } from '../../data/circleRights'
import type { Challenge, Club, Menu, Post } from '../../data/circleTypes'
import { rulesFor, showPost } from '../../data/circleViews'
import { showWare, wareFor } from '../../data/wares'
import { sellWhile } from '../../data/orders'
import { whenPaid } from '../../data/payments'
import { promote } from '../../data/promotions'
import { postType, questionFee } from '../../../src/model/circle'
import { lightRow } from '../../../src/utils/lightRow'
import { coinsOf, fenOf } from '../../../src/utils/money'
import { userOf, type Viewer } from '../../data/people'
import type { Marks } from '../../data/reactions'
import { endPost } from '../../data/postEndings'
import { find, same, stamp } from '../../data/seed'
import { circleList, done, ok } from '../../lists'
import { anonymised } from '../../anonymousUploads'
import {
  needActiveMember,
  wholeList,
  fewKeys,
  needClubAs,
  demandLength,
  needClub,
  needPost,
  needManager,
} from './access'

const show = (ask: Ask) => (post: Post) => lightRow(showPost(post, ask.me))

const tabs: Record<Menu['kind'], (post: Post, one: Club) => boolean> = {
  all: () => true,
  essence: ({ essence }) => essence,
  owner: ({ by, anonymous }, one) => by === one.owner && !anonymous,
  question: ({ type }) => type === postType.question,
  homework: ({ type, homework }) => type === postType.homeworkTopic || !!homework,
  clock: ({ clock }) => !!clock,
  file: ({ attachments }) => attachments.length > 0,
  picture: ({ images }) => images.length > 0,
}
answer(circle.circleArticleList, (ask) => {
  const one = needClub(ask)
  const menu = one.menus.find(({ id }) => same(id, ask.text('menu_id')))
  const [column, topic] = [ask.number('special_column_id'), ask.number('task_id')]
  const list = listedIn(one, ask.me, { clock: ask.number('punch_clock_id') }).filter(
    (post) =>
      (!menu || tabs[menu.kind](post, one)) &&
      (!column || post.columns.includes(column)) &&
      (!topic || post.homework === topic),
  )
  const weight = topic ? likesOf : ({ top }: Post) => Number(top)
  const page = circleList(
    ask,
    list.toSorted((a, b) => weight(b) - weight(a)),
    show(ask),
  )
  return { ...page, data: { ...page.data, ...(topic && { number_people: new Set(list.map(({ by }) => by)).size }) } }
})
answer(circle.circleLabelArticleList, (ask) => {
  const list = listedIn(needClub(ask), ask.me, { labelId: ask.number('article_label_id') || -1 })
  return circleList(ask, list, show(ask))
})
answer(circle.circleArticleInfo, (ask) => {
  const post = needPost(ask, ask.text('circles_article_id'))
  post.heat++
  if (ask.me) postVisits.set(ask.me, post.id, true)
  return ok(showPost(post, ask.me))
})

export function removePost(ask: Ask, post: Post) {
  if (!mayDelete(post, ask.user())) refuse(403, post.paid ? '付费提问已获回答，不能删除' : '只能删除自己的内容')
  endPost(post)
  return done
}
answer(circle.circleArticleDelete, (ask) => removePost(ask, needPost(ask, ask.text('circles_article_id'))))

export function setMark(ask: Ask, marks: Marks, post: Post, wanted = !marks.has(ask.user(), post.id)): boolean {
  if (wanted && !mayRead(post, ask.user())) needActiveMember(ask, findClub(post.club)!)
  marks.set(ask.user(), post.id, wanted)
  return wanted
}
for (const [operation, marks] of [
  [circle.circleArticleLike, postLikes],
  [circle.circleArticleCollect, postCollections],
] as const)
  answer(operation, (ask) => ok(setMark(ask, marks, needPost(ask, ask.text('circles_article_id')))))
for (const [operation, name] of [
  [circle.circleArticleEssence, 'essence'],
  [circle.circleArticleTop, 'top'],
] as const)
  answer(operation, (ask) => {
    const post = needPost(ask, ask.text('circles_article_id'))
    needManager(ask, findClub(post.club)!)
    post[name] = !post[name]
    return ok(post[name] ? 1 : 0)
  })

// Questions

const month = () => stamp().slice(0, 7)
const askedThisMonth = (me: Viewer, one: Club) =>
  ownOf(me, [
    ...posts.filter(({ type, paid, refunded }) => type === postType.question && !paid && !refunded),
    ...answeredOnce,
  ]).filter(({ club, created_at }) => club === one.id && created_at.startsWith(month())).length

answer(circle.circleQuestionCount, (ask) => {
  const one = needClub(ask)
  const { free_question_times, anonymous_question } = one.config
  return ok({ free_question_times, anonymous_question, question_times: askedThisMonth(ask.me, one) })
})
/** Refuses a question to a member who can't answer it. */
function demandRespondent({ club, by, asked }: Pick<Post, 'club' | 'by' | 'asked'>): void {
  const respondent = respondentsOf(findClub(club)!).find(({ uid }) => uid === asked)
  if (!respondent) return refuse(422, '该成员已不再回答提问，请重新选择回答人')
  if (respondent.uid === by) refuse(422, '不能向自己提问')
  demandNoBlock({ id: by }, { id: respondent.uid }, '无法向该成员提问')
}

answer(circle.circleQuestionCreate, (ask) => {
  const one = needClub(ask)
  const own = needActiveMember(ask, one)
  const content = ask.longText('content').trim()
  if (!content) refuse(422, '请输入提问内容')
  demandLength(content)
  const asked = ask.number('question_uid')
  const anonymous = ['1', 'true'].includes(ask.text('anonymous'))
  if (anonymous && !one.config.anonymous_question) refuse(403, '当前圈子不允许匿名提问')
  demandRespondent({ club: one.id, by: own.uid, asked })
  const price = fenOf(ask.number('pay_money'))
  const { free_question_times: free } = one.config
  const { least, most } = questionFee
  if (price && (price < fenOf(least) || price > fenOf(most))) refuse(422, `提问金额为${least}到${most}Quorvi币`)
  if (!price && free >= 0 && askedThisMonth(ask.me, one) >= free) refuse(422, '本月免费提问次数已用完')
  const post = addPost({
    club: one.id,
    by: own.uid,
    type: postType.question,
    content,
    images: fewKeys(ask.arg.images ?? []).map((key) => (anonymous ? anonymised(key) : key)),
    asked,
    anonymous,
    paid: price > 0,
    pending: price > 0,
  })
  if (!price) {
    notify('question', post)
    return ok({})
  }
  const ware = wareFor({
    kind: 'CIRCLE_QUESTIONS',
    name: '付费提问',
    price,
    about: String(post.id),
    seller: asked,
  })
  return ok({ CommdoityOrder: { id: ware.id, price: coinsOf(price) } })
})
whenPaid(['CIRCLE_QUESTIONS'], (sale) => {
  const post = findPost(sale.ware.about)
  if (!post) return
  post.pending = false
  sale.refundable = () => !post.answered
  notify('question', post, sale.price)
})

sellWhile(['CIRCLE_QUESTIONS'], (by, about) => {
  const post = findPost(about)
  if (!post || !isMine(post, userOf(by))) return refuse(422, '该内容已删除')
  if (post.refunded) refuse(422, '该提问的费用已退回，请重新提问')
  demandRespondent(post)
})
whenPaid(['QW_TRAFFIC_PAY'], ({ about }) => promote(findPost(about)))
sellWhile(['CIRCLE_REWARD'], (by, about) => void needPost({ me: userOf(by) }, about))
sellWhile(['QW_TRAFFIC_PAY'], (by, about) => {
  if (!isShownOutside(needPost({ me: userOf(by) }, about), undefined)) refuse(422, '内容公开发布后才可推广')
})
answer(payment.circleRewardPost, (ask) => {
  ask.user()
  const post = needPost(ask, ask.text('id'))
  return ok({
    commodity: showWare(wareFor({ kind: 'CIRCLE_REWARD', name: '赞赏圈文', about: String(post.id), seller: post.by })),
  })
})

// Homework and clock-in

answer(circle.circleHomeworkList, (ask) => {
  const one = needClub(ask)
  const list = listedIn(one, ask.me).filter(({ type }) => type === postType.homeworkTopic)
  return circleList(wholeList(ask), list, (post) => ({ id: post.id, introduction: showPost(post, ask.me).content }))
})

const showClock = (me: Viewer) => (clock: Challenge) => {
  const entries = posts.filter((post) => post.clock === clock.id && isPublic(post))
  const writers = [...new Set(entries.map(({ by }) => by))]
  return {
    id: clock.id,
    title: clock.title,
    description: rulesFor(clock, me),
    total_days: clock.total_days,
    end_date: clock.end_date || '0000-00-00',
    number_people: writers.length,
    head_portrait: writers.slice(0, 5).map((uid) => personById(uid).avatar),
    is_today: ownOf(me, entries).some(({ created_at }) => created_at.startsWith(stamp().slice(0, 10))),
  }
}
answer(circle.circleClockList, (ask) => {
  const one = needClub(ask)
  return circleList(
    wholeList(ask),
    challenges.filter(({ club }) => club === one.id),
    showClock(ask.me),
  )
})
export const needChallenge = (id: string): Challenge => find(challenges, id) ?? refuse(404, '打卡挑战不存在')
answer(circle.circleClockInfo, (ask) => ok(showClock(ask.me)(needChallenge(ask.text('punch_clock_id')))))
answer(circle.circleClockCreate, (ask) => {
  const one = needClubAs(ask, needManager)
  const title = ask.text('title').trim()
  if (!title) refuse(422, '请输入打卡名称')
  const end = ask.text('end_date') || '-1'
  if (!/^(-1|\d{4}-\d\d-\d\d)$/.test(end)) refuse(422, '截止时间不正确')
  if (end !== '-1' && end < stamp().slice(0, 10)) refuse(422, '截止时间不能早于今天')
  challenges.unshift({
    id: nextEntryId(),
    club: one.id,
    by: ask.user().id,
    title,
    description: ask.text('description'),
    total_days: ask.number('total_days', 7),
    end_date: end === '-1' ? '' : end,
    show_type: ask.number('show_type') ? 1 : 0,
    created_at: stamp(),
  })
  return done
})
