/** Going back from the success page must not lead into an editor whose text is published. So the success page sets a
 *  flag, and the page below it leaves as soon as it shows. */
import { tabRecords } from '@/composables/tabRecords'
import { onShow, usePage } from '@/platform/pages'

export const markPublished = (published: boolean): void => tabRecords.set('sendNewsSuccess', published)
export const markAnswered = (uuid: string | false): void => tabRecords.set('sendQASuccess', uuid)

/** To be called when an editor opens. Flags left over from an earlier text would close the new editor at once. */
export function forgetPublished(): void {
  markPublished(false)
  markAnswered(false)
}

/** When the user comes back to the calling page after publishing, the home page replaces all pages. With `toAnswer`
 *  the page of a published answer replaces only the calling page, if the options page isn't open above it. */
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
