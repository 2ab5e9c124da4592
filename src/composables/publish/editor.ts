/** What the editor pages have in common. */
import { QUIET } from '@/api/client'
import { draftsList, particulars } from '@/api/news'
import { useLoad } from '@/composables/load'
import { actionsOf } from '@/composables/action'
import type { NewsThread } from '@/model/news'
import type { Extras, NewsInWriting } from '@/model/publish'
import { back, onBarButtonTap, onShow, type PageMoves } from '@/platform/pages'
import { keyboard } from '@/platform/keyboard'
import { isMissing, itemOf } from '@/utils/answers'
import { forgetPublished, useLeaveAfterPublish } from './afterPublish'
import { newsToEdit, publishBody } from './newsInWriting'
import { takeOverAgencyTexts } from './keptWriting'
import { remember, unsentFor } from './progress'
import { readSettled } from './sending'

export function useEditorPage(leaving?: { toAnswer: boolean }): void {
  forgetPublished()
  useLeaveAfterPublish(leaving)
  useCloseButton()
}

export function useCloseButton(): void {
  onBarButtonTap(({ side }) => {
    if (side !== 'left') return
    keyboard.hide()
    void back(1, {}, 'bar')
  })
}

/** Runs `step` at a tap on the right button of the title bar. */
export function onNextStep(step: () => unknown): void {
  const act = actionsOf(undefined, {})
  onBarButtonTap(({ side }) => {
    if (side !== 'right') return
    // Hiding the keyboard makes an input method complete its word.
    keyboard.hide()
    void act(step)
  })
}

/** Loads what an editor starts from: the stored item `uuid`, or `fresh` if there is no uuid. The `type` in the page's
 *  query is "modify" for a published item, whose record may come without `is_release`. */
export const useStart = (uuid: string | undefined, fresh: NewsInWriting | undefined, type = '') =>
  useLoad(
    async () => {
      await takeOverAgencyTexts()
      if (!uuid) return fresh
      const answer = await readSettled(() => particulars({ new: uuid })).catch((failure: unknown) => {
        if (!isMissing(failure) || !unsentFor(uuid)) throw failure
      })
      // The item or draft has been deleted elsewhere. The editor goes on with what was typed here.
      if (!answer) return unsentFor(uuid)
      const item = itemOf(answer)
      if (!item) return undefined
      const is_release = item.is_release ?? Number(type === 'modify')
      const post = newsToEdit({ ...item, is_release }, (answer as NewsThread).questions)
      remember(post.writing, { after: item.writing, ...(post.released && { before: publishBody(post) }) })
      // The uuid of the published or scheduled item that this text will change. A draft of a published item names that
      // item in `edits`.
      const edited = item.edits ?? (post.released ? uuid : '')
      return { ...post, modify: Boolean(edited), modifyId: edited }
    },
    { failureText: '服务器繁忙，请重试' },
  )

/** Loads the question's title from the server, and shows it. The title in the page's address may be wrong. */
export async function readQuestionTitle(uuid: string, show: (title: string) => void): Promise<void> {
  const question = await particulars({ new: uuid }, QUIET).then(itemOf, () => undefined)
  if (question?.title) show(question.title)
}

export function useGivenTopic(extras: Extras, given: () => string): void {
  function add() {
    const title = given()
    if (title && !extras.topic.includes(title)) extras.topic.push(title)
  }
  add()
  onShow(add)
}

/** A question's title is also one of its topics. Returns the topics with the new `title` in place of the previous one,
 *  `before`. The new title also replaces similar topics: 楼层怎么选 replaces 楼层, and the other way round.
 *  If the title already is a topic, similar topics stay. */
export function withTitleAsTopic(topics: string[], title: string, before = title): string[] {
  if (!title.trim()) return topics
  const others = topics.filter((topic) => topic === title || topic !== before)
  if (others.includes(title)) return others
  const replaced = others.map((topic) => (topic.includes(title) || title.includes(topic) ? title : topic))
  return [...new Set([...replaced, title])]
}

export async function openPostOptions(page: PageMoves, post: Partial<NewsInWriting>): Promise<void> {
  if (!page.inUse()) return
  await page.push({
    path: '/pages/redact/article/articleSave',
    query: { id: post.source || -1, activity: post.activity, article: post },
  })
}

export const useDraftCount = (options: { everyShow?: boolean; lazy?: boolean }) =>
  useLoad(async () => {
    const { data, meta } = await draftsList({ page: 1 })
    return { count: meta?.total ?? data.length }
  }, options).data
