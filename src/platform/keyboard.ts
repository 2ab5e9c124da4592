/** The on-screen keyboard. */
import { onScopeDispose, getCurrentScope } from 'vue'

let resting = 0
const height = () => {
  const view = window.visualViewport
  if (!view) return 0
  // Some browsers shrink the window for the keyboard, others only the visual viewport. The largest height since the
  // phone was last turned counts as the height without a keyboard.
  resting = Math.max(resting, window.innerHeight)
  const covered = Math.round(resting - view.height * view.scale)
  return covered > 120 ? covered : 0
}

export const keyboard = {
  /** `hear` gets the keyboard's height in px, or 0 when it closes. */
  onHeight(hear: (px: number) => void): () => void {
    let last = height()
    const changed = () => {
      const now = height()
      if (now !== last) hear((last = now))
    }
    const turned = () => void (resting = 0)
    const stop = () => {
      window.visualViewport?.removeEventListener('resize', changed)
      window.removeEventListener('orientationchange', turned)
    }
    window.visualViewport?.addEventListener('resize', changed)
    window.addEventListener('orientationchange', turned)
    if (getCurrentScope()) onScopeDispose(stop)
    return stop
  },
  /** How much of the window the keyboard covers, in px. */
  covers(): number {
    const covered = height() ? Math.max(0, document.body.clientHeight - window.visualViewport!.height) : 0
    // Some browsers don't shrink the window for the keyboard, but scroll it.
    if (covered) window.scrollTo(0, 0)
    return covered
  },
  /** Opens the keyboard before the next page and its text field have loaded. Call this directly in the tap's listener:
   *  an iPhone doesn't open the keyboard later. A hidden field has the focus until the page's field takes it. */
  ready(): void {
    const field = document.createElement('input')
    field.style.cssText = 'position:fixed;opacity:0;pointer-events:none'
    document.body.append(field)
    field.focus({ preventScroll: true })
    field.addEventListener('blur', () => field.remove(), { once: true })
    setTimeout(() => field.blur(), 5000)
  },
  hide: (): void => document.querySelector<HTMLElement>(':focus:read-write')?.blur(),
}
