import { likeComment } from '@/api/news'
import { toggle } from '@/composables/action'
import type { Flag, Id } from '@/model/answer'
import { ShowToast } from '@/platform/dialogs'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'

export interface Likeable {
  id: Id
  is_like?: Flag
  like_count?: number
}

/** Tells the list under an item that its comment was liked elsewhere: raised as `commentClick`. */
export interface CommentClick {
  uuid: string
  commentId: Id
  liked: boolean
  count: number
}

const WINDOW = 500
let last: { id?: Id; at: number } = { at: 0 }

/** True once the server has accepted it. A double tap counts once. */
export async function toggleLike(
  comment: Likeable,
  send: (like: boolean) => Promise<unknown>,
  undone = '取消点赞成功',
  liked = '点赞成功',
): Promise<boolean> {
  if (last.id === comment.id && Date.now() - last.at < WINDOW) return false
  last = { id: comment.id, at: Date.now() }
  if (!Viflogin()) return false
  const done = await toggle(`like comment ${comment.id}`, [comment], { flag: 'is_like', count: 'like_count' }, send)
  if (done) ShowToast(isOn(comment.is_like) ? liked : undone)
  return done === true
}

export const likeNewsComment = (comment: Likeable): Promise<boolean> =>
  toggleLike(comment, (like) => likeComment({ comment: comment.id, type: like ? 'like' : 'unlike' }))
