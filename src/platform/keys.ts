/** The keys that work the same on every page. */
import { closeTopDialog } from './dialogs'
import { closeTopOverlay } from './overlays'
import { currentPage } from './pages'
import { isComposing } from './typed'

/** Controls that aren't native, for example Vant's checkboxes or the text that `RowLink` turns into a link. They take
 *  the focus but react to clicks only, so Space and Enter click them. */
const DRAWN = '[role][tabindex]:not(button, a, input, textarea, select, [contenteditable="true"], [role="group"])'

export function setUpKeys(): void {
  const escape = (event: KeyboardEvent) => {
    const page = currentPage()
    if (event.key !== 'Escape' || isComposing(event) || !page) return
    if (closeTopDialog() || closeTopOverlay(page)) event.stopImmediatePropagation()
  }
  // This listener runs in the capture phase, before the picture viewer's own one. Otherwise Escape would close the
  // viewer together with a menu above it.
  window.addEventListener('keydown', escape, { capture: true })

  window.addEventListener('keydown', (event) => {
    const { key, target, defaultPrevented } = event
    if ((key !== ' ' && key !== 'Enter') || defaultPrevented || !(target as Element).matches?.(DRAWN)) return
    event.preventDefault()
    ;(target as HTMLElement).click()
  })
}
