/** The messages of an open chat in their order. Messages that are still being sent come last. */
import type { ChatMessage } from '@/model/chat'
import { chatTime } from '@/utils/chatTime'

export interface HeldMessage extends ChatMessage {
  /** An own message keeps its `chatNo` as key when it gets an id. */
  key: string
  time: number
  own: boolean
}

export const isConfirmed = ({ id }: ChatMessage) => id !== ''

/** Compares the ids first: time stamps have only whole seconds, and may come from the phone's clock. */
export const isLater = (one: ChatMessage, other: ChatMessage): boolean =>
  (Number(one.id) - Number(other.id) || one.timestamp.localeCompare(other.timestamp)) > 0

/** A refused message has no id, so its time decides. */
const follows = (one: ChatMessage, record: ChatMessage): boolean =>
  isConfirmed(one) ? isLater(one, record) : one.isSendSuccess === false && one.timestamp > record.timestamp

function placeOf(held: HeldMessage[], record: ChatMessage): number {
  if (record.isSendSuccess === 'sending') return held.length
  const next = isConfirmed(record) ? held.findIndex((one) => follows(one, record)) : -1
  return next >= 0 ? next : held.findLastIndex(({ isSendSuccess }) => isSendSuccess !== 'sending') + 1
}

/** Adds new records to the messages, and updates messages that have been sent, refused or edited. */
export function mergeRecords(before: HeldMessage[], records: ChatMessage[], ownNumber: string): HeldMessage[] {
  let held = before
  for (const record of records) {
    const own = String(record.sender) === ownNumber
    const key = (own && record.chatNo) || String(record.id)
    const old = held.findLast((one) => one.key === key)
    if (old && isConfirmed(old) && (!isConfirmed(record) || old.content === record.content)) continue
    held = old ? held.filter((one) => one !== old) : [...held]
    held.splice(placeOf(held, record), 0, { ...record, key, own, time: Number(chatTime.toTimestamp(record.timestamp)) })
  }
  return held
}

/** Compares the messages with `page`, one page of the server's history. Removes those that belong on this page but are
 *  missing there: they were deleted elsewhere. */
export function withoutDeleted(held: HeldMessage[], page: ChatMessage[], isNewest: boolean): HeldMessage[] {
  const [first, last, ids] = [page[0], page.at(-1), new Set(page.map(({ id }) => String(id)))]
  const isBeyond = (one: ChatMessage) => !first || isLater(first, one) || (!isNewest && isLater(one, last!))
  const left = held.filter((one) => !isConfirmed(one) || isBeyond(one) || ids.has(String(one.id)))
  return left.length < held.length ? left : held
}
