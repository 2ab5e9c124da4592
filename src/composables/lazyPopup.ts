import { inject, markRaw, nextTick, shallowRef, useTemplateRef, type Component } from 'vue'
import { isCancel, NO_CONNECTION } from '@/platform/failure'
import { ShowToast } from '@/platform/dialogs'
import { pageKey } from '@/platform/pages'
import { codeFor } from '@/platform/present'

/** A popup whose code is fetched when it is first needed. `await ready()` returns what the popup exposes, or null if it
 *  didn't load. The template must give the popup this `name` as its `ref`. */
export function useLazyPopup<T>(name: string, load: () => Promise<{ default: Component }>) {
  const page = inject(pageKey, undefined)
  const component = shallowRef<Component>()
  const popup = useTemplateRef<T>(name)
  async function ready(): Promise<T | null> {
    try {
      component.value ??= markRaw((await codeFor(load, page)).default)
    } catch (failure) {
      if (!isCancel(failure)) ShowToast(NO_CONNECTION)
    }
    await nextTick()
    return popup.value
  }
  return [component, ready] as const
}
