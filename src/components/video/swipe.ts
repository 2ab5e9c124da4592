/** What a drag over a list of full pages comes to. Distances in px, times in ms. */

/** The pages that are built: this one and its neighbours. */
export const around = (at: number, count: number): number[] =>
  [at - 1, at, at + 1].filter((one) => one >= 0 && one < count)

/** A shorter drag is a tap. */
export const startDistance = 5
/** A drag that ends within this time is a flick. */
const minTime = 300
/** A slow drag must be longer to reach the neighbour. */
const backDistance = 200

/** By how many pages the list moves on, and how long it glides. */
export function settling(deltaY: number, time: number): { by: -1 | 0 | 1; duration: number } {
  if (time > minTime && Math.abs(deltaY) <= backDistance) return { by: 0, duration: 300 }
  return { by: deltaY < 0 ? 1 : -1, duration: 600 }
}

/** The offsets of an exponential ease-out from this one to 0, at even times. */
export const glideFrom = (offset: number, steps = 30): number[] =>
  Array.from({ length: steps + 1 }, (_, n) => (n === steps ? 0 : offset * 2 ** ((-10 * n) / steps)))
