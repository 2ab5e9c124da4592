/**
 * Keeps what the user types on a page until it is sent or given up. The input is stored when the tab is hidden or
 * closed, and when the user leaves the page. It is in one place at a time:
 *
 * | the input                                     | is in            | and comes back                                   |
 * | --------------------------------------------- | ---------------- | ------------------------------------------------ |
 * | was typed                                     | `localStorage`   | after a reload, and at the next visit in any tab |
 * | was given up ("撤销", "放弃"), or never typed | `sessionStorage` | only on the same page, until it closes           |
 * | was sent, or the user has logged out          | no storage       | never                                            |
 *
 * While a form is open, a lock keeps its input from other tabs. If the form edits a stored record, the next visit
 * restores the input only after a tap on "恢复".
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

interface KeptOptions<T> extends Pick<InputOptions<T>, 'query' | 'edits'> {
  /** Fields that must not be written to the browser's storage, such as identity and bank numbers. */
  secret?: readonly (keyof T & string)[]
  /** True if the input isn't to be kept, for example once it was sent. */
  sent?(): boolean
}

/** A form's input is in one of these. */
const storages = [withTabStorage, withPhoneStorage]
const keysIn = (within: typeof withTabStorage) => within((kept) => Object.keys(kept)) ?? []
export const storedInputs = (): string[] => storages.flatMap(keysIn)
export function readInput<T>(key: string): T | undefined {
  const read = (kept: Storage) => JSON.parse(kept.getItem(key) ?? 'null') as T | null
  return withTabStorage(read) ?? withPhoneStorage(read) ?? undefined
}
/** Stores the input, or deletes it if there is no `value`. `lasts`: whether it outlasts the tab. */
export function storeInput(key: string, value?: unknown, lasts = true): void {
  for (const within of storages) within((kept) => kept.removeItem(key))
  if (value === undefined) return
  const put = (kept: Storage) => (kept.setItem(key, JSON.stringify(value)), true)
  // If `localStorage` is full, the input at least outlasts a reload.
  if (!lasts || !withPhoneStorage(put)) withTabStorage(put)
}

/** Changes a stored input where it is. */
export const changeInput = (key: string, value: unknown): void =>
  storages.forEach((within) => within((kept) => kept.getItem(key) && kept.setItem(key, JSON.stringify(value))))

const inputsOf = (user: Id): string => `${KEPT_INPUT_PREFIX}${user}:`
/** The prefix of the storage keys for the user's input. The rest of a key is `<uuid>:<input name>:<page address>:<input
 *  id>`. The uuid is that of the user's membership in an agency, and is empty for the private account. */
export const ownInputs = (user = ownId() ?? tabUserId()): string => inputsOf(user)
const GUEST = inputsOf('')
/** Whether the user has stored input that outlasts its tab. With `form` only storage keys that contain this text
 *  count, and only those that a form in this tab would restore. */
export const hasKeptInput = (form = '', user?: Id): boolean =>
  keysIn(withPhoneStorage).some(
    (key) => key.startsWith(ownInputs(user)) && key.includes(form) && !(form && isUsedElsewhere(key)),
  )

/** The id at the end of a storage key. One form can have several kept inputs, for example one that is still being
 *  sent. */
const idIn = (key: string) => Number(key.slice(key.lastIndexOf(':') + 1))
const placeIn = (key: string) => key.slice(0, key.lastIndexOf(':'))
let latest = 0
/** Two tabs may ask for an id in the same millisecond. */
const newId = () => (latest = Math.max(latest + 1, Date.now() + Math.random()))

const INPUTS = 'inputs'
type Ids = Record<string, number>
/** The id of each kept input on a page, by the input's name. After a reload the page finds its input by this id. */
export const inputsOn = (page: PageInstance): Ids => recordOn(page, INPUTS, {})
/** After a reload, only the top page is open. The pages below it open when the user goes back to them. Until then, this
 *  returns the ids of their stored inputs, which no other page may restore. */
const unopenedInputs = () => unopenedPages.flatMap(({ views }) => Object.values((views[INPUTS] ?? {}) as Ids))
/** The stored inputs of these pages. */
const inputsBelow = () => storedInputs().filter((key) => unopenedInputs().includes(idIn(key)))
export const hasInputBelow = (): boolean => inputsBelow().length > 0
/** Each has a lock until its page is opened and left. */
const locksBelow = new Map(inputsBelow().map((key) => [key, reserveName(key)]))

/** The ids of inputs that no other form may restore, such as those of open forms. */
const inUse = new Set<number>()
/** Whether the input belongs to a page that is open in this tab or another one. */
export const isInUse = (key: string): boolean =>
  inUse.has(idIn(key)) || unopenedInputs().includes(idIn(key)) || isUsedElsewhere(key)

interface HoldOptions<T> extends Pick<InputOptions<T>, 'fits' | 'taken'> {
  address?: string
  /** The ids of the page's inputs, if there is a page. */
  shown?: Ids
  /** Whether the user has typed the input. */
  isTyped?(): boolean
  /** Whether the page only offers the input of an earlier visit, and fills it in after a tap on "恢复". Until then, new
   *  input is stored separately. */
  waits?: boolean
  /** Whether the user has tapped "撤销" or "恢复". The form then restores only the input whose id is in `shown`. */
  swaps?: boolean
}

/** Stores the input of a form, which `read` returns, whenever the tab is hidden or closed and when the caller calls
 *  `leave`. Returns earlier input as `kept`, which the caller fills into the form. */
export function holdInput<T>(
  name: string,
  read: () => T | undefined,
  { address = '', shown = {}, isTyped = () => true, waits, swaps, fits, taken }: HoldOptions<T> = {},
) {
  const [own, deletions] = [ownInputs(), inputDeletions]
  const agency = actingAgency()?.uuid ?? ''
  // What a guest has typed belongs to the user who logs in.
  const places = (agency ? [own + agency] : [own, GUEST]).map((owner) => `${owner}:${name}:${address}`)
  const isHere = (key: string) => places.includes(placeIn(key)) && !inUse.has(idIn(key))
  /** The form's own input, after a reload or a swap. */
  const mine = storedInputs().find((key) => isHere(key) && idIn(key) === shown[name])
  /** The inputs that earlier visits have left, the newest first. */
  const left = keysIn(withPhoneStorage)
    .filter((key) => isHere(key) && !isInUse(key))
    .toSorted((a, b) => idIn(b) - idIn(a))
  // A form that was empty before a reload stays empty. Its tab may not know yet which inputs other tabs are using.
  const isReopened = swaps || (name in shown && !waits)
  const earlier = mine || isReopened ? undefined : left.find((key) => !fits || fits(readInput(key)))
  const last = mine ?? (waits ? undefined : earlier)
  const kept = last ? readInput<T>(last) : undefined
  // The user may have duplicated the tab. Each of the two tabs then goes on with a copy of its own.
  const isShared = mine !== undefined && isUsedElsewhere(mine)
  // After a reload the input keeps its id. After "恢复" it gets a new one: it had no lock meanwhile, so another tab may
  // have taken it, too. Without locks (plain HTTP) a duplicated tab might have the same id.
  const isOwn = mine !== undefined && !swaps && !isShared && Boolean(navigator.locks)
  const id = isOwn ? idIn(mine) : newId()
  let key = `${places[0]}:${id}`
  shown[name] = id
  inUse.add(id)
  const endUse = locksBelow.get(key) ?? reserveName(key)
  if (kept !== undefined && !isOwn) taken?.(kept)
  if (last && !isShared) storeInput(last)
  storeInput(key, kept)
  function keep(lasts = isTyped()) {
    // A logout deletes all unsent input, so a form that is still open must not store its input again. After a login, a
    // form that was opened as a guest still stores its input.
    if (deletions === inputDeletions && [ownInputs(), GUEST].includes(own)) storeInput(key, read(), lasts)
  }
  const listening = new AbortController()
  const { signal } = listening
  // A phone may end a hidden tab without any further event.
  for (const event of ['pagehide', 'visibilitychange']) addEventListener(event, () => keep(), { signal })
  function end() {
    listening.abort()
    inUse.delete(id)
    endUse()
  }
  /** Keeps the input for the next visit. With `lasts` it also survives the end of the tab. Of several inputs, the next
   *  visit restores the one with the newest id. With `swaps` the same page finds the input by its old id. */
  function leave(lasts = false, swaps = false) {
    if (!swaps) {
      storeInput(key)
      key = `${places[0]}:${newId()}`
    }
    keep(lasts)
    end()
  }
  function drop() {
    end()
    storeInput(key)
  }
  return { id, kept, earlier, left, leave, drop }
}

function underWay(page: PageInstance): Promise<unknown> | undefined {
  const own = [...runningActions].filter((one) => one.page === page)
  return own.length ? Promise.allSettled(own.map(({ work }) => work)) : undefined
}

interface InputOptions<T> {
  /** Replaces the page's query in the storage key. Set this if the query may differ at the next visit: otherwise the
   *  page wouldn't find the input again. */
  query?: string
  /** Keeps the input stored while it is being sent, even if the user leaves the page. The page can then show it when
   *  the user returns before the answer. The caller must delete the input after a success, as `remember` in
   *  `publish/progress.ts` does. Without this option, input that is being sent is kept only if sending fails. */
  staysWhileSent?: boolean
  /** The form edits a stored record. Unsent input from an earlier visit is then filled in only after a tap on "恢复".
   *  Otherwise the user could save old edits without noticing them. */
  edits?: boolean
  /** Whether the form may restore this input of an earlier visit. */
  fits?(input?: T): boolean
  /** Called with restored input that another tab may have, too. It may change the input. */
  taken?(input: T): void
}

/** Keeps the unsent input of a page over a reload and for the next visit. `read` returns the current input. The result
 *  is the earlier input, if the page should fill it in now. */
export function keptInput<T>(
  name: string,
  read: () => T | undefined,
  { query, staysWhileSent, edits, fits, taken }: InputOptions<T> = {},
): T | undefined {
  const page = usePage()
  const address = `${page.route}?${query ?? page.rawQuery}`
  const isTyped = (): boolean => kept !== undefined || lastTyped(page) > 0
  const { fills } = page
  const before = restoredState(`earlier ${name}`, () => page.earlier.value)
  const swaps = fills !== undefined || before === 'givenUp'
  const waits = edits && !swaps
  const shown = inputsOn(page)
  const hold = { address, shown, isTyped, waits, swaps, fits, taken }
  const { id, kept, earlier, left, leave, drop } = holdInput(name, read, hold)
  const offered = waits ? earlier : undefined
  /** The name of the page's second input: the one that a tap on "恢复" or "撤销" brings back. */
  const other = `other ${name}`
  if (offered) shown[other] = idIn(offered)
  if (offered) page.earlier.value = 'offered'
  else if (fills === false || before === 'givenUp') page.earlier.value = 'givenUp'
  else if (kept !== undefined && (fills || earlier || before === 'filled')) page.earlier.value = 'filled'
  // The page may have closed before the server accepts a change from it, so the watcher runs in a detached scope.
  effectScope(true).run(() =>
    watch(
      () => page.earlier.value,
      (now) => {
        // "放弃" leaves the offered input to "恢复", but only on this page.
        if (now === 'givenUp' && offered) storeInput(offered, readInput(offered), false)
        if (now === 'saved' && edits) left.forEach((key) => storeInput(key))
      },
      { flush: 'sync' },
    ),
  )
  leaveAfterUploads(page)
  onScopeDispose(() => {
    const sending = underWay(page)
    const reopens = page.fills !== fills
    const closes = !openPages().includes(page)
    const isLeft = !page.finished.value && (reopens || closes)
    // Deletes what the user has given up.
    if (closes) keysIn(withTabStorage).forEach((key) => idIn(key) === shown[other] && storeInput(key))
    if (reopens) Object.assign(shown, { [name]: shown[other], [other]: id })
    const givesUp = reopens && !page.fills
    if (sending ? staysWhileSent : isLeft && isTyped()) return leave(!givesUp, reopens)
    if (!sending || page.finished.value) return drop()
    // The input is still being sent. The browser completes a small request even if the app is closed now, so the stored
    // copy of the input is deleted at once. For a larger request the copy stays until the answer.
    if (fitsKeepalive(JSON.stringify(read()))) drop()
    // After a successful request, some pages wait a second or two before they call `back`, which sets `page.finished`.
    // By then `leave` below has already stored the input, so `drop` must delete it.
    watch(page.finished, drop)
    void sending.then(() => page.finished.value || leave(true))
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
