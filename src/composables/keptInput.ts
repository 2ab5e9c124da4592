/** Keeps what the user types on a page, so that it survives a reload. It is deleted when it is sent or given up, and at
 *  a logout. */
import { inject, isRef, onScopeDispose, watch, type Ref } from 'vue'
import { modal } from '@/platform/dialogs'
import { fitsKeepalive } from '@/platform/network'
import { onBackPress, openPages, pageKey, unopenedPages, usePage, type PageInstance } from '@/platform/pages'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import type { Id } from '@/model/answer'
import { lastTyped, typedLetters } from '@/platform/typed'
import { KEPT_INPUT_PREFIX, tabUserId, tabStay } from '@/store/session'
import { changesOf } from '@/utils/changesOf'
import { isEmpty } from '@/utils/isEmpty'
import { pause } from '@/utils/pause'
import { actingAgency, ownId } from './account/self'
import { runningActions } from './action'
import { restoredState } from './view'

interface KeptOptions<T> extends Pick<InputOptions, 'stays' | 'matters'> {
  /** Fields that must not be written to the browser's storage, such as identity and bank numbers. */
  secret?: readonly (keyof T & string)[]
  /** True once the input was sent, even if the answer was lost: if it were restored, the user could send it twice. */
  sent?(): boolean
}

const inputsOf = (user: Id): string => `${KEPT_INPUT_PREFIX}${user}:`
/** The start of the storage keys of the user's kept input. The rest of a key is the agency that the user acts for, if
 *  any, the input's name, the page's address, and the input's id. */
export const ownInputs = (): string => inputsOf(ownId() ?? tabUserId())
const GUEST = inputsOf('')
/** Whether there is stored input that outlasts its tab. */
export const hasKeptInput = (): boolean =>
  Boolean(withPhoneStorage((kept) => Object.keys(kept).some((key) => key.startsWith(ownInputs()))))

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
/** The ids of the inputs on pages that have not been reopened since a reload. These inputs are kept until the user goes
 *  back there. */
const unopenedInputs = () => unopenedPages.flatMap(({ views }) => Object.values((views[INPUTS] ?? {}) as Ids))
export const hasInputBelow = (): boolean =>
  Boolean(withTabStorage((kept) => Object.keys(kept).some((key) => unopenedInputs().includes(idIn(key)))))

/** The ids of the inputs in open forms. A second form with the same name and address must not restore them. */
const inUse = new Set<number>()

interface HoldOptions {
  address?: string
  /** The ids of the page's inputs, if there is a page. */
  shown?: Ids
  /** Whether the input survives the end of the tab. By default it does if it is long. */
  outlasts?(): boolean
}

/** Keeps input in the browser's storage. `kept` is the input of an earlier visit, if there is any. */
export function holdInput<T>(
  name: string,
  read: () => T | undefined,
  { address = '', shown = {}, outlasts = () => entered(read()) > LITTLE }: HoldOptions = {},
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
  latest = Math.max(latest + 1, Date.now())
  const key = last ?? `${places[0]}:${latest}`
  const id = idIn(key)
  shown[name] = id
  inUse.add(id)
  const move = (from: typeof withTabStorage, to: typeof withTabStorage) =>
    from((left) =>
      to((storage) => {
        const text = left.getItem(key)
        if (text === null) return
        storage.setItem(key, text)
        left.removeItem(key)
      }),
    )
  // Input that outlasts its tab lies in `localStorage`. The first tab that opens the form moves it to its own
  // `sessionStorage`.
  const has = (kept: Storage) => kept.getItem(key) !== null
  const lasts = !withTabStorage(has) && withPhoneStorage(has)
  move(withPhoneStorage, withTabStorage)
  const kept = withTabStorage((storage) => readKept<T>(key, storage))
  function store(value?: T, waits = false) {
    const put = (storage: Storage) =>
      value === undefined ? storage.removeItem(key) : storage.setItem(key, JSON.stringify(value))
    withTabStorage(put)
    if (waits || value === undefined) withPhoneStorage(put)
  }
  function keep(event?: Event) {
    // After a logout nothing more is stored. A switch between the user's own identities isn't a logout.
    if (stay === tabStay() && [ownInputs(), GUEST].includes(own))
      // At `pagehide` the tab may be closing or reloading, so long input goes to both storages.
      store(read(), event?.type === 'pagehide' && outlasts())
  }
  const listening = new AbortController()
  // A phone may close a hidden tab without any further event.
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
  return { id, kept, lasts, leave, drop }
}

function underWay(page: PageInstance): Promise<unknown> | undefined {
  const own = [...runningActions].filter((one) => one.page === page)
  return own.length ? Promise.allSettled(own.map(({ work }) => work)) : undefined
}

/** In letters. Longer unsent input outlasts the tab, and the app asks whether to keep it when the user goes back. */
const LITTLE = 10
/** How many letters a changed field, a choice or a file counts for, beside what was typed into it. A chosen record, such
 *  as a home, counts twice: it took a page of its own. */
const CHANGE = 2

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/** A value as one text, without field names and JSON punctuation. */
const written = (value: unknown) => {
  if (isEmpty(value)) return ''
  return typeof value === 'object' ? JSON.stringify(value).replaceAll(/"\w+":|["[\]{},]/g, '') : String(value)
}

/** The values that `now` has and `before` lacks, field by field, each with the letters that are new in it. */
function changedIn(now: unknown, before?: unknown): [value: string, change: { added: string; weight: number }][] {
  if (typeof now === 'number') return []
  if (Array.isArray(now)) {
    const old = Array.isArray(before) ? before.map(written) : []
    return now.filter((item) => !old.includes(written(item))).flatMap((item) => changedIn(item))
  }
  if (isRecord(now) && isRecord(before) && now.id === before.id)
    return Object.entries(now).flatMap(([name, value]) => changedIn(value, before[name]))
  const [text, old] = [written(now), written(before)]
  if (text === old) return []
  const shorter = Math.min(text.length, old.length)
  let [head, tail] = [0, 0]
  while (head < shorter && text[head] === old[head]) head++
  while (tail < shorter - head && text.at(-1 - tail) === old.at(-1 - tail)) tail++
  return [[text, { added: text.slice(head, text.length - tail), weight: isRecord(now) ? 2 * CHANGE : CHANGE }]]
}

/** How much input `now` has that `before` lacks, in letters. No more letters count than were `typed`: the rest was
 *  chosen, such as an address on the map. A digit counts half, so that a phone number alone doesn't make the app ask. */
function entered(now: unknown, before?: unknown, typed = Infinity): number {
  // A value that stands in several fields, such as a photo's, counts once.
  const changes = [...new Map(changedIn(now, before)).values()]
  const letters = changes.map(({ added }) => added).join('')
  const length = letters.length - letters.replaceAll(/\D/g, '').length / 2
  return changes.reduce((sum, { weight }) => sum + weight, Math.min(length, typed))
}

interface Leaving {
  inputs: Set<() => boolean>
  /** The user has chosen to keep the input. */
  stays?: boolean
  /** The user has gone back without being asked. */
  goes?: boolean
  /** The latest question: only its answer counts. */
  asked?: object
}
const leavings = new WeakMap<PageInstance, Leaving>()

type FileStates = () => readonly { status: 'uploading' | 'success' | 'failed' }[]
const uploads = new WeakMap<PageInstance, Set<FileStates>>()

/** Tells the page about the files of an upload field, so that it can wait for them when the user leaves or sends the
 *  form. */
export function reportUploads(files: FileStates): void {
  const page = inject(pageKey, undefined)
  if (!page) return
  const all = uploads.get(page) ?? new Set()
  uploads.set(page, all.add(files))
  onScopeDispose(() => all.delete(files))
}

const filesIn = (page: PageInstance, state: ReturnType<FileStates>[number]['status']) =>
  [...(uploads.get(page) ?? [])].flatMap((files) => files()).filter(({ status }) => status === state).length
const isUploading = (page: PageInstance) => filesIn(page, 'uploading') > 0

export const FILES_FAILED = '有文件上传失败，请重试或删除'
export const hasFailedFiles = (page?: PageInstance) => Boolean(page && filesIn(page, 'failed'))

const until = (done: () => boolean) => done() || new Promise((resolve) => watch(done, resolve, { once: true }))

/** Waits until the page's files are uploaded, since kept input includes them. False if an upload has failed
 *  meanwhile. */
async function filesArrived(page: PageInstance): Promise<boolean> {
  const failed = filesIn(page, 'failed')
  const haveArrived = () => !isUploading(page)
  const ended = haveArrived() ? undefined : page.showBusy('正在上传中...')
  await until(haveArrived)
  ended?.()
  await until(() => !page.busy.length)
  // Gives the form time to take in the files that have just been uploaded.
  await pause()
  return filesIn(page, 'failed') <= failed
}

/** Makes the page ask whether to keep its input when the user goes back from much unsent input. One question covers
 *  all inputs of the page. */
function leavingOf(page: PageInstance): Leaving {
  const started = leavings.get(page)
  if (started) return started
  const leaving: Leaving = { inputs: new Set() }
  leavings.set(page, leaving)
  onScopeDispose(() => leavings.delete(page))
  onBackPress((from) => {
    if (from === 'call') return false
    leaving.goes = Boolean(underWay(page)) || ![...leaving.inputs].some((hasMuch) => hasMuch())
    if (leaving.goes) return false
    const content = '填写的内容还没有提交，要保留到下次继续填写吗？'
    // While this question is open, a late answer to an earlier request must not open another page, see `stayChecker`.
    page.moves++
    const answered = modal({ content, confirmText: '保留', cancelText: '放弃', dismissible: true })
    leaving.asked = answered
    void answered.then(async ({ confirm, cancel }) => {
      // After a second "保留" the page closes without waiting for its files.
      const waits = confirm && !leaving.stays
      leaving.stays = confirm
      if (waits && !(await filesArrived(page))) return
      if (leaving.asked === answered && (confirm || cancel)) void page.back()
    })
    return true
  })
  return leaving
}

interface InputOptions {
  /** Identifies the input in place of the page's query, for pages whose query differs at the next visit. */
  query?: string
  /** What `read` returns for the untouched form. Only letters that are not in it count as entered. */
  begun?(): unknown
  /** Keeps the input even if the page is left while it is being sent: the stored record lacks it until the answer.
   *  After the answer the caller must delete the kept input. */
  goesOn?: boolean
  /** Keeps short input, too, when the user goes back. */
  stays?: boolean
  /** For short input that is soon complete, such as an appointment, a deal or banned words: the app asks from the second
   *  choice or letter on. */
  matters?: boolean
}

/** Keeps what `read` returns, the input of a page. Returns the input of an earlier visit, if there is any to
 *  restore. */
export function keptInput<T>(
  name: string,
  read: () => T | undefined,
  { query, begun, goesOn, stays, matters }: InputOptions = {},
): T | undefined {
  const page = usePage()
  const address = `${page.route}?${query ?? page.rawQuery}`
  const outlasts = (): boolean => isRefilled || hasMuch()
  const { kept, lasts, leave, drop } = holdInput(name, read, { address, shown: inputsOn(page), outlasts })
  const leaving = leavingOf(page)
  const wasRefilled = restoredState(`refilled ${name}`, (): boolean => isRefilled)
  const isRefilled = kept !== undefined && Boolean(lasts || wasRefilled)
  if (isRefilled) page.refilled.value = true
  const typedBefore = typedLetters()
  const typedEarlier = restoredState(`typed ${name}`, (): number => typed()) ?? (kept && !isRefilled ? Infinity : 0)
  const typed = () => typedEarlier + typedLetters() - typedBefore
  /** Whether to ask before going back. Of input that the user has already chosen to keep, only changes count. */
  const hasMuch = () =>
    (kept !== undefined || lastTyped(page) > 0) &&
    (isUploading(page) || entered(read(), isRefilled ? kept : begun?.(), typed()) > (matters ? CHANGE + 1 : LITTLE))
  leaving.inputs.add(hasMuch)
  onScopeDispose(() => {
    leaving.inputs.delete(hasMuch)
    const sending = underWay(page)
    // Something else than going back may have closed the page, for example a switch of identity. Then the input is
    // kept.
    const isKept = stays || !leaving.goes || (isRefilled && entered(read(), begun?.()) > 0)
    const isLeft = isKept && !page.finished.value && !openPages().includes(page)
    if (leaving.stays || (sending ? goesOn : isLeft)) return leave(leaving.stays ?? isRefilled)
    // After the app is closed, the browser completes only short requests. The input of a long one is kept until the
    // answer.
    if (!sending || fitsKeepalive(JSON.stringify(read()))) drop()
    if (!sending || page.finished.value) return
    // A form whose input the server has accepted sets `page.finished`, before or just after the action ends.
    watch(page.finished, drop)
    void sending.then(() => page.finished.value || leave(isRefilled))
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
 * The input is restored after a reload, and at the next visit if the user has chosen to keep it. Of a reactive record
 * only the changed fields are restored, of a ref the whole value. Call it before any `watch` on the form, which would
 * take the restored values for the user's changes.
 */
export function useKeptInput<T>(name: string, state: Ref<T> | (T & object), options: KeptOptions<T> = {}): void {
  if (!isRef(state)) return void useKeptChanges<T & object>(name, options)(state)
  const asText = () => textOf(state.value, options.secret)
  const untouched = asText()
  const read = (): T | undefined => (options.sent?.() || asText() === untouched ? undefined : JSON.parse(asText()))
  const begun = () => (untouched ? JSON.parse(untouched) : undefined)
  const kept = keptInput(name, read, { ...options, begun })
  if (kept !== undefined) state.value = kept
}

/** Like `useKeptInput`, for a form that is filled with a stored record once that has loaded. Returns a function to call
 *  with the filled form: it restores the fields that the user has changed. */
export function useKeptChanges<F extends object>(name: string, { sent, secret = [], matters }: KeptOptions<F> = {}) {
  let changes: (() => object | undefined) | undefined
  let stored: Record<string, unknown> = {}
  const read = () => (sent?.() ? undefined : changes ? changes() : kept)
  const kept: object | undefined = keptInput(name, read, { begun: () => stored, matters })
  return <T extends F>(form: T): T => {
    const plain = (): Record<string, unknown> => JSON.parse(JSON.stringify(form))
    stored = plain()
    if (!changes) Object.assign(form, kept)
    changes = () => {
      const changed = changesOf(plain(), stored)
      // A changed secret is restored as an empty field: the old value would look like the new one.
      for (const name of secret) if (name in changed) changed[name] = ''
      return Object.keys(changed).length ? changed : undefined
    }
    return form
  }
}
