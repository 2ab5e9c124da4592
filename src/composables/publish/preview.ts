import { computed, shallowRef } from 'vue'
import { tabRecords } from '@/composables/tabRecords'
import { useView } from '@/composables/view'
import { onHide } from '@/platform/pages'
import { useStore } from '@/store'

/** What a preview shows. Its editor leaves it in the store, which a reload empties: the tab keeps it, too. */
export function usePreview<T>(field: 'seeDate' | 'seeTextDate') {
  const store = useStore()
  if (Object.keys(store[field]).length) tabRecords.set(field, store[field])
  else store.$patch({ [field]: tabRecords.get(field) ?? {} })
  /** Another text may be previewed above this one. */
  const covered = shallowRef<Record<string, unknown>>()
  useView('covered', covered)
  onHide(() => (covered.value ??= store[field]))
  return computed(() => (covered.value ?? store[field]) as Partial<T>)
}
