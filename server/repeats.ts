/** A caller who gets no answer to a change sends it again with the same key: it gets the first answer. */
import { recordOf } from './json'
import { holderOf, type Session } from './sessions'

interface Answered {
  key: string
  operation: unknown
  /** As it was sent: the caller may have lost the right to read what has changed since. */
  text: string
  until: number
  /** The call has ended its own session, or the identity that its caller acted in. */
  last: boolean
}

/** The latest of each user, and of guests, who are user 0. */
const answered = new Map<number, Answered[]>()
const MOST = 20
const LONGEST_KEY = 64
/** A longer answer is a list that somebody has read. */
const LONGEST_TEXT = 20_000
const A_MINUTE = 60_000

interface Change {
  key?: string
  authorization?: string
  operation: unknown
  /** Fails when its caller may not call, or no longer. */
  admit(): Session | undefined
  work(session?: Session): unknown
}

function isOver({ admit }: Change): boolean {
  try {
    admit()
    return false
  } catch {
    return true
  }
}

export async function answerOnce(change: Change): Promise<unknown> {
  const { key = '', operation } = change
  const caller = holderOf(change.authorization)?.id ?? 0
  const known = () => (answered.get(caller) ?? []).filter(({ until }) => until > Date.now())
  const first = known().find((one) => one.key === key && one.operation === operation)
  const session = first?.last ? undefined : change.admit()
  if (first) return JSON.parse(first.text)
  const body = await change.work(session)
  // A guest's login uses up its code.
  if (!key || key.length > LONGEST_KEY || !(session || recordOf(body).token)) return body
  const text = JSON.stringify(body ?? null)
  const until = session ? Infinity : Date.now() + A_MINUTE
  if (text.length <= LONGEST_TEXT)
    answered.set(caller, [{ key, operation, text, until, last: isOver(change) }, ...known()].slice(0, MOST))
  return body
}
