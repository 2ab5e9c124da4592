/** What was typed on a page outlasts a reload. It goes when the page is closed, at a logout, and with the tab. */
import { isRef, onScopeDispose, unref, type Ref } from 'vue'
import { usePage } from '@/platform/pages'
import { KEPT_INPUT } from '@/store/session'
import { actingAgency, ownId } from './account/self'

interface Kept<T> {
  address: string
  value?: T
}

const keyOf = (name: string) => `${KEPT_INPUT}${ownId()}:${actingAgency()?.uuid ?? ''}:${name}`

/** A browser may refuse its storage, or have no room: the page then works as it would without. */
function withStorage<T>(use: (storage: Storage) => T): T | undefined {
  try {
    return use(sessionStorage)
  } catch {
    return undefined
  }
}

export const forgetInput = (name: string): void => withStorage((storage) => storage.removeItem(keyOf(name)))

/** Answers what `read` gave when the app was last left with a page of this address open. */
export function keptInput<T>(name: string, read: () => T | undefined): T | undefined {
  const { route, rawQuery } = usePage()
  const [key, address] = [keyOf(name), `${route}?${rawQuery}`]
  const keep = () => withStorage((storage) => storage.setItem(key, JSON.stringify({ address, value: read() })))
  const listening = new AbortController()
  // A phone may drop a hidden tab without another word.
  for (const event of ['pagehide', 'visibilitychange']) addEventListener(event, keep, { signal: listening.signal })
  onScopeDispose(() => {
    listening.abort()
    withStorage((storage) => storage.removeItem(key))
  })
  const kept = withStorage((storage) => JSON.parse(storage.getItem(key) ?? '{}') as Kept<T>)
  return kept?.address === address ? kept.value : undefined
}

interface KeptOptions<T> {
  /** Fields that must not lie in the browser's storage: identity and bank numbers. */
  secret?: readonly (keyof T & string)[]
  /** True once the server has it, or may have it: it must not come back and be sent again. */
  sent?(): boolean
}

/** The same for a ref or a reactive record, which gets its values back. Call it before anything watches them. */
export function useKeptInput<T>(name: string, state: Ref<T> | (T & object), options: KeptOptions<T> = {}): void {
  const secret: readonly string[] = options.secret ?? []
  const asText = () => JSON.stringify(unref(state), (field, value) => (secret.includes(field) ? undefined : value))
  // An untouched form has nothing to keep, and would later cover a record that has changed since.
  const untouched = asText()
  const kept = keptInput<T>(name, () => (options.sent?.() || asText() === untouched ? undefined : JSON.parse(asText())))
  if (kept === undefined) return
  if (isRef(state)) state.value = kept
  else Object.assign(state, kept)
}
