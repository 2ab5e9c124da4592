import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'

/** How many rows are added at a time: few enough not to delay taps and scrolling. */
const STEP = 4

/** Lets a long form build its first rows at once and the other rows step by step. `built` is how many rows may be built
 *  by now. */
export function useGradual(
  length: () => number,
  first: number,
): { built: Readonly<Ref<number>>; whole(): Promise<void> } {
  const built = ref(first)
  let next: ReturnType<typeof setTimeout> | undefined

  function build() {
    clearTimeout(next)
    if (built.value >= length()) built.value = Infinity
    else
      next = setTimeout(() => {
        built.value += STEP
        build()
      })
  }

  // Starts again only when an empty form gets rows. A new start at every change of `length` would remove built rows.
  watch(
    () => length() > 0,
    (filled) => {
      built.value = first
      if (filled) build()
    },
    { immediate: true },
  )
  onBeforeUnmount(() => clearTimeout(next))

  return {
    built,
    /** Builds all remaining rows at once. Then gives their widgets time to report their start values, so that the form
     *  can check these. */
    async whole() {
      built.value = Infinity
      await nextTick()
      await nextTick()
    },
  }
}
