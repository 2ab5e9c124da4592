/** Push messages: they go to the phones on which a user is logged in. */
import { phonesOf } from './sessions'

export interface Push {
  title: string
  content: string
  /** The page that a tap opens. */
  path?: string
  type?: string
  /** The notice that it tells of. */
  id?: number
}
type Send = (payload: Partial<Push>) => void
const listening = new Map<string, Set<Send>>()

/** What a phone is called with, worked out when it hears it: nothing once that is read, taken back or unwanted. */
type Call = () => Push | undefined
/** What came while a phone didn't listen, the latest for each page. */
const missed = new Map<string, Map<string | undefined, Call>>()
/** A phone that was away for long isn't called again and again. */
const LATE_CALLS = 3

/** Hears what is pushed to the phone, until the answered call; first what it missed and nobody has read since. */
export function listen(phone: string, send: Send): () => void {
  listening.set(phone, (listening.get(phone) ?? new Set()).add(send))
  const late = [...(missed.get(phone)?.values() ?? [])].flatMap((call) => call() ?? [])
  missed.delete(phone)
  for (const payload of late.slice(-LATE_CALLS)) send(payload)
  return () => void listening.get(phone)?.delete(send)
}

/** Of several tabs the one calls that was shown last. */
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

/** Calls nobody: what is unread has changed, and the user's phones look again. */
export const refresh = (user: { id: number }): void =>
  phonesOf(user).forEach((phone) => listening.get(phone)?.forEach((send) => send({})))
