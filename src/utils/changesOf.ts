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

/** The same for sending them. An answer may be lost, and nobody knows then what is stored: a field that was sent once
 *  counts as changed from then on, or putting it back would change nothing. */
export function changesToSend<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  const changes = changesOf(now, before)
  for (const name of Object.keys(changes)) delete before?.[name as keyof T]
  return changes
}
