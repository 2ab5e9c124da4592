/** Reads records that may contain anything, such as a page's query, a chat message or stored data. */
import { webAddress } from '@/platform/links'
import { formatImage } from './image'

export type UntrustedRecord = Record<string, unknown>

export function fromJson(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value) as unknown
  } catch {
    return undefined
  }
}

/** A list, or its JSON. Anything else is empty. */
export function listFrom(value: unknown): unknown[] {
  const list = fromJson(value)
  return Array.isArray(list) ? list : []
}

export const asRecord = (value: unknown): UntrustedRecord =>
  value && typeof value === 'object' && !Array.isArray(value) ? (value as UntrustedRecord) : {}
export const asList = (value: unknown): UntrustedRecord[] => (Array.isArray(value) ? value.map(asRecord) : [])
/** The entries of a list that pass the check. Anything but a list has none. */
export const entriesOf = <T>(list: unknown, isEntry: (entry: unknown) => entry is T): T[] =>
  Array.isArray(list) ? list.filter(isEntry) : []

export const textOf = (record: UntrustedRecord, name: string): string => {
  const value = record[name]
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}
/** The address of a picture or a video. Empty when its scheme is not allowed. */
export const mediaOf = (record: UntrustedRecord, name: string): string => {
  const address = textOf(record, name)
  return address && webAddress(address) ? formatImage(address) : ''
}
