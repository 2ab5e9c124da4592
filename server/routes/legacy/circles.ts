/** The same circles for the pages that still use the older operations. */
import * as newer from '../../../src/api/circle'
import type { Bag } from '../../../src/api/endpoint'
import * as user from '../../../src/api/user'
import type { CircleConfig } from '../../../src/model/circle'
import { legacyPostType, type LegacyCircle, type LegacyPost, type LegacyRole } from '../../../src/model/legacyCircle'
import { alias, answer, handOn, refuse, type Ask } from '../../answers'
import { membersOf as staffOf } from '../../data/agencies'
import { personById, type Viewer } from '../../samples/cast'
import {
  clocks,
  clubs,
  entryIn,
  findClub,
  findPost,
  isInside,
  labelsFor,
  likesOf,
  listedIn,
  mayRead,
  manages,
  memberOf,
  nameOf,
  ownedBy,
  memberships,
  membersOf,
  postCollections,
  postLikes,
  postsOf,
  remarks,
  remarksOn,
  shields,
  showMembership,
  showPost as showNewerPost,
  showRemark,
  talkOn,
  type Club,
  type Membership,
  type Post,
} from '../../data/circles'
import { addressOf, type User } from '../../data/people'
import { find, latestFirst, same } from '../../data/seed'
import { parsed, recordOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { acceptInvitation, renameCard } from '../circle/members'
import { needClock, removePost } from '../circle/posts'
import { all, member, needPost } from '../circle/access'
import { found } from '../circle/circles'
import { fileIn } from '../circle/columns'
import { writeRemark } from '../circle/comments'

const need = (ask: Ask): Club => findClub(ask.text('circle')) ?? refuse(404, '圈子不存在')

/** Owner 0, partner 1, guest 2, anybody else 3. */
const roleOf = (role = 5) => Math.min(role - 1, 3) as LegacyRole

function showCircle(one: Club, me: Viewer): LegacyCircle {
  const members = membersOf(one)
  const people = (role: number) => members.filter((row) => row.role === role).map(({ uid }) => personById(uid))
  return {
    id: one.id,
    name: one.title,
    cover: addressOf(one.avatar),
    introduce: one.introduction,
    hots: one.heat,
    pay_number: one.price,
    user_count: members.length,
    role: roleOf(memberOf(me, one.id)?.role),
    count: { user: members.length, essence: postsOf(one).length },
    lineup: { creater: personById(one.owner), partner: people(2), guest: people(3) },
  }
}

/** Questions 0, homework topics 2 and their answers 3. */
const typeOf = ({ type, homework }: Post) => (type === 2 ? 0 : type === 3 ? 2 : homework ? 3 : 1)

const textFor = (post: Post, me: Viewer) => (mayRead(post, me) ? post.content : post.content.slice(0, 60))

function showPost(post: Post, me: Viewer): LegacyPost {
  const one = findClub(post.club)!
  const open = mayRead(post, me)
  const topic = findPost(post.homework)
  const writer = entryIn(one.id, post.by)
  return {
    id: post.id,
    type: typeOf(post),
    content: textFor(post, me),
    cover: open ? post.images : [],
    files: open ? post.attachments : [],
    topic: one.labels.filter(({ id }) => post.labels.includes(id)).map(({ title }) => ({ name: title })),
    to: post.asked ? { id: post.asked, nickname: personById(post.asked).nickname } : null,
    parent: topic ? { id: topic.id, content: textFor(topic, me), anonymous: 0 } : null,
    commnet: comments(post, me),
    comment_count: talkOn(post, me).length,
    like_count: likesOf(post),
    is_like: postLikes.has(me, post.id),
    view_count: post.heat,
    is_flow: postCollections.has(me, post.id),
    is_join: isInside(post, me),
    role: roleOf(memberOf(me, one.id)?.role),
    original: post.original === 1 ? 1 : 0,
    ...(!post.anonymous && {
      writer: { ...personById(post.by), ...(writer && { nickname: nameOf(writer) }), type: roleOf(writer?.role) },
    }),
    circle: showCircle(one, me),
    created_at: post.created_at,
  }
}

/** The pages take a question's first comment for its answer. */
const comments = (post: Post, me: Viewer) =>
  remarksOn(post, me)
    .toSorted((a, b) => Number(b.by === post.asked) - Number(a.by === post.asked))
    .map((remark) => showRemark(remark, me))
    .flatMap((thread) => [thread, ...(thread.son ?? [])])
    .map(({ circles_user_model, content, created_at = '' }) => {
      const { uid, name, avatar = '' } = circles_user_model
      return {
        comment_user: { comment_user_id: uid, comment_user_nickname: name, comment_user_avatar: avatar },
        comment_content: content,
        created_at,
      }
    })

// Circles

/** Words behind the paywall find nothing. */
const postsIn = (ask: Ask) =>
  listedIn(need(ask), ask.me).filter((post) => textFor(post, ask.me).includes(ask.text('q')))
answer(user.circleCardType, (ask) => {
  const one = need(ask)
  const own = memberOf(ask.me, one.id)
  return {
    // A search answers all its hits at once.
    ...paged(ask.text('q') ? all(ask) : ask, postsIn(ask), (post) => showPost(post, ask.me)),
    circle: showCircle(one, ask.me),
    circle_user: own && { nickname: nameOf(own), with_user: own.uid },
    column: one.columns.map(({ id, title }) => ({ id, column_name: title })),
  }
})
answer(user.circleQuery, (ask) => {
  const word = ask.text('search')
  const list = clubs
    .filter((one) => found(one, ask.me))
    .flatMap((one) =>
      listedIn(one, ask.me).filter((post) => one.title.includes(word) || textFor(post, ask.me).includes(word)),
    )
  return paged(ask, latestFirst(list), (post) => showNewerPost(post, ask.me))
})
const unjoined = (me: Viewer) => clubs.filter((one) => !memberOf(me, one.id) && one.config.search_user !== 0)
answer(user.interested, (ask) =>
  unjoined(ask.me)
    .slice(0, ask.number('take', 3))
    .map((one) => showCircle(one, ask.me)),
)
answer(user.discovery, (ask) => paged(ask, unjoined(ask.me), (one) => showCircle(one, ask.me)))

const ranks: Record<string, (one: Club) => number> = {
  income: ({ income }) => income,
  user: (one) => membersOf(one).length,
  release: (one) => postsOf(one).length,
}
answer(user.ranking, (ask) => {
  const type = ask.text('type')
  const rank = Object.hasOwn(ranks, type) ? ranks[type]! : ({ heat }: Club) => heat
  const list = clubs.filter(({ config }) => config.search_user !== 0).toSorted((a, b) => rank(b) - rank(a))
  return paged(ask, list, (one) => showCircle(one, ask.me))
})
/** The viewer's circles: the own ones, and those joined. */
answer(user.group, (ask) => {
  const me = ask.user()
  const rows = (wanted: (one: Club) => boolean) => clubs.filter(wanted).map((one) => showCircle(one, me))
  return ok([
    { name: '我创建的', circle: rows(({ owner }) => owner === me.id) },
    { name: '我加入的', circle: rows(({ id, owner }) => owner !== me.id && !!memberOf(me, id)) },
  ])
})
/** The circles on a person's or an agency's homepage: their own first. */
answer(user.home, (ask) => {
  const id = ask.number('id')
  const people = ask.number('agency_flag') ? staffOf({ id }).map(({ uid }) => uid) : [id]
  return ok(ownedBy(people).map((one) => ({ circle: showCircle(one, ask.me) })))
})
answer(user.inviteJoin, (ask) => {
  acceptInvitation(ask.user(), ask.text('uuid'))
  return done
})

answer(user.getCircleSetting, (ask) => {
  const { title, avatar, config } = need(ask)
  return ok({
    name: title,
    cover: addressOf(avatar),
    KQSY: config.watermark,
    YXFXZT: String(config.share_theme),
    SZFBQZ: JSON.stringify({
      theme: config.publish_permission,
      is_theme: config.new_member_delay,
      comment: config.comment_permission,
      is_anonymous: config.anonymous_question,
      month_order: config.free_question_times,
    }),
    SZNRBHQX: JSON.stringify({ is_read: config.new_member_read_limit, is_download: config.web_download }),
    FBZTQX: config.publish_permission,
    FBPLQX: config.comment_permission,
    JJFZQZNR: config.copy_forbidden,
    JJXZ: config.web_download,
  })
})
const settings: Record<string, keyof CircleConfig> = {
  KQSY: 'watermark',
  YXFXZT: 'share_theme',
  FBZTQX: 'publish_permission',
  FBPLQX: 'comment_permission',
  JJFZQZNR: 'copy_forbidden',
  JJXZ: 'web_download',
  theme: 'publish_permission',
  is_theme: 'new_member_delay',
  comment: 'comment_permission',
  is_anonymous: 'anonymous_question',
  month_order: 'free_question_times',
  is_read: 'new_member_read_limit',
  is_download: 'web_download',
}
/** The pages send words and flags too. Permissions count from 1, which is everybody. */
function settingOf(name: keyof CircleConfig, sent: unknown): number {
  if (sent === '无限次') return -1
  const value = Number(sent) || 0
  return name.endsWith('_permission') && ![2, 3].includes(value) ? 1 : value
}
answer(user.updataCircleSetting, (ask) => {
  const one = need(ask)
  if (one.owner !== ask.user().id) refuse(403, '只有圈主可以修改设置')
  const title = ask.text('name').trim()
  if (title && title !== one.title) handOn(newer.circleInfoEdit, ask, { circles_id: one.id, title })
  const { SZFBQZ, SZNRBHQX, ...plain } = ask.arg
  const sent: Bag = { ...plain, ...recordOf(parsed(SZFBQZ)), ...recordOf(parsed(SZNRBHQX)) }
  const changes = Object.entries(settings).flatMap(([code, name]) =>
    sent[code] === undefined ? [] : [[name, settingOf(name, sent[code])] as const],
  )
  return handOn(newer.circleManageEdit, ask, { circles_id: one.id, ...Object.fromEntries(changes) })
})
alias(user.editSetting, user.updataCircleSetting)

// Members

/** The circle, for its members. */
function joined(ask: Ask): Club {
  const one = need(ask)
  member(ask, one)
  return one
}
const card = (ask: Ask, id: string) => entryIn(joined(ask).id, id) ?? refuse(404, '成员不存在')
answer(user.getCircleUser, (ask) => {
  const { name, uid } = card(ask, ask.text('user'))
  return ok({ nickname: name, with_user: uid })
})
answer(user.updateCircleUsers, (ask) => {
  const row = card(ask, ask.text('user'))
  if (row.uid !== ask.user().id && !manages(ask.me, row.club)) refuse(403, '只能修改自己的名片')
  return renameCard(row, ask.text('nickname'))
})
answer(user.footprint, (ask) => {
  const one = need(ask)
  const list = listedIn(one, ask.me).filter((post) => same(post.by, ask.text('userId')) && !post.anonymous)
  return paged({ ...ask, limit: ask.number('limit', 50) }, list, (post) => showPost(post, ask.me))
})
const hiddenFrom = (me: User) => (row: Membership) => shields.has(me, row.id)
answer(user.shieldList, (ask) => {
  const one = need(ask)
  const hidden = hiddenFrom(ask.user())
  return ok(memberships.filter((row) => row.club === one.id && hidden(row)).map(showMembership))
})

/** Circles with those members of each that fit; circles without any are left out. */
const circlesWith = (ask: Ask, fits: (row: Membership) => boolean) =>
  ok(
    clubs.flatMap((one) => {
      const rows = memberships.filter((row) => row.club === one.id && fits(row))
      return rows.length ? [{ circle: showCircle(one, ask.me), user: rows.map(showMembership) }] : []
    }),
  )
answer(user.circleShieldList, (ask) => circlesWith(ask, hiddenFrom(ask.user())))
answer(user.circleBlockList, (ask) => {
  const me = ask.user()
  return circlesWith(ask, ({ club, banned }) => !!banned && [1, 4].includes(memberOf(me, club)?.role ?? 5))
})
answer(user.circleUserList, (ask) => paged(ask, membersOf(joined(ask)), showMembership))

// Posts

answer(user.releaseDex, (ask) => ok(showPost(needPost(ask, ask.text('release')), ask.me)))
answer(user.operation, (ask) => {
  const one = need(ask)
  return paged(
    all(ask),
    listedIn(one, ask.me).filter(({ type }) => type === 3),
    (post) => showPost(post, ask.me),
  )
})
const draft = ({ arg }: Ask): Bag => ({
  circle_id: arg.circle,
  circles_article_id: arg.release,
  images: arg.cover,
  attachments: arg.file,
  label_id: arg.topic === undefined ? undefined : [arg.topic].flat(),
  is_original: arg.original,
  task_id: same(arg.type, 3) ? arg.parent_id : 0,
  punch_clock_id: arg.with_check,
})
/** The answer to a question is its first comment. */
function answerQuestion(ask: Ask) {
  const question = needPost(ask, ask.text('parent_id'))
  if (question.asked !== ask.user().id) refuse(403, '只有被提问的人可以回答')
  writeRemark(ask, question).pinned = true
  return done
}
answer(user.dataRelease, (ask) => {
  const type = ask.number('type')
  if (type === legacyPostType.answer) return answerQuestion(ask)
  return handOn(
    type === legacyPostType.homeworkTopic ? newer.circleHomeworkCreate : newer.circleArticleCreate,
    ask,
    draft(ask),
  )
})
alias(user.updataRelease, newer.circleArticleEdit, draft)
answer(user.circleDelete, (ask) => removePost(ask, needPost(ask, ask.text('id'))))

const head = (ask: Ask, post: Post) => manages(ask.user(), post.club) || refuse(403, '只有圈主和管理员可以操作')
const operations: Record<string, (ask: Ask, post: Post) => void> = {
  collect: (ask, post) => postCollections.set(ask.user(), post.id, true),
  uncollect: (ask, post) => postCollections.set(ask.user(), post.id, false),
  like: (ask, post) => postLikes.set(ask.user(), post.id, true),
  unlike: (ask, post) => postLikes.set(ask.user(), post.id, false),
  set_top: (ask, post) => head(ask, post) && (post.top = !post.top),
  set_essence: (ask, post) => head(ask, post) && (post.essence = true),
  remove_essence: (ask, post) => head(ask, post) && (post.essence = false),
  inside_column(ask, post) {
    head(ask, post)
    const column = find(findClub(post.club)!.columns, ask.text('column')) ?? refuse(404, '专栏不存在')
    fileIn(post, column)
  },
  shield_user(ask, post) {
    // The list of shielded members would give the name away.
    if (post.anonymous) refuse(422, '该作者已匿名，无法屏蔽')
    const row = entryIn(post.club, post.by)
    if (row) shields.set(ask.user(), row.id, ask.text('shield_user', 'shield') === 'shield')
  },
  share: (_, post) => void (post.heat += 3),
  share_comment: (_, post) => void (post.heat += 3),
}
answer(user.operateList, (ask) => {
  const action = ask.text('action')
  const operate = Object.hasOwn(operations, action) ? operations[action]! : refuse(404, '没有这个操作')
  const hidden = action === 'shield_user' && find(memberships, ask.text('id'))
  // The block list names the member, the posts' menu a post.
  if (hidden) shields.set(ask.user(), hidden.id, false)
  else operate(ask, needPost(ask, ask.text('id')))
  return done
})

answer(user.comment, (ask) => {
  writeRemark(ask, needPost(ask, ask.text('release')))
  return done
})
answer(user.commentReply, (ask: Ask) => {
  const post = needPost(ask, ask.text('release'))
  const parent = ask.text('parent_user_id') || ask.text('parent_id')
  // The pages know only whom they answer.
  const whom = Number(parent) || (post.anonymous ? post.by : 0)
  const answered = remarks.find((one) => one.post === post.id && (one.id === whom || one.by === whom))
  writeRemark(ask, post, answered?.id)
  return done
})
answer(user.commentList, (ask) => ok(comments(needPost(ask, ask.text('release')), ask.me)))

// Clock-ins, columns and topics

const showClock = ({ id, title, total_days, description }: (typeof clocks)[0]) => ({
  id,
  title,
  days: total_days,
  rules: description,
})
answer(user.checkInList, (ask) => {
  const one = need(ask)
  return ok(clocks.filter(({ club }) => club === one.id).map(showClock))
})
answer(user.incheck, (ask) => ok(showClock(needClock(ask.text('check')))))
answer(user.signcheck, (ask) => {
  const clock = needClock(ask.text('check'))
  if (!memberOf(ask.user(), clock.club)) refuse(403, '加入圈子后才能参加打卡')
  return done
})
answer(user.getColumn, (ask) => ok(need(ask).columns.map(({ id, title }) => ({ id, column_name: title }))))
answer(user.getTopic, (ask) => ok(labelsFor(need(ask), ask.me).map(({ id, title }) => ({ id, topic: title }))))
answer(user.circleTypeList, (ask) => paged(ask, postsIn(ask), (post) => showPost(post, ask.me)))

// What the newer operations do under names of their own

const renamed =
  (names: Record<string, string>) =>
  ({ arg }: Ask): Bag => ({
    circles_id: arg.circle,
    ...Object.fromEntries(Object.entries(names).map(([name, here]) => [name, arg[here]])),
  })
/** Topics and labels are the same; without a word on it everybody may use them. */
const labelled = (ask: Ask): Bag => ({
  is_all: 1,
  is_subject: 1,
  ...ask.arg,
  ...renamed({ title: ask.arg.topic === undefined ? 'title' : 'topic' })(ask),
})
const column = renamed({ special_column_id: 'id', title: 'column_name' })

alias(user.circle, newer.circleCreate, renamed({ title: 'name', avatar: 'cover', theme_id_array: 'themes' }))
alias(user.createCircle, newer.circleThemes)
alias(user.joinCircle, newer.circleJoin, renamed({}))
alias(user.quitCircle, newer.circleExit, renamed({}))
alias(user.invite, newer.circleInvite, renamed({}))
alias(user.circleExpireList, newer.circleUnrenewalList, renamed({}))
alias(user.circleUnblock, newer.circleBlackCancel, renamed({ uid: 'user' }))
alias(user.circleUnperate, newer.circleShieldCancel, renamed({ circles_user_id: 'id' }))
alias(user.payQuestion, newer.circleQuestionCreate, renamed({ question_uid: 'user' }))
alias(user.checkIn, newer.circleClockCreate, renamed({ description: 'rules', total_days: 'days' }))
alias(user.checkcheck, user.incheck)
alias(user.column, newer.circleColumnCreate, column)
alias(user.putColumnId, newer.circleColumnEdit, column)
alias(user.columnId, newer.circleColumnDelete, column)
for (const operation of [user.postTopic, user.postLabel]) alias(operation, newer.circleLabelsEdit, labelled)
for (const operation of [user.putTopic, user.putLabel]) alias(operation, newer.circleLabelsUpdate, labelled)
for (const operation of [user.deleteTopic, user.deleteLabel]) alias(operation, newer.circleLabelsDelete, renamed({}))
alias(user.LabelList, newer.circleLabelsList, renamed({}))
alias(user.getTopicId, newer.circleLabelDetail, renamed({}))

/** The owner makes a member an administrator, and an administrator a member again. */
answer(user.updateCircleUser, (ask) =>
  handOn(ask.number('role') === 4 ? newer.circleAdmin : newer.circleAdminCancel, ask, renamed({ uid: 'user' })(ask)),
)

// The entries that a circle sorts its posts by: columns and labels

const isColumn = (ask: Ask) => ask.text('type') === 'column'
answer(user.operateListPut, (ask) =>
  isColumn(ask)
    ? handOn(newer.circleColumnEdit, ask, column(ask))
    : handOn(newer.circleLabelsUpdate, ask, labelled(ask)),
)
answer(user.operateDelete, (ask) =>
  handOn(isColumn(ask) ? newer.circleColumnDelete : newer.circleLabelsDelete, ask, column(ask)),
)
answer(user.operateDetails, (ask) => {
  const one = need(ask)
  return ok(find<{ id: number }>(isColumn(ask) ? one.columns : one.labels, ask.text('id')) ?? refuse(404, '内容不存在'))
})
