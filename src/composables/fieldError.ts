import { useId, watch, type Ref } from 'vue'

/** Marks the fields within an element as invalid while there is a message. Screen readers then also read out the
 *  message. Returns the id for the message's element. */
export function useFieldError(within: Ref<Element | null>, message: () => string | undefined): string {
  const id = useId()
  watch(
    message,
    (wrong) => {
      for (const field of within.value!.querySelectorAll('input, textarea, button')) {
        field.ariaInvalid = wrong ? 'true' : null
        if (wrong) field.setAttribute('aria-describedby', id)
        else field.removeAttribute('aria-describedby')
      }
    },
    { flush: 'post' },
  )
  return id
}

/** Calls `check` after a field has lost the focus. If the user is just tapping something else, the call waits until the
 *  tap ends: an error message could move the tapped button away. */
export function afterLeaving(check: () => void): void {
  if (!document.querySelector(':active')) return check()
  addEventListener('mouseup', () => setTimeout(check), { once: true })
}
