/** Makes a screen reader read out a text. The focus stays where it is. */
let place: HTMLElement | undefined
let ending: ReturnType<typeof setTimeout> | undefined

export function announce(text: string): void {
  if (!place?.isConnected) {
    place = document.createElement('p')
    place.className = 'q-unseen'
    place.setAttribute('role', 'status')
    document.querySelector('#app')?.append(place)
  }
  // Screen readers read out only a change, and only in an element that existed before.
  place.textContent = ''
  setTimeout(() => (place!.textContent = text), 100)
  // Otherwise it would be found at the end of every later page.
  clearTimeout(ending)
  ending = setTimeout(() => (place!.textContent = ''), 5000)
}
