type Handler = (payload: any) => void // eslint-disable-line typescript/no-explicit-any

export interface PageChannel {
  emit(name: string, payload?: unknown): void
  on(name: string, handler: Handler): void
  once(name: string, handler: Handler): void
  off(name: string, handler?: Handler): void
  /** Whether the other end listens to this event. */
  isHeard(name: string): boolean
}

/** One direction of a channel. An event that is sent while nobody listens waits for the next listener. */
function oneWay() {
  const handlers = new Map<string, { call: Handler; once: boolean }[]>()
  const waiting = new Map<string, unknown[]>()
  return {
    send(name: string, payload: unknown) {
      const listening = handlers.get(name) ?? []
      if (!listening.length) waiting.set(name, [...(waiting.get(name) ?? []), payload])
      for (const one of listening) {
        if (one.once) this.drop(name, one.call)
        one.call(payload)
      }
    },
    listen(name: string, call: Handler, once: boolean) {
      const held = waiting.get(name) ?? []
      waiting.delete(name)
      if (!once || !held.length) handlers.set(name, [...(handlers.get(name) ?? []), { call, once }])
      for (const payload of once ? held.slice(0, 1) : held) call(payload)
    },
    isHeard: (name: string) => Boolean(handlers.get(name)?.length),
    drop(name: string, handler?: Handler) {
      handlers.set(name, handler ? (handlers.get(name) ?? []).filter((one) => one.call !== handler) : [])
    },
  }
}

/** The two ends of a channel between a page and the page that it opens. The channel outlasts the opened page: some
 *  pickers close first and send their answer afterwards. */
export function channelPair(events: Record<string, Handler> = {}): { opener: PageChannel; opened: PageChannel } {
  const [toOpener, toOpened] = [oneWay(), oneWay()]
  for (const [name, handler] of Object.entries(events)) toOpener.listen(name, handler, false)
  const end = (out: typeof toOpener, into: typeof toOpener): PageChannel => ({
    emit: (name, payload) => out.send(name, payload),
    on: (name, handler) => into.listen(name, handler, false),
    once: (name, handler) => into.listen(name, handler, true),
    off: (name, handler) => into.drop(name, handler),
    isHeard: (name) => out.isHeard(name),
  })
  return { opener: end(toOpened, toOpener), opened: end(toOpener, toOpened) }
}
