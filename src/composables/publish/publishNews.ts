/** The last step of every editor: sends the item and tells its author what became of it. */
import { QUIET } from '@/api/client'
import { delectNews, homeCompile, homeCreate } from '@/api/news'
import { makeOnce } from '@/composables/makeOnce'
import { release, type NewsDraft, type Published, type RefusedText } from '@/model/publish'
import { modal, ShowToast } from '@/platform/dialogs'
import { push, type PageMoves } from '@/platform/pages'
import { failureText, isMissing, troubleOf } from '@/utils/answers'
import { pause } from '@/utils/pause'
import { changesTo, inTurn, recall, remember, settle } from './handOff'

const errorMsgMerge = (passages: RefusedText[]): string =>
  passages.map(({ content, reason }, at) => `${at + 1}.“${content}”属于${reason}`).join('')

/** `kept`: the server has the refused text as a draft. */
function failureMessage(failure: unknown, kept: boolean): string {
  // The whole answer to a quiet call has not been shown yet.
  const message = failureText(failure) || failureText((failure as { data?: unknown }).data)
  if (!message.includes('敏感内容')) return message
  const { data } = failure as { data?: RefusedText[] }
  const passages = (data ?? []).map(({ content, reason }) => `${content} - ${reason};`).join('')
  return `${message}： ${passages}${kept ? '已为你存入草稿箱' : ''}`
}

export interface Sending {
  /** Names the text over all its attempts: the next one changes the draft that keeps a refused one. */
  writing: string
  /** The item that the body changes. */
  edited?: string
  /** The draft that goes once the new item exists. */
  draft?: string
  /** The text of the indicator. */
  title?: string
}

async function showRefused(page: PageMoves, title: string, passages: RefusedText[]): Promise<void> {
  const { confirm } = await modal({ title, content: errorMsgMerge(passages) })
  // The writer may read this on another page, which stays.
  if (confirm) void (page.inUse() ? page.replace : push)('/pages/mi/common/createCore')
}

/** The item's uuid once the server has taken it. */
async function send(page: PageMoves, request: Promise<Published>, { writing, edited, title }: Sending) {
  try {
    const { uuid, errorMsg, errorInfo = '' } = await request.finally(page.showBusy(title))
    if (!errorMsg?.length) return uuid
    remember(writing, { refused: uuid })
    await showRefused(page, errorInfo, errorMsg)
  } catch (failure) {
    const { refused, published } = recall(writing)
    const text = failureMessage(failure, Boolean(edited || published || refused))
    const { data } = failure as { data?: RefusedText[] }
    // A draft that is refused is told of as a new text is.
    if (!edited && text.includes('敏感内容') && data) await showRefused(page, '内容未通过审核', data)
    else if (text) ShowToast(text)
  }
  return undefined
}

/** A draft that stays is no reason to hold the writer up, and one that has gone before no news to him. */
const discard = (draft?: string) =>
  draft &&
  delectNews({ type: draft, draft: true }, QUIET).catch((failure: unknown) => {
    if (!isMissing(failure)) ShowToast(failureText(failure))
  })

/** A vote's end counts from the moment of sending, so it doesn't tell two texts apart. */
const create = (body: NewsDraft, writing: string, options?: object) =>
  homeCreate(body, { content: { ...body, vote_time: 0 }, record: writing, ...options }).catch(
    (failure: { earlier?: Published } | undefined) => {
      // A draft, too, may be what learns of it: the next try must not make a second item.
      const { uuid, errorMsg } = failure?.earlier ?? {}
      if (uuid) remember(writing, { [errorMsg?.length ? 'refused' : 'published']: uuid })
      throw failure
    },
  )

/** Every save makes a new draft, which replaces the last one of this text. */
async function keepDraft(body: NewsDraft, { writing, draft }: Sending, options?: object): Promise<Published> {
  remember(writing, { unanswered: body })
  const answer = await create(body, writing, { draft: true, ...options }).catch((failure) => {
    if (!troubleOf(failure).offline) remember(writing, { unanswered: undefined })
    throw failure
  })
  const { refused } = recall(writing)
  // Who has gone back to the text meanwhile goes on with this draft.
  remember(writing, { refused: answer.uuid, unanswered: undefined })
  for (const replaced of [draft, refused]) void discard(replaced)
  return answer
}

/** A save without an answer is sent once more: only that tells which draft the server has made of it, if any. Whoever
 *  saves again hears of it when the text turns out to be published: its draft would become a second item. */
async function findDraft(sending: Sending, saves = false): Promise<void> {
  const { unanswered } = recall(sending.writing)
  if (!unanswered) return
  await keepDraft(unanswered, sending, QUIET).catch((failure: { earlier?: Published }) => {
    if (troubleOf(failure).offline || (saves && failure.earlier)) throw failure
  })
}

/** The writer may have deleted the earlier attempt since. */
const again = (body: NewsDraft, earlier: string, writing: string) =>
  homeCompile({ ...body, new: earlier }, QUIET).catch((failure: unknown) =>
    isMissing(failure) ? create(body, writing) : Promise.reject(failure),
  )

const createOnce = (body: NewsDraft, writing: string) =>
  makeOnce(create(body, writing), ({ uuid }) => again(body, uuid, writing))

/** The published item that is edited, not a draft that goes on. */
const itemIn = ({ edited, draft }: Sending) => (edited === draft ? undefined : edited)

/** The uuid of the published item; nothing when it was refused or failed. */
export function publishNews(page: PageMoves, body: NewsDraft, sending: Sending): Promise<string | undefined> {
  const { writing, edited, draft, title = '正在发布中...' } = sending
  const item = itemIn(sending)
  async function request() {
    if (item) return homeCompile({ ...changesTo(writing, body), new: item })
    await findDraft(sending)
    const { refused, published } = recall(writing)
    // Who went back while it was published has changed that item, not written another one. A draft becomes the item:
    // a refusal leaves it one draft, whoever opens it again.
    const earlier = published ?? refused ?? edited ?? draft
    // Without an answer nobody knows whether it is still a draft.
    if (earlier !== published) remember(writing, { refused: earlier })
    return earlier ? again(body, earlier, writing) : createOnce(body, writing)
  }
  async function publish(begun: number) {
    const uuid = await send(page, request(), { ...sending, title })
    if (!uuid) return undefined
    const { refused } = recall(writing)
    remember(writing, { refused: undefined, published: uuid, sent: begun })
    for (const own of new Set([uuid, draft, refused])) {
      if (own) settle(own, begun)
      if (own !== uuid) await discard(own)
    }
    return uuid
  }
  return inTurn({ writing, edited: item }, publish, () => page.showBusy(title))
}

/** Publishes, and opens the success page on top. */
export async function publishAndShow(page: PageMoves, body: NewsDraft, sending: Sending): Promise<void> {
  const uuid = await publishNews(page, body, sending)
  // Without that page's code the home page is where it would have led: the editors must not send the text again.
  const fail = () => void page.replaceAll('/pages/home/homePage/index')
  if (uuid) await page.push({ path: '/pages/redact/article/success', query: { uuid } }, { fail })
}

/** It never touches a published item. */
export async function saveDraft(page: PageMoves, body: NewsDraft, sending: Sending): Promise<void> {
  const title = '正在保存...'
  async function request() {
    await findDraft(sending, true)
    // What was published while its writer went back to it is no new text any more. Nor is a draft, perhaps: it may have
    // been published on another phone, or without an answer.
    const { published, refused } = recall(sending.writing)
    const edits = itemIn(sending) ?? published ?? refused ?? sending.draft
    return keepDraft({ ...body, is_release: release.draft, edits }, sending)
  }
  async function save(begun: number) {
    const saved = await send(page, request(), { ...sending, title })
    if (saved) remember(sending.writing, { sent: begun })
    return saved
  }
  if (!(await inTurn({ writing: sending.writing }, save, () => page.showBusy(title)))) return
  page.say('已存入草稿箱')
  await pause(600)
  await page.push('/pages/home/homePage/index')
}
