/**
 * What a user has written in a chat and the server has not taken yet. It outlasts a reload and an expired session,
 * for that user alone, and goes at a logout.
 */
import type { ImMessage } from '@/platform/im/records'
import { storage } from '@/platform/storage'
import { openedForUser } from './session'

const keyOf = (name: string) => `unsent:${openedForUser()}:${name}`

/** Rows in the order in which they were put. Each change reads storage anew, for another window may write too. */
export function unsentList<T>(name: string, idOf: (row: T) => string) {
  const all = (): T[] => storage.get<T[]>(keyOf(name)) || []
  const write = (rows: T[]) => storage.set(keyOf(name), rows.length ? rows : undefined)
  const without = (id: string) => all().filter((row) => idOf(row) !== id)
  return {
    all,
    put: (row: T) => write([...without(idOf(row)), row]),
    remove: (id: string) => write(without(id)),
  }
}

export const unsentOnCloud = unsentList<ImMessage>('cloud', ({ messageId }) => messageId)

/** The text in a conversation's input. */
export const draftOf = (conversation: string): string => storage.get<string>(keyOf(`draft ${conversation}`))
export const keepDraft = (conversation: string, text: string): void =>
  storage.set(keyOf(`draft ${conversation}`), text || undefined)

/** A logout gives it up. */
export const hasUnsent = (): boolean => storage.keys().some((key) => key.startsWith(keyOf('')))
