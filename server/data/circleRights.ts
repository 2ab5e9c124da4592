/** Who may read, know and change what is written in circles. */
import { type seats, type CircleRole, circleRole } from '../../src/model/circle'
import { isOpen } from '../../src/model/outsiders'
import type { Viewer } from '../samples/cast'
import { entryIn, findClub, isLapsed, lastEntryIn, memberOf, paysFor } from './circles'
import type { Club, Membership, Post, Remark } from './circleTypes'
import { apart, blocks } from './relations'
import { DAY, stamp } from './seed'

const { owner, partner, admin } = circleRole
export const isManager = (role?: CircleRole) => role === owner || role === partner || role === admin
export const manages = (me: { id: number } | undefined, id: number) => isManager(memberOf(me, id)?.role)

export const owns = (me: Viewer, { owner }: Club) => owner === me?.id

/** The name on a member's card. */
export const mayRename = ({ uid, club }: Membership, me: Viewer) => uid === me?.id || manages(me, club)

/** Whoever was asked answers, but nothing of which the fee went back: its asker would get a paid answer for nothing. */
export const mayAnswer = ({ asked, refunded }: Post, me: Viewer) => !!me && asked === me.id && !refunded

/** The owner invites partners, whoever manages the circle also guests. */
export const mayInvite = (me: { id: number } | undefined, id: number, role: keyof typeof seats) =>
  role === circleRole.partner ? memberOf(me, id)?.role === circleRole.owner : manages(me, id)

/** A circle that doesn't want to be found shows outside itself to its members alone, and so does one whose owner and the
 *  viewer are apart. */
export const mayFind = ({ id, owner, config }: Club, me: Viewer) =>
  (config.search_user !== 0 && !apart(me, { id: owner })) || !!memberOf(me, id)

/** A post, or the rules of a challenge. */
type Written = Pick<Post, 'club' | 'by' | 'created_at' | 'paid'>

/** Whether the viewer is a member for this post, or for what was written below it at that time: a lapsed one is, for what
 *  was written until the end, and whoever has paid for an answer stays one for it. */
export function isInside(post: Written, me: Viewer, at = post.created_at): boolean {
  if (post.paid && isMine(post, me)) return true
  const member = memberOf(me, post.club)
  return !!member && (!isLapsed(member) || at <= member.expires)
}

/** What is written in a paid circle, or in one that chooses its members, is for these. */
export function mayRead(post: Written, me: Viewer): boolean {
  const one = findClub(post.club)
  return !one || isOpen(one.price, one.config) || isMine(post, me) || isInside(post, me)
}

/** What was scheduled for after the end of its writer's term waits for the renewal. */
function isInTerm({ by, club, publish_time }: Post): boolean {
  const member = memberOf({ id: by }, club)
  return !member || !paysFor(member) || publish_time <= member.expires
}
export const isOut = (post: Post) =>
  !post.pending && (!post.publish_time || (post.publish_time <= stamp() && isInTerm(post)))

/** A circle may keep its ordinary members from what was written more than 60 days before they came, and so whoever
 *  hasn't come yet. */
export function isBeforeTheirTime(post: Post, me: Viewer): boolean {
  const member = memberOf(me, post.club)
  if (!findClub(post.club)?.config.new_member_read_limit || (member && member.role !== circleRole.member)) return false
  return post.created_at < stamp((member ? Date.parse(member.created_at) : Date.now()) - 60 * DAY)
}

/** Whom its owner has blocked takes no part in a circle, unless as a partner, guest or administrator: these the owner has
 *  appointed. */
export const isShutOut = ({ id, owner }: Club, uid: number) =>
  blocks.has({ id: owner }, uid) && (entryIn(id, uid)?.role ?? circleRole.member) === circleRole.member

/** Whom a post's writer has blocked says nothing more below it, unless he manages the circle. What others have said there
 *  isn't the writer's to take away. */
export const isUnwelcome = (post: Post, uid: number) =>
  !post.anonymous && blocks.has({ id: post.by }, uid) && !manages({ id: uid }, post.club)

/** What a blacklisted member has written only he still sees, and so whoever is shut out. Nameless words that went with the
 *  others would be known as his. */
export const isSilenced = (post: Post, uid: number) =>
  !isNameless(post, uid) && (!!lastEntryIn(post.club, uid)?.banned || isShutOut(findClub(post.club)!, uid))

/** A question comes out with its answer. */
export const isPublic = (post: Post) => isOut(post) && (!post.asked || !!post.answered) && !isSilenced(post, post.by)
const waitsFor = (me: Viewer, post: Post) => mayAnswer(post, me) && !!memberOf(me, post.club)

/** Whether the post exists for the viewer, in a list or by its id. */
export const isVisible = (post: Post, me: Viewer) =>
  !post.pending && (isMine(post, me) || waitsFor(me, post) || (isPublic(post) && !isBeforeTheirTime(post, me)))

export const isMine = ({ by }: Pick<Post, 'by'>, me: Viewer) => by === me?.id

/** Its writer changes it, but no question under which its answer stands already. */
export const mayChange = (post: Post, me: Viewer) => isMine(post, me) && !post.answered

/** Whoever wrote a post or a comment may take it back, and those who manage the circle. But a paid answer stays for its
 *  asker, and with it the question. */
export const mayDelete = (post: Post, me: Viewer) =>
  isMine(post, me) || (manages(me, post.club) && !(post.paid && post.answered))
export const mayUnsay = (remark: Remark, post: Post, me: Viewer) =>
  (isMine(remark, me) || manages(me, post.club)) && !isSold(remark, post)
export const isSold = ({ by }: Remark, { paid, asked }: Post) => !!paid && by === asked

/** Who asked anonymously stays unnamed in the talk under the question too. */
export const isNameless = (post: Post, uid: number) => !!post.anonymous && uid === post.by
/** The id under which the viewer knows somebody in that talk. */
export const knownId = (post: Post, uid: number, me: Viewer) => (isNameless(post, uid) && uid !== me?.id ? 0 : uid)
