import { isRef, onScopeDispose, unref, type Ref } from 'vue'
import { usePage, type PageInstance } from '@/platform/pages'

/** Keeps a part of the page's state over a reload, such as the open tab, a filter or a search word. Returns what `read`
 *  returned before the reload. */
export function restoredState<T>(name: string, read: () => T): T | undefined {
  const { views, lastViews } = usePage()
  const last = lastViews[name] as T | undefined
  delete lastViews[name]
  views.set(name, read)
  onScopeDispose(() => views.get(name) === read && views.delete(name))
  return last
}

/** Returns a record that a page keeps over a reload. At first it is `empty`. */
export function recordOn<T extends object>({ views, lastViews }: PageInstance, name: string, empty: T): T {
  const record = (views.get(name)?.() ?? lastViews[name] ?? empty) as T
  views.set(name, () => record)
  return record
}

/** Restores a ref or a reactive record after a reload. Call it before the first request that uses the value. */
export function useRestoredState<T>(name: string, state: Ref<T> | (T & object)): void {
  const last = restoredState(name, () => unref(state) as T)
  if (last === undefined) return
  if (isRef(state)) state.value = last
  else Object.assign(state, last)
}
