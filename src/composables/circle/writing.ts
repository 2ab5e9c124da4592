/** Functions for the pages on which a circle post is written: its labels, its draft, and how the pages close. */
import { onScopeDispose, ref } from 'vue'
import type { Id } from '@/model/answer'
import {
  writingKind,
  MOST_LABELS,
  type CircleArticle,
  type CircleArticleDraft,
  type CircleLabel,
  type PostInWriting,
} from '@/model/circle'
import { contentKind } from '@/model/publish'
import { awaitOnce, bus } from '@/platform/bus'
import { onShow, pageRecord, push, usePage, pageAndBelow, type PageInstance, type PageMoves } from '@/platform/pages'
import { troubleOf } from '@/utils/answers'
import { ShowToast } from '@/platform/dialogs'
import { oneOf } from '../query'
import { untilBackOn } from '../untilBackOn'
import { returnToHome } from './pages'

export const KEPT_POST = 'circle post'
export const LABEL_PICKED = 'getCircleArticleLabel'
const LABEL_PICKER = '/pages/circle/edit/addTopic'
export const NO_TEXT = '请先输入内容'

export type EditorContent = Pick<PostInWriting, 'writing' | 'content' | 'images' | 'attachments' | 'label_id'>

/** `arrived` runs after the user has picked a label on the picker page. */
export function usePostLabels(given: CircleLabel[], arrived: () => void) {
  const labels = ref([...given])

  function take({ label }: { label: CircleLabel }) {
    setTimeout(arrived, 200)
    if (labels.value.some(({ title }) => title === label.title)) setTimeout(() => ShowToast('不能添加相同的标签'), 300)
    else labels.value.push(label)
  }
  // The user may return from the picker without a label. The listener is then removed: otherwise the next label that
  // the user creates on another page would be added to this post.
  const stopWaiting = () => bus.off(LABEL_PICKED, take)
  onShow(stopWaiting)
  onScopeDispose(stopWaiting)
  // If the app is reloaded while the label picker is open, this editor is created only after the user has chosen a
  // label. That is too late for the event on `bus`, but the picker's channel, `above.channel`, still holds the label.
  const { above } = usePage()
  if (above && above.record === pageRecord(LABEL_PICKER)) above.channel.on(LABEL_PICKED, take)

  function pick(id: Id, type: number) {
    if (labels.value.length >= MOST_LABELS) return ShowToast('添加的标签不能超过5个')
    awaitOnce(LABEL_PICKED, take)
    void push({ path: LABEL_PICKER, query: { id, type } })
  }
  const remove = (label: CircleLabel) => (labels.value = labels.value.filter(({ id }) => id !== label.id))
  return { labels, pick, remove }
}

/** The titles that the editor accepts from its query. Any other title becomes empty: otherwise a link could show any
 *  text as the page's title. */
export const editorTitle = oneOf('', '写作业', '布置作业')

export function newDraft(written: EditorContent, title: string): PostInWriting {
  const types = title === '写作业' ? 4 : title === '布置作业' ? 3 : 1
  return { ...written, circles_article_id: 0, is_original: contentKind.unstated, circleType: writingKind.post, types }
}

/** A stored post's values for the options page, such as its place and its time of publication. */
export const choicesOf = (post: Partial<CircleArticle>) => {
  const { is_original = contentKind.unstated, theme_ids, remark, publish_time, address_name, address, lng, lat } = post
  return { is_original, theme_ids, remark, publish_time, address_name, address, lng, lat }
}

export function asDraft(post: Partial<CircleArticle>): Partial<CircleArticleDraft> {
  const { content, images, attachments, label_data = [], special_column_id } = post
  const label_id = label_data.map(({ id }) => id)
  return { ...choicesOf(post), content, images, attachments, label_id, special_column_id }
}

export async function openPostOptions(page: PageMoves, draft: PostInWriting): Promise<void> {
  if (!page.inUse()) return
  await page.push({
    path: draft.circles_id ? '/pages/circle/edit/articleSave' : '/pages/circle/cirHome',
    query: { draft },
  })
}

/** Asks the writer to try again later, unless that can't help. */
export function notPublished(failure?: unknown): false {
  if (!troubleOf(failure).final) ShowToast('发布内容失败,请稍后再试')
  return false
}

const isWritingPage = (route: string) => route.startsWith('pages/circle/edit/') || route === 'pages/circle/cirHome'

/** Closes the editor after a post is published. After an edit, the user returns to the page from which the editor was
 *  opened. For a new post, or if there is no such page, the circle's home opens. */
export async function finishWriting(
  page: PageInstance,
  { circles_id: id, circles_article_id: edited }: PostInWriting,
): Promise<void> {
  await untilBackOn(page)
  if (!page.inUse()) return
  const pages = pageAndBelow(page)
  const below = pages.findIndex(({ route }) => !isWritingPage(route))
  await (edited && below > 0 ? page.back(below) : returnToHome(page, id, below < 0 ? pages.length : below))
}
