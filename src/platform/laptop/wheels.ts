/** The wheels of pickers turn by the mouse wheel, an entry a notch. */

/** Of a notch, or of a touch pad's way that feels like one. */
const NOTCH = 40

export function setUpWheels(): void {
  let turned = 0
  const turn = (event: WheelEvent) => {
    const column = (event.target as Element).closest?.('.van-picker-column')
    if (!column) return
    event.preventDefault()
    turned += event.deltaMode ? event.deltaY * NOTCH : event.deltaY
    if (Math.abs(turned) < NOTCH) return
    const chosen = column.querySelector('.van-picker-column__item--selected')
    const next = turned > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling
    turned = 0
    ;(next as HTMLElement | null | undefined)?.click()
  }
  window.addEventListener('wheel', turn, { passive: false })
}
