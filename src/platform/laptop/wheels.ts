/** Turns the columns of pickers by the mouse wheel, one entry a notch, and by the arrow keys. */

/** In px. On a touch pad this scroll distance counts as one notch. */
const NOTCH = 40

function next(column: Element, forward: boolean): HTMLElement | null | undefined {
  const chosen = column.querySelector('.van-picker-column__item--selected')
  return (forward ? chosen?.nextElementSibling : chosen?.previousElementSibling) as HTMLElement | null | undefined
}

export function setUpWheels(): void {
  let turned = 0
  const columnOf = ({ target }: Event) => (target as Element).closest?.('.van-picker-column')
  const turn = (event: WheelEvent) => {
    const column = columnOf(event)
    if (!column) return
    event.preventDefault()
    turned += event.deltaMode ? event.deltaY * NOTCH : event.deltaY
    if (Math.abs(turned) < NOTCH) return
    next(column, turned > 0)?.click()
    turned = 0
  }
  window.addEventListener('wheel', turn, { passive: false })
  window.addEventListener('keydown', (event) => {
    const column = /^Arrow(Up|Down)$/.test(event.key) && columnOf(event)
    if (!column) return
    event.preventDefault()
    const entry = next(column, event.key === 'ArrowDown')
    entry?.click()
    entry?.focus({ preventScroll: true })
  })
}
