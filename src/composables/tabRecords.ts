/** Records that a page leaves for later pages. */
import { storage, withTabStorage } from '@/platform/storage'
import { KEPT_INPUT_PREFIX } from '@/store/session'

export const tabRecords = {
  get: <T>(name: string): T | undefined =>
    withTabStorage((kept) => JSON.parse(kept.getItem(KEPT_INPUT_PREFIX + name) ?? 'null') as T | null) ??
    (storage.get<T>(name) || undefined),
  set(name: string, value: unknown): void {
    const kept = withTabStorage((own) => {
      // The old record is removed first. If there is no room for the new record here, it goes to `storage`, and an old
      // record left here would hide it.
      own.removeItem(KEPT_INPUT_PREFIX + name)
      if (value !== undefined) own.setItem(KEPT_INPUT_PREFIX + name, JSON.stringify(value))
      return true
    })
    storage.set(name, kept ? undefined : value)
  },
}
