import { computed } from 'vue'
import { tabRecords } from '@/composables/tabRecords'
import { useStore } from '@/store'

/** What a preview shows. Its editor leaves it in the store, which a reload empties: the tab keeps it, too. */
export function usePreview<T>(field: 'seeDate' | 'seeTextDate') {
  const store = useStore()
  if (Object.keys(store[field]).length) tabRecords.set(field, store[field])
  else store.$patch({ [field]: tabRecords.get(field) ?? {} })
  return computed(() => store[field] as Partial<T>)
}
