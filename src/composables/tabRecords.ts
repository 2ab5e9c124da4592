/** Records that a page leaves for later pages. */
import { effectScope, watch, type Ref } from 'vue'
import { usePage } from '@/platform/pages'
import { storage, withTabStorage } from '@/platform/storage'
import { KEPT_INPUT_PREFIX } from '@/store/session'

export const tabRecords = {
  get: <T>(name: string): T | undefined =>
    withTabStorage((kept) => JSON.parse(kept.getItem(KEPT_INPUT_PREFIX + name) ?? 'null') as T | null) ??
    (storage.get<T>(name) || undefined),
  set(name: string, value: unknown): void {
    const kept = withTabStorage((own) => {
      // If the tab's storage is full, `setItem` throws, and the new record goes to `storage`. `get` prefers the tab's
      // storage, so the old record there must be removed first.
      own.removeItem(KEPT_INPUT_PREFIX + name)
      if (value !== undefined) own.setItem(KEPT_INPUT_PREFIX + name, JSON.stringify(value))
      return true
    })
    storage.set(name, kept ? undefined : value)
  },
}

/** Keeps a value over a reload and for the page's next visit in this tab, until the page has done its work. */
export function useTabRecord<T>(name: string, state: Ref<T>): void {
  const { route, rawQuery, finished } = usePage()
  const place = `${name} ${route}?${rawQuery}`
  state.value = tabRecords.get<T>(place) ?? state.value
  const unsent = () => (finished.value ? undefined : state.value)
  // The user may leave the page before its work is done, so the watcher runs in a detached scope.
  effectScope(true).run(() => watch(unsent, (now) => tabRecords.set(place, now), { flush: 'sync' }))
}
