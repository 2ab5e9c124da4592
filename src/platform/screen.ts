/** The on-screen keyboard, and where elements lie. */
import { nextTick, onScopeDispose, getCurrentScope } from 'vue'
import { currentPage, type PageInstance } from './pages'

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
  hide: (): void => (document.activeElement as HTMLElement | null)?.blur(),
}

export interface Place {
  top: number
  bottom: number
  left: number
  right: number
  width: number
  height: number
}

/** After the next render, in px from the top of the app. Looks inside one page only: those below hold the same names. */
export async function measure(selector: string, page: PageInstance | undefined = currentPage()): Promise<Place | null> {
  await nextTick()
  const body = (page as { body?: HTMLElement } | undefined)?.body
  const element = body?.closest('.page')?.querySelector(selector)
  if (!element) return null
  const { top, bottom, left, right, width, height: high } = element.getBoundingClientRect()
  return { top, bottom, left, right, width, height: high }
}
