/** What follows when a news item, a circle post, a circle membership or a whole circle ends, or when a user blocks
 *  another. */
import { circleRole, membershipStatus } from '../../src/model/circle'
import { viewScope } from '../../src/model/publish'
import { isMembership } from '../../src/tables/money'
import { dropMembership, turnDownRequest } from './admission'
import { answeredOnce, challenges, posts, remarks } from './circlePosts'
import { isPublished } from './circleRights'
import { clubs, findClub, formerMemberships, memberships, membersOf } from './circles'
import type { Club, Membership, Post } from './circleTypes'
import { commentsOn, removeComments } from './comments'
import { noteDeparture } from './departures'
import { notify } from './events'
import { messages } from './messages'
import { items, topicOf, type Item } from './news'
import { isUnnamed, HIDDEN_QUESTION } from './newsRights'
import { refund } from './payments'
import { blocks, follows } from './relations'
import { ago, dropFrom } from './seed'
import { earnings } from './wallets'
import { wares, type Ware } from './wares'

export function endItem(item: Item): void {
  item.deleted = true
  dropFrom(items, (other) => other === item)
  removeComments(commentsOn(item))
  for (const answer of items.filter(({ question }) => question === item.id)) {
    if (item.anonymous) answer.asker = item.by
    answer.title = item.title
    // The answers stay, but not the title of a question for followers only.
    if (item.view_scope === viewScope.followers)
      Object.assign(answer, {
        title: HIDDEN_QUESTION,
        topics: answer.topics.filter((id) => topicOf(id)?.title !== item.title),
      })
  }
  // Deletes notices from anonymous writers: without the item they would show the writer's name.
  dropFrom(messages, (message) => message.item === item.id && !!message.from && isUnnamed(item, message.from))
}

/** The fee goes back only if the member who was asked hasn't answered. */
function returnFee(post: Post): void {
  const sale = refund('CIRCLE_QUESTIONS', post.by, post.id)
  if (!sale) return
  Object.assign(post, { paid: false, refunded: true })
  notify('feeReturn', post, sale.price)
}

export function endPost(post: Post): void {
  returnFee(post)
  const { by, club, created_at, answered, paid } = post
  if (answered && !paid) answeredOnce.push({ by, club, created_at })
  dropFrom(posts, (other) => other === post)
  dropFrom(remarks, (remark) => remark.post === post.id)
}

/** Deletes the member's unpublished posts. Some of them wait for the renewal of an expired membership. Call this before
 *  the member is removed or banned: afterwards `isPublished` finds no membership, and counts the waiting posts as
 *  published. */
const withdrawScheduled = ({ club, uid }: Membership) =>
  posts.filter((post) => post.club === club && post.by === uid && !isPublished(post)).forEach(endPost)

/** Call this when a member leaves or is banned. It refunds unanswered questions to and from this member. Only anonymous
 *  questions from this member wait for `lapseQuestions`: a refund now would reveal who asked them. */
const returnFees = ({ club: id, uid }: Membership) =>
  posts
    .filter(({ club, by, asked, anonymous }) => club === id && (asked === uid || (by === uid && !anonymous)))
    .forEach(returnFee)

const ANSWER_DAYS = 3
export const lapseQuestions = () =>
  posts
    .filter(({ paid, answered, created_at }) => paid && !answered && created_at < ago(ANSWER_DAYS))
    .forEach(returnFee)
setInterval(lapseQuestions, 60_000).unref()

/** Blocks a user. Refunds unanswered questions between the two users, and turns down a request of one to join the
 *  other's circle. Anonymous questions stay open, since a refund now would reveal who asked them. If no answer comes in
 *  time, `lapseQuestions` refunds them. */
export function block(me: { id: number }, other: { id: number }): void {
  blocks.set(me, other.id, true)
  follows.set(me, other.id, false)
  follows.set(other, me.id, false)
  const isBetween = (...ids: (number | undefined)[]) => ids.every((id) => id === me.id || id === other.id)
  posts.filter(({ by, asked, anonymous }) => !anonymous && isBetween(by, asked)).forEach(returnFee)
  memberships
    .filter((row) => row.status === membershipStatus.waiting && isBetween(row.uid, findClub(row.club)!.owner))
    .forEach(turnDownRequest)
}

/** The membership record stays, so that the user can't join again. */
export function banMember(row: Membership): void {
  withdrawScheduled(row)
  row.banned = true
  returnFees(row)
}

export function endClubMembership(row: Membership): void {
  if (row.status === membershipStatus.waiting) return turnDownRequest(row)
  withdrawScheduled(row)
  dropMembership(row)
  formerMemberships.push(row)
  noteDeparture(row.uid, `circle ${row.club}`)
  returnFees(row)
}

export function endClub(one: Club): void {
  posts.filter(({ club }) => club === one.id).forEach(endPost)
  memberships.filter(({ club }) => club === one.id).forEach(endClubMembership)
  dropFrom(challenges, ({ club }) => club === one.id)
  dropFrom(clubs, (other) => other === one)
}

/** The order in which members inherit a circle. */
const heirs: number[] = [circleRole.partner, circleRole.admin, circleRole.guest, circleRole.member]
const rankOf = ({ role, created_at }: Membership) => `${heirs.indexOf(role)} ${created_at}`

export function passOnClub(one: Club): void {
  const [heir] = membersOf(one)
    .filter(({ uid }) => uid !== one.owner)
    .toSorted((a, b) => rankOf(a).localeCompare(rankOf(b)))
  if (!heir) return endClub(one)
  one.owner = heir.uid
  heir.role = circleRole.owner
  const isFee = ({ kind, about }: Ware) => isMembership(kind) && about === String(one.id)
  for (const ware of wares) if (isFee(ware)) ware.seller = heir.uid
  // The new owner also decides on pending requests to join, and earns their fees.
  for (const earning of earnings) if (earning.sale?.refundable?.() && isFee(earning.sale.ware)) earning.by = heir.uid
  notify('inheritance', one)
}
