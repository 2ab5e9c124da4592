import { listToSend } from './changesOf'

/** The order that somebody has made of `before`, as a change of `now`: others may have arranged the list since. What was
 *  taken out, added or moved here counts; all else stays as it is by now. */
export function arranged<T>(mine: T[], before: T[], now: T[]): T[] {
  const added = mine.filter((one) => !before.includes(one))
  const all = listToSend(mine, before, now)
  const unmoved = [...before.filter((one) => mine.includes(one)), ...added]
  if (mine.every((one, at) => one === unmoved[at])) return all
  return [...new Set([...mine.filter((one) => all.includes(one)), ...all])]
}
