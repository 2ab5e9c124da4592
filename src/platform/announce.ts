/** Says to a screen reader what only the eye would notice; the focus stays where it is. */
let place: HTMLElement | undefined

export function announce(text: string): void {
  if (!place?.isConnected) {
    place = document.createElement('p')
    place.className = 'q-unseen'
    place.setAttribute('role', 'status')
    document.querySelector('#app')?.append(place)
  }
  // Only a change is said, and only in a place that was there before.
  place.textContent = ''
  setTimeout(() => (place!.textContent = text), 100)
}
