/** The messages in memory: one reactive record each, changed in place. */
import { reactive } from 'vue'
import { filesIn, type ImMessage } from './records'

export function createMessageRecords(ownId: () => string, addressOf: (key: string) => string) {
  const records = new Map<string, ImMessage>()

  function add(record: ImMessage): ImMessage {
    const held = reactive(record)
    records.set(record.messageId, held)
    return held
  }

  return {
    add,
    take(came: ImMessage): ImMessage {
      for (const file of filesIn(came)) file.url = addressOf(file.url ?? '')
      const held = records.get(came.messageId)
      // The user's own message keeps its payload: it may contain the local file, which needs no download.
      return held ? Object.assign(held, came, held.senderId === ownId() && { payload: held.payload }) : add(came)
    },
    get: (messageId: string) => records.get(messageId),
    has: (messageId: string) => records.has(messageId),
    unsent: () => [...records.values()].filter(({ status }) => status !== 'success'),
    remove: (ids: string[]) => ids.forEach((id) => records.delete(id)),
    clear: () => records.clear(),
  }
}
