import type { Load } from '@/composables/load'

/** The `guard` of a picker whose options come from the server. While they load, a tap shows `text` instead of an empty
 *  picker. */
export const loadingGuard =
  ({ state, reload }: Pick<Load<unknown>, 'state' | 'reload'>, text: string) =>
  (): string | undefined => {
    if (state.value === 'failed') void reload()
    return state.value === 'loading' ? text : undefined
  }
