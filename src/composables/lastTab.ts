import { onMounted, type Ref } from 'vue'
import { restoredState } from './view'

/** After a reload, opens the tab that was open before it, as if the user had tapped that tab. */
export function useLastTab<K>(kinds: readonly (readonly [value: K, label: string])[], current: Ref<K>): void {
  const last = restoredState(`tab of ${kinds.map(([value]) => value)}`, () => current.value)
  const open = kinds.find(([value]) => value === last)
  if (open) onMounted(() => (current.value = open[0]))
}
