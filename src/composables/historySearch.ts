import { ref } from 'vue'
import { bus } from '@/platform/bus'
import { usePage } from '@/platform/pages'

/** A search screen that starts with its opener's text and keeps each new one. */
export function useHistorySearch(history: () => readonly string[], keep: (text: string) => void) {
  const searchValue = ref('')
  usePage().channel.on('acceptDataFromOpenerPage', ({ data }: { data?: string }) => (searchValue.value = data || ''))

  function search(text: string) {
    bus.emit('search', text)
    if (text && !history().includes(text)) keep(text)
  }
  return { searchValue, search }
}
