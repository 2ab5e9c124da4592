/** The types of a page: its settings, its hooks and its navigation. */
import type { Component, Ref } from 'vue'
import type { PageChannel } from './channel'
import type { ToastOptions } from './dialogs'
import type { PlatformError } from './failure'
import type { Query } from './query'
import type { PushPayload } from './push'

export interface BarButton {
  side: 'left' | 'right'
  text?: string
  icon?: 'close' | 'back' | 'search' | 'more'
  width?: number
}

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
  transparent?: boolean
  /** Opens the keyboard together with the page. The page then has to focus its text field. */
  typing?: boolean
  /** Notices wait until the page closes, since they would cover what the user is entering. */
  delaysNotices?: boolean
  /** Opening the page closes all others. */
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
  return(): void
  ready(): void
  hide(): void
  unload(): void
  reachBottom(): void
  pageScroll(event: { scrollTop: number }): void
  barButtonTap(event: { index: number; side: 'left' | 'right'; text: string }): void
  /** True keeps the page open. */
  backPress(from: BackSource): boolean | void
}

export type BackSource = 'system' | 'bar' | 'call'

export interface BackOptions {
  success?(below: PageInstance): void
}

/** A page's functions, mostly for opening and closing pages. In a component's setup, get them from `usePage()`.
 *  Elsewhere call `currentPage()` before the first `await`: afterwards it may return another page. */
export interface PageMoves {
  /** Whether the page is on top. */
  inUse(): boolean
  /** Shows a toast, but only if the page is on top. `ShowToast` shows one on any page. */
  say(title: string, icon?: ToastOptions['icon']): void
  /** Does nothing unless the page is on top. */
  push(target: Target, options?: NavOptions): Promise<boolean>
  /** If another page covers this one, this one closes, but the target doesn't open. */
  replace(target: Target, options?: NavOptions, count?: number): Promise<boolean>
  replaceAll(target: Target, options?: NavOptions): Promise<boolean>
  /** Closes this page and `count - 1` pages below it. Pages above it stay open. */
  back(count?: number, options?: BackOptions, from?: BackSource): Promise<boolean>
  /** Returns the function that removes the loading note. */
  showBusy(title?: string, options?: { mask?: boolean }): () => void
}

/** What a page offers to other pages, for example to the form that it has opened. */
interface PageOps {
  /** Loads the page's record or list again. The form for new listings takes over the `id` of a new community. */
  reload?(id?: string | number): unknown
  /** Loads the list of a pool again, without its filters. */
  handleChange?(): unknown
  /** Loads the invoice titles again. */
  reloadList?(): unknown
  /** Opens a listing's draft. */
  import?(key: string): unknown
  /** Whether the page shows by itself what a push message announces. */
  lists?(message: PushPayload): boolean
  /** Goes on after the pay password was entered. */
  passwordEntered?(): unknown
  /** Asks for a new pay password. */
  forgetPassWord?(): unknown
}

export interface PageInstance extends PageMoves {
  readonly id: number
  /** Without a leading "/". */
  readonly route: string
  query: Query
  readonly rawQuery: string
  readonly linked?: boolean
  readonly ops: PageOps
  /** Passes this page's results to the page that opened it. */
  readonly channel: PageChannel
  /** After a reload only the top page is open. Each page below it opens when the user goes back to it, and `above` is
   *  then the page that was open above it. If `above` is a picker, this page takes the choice from `above.channel`. */
  readonly above?: PageInstance
  readonly record: PageRecord
  readonly bar: { title: string; buttons: BarButton[]; input: string }
  /** Whether the page's own code has closed the page, for example after the server has accepted a form. If so,
   *  `keptInput` deletes what the user has typed. */
  readonly finished: Ref<boolean>
  /** What happens to the unsent input of an earlier visit. `filled`: the form contains it. `offered`: a tap on "恢复"
   *  fills it in. `givenUp`: the user doesn't want it, so it is deleted when the page is left. `saved`: the user has
   *  saved a change, so it is no longer needed. A note on the page tells the user about the first three. */
  readonly earlier: Ref<'filled' | 'offered' | 'givenUp' | 'saved' | undefined>
  /** The user's choice to have the earlier input filled in or not. */
  fills?: boolean
  /** Creates the page's content anew, with the earlier input or without it. */
  beginAnew?(fills: boolean): void
  /** The loading notes of the page. The last one shows. */
  readonly busy: { title: string; mask: boolean }[]
  /** The element that the page scrolls in. */
  body?: HTMLElement
  /** Grows when the user turns to something else on the page, such as a popup or another of its own tabs. `stayChecker`
   *  reads this number, so that a late answer doesn't open a page that the user no longer expects. */
  moves: number
  /** For each value that a reload restores on the page, such as the chosen tab: a function that returns the value. */
  readonly views: Map<string, () => unknown>
  /** The values of `views` from before a reload. */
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

/** `src/pages.ts` extends this interface with the paths of all pages. So the compiler rejects links to unknown pages.
 *  @public */
// eslint-disable-next-line typescript/no-empty-object-type
export interface KnownPages {}
export type PagePath = KnownPages extends { path: infer Path extends string } ? `/${Path}` : string

export type Target =
  PagePath | `${PagePath}?${string}` | { path: PagePath; query?: Query } | { name: string; params?: Query }

export interface NavOptions {
  /** The page opens because a link was put into the address bar of the running app. */
  linked?: boolean
  success?(opened: PageInstance): void
  fail?(error: PlatformError): void
  events?: Record<string, (payload: any) => void> // eslint-disable-line typescript/no-explicit-any
}
