/** Reads a page's query. Anybody can write a link, so its values are checked and converted. */
import { usePage } from '@/platform/pages'
import { asList, asRecord, fromJson, listFrom, mediaOf, type UntrustedRecord } from '@/utils/untrustedRecord'

type Convert<T> = (value: unknown) => T
type Members = Record<string, Convert<unknown>>
type Converted<M extends Members> = { [Name in keyof M]: ReturnType<M[Name]> }

/** Empty when missing. */
export const text = (value: unknown): string =>
  ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : ''

/** 0 when missing or no number. */
export function number(value: unknown): number {
  const read = Number(text(value))
  return Number.isFinite(read) ? read : 0
}

export const flag = (value: unknown): boolean => ['1', 'true'].includes(text(value))

/** The address of a picture or a video; empty when its scheme is not allowed. */
export const media = (value: unknown): string => mediaOf({ value }, 'value')

/** A record, or its JSON; an empty one when missing. */
export const record = (value: unknown): UntrustedRecord => asRecord(fromJson(value))

/** A list of records, or its JSON. */
export const recordList = (value: unknown): UntrustedRecord[] => asList(fromJson(value))

/** A list, or its JSON, with every entry converted. */
export const listOf =
  <T>(convert: Convert<T>): Convert<T[]> =>
  (value) =>
    listFrom(value).map((entry) => convert(entry))

/** A record, or its JSON, with these members converted. */
export const shape =
  <M extends Members>(members: M): Convert<Converted<M>> =>
  (value) => {
    const given = record(value)
    const converted = Object.entries(members).map(([name, convert]) => [name, convert(given[name])])
    return Object.fromEntries(converted) as Converted<M>
  }

/** The value if it is one of these, or else the first of these. */
export const oneOf =
  <const T extends string | number>(...choices: [T, ...T[]]): Convert<T> =>
  (value) =>
    choices.find((choice) => String(choice) === text(value)) ?? choices[0]

/** No value when missing or empty. */
export const optional =
  <T>(convert: Convert<T>): Convert<T | undefined> =>
  (value) =>
    value === undefined || value === null || value === '' ? undefined : convert(value)

/** A record passed by another page. Text from a link is refused, since anybody can write a link. */
export const handed =
  <T>(convert: Convert<T> = (value) => value as T): Convert<T | undefined> =>
  (value) =>
    value && typeof value === 'object' ? convert(value) : undefined

export const useQuery = <M extends Members>(members: M): Converted<M> => shape(members)(usePage().query)
