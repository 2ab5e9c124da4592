/** Lets the mouse drag scroll areas as a finger does. */

/** A drag across more than this share of a feed's width or a video's height turns to the next feed or video. */
const TURN = 0.15
const GLIDE = 400

export interface Drag {
  /** Takes the distance from where the mouse was pressed. */
  follow(x: number, y: number): void
  release(): void
}

/** Returns the nearest scroll area around `from` that can still scroll in the drag's direction. Returns undefined if
 *  there is none, or if an element inside it handles drags in this direction itself (`touch-action`). */
function areaUnder(from: Element, across: boolean, forward: boolean): HTMLElement | undefined {
  for (let at: Element | null = from; at; at = at.parentElement) {
    const { touchAction, overflowX, overflowY } = getComputedStyle(at)
    if (touchAction === 'none' || touchAction === (across ? 'pan-y' : 'pan-x')) return undefined
    if (!/auto|scroll/.test(across ? overflowX : overflowY)) continue
    const rest = across
      ? at.scrollWidth - at.clientWidth - at.scrollLeft
      : at.scrollHeight - at.clientHeight - at.scrollTop
    if (forward ? rest > 1 : (across ? at.scrollLeft : at.scrollTop) > 0) return at as HTMLElement
  }
  return undefined
}

/** Ends the glide after the last drag. */
let arrive = () => {}

export function beginDrag(from: Element, x: number, y: number): Drag | undefined {
  arrive()
  const across = Math.abs(x) > Math.abs(y)
  const area = areaUnder(from, across, (across ? x : y) < 0)
  if (!area) return undefined
  const side = across ? 'left' : 'top'
  const place = () => (across ? area.scrollLeft : area.scrollTop)
  const begun = place()
  const snaps = getComputedStyle(area).scrollSnapType !== 'none'
  // With snapping on, the area would jump while it is dragged.
  if (snaps) area.style.scrollSnapType = 'none'

  return {
    follow: (x, y) => area.scrollTo({ [side]: begun - (across ? x : y), behavior: 'instant' }),
    release() {
      if (!snaps) return
      const starts = [...area.children].map((child) => child.getBoundingClientRect()[side])
      const size = across ? area.clientWidth : area.clientHeight
      const wanted = Math.sign(place() - begun) * size * (0.5 - TURN)
      const ways = starts.map((start) => start - area.getBoundingClientRect()[side])
      const way = ways.toSorted((a, b) => Math.abs(a - wanted) - Math.abs(b - wanted))[0] ?? 0
      const goal = place() + way
      area.scrollTo({ [side]: goal, behavior: 'smooth' })
      const over = setTimeout(() => arrive(), GLIDE)
      arrive = () => {
        arrive = () => {}
        clearTimeout(over)
        // The smooth scroll may not have ended yet. So the area jumps to its goal before scroll snapping is switched on
        // again: snapping could pull it back.
        area.scrollTo({ [side]: goal, behavior: 'instant' })
        area.style.scrollSnapType = ''
      }
    },
  }
}
