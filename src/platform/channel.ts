type Hear = (payload: any) => void // eslint-disable-line typescript/no-explicit-any

/** Passes a page's results to the page that opened it. The channel outlasts the opened page: some pickers close first
 *  and send their answer afterwards. */
export interface PageChannel {
  /** An event that nobody hears waits for the next listener. */
  emit(name: string, payload?: unknown): void
  on(name: string, hear: Hear): void
  isHeard(name: string): boolean
}

export function createChannel(events: Record<string, Hear> = {}): PageChannel {
  const listeners = new Map(Object.entries(events).map(([name, hear]) => [name, [hear]]))
  const waiting = new Map<string, unknown[]>()
  return {
    emit(name, payload) {
      if (!listeners.has(name)) waiting.set(name, [...(waiting.get(name) ?? []), payload])
      for (const hear of listeners.get(name) ?? []) hear(payload)
    },
    on(name, hear) {
      listeners.set(name, [...(listeners.get(name) ?? []), hear])
      const missed = waiting.get(name) ?? []
      waiting.delete(name)
      for (const payload of missed) hear(payload)
    },
    isHeard: (name) => listeners.has(name),
  }
}
