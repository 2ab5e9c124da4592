/** What is written in circles: posts, comments and challenges (打卡). */
import { circleRole, postType } from '../../src/model/circle'
import type { Viewer } from './people'
import {
  countsAsMember,
  isMine,
  isNameless,
  isPublic,
  isSilenced,
  isPaidAnswer,
  isVisible,
  mayFind,
  mayRead,
} from './circleRights'
import { findClub, lastMembershipIn, memberOf, membersOf } from './circles'
import type { Challenge, Club, Post, Remark } from './circleTypes'
import { Marks } from './reactions'
import { apart, blocks } from './relations'
import { ago, dropFrom, find, sequence, stamp } from './seed'

const nextPostId = sequence(22_001)
const nextRemarkId = sequence(23_001)

export const postLikes = new Marks()
export const postCollections = new Marks()
export const postVisits = new Marks()
/** The memberships whose posts a user hides. */
export const hiddenMembers = new Marks()

export const challenges: Challenge[] = []
/** `posts` and `remarks` have the latest first. */
export const posts: Post[] = []
export const remarks: Remark[] = []
/** Deleted free questions that had an answer. They still count towards the asker's free questions of that month. */
export const answeredOnce: Pick<Post, 'by' | 'club' | 'created_at'>[] = []

export const noDetails: Post['details'] = { theme_ids: [], remark: '', address_name: '', address: '', lng: '', lat: '' }

export function putInOrder(post: Post): Post {
  dropFrom(posts, (other) => other === post)
  const at = posts.findIndex(({ created_at }) => created_at <= post.created_at)
  posts.splice(at < 0 ? posts.length : at, 0, post)
  return post
}

export function addPost(values: Pick<Post, 'club' | 'by' | 'content'> & Partial<Post>): Post {
  const post: Post = {
    id: nextPostId(),
    type: postType.post,
    images: [],
    attachments: [],
    labels: [],
    homework: 0,
    clock: 0,
    columns: [],
    original: 0,
    details: noDetails,
    essence: false,
    top: false,
    heat: 0,
    likes: 0,
    publish_time: '',
    created_at: stamp(),
    ...values,
  }
  return putInOrder(post)
}

export function addRemark(values: Pick<Remark, 'post' | 'by' | 'content'> & Partial<Remark>): Remark {
  const remark = { id: nextRemarkId(), thread: 0, to: 0, created_at: stamp(), ...values }
  remarks.unshift(remark)
  const post = findPost(remark.post)
  if (post?.asked === remark.by) post.answered = true
  return remark
}
export function removeRemark(id: number): void {
  for (const reply of remarks.filter(({ thread }) => thread === id))
    if (isPaidAnswer(reply, findPost(reply.post)!)) Object.assign(reply, { thread: 0, to: 0 })
  dropFrom(remarks, (one) => one.id === id || one.thread === id)
}

export const findPost = (id: unknown) => find(posts, id)

/** The answer to a question: the earliest comment by the member who was asked. `remarks` has the latest first. */
export const answerTo = ({ id, asked }: Post) => remarks.findLast(({ post, by }) => post === id && by === asked)

/** The post's comments, except those that are hidden from `me`. Non-members may see how many comments there are, but
 *  may not read them: `threadsOn` checks that. If `me` has blocked the writer of an anonymous post, the writer's
 *  comments below it stay visible: if they disappeared, `me` could tell who wrote the post. */
export function remarksFor(post: Post, me: Viewer): Remark[] {
  const hasLapsed = countsAsMember(post, me) && !countsAsMember(post, me, stamp())
  const isOwnAnswer = (remark: Remark) =>
    isMine(post, me) &&
    remark.by === post.asked &&
    (remark === answerTo(post) || remark.created_at < blocks.of(me!).find(({ on }) => on === remark.by)!.at)
  const isUnheard = (remark: Remark) =>
    (blocks.has(me, isNameless(post, remark.by) ? 0 : remark.by) && !isOwnAnswer(remark)) ||
    (![me?.id, post.asked].includes(remark.by) && isSilenced(post, remark.by)) ||
    (hasLapsed && !countsAsMember(post, me, remark.created_at))
  return remarks.filter((one) => one.post === post.id && !isUnheard(one))
}

const startOf = ({ id, thread }: Remark) => thread || id
export const threadOf = (remark: Remark, me: Viewer): Remark[] =>
  remarksFor(findPost(remark.post)!, me)
    .filter((one) => startOf(one) === startOf(remark))
    .toReversed()

/** The oldest visible comment of each thread. */
export function threadsOn(post: Post, me: Viewer): Remark[] {
  const heard = countsAsMember(post, me) ? remarksFor(post, me) : []
  const first = new Map(heard.map((one) => [startOf(one), one]))
  return heard.filter((one) => first.get(startOf(one)) === one).sort((a, b) => Number(!!b.pinned) - Number(!!a.pinned))
}

export const likesOf = (post: Post) => post.likes + postLikes.count(post.id)

export const postsOf = (one: Club) => posts.filter((post) => post.club === one.id && isPublic(post))

export function writtenInWeek(one: Club): Post[] {
  const leads = new Set(membersOf(one).flatMap(({ role, uid }) => (role === circleRole.member ? [] : uid)))
  const since = [ago(7), one.planned_since ?? ''].toSorted().at(-1)!
  return postsOf(one).filter(({ by, anonymous, created_at }) => leads.has(by) && !anonymous && created_at > since)
}

/** If a post has a label whose `is_subject` is 0, the circle shows it only in the list of that label. The feeds and the
 *  search leave it out. */
function belongsUnder(post: Post, labelId: number): boolean {
  const keeping = findClub(post.club)!.labels.filter(({ id, is_subject }) => !is_subject && post.labels.includes(id))
  return !keeping.length || keeping.some(({ id }) => id === labelId)
}

/** Whether the viewer has blocked the writer or hidden the writer's posts. Anonymous posts stay visible: if they
 *  disappeared together with the writer's other posts, they would reveal the writer. */
const isShielded = (post: Post, me: Viewer) =>
  !post.anonymous && (blocks.has(me, post.by) || hiddenMembers.has(me, lastMembershipIn(post.club, post.by)?.id ?? 0))

/** Whether lists show the post to the viewer. */
export const isShown = (post: Post, me: Viewer, labelId = 0) =>
  isVisible(post, me) && belongsUnder(post, labelId) && !isShielded(post, me)

export const isChallengeOnly = (post: Post) => !!challenges.find(({ id }) => id === post.clock)?.show_type

export const isShownOutside = (post: Post, me: Viewer) =>
  isShown(post, me) &&
  !isChallengeOnly(post) &&
  mayFind(findClub(post.club)!, me) &&
  (post.anonymous || !apart(me, { id: post.by }))

/** Leaves out what a lapsed member may not read. */
export function listedIn(one: Club, me: Viewer, { clock = 0, labelId = 0 } = {}): Post[] {
  const member = memberOf(me, one.id)
  return posts.filter(
    (post) =>
      post.club === one.id &&
      isShown(post, me, labelId) &&
      (labelId ? post.labels.includes(labelId) : clock ? post.clock === clock : !isChallengeOnly(post)) &&
      (!member || mayRead(post, me)),
  )
}
