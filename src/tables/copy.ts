import type { DeepReadonly, Writable } from './types'

/** Makes a shared table read-only. A page that sets a flag in it by mistake then gets an error, and the flag can't show
 *  up on other pages. */
export function deepFreeze<T>(table: T): DeepReadonly<T> {
  if (typeof table === 'object' && table !== null && !Object.isFrozen(table)) {
    Object.values(table).forEach(deepFreeze)
    Object.freeze(table)
  }
  return table as DeepReadonly<T>
}

/** A copy of a table that the caller may change. */
export function copyTable<T>(table: T): Writable<T> {
  if (Array.isArray(table)) return table.map(copyTable) as Writable<T>
  if (typeof table !== 'object' || table === null) return table as Writable<T>
  return Object.fromEntries(Object.entries(table).map(([key, value]) => [key, copyTable(value)])) as Writable<T>
}
