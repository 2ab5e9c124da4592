/** The on-screen keyboard. */
import { onScopeDispose, getCurrentScope } from 'vue'

let resting = 0
const height = () => {
  const view = window.visualViewport
  if (!view) return 0
  // Some browsers shrink the window for the keyboard, others only what is seen of it.
  resting = Math.max(resting, window.innerHeight)
  const covered = Math.round(resting - view.height * view.scale)
  return covered > 120 ? covered : 0
}

export const keyboard = {
  /** Hears the height in px, 0 when it closes; until the caller's component or page is gone. */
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
  /** How much of the window it lies over. Browsers that don't shrink the window pan it, which would push the end out of view. */
  covers(): number {
    const covered = height() ? Math.max(0, document.body.clientHeight - window.visualViewport!.height) : 0
    if (covered) window.scrollTo(0, 0)
    return covered
  },
  /** Called within a tap whose page brings the field: an iPhone opens the keyboard for nothing later than that. */
  ready(): void {
    const field = document.createElement('input')
    field.style.cssText = 'position:fixed;opacity:0;pointer-events:none'
    document.body.append(field)
    field.focus({ preventScroll: true })
    const gone = () => field.remove()
    field.addEventListener('blur', gone, { once: true })
    // What has the focus while it is removed hears of its blur within that, and can't be removed twice.
    setTimeout(() => (field.blur(), gone()), 5000)
  },
  hide: (): void => (document.activeElement as HTMLElement | null)?.blur(),
}
