/** Records that come in a page's query: from another page as they are, from an address as JSON. Anyone can write one. */
import { webAddress } from '@/platform/links'
import { formatImage } from './image'

export type Handed = Record<string, unknown>

export function handedOver(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value) as unknown
  } catch {
    return undefined
  }
}

export const asRecord = (value: unknown): Handed =>
  value && typeof value === 'object' && !Array.isArray(value) ? (value as Handed) : {}
export const asList = (value: unknown): Handed[] => (Array.isArray(value) ? value.map(asRecord) : [])

export const textOf = (record: Handed, name: string): string => {
  const value = record[name]
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}
/** A picture or a video that may be loaded; empty when it may not. */
export const mediaOf = (record: Handed, name: string): string => {
  const address = textOf(record, name)
  return address && webAddress(address) ? formatImage(address) : ''
}
