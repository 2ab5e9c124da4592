/** Circles, members, posts and comments as the app sees them. */
import {
  MARK_ESSENCE,
  postType,
  membershipStatus,
  circleRole,
  type Circle,
  type CircleArticle,
  type CircleComment,
  type CircleMember,
  type CircleRole,
  type MemberSummary,
} from '../../src/model/circle'
import { renewalNeed, type CircleConfig } from '../../src/model/circleSettings'
import { teaser } from '../../src/model/outsiders'
import { lightRow } from '../../src/utils/lightRow'
import { cut, lengthOf } from '../../src/utils/written'
import { personById } from './agencyViews'
import {
  challenges,
  findPost,
  likesOf,
  listedIn,
  postCollections,
  postLikes,
  posts,
  postsOf,
  threadsOn,
  remarksFor,
  threadOf,
  writtenInWeek,
} from './circlePosts'
import type { Challenge, Club, Membership, Post, Remark } from './circleTypes'
import { elapsed } from './elapsed'
import { userOf, type Viewer } from './people'
import { ago, stamp } from './seed'
import {
  daysAsMember,
  daysUntil,
  membershipIn,
  findClub,
  isMemberOrApplicant,
  isRenewable,
  isLapsed,
  memberOf,
  membersOf,
  memberName,
  respondentsOf,
  serviceState,
  termEnd,
} from './circles'
import {
  countsAsMember,
  isNameless,
  isPublic,
  isShutOut,
  isVisible,
  shownId,
  manages,
  mayChange,
  mayDelete,
  mayRead,
  mayDeleteRemark,
} from './circleRights'

const roleTexts = ['', '圈主', '合伙人', '嘉宾', '管理员', '成员']

export const showMembership =
  (me: Viewer) =>
  (row: Membership): CircleMember => {
    const { id, uid, role, introduction, created_at } = row
    const user = personById(uid)
    return {
      id,
      uid,
      role,
      created_at,
      name: memberName(row, me),
      avatar: user.avatar,
      role_text: roleTexts[role],
      camp_introduction: introduction,
      user,
      user_model: user,
    }
  }

/** Adds the membership's private fields. Call it only if the viewer is this member or manages the circle. */
export const showWholeMembership =
  (me: Viewer) =>
  (row: Membership): CircleMember => ({
    ...showMembership(me)(row),
    status: row.status,
    is_dynamic_message: row.notices,
    expiration_date: row.expires,
  })

const author = (id: number, uid: number, me: Viewer): CircleMember => {
  const member = membershipIn(id, uid)
  if (member) return showMembership(me)(member)
  const { nickname, avatar } = personById(uid)
  return { id: 0, uid, name: nickname, avatar, role_text: '成员' }
}

const NAMELESS: CircleMember = { id: 0, uid: 0, name: '匿名成员', avatar: '', role_text: '成员' }

/** The person to show as a text's writer. An anonymous writer's user id is sent only to that writer: the app needs the
 *  id to recognise the user's own texts. */
const speaker = (post: Post, uid: number, me: Viewer) =>
  isNameless(post, uid) ? { ...NAMELESS, uid: shownId(post, uid, me) } : author(post.club, uid, me)

export function showRemark(remark: Remark, me: Viewer, replies = threadOf(remark, me).slice(1)): CircleComment {
  const post = findPost(remark.post)!
  const answered = remark.to ? speaker(post, remark.to, me) : undefined
  return {
    id: remark.id,
    content: remark.content,
    created_at: elapsed(Date.parse(remark.created_at)),
    is_delete: mayDeleteRemark(remark, post, me),
    is_top: !!remark.pinned,
    to_uid: answered?.uid ?? 0,
    circles_user_model: speaker(post, remark.by, me),
    ...(answered && { reply_person: { name: answered.name } }),
    son: replies.map((reply) => showRemark(reply, me, [])),
  }
}

function summaryOf(id: number, uid: number, me: Viewer): MemberSummary {
  const { name, avatar } = author(id, uid, me)
  const member = membershipIn(id, uid)
  const written = posts.filter((post) => post.club === id && post.by === uid && !post.anonymous && isPublic(post))
  return {
    id: uid,
    avatar,
    nickname: name,
    days: member ? daysAsMember(member) : 0,
    release_count: written.length,
    like_count: written.reduce((sum, post) => sum + likesOf(post), 0),
  }
}

export function excerpt(post: Post, me: Viewer): string {
  const { content, images, attachments } = post
  if (mayRead(post, me)) return lengthOf(content) > 100 ? `${cut(content, 100)}…` : content
  return `${teaser(content)}${images.length ? '[图片]' : ''}${attachments.length ? '[文件]' : ''}`
}

function rights(post: Post, me: Viewer) {
  const head = manages(me, post.club)
  const list = [
    head && '置顶',
    head && '精华',
    head && '专栏',
    mayChange(post, me) && '修改',
    mayDelete(post, me) && '删除',
  ].filter((value) => value !== false)
  return { id: head ? [MARK_ESSENCE] : [], list: list.map((value) => ({ value })) }
}

export const rulesFor = (clock: Challenge, me: Viewer) =>
  mayRead(clock, me) ? clock.description : teaser(clock.description)

export const textFor = (post: Post, me: Viewer) => (mayRead(post, me) ? post.content : excerpt(post, me))

export const homeworkOf = ({ homework }: Post, me: Viewer) =>
  [findPost(homework)].find((topic) => topic && isVisible(topic, me))

export function showPost(post: Post, me: Viewer): CircleArticle {
  const one = findClub(post.club)!
  const open = mayRead(post, me)
  const topic = homeworkOf(post, me)
  const clock = challenges.find(({ id }) => id === post.clock)
  const writer = speaker(post, post.by, me)
  const threads = threadsOn(post, me)
  return {
    id: post.id,
    circle_id: one.id,
    uid: writer.uid,
    type: post.type,
    content: textFor(post, me),
    introduction: excerpt(post, me),
    images: open ? post.images : [],
    attachments: open ? post.attachments : [],
    label_data: one.labels.filter(({ id }) => post.labels.includes(id)),
    task_id: post.homework,
    task_data: topic && { id: topic.id, introduction: excerpt(topic, me) },
    ...(post.asked && { question_data: { answer_circles_user_model: author(one.id, post.asked, me) } }),
    punch_clock_id: post.clock,
    ...(clock && { punch_clock_data: { id: clock.id, title: clock.title } }),
    special_column_id: post.columns[0] ?? 0,
    is_join: countsAsMember(post, me),
    is_like: postLikes.has(me, post.id),
    is_collection: postCollections.has(me, post.id),
    is_original: post.original,
    ...post.details,
    is_essence: post.essence ? 1 : 0,
    is_top: post.top,
    is_manager: manages(me, one.id),
    is_headgear: writer.role === circleRole.owner,
    heat: post.heat,
    circles_user_id: writer.id,
    circles_user_model: writer,
    ...(post.anonymous ? { anonymous: 1 } : { writer: summaryOf(one.id, post.by, me) }),
    circles_model: { id: one.id, title: one.title },
    article_comment: {
      // Cards show at most three comments, replies included.
      list: threads.slice(0, 3).map((remark) => showRemark(remark, me, threadOf(remark, me).slice(1, 3))),
      count: remarksFor(post, me).length,
    },
    publish_time: post.publish_time,
    created_at: post.created_at,
    created_at_go: elapsed(Date.parse(post.created_at)),
    role_list: rights(post, me),
  } as CircleArticle
}

function leader(one: Club, me: Viewer) {
  const { nickname, avatar } = personById(one.owner)
  return { name: memberName(membershipIn(one.id, one.owner)!, me), nickname, avatar }
}

export function clubCard(one: Club, me: Viewer): Circle {
  const written = postsOf(one)
  const circle_leader = leader(one, me)
  return {
    id: one.id,
    title: one.title,
    avatar: one.avatar,
    number: one.number,
    introduction: one.introduction,
    heat: one.heat,
    number_people: membersOf(one).length,
    article_sum: written.length,
    is_pay: one.price ? 1 : 0,
    pay_number: one.price,
    pay_type: one.pay_type,
    is_join: !!memberOf(me, one.id),
    circle_leader,
    circles_leader_user_model: circle_leader,
    renew: written.filter(({ created_at }) => created_at > ago(1)).length,
    created_at: one.created_at,
  }
}

/** Outsiders and lapsed members don't get the welcome text: it may contain what members pay for. */
export function configFor({ id, config }: Club, me: Viewer): CircleConfig {
  const member = memberOf(me, id)
  return member && !isLapsed(member) ? config : { ...config, joining_rep_content: '' }
}

export function showClub(one: Club, me: Viewer): Circle {
  const member = membershipIn(one.id, me?.id)
  const all = postsOf(one)
  const staff = membersOf(one).map(showMembership(me))
  const of = (role: CircleRole) => staff.filter((row) => row.role === role)
  const head = manages(me, one.id)
  const [left, service] = [member ? daysUntil(member.expires) : 0, daysUntil(one.expires)]
  const due = member?.status === membershipStatus.member && isRenewable(member)
  return {
    ...clubCard(one, me),
    // Also true while a request to join waits for approval.
    is_join: isMemberOrApplicant(me, one),
    is_shut_out: !!me && isShutOut(one, me.id),
    highlights: one.highlights,
    CirclesThemeModel: one.themes,
    lineup: { creater: of(circleRole.owner)[0]!, partner: of(circleRole.partner), guest: of(circleRole.guest) },
    circles_user_model: member && showWholeMembership(me)(member),
    config_model: configFor(one, me),
    question_sum: all.filter(({ type }) => type === postType.question).length,
    essence_sum: all.filter(({ essence }) => essence).length,
    week_article_num: writtenInWeek(one).length,
    start_time: (member?.created_at ?? stamp()).slice(0, 10),
    end_time: (member?.expires ?? termEnd(one)).slice(0, 10),
    expiration_date: one.expires,
    is_expiration: serviceState(one),
    expiration_day: Math.abs(service),
    is_expiration_tips: due ? 1 : 0,
    user_renew: due ? (isLapsed(member) ? renewalNeed.expired : renewalNeed.expiring) : renewalNeed.none,
    user_renew_day: Math.abs(left),
    is_manage_column: head,
    is_create_clock: head,
    is_create_homework: head,
    is_circles_user_num: staff.length > 10,
    is_article_sum: all.length >= 10,
    is_formal_operate: staff.length > 10 && all.length >= 10 && !!userOf(one.owner)?.card_number,
    CirclesUserCount: 10,
    alarm_clock_article_quantity: one.config.alarm_clock_article_quantity,
    question_list: respondentsOf(one).map(({ uid }) => ({ avatar: personById(uid).avatar })),
    article: listedIn(one, me)
      .slice(0, 3)
      .map((post) => lightRow(showPost(post, me))),
  }
}
