/** Comments under news items. */
import * as news from '../../../src/api/news'
import { answer, refuse, type Ask } from '../../answers'
import { done, ok } from '../../lists'
import { bannedWords, commentRefusal, commentsFor } from '../../data/commentRules'
import { addComment, commentLikes, comments, removeComments, type Comment } from '../../data/comments'
import { elapsed } from '../../data/elapsed'
import { notify } from '../../data/events'
import { itemOf, type Item } from '../../data/news'
import { speakerOn } from '../../data/newsViews'
import { mayDeleteComment, isPaidFor, mayRead } from '../../data/newsRights'
import { isBy } from '../../data/ownRights'
import { userOf } from '../../data/people'
import { repliesBelow, repliesAmong } from '../../data/replies'
import { itemFor } from './access'

export function writeComment(ask: Ask, item: Item, parent?: Comment): void {
  const me = ask.user()
  const text = ask.text('message').trim()
  if (!text) refuse(422, '请输入评论内容')
  if (!isPaidFor(item, me)) refuse(403, '购买后才能评论')
  const closed = commentRefusal(item, me)
  if (closed) refuse(403, `作者已设置${closed}`)
  if (bannedWords(item).some((word) => text.includes(word))) refuse(422, '评论包含作者屏蔽的词语')
  notify('comment', item, addComment({ on: item.id, by: me.id, text, parent: parent?.id }), parent)
}

/** Finds the comment that a call names. Callers may use their own comments, and those below an item that they can
 *  read. */
export function commentFor(ask: Ask, key: string, item?: Item): Comment {
  const comment = comments.get(ask.number(key))
  const on = itemOf(comment?.on)
  return comment && (isBy(ask.me, comment) || mayRead(on, ask.me)) && on === (item ?? on)
    ? comment
    : refuse(404, '评论不存在或已删除')
}

export function deleteComment(ask: Ask, comment: Comment): void {
  if (!mayDeleteComment(comment, ask.user())) refuse(403, '只能删除自己的评论')
  removeComments([comment])
}

// As the app sees them

const reply = (comment: Comment, ask: Ask) => ({
  id: comment.id,
  comment_content: comment.text,
  is_like: commentLikes.has(ask.me, comment.id) ? (1 as const) : (0 as const),
  like_count: comment.earlier + commentLikes.count(comment.id),
  created_at: elapsed(comment.at),
})
const face = ({ by, on }: Comment, ask: Ask) => {
  const { id, nickname, avatar } = speakerOn(itemOf(on), by, ask.me)
  return { comment_user_id: id, comment_user_nickname: nickname, comment_user_avatar: avatar }
}

const preview = (comment: Comment, ask: Ask) => {
  const answered = comments.get(comment.parent!)
  const user = answered && face(answered, ask)
  return {
    ...reply(comment, ask),
    ...face(comment, ask),
    comment_parent: comment.parent,
    parent_user_id: user?.comment_user_id,
    parent_user_nickname: user?.comment_user_nickname,
  }
}
const showComment = (comment: Comment, replies: Map<number, Comment[]>, ask: Ask) => ({
  ...reply(comment, ask),
  comment_user: { ...face(comment, ask), address: userOf(comment.by)!.ip_city },
  comment_order: comment.pinned ? 1 : 0,
  parent_id: comment.parent,
  priview: repliesBelow(comment, replies).map((one) => preview(one, ask)),
})

answer([news.homeComment, news.homeComment2], (ask: Ask) => {
  const item = itemFor(ask, ask.text('new'))
  const parent = ask.number('parent_id')
  const visible = commentsFor(item, ask.me)
  const replies = repliesAmong(visible)
  const answersTo = (id: number) => (replies.get(id) ?? []).map((one) => showComment(one, replies, ask))
  if (parent) return ok(answersTo(parent))
  const ids = new Set(visible.map(({ id }) => id))
  // If the reader can't see the comment that a reply answers, the reply stands by itself.
  const heads = visible.filter((one) => !one.parent || !ids.has(one.parent))
  heads.sort((a, b) => (b.pinned ?? 0) - (a.pinned ?? 0) || b.at - a.at)
  return ok(
    heads.map((one) => ({
      ...showComment(one, replies, ask),
      children: answersTo(one.id),
    })),
  )
})

answer(news.likeComment, (ask) => {
  commentLikes.set(ask.user(), commentFor(ask, 'comment').id, ask.text('type') === 'like')
  return done
})
answer(news.delectComment, (ask) => {
  deleteComment(ask, commentFor(ask, 'comment'))
  return done
})
