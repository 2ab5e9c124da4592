/** Comments on a circle's posts. */
import * as circle from '../../../src/api/circle'
import { isPermitted } from '../../../src/model/posting'
import { answer, refuse, type Ask } from '../../answers'
import { addRemark, findPost, remarks, threadsOn, removeRemark, remarksFor, threadOf } from '../../data/circlePosts'
import { findClub } from '../../data/circles'
import { notify } from '../../data/events'
import { isPaidAnswer, isBlockedByWriter, mayDeleteRemark } from '../../data/circleRights'
import type { Post, Remark } from '../../data/circleTypes'
import { showRemark } from '../../data/circleViews'
import { announceIncome } from '../../data/payments'
import { find } from '../../data/seed'
import { circleList, done, ok } from '../../lists'
import { demandLength, needActiveMember, needPost, needManager } from './access'

answer(circle.circleArticleCommentList, (ask) => {
  const post = needPost(ask, ask.text('circles_article_id'))
  const page = circleList(ask, threadsOn(post, ask.me), (remark) => showRemark(remark, ask.me))
  // Cards count the replies as well.
  page.data.total = remarksFor(post, ask.me).length
  return page
})

export function writeRemark(ask: Ask, post: Post, answered = 0) {
  const one = findClub(post.club)!
  const own = needActiveMember(ask, one)
  const isAnswer = post.asked === own.uid
  // An answer can be as long as a post.
  const read = isAnswer ? ask.longText : ask.text
  const content = (read('content') || read('comment')).trim()
  if (!content) refuse(422, '输入的数据为空')
  demandLength(content)
  // The member who was asked may always answer.
  if (!isAnswer) {
    if (!isPermitted(own, one.config.comment_permission)) refuse(403, '当前圈子仅限指定成员评论')
    if (isBlockedByWriter(post, own.uid)) refuse(403, '由于作者的设置，你无法评论')
  }
  const to = remarks.find(({ id }) => id === answered)
  post.heat += 2
  const thread = to ? to.thread || to.id : 0
  const remark = addRemark({ post: post.id, by: own.uid, content, thread, to: to?.by ?? 0 })
  notify('remark', post, remark)
  if (post.paid) announceIncome('CIRCLE_QUESTIONS', post.by, post.id)
  return remark
}
export function deleteRemarks(ask: Ask, ...said: Remark[]): void {
  for (const remark of said) {
    const post = findPost(remark.post)!
    if (!mayDeleteRemark(remark, post, ask.user()))
      refuse(403, isPaidAnswer(remark, post) ? '付费提问的回答不能删除' : '只能删除自己的评论')
  }
  for (const { id } of said) removeRemark(id)
}
const needRemark = (ask: Ask) => find(remarks, ask.text('circles_article_comment_id')) ?? refuse(404, '评论已删除')

answer(circle.circleArticleCommentCreate, (ask) =>
  ok(showRemark(writeRemark(ask, needPost(ask, ask.text('circles_article_id'))), ask.me)),
)
answer(circle.circleArticleCommentReply, (ask) => {
  const remark = needRemark(ask)
  const written = writeRemark(ask, needPost(ask, remark.post), remark.id)
  return ok(showRemark(threadOf(written, ask.me)[0]!, ask.me))
})
answer(circle.circleArticleCommentDelete, (ask) => {
  deleteRemarks(ask, needRemark(ask))
  return done
})
answer(circle.circleArticleTopReply, (ask) => {
  const remark = needRemark(ask)
  needManager(ask, findClub(needPost(ask, remark.post).club)!)
  remark.pinned = !ask.number('release')
  return done
})
