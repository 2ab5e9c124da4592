/**
 * Repeats of calls that change something, for a back end that knows them. When no answer comes, nobody can tell whether
 * the call has arrived: it is sent again with the same `Idempotency-Key`. The back end then gives its first answer, and
 * does nothing a second time.
 */
import { withTabStorage } from '@/platform/storage'
import { randomId } from '@/platform/system'
import { pause } from '@/utils/pause'
import type { Call } from './endpoint'

const STORED = 'quorvi:unanswered'
/** The keys of calls that make something and have no answer so far, by a digest of their content. They outlast a reload. */
const unanswered: Record<string, string> = withTabStorage((kept) => JSON.parse(kept.getItem(STORED) ?? '{}')) ?? {}
const store = () => withTabStorage((kept) => kept.setItem(STORED, JSON.stringify(unanswered)))

/** 64 bits. What people type must not lie in the browser's storage, and its own digests exist on secure origins only. */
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

/** The key of a call. What makes something keeps its key until it is answered, also when its user sends the same anew. */
export function keyed({ path, headers, body, creates }: Call): { key: string; answered(): void } {
  if (!creates) return { key: randomId(), answered() {} }
  const content = digest(path, headers, body)
  const key = (unanswered[content] ??= randomId())
  store()
  return {
    key,
    answered() {
      delete unanswered[content]
      store()
    },
  }
}

/** A phone on its way loses the line for seconds: so long a call waits before each repeat. */
export const patience = { waits: [500, 1000, 2000] }

/** Sends a call until it is answered, or the patience ends. */
export async function persist<A>(send: () => Promise<A>): Promise<A> {
  const begun = Date.now()
  for (const wait of patience.waits) {
    try {
      return await send()
    } catch (failure) {
      if (Date.now() - begun > 10_000) throw failure
    }
    await pause(wait)
  }
  return send()
}
