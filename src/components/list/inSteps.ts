import { onBeforeUnmount, ref, watch, type Ref } from 'vue'

/** How many parts of a growing list may be drawn: those that come in are drawn one a frame, so that a page that
 *  arrives during a scroll never holds it up. */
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
      // One more is drawn at once: if it has come at the front, the end must not go missing under the reader.
      const drawn = built.value === before && now === before + 1 ? now : built.value
      built.value = Math.max(first, Math.min(drawn, now))
      // The next frame has the first parts to draw: a step would come before their paint.
      frame ||= requestAnimationFrame(() => (frame = requestAnimationFrame(step)))
    },
    { flush: 'sync', immediate: true },
  )
  onBeforeUnmount(() => cancelAnimationFrame(frame))
  return built
}
