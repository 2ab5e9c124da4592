/** Checks and converts what a caller has sent, before it is stored. Invalid values are refused. */
import type { Bag } from '../src/api/endpoint'
import { LONGEST_NICKNAME } from '../src/model/user'
import { lengthOf, numberOf } from '../src/utils/written'
import { isRecord, withOwnUploads } from './json'
import { refuse } from './refusal'

export type Field<T> = (value: unknown) => T
export type Shape = Record<string, Field<unknown>>
export type Fields<S extends Shape> = { [Name in keyof S]?: ReturnType<S[Name]> }

export const MALFORMED = '填写的内容格式不正确'
const TOO_LONG = '填写的内容过长'
const malformed = () => refuse(422, MALFORMED)

/** For an article with its HTML. */
export const longText: Field<string> = (value) => {
  const read = typeof value === 'object' ? malformed() : String(value)
  return read.length <= 300_000 ? read : refuse(422, TOO_LONG)
}

export const checked =
  <T>(field: Field<T>, holds: (value: T) => boolean, message = MALFORMED): Field<T> =>
  (value) => {
    const read = field(value)
    return holds(read) ? read : refuse(422, message)
  }

export const textUpTo = (length: number, message = TOO_LONG) =>
  checked(longText, (value) => lengthOf(value) <= length, message)

/** Short, since lists of records contain many texts. Fields for longer texts use `textUpTo` or `longText`. */
export const text = textUpTo(1000)

/** Removes control characters from a name: the app's own sentences contain names, and control characters could break or
 *  reverse these sentences. */
export const nameText: Field<string> = (value) => text(value).replace(/[\p{Cc}\p{Bidi_Control}]/gu, '')

const shapeOf = (name = '') =>
  name
    .normalize('NFKC')
    .replace(/[\p{Default_Ignorable_Code_Point}\s]/gu, '')
    .toLowerCase()
/** Ignores case, full-width forms, spaces and invisible characters. */
export const looksAlike = (one?: string, other?: string): boolean => shapeOf(one) === shapeOf(other)

/** Undefined for an emptied input field. */
export const number: Field<number | undefined> = (value) => {
  if (text(value).trim() === '') return undefined
  const read = numberOf(value)
  return Number.isNaN(read) ? malformed() : read
}

export const textOrNumber: Field<string | number> = (value) => (typeof value === 'number' ? value : text(value))

/** For lists that may also be sent as one joined text, such as pictures. */
export const textOrTexts: Field<string | string[]> = (value) => (Array.isArray(value) ? list(text)(value) : text(value))

/** One of the given values. "1" is accepted for 1. */
export const oneOf =
  <const T extends string | number>(...choices: T[]): Field<T> =>
  (value) =>
    choices.find((choice) => String(choice) === text(value)) ?? malformed()

export const nicknameText = checked(
  nameText,
  (value) => !!value.trim() && lengthOf(value) <= LONGEST_NICKNAME,
  `昵称应为1到${LONGEST_NICKNAME}个字`,
)

export const list =
  <T>(entry: Field<T>): Field<T[]> =>
  (value) =>
    value === '' ? [] : Array.isArray(value) ? value.filter((one) => one !== null).map(entry) : malformed()

/** Fields that the shape doesn't name are ignored. */
export const record =
  <S extends Shape>(shape: S): Field<Fields<S>> =>
  (value) => {
    const sent: Bag = isRecord(value) ? value : malformed()
    const given = Object.entries(shape).filter(([name]) => sent[name] !== undefined && sent[name] !== null)
    return withOwnUploads(Object.fromEntries(given.map(([name, field]) => [name, field(sent[name])]))) as Fields<S>
  }

/** Gives several fields of a shape the same type. */
export const each = <T, const Name extends string>(field: Field<T>, ...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, field])) as Record<Name, Field<T>>
