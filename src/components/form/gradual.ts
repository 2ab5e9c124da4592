import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'

/** After the first rows a few at a time, each in a task too short to be noticed. */
const STEP = 4

/** How many rows of a list may have been built: a long form shows at once, and what lies below the screen follows. */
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

  // Only a list that starts from nothing is built this way: later on, rows that stand are never taken down.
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
    /** Builds the rest at once and waits until every widget has reported the value it starts with. */
    async whole() {
      built.value = Infinity
      await nextTick()
      await nextTick()
    },
  }
}
