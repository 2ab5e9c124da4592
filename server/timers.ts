/** The longest delay of `setTimeout`. A longer one would end at once. */
const LONGEST = 2 ** 31 - 1

/** If the time is further away than `LONGEST`, `call` runs early: it must check the time, and use `callAt` again. */
export const callAt = (time: number, call: () => void): void =>
  void setTimeout(call, Math.min(time - Date.now(), LONGEST)).unref()
