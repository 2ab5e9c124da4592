/**
 * Ids for calls that make something new. When no answer comes, nobody knows whether the call has arrived: the next one
 * with the same content then bears the same id, and the server answers it with the first result. That holds over a
 * reload, too.
 */
import { withTabStorage } from '@/platform/storage'
import { randomId } from '@/platform/system'
import type { Call } from './endpoint'

const KEY = 'quorvi:attempts'
/** The calls without an answer so far: their ids by a digest of what they say. */
const open = (withTabStorage((kept) => JSON.parse(kept.getItem(KEY) ?? '{}')) ?? {}) as Record<string, string>
const keep = () => withTabStorage((kept) => kept.setItem(KEY, JSON.stringify(open)))

/** 64 bits. What people type must not lie in the browser's storage, and its own digests exist on secure origins only. */
function digest(text: string): string {
  let [a, b] = [0xdeadbeef, 0x41c6ce57]
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at)
    a = Math.imul(a ^ code, 2654435761)
    b = Math.imul(b ^ code, 1597334677)
    a ^= b >>> 15
  }
  return (a >>> 0).toString(36) + (b >>> 0).toString(36)
}

/** `answered` ends the attempt: the same content sent once more is then meant to make another record. */
export function attempt({ path, body, options }: Call): { id: string; answered(): void } {
  const content = digest(JSON.stringify([path, options?.content ?? body]))
  const id = (open[content] ??= randomId())
  keep()
  return {
    id,
    answered() {
      delete open[content]
      keep()
    },
  }
}
