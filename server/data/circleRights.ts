/** Who may find a circle, and who may read, answer and change what is written there. */
import { circleRole, type mostByRole, type CircleRole } from '../../src/model/circle'
import { isOpen } from '../../src/model/circleSettings'
import type { Someone, Viewer } from './people'
import { membershipIn, findClub, isLapsed, lastMembershipIn, memberOf, hasTerm } from './circles'
import type { Club, Membership, Post, Remark } from './circleTypes'
import { apart, blocks } from './relations'
import { DAY, stamp } from './seed'

const { owner, partner, admin } = circleRole
export const isManager = (role?: CircleRole) => role === owner || role === partner || role === admin
export const manages = (me: Someone, id: number) => isManager(memberOf(me, id)?.role)

export const owns = (me: Viewer, { owner }: Club) => owner === me?.id

export const mayRename = ({ uid, club }: Membership, me: Viewer) => uid === me?.id || manages(me, club)

/** After a refund nobody may answer the question: the asker would get a paid answer for free. */
export const mayAnswer = ({ asked, refunded }: Post, me: Viewer) => !!me && asked === me.id && !refunded

export const mayInvite = (me: Someone, id: number, role: keyof typeof mostByRole) =>
  role === circleRole.partner ? memberOf(me, id)?.role === circleRole.owner : manages(me, id)

/** Whether the circle may show in searches and lists. */
export const mayFind = ({ id, owner, config }: Club, me: Viewer) =>
  (config.search_user !== 0 && !apart(me, { id: owner })) || !!memberOf(me, id)

/** A post, or the rules of a challenge. */
type Written = Pick<Post, 'club' | 'by' | 'created_at' | 'paid'>

/** Whether the viewer has a member's access to this post. An expired membership still gives access to posts that were
 *  written before its end. The asker of a paid question always has access. */
export function countsAsMember(post: Written, me: Viewer, at = post.created_at): boolean {
  if (post.paid && isMine(post, me)) return true
  const member = memberOf(me, post.club)
  return !!member && (!isLapsed(member) || at <= member.expires)
}

export function mayRead(post: Written, me: Viewer): boolean {
  const one = findClub(post.club)
  return !one || isOpen(one.price, one.config) || isMine(post, me) || countsAsMember(post, me)
}

/** Whether the writer's membership lasts until the post's scheduled time. If not, the post waits until the membership
 *  is renewed. */
function isInTerm({ by, club, publish_time }: Post): boolean {
  const member = memberOf({ id: by }, club)
  return !member || !hasTerm(member) || publish_time <= member.expires
}
export const isPublished = (post: Post) =>
  !post.pending && (!post.publish_time || (post.publish_time <= stamp() && isInTerm(post)))

export function isTooOldFor(post: Post, me: Viewer): boolean {
  const member = memberOf(me, post.club)
  if (!findClub(post.club)?.config.new_member_read_limit || (member && member.role !== circleRole.member)) return false
  return post.created_at < stamp((member ? Date.parse(member.created_at) : Date.now()) - 60 * DAY)
}

/** Whether the owner has blocked this user. A block doesn't count for partners, guests (嘉宾) and administrators. */
export const isShutOut = ({ id, owner }: Club, uid: number) =>
  blocks.has({ id: owner }, uid) && (membershipIn(id, uid)?.role ?? circleRole.member) === circleRole.member

/** Whether the user may not comment, because the post's writer has blocked that user. The circle's managers may comment
 *  in spite of a block. If the post is anonymous, the block has no effect: a refusal would reveal the writer. */
export const isBlockedByWriter = (post: Post, uid: number) =>
  !post.anonymous && blocks.has({ id: post.by }, uid) && !manages({ id: uid }, post.club)

/** Whether the user's texts are hidden, because the user is banned from the circle or blocked by its owner. Anonymous
 *  texts stay: if they disappeared together with the writer's other texts, they would reveal the writer. */
export const isSilenced = (post: Post, uid: number) =>
  !isNameless(post, uid) && (!!lastMembershipIn(post.club, uid)?.banned || isShutOut(findClub(post.club)!, uid))

export const isPublic = (post: Post) =>
  isPublished(post) && (!post.asked || !!post.answered) && !isSilenced(post, post.by)
const waitsFor = (me: Viewer, post: Post) => mayAnswer(post, me) && !!memberOf(me, post.club)

/** Whether the viewer can open the post by its id. Lists don't show all of these posts: see `isShown`. */
export const isVisible = (post: Post, me: Viewer) =>
  !post.pending && (isMine(post, me) || waitsFor(me, post) || (isPublic(post) && !isTooOldFor(post, me)))

export const isMine = ({ by }: Pick<Post, 'by'>, me: Viewer) => by === me?.id

export const mayChange = (post: Post, me: Viewer) => isMine(post, me) && !post.answered

/** The writer and the circle's managers may delete a post. Managers may not delete a question with a paid answer. */
export const mayDelete = (post: Post, me: Viewer) =>
  isMine(post, me) || (manages(me, post.club) && !(post.paid && post.answered))
export const mayDeleteRemark = (remark: Remark, post: Post, me: Viewer) =>
  (isMine(remark, me) || manages(me, post.club)) && !isPaidAnswer(remark, post)
export const isPaidAnswer = ({ by }: Remark, { paid, asked }: Post) => !!paid && by === asked

/** Whether the user wrote the post anonymously. If so, the user's comments below the post are anonymous, too. */
export const isNameless = (post: Post, uid: number) => !!post.anonymous && uid === post.by
export const shownId = (post: Post, uid: number, me: Viewer) => (isNameless(post, uid) && uid !== me?.id ? 0 : uid)
