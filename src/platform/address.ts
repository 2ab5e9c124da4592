/** Ties the browser's address and the system's back to the page stack. */
import { watch } from 'vue'
import { insist } from './late'
import {
  back,
  comingPage,
  isPageAddress,
  pageTraces,
  push,
  reopenPages,
  stack,
  type PageTrace,
  type Target,
} from './pages'
import { closeAllScreens } from './present'
import { withTabStorage } from './storage'

function addressedPage(): Target | undefined {
  const target = location.hash.replace(/^#/, '')
  return target.startsWith('/') && isPageAddress(target) ? target : undefined
}

const PAGES = 'quorvi:pages'
interface KeptPages {
  hash: string
  owner: string
  pages: PageTrace[]
}

/** Opens the page in the browser's address, or else `entry`. After a reload the user can still go back to the pages
 *  below it, unless they belong to another identity. */
export function openFirstPage(entry: Target, owner: () => string, mayResume: (owner: string) => boolean): void {
  const kept = withTabStorage((storage) => JSON.parse(storage.getItem(PAGES) ?? 'null') as KeptPages | null)
  const address = addressedPage()
  const isSame = address && kept?.hash === location.hash && (!kept.owner || mayResume(kept.owner))
  // If its code can't be loaded, there is no other page from which the user could open it again.
  void insist(async () => {
    const isOpen = stack.length > 0 || (await (isSame ? reopenPages(kept.pages) : push(address ?? entry)))
    if (!isOpen) throw new Error('no page is open')
  })

  const keep = () => {
    // No page is open yet. The stored page list must stay, so that the pages can still open after another reload.
    if (!stack.length) return
    const now: KeptPages = { hash: location.hash, owner: owner(), pages: [...pageTraces(), ...comingPage] }
    withTabStorage((storage) => storage.setItem(PAGES, JSON.stringify(now)))
  }
  for (const event of ['pagehide', 'visibilitychange']) addEventListener(event, keep)
}

/** The browser's history has no entry for each page, but only `base` and, after the first tap, `held`. The system's
 *  back leads from `held` to `base`. The app then returns to `held`, and closes the top dialog or page itself. */
type Entry = 'base' | 'held' | null

export function bindAddress(): void {
  let address = ''
  let returning = false
  let leaving = false

  // Marks the app's first history entry as `base`. After a reload it already has a mark. The `popstate` listener below
  // treats entries without a mark as links that the user has put into the address bar.
  history.replaceState((history.state as Entry) ?? 'base', '')

  const mirror = () => {
    if (returning) return
    history.replaceState(history.state, '', address || undefined)
    // On a wide screen the app runs in a frame, and people copy the address of the window around it.
    if (window.parent !== window) window.parent.postMessage({ quorviAddress: address }, location.origin)
  }
  watch(
    () => stack.at(-1),
    (page) => {
      if (!page) return
      address = `#/${page.route}${page.rawQuery ? `?${page.rawQuery}` : ''}`
      mirror()
    },
  )

  // If `held` were added without a tap, the system's back would skip `base` and leave the app.
  const hold = () => history.state !== 'held' && history.pushState('held', '', address || undefined)
  window.addEventListener('click', hold, { once: true, capture: true })

  window.addEventListener('popstate', () => {
    const entry = history.state as Entry
    if (entry === 'held' || returning) {
      returning = false
      mirror()
      if (leaving) void back(1, {}, 'system')
      leaving = false
    } else if (entry === 'base') {
      leaving = true
      history.forward()
    } else {
      // A link was put into the address bar of the running app.
      const target = addressedPage()
      returning = true
      history.back()
      if (!target) return
      closeAllScreens()
      void push(target, { linked: true })
    }
  })
}
