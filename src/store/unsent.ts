/**
 * What a user has written in a chat and the server has not taken yet. It outlasts a reload and an expired session,
 * for that user alone, and goes at a logout.
 */
import type { ImMessage } from '@/platform/im/records'
import { storage } from '@/platform/storage'
import { openedForUser } from './session'

const keyOf = (name: string) => `unsent:${openedForUser()}:${name}`

/** Rows in the order in which they were put. Each has a key of its own: two windows that change one list at the same
 *  time lose each other's rows. */
export function unsentList<T>(name: string, idOf: (row: T) => string) {
  const keyOfRow = (id: string) => keyOf(`${name}:${id}`)
  /** What an earlier version of the app has stored in another form is dropped. */
  function read(key: string) {
    const kept = storage.get<Partial<{ at: number; row: T }> | null>(key) || {}
    if (kept.at && kept.row && keyOfRow(idOf(kept.row)) === key) return { at: kept.at, row: kept.row }
    storage.remove(key)
    return undefined
  }
  let latest = 0
  return {
    all(): T[] {
      const start = keyOfRow('')
      return storage
        .keys()
        .flatMap((key) => (key.startsWith(start) && read(key)) || [])
        .toSorted((a, b) => a.at - b.at)
        .map(({ row }) => row)
    },
    get: (id: string): T | undefined => read(keyOfRow(id))?.row,
    put(row: T): void {
      latest = Math.max(latest + 1, Date.now())
      storage.set(keyOfRow(idOf(row)), { at: latest, row })
    },
    remove: (id: string): void => storage.remove(keyOfRow(id)),
  }
}

export const unsentOnCloud = unsentList<ImMessage>('cloud', ({ messageId }) => messageId)

const DRAFT = 'draft '
/** The text in a conversation's input. */
export const draftOf = (conversation: string): string => storage.get<string>(keyOf(DRAFT + conversation))
export const keepDraft = (conversation: string, text: string): void =>
  storage.set(keyOf(DRAFT + conversation), text || undefined)

/** Something was sent off and is stuck: a logout gives it up. */
export const hasUnsent = (): boolean =>
  storage.keys().some((key) => key.startsWith(keyOf('')) && !key.startsWith(keyOf(DRAFT)))
