import type { Bag } from '../src/api/endpoint'
import { numberOf } from '../src/utils/written'
import { list, longText, record, text, type Field, type Fields, type Shape } from './fields'

export interface CallArguments<Name extends string = string> {
  /** All arguments of the query, the body and the path. They can be of any type: convert them before storing them. */
  arg: Bag
  /** An argument as text of at most 1000 characters. A list is joined by commas. */
  text(name: Name, otherwise?: string): string
  /** For an article and the like. */
  longText(name: Name, otherwise?: string): string
  number(name: Name, otherwise?: number): number
  /** Reads the arguments that `shape` names, and converts each with the function given there. Refuses invalid
   *  values. */
  fields<S extends Shape>(shape: S): Fields<S>
  page: number
  /** The number of rows on a page, by default 10. */
  limit: number
  limitOr(otherwise: number): number
}

export function readArguments(arg: Bag): CallArguments {
  const reader =
    (field: Field<string>) =>
    (name: string, otherwise = '') => {
      const value = arg[name] ?? otherwise
      return field(Array.isArray(value) ? list(field)(value).join() : value)
    }
  const number = (name: string, otherwise = 0) => {
    const value = numberOf(arg[name])
    return Number.isNaN(value) ? otherwise : value
  }
  const limitOr = (otherwise: number) => Math.min(10_000, Math.max(1, Math.floor(number('limit', otherwise))))
  return {
    arg,
    text: reader(text),
    longText: reader(longText),
    number,
    fields: (shape) => record(shape)(arg),
    page: Math.max(1, Math.floor(number('page', 1))),
    limit: limitOr(number('pageSize', 10)),
    limitOr,
  }
}
