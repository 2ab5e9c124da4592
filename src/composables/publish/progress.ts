/** What this tab knows of a text: its options, its draft on the server, and when it was sent. */
import { keptUnder, ownInputs } from '@/composables/keptInput'
import { tabRecords } from '@/composables/tabRecords'
import type { CircleArticleDraft, CircleColumn } from '@/model/circle'
import { isRichText, newsType } from '@/model/news'
import type { HandOff, NewsDraft, PublishOptions } from '@/model/publish'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import { merged } from '@/utils/changesOf'
import { emptyHandOff, newWriting } from './handOff'

/** What happened to a text after it left its editor. It holds when the writer goes back and comes again. */
interface Progress {
  options?: PublishOptions
  covers?: Covers
  /** Of a circle's post. */
  column?: CircleColumn
  /** The item or post that it changes, as its writer knows it. */
  before?: Partial<NewsDraft> | Partial<CircleArticleDraft>
  /** What had changed that item last when the text went on with it. */
  after?: string
  /** The draft in which the server keeps it, saved or refused. */
  draft?: string
  /** When the writer sent what the server has, published or as a draft. */
  sent?: number
  /** What it takes along when it becomes another kind, beside the words: a long micro-post goes on as an article, a short
   *  article as a micro-post. */
  turned?: Partial<HandOff>
}

/** `mode`: 0 no cover, 1 one, 2 several. An empty slot is "", and stands only at the end. */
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

/** What an editor keeps of an unsent text. */
export interface KeptText {
  writing: string
  /** When its writer last typed in it, or 0. */
  typed: number
  progress?: Progress
}

/** All of them, by key. */
export const keptTexts = (kept: Storage): [key: string, text: KeptText][] =>
  Object.keys(kept).flatMap((key): [string, KeptText][] => {
    const value = key.startsWith(ownInputs()) ? keptUnder<Partial<KeptText>>(key, kept) : undefined
    return value?.writing ? [[key, { typed: 0, ...value } as KeptText]] : []
  })

/** An editor that was closed by a reload doesn't do it, and another tab would find it as unsent. */
const forget = (writing: string, sent: number) => (kept: Storage) => {
  for (const [key, text] of keptTexts(kept)) if (text.writing === writing && text.typed <= sent) kept.removeItem(key)
}

/** The server has these drafts anew, or they are out. What else this tab holds of their text is an older version. */
export function settle(drafts: (string | undefined)[], sent: number): void {
  for (const [writing, { draft }] of texts())
    if (draft && drafts.includes(draft)) remember(writing, { draft: undefined, sent })
}

/** The whole of an edited item or post: as it is `stored` by now, with what its writer has changed. */
export const editOf = <T extends NewsDraft | CircleArticleDraft>(
  writing: string,
  stored: Partial<T> | undefined,
  form: T,
): T => merged({ stored, loaded: recall(writing).before as Partial<T> | undefined, form })

/** A text that becomes another kind stays the same one, also for the server. */
export function turn({
  title: _title,
  content: _content,
  type: _type,
  uploadList: _covers,
  ...others
}: HandOff): string {
  remember(others.writing, { turned: others })
  return others.writing
}

/** Another text in the place of the old one is a new item. The old one may be published, though its answer was lost, and
 *  stays. A stored item that was opened for an edit stays that item. */
export function beginAnew(post: Pick<HandOff, 'source' | 'writing'>): void {
  if (post.source) return
  const { options } = recall(post.writing)
  post.writing = newWriting()
  if (options) remember(post.writing, { options })
}

/** What an editor begins with that goes on with a text of another kind. */
export const turnedHandOff = (writing?: string): HandOff => {
  const start = emptyHandOff(writing)
  return { ...start, ...recall(start.writing).turned }
}

/** The covers that the options page starts with. Only an article's are chosen there. */
export function startingCovers(post: HandOff): Covers {
  const chosen = isRichText(post.type) && recall(post.writing).covers
  if (chosen) return chosen
  if (post.type === newsType.video) return { mode: 1, slots: [post.videoSrc] }
  const slots = post.uploadList.length ? post.uploadList : post.ownImage
  return { mode: Math.min(slots.length, 2), slots }
}
