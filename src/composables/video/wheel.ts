/** A wheel or a touch pad sends dozens of events for one gesture: `step` hears of it once. */
export function wheelSteps(step: (by: 1 | -1) => void) {
  let last = { at: -Infinity, size: 0 }
  let stepped = -Infinity
  return ({ deltaY, timeStamp: at }: WheelEvent) => {
    const size = Math.abs(deltaY)
    // A gesture's momentum dies away; a wheel that is turned on and on does not.
    const fresh = at - last.at > 150 || (at - stepped > 700 && size > 40 && size >= last.size)
    if (!size) return
    last = { at, size }
    if (!fresh) return
    stepped = at
    step(deltaY > 0 ? 1 : -1)
  }
}
