import { ref } from 'vue'
import { bus } from '@/platform/bus'
import { handed, shape, text, useQuery } from './query'

/** The search of the older search pages for listings and customers. */
export function useHistorySearch(history: () => readonly string[], keep: (text: string) => void) {
  const { data: given } = useQuery({ data: handed(shape({ searchValue: text })) })
  const searchValue = ref(given?.searchValue ?? '')

  function search(words: string) {
    bus.emit('search', words)
    if (words && !history().includes(words)) keep(words)
  }
  return { searchValue, search }
}
