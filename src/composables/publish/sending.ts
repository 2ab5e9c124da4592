/** The texts that are being sent to the server. */
import { runningActions } from '@/composables/action'
import type { PageInstance } from '@/platform/pages'
import { rememberTried } from './progress'

/** The latest attempt to send each text. The key is the id of the published item that the text changes. A text that
 *  changes none has its own key, `writing`. */
export const sending = new Map<string, Promise<unknown>>()
let endedAttempts = 0
/** The pages with an open editor, each with a function that returns the `writing` of its text. */
export const editors = new Map<PageInstance, () => string>()

/** Registers that the page's text is being sent. */
export function sendsFrom(page: PageInstance, work: Promise<unknown>): void {
  const own = { record: work, page, work }
  const end = () => runningActions.delete(own)
  runningActions.add(own)
  work.then((stored) => {
    end()
    if (stored) page.earlier.value = 'saved'
  }, end)
}

interface Text {
  writing: string
  /** The id of the published item that the text changes, if any. This tab sends changes to the same item one after the
   *  other, even if they come from two editors. */
  edited?: string
}

/** Calls `send` as soon as the earlier attempt to send the same text, or to change the same item, has ended. An edit is
 *  merged into the stored item, so the earlier change must be stored first. In parallel, an older version could also
 *  arrive last and overwrite the newer one. */
export async function inTurn<T>(
  { writing, edited: text = writing }: Text,
  send: (begun: number) => Promise<T>,
  wait = () => () => {},
): Promise<T> {
  const begun = Date.now()
  const run = () => send(begun)
  rememberTried(writing)
  const before = sending.get(text)?.finally(wait())
  const work = before ? before.then(run, run) : run()
  sending.set(text, work)
  for (const [page, written] of editors) if (written() === writing) sendsFrom(page, work)
  return work.finally(() => {
    if (sending.get(text) === work) sending.delete(text)
    endedAttempts++
  })
}

/** Loads an item for its editor. If this tab finishes sending a text while the item loads, the loaded version may
 *  already be out of date, so the item is loaded again. */
export async function readSettled<T>(read: () => Promise<T>): Promise<T> {
  const before = endedAttempts
  const found = await read()
  return endedAttempts === before ? found : read()
}
