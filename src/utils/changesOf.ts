import { isEmpty } from './isEmpty'

/** Fields give a stored number back as text, and what is missing as an empty text or list: that alone is no change. */
const said = (value: unknown) =>
  isEmpty(value)
    ? ''
    : JSON.stringify(value, (_name, member: unknown) => (typeof member === 'number' ? String(member) : member))

/** The fields whose values differ from those before. A form sends these alone: somebody else may have changed the others
 *  since it was opened. */
export function changesOf<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  if (!before) return { ...now }
  const old = new Map(Object.entries(before))
  const changed = Object.entries(now).filter(([name, value]) => said(value) !== said(old.get(name)))
  return Object.fromEntries(changed) as Partial<T>
}

/** No value that a form holds is the same. */
const UNKNOWN = { unknown: true }

/** The same for sending them. An answer may be lost, and nobody knows then what is stored: a field that was sent once
 *  counts as changed from then on, or putting it back would change nothing. */
export function changesToSend<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  const changes = changesOf(now, before)
  if (before) for (const name of Object.keys(changes)) Object.assign(before, { [name]: UNKNOWN })
  return changes
}

/** The `stored` list with what a form has made of the one that it was `loaded` with: others may have changed it since.
 *  What was taken out, added or moved here counts; all else stays as it is by now. */
export function listToSend<T>(form: readonly T[], loaded: readonly T[], stored: readonly T[]): T[] {
  const has = (list: readonly T[], one: T) => list.some((other) => said(other) === said(one))
  const added = form.filter((one) => !has(loaded, one))
  const all = [
    ...stored.filter((one) => has(form, one) || !has(loaded, one)),
    ...added.filter((one) => !has(stored, one)),
  ]
  const unmoved = [...loaded.filter((one) => has(form, one)), ...added]
  if (said(form) === said(unmoved)) return all
  return [...form.filter((one) => has(all, one)), ...all.filter((one) => !has(form, one))]
}

type Values = Record<string, unknown>
const listOf = (value: unknown) => [value ?? []].flat()

interface Versions<T> {
  /** As the server has it by now. */
  stored?: Partial<T>
  /** As the form was filled. Without it all that the form holds is taken for changed. */
  loaded?: Partial<T>
  form: T
}

/** Three-way merge. The server takes whole records, which others may have changed since the form was filled: this is the
 *  `stored` record with the form's changes. Several people add to the lists named `shared`, so those are merged too. */
export function merged<T extends object>({ stored, loaded, form }: Versions<T>, shared: readonly string[] = []): T {
  const [now, before] = [stored ?? {}, loaded ?? {}] as Values[]
  const changes = Object.entries(changesOf(form, loaded)).map(([name, value]) => [
    name,
    shared.includes(name) ? listToSend(listOf(value), listOf(before![name]), listOf(now![name])) : value,
  ])
  return { ...form, ...stored, ...Object.fromEntries(changes) }
}

/** Of the lists with these `names` that a form has changed, what they were when it was `loaded`: colleagues add to them,
 *  and take from them, at the same time. */
export const changedLists = (names: readonly string[], form: Values, loaded: Values): Values =>
  Object.fromEntries(
    Object.keys(changesOf(form, loaded)).flatMap((name) =>
      names.includes(name) ? [[name, listOf(loaded[name])]] : [],
    ),
  )
/** The same changes, made to the lists as they are `stored` by now. */
export const joinedLists = (form: Values, loaded: Values, stored: Values): Values =>
  Object.fromEntries(
    Object.entries(loaded).map(([name, list]) => [
      name,
      listToSend(listOf(form[name]), listOf(list), listOf(stored[name])),
    ]),
  )
