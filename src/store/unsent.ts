/** Unsent chat messages, and texts in the chats' input fields. They survive a reload and an expired session, for the
 *  same user only. A logout deletes them. */
import type { ImMessage } from '@/platform/im/records'
import { storage } from '@/platform/storage'
import { tabUserId } from './session'

const keyOf = (name: string, user = tabUserId()) => `unsent:${user}:${name}`

/** Stores each row under a key of its own. With one key for the list, two tabs would overwrite each other's rows. */
export function unsentList<T>(name: string, idOf: (row: T) => string) {
  const keyOfRow = (id: string) => keyOf(`${name}:${id}`)
  /** Reads a row. If another version of the app has stored it in another form, the row is removed. */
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
export const draftOf = (conversation: string): string => storage.get<string>(keyOf(DRAFT + conversation))
export const keepDraft = (conversation: string, text: string): void =>
  storage.set(keyOf(DRAFT + conversation), text || undefined)

export const hasUnsent = (user?: string): boolean =>
  storage.keys().some((key) => key.startsWith(keyOf('', user)) && !key.startsWith(keyOf(DRAFT, user)))
