/**
 * Keeps what the user types on a page until it is sent or given up:
 *
 * | what happens                              | what is stored then                                                 |
 * | ----------------------------------------- | ------------------------------------------------------------------- |
 * | the user hides, reloads or closes the tab | the input in `sessionStorage`, and a copy in `localStorage`         |
 * | the tab is shown again, or was reloaded   | the same: the form goes on with the input from `sessionStorage`     |
 * | the phone ends the browser                | only the copy: the next visit restores it                           |
 * | the user goes back                        | the input in `localStorage`: the next visit restores it             |
 * | ... taps "撤销"                           | the input in `sessionStorage`, until the user leaves the page       |
 * | ... opens the form in a second tab        | the same: a lock keeps the first tab's input from the second tab    |
 * | ... sends the input, or logs out          | nothing                                                             |
 *
 * If a form edits a stored record, the next visit restores the input only after a tap on "恢复". If the phone has ended
 * only one tab, its lock is gone, too. Another tab may then restore the copy, and both tabs have the input. With the
 * option `silent`, input is only ever in `sessionStorage`.
 */
import { effectScope, isRef, onScopeDispose, watch, type Ref } from 'vue'
import { fitsKeepalive } from '@/platform/network'
import { openPages, unopenedPages, usePage, type PageInstance } from '@/platform/pages'
import { isUsedElsewhere, reserveName } from '@/platform/otherTabs'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import type { Id } from '@/model/answer'
import { lastTyped } from '@/platform/typed'
import { KEPT_INPUT_PREFIX, inputDeletions, tabUserId } from '@/store/session'
import { changesOf } from '@/utils/changesOf'
import { actingAgency, ownId } from './account/self'
import { runningActions } from './action'
import { leaveAfterUploads } from './pageUploads'
import { recordOn, restoredState } from './view'

interface KeptOptions<T> extends Pick<InputOptions, 'query' | 'silent' | 'edits'> {
  /** Fields that must not be written to the browser's storage, such as identity and bank numbers. */
  secret?: readonly (keyof T & string)[]
  /** True if the input isn't to be kept, for example once it was sent. */
  sent?(): boolean
}

const keysIn = (within: typeof withTabStorage) => within((kept) => Object.keys(kept)) ?? []

const inputsOf = (user: Id): string => `${KEPT_INPUT_PREFIX}${user}:`
/** The prefix of the storage keys for the user's input. The rest of a key is `<uuid>:<input name>:<page address>:<input
 *  id>`. The uuid is that of the user's membership in an agency, and is empty for the private account. */
export const ownInputs = (user = ownId() ?? tabUserId()): string => inputsOf(user)
const GUEST = inputsOf('')
/** Whether the user has stored input that outlasts its tab. With `form` only storage keys that contain this text
 *  count. */
export const hasKeptInput = (form = '', user?: Id): boolean =>
  keysIn(withPhoneStorage).some((key) => key.startsWith(ownInputs(user)) && key.includes(form) && !isUsedElsewhere(key))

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
/** The id of each kept input on a page, by the input's name. After a reload the page finds its input by this id. */
export const inputsOn = (page: PageInstance): Ids => recordOn(page, INPUTS, {})
/** After a reload, only the top page is open. The pages below it open when the user goes back to them. Until then, this
 *  returns the ids of their stored inputs, which no other page may restore. */
const unopenedInputs = () => unopenedPages.flatMap(({ views }) => Object.values((views[INPUTS] ?? {}) as Ids))
/** The stored inputs of these pages. */
const inputsBelow = () => keysIn(withTabStorage).filter((key) => unopenedInputs().includes(idIn(key)))
export const hasInputBelow = (): boolean => inputsBelow().length > 0
inputsBelow().forEach(reserveName)

/** The ids of inputs that no other form may restore, such as those of open forms. */
const inUse = new Set<number>()

interface HoldOptions {
  address?: string
  /** The ids of the page's inputs, if there is a page. */
  shown?: Ids
  /** Whether the input is kept if the tab is closed while the form is open. True by default. */
  outlasts?(): boolean
  /** Whether the page only offers the input of an earlier visit, and fills it in after a tap on "恢复". Until then, new
   *  input is stored separately. */
  waits?: boolean
  /** Whether the form restores only the input whose id is in `shown`. */
  exact?: boolean
}

/** Stores the input of a form, which `read` returns, whenever the tab is hidden or closed and when the caller calls
 *  `leave`. Returns earlier input as `kept`, which the caller fills into the form. */
export function holdInput<T>(
  name: string,
  read: () => T | undefined,
  { address = '', shown = {}, outlasts = () => true, waits, exact }: HoldOptions = {},
) {
  const [own, deletions] = [ownInputs(), inputDeletions]
  const agency = actingAgency()?.uuid ?? ''
  // What a guest has typed belongs to the user who logs in.
  const places = (agency ? [own + agency] : [own, GUEST]).map((owner) => `${owner}:${name}:${address}`)
  const inTab = keysIn(withTabStorage)
  const inPhone = keysIn(withPhoneStorage).filter((key) => !isUsedElsewhere(key))
  const free = [...inTab, ...inPhone]
    .filter((key) => places.includes(placeIn(key)) && !inUse.has(idIn(key)))
    .toSorted((a, b) => idIn(b) - idIn(a))
  // These inputs come back only in their own place, or after "恢复".
  const others = [...unopenedInputs(), ...Object.values(shown)]
  const last =
    free.find((key) => idIn(key) === shown[name]) ?? free.find((key) => !exact && !others.includes(idIn(key)))
  const lasts = last !== undefined && !inTab.includes(last)
  // Restored input gets a new key: another tab may have a copy of it under the old one.
  const id = (latest = Math.max(latest + 1, Date.now()))
  const key = `${places[0]}:${id}`
  shown[name] = id
  inUse.add(id)
  const endUse = reserveName(key)
  const move = (from: typeof withTabStorage, to: typeof withTabStorage, old = key) =>
    from((left) =>
      to((storage) => {
        const text = left.getItem(old)
        if (text === null) return
        storage.setItem(key, text)
        left.removeItem(old)
      }),
    )
  // If the user must first tap "恢复" (`waits`), the earlier input stays where it is.
  const offered = lasts && waits ? last : undefined
  if (last && !offered) {
    if (inPhone.includes(last)) move(withPhoneStorage, withTabStorage, last)
    move(withTabStorage, withTabStorage, last)
  }
  const kept = withTabStorage((storage) => readKept<T>(key, storage))
  function store(value?: T, inPhone = false) {
    const put = (storage: Storage) =>
      value === undefined ? storage.removeItem(key) : storage.setItem(key, JSON.stringify(value))
    withTabStorage(put)
    if (inPhone || value === undefined) withPhoneStorage(put)
  }
  function keep(event?: Event) {
    // A logout deletes all unsent input, so a form that is still open must not store its input again. After a login, a
    // form that was opened as a guest still stores its input.
    if (deletions === inputDeletions && [ownInputs(), GUEST].includes(own))
      store(read(), (event?.type === 'pagehide' || document.hidden) && outlasts())
  }
  const listening = new AbortController()
  // A phone may end a hidden tab without any further event.
  for (const event of ['pagehide', 'visibilitychange']) addEventListener(event, keep, { signal: listening.signal })
  function end() {
    listening.abort()
    inUse.delete(id)
    endUse()
  }
  /** Keeps the input for the next visit. With `stays` it also survives the end of the tab. */
  function leave(stays = false) {
    keep()
    end()
    if (stays) move(withTabStorage, withPhoneStorage)
    else withPhoneStorage((storage) => storage.removeItem(key))
  }
  function drop() {
    end()
    store()
  }
  /** Deletes the earlier input with the id `only`. Without an id it deletes all input that earlier visits have left for
   *  this form. */
  function forgetEarlier(only?: number) {
    const forgotten = free.filter((earlier) => only === undefined || idIn(earlier) === only)
    for (const within of only === undefined ? [withPhoneStorage] : [withPhoneStorage, withTabStorage])
      within((storage) => forgotten.forEach((earlier) => storage.removeItem(earlier)))
  }
  return { id, kept, lasts, offered: offered ? idIn(offered) : undefined, leave, drop, forgetEarlier }
}

function underWay(page: PageInstance): Promise<unknown> | undefined {
  const own = [...runningActions].filter((one) => one.page === page)
  return own.length ? Promise.allSettled(own.map(({ work }) => work)) : undefined
}

interface InputOptions {
  /** Replaces the page's query in the storage key. Set this if the query may differ at the next visit: otherwise the
   *  page wouldn't find the input again. */
  query?: string
  /** Keeps the input stored while it is being sent, even if the user leaves the page. The page can then show it when
   *  the user returns before the answer. The caller must delete the input after a success, as `forget` in
   *  `publish/progress.ts` does. Without this option, input that is being sent is kept only if sending fails. */
  staysWhileSent?: boolean
  /** Restores the input without telling the user, and keeps it only until the tab is closed. */
  silent?: boolean
  /** The form edits a stored record. Unsent input from an earlier visit is then filled in only after a tap on "恢复".
   *  Otherwise the user could save old edits without noticing them. */
  edits?: boolean
}

/** Keeps the unsent input of a page over a reload and for the next visit. `read` returns the current input. The result
 *  is the earlier input, if the page should fill it in now. */
export function keptInput<T>(
  name: string,
  read: () => T | undefined,
  { query, staysWhileSent, silent, edits }: InputOptions = {},
): T | undefined {
  const page = usePage()
  const address = `${page.route}?${query ?? page.rawQuery}`
  const isTouched = (): boolean => kept !== undefined || lastTyped(page) > 0
  const outlasts = () => !silent && isTouched()
  const { fills } = page
  const exact = fills !== undefined
  const shown = inputsOn(page)
  const hold = { address, shown, outlasts, waits: edits && !exact && !silent, exact }
  const { id, kept, lasts, offered, leave, drop, forgetEarlier } = holdInput(name, read, hold)
  /** "撤销" and "恢复" swap the input with another one, whose id is in `shown[other]`. */
  const other = `other ${name}`
  const before = restoredState(`earlier ${name}`, () => page.earlier.value)
  const wasFilled = before === 'filled'
  const replaced = offered ?? (fills || wasFilled ? undefined : shown[other])
  const forget = () => replaced && forgetEarlier(replaced)
  // After "撤销", the phone has ended the tab.
  if (before === 'givenUp' && !offered) forget()
  if (offered) page.earlier.value = 'offered'
  else if (fills === false) page.earlier.value = 'givenUp'
  else if (kept !== undefined && (fills || lasts || wasFilled)) page.earlier.value = 'filled'
  // Once the server has accepted a change from this page, the earlier input that the page offers to restore is deleted.
  // If the form edits a stored record, all earlier input for this record is deleted. The page may have closed by then,
  // so the watcher runs in a detached scope.
  const isSaved = () => page.earlier.value === 'saved'
  effectScope(true).run(() =>
    watch(isSaved, (saved) => saved && (edits ? forgetEarlier() : forget()), { flush: 'sync' }),
  )
  const end = () => page.earlier.value === 'givenUp' && forget()
  addEventListener('pagehide', end)
  leaveAfterUploads(page)
  onScopeDispose(() => {
    const sending = underWay(page)
    const reopens = page.fills !== fills
    const isLeft = !page.finished.value && (reopens || !openPages().includes(page))
    if (reopens) Object.assign(shown, { [name]: offered ?? shown[other], [other]: id })
    removeEventListener('pagehide', end)
    if (!sending) end()
    const givesUp = reopens && !page.fills
    if (sending ? staysWhileSent : isLeft && (silent || isTouched())) return leave(!silent && !givesUp)
    if (!sending || page.finished.value) return drop()
    // The input is still being sent. The browser completes a small request even if the app is closed now, so the stored
    // copy of the input is deleted at once. For a larger request the copy stays until the answer.
    if (fitsKeepalive(JSON.stringify(read()))) drop()
    // After a successful request, some pages wait a second or two before they call `back`, which sets `page.finished`.
    // By then `leave` below has already stored the input, so `drop` must delete it.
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
 * Unsent input comes back after a reload and at the next visit. Call `useKeptInput` before any `watch` on the form:
 * otherwise the watcher would take the restored values for changes by the user.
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
 *  to the returned function, which adds the user's unsent changes. After a reload it adds them at once. At a later
 *  visit the user must first tap "恢复", unless `edits` is false. */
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
      // Secrets must not be stored. For a changed secret an empty text is stored, so that its field is empty after a
      // reload. Otherwise the field would show the old secret again, and the user might not notice.
      for (const name of secret) if (name in changed) changed[name] = ''
      return Object.keys(changed).length ? changed : undefined
    }
    return form
  }
}
