import { onMounted, type Ref } from 'vue'
import { lastView } from './view'

/** For a row of tabs. The page hears of the tab that was open as of a tap on it. */
export function useLastTab<K>(kinds: readonly (readonly [value: K, label: string])[], current: Ref<K>): void {
  const last = lastView(`tab of ${kinds.map(([value]) => value)}`, () => current.value)
  const known = kinds.find(([value]) => value === last)
  if (known) onMounted(() => (current.value = known[0]))
}
