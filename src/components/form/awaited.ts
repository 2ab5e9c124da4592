import type { Load } from '@/composables/load'

/** The `guard` of a picker whose options are read from the server: until they are there, nobody is told that there are none. */
export const awaited =
  ({ state, reload }: Pick<Load<unknown>, 'state' | 'reload'>, text: string) =>
  (): string | undefined => {
    if (state.value === 'failed') void reload()
    return state.value === 'loading' ? text : undefined
  }
