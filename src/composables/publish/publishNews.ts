/** The last step of every editor: sends the item and tells its author what became of it. */
import { homeCompile, homeCreate } from '@/api/news'
import type { NewsDraft, RefusedText } from '@/model/news'
import { loading, modal } from '@/platform/dialogs'
import { replace } from '@/platform/pages'
import { failureText } from '@/utils/answers'
import { ShowToast } from '@/utils/common'

export const refusedText = (passages: RefusedText[]): string =>
  passages.map(({ content, reason }, at) => `${at + 1}.“${content}”属于${reason}`).join('')

interface Outcome {
  published: boolean
  /** Also a refused item exists from then on: the next attempt edits it. */
  uuid?: string
}

/** `edited`: the uuid of the item that the draft changes. */
export async function publishNews(draft: NewsDraft, edited?: string): Promise<Outcome> {
  loading.show({ title: '上传中', mask: true })
  try {
    const { uuid, errorMsg, errorInfo } = await (edited ? homeCompile({ ...draft, new: edited }) : homeCreate(draft))
    loading.hide()
    if (!errorMsg?.length) return { published: true, uuid }
    const { confirm } = await modal({ title: errorInfo, content: refusedText(errorMsg) })
    if (confirm) void replace('/pages/mi/common/createCore')
    return { published: false, uuid }
  } catch (failure) {
    const text = failureText(failure)
    if (text) ShowToast(text)
    return { published: false, uuid: edited }
  } finally {
    loading.hide()
  }
}
