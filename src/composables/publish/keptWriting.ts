/** The text of an editor outlasts a reload, and waits for the next visit. */
import { onBeforeUnmount, onMounted } from 'vue'
import { QUIET } from '@/api/client'
import { getOrganizeList } from '@/api/organize'
import { actingAgency } from '@/composables/account/self'
import { keptInput, ownInputs } from '@/composables/keptInput'
import { text, useQuery } from '@/composables/query'
import type { HandOff } from '@/model/publish'
import { modal } from '@/platform/dialogs'
import { usePage, type PageInstance, type PagePath } from '@/platform/pages'
import { withPhoneStorage, withTabStorage } from '@/platform/storage'
import { lastTyped } from '@/platform/typed'
import { keptTexts, recall, remember, type KeptText } from './progress'
import { editors, sending, sendsFrom } from './sending'

/** What an editor starts from: after a reload, the text as `current` last gave it. */
export function resumed(start: HandOff, current: () => HandOff, query?: string): HandOff {
  // The addresses of a turned text and of an answer also hold words, which may be others the next time. That of a draft
  // changes when it turns out to be published.
  const { writing, uuidQ } = useQuery({ writing: text, uuidQ: text })
  const kept = keptWriting('writing', current, start, {
    item: start.source,
    query: query || writing || uuidQ || undefined,
  })
  const { after } = recall(start.writing)
  if (kept && start.source && ![kept.writing, recall(kept.writing).after].includes(after)) void offerNewer(usePage())
  // The draft may be out by now: then the text changes what is out.
  const { released, modify, modifyId } = start
  return kept ? { ...kept, ...(start.source && { released, modify, modifyId }) } : start
}

/** The kept text is older than what its writer has made of the item on another phone, or in another tab. */
export async function offerNewer({ replace, route, query }: PageInstance): Promise<void> {
  const content = '这篇内容后来在别处改过，这里是你之前没有提交的。要打开新的那一版吗？'
  const { confirm } = await modal({ content, confirmText: '打开新的', cancelText: '继续写' })
  if (confirm) void replace({ path: `/${route}` as PagePath, query })
}

/** So many letters are a sentence, and worth a question. */
const SENTENCE = 10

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
  // What was typed after the sending counts as unsent.
  const unsent = (text?: T & KeptText) => {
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

/** A text belongs to its writer: one for an agency that the writer has left, or that has closed, goes on as a personal
 *  one. For an editor, before it starts. */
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
