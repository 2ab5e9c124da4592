const DOUBLE_TAP = 250
const NEAR = 12

const isBack = (target: EventTarget) => target instanceof Element && target.ariaLabel === '返回'

/** Ignores the second tap of a double tap if the first one has put something else under the finger. `tap` is an earlier
 *  one, from before this code had loaded. */
export function ignoreStrayTaps(tap?: MouseEvent): void {
  let last = { at: -DOUBLE_TAP, x: 0, y: 0, path: [] as EventTarget[] }
  const check = (event: MouseEvent) => {
    const { timeStamp: at, clientX: x, clientY: y, target } = event
    const since = at - last.at
    // Only taps can be ignored. Clicks by a script or by the keyboard (`detail` is 0) always count. So does the click
    // that the browser adds on a field right after a tap on its label.
    if (!event.isTrusted || !event.detail || since < 20) return
    // A second tap on the same button isn't ignored, even if the first one has changed the icon in it.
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
  if (tap) check(tap)
  document.addEventListener('click', check, { capture: true })
  // An iPhone applies `:active` styles only on pages that listen to touches.
  document.addEventListener('touchstart', () => {}, { passive: true })
}
