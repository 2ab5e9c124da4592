/** The success page sets a flag. If the user goes back from there, the editor (or the page with its options) finds the
 *  flag. It then leaves for the home page or the published answer, because its text is already published. */
import { tabRecords } from '@/composables/tabRecords'
import { onShow, usePage } from '@/platform/pages'

export const markPublished = (published: boolean): void => tabRecords.set('sendNewsSuccess', published)
export const markAnswered = (uuid: string | false): void => tabRecords.set('sendQASuccess', uuid)

/** Call this when an editor opens. A flag left over from an earlier text would close the new editor at once. */
export function forgetPublished(): void {
  markPublished(false)
  markAnswered(false)
}

/** Call this on an editor's pages. If the user comes back to such a page after publishing, all pages close and the home
 *  page opens. With `toAnswer`, the page of a published answer replaces this page, and the pages below stay open. */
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
