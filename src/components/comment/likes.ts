import { likeComment } from '@/api/news'
import { toggleFlag } from '@/composables/action'
import type { Flag, Id } from '@/model/answer'
import { bus } from '@/platform/bus'
import { currentPage } from '@/platform/pages'
import { Viflogin } from '@/store/login'
import { isOn, toNum } from '@/utils/flags'

export interface Likeable {
  id: Id
  is_like?: Flag
  like_count?: number
}

/** The content of the event `commentClick`, sent after a comment was liked or unliked. `uuid` is that of the commented
 *  news item. */
export interface CommentClick {
  uuid: string
  commentId: Id
  liked: boolean
  count: number
}

const WINDOW = 500
let last: { id?: Id; at: number } = { at: 0 }

/** Likes or unlikes a comment. Resolves with true if the server has accepted it. */
export async function toggleLike(
  comment: Likeable,
  send: (like: boolean) => Promise<unknown>,
  undone = '取消点赞成功',
  liked = '点赞成功',
): Promise<boolean> {
  if (last.id === comment.id && Date.now() - last.at < WINDOW) return false
  last = { id: comment.id, at: Date.now() }
  if (!Viflogin()) return false
  const page = currentPage()
  const done = await toggleFlag(`like comment ${comment.id}`, [comment], { flag: 'is_like', count: 'like_count' }, send)
  if (done) page?.say(isOn(comment.is_like) ? liked : undone)
  return done === true
}

/** Likes or unlikes a comment on the news item `uuid`. An event then updates the list under the item, which may hold
 *  another copy of the comment. */
export async function likeNewsComment(comment: Likeable, uuid: string): Promise<boolean> {
  const send = (like: boolean) => likeComment({ comment: comment.id, type: like ? 'like' : 'unlike' })
  if (!(await toggleLike(comment, send))) return false
  const { id: commentId, is_like, like_count } = comment
  const made: CommentClick = { uuid, commentId, liked: isOn(is_like), count: toNum(like_count) }
  bus.emit('commentClick', made)
  return true
}
