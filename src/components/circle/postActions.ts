/** What readers and managers can do with a circle post. */
import { toValue, type MaybeRefOrGetter } from 'vue'
import * as api from '@/api/circle'
import { enterInput } from '@/components/comment/enterInput'
import { reasonNotToComment } from '@/composables/circle/circle'
import { actionsOf, optimisticUpdate, changeFields } from '@/composables/action'
import type { Flag, Id } from '@/model/answer'
import { hasRole, circleRole, type Circle, type CircleArticle, type CircleComment } from '@/model/circle'
import { announce } from '@/platform/announce'
import { bus, useBus } from '@/platform/bus'
import { modal, ShowToast } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'
import { storedSession } from '@/store/session'
import { Viflogin } from '@/store/login'
import { isMissing } from '@/utils/answers'
import { isOn } from '@/utils/flags'
import { sameId } from '@/utils/sameId'

const marks = {
  is_like: [api.circleArticleLike, '点赞成功'],
  is_collection: [api.circleArticleCollect, '收藏成功'],
  is_essence: [api.circleArticleEssence, '设置成功'],
  is_top: [api.circleArticleTop, '置顶成功'],
} as const

const MARKED = 'circlePostMarked'
/** Updates a post in `posts` when `toggleMark` changes the same post on another page. */
export const usePostMarks = (posts: () => CircleArticle[]): void =>
  useBus(MARKED, (id: Id, marked: Partial<CircleArticle>) =>
    posts().forEach((post) => sameId(post.id, id) && changeFields(post, marked)),
  )

/** Sets or removes one of `marks`, such as a like. Resolves with true if the server has accepted the change. For a post
 *  in a list, pass a getter: if the list reloads before the server answers, the getter returns the new record. */
export async function toggleMark(
  shown: MaybeRefOrGetter<CircleArticle>,
  mark: keyof typeof marks,
  { quiet = false } = {},
) {
  if (!Viflogin()) return false
  const post = toValue(shown)
  const [send, set] = marks[mark]
  const { say } = currentPage()!
  const wanted = !isOn(post[mark])
  async function toggle() {
    // Without a value, the server has done what was asked. The value for "on" may also be an id or a record.
    const { data = wanted } = await send({ circles_article_id: post.id })
    return Boolean(data)
  }
  function show(on: boolean) {
    const marked = { [mark]: on ? 1 : 0 }
    changeFields(toValue(shown), marked)
    bus.emit(MARKED, post.id, marked)
  }
  const done = await optimisticUpdate(
    `${mark} circle post ${post.id}`,
    () => {
      show(wanted)
      return () => show(!wanted)
    },
    async () => {
      let now = await toggle()
      // If the server already had the wanted state, for example from another phone, the first `toggle` has undone it. A
      // second one restores it.
      if (now !== wanted) now = await toggle()
      changeFields(toValue(shown), { [mark]: now ? 1 : 0 })
    },
  )
  if (done && !quiet) say(wanted ? set : '取消成功')
  return done === true
}

/** Lets the user write a comment, or a reply to `answered`. Resolves with the thread that contains the new text. */
export async function writeComment(post: CircleArticle, circle?: Circle, answered?: CircleComment) {
  if (!Viflogin()) return undefined
  const reason = circle && reasonNotToComment(circle, post)
  if (reason) return void ShowToast(reason)
  const { id, circle_id } = post
  let thread: CircleComment | undefined
  await enterInput({
    about: answered ? `circle comment ${answered.id}` : `circle post ${id}`,
    placeText: answered && `回复: ${answered.circles_user_model.name}`,
    async submit(content) {
      const { data } = await (answered
        ? api.circleArticleCommentReply({ circle_id, circles_article_comment_id: answered.id, content })
        : api.circleArticleCommentCreate({ circle_id, circles_article_id: id, content }))
      thread = data
    },
  })
  if (thread) announce('评论已发送')
  return thread
}

async function told(post: { id: Id }, send: () => Promise<unknown>, done: string) {
  return (await actionsOf(currentPage())(send, { of: post.id, busy: '', done })) === true
}

export async function addToColumn(post: CircleArticle, special_column_id: Id) {
  const send = () => api.circleColumnJoin({ special_column_id, circles_article_id: post.id })
  if (await told(post, send, '加入成功')) changeFields(post, { special_column_id })
}

export async function removeFromColumn(post: CircleArticle) {
  const done = await told(post, () => api.circleColumnCancel({ circles_article_id: post.id }), '移出成功')
  if (done) changeFields(post, { special_column_id: 0 })
  return done
}

export async function deletePost({ id }: { id: Id }) {
  const act = actionsOf(currentPage())
  const { confirm } = await modal({ title: '是否确认删除该内容？', content: '删除后无法找回' })
  const gone = (failure: unknown) => isMissing(failure) || Promise.reject(failure)
  const send = () => api.circleArticleDelete({ circles_article_id: id }).catch(gone)
  return confirm && act(send, { of: id, busy: '删除中', done: '删除成功' })
}

export function shieldAuthor(post: CircleArticle) {
  if (post.anonymous) return ShowToast('该作者已匿名，无法屏蔽')
  const author = { circles_id: post.circle_id, circles_user_id: post.circles_user_model!.id }
  return told(post, () => api.circleShieldCreate(author), '屏蔽成功')
}

export const blacklistAuthor = (post: CircleArticle) =>
  post.anonymous
    ? ShowToast('该作者已匿名，无法拉黑')
    : told(post, () => api.circleBlackCreate({ circles_id: post.circle_id, uid: post.uid! }), '拉黑成功')

export interface SheetEntry {
  type: string
  /** The action is in force: the entry offers to undo it. */
  status?: Flag
}

export function grantedEntries(post: CircleArticle): SheetEntry[] {
  const entries = new Map<string, SheetEntry>([
    ['置顶', { type: 'setTop', status: post.is_top }],
    ['精华', { type: 'essence', status: post.is_essence }],
    ['专栏', { type: 'column', status: Number(post.special_column_id) > 0 }],
    ['修改', { type: 'edit' }],
    ['删除', { type: 'delete' }],
  ])
  return (post.role_list?.list ?? []).flatMap(({ value }) => entries.get(value) ?? [])
}

/** The menu entries about the author of somebody else's post. If the author is anonymous or has left the circle, the
 *  only one is to report the post. */
export function authorEntries(post: CircleArticle, circle?: Circle): SheetEntry[] {
  if (sameId(post.uid, storedSession()?.userinfo.id)) return []
  const named = Boolean(post.uid && post.circles_user_model?.id)
  const keys = [named && hasRole(circle, circleRole.owner, circleRole.admin) && 'blacked', named && 'shield', 'report']
  return keys.flatMap((type) => (type ? { type } : []))
}
