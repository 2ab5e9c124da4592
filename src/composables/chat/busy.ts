import { loading } from '@/platform/dialogs'
import { ShowToast } from '@/utils/common'

/** Works behind the blocking indicator. After a failure its text shows, and the answer is nothing. */
export async function whileBusy<T>(title: string, work: () => Promise<T>, failureText: string): Promise<T | undefined> {
  loading.show({ title, mask: true })
  try {
    return await work()
  } catch {
    ShowToast(failureText)
    return undefined
  } finally {
    loading.hide()
  }
}
