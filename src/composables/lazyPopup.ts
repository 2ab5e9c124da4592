import { markRaw, nextTick, shallowRef, useTemplateRef, type Component } from 'vue'
import { NO_CONNECTION } from '@/platform/failure'
import { ShowToast } from '@/platform/dialogs'

/** A popup whose code is fetched when it is needed first: `await ready()` gives what it exposes, or nothing
 *  without a connection or once its page is gone. It bears the ref `name`. */
export function useLazyPopup<T>(name: string, load: () => Promise<{ default: Component }>) {
  const component = shallowRef<Component>()
  const popup = useTemplateRef<T>(name)
  async function ready(): Promise<T | null> {
    try {
      component.value ??= markRaw((await load()).default)
    } catch {
      ShowToast(NO_CONNECTION)
    }
    await nextTick()
    return popup.value
  }
  return [component, ready] as const
}
