/** Somebody else may have done already what the server refuses, and what got no answer may be done: `look` then reads
 *  again what is shown. */
export function orLookAgain<T>(work: Promise<T>, look: () => unknown): Promise<T> {
  work.catch(look)
  return work
}
