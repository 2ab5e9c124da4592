/** A longer wait would end at once. */
const LONGEST = 2 ** 31 - 1

/** Calls at that time, in milliseconds. A wait of more than 24 days calls early: what is called looks at the clock. */
export const callAt = (time: number, call: () => void): void =>
  void setTimeout(call, Math.min(time - Date.now(), LONGEST)).unref()
