import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'

/** How many rows are added at a time: so few that the user doesn't notice the work. */
const STEP = 4

/** How many rows of a long form may be built by now. The first ones come at once, the others step by step. */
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

  // Starts over only when an empty list is filled: rows that may be in use never disappear.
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
    /** Builds the rest at once, and waits for the values that its widgets start with. */
    async whole() {
      built.value = Infinity
      await nextTick()
      await nextTick()
    },
  }
}
