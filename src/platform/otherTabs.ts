/** Names that are in use in other tabs. Each is a lock: the browser releases it when its tab ends, even if the phone has
 *  ended the tab. Over plain HTTP there are no locks, so no name seems to be in use. */
let others: string[] = []
const own = new Set<string>()

async function look(): Promise<void> {
  const { held = [] } = (await navigator.locks?.query().catch(() => undefined)) ?? {}
  others = held.flatMap(({ name = '' }) => (own.has(name) ? [] : name))
}

/** The browser answers only after a moment, so this asks whenever the user turns to this tab. */
export function watchOtherTabs(): void {
  void look()
  for (const event of ['focus', 'visibilitychange']) addEventListener(event, look)
}

export const isUsedElsewhere = (name: string): boolean => others.includes(name)

/** Reserves a new name for this tab, until the tab closes or reloads, or the returned function is called. */
export function reserveName(name: string): () => void {
  let end = () => {}
  const ended = new Promise<void>((resolve) => (end = resolve))
  own.add(name)
  navigator.locks?.request(name, () => ended).catch(() => {})
  // With a lock, the browser wouldn't keep this page for its back button.
  addEventListener('pagehide', end, { once: true })
  return end
}
