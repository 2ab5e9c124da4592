/** The geometry of a vertical pager. Distances are in px, times in ms. */

/** The indexes of the pages to render: the current one and its neighbours. */
export const around = (at: number, count: number): number[] =>
  [at - 1, at, at + 1].filter((one) => one >= 0 && one < count)

/** A shorter drag is a tap. */
export const startDistance = 5
/** A drag that ends within this time is a flick, and changes the page. */
const minTime = 300
/** A slower drag changes the page only if it is longer than this. */
const backDistance = 200

/** By how many pages the pager moves after a drag, and how long it glides. */
export function settling(deltaY: number, time: number): { by: -1 | 0 | 1; duration: number } {
  if (time > minTime && Math.abs(deltaY) <= backDistance) return { by: 0, duration: 300 }
  return { by: deltaY < 0 ? 1 : -1, duration: 600 }
}

/** The animation frames from an offset to 0, as an exponential ease-out. */
export const glideFrom = (offset: number, steps = 30): number[] =>
  Array.from({ length: steps + 1 }, (_, n) => (n === steps ? 0 : offset * 2 ** ((-10 * n) / steps)))
