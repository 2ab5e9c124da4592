/** What was searched for on this device, newest first. */
import { ref } from 'vue'
import { cloud } from '@/platform/cloud'
import { storage } from '@/platform/storage'
import { systemInfo } from '@/platform/system'

const KEY = '__local_search_history'
const KEPT = 20

const stored = (): string[] => {
  const list = storage.get<string[]>(KEY)
  return Array.isArray(list) ? list : []
}

export function useSearchHistory() {
  const localSearchList = ref(stored())

  function keep(list: string[]) {
    localSearchList.value = list
    if (list.length) storage.set(KEY, list)
    else storage.remove(KEY)
  }

  return {
    localSearchList,
    // Another search page may have added to the list in the meantime.
    add: (text: string) => keep([text, ...stored().filter((one) => one !== text)].slice(0, KEPT)),
    remove: (text: string) => keep(stored().filter((one) => one !== text)),
    clear: () => keep([]),
  }
}

/** The text that the next search page starts with: the last search that was typed, unless its box was changed since. */
export const remembered = { searchText: '' }

/** Tells the operator what people look for. Nobody waits for it. */
export function logSearch(content: string): void {
  const record = { device_id: systemInfo().deviceId, content, create_date: Date.now() }
  cloud.add('opendb-search-log', record).catch(() => {})
}
