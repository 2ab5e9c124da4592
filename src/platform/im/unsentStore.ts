/** Stores unsent messages and their files, so that they survive a reload. */
import { PlatformError } from '../failure'
import { SESSION_OVER } from './connection'
import { filesIn, type ImMessage } from './records'

export interface UnsentStorage {
  kept: {
    all(): ImMessage[]
    get(messageId: string): ImMessage | undefined
    put(record: ImMessage): void
    remove(messageId: string): void
  }
  keptFiles: {
    put(messageId: string, path: string): Promise<void>
    restore(messageId: string): Promise<string | undefined>
    remove(messageId: string): Promise<void>
  }
}

const LEAVING_TIME = 3000

export const createUnsentStore = ({ kept, keptFiles }: UnsentStorage) => ({
  all: kept.all,
  keep(record: ImMessage): void {
    kept.put(record)
    const [file] = filesIn(record)
    // If the storage has no room for the file, the message is sent all the same.
    if (file) keptFiles.put(record.messageId, file.url!).catch(() => {})
  },
  keepRecall: (record: ImMessage): void => kept.put({ ...record, recalled: true }),
  release(record: ImMessage): void {
    kept.remove(record.messageId)
    if (filesIn(record).length) keptFiles.remove(record.messageId).catch(() => {})
  },
  /** Call this after a reload, which makes local paths invalid. It gives the message a new path to its stored file. */
  async restoreFile(record: ImMessage): Promise<void> {
    delete record.payload.thumbnail
    const [file] = filesIn(record)
    // If the file is gone, the old path stays and its upload fails.
    if (file) file.url = (await keptFiles.restore(record.messageId).catch(() => undefined)) ?? file.url
  },
  /** Marks the stored message as failed, so that the app doesn't send it again after a reload. A refusal is marked at
   *  once, any other failure after `LEAVING_TIME`. If a reload has caused the failure by aborting the request, the page
   *  is gone by then, and the app sends the message again. */
  keepFailure(record: ImMessage, failure: unknown): void {
    const isKept = () => kept.get(record.messageId)?.recalled === false
    const isRefusal = failure instanceof PlatformError && failure.code >= 400 && failure.code !== SESSION_OVER
    setTimeout(() => record.status === 'fail' && isKept() && kept.put(record), isRefusal ? 0 : LEAVING_TIME)
  },
})
