/** What the editor pages have in common. */
import { QUIET } from '@/api/client'
import { draftsList, particulars } from '@/api/news'
import { useLoad } from '@/composables/load'
import { actionsOf, useAct } from '@/composables/action'
import type { NewsThread } from '@/model/news'
import type { Extras, HandOff } from '@/model/publish'
import { back, onBarButtonTap, onShow, type PageMoves } from '@/platform/pages'
import { keyboard } from '@/platform/screen'
import { itemOf } from '@/utils/answers'
import { forgetPublished, useLeaveAfterPublish } from './afterPublish'
import { handOffOf, publishBody } from './handOff'
import { takeOver } from './keptWriting'
import { remember } from './progress'
import { readSettled } from './sending'

/** An editor's page: the button at the left of its bar closes it, and so does a publish. */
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

/** The button at the right of the bar. Hiding the keyboard first ends what an input method composes.
 *  Going back during a step that `sends` nothing asks what becomes of the text. */
export function onNextStep(step: () => unknown, { sends = false } = {}): void {
  const act = sends ? useAct() : actionsOf(undefined, {})
  onBarButtonTap(({ side }) => {
    if (side !== 'right') return
    keyboard.hide()
    void act(step)
  })
}

/** What an editor starts from: the stored item `uuid`, or else `fresh`. Publishing changes that item when it is out
 *  already, as a draft may be by now, and always with `modify`. */
export const useStart = (uuid: string | undefined, modify: boolean, fresh: HandOff | undefined) =>
  useLoad(
    async () => {
      await takeOver()
      if (!uuid) return fresh
      const answer = await readSettled(() => particulars({ new: uuid }))
      const item = itemOf(answer)
      if (!item) return undefined
      const post = handOffOf(item, (answer as NewsThread).questions)
      remember(post.writing, { after: item.writing, ...(post.released && { before: publishBody(post) }) })
      // A draft that was saved from a published item changes that item.
      const edited = item.edits ?? (modify || post.released ? uuid : '')
      return { ...post, modify: Boolean(edited), modifyId: edited }
    },
    { failureText: '服务器繁忙，请重试' },
  )

/** What is really answered: a link can give a question any title. */
export async function readQuestionTitle(uuid: string, show: (title: string) => void): Promise<void> {
  const question = await particulars({ new: uuid }, QUIET).then(itemOf, () => undefined)
  if (question?.title) show(question.title)
}

/** The topic that the writer came for is listed whenever the page shows. */
export function useGivenTopic(extras: Extras, given: () => string): void {
  function add() {
    const title = given()
    if (title && !extras.topic.includes(title)) extras.topic.push(title)
  }
  add()
  onShow(add)
}

/** A question is its own topic: it takes the place of its wording `before`, and of every topic that it grew from or shrank
 *  from. */
export function withTitleAsTopic(topics: string[], title: string, before = title): string[] {
  if (!title.trim()) return topics
  const others = topics.filter((topic) => topic === title || topic !== before)
  if (others.includes(title)) return others
  const replaced = others.map((topic) => (topic.includes(title) || title.includes(topic) ? title : topic))
  return [...new Set([...replaced, title])]
}

/** Opens the post's options. Nothing opens if the writer left during the upload of files. */
export async function openPostOptions(page: PageMoves, post: Partial<HandOff>): Promise<void> {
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
