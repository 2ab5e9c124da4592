/** The types of a page: its settings, its hooks and its navigation. */
import type { Component, Ref } from 'vue'
import type { PageChannel } from './channel'
import type { ToastOptions } from './dialogs'
import type { PlatformError } from './failure'
import type { Query } from './query'

export interface BarButton {
  side: 'left' | 'right'
  text?: string
  icon?: 'close' | 'back' | 'search' | 'more'
  width?: number
}

/** Window settings that differ from the global style. */
export interface PageWindow {
  /** custom: the page draws its own bar. */
  bar?: 'white' | 'black' | 'none' | 'custom'
  buttons?: BarButton[]
  search?: string
  noBack?: boolean
  backAsClose?: boolean
  noScroll?: boolean
  /** How close to its end, in px, the page has to be scrolled before its `reachBottom` hooks run. */
  bottom?: number
  noSwipeBack?: boolean
  transparent?: boolean
  /** Opens the keyboard together with the page. The page then has to focus its text field. */
  typing?: boolean
  /** Opening it closes all other pages, so that there is no way back to them. */
  alone?: boolean
}

export interface PageRecord {
  path: string
  title?: string
  name?: string
  meta: { needLogin?: boolean }
  window: PageWindow
  load(): Promise<Component>
}

export interface PageHooks {
  load(query: Query): void
  show(): void
  /** The data on the page may be outdated: the user is back from another page, or a change sent from a closed page has
   *  succeeded. */
  return(): void
  ready(): void
  hide(): void
  unload(): void
  reachBottom(): void
  pageScroll(event: { scrollTop: number }): void
  barButtonTap(event: { index: number; side: 'left' | 'right'; text: string }): void
  /** True keeps the page open, and the hooks registered later don't run. */
  backPress(from: BackSource): boolean | void
}

export type BackSource = 'system' | 'bar' | 'call'

export interface BackOptions {
  /** Called with the page that is now on top. */
  success?(below: PageInstance): void
}

/** Navigation after a request. By then the user may have closed the page or opened another one above it, so these
 *  functions never close or cover another page. In a function outside a setup, take them from `currentPage()` before
 *  the first `await`. */
export interface PageMoves {
  /** Whether the page is on top. */
  inUse(): boolean
  /** Shows a toast if the page is on top. It is meant for successes; failures are shown wherever the user is, with
   *  `toast`. */
  say(title: string, icon?: ToastOptions['icon']): void
  /** Does nothing unless the page is on top. */
  push(target: Target, options?: NavOptions): Promise<boolean>
  /** Replaces the page, or the top `count` pages, by the target. If another page covers this one, this one closes, but
   *  the target doesn't open. */
  replace(target: Target, options?: NavOptions, count?: number): Promise<boolean>
  replaceAll(target: Target, options?: NavOptions): Promise<boolean>
  /** Closes the page even if others lie above it, and with it `count - 1` pages below. False when the user has closed
   *  it already. */
  back(count?: number, options?: BackOptions, from?: BackSource): Promise<boolean>
  /** Shows a loading note on this page. Returns the function that removes it. */
  showBusy(title?: string, options?: { mask?: boolean }): () => void
}

export interface PageInstance extends PageMoves {
  readonly id: number
  /** Without a leading "/". */
  readonly route: string
  query: Query
  readonly rawQuery: string
  /** Opened by a link that was put into the running app. */
  readonly linked?: boolean
  /** Functions of this page that code outside it may call. */
  readonly ops: Record<string, (...args: any[]) => unknown> // eslint-disable-line typescript/no-explicit-any
  /** This page's end of the channel to the page that opened it. */
  readonly channel: PageChannel
  /** The other end of `channel`. The page that opened this one listens here for this page's result. */
  readonly answers: PageChannel
  /** After a reload, the pages below the current one are opened anew when the user goes back to them. `above` is then
   *  the page from which the user has gone back. It is closed, but may still send its result, as a picker does. */
  readonly above?: PageInstance
  readonly record: PageRecord
  readonly bar: { title: string; buttons: BarButton[]; input: string }
  /** Whether the page's code has called `back` or `replace`, as a form does once its input was accepted. True even if
   *  the user had closed the page before that. */
  readonly finished: Ref<boolean>
  /** Whether the page shows input that was kept from an earlier visit. False again once the user has sent or cleared
   *  it. */
  readonly refilled: Ref<boolean>
  /** The loading notes of the page. The last one shows. */
  readonly busy: { title: string; mask: boolean }[]
  /** The element that the page scrolls in. */
  body?: HTMLElement
  /** Counts what the user does within the page, such as choosing a bottom tab or opening a popup. By this number
   *  `stayChecker` tells whether the user has gone on since a request. */
  moves: number
  /** What a reload has to restore on the page, such as the chosen tab, a filter or a search word. For each name there
   *  is a function that reads the current value. */
  readonly views: Map<string, () => unknown>
  /** The values of `views` from before a reload. Each stays until its component has taken it over. */
  readonly lastViews: Record<string, unknown>
}

/** What is needed to open a page again after a reload. */
export interface PageTrace {
  address: string
  /** The records in the page's query: an address can't carry them. */
  records?: Query
  views: Record<string, unknown>
  linked?: boolean
}

/** `src/pages.ts` adds `path`, the paths of all pages, so that a link to an unknown page doesn't compile. @public */
// eslint-disable-next-line typescript/no-empty-object-type
export interface KnownPages {}
export type PagePath = KnownPages extends { path: infer Path extends string } ? `/${Path}` : string

export type Target =
  PagePath | `${PagePath}?${string}` | { path: PagePath; query?: Query } | { name: string; params?: Query }

export interface NavOptions {
  /** Opened by a link from outside, not from the page below. */
  linked?: boolean
  success?(opened: { channel: PageChannel; page: PageInstance }): void
  fail?(error: PlatformError): void
  events?: Record<string, (payload: any) => void> // eslint-disable-line typescript/no-explicit-any
}
