/** The second half of a double tap must not press what the first half has just brought under the finger. */
const DOUBLE_TAP = 250
const NEAR = 12

const isBack = (target: EventTarget) => target instanceof Element && target.ariaLabel === '返回'

export function ignoreStrayTaps(): void {
  let last = { at: -DOUBLE_TAP, x: 0, y: 0, path: [] as EventTarget[] }
  const check = (event: MouseEvent) => {
    const { timeStamp: at, clientX: x, clientY: y, target } = event
    const since = at - last.at
    // A label's click is followed at once by that of its field. Those of keys have no detail, and no place.
    if (!event.isTrusted || !event.detail || since < 20) return
    // Pressed once more, a button may have another icon by now.
    const pressed = (target as Element).closest('button, a, [role=button]') ?? target
    const again = since < DOUBLE_TAP && Math.hypot(x - last.x, y - last.y) < NEAR
    // Two brisk taps on the back arrow go back by two pages.
    const goesOn = isBack(pressed!) && last.path.some(isBack)
    if (!again || goesOn || last.path.includes(pressed!) || (target as Node).contains(last.path[0] as Node)) {
      last = { at, x, y, path: event.composedPath() }
      return
    }
    event.stopPropagation()
    event.preventDefault()
  }
  document.addEventListener('click', check, { capture: true })
  // Only with a listener for touches does an iPhone let the styles know what is pressed.
  document.addEventListener('touchstart', () => {}, { passive: true })
}
