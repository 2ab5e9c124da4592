/** Moves the focus into the topmost page or dialog, so that screen readers tell what has opened. An open dialog makes
 *  the page below it inert: see `cover`. */
import { computed, watch, type Ref } from 'vue'
import { openDialogs } from './dialogs'
import { openOverlays } from './overlays'
import { stack } from './pages'

const PAGE = '.page:not([inert], [class*="-leave-"])'
const DIALOG = '[role="dialog"]:not([class*="-leave-"])'
const HEADING = 'h1, h2, .q-h, .van-picker__title, .van-action-sheet__description'
const FOCUSABLE = 'a, button, input, textarea, [tabindex]'

const isShown = (element: Element) => element.getClientRects().length > 0
const isThere = (element: Element) => isShown(element) && !element.ariaHidden

/** The topmost dialog, or the top page if no dialog is open. Dialogs of the whole app lie above dialogs of a page. */
function uppermost(): HTMLElement | undefined {
  const shown = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)].filter(isShown)
  const height = (one: Element) => Number(getComputedStyle(one).zIndex) || 0
  const over = shown(`.page-stack ~ ${DIALOG}`)
  const dialogs = over.length ? over : shown(`${PAGE} ${DIALOG}`)
  return dialogs.toSorted((a, b) => height(a) - height(b)).at(-1) ?? shown(PAGE).at(-1)
}

const holderOf = (element: Element | null) => element?.closest('.page, [role="dialog"]')
/** For each open page and dialog: the elements that the user tapped there, the newest first. When the user returns
 *  there, `settle` focuses the newest element. If that is gone, `settle` focuses its successor: see `successorOf`.
 *  `document.activeElement` isn't enough for this, since Safari doesn't focus a tapped button. */
const tapped = new Map<Element, HTMLElement[]>()
/** The control that was tapped or held last. For screen readers, a menu or picker has the name of the control that
 *  opened it: see `useOpenerName`. */
let touched: HTMLElement | undefined
/** Whether the last click came from the keyboard or a screen reader, not from a tap. If so, the control that `settle`
 *  focuses shows a focus ring. */
let byKey = false
function noteTouch(event: MouseEvent) {
  const target = event.target as HTMLElement
  touched = target.closest<HTMLElement>(`:is(${FOCUSABLE}):not(.page, .page-body, [role="dialog"])`) ?? target
  // The app opens the file chooser by a click of its own.
  if (event.type === 'click' && !target.matches('[type="file"]')) byKey = !event.detail
  const holder = event.type === 'click' && holderOf(target)
  if (!holder) return
  const earlier = tapped.get(holder)?.filter((one) => one !== touched && one.isConnected) ?? []
  tapped.set(holder, [touched, ...earlier])
  const place: Place = []
  for (let at: Element = touched; at !== holder && at.parentElement; at = at.parentElement)
    place.push([at.parentElement, at.previousElementSibling])
  places.set(touched, place)
}

/** Where a control is, so that `successorOf` can find what replaces it after its removal. The first entry is the
 *  control's parent and previous sibling. The next ones are those of its ancestors. */
type Place = [within: Element, before: Element | null][]
const places = new WeakMap<Element, Place>()
/** The control that has taken the place of a removed one, such as the next row after a deletion. If nothing follows at
 *  that place, it is the control that was tapped before: for an entry of a closed menu, the button of that menu.
 *  `earlier` has the controls that were tapped before the removed one, the newest first. Text fields among them don't
 *  count, since `settle` doesn't focus them. */
function successorOf(removed: Element, earlier: HTMLElement[]): HTMLElement | undefined {
  for (const [within, before] of places.get(removed) ?? []) {
    const next = before?.isConnected ? before.nextElementSibling : within.isConnected && within.firstElementChild
    const controls = next ? [next, ...next.querySelectorAll(FOCUSABLE)] : []
    const control =
      controls.find((one) => one.matches(FOCUSABLE) && !one.matches(':disabled') && isShown(one)) ??
      earlier.find((one) => within.contains(one) && isThere(one) && !one.matches(':disabled, :read-write'))
    if (control) return control as HTMLElement
  }
}

/** The name that screen readers say for a menu or picker: that of the control that opened it. */
export const useOpenerName = (show: Ref<boolean>) =>
  computed<string | undefined>((before) =>
    show.value ? touched?.ariaLabel || touched?.innerText || touched?.title : before,
  )

/** A button for screen readers that does the same as a tap on the topmost dialog's backdrop. */
const closer = document.createElement('button')
Object.assign(closer, { className: 'q-closer', ariaLabel: '回到页面', hidden: true })

let covered: Element[] = []
function uncover() {
  closer.hidden = true
  for (const element of covered) element.removeAttribute('inert')
  covered = []
}
/** Makes everything around a dialog inert, except its backdrop and status messages. With `after`, only elements after
 *  the dialog become inert: the filter bar above a dropdown menu, for example, stays active. */
function cover(dialog: HTMLElement, after?: boolean) {
  const before = dialog.previousElementSibling as HTMLElement | null
  const veil = before?.matches('.van-overlay') ? before : undefined
  if (veil) Object.assign(veil, { ariaHidden: 'true', tabIndex: -1, onmousedown: (tap: Event) => tap.preventDefault() })
  const closing = [veil, dialog].find((one) => one?.matches('.van-overlay[role="button"], .layer'))
  closer.hidden = !closing
  closer.onclick = () => closing?.click()
  for (let at: Element | null = dialog; at && !at.matches('.page, #app'); at = at.parentElement)
    for (const one of at.parentElement?.children ?? []) {
      const stays = after && one.compareDocumentPosition(at) & Node.DOCUMENT_POSITION_FOLLOWING
      if (!stays && one !== at && one !== veil && !one.matches('[inert], [role="status"], [role="alert"]'))
        covered.push(one)
    }
  for (const element of covered) element.setAttribute('inert', '')
}

const APP = 'Quorvi'
function namePage() {
  const page = stack.at(-1)
  const shown = page?.body?.closest<HTMLElement>('.page')
  if (!page || !shown || covered.length) return
  const isName = (text?: string | null) => text?.trim() && text !== APP
  const headings = [...shown.querySelectorAll('h1:not([inert] *, [role="dialog"] *)')].map((one) => one.textContent)
  const search = shown.querySelector<HTMLInputElement>('input[type="search"]')?.placeholder
  const name = [page.bar.title, ...headings, search].find(isName)?.trim() ?? APP
  if (shown.ariaLabel === name && document.title === name) return
  document.title = name
  shown.ariaLabel = name
  // Lets the keyboard scroll the page. Without a name screen readers would read out the area's whole text.
  Object.assign(page.body!, { tabIndex: 0, role: 'group', ariaLabel: '页面内容' })
  if (document.activeElement !== shown) return
  // Makes screen readers say the new name.
  shown.blur()
  shown.focus({ preventScroll: true })
}

let headings = 0

function settle() {
  uncover()
  // The dialog's code may still be loading.
  if ((openDialogs.modals[0] || openDialogs.sheet) && !document.querySelector('.page-stack ~ .van-popup'))
    return refocus(100)
  const top = uppermost()
  if (!top) return
  if (!top.matches('.page')) {
    cover(top)
    const heading = [...top.querySelectorAll(HEADING)].find((one) => holderOf(one) === top && !one.closest('[inert]'))
    if (heading) top.setAttribute('aria-labelledby', (heading.id ||= `heading-${++headings}`))
  } else {
    const menu = top.querySelector<HTMLElement>('.q-drop')
    if (menu && isShown(menu)) cover(menu, true)
  }
  for (const holder of tapped.keys())
    if (holder.matches('[class*="-leave-"]') || !isShown(holder)) tapped.delete(holder)

  const { activeElement } = document
  // `keyboard.ready()` opens the keyboard for the next page by focusing a hidden text field (`body > input`). If that
  // field lost the focus now, the keyboard would close.
  if (holderOf(activeElement) === top || activeElement?.matches('body > input')) return
  const [last, ...earlier] = tapped.get(top) ?? []
  const control = last && (isThere(last) ? last : successorOf(last, earlier))
  // Images, for example, have the `tabIndex` -1 by default, but can't take the focus until it is set explicitly.
  if (control?.tabIndex === -1) control.tabIndex = -1
  // Focusing a text field would open the keyboard.
  if (!control?.matches(':read-write')) control?.focus({ preventScroll: true, focusVisible: byKey } as FocusOptions)
  if (holderOf(document.activeElement) === top) return
  top.tabIndex = -1
  top.focus({ preventScroll: true })
}

/** Moves the focus into the top page or dialog, `time` ms from now and after the next frame. */
export function refocus(time = 0) {
  clearTimeout(timer)
  timer = setTimeout(() => requestAnimationFrame(() => setTimeout(settle)), time)
}
let timer: ReturnType<typeof setTimeout> | undefined

/** `tap` is an earlier one, from before this code had loaded. */
export function setUpFocus(tap?: MouseEvent): void {
  document.body.prepend(closer)
  if (tap) noteTouch(tap)
  for (const type of ['pointerdown', 'click'] as const) document.addEventListener(type, noteTouch, { capture: true })
  // Runs at once too: this code loads late, and the first page may be complete by then.
  watch(
    [() => stack.at(-1), () => openOverlays.at(-1), () => openDialogs.modals[0], () => openDialogs.sheet],
    () => {
      uncover()
      refocus()
    },
    { immediate: true },
  )
  watch(() => stack.at(-1)?.bar.title, namePage, { immediate: true, flush: 'post' })
  new MutationObserver(() => {
    namePage()
    // The element with the focus was removed.
    if (document.activeElement === document.body) refocus()
  }).observe(document.querySelector('#app')!, { childList: true, subtree: true })
}
