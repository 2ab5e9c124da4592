import { nextTick, watch, type Ref } from 'vue'

/** Focuses the only field of a dialog when the dialog or the field appears. This happens right after the tap that opens
 *  it: later an iPhone wouldn't open its keyboard. */
export function useFieldFocus(field: Readonly<Ref<{ focus(): void } | null>>, show?: Ref<boolean>): void {
  watch([field, () => show?.value], async () => {
    await nextTick()
    if (show?.value !== false) field.value?.focus()
  })
}
