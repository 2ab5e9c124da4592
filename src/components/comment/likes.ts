import { likeComment } from '@/api/news'
import { atOnce, change } from '@/composables/action'
import type { Flag, Id } from '@/model/answer'
import { ShowToast, Viflogin } from '@/utils/common'
import { isOn, toNum } from '@/utils/flags'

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
  const like = !isOn(comment.is_like)
  const like_count = Math.max(0, toNum(comment.like_count) + (like ? 1 : -1))
  const done = await atOnce(
    `like comment ${comment.id}`,
    () => change(comment, { is_like: like, like_count }),
    () => send(like),
  )
  if (done) ShowToast(like ? liked : undone)
  return done === true
}

export const likeNewsComment = (comment: Likeable): Promise<boolean> =>
  toggleLike(comment, (like) => likeComment({ comment: comment.id, type: like ? 'like' : 'unlike' }))
