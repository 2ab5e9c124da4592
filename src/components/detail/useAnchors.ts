import { onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'

/** In ms. A tap on a tab scrolls to its section. For this long, scrolling doesn't select another tab. */
const JUMP = 300

/** Connects the tabs of a sticky bar with the sections of a page. `names`: the `data-anchor` or `id` of each section.
 *  In the result, `current` is the index of the selected tab, and `jump(index)` selects a tab and scrolls to its
 *  section. */
export function useAnchors(bar: Readonly<Ref<HTMLElement | null>>, names: () => readonly string[]) {
  const current = ref(0)
  let area: HTMLElement | undefined
  /** `places`: the scroll offset at which each section reaches the bar. `end`: the largest possible offset. */
  let places: number[] = []
  let end = 0
  /** The time of the last tap on a tab; undefined once the user scrolls. Until then the tapped tab stays selected, even
   *  if the page ends too early to scroll its section up to the bar. */
  let jumpedAt: number | undefined

  const section = (name: string) => area?.querySelector(`[data-anchor="${name}"], [id="${name}"]`)

  function measure() {
    if (!area || !bar.value) return
    const { scrollTop, scrollHeight, clientHeight } = area
    const covered = (Number.parseFloat(getComputedStyle(bar.value).top) || 0) + bar.value.offsetHeight
    const origin = area.getBoundingClientRect().top + covered - scrollTop
    places = names().map((name) => Math.floor((section(name)?.getBoundingClientRect().top ?? Infinity) - origin))
    end = scrollHeight - clientHeight
  }

  function follow() {
    const top = area!.scrollTop + 1
    const reach = end > 1 && top >= end ? Number.MAX_VALUE : top
    current.value = Math.max(
      0,
      places.findLastIndex((place) => place <= reach),
    )
  }

  function scrolled() {
    if (jumpedAt !== undefined && performance.now() - jumpedAt < JUMP) return
    jumpedAt = undefined
    follow()
  }

  function jump(index: number) {
    current.value = index
    jumpedAt = performance.now()
    measure()
    if (Number.isFinite(places[index])) area?.scrollTo({ top: places[index] })
  }

  const empty = ref<string[]>([])
  const sizes = new ResizeObserver(() => {
    measure()
    empty.value = names().filter((name) => section(name)?.clientHeight === 0)
    if (jumpedAt === undefined) follow()
  })
  function observe() {
    sizes.disconnect()
    for (const element of [...(area?.children ?? []), ...names().map(section)]) if (element) sizes.observe(element)
  }

  onMounted(() => {
    area = bar.value?.closest<HTMLElement>('.platform-scroll') ?? undefined
    area?.addEventListener('scroll', scrolled, { passive: true })
    observe()
  })
  watch(() => names().join(), observe, { flush: 'post' })
  onBeforeUnmount(() => {
    sizes.disconnect()
    area?.removeEventListener('scroll', scrolled)
  })

  return { current, empty, jump }
}
