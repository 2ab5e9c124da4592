/** What was typed on a page outlasts a reload. It goes when the page is closed, at a logout, and with the tab. */
import { isRef, onScopeDispose, unref, type Ref } from 'vue'
import { usePage } from '@/platform/pages'
import { withTabStorage } from '@/platform/storage'
import { KEPT_INPUT } from '@/store/session'
import { actingAgency, ownId } from './account/self'

interface Kept<T> {
  address: string
  value?: T
}

interface KeptOptions<T> {
  /** Fields that must not lie in the browser's storage: identity and bank numbers. */
  secret?: readonly (keyof T & string)[]
  /** True once the server has it, or may have it: it must not come back and be sent again. */
  sent?(): boolean
}

const keyOf = (name: string) => `${KEPT_INPUT}${ownId()}:${actingAgency()?.uuid ?? ''}:${name}`

export const forgetInput = (name: string): void => withTabStorage((storage) => storage.removeItem(keyOf(name)))

/** For input that belongs to no page: `kept` is what `read` gave when the app was last left, until `drop`. */
export function holdInput<T>(name: string, read: () => T | undefined, address = '') {
  const key = keyOf(name)
  function keep() {
    // Whoever typed it has logged out, or acts for somebody else now.
    if (key !== keyOf(name)) return
    const now: Kept<T> = { address, value: read() }
    withTabStorage((storage) => storage.setItem(key, JSON.stringify(now)))
  }
  const listening = new AbortController()
  // A phone may drop a hidden tab without another word.
  for (const event of ['pagehide', 'visibilitychange']) addEventListener(event, keep, { signal: listening.signal })
  function drop() {
    listening.abort()
    withTabStorage((storage) => storage.removeItem(key))
  }
  const last = withTabStorage((storage) => JSON.parse(storage.getItem(key) ?? '{}') as Kept<T>)
  const kept = last?.address === address ? last.value : undefined
  return { kept, drop }
}

/** Answers what `read` gave when the app was last left with a page of this address open. */
export function keptInput<T>(name: string, read: () => T | undefined): T | undefined {
  const { route, rawQuery } = usePage()
  const { kept, drop } = holdInput(name, read, `${route}?${rawQuery}`)
  onScopeDispose(drop)
  return kept
}

const textOf = (value: unknown, secret: readonly string[] = []) =>
  JSON.stringify(value, (field, member) => (secret.includes(field) ? undefined : member))

/** The same for a ref or a reactive record, which gets its values back. Call it before anything watches them. */
export function useKeptInput<T>(name: string, state: Ref<T> | (T & object), options: KeptOptions<T> = {}): void {
  const asText = () => textOf(unref(state), options.secret)
  // An untouched form has nothing to keep, and would later cover a record that has changed since.
  const untouched = asText()
  const read = (): T | undefined => (options.sent?.() || asText() === untouched ? undefined : JSON.parse(asText()))
  const kept = keptInput(name, read)
  if (kept === undefined) return
  if (isRef(state)) state.value = kept
  else Object.assign(state, kept)
}

/**
 * For a form that a stored record fills later. Hand the filled form to the answer: it gets back the fields that had
 * been changed, and only those are kept, so the others show the record as it is now.
 */
export function useKeptChanges(name: string, { sent }: Pick<KeptOptions<object>, 'sent'> = {}) {
  let changes: (() => object | undefined) | undefined
  const kept: object | undefined = keptInput(name, () => (sent?.() ? undefined : changes ? changes() : kept))
  return <T extends object>(form: T): T => {
    const stored = new Map(Object.entries(form).map(([field, value]) => [field, textOf(value)]))
    if (!changes) Object.assign(form, kept)
    changes = () => {
      const changed = Object.entries(form).filter(([field, value]) => textOf(value) !== stored.get(field))
      return changed.length ? Object.fromEntries(changed) : undefined
    }
    return form
  }
}
