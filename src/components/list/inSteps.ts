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
      // If all parts are drawn, a single new part makes `built` grow at once. If `built` stayed the same, a new part at
      // the start of the list would push the last part beyond `built`, and the last part would disappear for a moment.
      const drawn = built.value === before && now === before + 1 ? now : built.value
      built.value = Math.max(first, Math.min(drawn, now))
      // Waits for two frames, because the next one draws the first parts.
      frame ||= requestAnimationFrame(() => (frame = requestAnimationFrame(step)))
    },
    { flush: 'sync', immediate: true },
  )
  onBeforeUnmount(() => cancelAnimationFrame(frame))
  return built
}
