/** Calls `step` once for each gesture on a wheel or a touch pad, however many events the gesture sends. */
export function wheelSteps(step: (by: 1 | -1) => void) {
  let last = { at: -Infinity, size: 0 }
  let stepped = -Infinity
  return ({ deltaY, timeStamp: at }: WheelEvent) => {
    const size = Math.abs(deltaY)
    // A new gesture begins after a pause. Without a pause, it begins with a strong event that isn't weaker than the one
    // before, because a gesture's events grow weaker towards its end. For 700 ms after a step, only a pause counts.
    const fresh = at - last.at > 150 || (at - stepped > 700 && size > 40 && size >= last.size)
    if (!size) return
    last = { at, size }
    if (!fresh) return
    stepped = at
    step(deltaY > 0 ? 1 : -1)
  }
}
