import { nextTick, onBeforeUnmount, onMounted, shallowRef, watch, type ShallowRef } from 'vue'
import { markAsEdited } from '@/platform/entered'
import type { WidgetEmits, WidgetProps } from './types'

interface Start<V> {
  read(given: V | null | undefined): V
  /** Whether the widget sends its start value to the form. By default it sends only what the user enters. */
  reports?(value: V): boolean
}

export const hasValue = (value: unknown): boolean => Boolean(Array.isArray(value) ? value.length : value)

/** A widget's own copy of `props.value`. `set` changes the copy and reports the new value to the form. The widget reads
 *  `props.value` again only when `props.revision` grows, for example after the page has changed the value. */
export function useFieldValue<V>(
  props: Readonly<WidgetProps<V>>,
  emit: WidgetEmits<V>,
  { read, reports }: Start<V>,
): { value: Readonly<ShallowRef<V>>; set(next: V): void } {
  const value = shallowRef(read(props.value)) as ShallowRef<V>
  let alive = true
  let touched = false
  onBeforeUnmount(() => (alive = false))
  async function reportStart() {
    await nextTick()
    if (alive && !touched && reports?.(value.value)) emit('updateChange', value.value, true)
  }
  onMounted(reportStart)
  watch(
    () => props.revision,
    () => {
      touched = false
      value.value = read(props.value)
      void reportStart()
    },
  )
  return {
    value,
    set(next) {
      if (!alive) return
      touched = true
      value.value = next
      markAsEdited()
      emit('updateChange', next)
    },
  }
}
