/**
 * What this browser tab stores about the texts that the user is writing. Each text has a key, `writing`:
 *
 * | what                                       | where                              | by            |
 * | ------------------------------------------ | ---------------------------------- | ------------- |
 * | the unsent text, and a copy of `Progress`  | see `keptInput`                    | `keptWriting` |
 * | its `Progress`, such as options and covers | `articleProgress` in `tabRecords`  | `remember`    |
 * | the keys of texts that any tab has sent    | `triedTexts` in `storage`          | `inTurn`      |
 * | the requests under way                     | memory                             | `inTurn`      |
 *
 * An editor starts with `unsentOrStart` and hands its text to `PostOptions`, which calls `publishNews`. After a success
 * `remember` notes the time in `sent`, and deletes what was typed before.
 */
import { changeInput, isInUse, ownInputs, readInput, storedInputs, storeInput } from '@/composables/keptInput'
import { tabRecords } from '@/composables/tabRecords'
import type { Id } from '@/model/answer'
import type { CircleArticleDraft, CircleColumn } from '@/model/circle'
import { isRichText, newsType } from '@/model/news'
import { viewScope, type NewsInWriting, type NewsDraft, type PublishOptions } from '@/model/publish'
import { storage } from '@/platform/storage'
import { merged } from '@/utils/changesOf'
import { asRecord, entriesOf } from '@/utils/untrustedRecord'
import { defaultOptions, emptyNews, newWriting } from './newsInWriting'

interface Progress {
  options?: PublishOptions
  /** The options when the writer last turned this text into another one: the base of the three-way merge when that
   *  happens again. */
  passedOn?: PublishOptions
  covers?: Covers
  /** For a circle post: the column chosen in each circle, by the circle's id. */
  columns?: Record<Id, CircleColumn>
  /** The item or post that is being edited, as this tab last loaded or saved it: the base of the three-way merge. */
  before?: Partial<NewsDraft> | Partial<CircleArticleDraft>
  /** The `writing` that the stored item had when the editor opened it. The item gets a new `writing` when another
   *  editor saves it. So the server can tell whether the item was changed elsewhere. */
  after?: string
  /** The uuid of the text's draft on the server. The server also stores a draft when it refuses to publish a text with
   *  forbidden words. */
  draft?: string
  /** The time when the writer last published the text or saved it as a draft, with success. Anything typed later is
   *  unsent. */
  sent?: number
  /** What the next editor takes over when the writer turns a micro-post into an article, or an article into a
   *  micro-post: see `changeKind`. */
  carriedOver?: Partial<NewsInWriting>
  /** The key of the text that the writer has turned into this one, and the time of that. What was typed there before
   *  counts as sent once this text is sent. */
  madeFrom?: { writing: string; at: number }
  /** The key of the text into which the writer has turned this one. */
  turnedInto?: string
}

export const coverMode = { none: 0, single: 1, several: 2 } as const
/** The covers of an item. Empty slots are "" and come last. */
export interface Covers {
  mode: number
  slots: string[]
}

type Text = [writing: string, Progress]
const isText = (one: unknown): one is Text =>
  Array.isArray(one) && typeof one[0] === 'string' && asRecord(one[1]) === one[1]
const MOST_TEXTS = 20
const texts = () => entriesOf(tabRecords.get('articleProgress'), isText)

export const recall = (writing: string): Progress => texts().find(([one]) => one === writing)?.[1] ?? {}
export function remember(writing: string, progress: Progress): void {
  const { options: loaded = defaultOptions() } = recall(writing)
  const others = texts().filter(([one]) => one !== writing)
  tabRecords.set('articleProgress', [[writing, { ...recall(writing), ...progress }], ...others].slice(0, MOST_TEXTS))
  // The stored text keeps its `madeFrom` and `carriedOver`: `keptWriting` compares them with the new ones.
  const { madeFrom: linked, carriedOver: _carriedOver, ...changes } = progress
  const { sent = -1, options } = changes
  for (const [key, text] of keptTexts()) {
    if (text.writing !== writing) continue
    // Otherwise another visit would restore the sent text.
    if (text.typed <= sent) storeInput(key)
    else changeInput(key, { ...text, progress: { ...text.progress, ...changes } })
  }
  const { madeFrom } = recall(writing)
  // The writer may go back and publish the other text after all, so newly chosen options hold for it, too. Those that
  // haven't changed stay as they are there. A call that links the two texts brings no new choice.
  if (options && madeFrom && !linked) {
    const { options: stored } = lastProgress(madeFrom.writing)
    remember(madeFrom.writing, { options: merged({ stored, loaded, form: options }) })
  }
  if (sent < 0 || !madeFrom) return
  remember(madeFrom.writing, { sent: madeFrom.at })
  // If the writer turns the other text once more, that makes a new item: see `changeKind`.
  storage.set(TRIED, triedExcept(writing))
}

const TRIED = 'triedTexts'
const triedTexts = () => storage.get<string[]>(TRIED) || []
const triedExcept = (writing: string) => triedTexts().filter((one) => one !== writing)
export const rememberTried = (writing: string): void =>
  storage.set(TRIED, [writing, ...triedExcept(writing)].slice(0, MOST_TEXTS))
/** Whether any tab has sent the text, even if no answer has come. */
export const wasTried = (writing: string): boolean => triedTexts().includes(writing)

/** An unsent text as the browser's storage holds it. */
export interface KeptText {
  writing: string
  /** The time of the last typing, or 0. */
  typed: number
  /** The editor's content before the first change, as JSON. A text that is the same as this content isn't kept. */
  first?: string
  progress?: Progress
}

export const keptTexts = (): [key: string, text: KeptText][] =>
  storedInputs().flatMap((key): [string, KeptText][] => {
    const value = key.startsWith(ownInputs()) ? readInput<Partial<KeptText>>(key) : undefined
    return value?.writing ? [[key, { typed: 0, ...value } as KeptText]] : []
  })

/** The progress of a text, also if another tab has changed it since. */
const lastProgress = (writing: string): Progress => ({
  ...recall(writing),
  ...keptTexts().find(([, text]) => text.writing === writing)?.[1].progress,
})

export const unsentFor = (item: string): NewsInWriting | undefined =>
  keptTexts()
    .map(([, text]) => text as KeptText & NewsInWriting)
    .find(({ source }) => source === item)

/** Call this after saving or publishing a draft. It marks all texts of the draft as sent, so that `remember` deletes
 *  their copies in the browser's storage: otherwise an editor would restore them. There can be several texts, since
 *  opening a draft creates a new key (`writing`).
 *  `drafts`: the draft's uuid before the request and the uuid that the server returned, which may differ. */
export function markDraftsSent(drafts: (string | undefined)[], sent: number): void {
  for (const [writing, { draft }] of texts())
    if (draft && drafts.includes(draft)) remember(writing, { draft: undefined, sent })
}

/** Three-way merge for an edited item or post: the record as it is `stored` now, with the writer's changes. */
export const editOf = <T extends NewsDraft | CircleArticleDraft>(
  writing: string,
  stored: Partial<T> | undefined,
  form: T,
): T => merged({ stored, loaded: recall(writing).before as Partial<T> | undefined, form })

/** Call this before a micro-post continues in the editor for articles, or an article in the editor for micro-posts.
 *  Pass the title, the content and the returned key (`writing`) in the query of the new editor's page. That editor
 *  finds further fields, such as the topics, under this key.
 *  The new text gets a key of its own, since the writer may publish both. But if the old text was already sent, or
 *  edits a stored item, both have the same key, so that the server doesn't create a second item. */
export function changeKind({ writing, type: _type, uploadList: _covers, ...others }: NewsInWriting): string {
  const { options, passedOn = defaultOptions(), turnedInto: made = '' } = recall(writing)
  /** The storage key of the text made from this one before, if it is unsent. */
  const key = keptTexts().find(([, text]) => text.writing === made)?.[0]
  const { covers, options: own } = lastProgress(made)
  // An open editor keeps its text to itself, and publishing another text with its key would delete it.
  const goesOn = key ? !isInUse(key) : wasTried(made)
  const next = others.source || wasTried(writing) ? writing : goesOn ? made : newWriting()
  if (next !== writing) {
    remember(writing, { turnedInto: next, passedOn: options })
    // The made text keeps its own options, except for those that the writer has changed here since.
    const stored = next === made ? own : undefined
    const given = options && { options: merged({ stored, loaded: passedOn, form: options }) }
    // What is for followers here must not become public there, even if the writer had chosen that before.
    if (given && options.view_scope === viewScope.followers) given.options.view_scope = viewScope.followers
    remember(next, { ...given, covers, madeFrom: { writing, at: Date.now() } })
  }
  remember(next, { carriedOver: others })
  return next
}

/** Call this when the writer has replaced the whole text. The new text gets a new key (`writing`). The old text may
 *  have been published although the server's answer was lost: with the old key, the new text would overwrite it. If the
 *  writer edits a stored item (`source`), the key stays, since the new text should overwrite that item. */
export function beginAnew(post: Pick<NewsInWriting, 'source' | 'writing'>): void {
  if (post.source) return
  const { options } = recall(post.writing)
  post.writing = newWriting()
  if (options) remember(post.writing, { options })
}

/** Returns the start values for the editor of a new text. If the writer has turned a micro-post into an article, or the
 *  other way round, the values include the fields that `changeKind` has stored. */
export const startingNews = (writing?: string): NewsInWriting => {
  const start = emptyNews(writing)
  return { ...start, ...recall(start.writing).carriedOver }
}

export function startingCovers(post: NewsInWriting): Covers {
  const chosen = isRichText(post.type) && recall(post.writing).covers
  if (chosen) return chosen
  if (post.type === newsType.video) return { mode: coverMode.single, slots: [post.videoSrc] }
  const slots = post.uploadList.length ? post.uploadList : post.ownImage
  return { mode: Math.min(slots.length, coverMode.several), slots }
}
