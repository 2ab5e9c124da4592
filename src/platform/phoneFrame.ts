/** Whether the window is so large that the app runs in a frame of a phone's size. The height counts, too: a phone held
 *  sideways is as wide as a large window, but less high. */
export const isWide = (): boolean => window.innerWidth > 600 && window.innerHeight > 500 && window.parent === window

export function frameApp(): void {
  const frame = document.createElement('iframe')
  frame.src = location.href
  frame.className = 'phone-frame'
  frame.title = 'Quorvi'
  frame.allow = 'clipboard-read; clipboard-write; camera; microphone; geolocation; fullscreen'
  document.body.classList.add('wide')
  document.body.replaceChildren(frame)
  // A link was put into the address bar: the app inside opens it.
  window.addEventListener('hashchange', () => void (frame.contentWindow!.location.hash = location.hash))
  window.addEventListener('message', ({ source, data }: MessageEvent<{ quorviAddress?: string }>) => {
    if (source === frame.contentWindow && data.quorviAddress) history.replaceState(null, '', data.quorviAddress)
  })
}
