/** Circles, posts and comments as the older operations answer them. */
import { postType, circleRole, type CircleRole } from '../../../src/model/circle'
import { isOpen } from '../../../src/model/circleSettings'
import { legacyPostType, type LegacyCircle, type LegacyPost, type LegacyRole } from '../../../src/model/legacyCircle'
import { personById } from '../../data/agencyViews'
import { likesOf, postCollections, postLikes, postsOf, threadsOn, remarksFor } from '../../data/circlePosts'
import { countsAsMember, mayRead } from '../../data/circleRights'
import { membershipIn, findClub, memberOf, memberName, membersOf } from '../../data/circles'
import type { Club, Post } from '../../data/circleTypes'
import { homeworkOf, showRemark, textFor } from '../../data/circleViews'
import { addressOf, type Viewer } from '../../data/people'

/** Owner 0, partner 1, guest 2, everybody else 3. */
const roleOf = (role: CircleRole = circleRole.member) => Math.min(role - 1, 3) as LegacyRole

export function showCircle(one: Club, me: Viewer): LegacyCircle {
  const members = membersOf(one)
  const people = (role: number) => members.filter((row) => row.role === role).map(({ uid }) => personById(uid))
  return {
    id: one.id,
    name: one.title,
    cover: addressOf(one.avatar),
    introduce: one.introduction,
    hots: one.heat,
    pay_number: one.price,
    is_open: isOpen(one.price, one.config) ? 1 : 0,
    user_count: members.length,
    role: roleOf(memberOf(me, one.id)?.role),
    count: { user: members.length, essence: postsOf(one).length },
    lineup: { creater: personById(one.owner), partner: people(circleRole.partner), guest: people(circleRole.guest) },
  }
}

const typeOf = ({ type, homework }: Post) => {
  if (type === postType.question) return legacyPostType.question
  if (type === postType.homeworkTopic) return legacyPostType.homeworkTopic
  return homework ? legacyPostType.homework : 1
}

export function showPost(post: Post, me: Viewer): LegacyPost {
  const one = findClub(post.club)!
  const open = mayRead(post, me)
  const topic = homeworkOf(post, me)
  const writer = membershipIn(one.id, post.by)
  return {
    id: post.id,
    type: typeOf(post),
    content: textFor(post, me),
    cover: open ? post.images : [],
    files: open ? post.attachments : [],
    topic: one.labels.filter(({ id }) => post.labels.includes(id)).map(({ title }) => ({ name: title })),
    to: post.asked ? { id: post.asked, nickname: personById(post.asked).nickname } : null,
    parent: topic ? { id: topic.id, content: textFor(topic, me), anonymous: 0 } : null,
    commnet: legacyComments(post, me),
    comment_count: remarksFor(post, me).length,
    like_count: likesOf(post),
    is_like: postLikes.has(me, post.id),
    view_count: post.heat,
    is_flow: postCollections.has(me, post.id),
    is_join: countsAsMember(post, me),
    role: roleOf(memberOf(me, one.id)?.role),
    original: post.original === 1 ? 1 : 0,
    ...(!post.anonymous && {
      writer: {
        ...personById(post.by),
        account_name: personById(post.by).nickname,
        ...(writer && { nickname: memberName(writer, me) }),
        type: roleOf(writer?.role),
      },
    }),
    circle: showCircle(one, me),
    created_at: post.created_at,
  }
}

/** The older pages show a question's first comment as its answer. So the threads that the asked member has started
 *  come first. */
export const legacyComments = (post: Post, me: Viewer) =>
  threadsOn(post, me)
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
