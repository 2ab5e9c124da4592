/** The keys that work the same on every page. */
import { closeTopDialog } from './dialogs'
import { closeTopOverlay } from './overlays'
import { currentPage } from './pages'
import { isComposing } from './typed'

/** The control kit's ticks, switches and rows: they take the focus, and hear clicks alone. */
const DRAWN = '[role][tabindex]:not(button, a, input, textarea, select, [contenteditable="true"])'

export function setUpKeys(): void {
  const escape = (event: KeyboardEvent) => {
    const page = currentPage()
    if (event.key !== 'Escape' || isComposing(event) || !page) return
    if (closeTopDialog() || closeTopOverlay(page)) event.stopImmediatePropagation()
  }
  // Before the control kit's own dialogs hear it: to them it is a tap on "取消".
  window.addEventListener('keydown', escape, { capture: true })

  window.addEventListener('keydown', (event) => {
    const { key, target, defaultPrevented } = event
    if ((key !== ' ' && key !== 'Enter') || defaultPrevented || !(target as Element).matches?.(DRAWN)) return
    event.preventDefault()
    ;(target as HTMLElement).click()
  })
}
