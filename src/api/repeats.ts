/** Retries calls that change something, but only if `settings.extensions` is on. All retries of a call have the same
 *  `Idempotency-Key`, by which the back end recognises them. */
import { withTabStorage } from '@/platform/storage'
import { randomId } from '@/platform/system'
import { pause } from '@/utils/pause'
import type { Call } from './endpoint'

const STORED = 'quorvi:unanswered'
const HOUR = 3_600_000
/** The idempotency keys of `create` calls whose outcome isn't known yet, with the time of the last attempt. Each key is
 *  stored under a digest of the call's content. A reload doesn't delete them. */
const unanswered: Record<string, { key: string; at: number }> =
  withTabStorage((kept) => JSON.parse(kept.getItem(STORED) ?? '{}')) ?? {}
const store = () => withTabStorage((kept) => kept.setItem(STORED, JSON.stringify(unanswered)))

/** Made without `crypto.subtle`, which browsers offer only on secure pages. */
function digest(...said: unknown[]): string {
  const text = JSON.stringify(said)
  let [a, b] = [0xdeadbeef, 0x41c6ce57]
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at)
    a = Math.imul(a ^ code, 2654435761)
    b = Math.imul(b ^ code, 1597334677)
    a ^= b >>> 15
  }
  return (a >>> 0).toString(36) + (b >>> 0).toString(36)
}

/** Until the outcome of a `create` call is known, sending the same content again within an hour uses the same key. Later
 *  the user probably means another record, such as a second note with the same text. */
export function idempotencyKey({ path, headers, body, creates }: Call): { key: string; answered(): void } {
  if (!creates) return { key: randomId(), answered() {} }
  const content = digest(path, headers, body)
  const last = unanswered[content]
  const key = last && last.at > Date.now() - HOUR ? last.key : randomId()
  unanswered[content] = { key, at: Date.now() }
  store()
  return {
    key,
    answered() {
      delete unanswered[content]
      store()
    },
  }
}

/** The waits before each retry, in ms: a phone on the move loses its connection for seconds. */
export const retryPolicy = { waits: [500, 1000, 2000] }

export async function withRetries<A>(send: () => Promise<A>): Promise<A> {
  const begun = Date.now()
  for (const wait of retryPolicy.waits) {
    try {
      return await send()
    } catch (failure) {
      if (Date.now() - begun > 10_000) throw failure
    }
    await pause(wait)
  }
  return send()
}
