/** What follows when something that was written ends: news items, posts of circles, and whole circles. */
import { circleRole, membershipStatus } from '../../src/model/circle'
import { isMembership } from '../../src/tables/money'
import { drop, turnDown } from './admission'
import { answeredOnce, clocks, posts, remarks } from './circlePosts'
import { isOut } from './circleRights'
import { clubs, findClub, formers, memberships, membersOf } from './circles'
import type { Club, Membership, Post } from './circleTypes'
import { commentsOn, removeComments } from './comments'
import { noteDeparture } from './departures'
import { report } from './events'
import { messages } from './messages'
import { items, topicOf, type Item } from './news'
import { isUnnamed, UNTOLD } from './newsRights'
import { refund } from './payments'
import { ago, dropFrom } from './seed'
import { earnings } from './wallets'
import { wares, type Ware } from './wares'

export function endItem(item: Item): void {
  item.deleted = true
  dropFrom(items, (other) => other === item)
  removeComments(commentsOn(item))
  for (const answer of items.filter(({ question }) => question === item.id)) {
    if (item.anonymous) answer.asker = item.by
    // What only fans could read doesn't come out with its end.
    if (item.view_scope === 3)
      Object.assign(answer, { title: UNTOLD, topics: answer.topics.filter((id) => topicOf(id)?.title !== item.title) })
  }
  // Without their item the notices would name its writer.
  dropFrom(messages, (message) => message.item === item.id && !!message.from && isUnnamed(item, message.from))
}

/** The fee of a question goes back as long as nobody has answered it. */
function returnFee(post: Post): void {
  const sale = refund('CIRCLE_QUESTIONS', post.by, post.id)
  if (!sale) return
  Object.assign(post, { paid: false, refunded: true })
  report('feeReturn', post, sale.price)
}

export function endPost(post: Post): void {
  returnFee(post)
  const { by, club, created_at, answered, paid } = post
  if (answered && !paid) answeredOnce.push({ by, club, created_at })
  dropFrom(posts, (other) => other === post)
  dropFrom(remarks, (remark) => remark.post === post.id)
}

/** What a member had scheduled doesn't appear any more. Asked while he is one: his term tells what is out. */
const withdrawScheduled = ({ club, uid }: Membership) =>
  posts.filter((post) => post.club === club && post.by === uid && !isOut(post)).forEach(endPost)

/** Whoever waits for a paid answer of this member gets the fee back, and so does the member for what he has asked: from
 *  outside he can't take it back. Only a nameless question stands: its end would tell whose it was. */
const returnFees = ({ club: id, uid }: Membership) =>
  posts
    .filter(({ club, by, asked, anonymous }) => club === id && (asked === uid || (by === uid && !anonymous)))
    .forEach(returnFee)

const ANSWER_DAYS = 3
/** Whoever asked, and also when he is out: only so a nameless question that nobody answers doesn't keep its fee. */
export const lapseQuestions = () =>
  posts
    .filter(({ paid, answered, created_at }) => paid && !answered && created_at < ago(ANSWER_DAYS))
    .forEach(returnFee)
setInterval(lapseQuestions, 60_000).unref()

/** Two who are apart read neither each other's questions nor the answers, and neither lets the other into a circle. Only a
 *  nameless question stands: its end would tell whose it was. */
export function endBetween(one: { id: number }, other: { id: number }): void {
  const isBetween = (...ids: (number | undefined)[]) => ids.every((id) => id === one.id || id === other.id)
  posts.filter(({ by, asked, anonymous }) => !anonymous && isBetween(by, asked)).forEach(returnFee)
  memberships
    .filter((row) => row.status === membershipStatus.waiting && isBetween(row.uid, findClub(row.club)!.owner))
    .forEach(turnDown)
}

/** Into the circle's blacklist: the entry stays, so that nobody joins anew. */
export function ban(row: Membership): void {
  withdrawScheduled(row)
  row.banned = true
  returnFees(row)
}

/** Somebody leaves a circle, is removed, or is not let in. */
export function endClubMembership(row: Membership): void {
  if (row.status === membershipStatus.waiting) return turnDown(row)
  withdrawScheduled(row)
  drop(row)
  formers.push(row)
  noteDeparture(row.uid, `circle ${row.club}`)
  returnFees(row)
}

/** With everything that was written in it. */
export function endClub(one: Club): void {
  posts.filter(({ club }) => club === one.id).forEach(endPost)
  memberships.filter(({ club }) => club === one.id).forEach(endClubMembership)
  dropFrom(clocks, ({ club }) => club === one.id)
  dropFrom(clubs, (other) => other === one)
}

/** Partners come first, then administrators, guests and members, each by how long they have been there. */
const ranks = [0, 1, 2, 4, 3, 5]
const rankOf = ({ role, created_at }: Membership) => `${ranks[role]} ${created_at}`

/** The owner is gone: the next in rank takes the circle over, and earns its fees from now on. */
export function passOnClub(one: Club): void {
  const [heir] = membersOf(one)
    .filter(({ uid }) => uid !== one.owner)
    .toSorted((a, b) => rankOf(a).localeCompare(rankOf(b)))
  if (!heir) return endClub(one)
  one.owner = heir.uid
  heir.role = circleRole.owner
  const isFee = ({ kind, about }: Ware) => isMembership(kind) && about === String(one.id)
  for (const ware of wares) if (isFee(ware)) ware.seller = heir.uid
  // He also decides on who waits to be let in.
  for (const earning of earnings) if (earning.sale?.refundable?.() && isFee(earning.sale.ware)) earning.by = heir.uid
  report('inheritance', one)
}
