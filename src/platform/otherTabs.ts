/** Names that are in use in other tabs. Each is a lock: the browser releases it when its tab ends, even if the phone has
 *  ended the tab. Over plain HTTP there are no locks, so no name seems to be in use. */
let locks: LockInfo[] = []
const own = new Set<string>()

const look = () =>
  void navigator.locks
    ?.query()
    .then(({ held = [] }) => (locks = held))
    .catch(() => {})

/** The browser answers only after a moment. So this asks whenever the user turns to this tab, or another tab has stored
 *  something. */
export function watchOtherTabs(): void {
  look()
  for (const event of ['focus', 'visibilitychange', 'storage']) addEventListener(event, look)
}

export const isUsedElsewhere = (name: string): boolean => !own.has(name) && locks.some((lock) => lock.name === name)

/** Reserves a name, unless another tab has it, until this tab closes or reloads, or the returned function is called. */
export function reserveName(name: string): () => void {
  let end = () => {}
  const ended = new Promise<void>((resolve) => (end = resolve))
  navigator.locks?.request(name, { ifAvailable: true }, (lock) => lock && (own.add(name), ended)).catch(() => {})
  // With a lock, the browser wouldn't keep this page for its back button.
  addEventListener('pagehide', end, { once: true })
  return end
}
