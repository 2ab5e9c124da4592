/** Messages outlast a reload, with their files, until the cloud has them. */
import { PlatformError } from '../failure'
import { SESSION_OVER } from './line'
import { filesIn, type ImMessage } from './records'

export interface Shelves {
  kept: {
    all(): ImMessage[]
    get(messageId: string): ImMessage | undefined
    put(record: ImMessage): void
    remove(messageId: string): void
  }
  /** The same for their local files. */
  keptFiles: {
    put(messageId: string, path: string): Promise<void>
    restore(messageId: string): Promise<string | undefined>
    remove(messageId: string): Promise<void>
  }
}

/** In ms: by then a page that was being left is gone. */
const LEAVING_TIME = 3000

export const createKeeper = ({ kept, keptFiles }: Shelves) => ({
  all: kept.all,
  keep(record: ImMessage): void {
    kept.put(record)
    const [file] = filesIn(record)
    // Without room for its file the message still leaves; only after a reload would it fail.
    if (file) keptFiles.put(record.messageId, file.url!).catch(() => {})
  },
  keepRecall: (record: ImMessage): void => kept.put({ ...record, recalled: true }),
  release(record: ImMessage): void {
    kept.remove(record.messageId)
    if (filesIn(record).length) keptFiles.remove(record.messageId).catch(() => {})
  },
  /** The paths in a kept message have ended with the page that made them. */
  async restoreFile(record: ImMessage): Promise<void> {
    delete record.payload.thumbnail
    const [file] = filesIn(record)
    // If the file is gone, the old path stays and fails at its upload.
    if (file) file.url = (await keptFiles.restore(record.messageId).catch(() => undefined)) ?? file.url
  },
  /** A failure that comes from a reload isn't kept: the next visit sends the message again. What the cloud itself has
   *  refused waits for another tap. */
  keepFailure(record: ImMessage, failure: unknown): void {
    const isKept = () => kept.get(record.messageId)?.recalled === false
    const isRefusal = failure instanceof PlatformError && failure.code >= 400 && failure.code !== SESSION_OVER
    setTimeout(() => record.status === 'fail' && isKept() && kept.put(record), isRefusal ? 0 : LEAVING_TIME)
  },
})
