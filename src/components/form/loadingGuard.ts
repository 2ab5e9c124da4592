import type { Load } from '@/composables/load'

/** The `guard` of a picker whose options come from the server. Until they are loaded, a tap shows `text`: the empty
 *  picker would say that there are none. */
export const loadingGuard =
  ({ state, reload }: Pick<Load<unknown>, 'state' | 'reload'>, text: string) =>
  (): string | undefined => {
    if (state.value === 'failed') void reload()
    return state.value === 'loading' ? text : undefined
  }
