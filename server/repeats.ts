/** Stores the answers to changes by idempotency key. A retry gets the stored answer, and no second change is made. */
import { userOfCredential, type Session } from './sessions'

interface Answered {
  key: string
  operation: unknown
  /** The answer as JSON. A retry gets it even if the caller may no longer read the record that it contains. */
  text: string
  until: number
  /** Whether the change itself has ended the caller's access, for example by deleting the account or leaving the
   *  agency. A retry then skips `admit`, which would refuse it. */
  endedAccess: boolean
}

/** The latest answers for each user. Guests share the id 0. */
const answered = new Map<number, Answered[]>()
const MOST = 20
const LONGEST_KEY = 64
/** Longer answers aren't stored. */
const LONGEST_TEXT = 20_000
const A_MINUTE = 60_000

interface Change {
  key?: string
  authorization?: string
  operation: unknown
  /** Throws if the login has expired, or if the session now belongs to another user or agency than the browser tab that
   *  sent the request. */
  admit(): Session | undefined
  work(session?: Session): unknown
}

function isRefused({ admit }: Change): boolean {
  try {
    admit()
    return false
  } catch {
    return true
  }
}

export async function answerOnce(change: Change): Promise<unknown> {
  const { key = '', operation } = change
  const caller = userOfCredential(change.authorization)?.id ?? 0
  const earlier = () => (answered.get(caller) ?? []).filter(({ until }) => until > Date.now())
  const first = earlier().find((one) => one.key === key && one.operation === operation)
  const session = first?.endedAccess ? undefined : change.admit()
  if (first) return JSON.parse(first.text)
  const body = await change.work(session)
  if (!key || key.length > LONGEST_KEY) return body
  const text = JSON.stringify(body ?? null)
  const until = session ? Infinity : Date.now() + A_MINUTE
  if (text.length <= LONGEST_TEXT)
    answered.set(caller, [{ key, operation, text, until, endedAccess: isRefused(change) }, ...earlier()].slice(0, MOST))
  return body
}
