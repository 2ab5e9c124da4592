/** Lets the end-to-end tests run at the same time of the same day, whenever they run. The dates of sample records are
 *  relative to now, and some of their texts, prices and places in lists change with them. `QUORVI_TEST_SHIFT=0` keeps
 *  the real time. */
const START = Date.parse('2027-01-04T10:00+08:00')

/** How far the tests' clock is from the real one, in ms. Programs that this one starts inherit it. */
export const shift = Number((process.env.QUORVI_TEST_SHIFT ??= String(START - Date.now())))

/** Moves the clock of this program, or of the page in which it runs. */
export function moveClock(by: number): void {
  const { now } = Date
  Date.now = () => now() + by
  globalThis.Date = new Proxy(Date, {
    construct: (date, values, made) => Reflect.construct(date, values.length ? values : [date.now()], made),
  })
}

moveClock(shift)
