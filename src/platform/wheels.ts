/** Makes Vant's pickers usable by keyboard, mouse wheel and screen reader: `<van-picker v-bind="wheelBinding" />`. */
import type { VNode } from 'vue'

/** How far the mouse wheel must scroll, in px, to move a column on by one entry. */
const NOTCH = 40
const CHOSEN = 'van-picker-column__item--selected'

/** Tells screen readers which entry of each column is chosen, and makes it the column's only Tab stop. */
function tellChosen({ el }: VNode) {
  for (const column of (el as Element).querySelectorAll('.van-picker-column__wrapper')) {
    column.setAttribute('role', 'listbox')
    for (const entry of column.children) {
      const chosen = entry.classList.contains(CHOSEN)
      entry.setAttribute('role', 'option')
      entry.setAttribute('aria-selected', String(chosen))
      entry.setAttribute('tabindex', chosen ? '0' : '-1')
    }
  }
}

const columnOf = ({ target }: Event) => (target as Element).closest('.van-picker-column')
function next(column: Element, forward: boolean) {
  const chosen = column.querySelector(`.${CHOSEN}`)
  return (forward ? chosen?.nextElementSibling : chosen?.previousElementSibling) as HTMLElement | null | undefined
}

let turned = 0
function onWheel(event: WheelEvent) {
  const column = columnOf(event)
  if (!column) return
  event.preventDefault()
  turned += event.deltaMode ? event.deltaY * NOTCH : event.deltaY
  if (Math.abs(turned) < NOTCH) return
  next(column, turned > 0)?.click()
  turned = 0
}
function onKeydown(event: KeyboardEvent) {
  const column = /^Arrow(Up|Down)$/.test(event.key) && columnOf(event)
  if (!column) return
  event.preventDefault()
  const entry = next(column, event.key === 'ArrowDown')
  entry?.click()
  entry?.focus({ preventScroll: true })
}

export const wheelBinding = { onVnodeMounted: tellChosen, onVnodeUpdated: tellChosen, onWheel, onKeydown }
