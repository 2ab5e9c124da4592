/** Publishes the text of an editor, or saves it as a draft. */
import { QUIET } from '@/api/client'
import { delectNews, homeCompile, homeCreate, particulars } from '@/api/news'
import type { NewsThread } from '@/model/news'
import { release, type NewsDraft, type Published, type RefusedText } from '@/model/publish'
import { modal, ShowToast } from '@/platform/dialogs'
import { push, type PageInstance, type PageMoves } from '@/platform/pages'
import { failureText, isMissing, itemOf } from '@/utils/answers'
import { toNum } from '@/utils/flags'
import { pause } from '@/utils/pause'
import { untilBackOn } from '../untilBackOn'
import { newsToEdit, publishBody } from './newsInWriting'
import { editOf, recall, remember, markDraftsSent } from './progress'
import { inTurn } from './sending'

const errorMsgMerge = (passages: RefusedText[]): string =>
  passages.map(({ content, reason }, at) => `${at + 1}.“${content}”属于${reason}`).join('')

/** For some statuses the API client throws the whole answer, with the refusal in `data`. */
const refusalIn = (failure: unknown) =>
  (failureText(failure) ? failure : (failure as { data?: unknown }).data) as { data?: RefusedText[] } | undefined

/** `kept`: the server stores a refused text as a draft. */
function failureMessage(failure: unknown, kept: boolean): string {
  const refusal = refusalIn(failure)
  const message = failureText(refusal)
  if (!message.includes('敏感内容')) return message
  const passages = (refusal?.data ?? []).map(({ content, reason }) => `${content} - ${reason};`).join('')
  return `${message}： ${passages}${kept ? '已为你存入草稿箱' : ''}`
}

export interface Sending {
  /** The text's key, see `NewsInWriting`. */
  writing: string
  /** The published item that the text changes. */
  edited?: string
  /** The text's draft on the server. */
  draft?: string
  /** Shown while the text is being sent. */
  title?: string
}

async function showRefused(page: PageMoves, title: string, passages: RefusedText[]): Promise<void> {
  const { confirm } = await modal({ title, content: errorMsgMerge(passages) })
  // `page.replace` opens nothing while another page is on top.
  if (confirm) void (page.inUse() ? page.replace : push)('/pages/mi/common/createCore')
}

async function send(page: PageMoves, request: Promise<Published>, { writing, edited, title }: Sending) {
  const { draft: refused } = recall(writing)
  try {
    const { uuid, errorMsg, errorInfo = '' } = await request.finally(page.showBusy(title))
    // Back ends that don't know `writing` store the text anew at each attempt.
    if (refused && !edited && uuid && refused !== uuid) void discard(refused, writing)
    if (!errorMsg?.length) return uuid
    remember(writing, { draft: uuid })
    await showRefused(page, errorInfo, errorMsg)
  } catch (failure) {
    const text = failureMessage(failure, Boolean(edited))
    if (text) ShowToast(text)
  }
  return undefined
}

const discard = (draft: string, after?: string) =>
  delectNews({ type: draft, draft: true, after }, QUIET).catch((failure: unknown) => {
    if (!isMissing(failure)) ShowToast(failureText(refusalIn(failure)))
  })

async function edit(uuid: string, body: NewsDraft, writing: string): Promise<Published> {
  const answer = await particulars({ new: uuid }, QUIET)
  const item = itemOf(answer)
  const post = item && publishBody(newsToEdit(item, (answer as NewsThread).questions))
  // Keeps the item's price: `publishBody` sets it to 0, except for articles and videos.
  const stored = post && { ...post, charge_price: toNum(item.charge_price) }
  // A published poll can't be changed, and the editor of micro-posts and questions leaves it out.
  const { vote, vote_title, vote_time } = item ?? {}
  const poll = vote?.length ? { vote, vote_title, vote_time } : {}
  const published = await homeCompile({ ...editOf(writing, stored, body), ...poll, writing, new: uuid })
  remember(writing, { before: body })
  return published
}

/** Returns the uuid of the published item, or undefined if the text was refused or the request failed. */
export function publishNews(page: PageMoves, body: NewsDraft, sending: Sending): Promise<string | undefined> {
  const { writing, edited, draft, title = '正在发布中...' } = sending
  const { after } = recall(writing)
  const request = () => (edited ? edit(edited, body, writing) : homeCreate({ ...body, writing, edits: draft, after }))
  async function publish(begun: number) {
    const uuid = await send(page, request(), { ...sending, title })
    if (!uuid) return undefined
    remember(writing, { sent: begun })
    markDraftsSent([uuid, draft], begun)
    if (draft && draft !== uuid) await discard(draft, after)
    return uuid
  }
  return inTurn({ writing, edited }, publish, () => page.showBusy(title))
}

export async function publishAndShow(page: PageInstance, body: NewsDraft, sending: Sending): Promise<void> {
  const uuid = await publishNews(page, body, sending)
  // If the success page can't be loaded, the home page opens instead. This closes the editor, so that the user can't
  // publish the text a second time.
  const fail = () => void page.replaceAll('/pages/home/homePage/index')
  if (!uuid) return
  await untilBackOn(page)
  await page.push({ path: '/pages/redact/article/success', query: { uuid } }, { fail })
}

/** Saving a draft doesn't change a published item. */
export async function saveDraft(page: PageInstance, body: NewsDraft, sending: Sending): Promise<void> {
  const title = '正在保存...'
  const { writing, edited, draft } = sending
  const { after } = recall(writing)
  async function save(begun: number) {
    const request = homeCreate({ ...body, is_release: release.draft, writing, edits: draft ?? edited, after })
    const saved = await send(page, request, { ...sending, title })
    if (!saved) return undefined
    markDraftsSent([saved, draft], begun)
    remember(writing, { draft: saved, sent: begun })
    if (draft && draft !== saved) void discard(draft, after)
    return saved
  }
  if (!(await inTurn({ writing }, save, () => page.showBusy(title)))) return
  await untilBackOn(page)
  page.say('已存入草稿箱')
  await pause(600)
  await page.push('/pages/home/homePage/index')
}
