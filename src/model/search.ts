import type { Flag } from './answer'
import type { CircleWork } from './creator'
import type { NewsItem, Topic } from './news'
import type { SalesRow } from './room'
import type { Agency, Person } from './user'

export const searchKind = {
  all: 0,
  video: 1,
  article: 2,
  micro: 3,
  post: 4,
  topic: 5,
  discussion: 6,
  home: 7,
  user: 8,
  picture: 9,
  file: 10,
  agency: 11,
} as const
/** The code of a kind in search requests. */
export type SearchType = `${(typeof searchKind)[keyof typeof searchKind]}`

export type FoundPerson = Person & { fans_sum?: number; is_follow?: Flag }
export type FoundAgency = Pick<Agency, 'uuid' | 'avatar' | 'PPMC'>

export type SearchRecord = NewsItem | CircleWork | Topic | SalesRow | FoundPerson | FoundAgency

/** A found record with its kind. A topic may also come without one. */
export type SearchResult = { type: number; info: SearchRecord } | Topic

export const searchCard = (result: SearchResult) =>
  'info' in result ? { type: result.type, item: result.info } : { type: searchKind.topic, item: result }

/** Videos and pictures may come without `uuid` and `id`. */
export function resultKey(result: SearchResult): string {
  const { type, item } = searchCard(result)
  return `${type} ${('uuid' in item && item.uuid) || ('id' in item && item.id) || JSON.stringify(item)}`
}
