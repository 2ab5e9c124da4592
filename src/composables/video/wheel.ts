/** Calls `step` once for each gesture, of which a wheel or a touch pad sends dozens of events. */
export function wheelSteps(step: (by: 1 | -1) => void) {
  let last = { at: -Infinity, size: 0 }
  let stepped = -Infinity
  return ({ deltaY, timeStamp: at }: WheelEvent) => {
    const size = Math.abs(deltaY)
    // The events of one gesture get weaker. Those of a wheel that keeps turning don't.
    const fresh = at - last.at > 150 || (at - stepped > 700 && size > 40 && size >= last.size)
    if (!size) return
    last = { at, size }
    if (!fresh) return
    stepped = at
    step(deltaY > 0 ? 1 : -1)
  }
}
