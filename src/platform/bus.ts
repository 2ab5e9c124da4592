import { getCurrentScope, onScopeDispose } from 'vue'

type Listener = (...payload: any[]) => void // eslint-disable-line typescript/no-explicit-any
type Listeners<E> = { [K in keyof E]: Listener }

/** The events of `bus`. `src/model/events.ts` names them, with what they carry.
 *  @public */
// eslint-disable-next-line typescript/no-empty-object-type
export interface AppEvents {}

export interface Bus<E extends Listeners<E>> {
  on<K extends keyof E>(name: K, listener: E[K]): void
  once<K extends keyof E>(name: K, listener: E[K]): void
  /** Without `listener` all listeners of the name are removed. */
  off<K extends keyof E>(names: K | K[], listener?: E[K]): void
  emit<K extends keyof E>(name: K, ...payload: Parameters<E[K]>): void
}

export function createBus<E extends Listeners<E>>(): Bus<E> {
  const listeners = new Map<keyof E, { call: Listener; once: boolean }[]>()
  const add = (name: keyof E, call: Listener, once: boolean) =>
    void listeners.set(name, [...(listeners.get(name) ?? []), { call, once }])
  const off: Bus<E>['off'] = (names, listener) => {
    for (const name of Array.isArray(names) ? names : [names])
      listeners.set(name, listener ? (listeners.get(name) ?? []).filter((one) => one.call !== listener) : [])
  }
  return {
    on: (name, listener) => add(name, listener, false),
    once: (name, listener) => add(name, listener, true),
    off,
    emit(name, ...payload) {
      for (const one of listeners.get(name) ?? []) {
        if (one.once) off(name, one.call as E[typeof name])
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

export const bus = createBus<AppEvents>()

/** Listens for as long as the calling page or component lives. */
export function useBus<K extends keyof AppEvents>(name: K, listener: AppEvents[K]): void {
  bus.on(name, listener)
  if (getCurrentScope()) onScopeDispose(() => bus.off(name, listener))
}

export function awaitOnce<K extends keyof AppEvents>(name: K, listener: AppEvents[K]): void {
  bus.off(name)
  bus.once(name, listener)
}
