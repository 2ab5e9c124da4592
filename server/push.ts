/** Push messages: they go to the phones on which a user is logged in. */
import { phonesOf } from './sessions'

export interface Push {
  title: string
  content: string
  /** The page that a tap opens. */
  path?: string
  type?: string
}
type Send = (payload: Push) => void
const listening = new Map<string, Set<Send>>()

/** Hears what is pushed to the phone, until the answered call. */
export function listen(phone: string, send: Send): () => void {
  listening.set(phone, (listening.get(phone) ?? new Set()).add(send))
  return () => void listening.get(phone)?.delete(send)
}

export const pushTo = (phone: string, payload: Push) => listening.get(phone)?.forEach((send) => send(payload))

export const pushToUser = (user: { id: number }, payload: Push) =>
  phonesOf(user).forEach((phone) => pushTo(phone, payload))
