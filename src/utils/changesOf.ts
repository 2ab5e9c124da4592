import { isEmpty } from './isEmpty'

/** A value for comparison. A form turns numbers into texts, and missing values into empty texts or lists: neither is a
 *  change. */
const said = (value: unknown) =>
  isEmpty(value)
    ? ''
    : JSON.stringify(value, (_name, member: unknown) => (typeof member === 'number' ? String(member) : member))

/** The fields of a form whose values differ from `before`. Only these are sent, so that changes that others have made
 *  in the meantime stay. */
export function changesOf<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  if (!before) return { ...now }
  const old = new Map(Object.entries(before))
  const changed = Object.entries(now).filter(([name, value]) => said(value) !== said(old.get(name)))
  return Object.fromEntries(changed) as Partial<T>
}

/** Equals no value of a form. */
const UNKNOWN = { unknown: true }

/** The changes to send. It marks their old values as unknown: if the answer gets lost, the server may have stored them
 *  or not, so a field that was sent once is sent every time from then on. */
export function changesToSend<T extends object>(now: T, before: Partial<T> | undefined): Partial<T> {
  const changes = changesOf(now, before)
  if (before) for (const name of Object.keys(changes)) Object.assign(before, { [name]: UNKNOWN })
  return changes
}

/** Three-way merge of a list: the `stored` one with what the user has added, removed or moved in the form since it was
 *  `loaded`. Changes by others stay. */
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
  /** The server's current record. */
  stored?: Partial<T>
  /** The record with which the form was filled. Without it every field counts as changed. */
  loaded?: Partial<T>
  form: T
}

/** Three-way merge, for operations that take a whole record: the `stored` one with the form's changes. Lists named in
 *  `shared` are edited by several people and merged entry by entry. */
export function merged<T extends object>({ stored, loaded, form }: Versions<T>, shared: readonly string[] = []): T {
  const [now, before] = [stored ?? {}, loaded ?? {}] as Values[]
  const changes = Object.entries(changesOf(form, loaded)).map(([name, value]) => [
    name,
    shared.includes(name) ? listToSend(listOf(value), listOf(before![name]), listOf(now![name])) : value,
  ])
  return { ...form, ...stored, ...Object.fromEntries(changes) }
}

/** The lists among `names` that the form has changed, as they were when it was `loaded`. `joinedLists` needs them for
 *  its merge. */
export const changedLists = (names: readonly string[], form: Values, loaded: Values): Values =>
  Object.fromEntries(
    Object.keys(changesOf(form, loaded)).flatMap((name) =>
      names.includes(name) ? [[name, listOf(loaded[name])]] : [],
    ),
  )
/** The changed lists, merged into what is `stored` now. */
export const joinedLists = (form: Values, loaded: Values, stored: Values): Values =>
  Object.fromEntries(
    Object.entries(loaded).map(([name, list]) => [
      name,
      listToSend(listOf(form[name]), listOf(list), listOf(stored[name])),
    ]),
  )
