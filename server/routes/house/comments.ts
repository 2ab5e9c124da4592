/** Comments under listings and projects. */
import * as room from '../../../src/api/room'
import { commentWriters } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { isBy } from '../../data/ownRights'
import { done, paged } from '../../lists'
import { memberOf } from '../../data/agencies'
import {
  estateCommentLikes,
  estateComments,
  estateCommentsOn,
  findEstate,
  removeEstateComments,
} from '../../data/projects'
import { nextCommentId } from '../../data/projectTypes'
import { showComment } from '../../data/projectViews'
import { notify } from '../../data/events'
import { commentRules, commentsFor, isForbidden } from '../../data/roomRecords'
import { findRoom, rowOf } from '../../data/rooms'
import { isShutOut, mayManage } from '../../data/roomRights'
import type { Room } from '../../data/roomTypes'
import { same, stamp } from '../../data/seed'
import { needRoom } from './rooms'

answer(room.houseCommentList, (ask) => {
  const shown = commentsFor(needRoom(ask, ask.text('id')), ask.me)
  return paged({ ...ask, limit: ask.limitOr(100) }, shown, (comment) => showComment(comment, ask.me))
})

const needComment = (id: unknown, on?: Room) =>
  estateComments.find((one) => same(one.id, id) && (!on || one.on === on.uuid)) ?? refuse(404, '评论已删除')

function write(ask: Ask, answered?: string) {
  const me = ask.user()
  const one = needRoom(ask, ask.text('id'))
  const parent = answered === undefined ? undefined : needComment(answered, one).id
  const content = ask.text('comment').trim() || ask.text('content').trim()
  if (!content) refuse(422, '输入的数据为空')
  if (isShutOut(one, me.id)) refuse(403, '由于发布者的设置，你无法评论')
  const rules = commentRules.get(rowOf(one).id)
  const inside = mayManage(one, me)
  if (!inside && rules && rules.comment_people_flag !== commentWriters.everybody) refuse(403, '该房源暂不开放评论')
  if (isForbidden(one, content)) refuse(422, '评论包含禁评词')
  const comment = { id: nextCommentId(), on: one.uuid, by: me.id, content, created_at: stamp(), likes: 0, parent }
  estateComments.unshift(comment)
  notify('homeComment', one, comment)
  return done
}
answer(room.houseComment, (ask) => write(ask))
answer(room.houseCommentReply, (ask) => write(ask, ask.text('commentId')))

for (const [operation, wanted] of [
  [room.ershoufangLike, true],
  [room.ershoufangUnLike, false],
  [room.newProjectLike, true],
  [room.newProjectUnLike, false],
] as const)
  answer(operation, (ask) => {
    estateCommentLikes.set(ask.user(), needComment(ask.text('id')).id, wanted)
    return done
  })

const moderates = (ask: Ask, on: string) => {
  const one = findRoom(on)
  return one ? mayManage(one, ask.user()) : !!memberOf(ask.user(), findEstate(on)?.with_mechanism)
}
answer(room.TopComment, (ask) => {
  const comment = needComment(ask.text('comment_id'))
  if (!moderates(ask, comment.on)) refuse(403, '只有房源的维护人可以置顶评论')
  const pinned = !ask.number('release')
  if (pinned) for (const other of estateCommentsOn(comment.on, undefined)) other.pinned = false
  comment.pinned = pinned
  return done
})
answer(room.deleteComment, (ask) => {
  const comment = needComment(ask.text('comment_id'))
  if (!isBy(ask.user(), comment) && !moderates(ask, comment.on)) refuse(403, '只能删除自己的评论')
  removeEstateComments([comment])
  return done
})
