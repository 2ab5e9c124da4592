/** Records that a page leaves for later pages. */
import { storage, withTabStorage } from '@/platform/storage'
import { KEPT_INPUT_PREFIX } from '@/store/session'

export const tabRecords = {
  get: <T>(name: string): T | undefined =>
    withTabStorage((kept) => JSON.parse(kept.getItem(KEPT_INPUT_PREFIX + name) ?? 'null') as T | null) ??
    (storage.get<T>(name) || undefined),
  set(name: string, value: unknown): void {
    const kept = withTabStorage((own) => {
      // Removed first: if there is no room for the new record, it goes to `storage`, and the old one would hide it.
      own.removeItem(KEPT_INPUT_PREFIX + name)
      if (value !== undefined) own.setItem(KEPT_INPUT_PREFIX + name, JSON.stringify(value))
      return true
    })
    storage.set(name, kept ? undefined : value)
  },
}
