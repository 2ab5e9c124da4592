/** Swallows the click that ends a long press. It would hit what lies under the finger, such as the menu that has just
 *  opened. */
export function swallowNextClick(): void {
  const over = new AbortController()
  const options = { capture: true, signal: over.signal }
  const take = (event: Event) => {
    event.stopPropagation()
    over.abort()
  }
  document.addEventListener('click', take, options)
  for (const name of ['pointerdown', 'keydown']) document.addEventListener(name, () => over.abort(), options)
}
