/** The page stack: everything that opens, replaces or closes a page goes through it. */
import { inject, markRaw, nextTick, onScopeDispose, reactive, shallowReactive, shallowRef, type Component } from 'vue'
import { createChannel } from './channel'
import { closeTopDialog, toast } from './dialogs'
import { cancelled, PlatformError } from './failure'
import { closeTopOverlay, pageKey } from './overlays'
import type {
  PageRecord,
  PageHooks,
  BackSource,
  BackOptions,
  PageMoves,
  PageInstance,
  PagePath,
  PageTrace,
  Target,
  NavOptions,
} from './page'
import { copyQuery, readQuery, splitAddress, writeQuery, type Query } from './query'
import { keyboard } from './keyboard'

export { pageKey }
export type * from './page'
export type { Query }

interface OpenPage extends PageInstance {
  component: Component
  hooks: { [K in keyof PageHooks]?: PageHooks[K][] }
  shown: boolean
  left?: boolean
}

type Redirect = Target
type Guard = (
  to: PageRecord,
  from: PageInstance | undefined,
  query: Query,
) => Redirect | void | Promise<Redirect | void>

export const router = {
  table: [] as readonly PageRecord[],
  guard: (() => {}) as Guard,
  /** Type 3: a back with no page to go back to. Type 2: any other failure. */
  onError: (_error: { type: number; level: number; error?: PlatformError }): void => {},
  /** True while a navigation is under way. */
  $lockStatus: false,
}

export const stack = shallowReactive<OpenPage[]>([])
/** Set while the next page's code is being fetched. If it is a function, it cancels the opening. */
export const opening = shallowRef<boolean | (() => void)>(false)

const byPath = new Map<string, PageRecord>()
export function setPageTable(table: readonly PageRecord[]): void {
  router.table = table
  byPath.clear()
  for (const record of table) byPath.set(record.path, record)
}

export const pageRecord = (path: string): PageRecord | undefined =>
  byPath.get(splitAddress(path).path.replace(/^\//, ''))

export const isPageAddress = (address: string): address is Extract<Target, string> => pageRecord(address) !== undefined

/** After a reload, the app opens only the top page. The pages below it stay in this list until the user goes back to
 *  them. */
export const unopenedPages = shallowReactive<PageTrace[]>([])

/** The records in a page's query: an address can't carry them. */
export function recordsIn(query: Query): Query | undefined {
  const records = Object.entries(query).filter(([, value]) => typeof value === 'object')
  return records.length ? Object.fromEntries(records) : undefined
}
const traceOf = ({ route, rawQuery, query, views, lastViews, linked }: PageInstance): PageTrace => ({
  address: `/${route}${rawQuery && `?${rawQuery}`}`,
  records: recordsIn(query),
  views: { ...lastViews, ...Object.fromEntries([...views].map(([name, read]) => [name, read()])) },
  linked,
})
export const pageTraces = (): PageTrace[] => [...unopenedPages, ...stack.map(traceOf)]
/** The page that `push` opens, while its code is still loading. Otherwise empty. It is stored with the open pages, so
 *  that a reload opens it. */
export let comingPage: PageTrace[] = []

export const openPages = (): readonly PageInstance[] => stack
export const pageAndBelow = (page: PageInstance): Pick<PageInstance, 'route' | 'query'>[] => {
  const closed = unopenedPages.map(({ address }) => splitAddress(address))
  const below = closed.map(({ path, rawQuery }) => ({ route: path.slice(1), query: readQuery(rawQuery) }))
  return [...below, ...stack.slice(0, stack.indexOf(page as OpenPage) + 1)].toReversed()
}
export const currentPage = (): PageInstance | undefined => stack.at(-1)

/** Returns a function that tells whether the user is still on the same page and hasn't turned to anything else there,
 *  such as a popup or another of the page's own tabs. */
export function stayChecker(): () => boolean {
  const page = currentPage()
  const moves = page?.moves
  return () => page === currentPage() && page?.moves === moves
}

// ---------- hooks ----------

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
    // The component may be unmounted long before the page closes, for example when the user leaves a tab.
    onScopeDispose(() => (hooks[name] = hooks[name]?.filter((one) => one !== call) as OpenPage['hooks'][K]))
  }

/** The page's child components are created after `load` and the first `show`, and miss both. */
export const onLoad = hook('load')
export const onShow = hook('show')
/** Runs when the page's data may be outdated: when the user returns to the page or the app, when a tapped notice
 *  leads to this page, or when the server accepts a change from a page that has closed meanwhile. */
export const onReturn = hook('return')
export const onReady = hook('ready')
export const onHide = hook('hide')
export const onUnload = hook('unload')
export const onReachBottom = hook('reachBottom')
export const onPageScroll = hook('pageScroll')
export const onBarButtonTap = hook('barButtonTap')
export const onBackPress = hook('backPress')

export function runHook<K extends keyof PageHooks>(page: PageInstance, name: K, ...args: Parameters<PageHooks[K]>) {
  for (const call of (page as OpenPage).hooks[name] ?? []) {
    try {
      if ((call as (...args: unknown[]) => unknown)(...args) === true && name === 'backPress') return true
    } catch (error) {
      reportError(error)
    }
  }
  return false
}

export function showPage(page: PageInstance | undefined): void {
  const open = page as OpenPage | undefined
  if (!open || open.shown) return
  open.shown = true
  runHook(open, 'show')
  if (open.left) runHook(open, 'return')
}

/** Call this when the server has accepted a change from `page`. `useAct` does so itself. If `page` has closed
 *  meanwhile, this runs the `return` hooks of the page that is now on top, so that it reloads its data. */
export function changeSucceeded(page: PageInstance | undefined): void {
  if (page) page.earlier.value = 'saved'
  const top = currentPage()
  if (page && top && !openPages().includes(page)) runHook(top, 'return')
}

export function hidePage(page: PageInstance | undefined): void {
  const open = page as OpenPage | undefined
  if (!open?.shown) return
  open.shown = false
  open.left = true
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

type Reopened = Pick<OpenPage, 'lastViews' | 'above' | 'linked'>

let ids = 0
async function create(
  { record, query, rawQuery }: Destination,
  options: NavOptions,
  onTop: boolean,
  reopened?: Reopened,
) {
  if (onTop) comingPage = [{ address: `/${record.path}?${rawQuery}`, records: recordsIn(query), views: {} }]
  const component = await new Promise<Component>((arrived, reject) => {
    opening.value = onTop ? () => reject(cancelled('navigate')) : true
    record.load().then(arrived, reject)
  }).finally(() => {
    opening.value = false
    comingPage = []
  })
  const page: OpenPage = {
    ...movesOf(() => page),
    id: ++ids,
    route: record.path,
    query,
    rawQuery,
    linked: options.linked,
    ops: {},
    channel: createChannel(options.events),
    record,
    bar: reactive({
      title: record.title ?? 'Quorvi',
      buttons: (record.window.buttons ?? []).map((button) => ({ ...button })),
      input: '',
    }),
    finished: shallowRef(false),
    earlier: shallowRef(),
    busy: shallowReactive([]),
    component: markRaw(component),
    hooks: {},
    shown: false,
    moves: 0,
    views: new Map(),
    lastViews: {},
    ...reopened,
  }
  return page
}

let last: Promise<unknown> = Promise.resolve()
let pendingPush = ''

function queue(run: () => Promise<void | false>, fail?: (error: PlatformError) => void): Promise<boolean> {
  const done = last.then(async () => {
    router.$lockStatus = true
    try {
      return (await run()) !== false
    } catch (error) {
      const isFailure = error instanceof PlatformError
      if (!isFailure) reportError(error) // a caller's callback, not the navigation
      const failure = isFailure ? error : new PlatformError(String(error))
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

/** `close` tells how many pages to close from the top. */
async function open(target: Target, options: NavOptions, close?: () => number, reopened?: Reopened): Promise<void> {
  let destination = resolve(target)
  const redirect = await router.guard(destination.record, options.linked ? undefined : currentPage(), destination.query)
  if (redirect) destination = resolve(redirect)
  const page = await create(destination, redirect ? {} : options, !close && stack.length > 0, reopened)
  const wanted = destination.record.window.alone ? Infinity : (close?.() ?? 0)
  const closing = Math.min(wanted, stack.length)
  if (wanted > closing) unopenedPages.splice(closing - wanted)
  if (closing) {
    for (let n = 0; n < closing; n++) unload(stack.at(-1 - n)!)
    stack.splice(stack.length - closing, closing)
    await nextTick() // the old pages' listeners are gone before the new page is created
  } else hidePage(currentPage())
  stack.push(page)
  await nextTick()
  if (!redirect) options.success?.(page)
}

/** Resolves to true even when the login page opens in place of the target. */
export function push(target: Target, options: NavOptions = {}): Promise<boolean> {
  const key = JSON.stringify(target)
  if (key === pendingPush) return last.then(() => true) // a double tap
  pendingPush = key
  readyKeyboard(target)
  return queue(() => open(target, options), options.fail).finally(() => {
    if (pendingPush === key) pendingPush = ''
  })
}

const reopen = ({ address, records, views, linked }: PageTrace, above?: OpenPage) =>
  open({ path: address as PagePath, query: records }, {}, () => stack.length, { lastViews: views, above, linked })

/** Opens the last of these pages. The others are opened when the user goes back to them. */
export const reopenPages = (traces: PageTrace[]): Promise<boolean> =>
  queue(() => {
    unopenedPages.splice(0, Infinity, ...traces.slice(0, -1))
    return reopen(traces.at(-1)!)
  })

export const replaceAll = (target: Target, options: NavOptions = {}): Promise<boolean> =>
  queue(() => open(target, options, () => Infinity), options.fail)

/** Closes pages as soon as earlier navigations have ended. But while a page that `push` opens is still loading, the
 *  phone's back button cancels the loading at once. */
export function back(count = 1, options: BackOptions = {}, from: BackSource = 'call'): Promise<boolean> {
  const giveUp = opening.value
  if (from !== 'system' || typeof giveUp !== 'function') return queue(() => closeTop(count, options, from))
  giveUp()
  return last.then(() => true)
}

async function closeTop(count: number, options: BackOptions, from: BackSource): Promise<void> {
  const top = currentPage()
  if (!top) return
  if (from === 'system' && (closeTopDialog() || closeTopOverlay(top))) return
  if (runHook(top, 'backPress', from)) return
  return goDown(top, Math.max(count, 1), options)
}

async function goDown(top: PageInstance, count: number, options: BackOptions): Promise<void> {
  const further = count - stack.length + 1
  if (further > 0 && unopenedPages.length) {
    const below = unopenedPages.splice(-further)[0]!
    const redirect = await router.guard(pageRecord(below.address)!, top, {})
    if (redirect && resolve(redirect).record === top.record) return goDown(top, 1, options)
    await reopen(below, stack[0])
    return options.success?.(currentPage()!)
  }
  if (stack.length < 2) {
    router.onError({ type: 3, level: 1 })
    return
  }
  const closing = Math.min(count, stack.length - 1)
  const target = stack.at(-1 - closing)!
  const redirect = await router.guard(target.record, top, target.query)
  // If `target` needs a login and the session has ended, the login page opens in place of `target`.
  if (redirect) {
    if (resolve(redirect).record !== top.record) return open(redirect, {}, () => closing + 1)
    // `top` is the login page itself, and the user leaves it without logging in. `target` needs a login, so it closes,
    // too.
    if (closing < stack.length - 1 || unopenedPages.length) return goDown(top, closing + 1, options)
    return router.onError({ type: 3, level: 1 })
  }
  for (let n = 0; n < closing; n++) unload(stack.at(-1 - n)!)
  stack.splice(stack.length - closing, closing)
  await nextTick()
  showPage(target)
  options.success?.(target)
}

async function closeCovered(page: OpenPage, count = 1, { success }: BackOptions = {}): Promise<false | void> {
  const at = stack.indexOf(page)
  if (at < 0) return false
  // Closes `page` and up to `count - 1` pages below it. The stack's bottom page closes only if it is `page` itself.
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
  const finish: typeof queue = (run, fail) => {
    self().finished.value = true
    return queue(run, fail)
  }
  return {
    inUse,
    say: (title, icon = 'none') => void (inUse() && toast({ title, icon })),
    push(target, options = {}) {
      readyKeyboard(target)
      return queue(async () => inUse() && open(target, options), options.fail)
    },
    replace: (target, options = {}, count = 1) =>
      finish(async () => {
        if (!inUse()) return closeCovered(self(), count)
        try {
          await open(target, options, () => count)
        } catch (failure) {
          // Even if the next page can't be opened, this page closes, so that the user can't send its form twice.
          if (inUse()) await closeTop(count, {}, 'call')
          throw failure
        }
      }, options.fail),
    replaceAll: (target, options = {}) =>
      finish(() => (inUse() ? open(target, options, () => Infinity) : closeCovered(self())), options.fail),
    back: (count = 1, options = {}, from = 'call') =>
      (from === 'call' ? finish : queue)(() =>
        inUse() ? closeTop(count, options, from) : closeCovered(self(), count, options),
      ),
    showBusy(title = '', { mask = true } = {}) {
      const { busy } = self()
      const one = { title, mask }
      busy.push(one)
      return () => void (busy.includes(one) && busy.splice(busy.indexOf(one), 1))
    },
  }
}

// ---------- the page's window ----------

/** Changes the title bar of the calling component's page, even while another page is on top. */
export function useBar() {
  const { bar } = usePage()
  return {
    setBarTitle: (title: string) => void (bar.title = title),
    setBarButton: (index: number, change: { text?: string; width?: number }) => {
      if (bar.buttons[index]) Object.assign(bar.buttons[index], change)
    },
  }
}

export const scrollPageTo = ({ scrollTop, duration = 300 }: { scrollTop: number; duration?: number }) =>
  currentPage()?.body?.scrollTo({ top: scrollTop, behavior: duration > 0 ? 'smooth' : 'instant' })
