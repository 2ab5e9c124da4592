/** Nobody returns into an editor whose text is published: the success page raises a flag, the pages below it leave. What
 *  is half written on others, such as the editor from which a draft was opened, waits for its next visit. */
import { tabRecords } from '@/composables/tabRecords'
import { onShow, usePage } from '@/platform/pages'

export const markPublished = (published: boolean): void => tabRecords.set('sendNewsSuccess', published)
export const markAnswered = (uuid: string | false): void => tabRecords.set('sendQASuccess', uuid)

/** The flags outlive a reload: a new text starts without them. */
export function forgetPublished(): void {
  markPublished(false)
  markAnswered(false)
}

/** `toAnswer`: after an answer the page gives its place to that answer. */
export function useLeaveAfterPublish({ toAnswer = false } = {}): void {
  const { replace, replaceAll } = usePage()
  onShow(() => {
    if (!tabRecords.get('sendNewsSuccess')) return
    setTimeout(() => {
      const uuid = toAnswer && tabRecords.get<string>('sendQASuccess')
      forgetPublished()
      if (uuid) void replace({ path: '/pages/home/informationDetails/qaDetails', query: { uuid } })
      else void replaceAll('/pages/home/homePage/index')
    }, 100)
  })
}
