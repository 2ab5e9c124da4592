/** The last step of every editor: sends the item and tells its author what became of it. */
import { delectNews, homeCompile, homeCreate } from '@/api/news'
import { accepted } from '@/composables/pending'
import { release, type NewsDraft, type Published, type RefusedText } from '@/model/publish'
import { loading, modal } from '@/platform/dialogs'
import { push, replace } from '@/platform/pages'
import { failureText, isMissing } from '@/utils/answers'
import { ShowToast } from '@/utils/common'
import { pause } from '@/utils/pause'
import { markSent, recall, remember } from './handOff'

const errorMsgMerge = (passages: RefusedText[]): string =>
  passages.map(({ content, reason }, at) => `${at + 1}.“${content}”属于${reason}`).join('')

/** `kept`: the server has the refused text as a draft. */
function failureMessage(failure: unknown, kept: boolean): string {
  const message = failureText(failure)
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

/** The item's uuid once the server has taken it; the indicator then still shows. */
async function send(request: Promise<Published>, { writing, title }: Sending, edits: boolean) {
  loading.show({ title, mask: true })
  try {
    const { uuid, errorMsg, errorInfo } = await request
    if (!errorMsg?.length) return uuid
    loading.hide()
    remember(writing, { refused: uuid })
    const { confirm } = await modal({ title: errorInfo, content: errorMsgMerge(errorMsg) })
    if (confirm) void replace('/pages/mi/common/createCore')
  } catch (failure) {
    loading.hide()
    const text = failureMessage(failure, edits)
    if (text) ShowToast(text)
  }
  return undefined
}

/** A draft that stays is no reason to hold the writer up; the client shows why. */
const discard = (draft?: string) => draft && accepted(() => delectNews({ type: draft }))

/** The writer may have deleted the refused attempt from the drafts box since. */
const again = (body: NewsDraft, refused: string) =>
  homeCompile({ ...body, new: refused }, { quiet: true }).catch((failure: unknown) =>
    isMissing(failure) ? homeCreate(body) : Promise.reject(failure),
  )

/** The uuid of the published item; nothing when it was refused or failed. */
export async function publishNews(body: NewsDraft, sending: Sending): Promise<string | undefined> {
  const { writing, edited, draft } = sending
  const { refused } = recall(writing)
  const request = edited ? homeCompile({ ...body, new: edited }) : refused ? again(body, refused) : homeCreate(body)
  const uuid = await send(request, { title: '正在发布中...', ...sending }, Boolean(edited || refused))
  if (!uuid) return undefined
  markSent(writing)
  if (!edited) await discard(draft)
  loading.hide()
  return uuid
}

/** Publishes, and opens the success page on top. */
export async function publishAndShow(body: NewsDraft, sending: Sending): Promise<void> {
  const uuid = await publishNews(body, sending)
  if (uuid) await push({ path: '/pages/redact/article/success', query: { uuid } })
}

/** Every save makes a new draft; it never touches a published item. */
export async function saveDraft(body: NewsDraft, { writing, draft }: Sending): Promise<void> {
  const { refused } = recall(writing)
  if (!(await send(homeCreate({ ...body, is_release: release.draft }), { writing, title: '正在保存...' }, false)))
    return
  ShowToast('已存入草稿箱')
  markSent(writing)
  for (const replaced of [draft, refused]) void discard(replaced)
  await pause(600)
  await push('/pages/home/homePage/index')
}
