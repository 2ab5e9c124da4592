/** What one page leaves for the next ones of its tab: in another tab another text is being written. It goes at a logout. */
import { storage, withTabStorage } from '@/platform/storage'
import { KEPT_INPUT } from '@/store/session'

export const tabRecords = {
  get: <T>(name: string): T | undefined =>
    withTabStorage((kept) => JSON.parse(kept.getItem(KEPT_INPUT + name) ?? 'null') as T | null) ??
    (storage.get<T>(name) || undefined),
  set(name: string, value: unknown): void {
    const kept = withTabStorage((own) => {
      // Where there is no room for the new one, the old one must not stay.
      own.removeItem(KEPT_INPUT + name)
      if (value !== undefined) own.setItem(KEPT_INPUT + name, JSON.stringify(value))
      return true
    })
    storage.set(name, kept ? undefined : value)
  },
}
