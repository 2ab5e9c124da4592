import { getCurrentScope, onScopeDispose } from 'vue'

type Listener = (...payload: any[]) => void // eslint-disable-line typescript/no-explicit-any

export interface Bus {
  on(name: string, listener: Listener): void
  once(name: string, listener: Listener): void
  /** Without `listener` all listeners of the name are removed. */
  off(names: string | string[], listener?: Listener): void
  emit(name: string, ...payload: unknown[]): void
}

export function createBus(): Bus {
  const listeners = new Map<string, { call: Listener; once: boolean }[]>()
  const add = (name: string, call: Listener, once: boolean) =>
    void listeners.set(name, [...(listeners.get(name) ?? []), { call, once }])
  const off: Bus['off'] = (names, listener) => {
    for (const name of [names].flat())
      listeners.set(name, listener ? (listeners.get(name) ?? []).filter((one) => one.call !== listener) : [])
  }
  return {
    on: (name, listener) => add(name, listener, false),
    once: (name, listener) => add(name, listener, true),
    off,
    emit(name, ...payload) {
      for (const one of listeners.get(name) ?? []) {
        if (one.once) off(name, one.call)
        try {
          one.call(...payload)
        } catch (error) {
          // One failing listener must not keep the event from the others.
          reportError(error)
        }
      }
    },
  }
}

export const bus = createBus()

/** Listens for as long as the calling page or component lives. */
export function useBus(name: string, listener: Listener): void {
  bus.on(name, listener)
  if (getCurrentScope()) onScopeDispose(() => bus.off(name, listener))
}

export function awaitOnce(name: string, listener: Listener): void {
  bus.off(name)
  bus.once(name, listener)
}
