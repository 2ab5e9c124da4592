import type { Flag } from './answer'
import type { CircleWork } from './creator'
import type { NewsItem, Topic } from './news'
import type { SalesRow } from './room'
import type { Agency, Person } from './user'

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
