/** The messages on their way to the cloud. */
import { videoCover } from '../pickers'
import { filesIn, targetOf, type ImDraft, type ImMessage, type ImTarget } from './records'

interface OutboxOptions {
  /** Stores a local file and answers with its key. */
  upload(path: string): Promise<string>
  send(message: ImTarget & ImDraft, isWanted: () => boolean): Promise<ImMessage>
  /** `isWanted`: it was not deleted meanwhile. */
  sent(record: ImMessage, came: ImMessage, isWanted: boolean): void
  failed(record: ImMessage, failure: unknown): void
}

export function createOutbox({ upload, send, sent, failed }: OutboxOptions) {
  let waiting: ImMessage[] = []
  /** By conversation: its files are stored one after the other, in their order. No text waits for them, since a film may
   *  take minutes, and nothing waits for the answer to the last message. */
  const stored = new Map<string, Promise<unknown>>()

  /** Stores the files of a message, and answers what is sent. */
  async function prepare({ messageId, type, payload, notification }: ImMessage, isWanted: () => boolean) {
    if (payload.video) {
      const cover = await videoCover(payload.video.url).catch(() => undefined)
      if (cover) payload.thumbnail = { url: cover.path }
    }
    const draft = JSON.parse(JSON.stringify({ messageId, type, payload, notification })) as ImDraft
    for (const file of filesIn(draft)) if (isWanted()) file.url = await upload(file.url!)
    return draft
  }

  return {
    /** `restored` settles once the message has its file back. */
    add(record: ImMessage, restored?: Promise<void>): void {
      waiting.push(record)
      // It may be deleted meanwhile, or its writer may leave.
      const isWanted = () => waiting.includes(record)
      const target = targetOf(record, record.senderId)
      const hasFile = filesIn(record).length > 0
      const ready = Promise.resolve(hasFile && stored.get(target.id))
        .then(() => restored)
        .then(() => prepare(record, isWanted))
      if (hasFile)
        stored.set(
          target.id,
          ready.catch(() => {}),
        )
      ready
        .then((draft) => send({ ...target, ...draft }, isWanted))
        .then((came) => sent(record, came, isWanted()))
        .catch((failure) => failed(record, failure))
        .finally(() => (waiting = waiting.filter((one) => one !== record)))
    },
    /** When the next user comes, nothing of the last one's goes out. */
    clear: () => void (waiting = []),
    drop: (ids: string[]) => void (waiting = waiting.filter(({ messageId }) => !ids.includes(messageId))),
  }
}
