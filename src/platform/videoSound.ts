/** Before the first tap browsers refuse videos their sound: all of them then play silent until that tap. */
import { ref } from 'vue'

export const silenced = ref(false)
let soundTap: Event | undefined

export function silenceUntilTap(): void {
  if (silenced.value) return
  silenced.value = true
  const turnOn = (tap: Event) => {
    soundTap = tap
    silenced.value = false
  }
  document.addEventListener('click', turnOn, { once: true, capture: true })
}

export const turnedSoundOn = (tap: Event): boolean => tap === soundTap
