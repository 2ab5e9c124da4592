import { nextTick, watch, type Ref } from 'vue'

/** Focuses the only field of a dialog whenever the dialog or the field shows. That happens within the tap, since an
 *  iPhone opens its keyboard only then. */
export function useFieldFocus(field: Readonly<Ref<{ focus(): void } | null>>, show?: Ref<boolean>): void {
  watch([field, () => show?.value], async () => {
    await nextTick()
    if (show?.value !== false) field.value?.focus()
  })
}
