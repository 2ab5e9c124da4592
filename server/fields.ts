/** What a caller sent, turned into values that may be stored. Whatever can't be turned is refused. */
import type { Bag } from '../src/api/endpoint'
import { lengthOf, numberOf } from '../src/utils/written'
import { isRecord } from './json'
import { refuse } from './refusal'

export type Field<T> = (value: unknown) => T
export type Shape = Record<string, Field<unknown>>
export type Fields<S extends Shape> = { [Name in keyof S]?: ReturnType<S[Name]> }

export const MALFORMED = '填写的内容格式不正确'
const TOO_LONG = '填写的内容过长'
const malformed = () => refuse(422, MALFORMED)

/** An article with all its markup. */
const LONGEST = 300_000

export const text: Field<string> = (value) => {
  const read = typeof value === 'object' ? malformed() : String(value)
  return read.length <= LONGEST ? read : refuse(422, TOO_LONG)
}

/** A title, an option, a comment, the name of a stored file: lists hold many of them. */
export const shortText: Field<string> = (value) => {
  const read = text(value)
  return read.length <= 1000 ? read : refuse(422, TOO_LONG)
}

/** A name stands inside the app's own sentences, which no sign in it may turn round or break. */
export const nameText: Field<string> = (value) => shortText(value).replace(/[\p{Cc}\p{Bidi_Control}]/gu, '')

const shapeOf = (name = '') =>
  name
    .normalize('NFKC')
    .replace(/[\p{Default_Ignorable_Code_Point}\s]/gu, '')
    .toLowerCase()
/** Nobody sees a difference: a blank or an invisible sign would make a second one of a name that is taken. */
export const looksAlike = (one?: string, other?: string): boolean => shapeOf(one) === shapeOf(other)

/** An emptied input has no number. */
export const number: Field<number | undefined> = (value) => {
  if (text(value).trim() === '') return undefined
  const read = numberOf(value)
  return Number.isNaN(read) ? malformed() : read
}

/** For members that the app sends as text or as a number, and wants back as they were. */
export const textOrNumber: Field<string | number> = (value) => (typeof value === 'number' ? value : text(value))

/** Pictures and tags come joined or as a list. */
export const textOrTexts: Field<string | string[]> = (value) => (Array.isArray(value) ? list(text)(value) : text(value))

/** "1" is taken for 1. */
export const oneOf =
  <const T extends string | number>(...choices: T[]): Field<T> =>
  (value) =>
    choices.find((choice) => String(choice) === text(value)) ?? malformed()

export const checked =
  <T>(field: Field<T>, holds: (value: T) => boolean, message = MALFORMED): Field<T> =>
  (value) => {
    const read = field(value)
    return holds(read) ? read : refuse(422, message)
  }

/** What a user calls himself, wherever he enters it. */
export const nicknameText = checked(nameText, (value) => !!value.trim() && lengthOf(value) <= 16, '昵称应为1到16个字')

export const textUpTo = (length: number, message: string) =>
  checked(text, (value) => lengthOf(value) <= length, message)

/** A form's untouched list arrives as an empty text. */
export const list =
  <T>(entry: Field<T>): Field<T[]> =>
  (value) =>
    value === '' ? [] : Array.isArray(value) ? value.filter((one) => one !== null).map(entry) : malformed()

/** Takes the members that the shape names and that were sent; all others are left out. */
export const record =
  <S extends Shape>(shape: S): Field<Fields<S>> =>
  (value) => {
    const sent: Bag = isRecord(value) ? value : malformed()
    const given = Object.entries(shape).filter(([name]) => sent[name] !== undefined && sent[name] !== null)
    return Object.fromEntries(given.map(([name, field]) => [name, field(sent[name])])) as Fields<S>
  }

/** Several members of one kind, to be spread into a shape. */
export const each = <T, const Name extends string>(field: Field<T>, ...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, field])) as Record<Name, Field<T>>
