/** The fields whose values differ from those before. A form sends these alone: somebody else may have changed the others
 *  since it was opened. */
export function changesOf<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  const old = new Map(Object.entries(before ?? {}))
  const changed = Object.entries(now).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(old.get(name)))
  return Object.fromEntries(changed) as Partial<T>
}
