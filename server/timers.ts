/** The longest delay of `setTimeout`. A longer one would end at once. */
const LONGEST = 2 ** 31 - 1

/** For a time more than 24 days away it calls early, so the function must check the time. */
export const callAt = (time: number, call: () => void): void =>
  void setTimeout(call, Math.min(time - Date.now(), LONGEST)).unref()
