/** How far the finger may move, in px. More is a scroll. */
const SLACK = 10
const HOLD = 500

export interface Press {
  x: number
  y: number
  element: Element
}

let press: { x: number; y: number; since: number; timer?: ReturnType<typeof setTimeout> } | undefined
let opened = false

function end() {
  clearTimeout(press?.timer)
  press = undefined
}

/** Swallows the click that ends a long press. It would hit what lies under the finger, such as the menu that has just
 *  opened. */
function swallowNextClick(): void {
  const over = new AbortController()
  const options = { capture: true, signal: over.signal }
  const take = (event: Event) => {
    event.stopPropagation()
    over.abort()
  }
  document.addEventListener('click', take, options)
  for (const name of ['pointerdown', 'keydown']) document.addEventListener(name, () => over.abort(), options)
}

/**
 * Listeners for `v-on`: `open` is called after half a second, while the finger is still down. With `release`, `open`
 * is called when the finger lifts, if the press has lasted at least `release` ms. The element needs
 * `user-select: none`, or the browser selects its text instead.
 */
export const longPress = (open: (at: Press) => void, { release }: { release?: number } = {}) => {
  const pointOf = ({ clientX: x, clientY: y, currentTarget }: MouseEvent) => ({
    x,
    y,
    element: currentTarget as Element,
  })
  const call = (at: Press) => {
    end()
    opened = true
    swallowNextClick()
    open(at)
  }
  return {
    pointerdown(event: PointerEvent) {
      end()
      opened = false
      if (!event.isPrimary || event.button) return
      press = { x: event.clientX, y: event.clientY, since: event.timeStamp }
      if (!release) press.timer = setTimeout(call, HOLD, pointOf(event))
    },
    pointermove(event: PointerEvent) {
      if (press && Math.hypot(event.clientX - press.x, event.clientY - press.y) > SLACK) end()
    },
    pointercancel: end,
    pointerup(event: PointerEvent) {
      if (press && release && event.timeStamp - press.since >= release) call(pointOf(event))
      else end()
    },
    /** The browser's own menu never opens: on a touch screen it would interrupt the press. With a mouse, the right
     *  button does the same as a long press. */
    contextmenu(event: MouseEvent) {
      event.preventDefault()
      if (!press && !opened) open(pointOf(event))
    },
  }
}
