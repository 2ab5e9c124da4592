/**
 * Ids for calls that change something. When no answer comes, nobody knows whether the call has arrived: the next one
 * with the same content then bears the same id, by which the server knows it for a repeat. For what makes something new
 * that holds over a reload, too.
 */
import type { PageInstance } from '@/platform/pages'
import { withTabStorage } from '@/platform/storage'
import { randomId } from '@/platform/system'
import { pause } from '@/utils/pause'
import type { Call } from './endpoint'

type Ids = Record<string, string>

const KEY = 'quorvi:attempts'
/** The calls without an answer so far: their ids by a digest of what they say. */
const changes: Ids = {}
const creations: Ids = withTabStorage((kept) => JSON.parse(kept.getItem(KEY) ?? '{}')) ?? {}
const keep = () => withTabStorage((kept) => kept.setItem(KEY, JSON.stringify(creations)))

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

/** A phone on its way loses the line for seconds: so long a call waits before each repeat. */
export const patience = { waits: [500, 1000, 2000] }

/** Sends a change until it is answered, or the patience ends. The server doesn't do it again: it repeats its answer. */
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

export interface Attempt {
  headers: Record<string, string>
  /** Ends it: the same content sent once more is then meant to be done once more. */
  answered(): void
  /** Nobody knows whether it has arrived. */
  lost(): void
}

export function attempt({ path, headers, body, options, creates }: Call, page?: PageInstance): Attempt {
  const content = digest(path, headers, body)
  if (!creates) {
    const id = (changes[content] ??= randomId())
    return {
      headers: { 'x-change': id, 'x-attempt': randomId() },
      answered: () => void delete changes[content],
      lost() {},
    }
  }
  const id = (creations[content] ??= randomId())
  /** What this page, or its `record`, has sent there `about` the same in vain: a changed text must not make a second one
   *  unawares. Some texts travel in the query. */
  const place = digest(path.split('?')[0], options?.record ?? [page?.route, page?.rawQuery, options?.about])
  const before = (creations[place]?.split(',') ?? []).filter((one) => one !== id)
  function note() {
    creations[place] = [...before, id].join()
    keep()
  }
  // The phone may drop the app before it hears anything. What has no name may be sent twice at a time, as comments are.
  if (options?.record) note()
  else keep()
  return {
    headers: { 'x-attempt': id, ...(creates === 'record' && before[0] && { 'x-after': before.join() }) },
    answered() {
      delete creations[content]
      delete creations[place]
      keep()
    },
    lost: note,
  }
}
