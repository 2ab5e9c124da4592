/** Fields give a stored number back as text: that alone is no change. */
const said = (value: unknown) =>
  JSON.stringify(value, (_name, member: unknown) => (typeof member === 'number' ? String(member) : member))

/** The fields whose values differ from those before. A form sends these alone: somebody else may have changed the others
 *  since it was opened. */
export function changesOf<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  const old = new Map(Object.entries(before ?? {}))
  const changed = Object.entries(now).filter(([name, value]) => said(value) !== said(old.get(name)))
  return Object.fromEntries(changed) as Partial<T>
}
