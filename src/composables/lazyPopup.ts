import { markRaw, nextTick, shallowRef, useTemplateRef, type Component } from 'vue'

/** A popup whose code is fetched when it is needed first: `await ready()` gives what it exposes. It bears the ref `name`. */
export function useLazyPopup<T>(name: string, load: () => Promise<{ default: Component }>) {
  const component = shallowRef<Component>()
  const popup = useTemplateRef<T>(name)
  async function ready(): Promise<T> {
    component.value ??= markRaw((await load()).default)
    await nextTick()
    return popup.value!
  }
  return [component, ready] as const
}
