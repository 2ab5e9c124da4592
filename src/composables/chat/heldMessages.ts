/** The messages of an open chat: in the server's order, and after them those that are still on their way. */
import type { ChatMessage } from '@/model/chat'
import { chatTime } from '@/utils/chatTime'

export interface HeldMessage extends ChatMessage {
  /** An own message keeps its `chatNo` as key when it gets an id. */
  key: string
  time: number
  own: boolean
}

export const isConfirmed = ({ id }: ChatMessage) => id !== ''

/** Time stamps have whole seconds, and those of own messages come from the phone's clock: ids tell better. */
export const isLater = (one: ChatMessage, other: ChatMessage): boolean =>
  (Number(one.id) - Number(other.id) || one.timestamp.localeCompare(other.timestamp)) > 0

/** What was refused has no id: its time is all that tells. The history may come after it. */
const follows = (one: ChatMessage, record: ChatMessage): boolean =>
  isConfirmed(one) ? isLater(one, record) : one.isSendSuccess === false && one.timestamp > record.timestamp

function placeOf(held: HeldMessage[], record: ChatMessage): number {
  if (record.isSendSuccess === 'sending') return held.length
  const next = isConfirmed(record) ? held.findIndex((one) => follows(one, record)) : -1
  return next >= 0 ? next : held.findLastIndex(({ isSendSuccess }) => isSendSuccess !== 'sending') + 1
}

/** A record that is held already takes the place of the old one; an unchanged one changes nothing. */
export function merged(before: HeldMessage[], records: ChatMessage[], ownNumber: string): HeldMessage[] {
  let held = before
  for (const record of records) {
    const own = String(record.sender) === ownNumber
    const key = (own && record.chatNo) || String(record.id)
    const known = held.findLast((one) => one.key === key)
    if (known && isConfirmed(known) && (!isConfirmed(record) || known.content === record.content)) continue
    held = known ? held.filter((one) => one !== known) : [...held]
    held.splice(placeOf(held, record), 0, { ...record, key, own, time: Number(chatTime.toTimestamp(record.timestamp)) })
  }
  return held
}

/** A page of the history without a message that lies within it: another device has deleted that, while this one was away. */
export function withoutDeleted(held: HeldMessage[], page: ChatMessage[], isNewest: boolean): HeldMessage[] {
  const [first, last, ids] = [page[0], page.at(-1), new Set(page.map(({ id }) => String(id)))]
  const isBeyond = (one: ChatMessage) => !first || isLater(first, one) || (!isNewest && isLater(one, last!))
  const left = held.filter((one) => !isConfirmed(one) || isBeyond(one) || ids.has(String(one.id)))
  return left.length < held.length ? left : held
}
