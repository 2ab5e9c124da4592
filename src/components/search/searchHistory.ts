/** The searches made on this phone, the latest first. */
import { ref } from 'vue'
import { cloud } from '@/platform/cloud'
import { storage } from '@/platform/storage'
import { systemInfo } from '@/platform/system'
import { entriesOf } from '@/utils/untrustedRecord'

const KEY = '__local_search_history'
const KEPT = 20

const stored = () => entriesOf(storage.get(KEY), (one) => typeof one === 'string')

export function useSearchHistory() {
  const localSearchList = ref(stored())

  function keep(list: string[]) {
    localSearchList.value = list
    if (list.length) storage.set(KEY, list)
    else storage.remove(KEY)
  }

  return {
    localSearchList,
    // The history is read from the storage again, since another search page may have added words meanwhile.
    add: (text: string) => keep([text, ...stored().filter((one) => one !== text)].slice(0, KEPT)),
    remove: (text: string) => keep(stored().filter((one) => one !== text)),
    clear: () => keep([]),
  }
}

/** The search page opens with this text next time, if the text is still in the history. */
export const lastSearch = { searchText: '' }

export function logSearch(content: string): void {
  const record = { device_id: systemInfo().deviceId, content, create_date: Date.now() }
  cloud.add('opendb-search-log', record).catch(() => {})
}
