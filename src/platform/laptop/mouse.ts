/** Lets a mouse work like a finger, by sending touch events and dragging scroll areas. */
import { beginDrag, type Drag } from './dragging'

/** A press that moves this far, in px, is a drag and causes no click. */
const DRAG = 10

const FIELD = 'input, textarea, select, [contenteditable="true"]'
const CONTROL = 'a, button, [role="button"], [role="tab"]'

interface Press {
  target: Element
  x: number
  y: number
  /** The press began on text, which a drag then selects. Other drags work like a finger's. */
  onText: boolean
  hold?: Drag
  /** The touch has ended, or the mouse has gone on to select text. */
  over?: boolean
  /** No click follows this press. */
  tapsNothing?: boolean
}

function isText(target: Element): boolean {
  const style = getComputedStyle(target)
  return (
    !target.closest(CONTROL) &&
    (style.getPropertyValue('user-select') || style.getPropertyValue('-webkit-user-select')) !== 'none' &&
    [...target.childNodes].some((node) => node instanceof Text && node.data.trim())
  )
}

/** Sends a touch event. True if a listener has prevented its default. */
function send(type: string, { target }: Press, { clientX, clientY, pageX, pageY, screenX, screenY }: MouseEvent) {
  const touch = { identifier: 0, target, clientX, clientY, pageX, pageY, screenX, screenY }
  const touches = type === 'touchstart' || type === 'touchmove' ? [touch] : []
  const event = new Event(type, { bubbles: true, cancelable: true, composed: true })
  return !target.dispatchEvent(Object.assign(event, { touches, targetTouches: touches, changedTouches: [touch] }))
}

export function setUpMouse(): void {
  let press: Press | undefined

  function start(event: PointerEvent) {
    const target = event.target as Element
    press = undefined
    if (event.button !== 0 || target.closest(FIELD)) return
    press = { target, x: event.clientX, y: event.clientY, onText: isText(target) }
    press.tapsNothing = send('touchstart', press, event)
  }

  function move(event: PointerEvent) {
    if (!press || press.over) return
    const [x, y] = [event.clientX - press.x, event.clientY - press.y]
    const far = Math.hypot(x, y) >= DRAG
    // Selecting text must not scroll or refresh the area around it.
    if (far && press.onText) return end(event, 'touchcancel')
    const taken = send('touchmove', press, event)
    if (far && !press.tapsNothing && !taken) press.hold = beginDrag(press.target, x, y)
    press.tapsNothing ||= far
    press.hold?.follow(x, y)
  }

  function end(event: PointerEvent, type = 'touchend') {
    if (!press || press.over) return
    press.over = true
    press.hold?.release()
    if (send(type, press, event) || type === 'touchcancel') press.tapsNothing = true
  }

  const hear = <Name extends keyof WindowEventMap>(name: Name, listener: (event: WindowEventMap[Name]) => void) =>
    window.addEventListener(name, listener, { capture: true })
  const hearMouse = (name: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel', listener: typeof start) =>
    hear(name, (event) => event.pointerType === 'mouse' && listener(event))
  hearMouse('pointerdown', start)
  hearMouse('pointermove', move)
  hearMouse('pointerup', (event) => end(event))
  hearMouse('pointercancel', (event) => end(event, 'touchcancel'))

  // With a finger, a touch whose default was prevented neither moves the focus nor clicks, and a drag doesn't click.
  // With a mouse they would, so these listeners prevent it.
  hear('mousedown', (event) => press?.tapsNothing && event.preventDefault())
  hear('click', (event) => {
    if (!press?.tapsNothing || !event.detail) return
    event.stopPropagation()
    event.preventDefault()
  })
  hear('selectstart', (event) => press && !press.onText && event.preventDefault())
  // Otherwise the browser would drag pictures and links away.
  hear('dragstart', (event) => press && event.preventDefault())
}
