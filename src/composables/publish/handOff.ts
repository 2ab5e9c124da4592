/** The record that every editor works on: how it starts, how it travels, and the body that is made of it. */
import { onBeforeUnmount, onMounted } from 'vue'
import { QUIET } from '@/api/client'
import { getOrganizeList } from '@/api/organize'
import { actingAgency } from '@/composables/account/self'
import { running } from '@/composables/action'
import { keptInput, keptUnder, ownInputs } from '@/composables/keptInput'
import { text, useQuery } from '@/composables/query'
import { tabRecords } from '@/composables/tabRecords'
import type { CircleArticleDraft, CircleColumn } from '@/model/circle'
import { isRichText, newsType, type NewsItem } from '@/model/news'
import { release, type HandOff, type NewsDraft, type PublishOptions, type Vote } from '@/model/publish'
import { modal } from '@/platform/dialogs'
import { usePage, type PageInstance, type PagePath } from '@/platform/pages'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import { lastTyped } from '@/platform/typed'
import { merged } from '@/utils/changesOf'
import { readTime } from '@/utils/dates'
import { isOn, toNum } from '@/utils/flags'
import { withoutWatermark } from '@/utils/watermark'

export const HOUR = 3_600_000
export const DAY = 24 * HOUR

const WRITING = 'writing'

export const noVote = (): Vote => ({ vote_title: '', vote: [], vote_time: DAY })

export const noOptions = (): PublishOptions => ({
  is_original: 0,
  classification: [],
  user_tag: {},
  label: 0,
  view_scope: 1,
  charge_price: 0,
  release_time: '',
  anonymous: false,
  is_download: false,
  address_name: '',
  address: '',
  longitude: '',
  latitude: '',
})

export const optionsIn = (post: HandOff) =>
  Object.fromEntries(
    Object.keys(noOptions()).map((name) => [name, post[name as keyof HandOff]]),
  ) as unknown as PublishOptions

/** Whether a text can be given a time: what is out stays out. */
export const mayWait = (stored: boolean, time = ''): boolean => !stored || readTime(time) > Date.now()

export const newWriting = (): string => `${Date.now()}-${Math.random().toString(36).slice(2)}`

export const emptyHandOff = (writing = newWriting()): HandOff => ({
  ...noOptions(),
  ...noVote(),
  writing,
  title: '',
  content: '',
  type: newsType.article,
  videoSrc: '',
  videoSrcs: '',
  videoDuration: 0,
  files: [],
  uploadList: [],
  ownImage: [],
  drafts: false,
  source: '',
  released: false,
  modify: false,
  modifyId: '',
  room: null,
  circle: '',
  businessShow: {},
  topic: [],
  at_users: [],
  outer_chain: {},
  ...recall(writing).turned,
})

/** A stored vote has an end, an editor's a duration: what is left of it, in whole hours. */
function voteOf({ vote_title, vote, vote_time }: NewsItem): Vote {
  if (!vote_title || !vote?.length) return noVote()
  const hours = Math.ceil((toNum(vote_time) - Date.now()) / HOUR)
  return { vote_title, vote, vote_time: hours > 0 ? hours * HOUR : DAY }
}

function optionsOf(item: NewsItem): PublishOptions {
  const { user_tag, release_time } = item
  return {
    is_original: toNum(item.is_original),
    classification: item.classification ?? [],
    user_tag: user_tag?.id ? { id: user_tag.id, name: user_tag.name } : {},
    label: toNum(item.label),
    view_scope: toNum(item.view_scope) || 1,
    charge_price: Math.trunc(toNum(item.charge_price)),
    release_time: release_time && readTime(release_time) > Date.now() ? release_time.slice(0, 16) : '',
    anonymous: isOn(item.anonymous),
    is_download: isOn(item.is_download),
    address_name: item.address_name ?? '',
    address: item.address ?? '',
    longitude: item.longitude ?? '',
    latitude: item.latitude ?? '',
  }
}

/** A stored item, and the question that it answers, as an editor starts from it. */
export function handOffOf(item: NewsItem, question?: NewsItem): HandOff {
  const files = item.detail?.files ?? ''
  const cover = item.cover ?? []
  return {
    ...emptyHandOff(),
    ...optionsOf(item),
    ...voteOf(item),
    ...(item.news_type === newsType.video
      ? { videoSrc: cover[0] ?? '', videoSrcs: files, videoDuration: toNum(item.video_time) }
      : { files: files.split('|-=-|').filter(Boolean) }),
    title: question?.title ?? item.title ?? '',
    content: item.detail?.contnet ?? '',
    type: item.news_type,
    news: question?.uuid,
    uploadList: cover,
    drafts: true,
    source: item.uuid,
    released: toNum(item.is_release) > 0,
    activity: item.activity || undefined,
    room: item.room?.uuid ?? null,
    circle: item.circle?.id ?? '',
    topic: (item.topic ?? []).map(({ title }) => title),
    at_users: item.news_at ?? [],
    outer_chain: item.outer_chain?.type ? item.outer_chain : {},
  }
}

/** What the record lacks is empty. */
export function storedHandOff(): HandOff | undefined {
  const stored = tabRecords.get<Partial<HandOff>>('article')
  return stored ? { ...emptyHandOff(), ...stored } : undefined
}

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

/** The texts that their editors have kept, by key. */
const keptTexts = (kept: Storage): [key: string, text: Kept][] =>
  Object.keys(kept).flatMap((key): [string, Kept][] => {
    const value = key.startsWith(ownInputs()) ? keptUnder<Partial<Kept>>(key, kept) : undefined
    return value?.writing ? [[key, { typed: 0, ...value } as Kept]] : []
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

/** It stays the same text, also for the server. */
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

/** Whoever puts another text in the place of his own writes a new one. The old one may be out, though no answer said so,
 *  and stays. What was opened to be changed stays that item. */
export function beginAnew(post: Pick<HandOff, 'source' | 'writing'>): void {
  if (post.source) return
  const { options } = recall(post.writing)
  post.writing = newWriting()
  if (options) remember(post.writing, { options })
}

const sending = new Map<string, Promise<unknown>>()
/** How many were sent. */
let settled = 0
/** The open editors, and what each is writing. */
const editors = new Map<PageInstance, () => string>()

/** Whoever leaves the editor meanwhile isn't asked about a text that he has sent. He finds it there if it is refused. */
function sendsFrom(page: PageInstance, work: Promise<unknown>): void {
  const own = { record: work, page, work }
  const end = () => running.delete(own)
  running.add(own)
  work.then(end, end)
}

interface Text {
  writing: string
  /** The item that it changes: that one may be edited anew meanwhile. */
  edited?: string
}

/** Whoever sends a text again while it is sent waits until it is known what became of it. */
export async function inTurn<T>(
  { writing, edited: text = writing }: Text,
  send: (begun: number) => Promise<T>,
  wait = () => () => {},
): Promise<T> {
  const begun = Date.now()
  const run = () => send(begun)
  const before = sending.get(text)?.finally(wait())
  const work = before ? before.then(run, run) : run()
  sending.set(text, work)
  for (const [page, written] of editors) if (written() === writing) sendsFrom(page, work)
  return work.finally(() => {
    if (sending.get(text) === work) sending.delete(text)
    settled++
  })
}

/** Reads an item for its editor. The answer may lack what has been sent meanwhile. */
export async function readSettled<T>(read: () => Promise<T>): Promise<T> {
  const before = settled
  const found = await read()
  return settled === before ? found : read()
}

/** What an editor starts from: after a reload, the text as `current` last gave it. */
export function resumed(start: HandOff, current: () => HandOff, query?: string): HandOff {
  // The addresses of a turned text and of an answer also hold words, which may be others the next time. That of a draft
  // changes when it turns out to be published.
  const { writing, uuidQ } = useQuery({ writing: text, uuidQ: text })
  const kept = keptWriting(WRITING, current, start, {
    item: start.source,
    query: query || writing || uuidQ || undefined,
  })
  const { after } = recall(start.writing)
  if (kept && start.source && ![kept.writing, recall(kept.writing).after].includes(after)) void offerNewer(usePage())
  // The draft may be out by now: then the text changes what is out.
  const { released, modify, modifyId } = start
  return kept ? { ...kept, ...(start.source && { released, modify, modifyId }) } : start
}

/** What its writer has left here is older than what he has made of the item on another phone, or in another tab. */
export async function offerNewer({ replace, route, query }: PageInstance): Promise<void> {
  const content = '这篇内容后来在别处改过，这里是你之前没有提交的。要打开新的那一版吗？'
  const { confirm } = await modal({ content, confirmText: '打开新的', cancelText: '继续写' })
  if (confirm) void replace({ path: `/${route}` as PagePath, query })
}

/** So many letters are a sentence that nobody wants to write anew. */
const SENTENCE = 10

interface Kept {
  writing: string
  /** When its writer last typed in it, or 0. */
  typed: number
  progress?: Progress
}

/** For an editor, of an `item` or of a new text: the text as it was last left there, unless the server has it since.
 *  `start` is what the editor begins with otherwise. */
export function keptWriting<T extends { writing: string }>(
  name: string,
  current: () => T,
  start: Partial<T>,
  { item = '', query }: { item?: string; query?: string } = {},
): T | undefined {
  const page = usePage()
  editors.set(page, () => current().writing)
  let last: T | undefined
  // A text that is still being sent is asked for once more when its surface has gone.
  onBeforeUnmount(() => {
    last = current()
    editors.delete(page)
  })
  // Whoever goes back to a text while it is sent may write on.
  const unsent = (text?: T & Kept) => {
    const { sent = -1 } = recall(text?.writing ?? '')
    return text && sent < text.typed ? text : undefined
  }
  const state = () => {
    const now = last ?? current()
    return { ...now, progress: recall(now.writing) }
  }
  let first = ''
  onMounted(() => (first = JSON.stringify(state())))
  const begun = () => {
    const { writing } = current()
    return kept ? { ...state(), ...start, writing } : first && JSON.parse(first)
  }
  const read = () => {
    const now = state()
    const typed = lastTyped(page) || (kept?.typed ?? 0)
    const isLeft = last && !sending.has(item) && !sending.has(now.writing)
    // One that its writer has only looked at begins as it is stored by then.
    if (!typed && (isLeft || (!kept && JSON.stringify(now) === first))) return undefined
    return unsent({ ...now, typed })
  }
  const kept = unsent(keptInput(name, read, { query: item || query, begun, much: SENTENCE, goesOn: Boolean(item) }))
  if (!kept) return undefined
  // It may come from another tab, which knew more of it.
  remember(kept.writing, { ...kept.progress, ...recall(kept.writing) })
  const work = sending.get(item) ?? sending.get(kept.writing)
  if (work) sendsFrom(page, work)
  return kept
}

/** A text belongs to its writer: what he was writing for an agency that he has left since, or that has closed, goes on as
 *  his own. For an editor, before it starts. */
export async function takeOver(): Promise<void> {
  if (actingAgency()) return
  const own = ownInputs()
  const texts = [withTabStorage, withPhoneStorage].flatMap(
    (within) =>
      within((kept) =>
        keptTexts(kept).flatMap(([key]) => {
          const [agency, ...rest] = key.slice(own.length).split(':')
          return agency ? { within, key, agency, mine: `${own}:${rest.join(':')}` } : []
        }),
      ) ?? [],
  )
  if (!texts.length) return
  const joined = await getOrganizeList(undefined, QUIET).catch(() => undefined)
  if (!joined) return
  const ended = texts.filter(({ agency }) => !joined.data.some(({ uuid }) => uuid === agency))
  for (const { within, key, mine } of ended)
    within((kept) => {
      kept.setItem(mine, kept.getItem(key)!)
      kept.removeItem(key)
    })
}

export const voteOptions = ({ vote_title, vote }: Vote) => (vote_title ? vote.filter((option) => option.trim()) : [])

/** The body of `homeCreate` and `homeCompile`. */
export function publishBody(post: HandOff, covers = post.uploadList): NewsDraft {
  const isVideo = post.type === newsType.video
  const keys = (list: string[]) => list.filter(Boolean).map((key) => (post.anonymous ? withoutWatermark(key) : key))
  const { title, activity, news, outer_chain, room, release_time, view_scope, topic, label } = post
  const { address_name, address, longitude, latitude, vote_title } = post
  return {
    title,
    contnet: post.content,
    news_type: post.type,
    is_release: release.publish,
    write_type: 3,
    is_original: post.type === newsType.question ? 0 : post.is_original,
    cover: keys(isVideo ? [post.videoSrc] : covers),
    file: keys(isVideo ? [post.videoSrcs] : post.files),
    circle: toNum(post.circle),
    user_tag_id: post.user_tag.id ?? '',
    at_users: post.at_users.map(({ id }) => id),
    classification: post.classification.map(({ value }) => value),
    anonymous: post.anonymous ? 1 : 0,
    activity,
    news,
    outer_chain,
    room,
    release_time,
    // A paid article may have become a micro-post, which is free.
    charge_price: post.type <= newsType.video ? post.charge_price : 0,
    view_scope,
    topic,
    label,
    address_name,
    address,
    longitude,
    latitude,
    vote: voteOptions(post),
    vote_title,
    vote_time: Date.now() + post.vote_time,
    ...(isVideo && { is_download: post.is_download ? 1 : 0, video_time: post.videoDuration }),
  }
}

/** The covers that the options page starts with. Only an article's are chosen there. */
export function startingCovers(post: HandOff): Covers {
  const chosen = isRichText(post.type) && recall(post.writing).covers
  if (chosen) return chosen
  if (post.type === newsType.video) return { mode: 1, slots: [post.videoSrc] }
  const slots = post.uploadList.length ? post.uploadList : post.ownImage
  return { mode: Math.min(slots.length, 2), slots }
}
