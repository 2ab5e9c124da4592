/** Browsers may block sound until the user taps. An iPhone allows sound only in video elements that a tap has started.
 *  So the first tap after a refusal starts all video elements at once, including spare ones for later videos. */
import { ref } from 'vue'

export const silenced = ref(false)
let soundTap: Event | undefined

const ROUND = 6
const elements = new Set<HTMLVideoElement>()
const spare: HTMLVideoElement[] = []

function create(): HTMLVideoElement {
  const made = document.createElement('video')
  elements.add(made)
  return made
}
export const takeVideo = (): HTMLVideoElement => spare.pop() ?? create()

export function leaveVideo(video: HTMLVideoElement): void {
  video.remove()
  // Removes the source: with it, the element would keep its decoder and go on downloading.
  video.removeAttribute('src')
  video.load()
  if (spare.length < ROUND) spare.push(video)
  else elements.delete(video)
}

function startAll() {
  while (elements.size < ROUND) spare.push(create())
  for (const video of elements) {
    const { paused } = video
    video.play().catch(() => {})
    if (paused) video.pause()
  }
}

export function silenceUntilTap(): void {
  if (silenced.value) return
  silenced.value = true
  const turnOn = (tap: Event) => {
    soundTap = tap
    silenced.value = false
    startAll()
  }
  document.addEventListener('click', turnOn, { once: true, capture: true })
}

export const turnedSoundOn = (tap: Event): boolean => tap === soundTap
