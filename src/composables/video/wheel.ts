/** Calls `step` once for each gesture on a wheel or a touch pad, however many events the gesture sends. */
export function wheelSteps(step: (by: 1 | -1) => void) {
  let last = { at: -Infinity, size: 0 }
  let stepped = -Infinity
  return ({ deltaY, timeStamp: at }: WheelEvent) => {
    const size = Math.abs(deltaY)
    // The events of a gesture grow weaker. So a new gesture has begun if there was a pause. It has also begun if the
    // last step is over 700 ms ago, and this event is strong (`size`) and not weaker than the one before.
    const fresh = at - last.at > 150 || (at - stepped > 700 && size > 40 && size >= last.size)
    if (!size) return
    last = { at, size }
    if (!fresh) return
    stepped = at
    step(deltaY > 0 ? 1 : -1)
  }
}
