import { troubleOf } from '@/utils/answers'

/** Somebody else may have done already what the server refuses: `look` then reads again what is shown. */
export function orLookAgain<T>(work: Promise<T>, look: () => unknown): Promise<T> {
  work.catch((refusal) => troubleOf(refusal).final && look())
  return work
}
