/** Records that a page leaves for later pages. */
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
