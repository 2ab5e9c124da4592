/** A mouse does what a finger does: its presses also arrive as the touches that the control kit and the lists hear. */

/** From here on a press is a drag, which taps nothing. */
const DRAG = 10

const FIELD = 'input, textarea, select, [contenteditable="true"]'

interface Press {
  target: Element
  x: number
  y: number
  /** The touch has ended, or the mouse has gone on to select text. */
  over?: boolean
  /** A drag, or a touch that somebody has answered in full. */
  tapsNothing?: boolean
}

export function setUpMouse(): void {
  let press: Press | undefined

  /** Tells whether a listener has taken the browser's own answer upon itself. */
  function send(type: string, { target }: Press, { clientX, clientY, pageX, pageY, screenX, screenY }: MouseEvent) {
    const touch = { identifier: 0, target, clientX, clientY, pageX, pageY, screenX, screenY }
    const touches = type === 'touchstart' || type === 'touchmove' ? [touch] : []
    const event = new Event(type, { bubbles: true, cancelable: true, composed: true })
    return !target.dispatchEvent(Object.assign(event, { touches, targetTouches: touches, changedTouches: [touch] }))
  }

  function end(type: string, event: MouseEvent) {
    if (!press || press.over) return
    press.over = true
    if (send(type, press, event)) press.tapsNothing = true
  }

  const hear = <Name extends keyof WindowEventMap>(name: Name, listener: (event: WindowEventMap[Name]) => void) =>
    window.addEventListener(name, listener, { capture: true })
  const hearMouse = (name: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel', listener: typeof end) =>
    hear(name, (event) => event.pointerType === 'mouse' && listener(name, event))

  hearMouse('pointerdown', (_, event) => {
    const target = event.target as Element
    press = undefined
    if (event.button !== 0 || target.closest(FIELD)) return
    press = { target, x: event.clientX, y: event.clientY }
    press.tapsNothing = send('touchstart', press, event)
  })
  hearMouse('pointermove', (_, event) => {
    if (!press || press.over) return
    if (Math.hypot(event.clientX - press.x, event.clientY - press.y) >= DRAG) press.tapsNothing = true
    // Who selects text neither turns nor refreshes what it stands in.
    if (getSelection()?.isCollapsed === false) end('touchcancel', event)
    else send('touchmove', press, event)
  })
  hearMouse('pointerup', (_, event) => end('touchend', event))
  hearMouse('pointercancel', (_, event) => end('touchcancel', event))

  // As after a touch: what was answered in full moves no focus, and brings no click.
  hear('mousedown', (event) => press?.tapsNothing && event.preventDefault())
  hear('click', (event) => {
    if (!press?.tapsNothing || !event.detail) return
    event.stopPropagation()
    event.preventDefault()
  })
  // Beside the text a drag moves things, and selects nothing.
  hear('selectstart', (event) => {
    const onText = [...(press?.target.childNodes ?? [])].some((node) => node instanceof Text && node.data.trim())
    if (press && !onText) event.preventDefault()
  })
  // Pictures and links would leave their place.
  hear('dragstart', (event) => press && event.preventDefault())
}
