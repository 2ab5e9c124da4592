import type { Bag } from '../src/api/endpoint'
import { numberOf } from '../src/utils/written'
import { list, record, text, type Fields, type Shape } from './fields'

export interface Reading<Name extends string = string> {
  /** Query, body and path members in one record; a path member holds over the others. Unchecked: never store it. */
  arg: Bag
  /** A list arrives joined by commas. */
  text(name: Name, otherwise?: string): string
  number(name: Name, otherwise?: number): number
  /** The members of the shape that were sent, each of its type. */
  fields<S extends Shape>(shape: S): Fields<S>
  page: number
  /** The rows of a page. */
  limit: number
  /** The same for a list that has its own size unless the caller names one. */
  limitOr(otherwise: number): number
}

export function reading(arg: Bag): Reading {
  const textOf = (name: string, otherwise = '') => {
    const value = arg[name] ?? otherwise
    return Array.isArray(value) ? list(text)(value).join() : text(value)
  }
  const number = (name: string, otherwise = 0) => {
    const value = numberOf(arg[name])
    return Number.isNaN(value) ? otherwise : value
  }
  const limitOr = (otherwise: number) => Math.min(10_000, Math.max(1, Math.floor(number('limit', otherwise))))
  return {
    arg,
    text: textOf,
    number,
    fields: (shape) => record(shape)(arg),
    page: Math.max(1, Math.floor(number('page', 1))),
    limit: limitOr(number('pageSize', 10)),
    limitOr,
  }
}
