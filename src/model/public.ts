import type { Flag, Id } from './answer'
import type { CircleWork } from './creator'
import type { NewsItem, Topic } from './news'
import type { SalesRow } from './room'
import type { Agency, Person } from './user'

/** A province, city or district; the last level has no children. */
export interface Region {
  /** The administrative code. */
  id: Id
  title: string
  short_title?: string
  children?: Region[]
  /** Whether listings of the city carry a listing code. */
  property_number?: Flag
}

export interface Constant {
  title: string
  value: string
}

export interface Version {
  id: Id
  version_no: string
  updated_at: string
  /** Release notes as rich text. */
  detailed: string
}

export interface Agreement {
  /** Rich text. */
  content: string
}

/** 0 all, 1 videos, 2 articles, 3 micro-posts, 4 circle posts, 5 topics, 6 discussions, 7 listings, 8 users, 9 pictures, 10 files, 11 agencies. */
export type SearchType = '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | '10' | '11'

export type FoundPerson = Person & { fans_sum?: number; is_follow?: Flag }
export type FoundAgency = Pick<Agency, 'uuid' | 'avatar' | 'PPMC'>

export type SearchRecord = NewsItem | CircleWork | Topic | SalesRow | FoundPerson | FoundAgency

/** A record with its kind, or a topic alone. */
export type SearchResult = { type: number; info: SearchRecord } | Topic

/** What the card of a result needs. */
export const toResult = (result: SearchResult) =>
  'info' in result ? { type: result.type, item: result.info } : { type: 5, item: result }

export function resultKey(result: SearchResult): string {
  const { type, item } = toResult(result)
  return `${type} ${('uuid' in item && item.uuid) || ('id' in item && item.id)}`
}

/** A district as the map service names it, with the next level below. */
export interface MapDistrict {
  name: string
  districts: MapDistrict[]
}

export interface MapAnswer {
  /** "1" when the query succeeded. */
  status: string
}
