import type { DeepReadonly, Writable } from './types'

/** Freezes a shared table, so that no page can change it for the others. */
export function deepFreeze<T>(table: T): DeepReadonly<T> {
  if (typeof table === 'object' && table !== null && !Object.isFrozen(table)) {
    Object.values(table).forEach(deepFreeze)
    Object.freeze(table)
  }
  return table as DeepReadonly<T>
}

export function copyTable<T>(table: T): Writable<T> {
  if (Array.isArray(table)) return table.map(copyTable) as Writable<T>
  if (typeof table !== 'object' || table === null) return table as Writable<T>
  return Object.fromEntries(Object.entries(table).map(([key, value]) => [key, copyTable(value)])) as Writable<T>
}
