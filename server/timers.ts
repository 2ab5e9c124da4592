/** The longest delay of `setTimeout`. A longer one would end at once. */
const LONGEST = 2 ** 31 - 1

export function callAt(time: number, call: () => void): void {
  const wait = time - Date.now()
  const next = wait > LONGEST ? () => callAt(time, call) : call
  setTimeout(next, Math.min(wait, LONGEST)).unref()
}
