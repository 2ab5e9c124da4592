import type { Bag } from '../src/api/endpoint'

/** The value of a JSON text; nothing for any other text. */
export function parsed(text: unknown): unknown {
  try {
    return JSON.parse(String(text))
  } catch {
    return undefined
  }
}

/** The value itself if it is a list, else an empty one. */
export const listOf = <T = unknown>(value: unknown): T[] => (Array.isArray(value) ? value : [])

/** The value itself if it is a record, else an empty one. */
export const recordOf = (value: unknown): Bag =>
  value && typeof value === 'object' && !Array.isArray(value) ? (value as Bag) : {}
