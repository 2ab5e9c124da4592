/** Binds the page stack to the browser: "/#/pages/…?…" is the form of all share links and codes. */
import { watch } from 'vue'
import { back, pageRecord, stack } from './pages'

/** The page that the address names, when the table lists it. */
export function addressedPage(): string | undefined {
  const target = location.hash.replace(/^#/, '')
  return target.startsWith('/') && pageRecord(target) ? target : undefined
}

export function bindAddress(): void {
  watch(
    () => stack.at(-1),
    (page) => {
      if (!page) return
      const hash = `#/${page.route}${page.rawQuery ? `?${page.rawQuery}` : ''}`
      history.replaceState(history.state, '', hash)
      // On a wide screen the app stands in a frame; the address that people copy is the outer one.
      if (window.parent !== window) window.parent.postMessage({ quorviAddress: hash }, location.origin)
    },
  )

  // One entry above the base turns the system's back into a back of the stack.
  // Browsers skip entries that were made without a tap, so it is made at the first one.
  const hold = () => history.pushState('held', '')
  window.addEventListener('click', hold, { once: true, capture: true })
  window.addEventListener('popstate', () => {
    if (history.state === 'held') return
    hold()
    void back(1, {}, 'system')
  })
}
