/** The texts that are being sent to the server. */
import { runningActions } from '@/composables/action'
import type { PageInstance } from '@/platform/pages'

/** The latest attempt to send each text. If the text changes a published item, the key is the id of this item.
 *  Otherwise the key is the `writing` of the text. */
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
  /** The id of the published item that the text changes. Two editors in a tab can have the same item open. Their
   *  changes are then sent one after the other. */
  edited?: string
}

/** Runs `send` after the earlier attempts with the same key in `sending`, since it depends on their results: an edit is
 *  merged into the item that they have stored. In parallel, an older text could also overwrite a newer one. */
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
    endedAttempts++
  })
}

/** Reads an item for its editor. If this tab has finished sending a text during the request, the answer may lack this
 *  text, so the item is read again. */
export async function readSettled<T>(read: () => Promise<T>): Promise<T> {
  const before = endedAttempts
  const found = await read()
  return endedAttempts === before ? found : read()
}
