/** Keeps what was typed on a page over a reload. It is dropped when it is sent or given up, at a logout, and with the tab,
 *  unless its user has chosen to keep it. */
import { inject, isRef, onScopeDispose, watch, type Ref } from 'vue'
import { modal } from '@/platform/dialogs'
import { outlastsApp } from '@/platform/network'
import { onBackPress, openPages, pageKey, resting, usePage, type PageInstance } from '@/platform/pages'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import type { Id } from '@/model/answer'
import { lastTyped } from '@/platform/typed'
import { KEPT_INPUT, openedForUser, tabStay } from '@/store/session'
import { changesOf } from '@/utils/changesOf'
import { pause } from '@/utils/pause'
import { actingAgency, ownId } from './account/self'
import { running } from './action'

interface KeptOptions<T> {
  /** Fields that must not lie in the browser's storage: identity and bank numbers. */
  secret?: readonly (keyof T & string)[]
  /** True once the server has it, or may have it: it must not come back and be sent again. */
  sent?(): boolean
}

const inputsOf = (user: Id): string => `${KEPT_INPUT}${user}:`
/** Then come the agency that the user acts for, if any, the input's name, its page's address, and the input's id. */
export const ownInputs = (): string => inputsOf(ownId() ?? openedForUser())
const GUEST = inputsOf('')
/** Whether the user has chosen to keep some input. */
export const hasKeptInput = (): boolean =>
  Boolean(withPhoneStorage((kept) => Object.keys(kept).some((key) => key.startsWith(ownInputs()))))

/** The time at which an input began. Each has a key of its own: one may still be on its way, or have failed, while the next
 *  one is written in the same place. */
const idIn = (key: string) => Number(key.slice(key.lastIndexOf(':') + 1))
const placeIn = (key: string) => key.slice(0, key.lastIndexOf(':'))
let latest = 0

/** What an earlier version of the app has stored in another form counts as nothing. */
export function keptUnder<T>(key: string, storage: Storage): T | undefined {
  try {
    return (JSON.parse(storage.getItem(key) ?? 'null') as T | null) ?? undefined
  } catch {
    return undefined
  }
}

const INPUTS = 'inputs'
type Ids = Record<string, number>
/** The ids of the inputs that a page shows, by name. They tell after a reload which inputs are its own. */
export function inputsOn({ views, lastViews }: PageInstance): Ids {
  const ids = (views.get(INPUTS)?.() ?? lastViews[INPUTS] ?? {}) as Ids
  views.set(INPUTS, () => ids)
  return ids
}
/** The inputs of the pages that a reload has closed: they wait for the way back to them. */
const restingInputs = () => resting.flatMap(({ views }) => Object.values((views[INPUTS] ?? {}) as Ids))
export const someoneTypedOnResting = (): boolean =>
  Boolean(withTabStorage((kept) => Object.keys(kept).some((key) => restingInputs().includes(idIn(key)))))

/** A second form for the same place begins with none of these. */
const inUse = new Set<number>()

/** For input that belongs to no page: `kept` is what `read` gave when the app was last left, until `drop`. `shown` are the
 *  inputs of its page, if it has one. */
export function holdInput<T>(name: string, read: () => T | undefined, address = '', shown: Ids = {}) {
  const [own, stay] = [ownInputs(), tabStay()]
  const agency = actingAgency()?.uuid ?? ''
  // What a guest has typed belongs to the user who logs in.
  const places = (agency ? [own + agency] : [own, GUEST]).map((owner) => `${owner}:${name}:${address}`)
  const free = [withTabStorage, withPhoneStorage]
    .flatMap((within) => within((kept) => Object.keys(kept)) ?? [])
    .filter((key) => places.includes(placeIn(key)) && !inUse.has(idIn(key)))
    .toSorted((a, b) => idIn(b) - idIn(a))
  const last = free.find((key) => idIn(key) === shown[name]) ?? free.find((key) => !restingInputs().includes(idIn(key)))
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
  // What its user has kept waits with the phone until the form is opened again, in whatever tab, and once more when that
  // tab is closed.
  const lasts = Boolean(withPhoneStorage((kept) => kept.getItem(key)))
  move(withPhoneStorage, withTabStorage)
  const kept = withTabStorage((storage) => keptUnder<T>(key, storage))
  function store(value?: T, waits = false) {
    const put = (storage: Storage) =>
      value === undefined ? storage.removeItem(key) : storage.setItem(key, JSON.stringify(value))
    withTabStorage(put)
    if (waits || value === undefined) withPhoneStorage(put)
  }
  function keep(event?: Event) {
    // After a logout nothing more is kept. What was typed for an agency waits for the return to it.
    if (stay === tabStay() && [ownInputs(), GUEST].includes(own)) store(read(), lasts && event?.type === 'pagehide')
  }
  const listening = new AbortController()
  // A phone may drop a hidden tab without another word.
  for (const event of ['pagehide', 'visibilitychange']) addEventListener(event, keep, { signal: listening.signal })
  function end() {
    listening.abort()
    inUse.delete(id)
  }
  /** For the next time. */
  function leave(stays = lasts) {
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

/** Settles once all that the page was doing has an outcome. Nothing when it does nothing. */
function underWay(page: PageInstance): Promise<unknown> | undefined {
  const own = [...running].filter((one) => one.page === page)
  return own.length ? Promise.allSettled(own.map(({ work }) => work)) : undefined
}

/** So many letters that were entered make a page's input worth a question. */
const MUCH = 40

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** How many letters were not there before, field by field. */
function entered(now: unknown, before: unknown): number {
  if (typeof now === 'number') return 0
  if (isRecord(now)) {
    const old = isRecord(before) ? before : {}
    return Object.entries(now).reduce((sum, [name, value]) => sum + entered(value, old[name]), 0)
  }
  const [text, old] = [JSON.stringify(now ?? ''), JSON.stringify(before ?? '')]
  const shorter = Math.min(text.length, old.length)
  let [head, tail] = [0, 0]
  while (head < shorter && text[head] === old[head]) head++
  while (tail < shorter - head && text.at(-1 - tail) === old.at(-1 - tail)) tail++
  return text.length - head - tail
}

interface Leaving {
  inputs: Set<() => boolean>
  /** The user has chosen to keep the input. */
  stays?: boolean
  /** The user has gone back without a question. */
  goes?: boolean
  /** The latest question: only its answer counts. */
  asked?: object
}
const leavings = new WeakMap<PageInstance, Leaving>()

type FileStates = () => readonly { status: 'uploading' | 'success' | 'failed' }[]
const uploads = new WeakMap<PageInstance, Set<FileStates>>()

/** For what uploads files into a page's input. */
export function reportUploads(files: FileStates): void {
  const page = inject(pageKey, undefined)
  if (!page) return
  const all = uploads.get(page) ?? new Set()
  uploads.set(page, all.add(files))
  onScopeDispose(() => all.delete(files))
}

/** How many of the page's files are in this state. */
const filesIn = (page: PageInstance, state: ReturnType<FileStates>[number]['status']) =>
  [...(uploads.get(page) ?? [])].flatMap((files) => files()).filter(({ status }) => status === state).length
const isUploading = (page: PageInstance) => filesIn(page, 'uploading') > 0

export const FILES_FAILED = '有文件上传失败，请重试或删除'
/** A file chosen for the page has failed to upload: what is sent now would lack it. */
export const hasFailedFiles = (page?: PageInstance) => Boolean(page && filesIn(page, 'failed'))

const until = (done: () => boolean) => done() || new Promise((resolve) => watch(done, resolve, { once: true }))

/** Kept input includes its files: waits for their uploads. False when one has failed. */
async function filesArrived(page: PageInstance): Promise<boolean> {
  const failed = filesIn(page, 'failed')
  const haveArrived = () => !isUploading(page)
  const ended = haveArrived() ? undefined : page.showBusy('正在上传中...')
  await until(haveArrived)
  ended?.()
  await until(() => !page.busy.length)
  // What follows an upload puts the file in its place.
  await pause()
  return filesIn(page, 'failed') <= failed
}

/** Going back from much unsent input asks whether to keep it, once for the whole page. */
function leavingOf(page: PageInstance): Leaving {
  const known = leavings.get(page)
  if (known) return known
  const leaving: Leaving = { inputs: new Set() }
  leavings.set(page, leaving)
  onScopeDispose(() => leavings.delete(page))
  onBackPress((from) => {
    if (from === 'call') return false
    leaving.goes = Boolean(underWay(page)) || ![...leaving.inputs].some((hasMuch) => hasMuch())
    if (leaving.goes) return false
    const content = '填写的内容还没有提交，要保留到下次继续填写吗？'
    // What would lead on from here later does so no more.
    page.turns++
    const answered = modal({ content, confirmText: '保留', cancelText: '放弃', dismissible: true })
    leaving.asked = answered
    void answered.then(async ({ confirm, cancel }) => {
      // A second "保留" no longer waits for the files.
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
  /** Stands for the page's own where that never comes again. */
  query?: string
  /** What `read` would give of the untouched form. Only letters that it lacks were entered. */
  begun?(): unknown
  much?: number
  /** The next visit goes on with the input while it is being sent, since the stored record lacks it. The caller then drops
   *  it. */
  goesOn?: boolean
}

/** Answers what `read` gave when the app was last left with a page of this address open, or when its user went back and
 *  chose to keep it. */
export function keptInput<T>(
  name: string,
  read: () => T | undefined,
  { query, begun, much = MUCH, goesOn }: InputOptions = {},
): T | undefined {
  const page = usePage()
  const address = `${page.route}?${query ?? page.rawQuery}`
  const { kept, lasts, leave, drop } = holdInput(name, read, address, inputsOn(page))
  const leaving = leavingOf(page)
  const isRefilled = lasts && kept !== undefined
  if (isRefilled) page.refilled.value = true
  /** Its user has kept it already, and touched nothing since. */
  const isSettled = () => isRefilled && !lastTyped(page)
  const hasMuch = () =>
    !isSettled() &&
    (kept !== undefined || lastTyped(page) > 0) &&
    (isUploading(page) || entered(read(), begun?.()) > much)
  leaving.inputs.add(hasMuch)
  onScopeDispose(() => {
    leaving.inputs.delete(hasMuch)
    const sending = underWay(page)
    // What was done on another page may have closed this one.
    const isLeft = (!leaving.goes || isSettled()) && !page.finished.value && !openPages().includes(page)
    if (leaving.stays || (sending ? goesOn : isLeft)) return leave(leaving.stays)
    // What is too long to go out without the app stays until it has arrived.
    if (!sending || outlastsApp(JSON.stringify(read()))) drop()
    if (!sending || page.finished.value) return
    // Its user has left while it was being sent: it is kept only if the server refuses it. Some forms finish their page
    // before the act ends, some after it.
    watch(page.finished, drop)
    void sending.then(() => page.finished.value || leave())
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
 * After a reload a reactive record gets back the fields that had been changed, and a ref its whole value. Call it before
 * anything watches them.
 */
export function useKeptInput<T>(name: string, state: Ref<T> | (T & object), options: KeptOptions<T> = {}): void {
  if (!isRef(state)) return void useKeptChanges<T & object>(name, options)(state)
  const asText = () => textOf(state.value, options.secret)
  const untouched = asText()
  const read = (): T | undefined => (options.sent?.() || asText() === untouched ? undefined : JSON.parse(asText()))
  const kept = keptInput(name, read, { begun: () => (untouched ? JSON.parse(untouched) : undefined) })
  if (kept !== undefined) state.value = kept
}

/**
 * For a form that a stored record fills later. Hand the filled form to the answer: it gets back the fields that had
 * been changed, and only those are kept, so the others show the record as it is now.
 */
export function useKeptChanges<F extends object>(name: string, { sent, secret = [] }: KeptOptions<F> = {}) {
  let changes: (() => object | undefined) | undefined
  let stored: Record<string, unknown> = {}
  const read = () => (sent?.() ? undefined : changes ? changes() : kept)
  const kept: object | undefined = keptInput(name, read, { begun: () => stored })
  return <T extends F>(form: T): T => {
    const plain = (): Record<string, unknown> => JSON.parse(JSON.stringify(form))
    stored = plain()
    if (!changes) Object.assign(form, kept)
    changes = () => {
      const changed = changesOf(plain(), stored)
      // The stored number would pass for the one that was typed: it is asked for again.
      for (const name of secret) if (name in changed) changed[name] = ''
      return Object.keys(changed).length ? changed : undefined
    }
    return form
  }
}
