import { ref } from 'vue'

/** What screen readers are to read out now. */
export const announced = ref('')
let ending: ReturnType<typeof setTimeout> | undefined

export function announce(text: string): void {
  // Screen readers read out only a change.
  announced.value = ''
  setTimeout(() => (announced.value = text), 100)
  // Removes the text again, or a screen reader would find it at the end of every later page.
  clearTimeout(ending)
  ending = setTimeout(() => (announced.value = ''), 5000)
}
