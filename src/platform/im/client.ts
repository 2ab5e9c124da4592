/** The client of the IM cloud. */
import { getCurrentScope, onScopeDispose } from 'vue'
import { createBus } from '../bus'
import { randomId } from '../system'
import { createMessageRecords } from './messageRecords'
import { createUnsentStore, type UnsentStorage } from './unsentStore'
import { createConnection } from './connection'
import { createOutbox } from './outbox'
import { targetOf } from './records'
import type { ImContent, ImDraft, ImEvent, ImFace, ImMessage, ImPayload, ImTarget } from './records'

export interface ImOptions extends UnsentStorage {
  account(): (ImFace & { id: string; token: string }) | undefined
  /** Stores a local file and returns its key. */
  upload(path: string): Promise<string>
  addressOf(key: string): string
}

interface Events {
  /** A message that was received or that the user has written. The user's own message may still be unsent. */
  message(record: ImMessage): void
  deleted(records: ImMessage[]): void
  conversations(content: ImContent): void
  connected(): void
}

export function createImClient({ account, upload, addressOf, ...storage }: ImOptions) {
  const bus = createBus<Events>()
  const unsentStore = createUnsentStore(storage)
  /** The user that `account` returned last. All tabs share one login. When another tab finds it expired, `account`
   *  returns nothing, but a chat that is open in this tab still needs the sender of new messages. */
  let last: ReturnType<typeof account>
  function signedIn() {
    const now = account()
    last = now ?? last
    return now
  }
  const own = () => signedIn() ?? last
  const connection = createConnection({
    account: signedIn,
    hear,
    connected() {
      resume()
      bus.emit('connected')
    },
  })
  const ownId = () => own()?.id ?? ''

  const records = createMessageRecords(ownId, addressOf)

  const outbox = createOutbox({
    upload,
    send: (message, isWanted) => connection.call('send', message, isWanted),
    sent(record, came, isWanted) {
      records.take(came)
      // A message that was deleted meanwhile stays stored for its recall.
      if (isWanted) unsentStore.release(record)
    },
    failed(record, failure) {
      // The message was deleted meanwhile, or `reset` was called.
      if (records.get(record.messageId) !== record) return
      record.status = 'fail'
      unsentStore.keepFailure(record, failure)
    },
  })

  function forget(ids: string[]) {
    bus.emit(
      'deleted',
      ids.flatMap((id) => records.get(id) ?? []),
    )
    records.remove(ids)
    outbox.drop(ids)
  }

  function hear({ event, data }: ImEvent) {
    if (event === 'message') bus.emit('message', records.take(data))
    else if (event === 'changed') data.forEach(records.take)
    else if (event === 'deleted') forget(data)
    else bus.emit('conversations', data)
  }

  function enqueue(record: ImMessage, restored?: Promise<void>) {
    outbox.add(record, restored)
    bus.emit('message', record)
  }

  /** Continues what a reload has interrupted. Failed messages are only loaded, so that the chat can show them. */
  function resume() {
    for (const left of unsentStore.all()) {
      if (left.senderId !== ownId() || records.has(left.messageId)) continue
      if (left.recalled) {
        recall([left]).catch(() => {})
        continue
      }
      const record = records.add(left)
      const restored = unsentStore.restoreFile(record)
      if (record.status === 'sending') enqueue(record, restored)
    }
  }

  const idsOf = (chosen: ImMessage[]) => ({ ids: chosen.map(({ messageId }) => messageId) })

  /** The recall is stored while it waits for an answer: if a reload interrupts it, the next visit repeats it. */
  async function recall(chosen: ImMessage[]) {
    chosen.forEach(unsentStore.keepRecall)
    await connection.call('recall', idsOf(chosen)).finally(() => chosen.forEach(unsentStore.release))
  }

  function reset() {
    outbox.clear()
    last = undefined
    records.clear()
    connection.close()
  }

  return {
    status: connection.status,
    connect: connection.connect,
    reset,
    async disconnect() {
      if (connection.status() !== 'disconnected') await connection.call('leave', {})
      reset()
    },

    on<Name extends keyof Events>(name: Name, listener: Events[Name]) {
      bus.on(name, listener)
      if (getCurrentScope()) onScopeDispose(() => bus.off(name, listener))
    },

    latestConversations: () => connection.call('conversations', {}),
    subscribeGroups: (ids: (string | number)[]) => connection.call('subscribe', { ids: ids.map(String) }),
    pin: (target: ImTarget, top: boolean) => connection.call('pin', { ...target, top }),
    remove: (target: ImTarget, { timestamp }: ImMessage) => connection.call('remove', { ...target, timestamp }),
    markRead: (target: ImTarget, { timestamp }: ImMessage) => connection.call('markRead', { ...target, timestamp }),
    /** Oldest first. */
    history: async (target: ImTarget, lastTimestamp?: number) =>
      (await connection.call('history', { ...target, lastTimestamp, limit: 10 })).content.map(records.take),

    belongsTo(record: ImMessage, { scene, id }: ImTarget): boolean {
      const target = targetOf(record, ownId())
      return target.scene === scene && target.id === id
    },
    unsent() {
      resume()
      return records.unsent()
    },

    has: records.has,
    /** The files in `payload` are named by local paths. */
    create({ scene, id }: ImTarget, type: string, payload: ImPayload, more: Partial<ImDraft> = {}) {
      const { notification, messageId = randomId() } = more
      const { name = '', avatar = '' } = own() ?? {}
      return records.add({
        messageId,
        type,
        payload,
        notification,
        timestamp: Date.now(),
        senderId: ownId(),
        senderData: { name, avatar },
        ...(scene === 'group' ? { groupId: id } : { receiverId: id, read: false }),
        status: 'sending',
        recalled: false,
      })
    },
    send(record: ImMessage) {
      record.status = 'sending'
      unsentStore.keep(record)
      enqueue(record)
    },
    recall,
    async delete(chosen: ImMessage[]) {
      const { ids } = idsOf(chosen)
      outbox.drop(ids)
      // A message that seems unsent may have reached the recipient, if only the cloud's answer was lost. `delete` hides
      // it only from the sender, so `recall` takes it back from the recipient.
      const unsent = chosen.filter(({ status }) => status !== 'success')
      await Promise.all([unsent.length && recall(unsent), connection.call('delete', { ids })])
      forget(ids)
    },
  }
}
