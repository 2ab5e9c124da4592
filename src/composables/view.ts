import { isRef, onScopeDispose, unref, type Ref } from 'vue'
import { usePage } from '@/platform/pages'

/** How a page is looked at, a tab, a word or a filter, comes back with it after a reload. Answers what `read` gave then. */
export function lastView<T>(name: string, read: () => T): T | undefined {
  const { views, lastViews } = usePage()
  const last = lastViews[name] as T | undefined
  delete lastViews[name]
  views.set(name, read)
  onScopeDispose(() => views.get(name) === read && views.delete(name))
  return last
}

/** The same for a ref or a reactive record, which gets its value back. Call it before anything is asked for by it. */
export function useView<T>(name: string, state: Ref<T> | (T & object)): void {
  const last = lastView(name, () => unref(state) as T)
  if (last === undefined) return
  if (isRef(state)) state.value = last
  else Object.assign(state, last)
}
