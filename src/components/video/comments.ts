/** The comments of one video, for `CommentPanel` and `CommentThreads`. */
import { computed } from 'vue'
import { delectComment, homeComment, likeComment, replyComment, writeComment } from '@/api/news'
import { enterInput, type InputOptions } from '@/components/comment/enterInput'
import type { Likeable } from '@/components/comment/likes'
import { tellItemChange } from '@/composables/feed/itemChange'
import { useLoad } from '@/composables/load'
import { useAct } from '@/composables/action'
import type { Id } from '@/model/answer'
import { countWithReplies, type NewsComment, type ReplyPreview } from '@/model/newsComment'
import { isUnpaid, type Video } from '@/model/video'
import { modal, ShowToast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { isOn, toNum } from '@/utils/flags'

export interface CommentsProps {
  video: Video
  /** Loads the video's data again after a comment was added or deleted. This is a prop, not an event: the component may
   *  be unmounted before the server answers, and an unmounted component can't emit events. */
  changed(video: Video): unknown
}

/** A comment or a reply. A comment has its author's data in `comment_user`, a reply has them in its own fields. */
export type AnyComment = NewsComment | ReplyPreview
export const writerOf = (said: AnyComment): Partial<NewsComment['comment_user']> =>
  'comment_user_id' in said ? said : (said.comment_user ?? {})

/** The props of `CommentRow`. */
export function rowOf(said: AnyComment) {
  const { comment_user_avatar: avatar, comment_user_nickname: name } = writerOf(said)
  return { avatar, name, text: said.comment_content, time: said.created_at, liked: said }
}

interface Texts {
  replyFailed: string
  unliked: string
  likeFailed: string
  replied?: string
  listFailed?: string
}

export function useVideoComments(props: CommentsProps, texts: Texts) {
  const act = useAct()
  const { showBusy, say } = usePage()
  const list = useLoad(async () => (await homeComment({ new: props.video.uuid })).data, {
    failureText: texts.listFailed,
  })

  /** The reason why the viewer can't write a comment, or an empty text. */
  const closed = computed(() => {
    // The author's restriction is checked before the price: buying the video wouldn't lift the restriction.
    if (Number(props.video.comment_user ?? 1) === 0) return `已设置${props.video.comment_user_des ?? ''}`
    return isUnpaid(props.video) ? '作者已设置付费后方可评论' : ''
  })

  function counted(video: Video, comments: number) {
    props.changed(video)
    tellItemChange({ uuid: video.uuid, comments })
    void list.reload()
  }

  async function write(comment_id: Id | undefined, input: Omit<InputOptions, 'submit'>): Promise<boolean> {
    if (closed.value) return (ShowToast('作者设置了评论权限'), false)
    const { video } = props
    const failed = comment_id ? texts.replyFailed : '评论失败，请重试'
    const submit: InputOptions['submit'] = (message) => {
      const said = { new: video.uuid, message }
      return comment_id
        ? replyComment({ ...said, type: 'reply', comment_id })
        : writeComment({ ...said, type: 'comment' })
    }
    if ((await enterInput({ ...input, failed, submit })) === undefined) return false
    const done = comment_id ? texts.replied : '评论成功'
    if (done) say(done)
    counted(video, 1)
    return true
  }

  const like = (said: Likeable) =>
    act(
      async () => {
        const on = !isOn(said.is_like)
        try {
          await likeComment({ comment: said.id, type: on ? 'like' : 'unlike' })
        } catch {
          return (ShowToast(texts.likeFailed), false)
        }
        Object.assign(said, { is_like: on, like_count: Math.max(0, toNum(said.like_count) + (on ? 1 : -1)) })
        say(on ? '点赞成功' : texts.unliked, 'success')
        return true
      },
      { of: said.id },
    )

  async function remove({ id }: AnyComment) {
    const { video } = props
    const gone = countWithReplies(id, list.data.value ?? [])
    if (!(await modal({ title: '确定删除？' })).confirm) return
    await delectComment({ comment: id })
      .finally(showBusy('正在删除'))
      .then(
        () => (say('删除成功', 'success'), counted(video, -gone)),
        () => ShowToast('删除失败'),
      )
  }

  return { list, closed, write, like, remove }
}
