/** Removes the files that a user has uploaded, when the account ends. */
import { listingStatus } from '../../src/model/room'
import { copies } from '../anonymousUploads'
import { removeFile, storedFiles } from '../files'
import { openings } from '../videoOpenings'
import { agencies, members, policies } from './agencies'
import { chats } from './chats'
import { posts, remarks } from './circlePosts'
import { clubs, memberships } from './circles'
import { comments } from './comments'
import { clients, deals, viewings } from './customers'
import { downloads } from './downloads'
import { groups } from './groups'
import { messagesById } from './imCloud'
import { messages } from './messages'
import { items, tags } from './news'
import { people } from './people'
import { estateComments, estates } from './projects'
import { drafts, submissions } from './roomRecords'
import { rows } from './rooms'

/** The names of all files in these records. Names are random, so each stands for one file. */
function namesIn(records: unknown[]): Set<string> {
  const seen = new Set<unknown>()
  const text = JSON.stringify(records, (_, value: unknown) => {
    if (typeof value !== 'object' || !value) return value
    if (seen.has(value)) return undefined
    seen.add(value)
    return value instanceof Map ? [...value.values()] : value
  })
  return new Set(text.match(/[\w-]+\.\w+/g))
}

/** Files that a remaining record shows stay, such as the photos of an agency's listing. Call this after the user's own
 *  records have been removed. */
export function removeOwnFiles({ id }: { id: number }): void {
  const shown = namesIn([
    [agencies, members, policies, clients, deals, viewings, estates, estateComments, submissions],
    [items, tags, comments, posts, remarks, clubs, memberships, people, groups, chats, messagesById],
    rows.filter(({ status }) => status !== listingStatus.deleted),
    [...drafts, ...downloads].filter(({ by }) => by !== id),
    messages.filter(({ to }) => to !== id),
  ])
  function remove(key?: string): void {
    if (!key || shown.has(key.split('/').at(-1)!)) return
    removeFile(key)
    remove(openings.get(key))
  }
  for (const key of storedFiles.keys())
    if (key.startsWith(`${id}/`) && !key.endsWith('/still')) [key, copies.get(key)].forEach((one) => remove(one))
}
