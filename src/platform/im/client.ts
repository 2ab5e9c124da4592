/** The client of the IM cloud. It keeps one reactive record for each message, and changes it in place. */
import { getCurrentScope, onScopeDispose } from 'vue'
import { createBus } from '../bus'
import { randomId } from '../system'
import { createHeld } from './held'
import { createKeeper, type Shelves } from './kept'
import { createLine } from './line'
import { createOutbox } from './outbox'
import { targetOf } from './records'
import type { ImContent, ImDraft, ImEvent, ImFace, ImMessage, ImPayload, ImTarget } from './records'

export interface ImOptions extends Shelves {
  /** Who is signed in, with the credential that proves it. */
  account(): (ImFace & { id: string; token: string }) | undefined
  /** Stores a local file and answers with its key. */
  upload(path: string): Promise<string>
  addressOf(key: string): string
}

interface Events {
  /** Received, or sent from here or from another device. */
  message(record: ImMessage): void
  deleted(records: ImMessage[]): void
  conversations(content: ImContent): void
  connected(): void
}

export function createImClient({ account, upload, addressOf, ...shelves }: ImOptions) {
  const bus = createBus()
  const keeper = createKeeper(shelves)
  /** Who was signed in last: what is written here is still theirs when another tab has found the session over. */
  let last: ReturnType<typeof account>
  function signedIn() {
    const now = account()
    last = now ?? last
    return now
  }
  const own = () => signedIn() ?? last
  const line = createLine({
    account: signedIn,
    hear,
    connected() {
      resume()
      bus.emit('connected')
    },
  })
  const ownId = () => own()?.id ?? ''

  const held = createHeld(ownId, addressOf)

  const outbox = createOutbox({
    upload,
    send: (message, isWanted) => line.call('send', message, isWanted),
    sent(record, came, isWanted) {
      held.take(came)
      // Of a deleted message its recall is kept.
      if (isWanted) keeper.release(record)
    },
    failed(record, failure) {
      // When the writer's session has ended, the message goes out after the next login.
      if (held.get(record.messageId) !== record) return
      record.status = 'fail'
      keeper.keepFailure(record, failure)
    },
  })

  function forget(ids: string[]) {
    bus.emit(
      'deleted',
      ids.flatMap((id) => held.get(id) ?? []),
    )
    held.remove(ids)
    outbox.drop(ids)
  }

  function hear({ event, data }: ImEvent) {
    if (event === 'message') bus.emit('message', held.take(data))
    else if (event === 'changed') data.forEach(held.take)
    else if (event === 'deleted') forget(data)
    else bus.emit('conversations', data)
  }

  function enqueue(record: ImMessage, restored?: Promise<void>) {
    outbox.add(record, restored)
    bus.emit('message', record)
  }

  /** Takes up what an earlier visit has left. */
  function resume() {
    for (const left of keeper.all()) {
      if (left.senderId !== ownId() || held.has(left.messageId)) continue
      if (left.recalled) {
        recall([left]).catch(() => {})
        continue
      }
      const record = held.add(left)
      const restored = keeper.restoreFile(record)
      if (record.status === 'sending') enqueue(record, restored)
    }
  }

  const idsOf = (chosen: ImMessage[]) => ({ ids: chosen.map(({ messageId }) => messageId) })

  /** Kept until the cloud has answered, as a message is: the next visit takes it up. */
  async function recall(chosen: ImMessage[]) {
    chosen.forEach(keeper.keepRecall)
    await line.call('recall', idsOf(chosen)).finally(() => chosen.forEach(keeper.release))
  }

  /** Forgets everything, at once: the next user must get nothing of this one's. */
  function reset() {
    outbox.clear()
    last = undefined
    held.clear()
    line.close()
  }

  return {
    status: line.status,
    connect: line.connect,
    reset,
    async disconnect() {
      if (line.status() !== 'disconnected') await line.call('leave', {})
      reset()
    },

    /** Listens for as long as the calling page or component lives. */
    on<Name extends keyof Events>(name: Name, listener: Events[Name]) {
      bus.on(name, listener)
      if (getCurrentScope()) onScopeDispose(() => bus.off(name, listener))
    },

    latestConversations: () => line.call('conversations', {}),
    subscribeGroups: (ids: (string | number)[]) => line.call('subscribe', { ids: ids.map(String) }),
    pin: (target: ImTarget, top: boolean) => line.call('pin', { ...target, top }),
    remove: (target: ImTarget, { timestamp }: ImMessage) => line.call('remove', { ...target, timestamp }),
    markRead: (target: ImTarget, { timestamp }: ImMessage) => line.call('markRead', { ...target, timestamp }),
    /** Oldest first. */
    history: async (target: ImTarget, lastTimestamp?: number) =>
      (await line.call('history', { ...target, lastTimestamp, limit: 10 })).content.map(held.take),

    belongsTo(record: ImMessage, { scene, id }: ImTarget): boolean {
      const target = targetOf(record, ownId())
      return target.scene === scene && target.id === id
    },
    /** What is still on its way, and what has failed. */
    unsent() {
      resume()
      return held.unsent()
    },

    has: held.has,
    /** A record to be sent; its files are local paths. */
    create({ scene, id }: ImTarget, type: string, payload: ImPayload, more: Partial<ImDraft> = {}) {
      const { notification, messageId = randomId() } = more
      const { name = '', avatar = '' } = own() ?? {}
      return held.add({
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
    /** The record's `status` tells what comes of it. One that has failed can be sent again. */
    send(record: ImMessage) {
      record.status = 'sending'
      keeper.keep(record)
      enqueue(record)
    },
    recall,
    async delete(chosen: ImMessage[]) {
      const { ids } = idsOf(chosen)
      outbox.drop(ids)
      // An unsent message may have reached the cloud, though its answer was lost: it is recalled, too.
      const unsent = chosen.filter(({ status }) => status !== 'success')
      await Promise.all([unsent.length && recall(unsent), line.call('delete', { ids })])
      forget(ids)
    },
  }
}
