/** Likes and comments through the older operations of the back end. */
import { comment, commentReply, operateLike } from '@/api/user'
import { enterInput } from '@/components/comment/enterInput'
import { toggleFlag } from '@/composables/action'
import type { Flag, Id } from '@/model/answer'
import type { LegacyComment } from '@/model/legacyCircle'
import { currentPage } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'

export async function toggleLike(release: Id, state: { is_like?: Flag }): Promise<boolean> {
  if (!Viflogin()) return false
  const { say } = currentPage()!
  const send = (like: boolean) => operateLike({ release, action: like ? 'like' : 'unlike' })
  const done = await toggleFlag(`like release ${release}`, [state], { flag: 'is_like' }, send)
  // After a refusal `is_like` has its old value again.
  if (done) say(isOn(state.is_like) ? '点赞成功' : '取消成功')
  else if (done === false) ShowToast(isOn(state.is_like) ? '取消失败' : '点赞失败')
  return done === true
}

export async function writeComment(release: Id, to?: LegacyComment['comment_user']): Promise<boolean> {
  if (!Viflogin()) return false
  const { say } = currentPage()!
  const [done, failed] = to ? ['回复成功', '回复失败请稍后再试'] : ['评论成功', '评论失败']
  const sent = await enterInput({
    about: `release ${release} ${to?.comment_user_id ?? ''}`,
    placeText: to ? `回复${to.comment_user_nickname}` : '请输入内容',
    blankText: '请先输入内容',
    failed,
    submit: (text) =>
      to
        ? commentReply({ release, parent_user_id: to.comment_user_id, comment: text })
        : comment({ release, comment: text }),
  })
  if (sent) say(done)
  return Boolean(sent)
}
