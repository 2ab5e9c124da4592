import { nextTick, watch, type Ref } from 'vue'

/** Focuses a field as soon as it appears: an iPhone opens its keyboard only right after a tap. */
export function useFieldFocus(field: Readonly<Ref<{ focus(): void } | null>>, show?: Ref<boolean>): void {
  watch([field, () => show?.value], async () => {
    await nextTick()
    if (show?.value !== false) field.value?.focus()
  })
}
