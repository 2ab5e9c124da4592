/** The page stack: everything that opens, replaces or closes a page goes through it. */
import { inject, markRaw, nextTick, onScopeDispose, reactive, shallowReactive, shallowRef, type Component } from 'vue'
import { channelPair, type PageChannel } from './channel'
import { closeTopDialog, toast, type ToastOptions } from './dialogs'
import { PlatformError } from './failure'
import { closeTopOverlay, pageKey } from './overlays'
import { copyQuery, readQuery, splitAddress, writeQuery, type Query } from './query'
import { keyboard } from './screen'

export { pageKey }
export type { Query }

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
  /** What other pages may call on this one, when it offers it. */
  readonly ops: Record<string, (...args: any[]) => unknown> // eslint-disable-line typescript/no-explicit-any
  /** This page's end of the channel to its opener. */
  readonly channel: PageChannel
  readonly record: PageRecord
  readonly bar: { title: string; buttons: BarButton[]; input: string }
  /** What is under way on it; the last one shows. */
  readonly busy: { title: string; mask: boolean }[]
  /** The element that the page scrolls in. */
  body?: HTMLElement
  /** How it is looked at, told by its parts: a tab, a filter, a word. */
  readonly views: Map<string, () => unknown>
  /** The same from before a reload, until its part takes it. */
  readonly lastViews: Record<string, unknown>
}

/** What a page is opened by again after a reload. */
export interface PageTrace {
  address: string
  views: Record<string, unknown>
}

interface OpenPage extends PageInstance {
  component: Component
  hooks: { [K in keyof PageHooks]?: PageHooks[K][] }
  shown: boolean
}

/** The app adds `path`, the paths of its table, so that a link to no page does not compile. @public */
// eslint-disable-next-line typescript/no-empty-object-type
export interface KnownPages {}
export type PagePath = KnownPages extends { path: infer Path extends string } ? `/${Path}` : string

export type Target =
  PagePath | `${PagePath}?${string}` | { path: PagePath; query?: Query } | { name: string; params?: Query }

export interface NavOptions {
  success?(opened: { channel: PageChannel; page: PageInstance }): void
  fail?(error: PlatformError): void
  events?: Record<string, (payload: any) => void> // eslint-disable-line typescript/no-explicit-any
}

type Redirect = Target
type Guard = (
  to: PageRecord,
  from: PageInstance | undefined,
  query: Query,
) => Redirect | void | Promise<Redirect | void>

/** What the app plugs in: its page table, its guard and its error hook. */
export const router = {
  table: [] as readonly PageRecord[],
  guard: (() => {}) as Guard,
  /** Type 3: a back with no page to go back to. Type 2: a page that could not be opened. */
  onError: (_error: { type: number; level: number; error?: PlatformError }): void => {},
  /** True while a navigation is under way. */
  $lockStatus: false,
}

export const stack = shallowReactive<OpenPage[]>([])
/** The page whose code is being fetched, when that takes a while. */
export const opening = shallowRef(false)

const byPath = new Map<string, PageRecord>()
export function setPageTable(table: readonly PageRecord[]): void {
  router.table = table
  byPath.clear()
  for (const record of table) byPath.set(record.path, record)
}

export const pageRecord = (path: string): PageRecord | undefined =>
  byPath.get(splitAddress(path).path.replace(/^\//, ''))

/** For an address from outside: whether it names a page. */
export const isPageAddress = (address: string): address is Extract<Target, string> => pageRecord(address) !== undefined

/** The pages that lay under the first open one before a reload: a back opens the last of them anew. */
export const resting = shallowReactive<PageTrace[]>([])

const traceOf = ({ route, rawQuery, views, lastViews }: PageInstance): PageTrace => ({
  address: `/${route}${rawQuery && `?${rawQuery}`}`,
  views: { ...lastViews, ...Object.fromEntries([...views].map(([name, read]) => [name, read()])) },
})
export const pageTraces = (): PageTrace[] => [...resting, ...stack.map(traceOf)]

export const openPages = (): readonly PageInstance[] => stack
export const currentPage = (): PageInstance | undefined => stack.at(-1)

// ---------- hooks ----------

/** The page that the calling component belongs to. */
export function usePage(): PageInstance {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() needs a component on a page')
  return page
}

const hook =
  <K extends keyof PageHooks>(name: K) =>
  (call: PageHooks[K]): void => {
    const { hooks } = usePage() as OpenPage
    hooks[name] = [...(hooks[name] ?? []), call] as OpenPage['hooks'][K]
    // A tab may go long before its page.
    onScopeDispose(() => (hooks[name] = hooks[name]?.filter((one) => one !== call) as OpenPage['hooks'][K]))
  }

/** Page hooks, for the setup of a page or of a component on it. A component that is created after its page
 *  was loaded and shown hears the later shows only. */
export const onLoad = hook('load')
export const onShow = hook('show')
export const onReady = hook('ready')
export const onHide = hook('hide')
export const onUnload = hook('unload')
export const onReachBottom = hook('reachBottom')
export const onPageScroll = hook('pageScroll')
export const onBarButtonTap = hook('barButtonTap')
export const onBackPress = hook('backPress')

export function runHook<K extends keyof PageHooks>(page: PageInstance, name: K, ...args: Parameters<PageHooks[K]>) {
  let held = false
  for (const call of (page as OpenPage).hooks[name] ?? []) {
    try {
      held = (call as (...args: unknown[]) => unknown)(...args) === true || held
    } catch (error) {
      reportError(error)
    }
  }
  return held
}

export function showPage(page: PageInstance | undefined): void {
  const open = page as OpenPage | undefined
  if (!open || open.shown) return
  open.shown = true
  runHook(open, 'show')
}

export function hidePage(page: PageInstance | undefined): void {
  const open = page as OpenPage | undefined
  if (!open?.shown) return
  open.shown = false
  runHook(open, 'hide')
}

function unload(page: OpenPage): void {
  hidePage(page)
  runHook(page, 'unload')
}

// ---------- navigation ----------

interface Destination {
  record: PageRecord
  query: Query
  rawQuery: string
}

function resolve(target: Target): Destination {
  if (typeof target === 'object' && 'name' in target) {
    const record = router.table.find((one) => one.name === target.name)
    if (!record) throw new PlatformError(`navigate:fail no page is named "${target.name}"`, 404)
    const query = copyQuery(target.params)
    return { record, query, rawQuery: writeQuery(query) }
  }
  const { path, rawQuery } = splitAddress(typeof target === 'string' ? target : target.path)
  const record = pageRecord(path)
  if (!record) throw new PlatformError(`navigate:fail page "${path}" is not found`, 404)
  const own = readQuery(rawQuery)
  if (typeof target === 'string' || !target.query) return { record, query: own, rawQuery }
  const query = { ...own, ...copyQuery(target.query) }
  return { record, query, rawQuery: writeQuery(query) }
}

let ids = 0
async function create({ record, query, rawQuery }: Destination, options: NavOptions, lastViews = {}) {
  const slow = setTimeout(() => (opening.value = true), 200)
  const component = await record
    .load()
    .catch((error: Error) => {
      throw new PlatformError(`navigate:fail ${error.message}`, 503)
    })
    .finally(() => {
      clearTimeout(slow)
      opening.value = false
    })
  const ends = channelPair(options.events)
  const page: OpenPage = {
    ...movesOf(() => page),
    id: ++ids,
    route: record.path,
    query,
    rawQuery,
    ops: {},
    channel: ends.opened,
    record,
    bar: reactive({
      title: record.title ?? 'Quorvi',
      buttons: (record.window.buttons ?? []).map((button) => ({ ...button })),
      input: '',
    }),
    busy: shallowReactive([]),
    component: markRaw(component),
    hooks: {},
    shown: false,
    views: new Map(),
    lastViews,
  }
  return { page, channel: ends.opener }
}

let last: Promise<unknown> = Promise.resolve()
let pendingPush = ''

/** Navigations run one after another; a call made while one is under way waits, it is never dropped. */
function queue(run: () => Promise<void | false>, fail?: (error: PlatformError) => void): Promise<boolean> {
  const done = last.then(async () => {
    router.$lockStatus = true
    try {
      return (await run()) !== false
    } catch (error) {
      const known = error instanceof PlatformError
      if (!known) reportError(error) // a caller's callback, not the navigation
      const failure = known ? error : new PlatformError(String(error))
      router.onError({ type: 2, level: 1, error: failure })
      fail?.(failure)
      return false
    } finally {
      router.$lockStatus = false
    }
  })
  last = done
  return done
}

/** Closes the top pages and puts the target, or what the guard makes of it, on the rest. */
async function open(target: Target, options: NavOptions, close: () => number, lastViews?: object): Promise<void> {
  let destination = resolve(target)
  const redirect = await router.guard(destination.record, currentPage(), destination.query)
  if (redirect) destination = resolve(redirect)
  const { page, channel } = await create(destination, redirect ? {} : options, lastViews)
  const wanted = destination.record.window.alone ? Infinity : close()
  const closing = Math.min(wanted, stack.length)
  if (wanted > closing) resting.splice(closing - wanted)
  if (closing) {
    for (let n = 0; n < closing; n++) unload(stack.at(-1 - n)!)
    stack.splice(stack.length - closing, closing)
    await nextTick() // the old pages' listeners are gone before the new page is created
  } else hidePage(currentPage())
  stack.push(page)
  await nextTick()
  if (!redirect) options.success?.({ channel, page })
}

/** Opens the target on top. Resolves to false when it could not be opened. */
export function push(target: Target, options: NavOptions = {}): Promise<boolean> {
  const key = JSON.stringify(target)
  if (key === pendingPush) return last.then(() => true) // a double tap
  pendingPush = key
  readyKeyboard(target)
  return queue(() => open(target, options, () => 0), options.fail).finally(() => {
    if (pendingPush === key) pendingPush = ''
  })
}

const reopen = ({ address, views }: PageTrace) => open(address as Target, {}, () => stack.length, views)

/** Opens the last of these pages; the others come with the way back. */
export const resume = (traces: PageTrace[]): Promise<boolean> =>
  queue(() => {
    resting.splice(0, Infinity, ...traces.slice(0, -1))
    return reopen(traces.at(-1)!)
  })

/** Closes every page and opens the target as the only one. */
export const replaceAll = (target: Target, options: NavOptions = {}): Promise<boolean> =>
  queue(() => open(target, options, () => Infinity), options.fail)

/** Closes the top pages. */
export const back = (count = 1, options: BackOptions = {}, from: BackSource = 'call'): Promise<boolean> =>
  queue(() => closeTop(count, options, from))

async function closeTop(count: number, options: BackOptions, from: BackSource): Promise<void> {
  const top = currentPage()
  if (!top) return
  if (from === 'system' && (closeTopDialog() || closeTopOverlay(top))) return
  if (runHook(top, 'backPress', from)) return
  const further = Math.max(count, 1) - stack.length + 1
  if (further > 0 && resting.length) {
    await reopen(resting.splice(-further)[0]!)
    return options.success?.(currentPage()!)
  }
  if (stack.length < 2) {
    router.onError({ type: 3, level: 1 })
    return
  }
  const closing = Math.min(Math.max(count, 1), stack.length - 1)
  const target = stack.at(-1 - closing)!
  const redirect = await router.guard(target.record, top, target.query)
  // A guest whose session ended on a guarded page leaves it for good, or the way back would never end.
  if (redirect) return open(redirect, {}, () => closing + 1)
  for (let n = 0; n < closing; n++) unload(stack.at(-1 - n)!)
  stack.splice(stack.length - closing, closing)
  await nextTick()
  showPage(target)
  options.success?.(target)
}

/** Closes a page under what its user has opened since. False when the user has closed it already. */
async function closeCovered(page: OpenPage, count = 1, { success }: BackOptions = {}): Promise<false | void> {
  const at = stack.indexOf(page)
  if (at < 0) return false
  // The first page stays: it is the way out of the others.
  const first = Math.max(at - count + 1, Math.min(at, 1))
  const closed = stack.slice(first, at + 1)
  for (const one of closed.toReversed()) unload(one)
  stack.splice(first, closed.length)
  await nextTick()
  if (first) success?.(stack[first - 1]!)
}

function readyKeyboard(target: Target): void {
  const path = typeof target === 'string' ? target : 'path' in target && target.path
  if (path && pageRecord(path)?.window.typing) keyboard.ready()
}

function movesOf(self: () => OpenPage): PageMoves {
  const inUse = () => currentPage() === self()
  return {
    inUse,
    say: (title, icon = 'none') => void (inUse() && toast({ title, icon })),
    push(target, options = {}) {
      readyKeyboard(target)
      return queue(async () => inUse() && open(target, options, () => 0), options.fail)
    },
    replace: (target, options = {}, count = 1) =>
      queue(() => (inUse() ? open(target, options, () => count) : closeCovered(self(), count)), options.fail),
    replaceAll: (target, options = {}) =>
      queue(() => (inUse() ? open(target, options, () => Infinity) : closeCovered(self())), options.fail),
    back: (count = 1, options = {}, from = 'call') =>
      queue(() => (inUse() ? closeTop(count, options, from) : closeCovered(self(), count, options))),
    showBusy(title = '', { mask = true } = {}) {
      const { busy } = self()
      const one = { title, mask }
      busy.push(one)
      return () => void (busy.includes(one) && busy.splice(busy.indexOf(one), 1))
    },
  }
}

// ---------- the page's window ----------

/** Bar settings of a page, from any component on it; a hidden page changes its own bar only. */
export function useBar() {
  const { bar } = usePage()
  return {
    setBarTitle: (title: string) => void (bar.title = title),
    setBarButton: (index: number, change: { text?: string; width?: number }) => {
      if (bar.buttons[index]) Object.assign(bar.buttons[index], change)
    },
  }
}

/** An offset beyond the end goes to the end. */
export const scrollPageTo = ({ scrollTop, duration = 300 }: { scrollTop: number; duration?: number }) =>
  currentPage()?.body?.scrollTo({ top: scrollTop, behavior: duration > 0 ? 'smooth' : 'instant' })
