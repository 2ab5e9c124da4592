import { loading } from '@/platform/dialogs'
import { ShowToast } from '@/utils/common'
import { accepted, pending } from './pending'

/** Sends once under a busy indicator that blocks taps, and says how it went. True when the server has accepted it. */
export async function busy(title: string, work: () => unknown, says: { done?: string; failed?: string } = {}) {
  const done = await pending(`busy ${title}`, () => {
    loading.show({ title, mask: true })
    return accepted(work).finally(loading.hide)
  })
  if (done === undefined) return false
  const message = done ? says.done : says.failed
  if (message) ShowToast(message)
  return done
}
