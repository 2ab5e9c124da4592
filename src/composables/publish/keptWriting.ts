/** Keeps the unsent text of an editor over a reload and for the next visit. */
import { onBeforeUnmount, onMounted } from 'vue'
import { QUIET } from '@/api/client'
import { getOrganizeList } from '@/api/organize'
import { actingAgency } from '@/composables/account/self'
import { keptInput, ownInputs } from '@/composables/keptInput'
import { text, useQuery } from '@/composables/query'
import type { NewsInWriting } from '@/model/publish'
import { modal } from '@/platform/dialogs'
import { usePage, type PageInstance, type PagePath } from '@/platform/pages'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import { lastTyped } from '@/platform/typed'
import { keptTexts, recall, remember, type KeptText } from './progress'
import { editors, sending, sendsFrom } from './sending'

/** Returns what the editor starts from: the text that `keptWriting` returns, or else `start`. */
export function unsentOrStart(start: NewsInWriting, current: () => NewsInWriting): NewsInWriting {
  // `query` is the part of the storage key by which the editor finds a new text at the next visit. A stored item is
  // found by its uuid (`item`) instead. The page's whole query can't be used, since it may contain another topic or
  // activity then. A text that was turned into another kind, such as a micro-post into an article, is found by its
  // `writing`. An answer is found by its question (`uuidQ`). Any other new text is found by its kind.
  const { writing, uuidQ } = useQuery({ writing: text, uuidQ: text })
  const kept = keptWriting('writing', current, {
    item: start.source,
    edits: start.released,
    query: writing || uuidQ || `new ${start.type}`,
  })
  const { after } = recall(start.writing)
  if (kept && start.source && ![kept.writing, recall(kept.writing).after].includes(after)) void offerNewer(usePage())
  // `start` shows whether the draft has been published since the text was kept. If so, the text must change the
  // published item.
  const { released, modify, modifyId } = start
  const given = start.source ? { released, modify, modifyId } : start.activity && { activity: start.activity }
  return kept ? { ...kept, ...given } : start
}

/** Asks whether to open the newer version of an item that was changed elsewhere while the text in this editor was
 *  unsent. */
export async function offerNewer({ replace, route, query }: PageInstance): Promise<void> {
  const content = '这篇内容后来在别处改过，这里是你之前没有提交的。要打开新的那一版吗？'
  const { confirm } = await modal({ content, confirmText: '打开新的', cancelText: '继续写' })
  if (confirm) void replace({ path: `/${route}` as PagePath, query })
}

/** Keeps the text of an editor. Returns the unsent text of an earlier visit, if there is one. `item`: the stored item
 *  that is being edited. `edits`: whether this item is already published. If so, the unsent text is returned only after
 *  a tap on "恢复". Otherwise the user might publish old changes without noticing them. */
export function keptWriting<T extends { writing: string; topic?: unknown }>(
  name: string,
  current: () => T,
  { item = '', query, edits }: { item?: string; query?: string; edits?: boolean } = {},
): T | undefined {
  const page = usePage()
  editors.set(page, () => current().writing)
  let last: T | undefined
  // The user may close the editor while its text is being sent. If the request then fails, the text must be stored.
  // `current()` can't read a closed editor, so `last` holds the text.
  onBeforeUnmount(() => {
    last = current()
    editors.delete(page)
  })
  const unsent = (text?: T & KeptText) => {
    const { sent = -1 } = recall(text?.writing ?? '')
    return text && sent < text.typed ? text : undefined
  }
  const state = () => {
    const now = last ?? current()
    return { ...now, progress: recall(now.writing) }
  }
  // A new `writing` alone doesn't count as a change of the text, see `beginAnew`.
  const asText = () => JSON.stringify({ ...state(), writing: '' })
  let first = ''
  let opened = ''
  onMounted(() => {
    opened = asText()
    first = kept?.first ?? opened
  })
  const read = () => {
    if (asText() === first) return undefined
    // Opening the editor from an activity or a topic adds this activity or topic to the restored text. Until the user
    // changes something, the text stays stored without this addition.
    if (asText() === opened) return unsent(kept)
    const now = state()
    const typed = lastTyped(page) || (kept?.typed ?? 0)
    const isLeft = last && !sending.has(item) && !sending.has(now.writing)
    // Once the user has left the editor, its text is kept only if the user has typed something.
    return typed || !isLeft ? unsent({ ...now, typed, first }) : undefined
  }
  const kept = unsent(
    keptInput(name, read, { query: item || query, goesOn: Boolean(item), edits: edits && !sending.has(item) }),
  )
  if (!kept) return undefined
  // The text may come from another tab. This tab takes over what the other tab remembered about the text, such as its
  // options.
  remember(kept.writing, { ...kept.progress, ...recall(kept.writing) })
  const work = sending.get(item) ?? sending.get(kept.writing)
  if (work) sendsFrom(page, work)
  const { typed: _typed, first: _first, progress: _progress, ...words } = kept
  return structuredClone(words) as unknown as T
}

/** Turns unsent texts for an agency into personal texts if the writer has left that agency. Does nothing while the
 *  writer acts for any agency. */
export async function takeOverAgencyTexts(): Promise<void> {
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
