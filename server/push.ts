/** Push messages to the phones on which a user is logged in. */
import { phonesOf } from './sessions'

export interface Push {
  title: string
  content: string
  path?: string
  type?: string
  /** The id of the notice that the message announces. */
  id?: number
}
type Send = (payload: Partial<Push>) => void
const listening = new Map<string, Set<Send>>()

/** Creates a message just before it is sent. Returns undefined if the message is no longer needed, for example because
 *  the user has already read the notice. */
type Call = () => Push | undefined
/** The messages for phones that were offline. If several messages lead to the same page, only the latest is kept. */
const missed = new Map<string, Map<string | undefined, Call>>()
/** When a phone is online again, it gets at most this many of the messages that it missed: the latest ones. */
const LATE_CALLS = 3

export function listenForPushes(phone: string, send: Send): () => void {
  listening.set(phone, (listening.get(phone) ?? new Set()).add(send))
  const late = [...(missed.get(phone)?.values() ?? [])].flatMap((call) => call() ?? [])
  missed.delete(phone)
  for (const payload of late.slice(-LATE_CALLS)) send(payload)
  return () => void listening.get(phone)?.delete(send)
}

/** Of several tabs only the one that connected last gets the message. */
export function pushTo(phone: string, payload: Push): boolean {
  const latest = [...(listening.get(phone) ?? [])].at(-1)
  latest?.(payload)
  return !!latest
}

export function pushToUser(user: { id: number }, call: Call): void {
  const payload = call()
  if (!payload) return
  for (const phone of phonesOf(user)) {
    if (pushTo(phone, payload)) continue
    const own = missed.get(phone) ?? new Map<string | undefined, Call>()
    missed.set(phone, own)
    own.delete(payload.path)
    own.set(payload.path, () => (phonesOf(user).has(phone) ? call() : undefined))
  }
}

/** Tells the user's phones to reload what is unread, without showing a message. */
export const refreshUnread = (user: { id: number }): void =>
  phonesOf(user).forEach((phone) => listening.get(phone)?.forEach((send) => send({})))
