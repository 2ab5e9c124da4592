import { isEmpty } from './isEmpty'

/** Two values count as equal if this returns the same text for both. Forms turn numbers into texts, and missing fields
 *  into empty texts or lists, although the user has changed nothing. */
const comparable = (value: unknown) =>
  isEmpty(value)
    ? ''
    : JSON.stringify(value, (_name, member: unknown) => (typeof member === 'number' ? String(member) : member))

export function changesOf<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  if (!before) return { ...now }
  const old = new Map(Object.entries(before))
  const changed = Object.entries(now).filter(([name, value]) => comparable(value) !== comparable(old.get(name)))
  return Object.fromEntries(changed) as Partial<T>
}

/** Three-way merge of lists: returns the `stored` list with the user's changes. The user has made the `form` list from
 *  the `loaded` list by adding, removing and moving entries. */
export function mergedList<T>(form: readonly T[], loaded: readonly T[], stored: readonly T[]): T[] {
  const has = (list: readonly T[], one: T) => list.some((other) => comparable(other) === comparable(one))
  const added = form.filter((one) => !has(loaded, one))
  const all = [
    ...stored.filter((one) => has(form, one) || !has(loaded, one)),
    ...added.filter((one) => !has(stored, one)),
  ]
  const unmoved = [...loaded.filter((one) => has(form, one)), ...added]
  if (comparable(form) === comparable(unmoved)) return all
  return [...form.filter((one) => has(all, one)), ...all.filter((one) => !has(form, one))]
}

type Values = Record<string, unknown>
const listOf = (value: unknown) => [value ?? []].flat()

interface Versions<T> {
  /** The server's current record. */
  stored?: Partial<T> | null
  /** The record with which the form was filled. Without it every field counts as changed. */
  loaded?: Partial<T>
  form: Partial<T>
}

/** Three-way merge, for operations that take a whole record: returns the `stored` record with the form's changes. The
 *  lists named in `shared` are merged entry by entry, since several people edit them. */
export function merged<T extends object>({ stored, loaded, form }: Versions<T>, shared: readonly string[] = []): T {
  const [now, before] = [stored ?? {}, loaded ?? {}] as Values[]
  const changes = Object.entries(changesOf(form, loaded)).map(([name, value]) => [
    name,
    shared.includes(name) ? mergedList(listOf(value), listOf(before![name]), listOf(now![name])) : value,
  ])
  return { ...form, ...stored, ...Object.fromEntries(changes) } as T
}

/** Returns the changed fields: `form` has their new values, `loaded` the old ones. Pass both to `merged` to apply the
 *  changes to the server's current record. */
export const editsOf = <T extends object>(form: T, loaded: T): Record<'form' | 'loaded', Partial<T>> => ({
  form: changesOf(form, loaded),
  loaded: changesOf(loaded, form),
})
