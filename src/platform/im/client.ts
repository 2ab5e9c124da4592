/** The client of the IM cloud. It keeps one reactive record for each message, and changes it in place. */
import { getCurrentScope, onScopeDispose, reactive } from 'vue'
import { createBus } from '../bus'
import { PlatformError } from '../failure'
import { videoCover } from '../pickers'
import { randomId } from '../system'
import { createLine, SESSION_OVER } from './line'
import { filesIn, targetOf } from './records'
import type { ImContent, ImDraft, ImEvent, ImFace, ImMessage, ImPayload, ImTarget } from './records'

export interface ImOptions {
  /** Who is signed in, with the credential that proves it. */
  account(): (ImFace & { id: string; token: string }) | undefined
  /** Stores a local file and answers with its key. */
  upload(path: string): Promise<string>
  addressOf(key: string): string
  /** Where messages outlast a reload until the cloud has them. */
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

interface Events {
  /** Received, or sent from here or from another device. */
  message(record: ImMessage): void
  deleted(records: ImMessage[]): void
  conversations(content: ImContent): void
  connected(): void
}

/** In ms: by then a page that was being left is gone. */
const LEAVING_TIME = 3000

export function createImClient({ account, upload, addressOf, kept, keptFiles }: ImOptions) {
  const bus = createBus()
  const records = new Map<string, ImMessage>()
  let outbox: ImMessage[] = []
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

  function take(came: ImMessage): ImMessage {
    for (const file of filesIn(came)) file.url = addressOf(file.url ?? '')
    const known = records.get(came.messageId)
    // An own message goes on showing the local file.
    if (known) return Object.assign(known, came, known.senderId === ownId() && { payload: known.payload })
    records.set(came.messageId, reactive(came))
    return records.get(came.messageId)!
  }

  function forget(ids: string[]) {
    bus.emit(
      'deleted',
      ids.flatMap((id) => records.get(id) ?? []),
    )
    for (const id of ids) records.delete(id)
    outbox = outbox.filter(({ messageId }) => !ids.includes(messageId))
  }

  function hear({ event, data }: ImEvent) {
    if (event === 'message') bus.emit('message', take(data))
    else if (event === 'changed') data.forEach(take)
    else if (event === 'deleted') forget(data)
    else bus.emit('conversations', data)
  }

  /** Stores its files, and answers what is sent. */
  async function prepare({ messageId, type, payload, notification }: ImMessage, isWanted: () => boolean) {
    if (payload.video) {
      const cover = await videoCover(payload.video.url).catch(() => undefined)
      if (cover) payload.thumbnail = { url: cover.path }
    }
    const draft = JSON.parse(JSON.stringify({ messageId, type, payload, notification })) as ImDraft
    for (const file of filesIn(draft)) if (isWanted()) file.url = await upload(file.url!)
    return draft
  }

  function keep(record: ImMessage) {
    kept.put(record)
    const [file] = filesIn(record)
    // Without room for its file the message still leaves; only after a reload would it fail.
    if (file) keptFiles.put(record.messageId, file.url!).catch(() => {})
  }

  function release(record: ImMessage) {
    kept.remove(record.messageId)
    if (filesIn(record).length) keptFiles.remove(record.messageId).catch(() => {})
  }

  /** The paths in a kept message have ended with the page that made them. */
  async function restoreFile(record: ImMessage) {
    delete record.payload.thumbnail
    const [file] = filesIn(record)
    // If the file is gone, the old path stays and fails at its upload.
    if (file) file.url = (await keptFiles.restore(record.messageId).catch(() => undefined)) ?? file.url
  }

  /** A reload breaks off an upload as a failure does. Only a page that lives on notes it: else the next sends again. What
   *  the cloud itself has refused never goes out without another tap. */
  function fail(record: ImMessage, failure: unknown) {
    // Its writer's session has ended: it goes out after the next login.
    if (records.get(record.messageId) !== record) return
    record.status = 'fail'
    const isKept = () => kept.get(record.messageId)?.recalled === false
    const isRefusal = failure instanceof PlatformError && failure.code >= 400 && failure.code !== SESSION_OVER
    setTimeout(() => record.status === 'fail' && isKept() && kept.put(record), isRefusal ? 0 : LEAVING_TIME)
  }

  /** The files of a conversation are stored one after the other, in their order. No text waits for them: a film may take
   *  minutes. Nothing waits for the answer to the last message. */
  const stored = new Map<string, Promise<unknown>>()
  function enqueue(record: ImMessage, restored?: Promise<void>) {
    outbox.push(record)
    bus.emit('message', record)
    // It may be deleted meanwhile, or its writer may leave.
    const isWanted = () => outbox.includes(record)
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
      .then((draft) => line.call('send', { ...target, ...draft }, isWanted))
      .then((came) => {
        take(came)
        // Else its recall is kept in its place.
        if (isWanted()) release(record)
      })
      .catch((failure) => fail(record, failure))
      .finally(() => (outbox = outbox.filter((one) => one !== record)))
  }

  /** Takes up what an earlier visit has left. */
  function resume() {
    for (const left of kept.all()) {
      if (left.senderId !== ownId() || records.has(left.messageId)) continue
      if (left.recalled) {
        recall([left]).catch(() => {})
        continue
      }
      const record = reactive(left)
      records.set(record.messageId, record)
      const restored = restoreFile(record)
      if (record.status === 'sending') enqueue(record, restored)
    }
  }

  const idsOf = (chosen: ImMessage[]) => ({ ids: chosen.map(({ messageId }) => messageId) })

  /** Kept until the cloud has answered, as a message is: the next visit takes it up. */
  async function recall(chosen: ImMessage[]) {
    chosen.forEach((record) => kept.put({ ...record, recalled: true }))
    await line.call('recall', idsOf(chosen)).finally(() => chosen.forEach(release))
  }

  /** Forgets everything, at once: the next user must get nothing of this one's. */
  function reset() {
    outbox = []
    last = undefined
    records.clear()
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
      (await line.call('history', { ...target, lastTimestamp, limit: 10 })).content.map(take),

    belongsTo(record: ImMessage, { scene, id }: ImTarget): boolean {
      const target = targetOf(record, ownId())
      return target.scene === scene && target.id === id
    },
    /** What is still on its way, and what has failed. */
    unsent() {
      resume()
      return [...records.values()].filter(({ status }) => status !== 'success')
    },

    has: (messageId: string) => records.has(messageId),
    /** A record to be sent; its files are local paths. */
    create({ scene, id }: ImTarget, type: string, payload: ImPayload, more: Partial<ImDraft> = {}) {
      const { notification, messageId = randomId() } = more
      const { name = '', avatar = '' } = own() ?? {}
      const record = reactive<ImMessage>({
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
      records.set(record.messageId, record)
      return record
    },
    /** The record's `status` tells what comes of it. One that has failed can be sent again. */
    send(record: ImMessage) {
      record.status = 'sending'
      keep(record)
      enqueue(record)
    },
    recall,
    async delete(chosen: ImMessage[]) {
      outbox = outbox.filter((one) => !chosen.includes(one))
      // Whoever deletes what is on its way wants nobody to read it, and it may have set out.
      const unsent = chosen.filter(({ status }) => status !== 'success')
      await Promise.all([unsent.length && recall(unsent), line.call('delete', idsOf(chosen))])
      forget(idsOf(chosen).ids)
    },
  }
}
