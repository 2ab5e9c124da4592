import { back } from '@/platform/pages'
import { asRecord } from '@/utils/handedOver'

/** Hears a web view's messages, and closes the page once when the web page asks for it. */
export function useBackMessage(): (messages: unknown[]) => void {
  let leaving = false
  return ([message]) => {
    if (leaving || asRecord(message).action !== 'back') return
    leaving = true
    void back()
  }
}
