/** A page of the stack, what it may do, and how it is named. */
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
  /** Distance from the end, in px, at which the page reports reaching its end. */
  bottom?: number
  noSwipeBack?: boolean
  transparent?: boolean
  /** It opens with the keyboard. */
  typing?: boolean
  /** Opening it closes all other pages: it never lets a back through to them. */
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
  /** Its reader is back, or what was sent from a page that is closed by now has arrived. */
  return(): void
  ready(): void
  hide(): void
  unload(): void
  reachBottom(): void
  pageScroll(event: { scrollTop: number }): void
  barButtonTap(event: { index: number; side: 'left' | 'right'; text: string }): void
  /** True holds the navigation. */
  backPress(from: BackSource): boolean | void
}

export type BackSource = 'system' | 'bar' | 'call'

export interface BackOptions {
  /** Gets the page that one comes to. */
  success?(below: PageInstance): void
}

/**
 * What a page does after an answer. Its user may have closed it by then, or opened another on it: no other page is
 * closed or covered. In a function outside a setup, take them from `currentPage()` before the first `await`.
 */
export interface PageMoves {
  /** It is the page on top. */
  inUse(): boolean
  /** Tells of a success, which concerns nobody elsewhere. Failures are told wherever the user is. */
  say(title: string, icon?: ToastOptions['icon']): void
  /** Only while it is in use. */
  push(target: Target, options?: NavOptions): Promise<boolean>
  /** Puts the target in its place, or in that of the top `count` pages. Once another page lies on it, it just closes. */
  replace(target: Target, options?: NavOptions, count?: number): Promise<boolean>
  replaceAll(target: Target, options?: NavOptions): Promise<boolean>
  /** Closes it where it lies, with the pages below it when `count` says so. False: its user has closed it already. */
  back(count?: number, options?: BackOptions, from?: BackSource): Promise<boolean>
  /** Shows on this page alone that something is under way, until the returned call. */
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
  /** What other pages may call on this one, when it offers it. */
  readonly ops: Record<string, (...args: any[]) => unknown> // eslint-disable-line typescript/no-explicit-any
  /** This page's end of the channel to its opener. */
  readonly channel: PageChannel
  /** The opener's end of it. */
  readonly answers: PageChannel
  /** After a reload: the page that lay above and was closed when this one was opened anew. */
  readonly above?: PageInstance
  readonly record: PageRecord
  readonly bar: { title: string; buttons: BarButton[]; input: string }
  /** It has led on by itself, as a form does whose input was accepted, be it after its user has closed it. */
  readonly finished: Ref<boolean>
  /** It began with what its user had kept of an earlier visit. */
  readonly refilled: Ref<boolean>
  /** What is under way on it; the last one shows. */
  readonly busy: { title: string; mask: boolean }[]
  /** The element that the page scrolls in. */
  body?: HTMLElement
  /** Counts how often its user has moved on within it, as by a bottom tab. */
  turns: number
  /** How it is looked at, told by its parts: a tab, a filter, a word. */
  readonly views: Map<string, () => unknown>
  /** The same from before a reload, until its part takes it. */
  readonly lastViews: Record<string, unknown>
}

/** What a page is opened by again after a reload. */
export interface PageTrace {
  address: string
  /** The records that it was handed: no address carries them. */
  records?: Query
  views: Record<string, unknown>
  linked?: boolean
}

/** The app adds `path`, the paths of its table, so that a link to no page does not compile. @public */
// eslint-disable-next-line typescript/no-empty-object-type
export interface KnownPages {}
export type PagePath = KnownPages extends { path: infer Path extends string } ? `/${Path}` : string

export type Target =
  PagePath | `${PagePath}?${string}` | { path: PagePath; query?: Query } | { name: string; params?: Query }

export interface NavOptions {
  /** By a link from outside, not from the page below. */
  linked?: boolean
  success?(opened: { channel: PageChannel; page: PageInstance }): void
  fail?(error: PlatformError): void
  events?: Record<string, (payload: any) => void> // eslint-disable-line typescript/no-explicit-any
}
