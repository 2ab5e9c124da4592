/** Keeps what the user types on a page, so that it survives a reload. The kept input is deleted when it is sent or
 *  given up, and at a logout. */
import { effectScope, inject, isRef, onScopeDispose, watch, type Ref } from 'vue'
import { fitsKeepalive } from '@/platform/network'
import type { BackSource } from '@/platform/page'
import { onBackPress, openPages, pageKey, unopenedPages, usePage, type PageInstance } from '@/platform/pages'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import type { Id } from '@/model/answer'
import { lastTyped } from '@/platform/typed'
import { KEPT_INPUT_PREFIX, tabUserId, tabStay } from '@/store/session'
import { changesOf } from '@/utils/changesOf'
import { pause } from '@/utils/pause'
import { actingAgency, ownId } from './account/self'
import { runningActions } from './action'
import { restoredState } from './view'

interface KeptOptions<T> extends Pick<InputOptions, 'query' | 'silent' | 'edits'> {
  /** Fields that must not be written to the browser's storage, such as identity and bank numbers. */
  secret?: readonly (keyof T & string)[]
  /** True if the input isn't to be kept, for example once it was sent. */
  sent?(): boolean
}

const inputsOf = (user: Id): string => `${KEPT_INPUT_PREFIX}${user}:`
/** The start of the storage keys of the user's kept input. The `uuid` of the user's membership in an agency, the form's
 *  name, the page's address and the input's id follow, separated by colons. The `uuid` and the address may be empty. */
export const ownInputs = (): string => inputsOf(ownId() ?? tabUserId())
const GUEST = inputsOf('')
/** Whether there is stored input that outlasts its tab. With `form` only storage keys that contain this text count. */
export const hasKeptInput = (form = ''): boolean =>
  Boolean(
    withPhoneStorage((kept) => Object.keys(kept).some((key) => key.startsWith(ownInputs()) && key.includes(form))),
  )

/** The id at the end of a storage key. One form can have several kept inputs, for example one that is still being
 *  sent. */
const idIn = (key: string) => Number(key.slice(key.lastIndexOf(':') + 1))
const placeIn = (key: string) => key.slice(0, key.lastIndexOf(':'))
let latest = 0

export function readKept<T>(key: string, storage: Storage): T | undefined {
  try {
    return (JSON.parse(storage.getItem(key) ?? 'null') as T | null) ?? undefined
  } catch {
    return undefined
  }
}

const INPUTS = 'inputs'
type Ids = Record<string, number>
/** The ids of the inputs on a page, by name. After a reload they tell which stored inputs belong to the page. */
export function inputsOn({ views, lastViews }: PageInstance): Ids {
  const ids = (views.get(INPUTS)?.() ?? lastViews[INPUTS] ?? {}) as Ids
  views.set(INPUTS, () => ids)
  return ids
}
/** The ids of what the user typed on pages that are still closed after a reload. Such a page opens again when the user
 *  goes back to it. Until then no other page may take its text. */
const unopenedInputs = () => unopenedPages.flatMap(({ views }) => Object.values((views[INPUTS] ?? {}) as Ids))
export const hasInputBelow = (): boolean =>
  Boolean(withTabStorage((kept) => Object.keys(kept).some((key) => unopenedInputs().includes(idIn(key)))))

/** The ids of inputs that no other form may restore, such as those of open forms. */
const inUse = new Set<number>()

interface HoldOptions {
  address?: string
  /** The ids of the page's inputs, if there is a page. */
  shown?: Ids
  /** Whether the input is kept if the tab is closed while the form is open. True by default. */
  outlasts?(): boolean
  /** True if the input of an earlier visit is only offered, not filled in. This earlier input keeps its storage key,
   *  and new input gets another key. */
  waits?: boolean
}

/** Stores the result of `read` whenever the tab is hidden or closed, and when the returned function `leave` is called.
 *  The returned `kept` is earlier input that the form should fill in. */
export function holdInput<T>(
  name: string,
  read: () => T | undefined,
  { address = '', shown = {}, outlasts = () => true, waits }: HoldOptions = {},
) {
  const [own, stay] = [ownInputs(), tabStay()]
  const agency = actingAgency()?.uuid ?? ''
  // What a guest has typed belongs to the user who logs in.
  const places = (agency ? [own + agency] : [own, GUEST]).map((owner) => `${owner}:${name}:${address}`)
  const free = [withTabStorage, withPhoneStorage]
    .flatMap((within) => within((kept) => Object.keys(kept)) ?? [])
    .filter((key) => places.includes(placeIn(key)) && !inUse.has(idIn(key)))
    .toSorted((a, b) => idIn(b) - idIn(a))
  const last =
    free.find((key) => idIn(key) === shown[name]) ?? free.find((key) => !unopenedInputs().includes(idIn(key)))
  const has = (kept: Storage) => last !== undefined && kept.getItem(last) !== null
  const lasts = !withTabStorage(has) && withPhoneStorage(has)
  latest = Math.max(latest + 1, Date.now())
  const key = last && !lasts ? last : `${places[0]}:${latest}`
  const id = idIn(key)
  shown[name] = id
  inUse.add(id)
  const move = (from: typeof withTabStorage, to: typeof withTabStorage, old = key) =>
    from((left) =>
      to((storage) => {
        const text = left.getItem(old)
        if (text === null) return
        storage.setItem(key, text)
        left.removeItem(old)
      }),
    )
  // The first tab that fills in stored input moves it from `localStorage` to its own `sessionStorage`. So no other tab
  // fills it in, too.
  const offered = lasts && waits ? last : undefined
  if (last && !offered) move(withPhoneStorage, withTabStorage, last)
  const kept = withTabStorage((storage) => readKept<T>(key, storage))
  function store(value?: T, waits = false) {
    const put = (storage: Storage) =>
      value === undefined ? storage.removeItem(key) : storage.setItem(key, JSON.stringify(value))
    withTabStorage(put)
    if (waits || value === undefined) withPhoneStorage(put)
  }
  function keep(event?: Event) {
    // Forms that were opened before a logout no longer store their input. A switch between the user's own identities
    // isn't a logout.
    if (stay === tabStay() && [ownInputs(), GUEST].includes(own))
      // `pagehide` doesn't tell whether the tab closes or reloads. Input that should outlast a closed tab is therefore
      // stored in `localStorage`, too, and not only in the tab's `sessionStorage`.
      store(read(), event?.type === 'pagehide' && outlasts())
  }
  const listening = new AbortController()
  // The input is also stored when the tab is hidden: a phone may end a hidden tab without any further event.
  for (const event of ['pagehide', 'visibilitychange']) addEventListener(event, keep, { signal: listening.signal })
  function end() {
    listening.abort()
    inUse.delete(id)
  }
  /** Keeps the input for the next visit. With `stays` it also survives the end of the tab. */
  function leave(stays = false) {
    keep()
    end()
    if (stays) move(withTabStorage, withPhoneStorage)
  }
  function drop() {
    end()
    store()
  }
  /** Deletes the earlier input that the page offers to restore. With `all` it deletes all input that earlier visits
   *  have left for this form. */
  const forgetEarlier = (all = false) =>
    withPhoneStorage((storage) => {
      for (const earlier of free) if (all || earlier === offered) storage.removeItem(earlier)
    })
  return { id, kept, lasts, offered: offered && idIn(offered), leave, drop, forgetEarlier }
}

function underWay(page: PageInstance): Promise<unknown> | undefined {
  const own = [...runningActions].filter((one) => one.page === page)
  return own.length ? Promise.allSettled(own.map(({ work }) => work)) : undefined
}

type FileStates = () => readonly { status: 'uploading' | 'success' | 'failed' }[]
const uploads = new WeakMap<PageInstance, Set<FileStates>>()

/** Tells the page about the files of an upload field. */
export function reportUploads(files: FileStates): void {
  const page = inject(pageKey, undefined)
  if (!page) return
  const all = uploads.get(page) ?? new Set()
  uploads.set(page, all.add(files))
  onScopeDispose(() => all.delete(files))
}

export const FILES_FAILED = '有文件上传失败，请重试或删除'
const hasFiles = (page: PageInstance, state: 'uploading' | 'failed') =>
  [...(uploads.get(page) ?? [])].some((files) => files().some(({ status }) => status === state))
export const hasFailedFiles = (page?: PageInstance) => Boolean(page && hasFiles(page, 'failed'))

const waiting = new WeakSet<PageInstance>()
/** Goes back once the page's files are uploaded, since only uploaded files can be kept. If the user goes back again
 *  meanwhile, the page closes at once, without the unfinished files. */
async function leaveWithFiles(page: PageInstance, from: BackSource): Promise<void> {
  waiting.add(page)
  // Tells `stayChecker` that the user is leaving.
  page.moves++
  const ended = page.showBusy('正在上传中...')
  // `page.busy` has further entries while other work runs, such as the check of an identity card.
  while (hasFiles(page, 'uploading') || page.busy.length > 1) await pause(50)
  ended()
  await pause()
  waiting.delete(page)
  if (!hasFailedFiles(page)) void page.back(1, {}, from)
}

interface InputOptions {
  /** Identifies the input in place of the page's query, for pages whose query differs at the next visit. */
  query?: string
  /** Keeps the input even if the user leaves the page while the input is being sent. Once the server has accepted the
   *  input, the caller must delete it, as `forget` in `publish/progress.ts` does. */
  goesOn?: boolean
  /** Restores the input without telling the user, and keeps it only until the tab is closed. */
  silent?: boolean
  /** The form edits a stored record. Unsent input from an earlier visit is then filled in only after a tap on "恢复".
   *  Otherwise the user could save old edits without noticing them. */
  edits?: boolean
}

/** Stores the unsent input of a page, which `read` returns. Returns earlier input that the page should now fill in. */
export function keptInput<T>(
  name: string,
  read: () => T | undefined,
  { query, goesOn, silent, edits }: InputOptions = {},
): T | undefined {
  const page = usePage()
  const address = `${page.route}?${query ?? page.rawQuery}`
  const isTouched = (): boolean => kept !== undefined || lastTyped(page) > 0
  const outlasts = () => !silent && isTouched()
  const { fills } = page
  const waits = !(fills ?? !edits) && !silent
  const hold = { address, shown: inputsOn(page), outlasts, waits }
  const { kept, lasts, offered, leave, drop, forgetEarlier } = holdInput(name, read, hold)
  const wasFilled = restoredState(`filled ${name}`, () => page.earlier.value === 'filled')
  if (offered) page.earlier.value = fills === false ? 'givenUp' : 'offered'
  else if (kept !== undefined && (lasts || wasFilled)) page.earlier.value = 'filled'
  // Once a change is saved, the changes of earlier visits are no longer offered. The user may leave the page before the
  // server's answer, so the watcher has a scope of its own.
  const isSaved = () => page.earlier.value === 'saved'
  effectScope(true).run(() => watch(isSaved, (saved) => saved && forgetEarlier(edits), { flush: 'sync' }))
  const end = () => page.earlier.value === 'givenUp' && forgetEarlier()
  addEventListener('pagehide', end)
  onBackPress((from) => {
    if (from === 'call' || waiting.has(page) || !hasFiles(page, 'uploading')) return false
    void leaveWithFiles(page, from)
    return true
  })
  onScopeDispose(() => {
    const sending = underWay(page)
    const reopens = page.fills !== fills
    const isLeft = !page.finished.value && (reopens || !openPages().includes(page))
    // After a tap on "恢复" the page is built anew with the offered input, not with what was typed since.
    if (reopens && offered) hold.shown[name] = offered
    removeEventListener('pagehide', end)
    if (!sending) end()
    if (sending ? goesOn : isLeft && (silent || isTouched())) return leave(!silent)
    if (!sending || page.finished.value) return drop()
    // The browser completes a small request even if the app is closed now, so its input can be deleted at once. The
    // input of a larger request is kept until the answer.
    if (fitsKeepalive(JSON.stringify(read()))) drop()
    // `page.finished` becomes true when the page's code closes the page after a success. The input is then deleted,
    // even if `leave` has just stored it again.
    watch(page.finished, drop)
    void sending.then(() => page.finished.value || leave(!silent))
  })
  return kept
}

const textOf = (value: unknown, secret: readonly string[] = []) =>
  JSON.stringify(value, (field, member) => (secret.includes(field) ? undefined : member))

/**
 * Keeps what is typed into a form until it is sent:
 *
 *     const note = reactive({ title: '', content: '' })
 *     useKeptInput('note', note)
 *
 * The input is restored after a reload and at the next visit: the changed fields of a reactive record, or a ref's whole
 * value. Call `useKeptInput` before any `watch` on the form: an earlier watcher would mistake the restored values for
 * changes by the user.
 */
export function useKeptInput<T>(name: string, state: Ref<T> | (T & object), options: KeptOptions<T> = {}): void {
  if (!isRef(state)) return void useKeptChanges<T & object>(name, { edits: false, ...options })(state)
  const asText = () => textOf(state.value, options.secret)
  const untouched = asText()
  const read = (): T | undefined => (options.sent?.() || asText() === untouched ? undefined : JSON.parse(asText()))
  const kept = keptInput(name, read, options)
  if (kept !== undefined) state.value = kept
}

/** Like `useKeptInput`, for a form that shows a stored record. First load the record into the form, then pass the form
 *  to the returned function, which restores the user's unsent changes. Changes from an earlier visit are restored only
 *  after a tap on "恢复". With `edits: false` they are restored at once. */
export function useKeptChanges<F extends object>(
  name: string,
  { sent, secret = [], edits = true, ...options }: KeptOptions<F> = {},
) {
  let changes: (() => object | undefined) | undefined
  let stored: Record<string, unknown> = {}
  const read = () => (sent?.() ? undefined : changes ? changes() : kept)
  const kept: object | undefined = keptInput(name, read, { edits, ...options })
  return <T extends F>(form: T): T => {
    const plain = (): Record<string, unknown> => JSON.parse(JSON.stringify(form))
    stored = plain()
    if (!changes) Object.assign(form, kept)
    changes = () => {
      const changed = changesOf(plain(), stored)
      // Secrets must not be stored, so an empty text replaces each changed one. If the field were left out instead, the
      // form would show the record's old secret after a reload, and the user would take it for the new one.
      for (const name of secret) if (name in changed) changed[name] = ''
      return Object.keys(changed).length ? changed : undefined
    }
    return form
  }
}
