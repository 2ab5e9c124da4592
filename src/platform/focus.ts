/** What lies uppermost has the focus, so that a screen reader tells what has opened; what lies below can't be reached. */
import { watch } from 'vue'
import { layer } from './dialogs'
import { openOverlays } from './overlays'
import { stack } from './pages'

const PAGE = '.page:not([inert], [class*="-leave-"])'
const DIALOG = '[role="dialog"]:not([class*="-leave-"])'
const HEADING = 'h1, h2, .q-h, .van-picker__title, .van-action-sheet__description'
const FOCUSABLE = 'a, button, input, textarea, [tabindex]'

const isShown = (element: Element) => element.getClientRects().length > 0

/** Dialogs over all pages lie over those of one page. */
function uppermost(): HTMLElement | undefined {
  const shown = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)].filter(isShown)
  const height = (one: Element) => Number(getComputedStyle(one).zIndex) || 0
  const over = shown(`.page-stack ~ ${DIALOG}`)
  const dialogs = over.length ? over : shown(`${PAGE} ${DIALOG}`)
  return dialogs.toSorted((a, b) => height(a) - height(b)).at(-1) ?? shown(PAGE).at(-1)
}

/** The last taps on each open page and dialog: to the latest control that is still there the focus returns. Safari gives
 *  it to no button that is tapped. */
const tapped = new Map<Element, HTMLElement[]>()
const holderOf = (element: Element | null) => element?.closest('.page, [role="dialog"]')
function noteTap({ target }: Event) {
  const holder = holderOf(target as Element)
  const row = (target as Element).closest(`:is(${FOCUSABLE}, :has(${FOCUSABLE}))`)
  const control = row?.matches(FOCUSABLE) ? row : row?.querySelector(FOCUSABLE)
  if (holder && control) tapped.set(holder, [control as HTMLElement, ...(tapped.get(holder) ?? [])].slice(0, 5))
}

let covered: Element[] = []
function uncover() {
  for (const element of covered) element.removeAttribute('inert')
  covered = []
}
/** Whatever stands beside a dialog lies below it, except its veil, which closes it, and what tells of a progress. */
function cover(dialog: Element) {
  const before = dialog.previousElementSibling
  const veil = before?.matches('.van-overlay') ? before : undefined
  if (veil?.matches('[role="button"]')) veil.setAttribute('aria-label', '回到页面')
  for (let at: Element | null = dialog; at && !at.matches('.page, #app'); at = at.parentElement)
    for (const one of at.parentElement?.children ?? [])
      if (one !== at && one !== veil && !one.matches('[inert], [role="status"], [role="alert"]')) covered.push(one)
  for (const element of covered) element.setAttribute('inert', '')
}

let headings = 0

function settle() {
  uncover()
  // Its code may still be on its way.
  if ((layer.modals[0] || layer.sheet) && !document.querySelector('.page-stack ~ .van-popup')) return later(100)
  const top = uppermost()
  if (!top) return
  if (!top.matches('.page')) cover(top)
  if (!top.matches('.page[aria-label]')) {
    const heading = top.querySelector(HEADING)
    if (heading) top.setAttribute('aria-labelledby', (heading.id ||= `heading-${++headings}`))
  }
  for (const holder of tapped.keys())
    if (holder.matches('[class*="-leave-"]') || !isShown(holder)) tapped.delete(holder)

  const { activeElement } = document
  // A field outside all pages holds the phone's keyboard open for one that comes.
  if (holderOf(activeElement) === top || activeElement?.matches('body > input')) return
  const control = tapped.get(top)?.find(isShown)
  // A field would open the keyboard.
  if (!control?.matches(':read-write')) control?.focus({ preventScroll: true })
  if (holderOf(document.activeElement) === top) return
  top.tabIndex = -1
  top.focus({ preventScroll: true })
}

/** Once the change has been drawn, or it would hold up its first frame. */
function later(time = 0) {
  clearTimeout(timer)
  timer = setTimeout(() => requestAnimationFrame(() => setTimeout(settle)), time)
}
let timer: ReturnType<typeof setTimeout> | undefined

export function followFocus(): void {
  document.addEventListener('click', noteTap, { capture: true })
  watch([() => stack.at(-1), () => openOverlays.at(-1), () => layer.modals[0], () => layer.sheet], () => {
    uncover()
    later()
  })
  watch(
    () => stack.at(-1)?.bar.title,
    (title) => (document.title = title || 'Quorvi'),
    { immediate: true },
  )
}
