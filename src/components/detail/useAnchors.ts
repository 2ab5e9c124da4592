import { onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'

/** In ms. Scrolling within this time after a tap on a tab is the jump to the section, not scrolling by the user. */
const JUMP = 300

/** For the tabs of a sticky bar: `current` is the index of the selected tab. `jump(index)` selects a tab and scrolls to
 *  its section. `names` are the `data-anchor` or `id` of the sections. */
export function useAnchors(bar: Readonly<Ref<HTMLElement | null>>, names: () => readonly string[]) {
  const current = ref(0)
  let area: HTMLElement | undefined
  /** `places`: the scroll offset at which each section reaches the bar. `end`: the largest possible offset. */
  let places: number[] = []
  let end = 0
  /** The time of the last tap on a tab. That tab stays selected until the user scrolls, even if its section is too
   *  close to the end to reach the bar. */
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
