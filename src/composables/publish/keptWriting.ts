/** Keeps the unsent text of an editor over a reload and for the next visit. */
import { onBeforeUnmount, onMounted } from 'vue'
import { QUIET } from '@/api/client'
import { getOrganizeList } from '@/api/organize'
import { actingAgency } from '@/composables/account/self'
import { keptInput, ownInputs, readInput, storeInput } from '@/composables/keptInput'
import { text, useQuery } from '@/composables/query'
import type { NewsInWriting } from '@/model/publish'
import { modal } from '@/platform/dialogs'
import { usePage, type PageInstance } from '@/platform/pages'
import { lastTyped } from '@/platform/typed'
import { newWriting } from './newsInWriting'
import { keptTexts, recall, remember, wasTried, type KeptText } from './progress'
import { editors, sending, sendsFrom } from './sending'

/** Returns what the editor starts from: the text that `keptWriting` returns, or else `start`. */
export function unsentOrStart(start: NewsInWriting, current: () => NewsInWriting): NewsInWriting {
  // A new text has no id yet, so its storage key contains `query` instead. For an answer this is the question's id
  // (`uuidQ`), for any other text only the kind. The page's own query can't be used: at the next visit it may contain
  // another topic or activity, and the editor wouldn't find the text. If a micro-post is turned into an article, or the
  // other way round, the next editor restores only that text (`writing`).
  const { writing, uuidQ } = useQuery({ writing: text, uuidQ: text })
  const kept = keptWriting('writing', current, {
    item: start.source,
    edits: start.released,
    query: uuidQ || `new ${start.type}`,
    only: writing,
  })
  const { after } = recall(start.writing)
  if (kept && start.source && ![kept.writing, recall(kept.writing).after].includes(after)) void offerNewer(usePage())
  // The draft may have been published after `kept` was stored. So `start`, not `kept`, decides whether publishing
  // changes an existing item.
  const { released, modify, modifyId } = start
  const given = start.source ? { released, modify, modifyId } : start.activity && { activity: start.activity }
  return kept ? { ...kept, ...given } : start
}

/** Call this if the editor shows unsent text of an item that was changed elsewhere since. Asks whether to open the
 *  item's current version instead. "恢复" then brings the unsent text back. Returns false if the writer has closed the
 *  question without an answer. */
export async function offerNewer(
  page: PageInstance,
  content = '这篇内容已在别处修改过，当前显示的是你之前没有提交的版本。要打开最新版本吗？',
  confirmText = '打开最新版本',
): Promise<boolean> {
  // A tap on "恢复" has answered the question.
  if (page.fills) return true
  const { confirm, cancel } = await modal({ content, confirmText, cancelText: '继续写' })
  if (confirm) page.beginAnew?.(false)
  return confirm || cancel
}

/** Keeps the text of an editor. Returns the unsent text of an earlier visit, with which the editor should open.
 *  `item`: the id of the stored item or draft that is being edited. `edits`: whether it is published or scheduled. If
 *  so, a later visit first offers the unsent text with the button "恢复", so that the user doesn't publish old changes
 *  by mistake. */
export function keptWriting<T extends { writing: string; topic?: unknown }>(
  name: string,
  current: () => T,
  { item = '', query, edits, only }: { item?: string; query?: string; edits?: boolean; only?: string } = {},
): T | undefined {
  const page = usePage()
  editors.set(page, () => current().writing)
  let last: T | undefined
  // Copies the text before the editor closes, since `current()` can't read a closed rich-text editor. The text may have
  // to be stored later, for example if a running request fails.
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
    // The user has changed nothing at this visit, so the text of the earlier visit stays stored as it was. `state()`
    // would add the activity or topic from which the editor was opened this time.
    if (asText() === opened) return unsent(kept)
    const now = state()
    const typed = lastTyped(page) || (kept?.typed ?? 0)
    const isLeft = last && !sending.has(item) && !sending.has(now.writing)
    // Once the user has left the editor, its text is kept only if the user has typed something.
    return typed || !isLeft ? unsent({ ...now, typed, first }) : undefined
  }
  const kept = unsent(
    keptInput<T & KeptText>(name, read, {
      query: item || query,
      staysWhileSent: Boolean(item || only),
      edits: edits && !sending.has(item),
      fits(text) {
        if (item) return true
        if (only) return text?.writing === only
        // While a text is being sent, neither it nor the text from which it was made opens in an editor for a new text.
        return ![text?.writing, text?.progress?.turnedInto].some((one = '') => sending.has(one))
      },
      // If two tabs published the text with the same key, the later one would overwrite the other one's item. But a text
      // that was sent keeps its key: if only the answer was lost, a new key would make a second item. And a micro-post
      // and the article made from it find each other by their keys.
      taken(text) {
        const { madeFrom, turnedInto } = text.progress ?? {}
        if (!item && !madeFrom && !turnedInto && !wasTried(text.writing)) text.writing = newWriting()
      },
    }),
  )
  if (!kept) return undefined
  const { madeFrom, carriedOver, ...progress } = kept.progress ?? {}
  // If the writer has turned the other text into this one again, `changeKind` has stored how that text is now.
  const now = { madeFrom, carriedOver, ...(only && recall(item ? only : kept.writing)) }
  remember(kept.writing, { ...progress, madeFrom: now.madeFrom, carriedOver: now.carriedOver })
  if (JSON.stringify(carriedOver) !== JSON.stringify(now.carriedOver)) {
    // The question must tell what each answer costs. Without an answer, the changes in the other text stay unsent.
    const content = '上次生成后你又改过内容，这里还没有这些改动。重新生成会加上它们，但会替换你在这里写的内容。'
    void offerNewer(page, content, '重新生成').then(
      (answered) => answered || remember(kept.writing, { madeFrom, carriedOver }),
    )
  }
  const work = sending.get(item) ?? sending.get(kept.writing)
  if (work) sendsFrom(page, work)
  const { typed: _typed, first: _first, progress: _progress, ...words } = kept
  return structuredClone(words) as unknown as T
}

/** Turns unsent texts for an agency into personal texts if the writer has left that agency. */
export async function takeOverAgencyTexts(): Promise<void> {
  if (actingAgency()) return
  const own = ownInputs()
  const texts = keptTexts().flatMap(([key]) => {
    const [agency, ...rest] = key.slice(own.length).split(':')
    return agency ? { key, agency, mine: `${own}:${rest.join(':')}` } : []
  })
  if (!texts.length) return
  const joined = await getOrganizeList(undefined, QUIET).catch(() => undefined)
  if (!joined) return
  const ended = texts.filter(({ agency }) => !joined.data.some(({ uuid }) => uuid === agency))
  for (const { key, mine } of ended) {
    storeInput(mine, readInput(key))
    storeInput(key)
  }
}
