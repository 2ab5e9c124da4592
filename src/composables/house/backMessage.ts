import { usePage } from '@/platform/pages'
import { asRecord } from '@/utils/untrustedRecord'

/** Takes a web view's messages, and closes the page when the web page asks for it. */
export function useBackMessage(): (messages: unknown[]) => void {
  const { back } = usePage()
  return ([message]) => {
    if (asRecord(message).action === 'back') void back()
  }
}
