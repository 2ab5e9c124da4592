import { onBeforeUnmount, ref, watch, type Ref } from 'vue'

/** How many parts of a list or page may be drawn by now. New parts are drawn one per frame. */
export function useInSteps(length: () => number, first: number): Readonly<Ref<number>> {
  const built = ref(first)
  let frame = 0

  function step() {
    frame = 0
    if (built.value >= length()) return
    built.value++
    frame = requestAnimationFrame(step)
  }
  watch(
    length,
    (now, before) => {
      // If a single part is added to a fully drawn list, it is drawn at once. Otherwise a new part at the start of the
      // list would push the last one out of the drawn parts for a moment.
      const drawn = built.value === before && now === before + 1 ? now : built.value
      built.value = Math.max(first, Math.min(drawn, now))
      // The next frame draws the parts that `built` already counts. The frame after it begins to add more.
      frame ||= requestAnimationFrame(() => (frame = requestAnimationFrame(step)))
    },
    { flush: 'sync', immediate: true },
  )
  onBeforeUnmount(() => cancelAnimationFrame(frame))
  return built
}
