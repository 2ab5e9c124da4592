/** What this browser tab stores about each text that the user is writing, such as its options and covers. Each record
 *  is found by the text's `writing`. `keptWriting` stores the text itself. */
import { readKept, ownInputs } from '@/composables/keptInput'
import { tabRecords } from '@/composables/tabRecords'
import type { CircleArticleDraft, CircleColumn } from '@/model/circle'
import { isRichText, newsType } from '@/model/news'
import type { NewsInWriting, NewsDraft, PublishOptions } from '@/model/publish'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import { merged } from '@/utils/changesOf'
import { emptyNews, newWriting } from './newsInWriting'

interface Progress {
  options?: PublishOptions
  covers?: Covers
  /** Only for a post in a circle. */
  column?: CircleColumn
  /** The item or post that is being edited, as this tab last loaded or saved it: the base of the three-way merge. */
  before?: Partial<NewsDraft> | Partial<CircleArticleDraft>
  /** The `writing` of the stored item when the editor opened it. It tells the server whether the item was changed
   *  elsewhere since. */
  after?: string
  /** The uuid of the text's draft on the server. The server also stores a draft when it refuses to publish a text with
   *  forbidden words. */
  draft?: string
  /** The time when the writer last published the text or saved it as a draft, with success. Anything typed later is
   *  unsent. */
  sent?: number
  /** What `changeKind` has kept for the editor of the other kind. */
  carriedOver?: Partial<NewsInWriting>
}

export const coverMode = { none: 0, single: 1, several: 2 } as const
/** The covers of an item. Empty slots are "" and come last. */
export interface Covers {
  mode: number
  slots: string[]
}

type Texts = [writing: string, Progress][]
const MOST_TEXTS = 20
const texts = () => tabRecords.get<Texts>('articleProgress') ?? []

export const recall = (writing: string): Progress => texts().find(([one]) => one === writing)?.[1] ?? {}
export function remember(writing: string, progress: Progress): void {
  const others = texts().filter(([one]) => one !== writing)
  tabRecords.set('articleProgress', [[writing, { ...recall(writing), ...progress }], ...others].slice(0, MOST_TEXTS))
  if (progress.sent) for (const within of [withTabStorage, withPhoneStorage]) within(forget(writing, progress.sent))
}

/** An unsent text as the browser's storage holds it. */
export interface KeptText {
  writing: string
  /** The time of the last typing, or 0. */
  typed: number
  /** The editor's content before the first change, as JSON. A text that is the same as this content isn't kept. */
  first?: string
  progress?: Progress
}

export const keptTexts = (kept: Storage): [key: string, text: KeptText][] =>
  Object.keys(kept).flatMap((key): [string, KeptText][] => {
    const value = key.startsWith(ownInputs()) ? readKept<Partial<KeptText>>(key, kept) : undefined
    return value?.writing ? [[key, { typed: 0, ...value } as KeptText]] : []
  })

export const unsentFor = (item: string): NewsInWriting | undefined =>
  [withTabStorage, withPhoneStorage]
    .flatMap((within) => within(keptTexts) ?? [])
    .map(([, text]) => text as KeptText & NewsInWriting)
    .find(({ source }) => source === item)

/** Deletes the stored copies of a text that was sent. Otherwise another tab would restore the text as unsent. */
const forget = (writing: string, sent: number) => (kept: Storage) => {
  for (const [key, text] of keptTexts(kept)) if (text.writing === writing && text.typed <= sent) kept.removeItem(key)
}

/** Call this after saving or publishing a draft. `drafts`: the draft's old uuid, and the one in the server's answer.
 *  This tab may still store an older text of the same draft, under another `writing`. The older text is marked as sent:
 *  otherwise an editor would restore it. */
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

/** Call this before opening the editor for another kind of item. It stores all fields for that editor except title,
 *  content, type and covers. The caller passes title and content in the query of the editor's page, together with the
 *  returned key: with the same key, the server doesn't create a second item. */
export function changeKind({
  title: _title,
  content: _content,
  type: _type,
  uploadList: _covers,
  ...others
}: NewsInWriting): string {
  remember(others.writing, { carriedOver: others })
  return others.writing
}

/** Call this when the writer has replaced the whole text by a new one. The new text gets a new key. The server may have
 *  published the old text without the app knowing, since an answer can be lost. With the same key, the new text would
 *  then overwrite the old one. If the editor was opened with a stored item, the key stays: the new text is meant to
 *  overwrite that item. */
export function beginAnew(post: Pick<NewsInWriting, 'source' | 'writing'>): void {
  if (post.source) return
  const { options } = recall(post.writing)
  post.writing = newWriting()
  if (options) remember(post.writing, { options })
}

/** Returns the start values for the editor of a new text. After a switch from another kind of item, these include the
 *  fields that `changeKind` has kept under the key `writing`. The editor's page takes title and content from its
 *  query. */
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
