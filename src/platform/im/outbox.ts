/** Uploads the files of unsent messages, and sends the messages to the cloud. */
import { videoCover } from '../pickers'
import { filesIn, targetOf, type ImDraft, type ImMessage, type ImTarget } from './records'

interface OutboxOptions {
  upload(path: string): Promise<string>
  send(message: ImTarget & ImDraft, isWanted: () => boolean): Promise<ImMessage>
  /** Called when the cloud has received the message. `isWanted` is false if the message was deleted meanwhile. */
  sent(record: ImMessage, came: ImMessage, isWanted: boolean): void
  failed(record: ImMessage, failure: unknown): void
}

export function createOutbox({ upload, send, sent, failed }: OutboxOptions) {
  let waiting: ImMessage[] = []
  /** The latest upload of each conversation, by the conversation's id. The next file waits for it, so that files arrive
   *  in the order in which they were sent. */
  const stored = new Map<string, Promise<unknown>>()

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
    /** The file is uploaded once `restored` has resolved. */
    add(record: ImMessage, restored?: Promise<void>): void {
      waiting.push(record)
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
    /** Call this when the user's login ends: the messages must not be sent in the next user's name. */
    clear: () => void (waiting = []),
    drop: (ids: string[]) => void (waiting = waiting.filter(({ messageId }) => !ids.includes(messageId))),
  }
}
